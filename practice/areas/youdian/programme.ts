/*
 * Takes programme shops from draft through filing to acceptance, with two generations of records
 * in one map, `world.youdians`. `rows` and `save` make a handler for one generation, which leaves
 * the other's records alone. `save` and `audit` ask `mayBecome` before a state changes and leave
 * the change to `takeState`, while `decide` makes the department's moves. `statements.ts` and
 * `figures.ts` read the same map, and `diamond.ts` extends the two department endpoints.
 */
import { shopTypes, type Generation } from '@/youdian/programme/records'
import {
  cutPage,
  no,
  ok,
  PracticeFile,
  type Area,
  type Extension,
  type Handler,
  type Link,
  type World,
} from '../../practice'
import { nextId } from '../../oldBatteries/fields'
import { areaFields } from '../../samples'
import { fits, isFound, type Fields } from '../../sales/answer'
import { addYoudians, filmIds, takeState, youdianPeople, type StoredYoudian } from '../../youdian/programme'
import { filmBytes } from '../../instalments/film'

/** The states that one may lead to. What the provider may correct leads on to the next audit. */
const steps: Record<Generation, Record<number, number[]>> = {
  1: { 1: [1, 3], 2: [3], 3: [4, 2], 4: [5, 2], 6: [8], 7: [8], 8: [9, 7], 9: [10, 7] },
  2: {
    1: [1, 12],
    2: [12],
    13: [12],
    14: [12],
    15: [12],
    12: [3, 13],
    3: [4, 2],
    4: [5, 14],
    6: [16],
    7: [16],
    16: [16, 8, 17],
    17: [16],
    18: [16],
    19: [16],
    8: [9, 7],
    9: [10, 18],
  },
}

/**
 * States 5, 10 and 11 have no entry in `steps`, so neither a form nor an audit moves them;
 * `decide` leads on from 5 and 10. A missing state becomes NaN and is refused.
 */
const mayBecome = ({ generation, yd_status }: StoredYoudian, state: string) =>
  steps[generation][Number(yd_status)]?.includes(Number(state))

const accountBehind = ({ users }: World, no: string) =>
  no ? [...users.values()].find(({ record }) => record.userRecordNo === no) : undefined

/** A provider sees what it filed, a manager every shop of its provinces, a shop the records that name it. */
const isTheirs = (record: StoredYoudian, { userId, ywjlId, ydVlmUserId }: Fields) =>
  ydVlmUserId ? record.yd_vlm_user_id === ydVlmUserId : ywjlId ? record.yd_status !== '1' : record.ownerId === userId

const rows =
  (generation: Generation): Handler =>
  ({ fields }, { youdians }) => {
    const { id, keyInfo, ydType, ydjz, ydStatus } = fields
    // An id replaces the question of whose record it is. `ydjz` is a wrapped list: '(6,7)' loses
    // its first and last character and then matches '6' and '7' exactly.
    const found = [...youdians.values()].filter(
      record =>
        record.generation === generation &&
        (id ? record.id === id : isTheirs(record, fields)) &&
        isFound(keyInfo, [record.yd_name, record.yd_contact_name, record.cityName, record.districtName]) &&
        // The lists word the third type otherwise than the forms.
        (!ydType || record.yd_type?.slice(0, 5) === ydType.slice(0, 5)) &&
        (!ydjz || ydjz.slice(1, -1).split(',').includes(record.yd_status)) &&
        fits(ydStatus, record.yd_status),
    )
    // Without `page` the whole list goes out; `total` is the full count either way.
    return ok(fields.page ? cutPage(found, fields) : found, { total: found.length })
  }

/** The name of a form field in the record. */
const recordName = (field: string) => field.replace(/[A-Z]/g, letter => '_' + letter.toLowerCase())

const save =
  (generation: Generation): Handler =>
  ({ fields }, world) => {
    // Taken out of `entries` because the loop below copies what is left: the state has its own
    // check, and the sent note is dropped.
    const { id, ydAddUserId, ydStatus, ydStatusNote: _note, ...entries } = fields
    const known = world.youdians.get(id)
    if (id && known?.generation !== generation) return no('优店不存在')
    // A new record is judged as if it stood in state 1: it may stay a draft or go straight to 3 in
    // generation 1 and to 12 in generation 2.
    if (known ? !mayBecome(known, ydStatus) : !steps[generation][1].includes(Number(ydStatus)))
      return no('当前状态不能提交，请刷新后查看')
    // An emptied name is refused, while one that was not sent falls back on the record's.
    if (!(entries.ydName ?? known?.yd_name)) return no('请输入优店名称')
    const account = accountBehind(world, entries.ydVlmUserNo)
    // Generation 2 needs `ydVlmUserNo` on every save, drafts included. Generation 1 may leave it
    // out, which empties `yd_vlm_user_id` below.
    if (generation === 2 && account?.record.userType !== 'FWS') return no('优店编码只能是服务商')
    // A known record is changed in place, so the refusals have to come before this point.
    const record: StoredYoudian = known ?? {
      id: nextId(world.youdians.keys(), 973001),
      generation,
      ownerId: ydAddUserId,
      yd_status: '1',
      log: [],
    }
    // `ydVlmUserNo` lands in `yd_vlm_user_no`.
    for (const [field, value] of Object.entries(entries)) Object.assign(record, { [recordName(field)]: value })
    record.yd_vlm_user_id = account?.record.userId ?? ''
    if (record.yd_area_id) {
      const { provinceName, cityName, districtName } = areaFields(Number(record.yd_area_id))
      Object.assign(record, { provinceName, cityName, districtName })
    }
    // No other state leads back to 1, so a draft has '1' in `yd_status` already and needs no
    // `takeState`.
    if (ydStatus === '1') record.yd_status_note = '草稿'
    else takeState(record, ydStatus)
    // The rebuilt map puts the new record at the head of the lists.
    if (!known) world.youdians = new Map([[record.id, record], ...world.youdians])
    return ok()
  }

const audit: Handler = ({ fields: { id, ydStatus, remark } }, { youdians }) => {
  const record = youdians.get(id)
  if (!record) return no('优店不存在')
  // The generation comes from the record, so both audit endpoints can share this handler. Sending
  // 4 twice is refused the second time, since 4 does not lead to itself.
  if (!mayBecome(record, ydStatus)) return no('该记录已处理，请刷新后查看')
  takeState(record, ydStatus, remark)
  return ok()
}

/** The department decides on everything that has come to it. */
const decide =
  (passes: boolean): Handler =>
  (_request, { youdians }) => {
    for (const record of youdians.values()) {
      const second = record.generation === 2
      // Passing leads from 5 to 6 and from 10 to 11. Rejection leads to 2 and 7 in generation 1,
      // to 15 and 19 in generation 2, from where `steps` lets the provider send again. Other
      // states give undefined and are passed over.
      const next = { 5: passes ? 6 : second ? 15 : 2, 10: passes ? 11 : second ? 19 : 7 }[Number(record.yd_status)]
      if (next) takeState(record, next, passes ? '' : '资料不完整，请补充后重新提交')
    }
    // The two endpoints are opened as plain links, so the browser is sent back to the practice
    // page.
    return new PracticeFile(null, 'text/plain', { location: '/practice' }, 302)
  }

const accountInfo: Handler = ({ fields: { userRecordNo } }, world) => {
  const record = accountBehind(world, userRecordNo)?.record
  // An unknown number is answered without data, not refused.
  if (!record) return ok()
  const { provinceName, cityName, districtName } = record
  return ok({
    user_type: record.userType,
    yd_area_name: [provinceName, cityName, districtName].join('-'),
    yd_address: record.userAddress,
    yd_area_id: record.userAreaId,
    yd_mt_img: record.userDoorImgId,
    yd_yyzz_img: record.userLicenseImgId,
  })
}

/**
 * The two log endpoints share this, hence the two names for the id. An unknown record gives an
 * empty log.
 */
const log: Handler = ({ fields }, { youdians }) => ok(youdians.get(fields.id ?? fields.ydSecId)?.log ?? [])

/** The sample films, and those of the sample records. */
const clip = () => new PracticeFile(filmBytes(), 'video/mp4')
/**
 * Other ids go on to the endpoint that this extends.
 */
const filmAnswer: Extension = ({ query }, _world, next) => (Object.values(filmIds).includes(query.id) ? clip() : next())

const link = (text: string, as: string, page: string): Link => ({ text, as, page })
const [first, second] = ['/sfa/pages/youdian/yd', '/partner/pages/youdian/yd']

export default {
  title: '优店备档与验收',
  after: ['network'],
  accounts: youdianPeople,
  start(world) {
    addYoudians(world)
    // The account `provider` must exist, or the start throws. A label already set is kept, while
    // the class map is replaced.
    const { record } = [...world.users.values()].find(({ account }) => account === 'provider')!
    record.userLabel ||= '优店'
    record.userClassMap = { ydType: shopTypes.join(',') }
  },
  login({ record }, { youdians }) {
    // The first match in map order wins, so a shop is reminded of one record at a time.
    const waiting = [...youdians.values()].find(
      ({ generation, yd_status, yd_vlm_user_id }) =>
        generation === 2 && ['12', '16'].includes(yd_status) && yd_vlm_user_id === record.userId,
    )
    return waiting && { ydSecStatus: waiting.yd_status }
  },
  endpoints: {
    'battery ydUserService/queryYdList': rows(1),
    'battery ydSecAppController/getList': rows(2),
    'battery ydUserService/queryYdUserLog': log,
    'battery ydSecAppController/getYdSecLogs': log,
    'battery ydUserService/save': save(1),
    'battery ydSecAppController/save': save(2),
    'battery ydUserService/auditUser': audit,
    'battery ydSecAppController/audit': audit,
    'battery ydSecAppController/getInfoByUserRecordNo': accountInfo,
    'battery ydSecAppController/getYdSecFriendBusinessBrands': () =>
      ok(['驰力', '恒能', '劲途', '远航'].map(brandName => ({ brandName }))),
    'battery view/images/zsd-video1.mp4': clip,
    'battery view/images/zsd-video2.mp4': clip,
    'battery view/images/dnbd.mp4': clip,
    'battery view/images/dwbd.mp4': clip,
    'battery view/images/jd.mp4': clip,
    'practice youdian-pass': decide(true),
    'practice youdian-reject': decide(false),
  },
  extends: { 'order ImgBase/sys/DownFileServlet': filmAnswer },
  codes: [{ text: '优店编码（账号 youdian）', code: 'V100151' }],
  links: [
    { text: '销售运营部：全部通过', href: '/practice/youdian-pass' },
    { text: '销售运营部：全部不通过', href: '/practice/youdian-reject' },
    link('24年优店管理', 'provider', `${first}/yd-admin`),
    link('二代优店', 'provider', `${second}/yd-admin`),
  ],
} satisfies Area
