/*
 * Fills the practice world with filing records of programme shops, and describes the people of one
 * such shop. addYoudians has makeYoudian build a record for each state, and makeYoudian passes it
 * through takeState, which keeps status, note and log in step. youdianPeople returns the shop's
 * own user with its terminals. Both exported builders look up the account 'provider', so that user
 * must exist first; addYoudians also links records to other accounts, among them 'youdian'.
 */
import { stateText } from '@/youdian/programme/states'
import type { Generation, AuditLogEntry, ProgrammeShop } from '@/youdian/programme/records'
import { timeText, type World } from '../practice'
import { areaFields, makeRecord } from '../samples'
import { idsOf, makeAccounts, userByAccount, type PracticeUser } from '../users'

export interface StoredYoudian extends ProgrammeShop {
  id: string
  yd_status: string
  generation: Generation
  /** The provider that filed it. */
  ownerId: string
  /**
   * The oldest step first, as takeState appends.
   */
  log: AuditLogEntry[]
}

declare module '../practice' {
  interface World {
    /** The shops of the programme by their id, the newest first. */
    youdians: Map<string, StoredYoudian>
  }
}

/** Clips that the order server keeps for the samples. */
export const filmIds = { before: '9301', stock: '9302', inside: '9303', outside: '9304' }

/**
 * Without id and status, so that spreading such entries over a record can't replace either.
 */
type Entries = Omit<Partial<ProgrammeShop>, 'id' | 'yd_status'>

const planned: Entries = {
  yd_type: '新经销商',
  yd_address: '江岸区解放大道 1688 号',
  yd_mt_img: 9001,
  yd_yyzz_img: 9002,
  yd_friend_business_brands: '驰力,恒能',
  yd_dndcnxse: '85.5',
  yd_yjdqjpkczs: '120',
  yd_bjjh: '主城区',
  yd_bjyy: '周边三公里内有两个汽配城和四家物流园，目前没有专营门店。',
  yd_tymt: '是',
  yd_jhwc: '2026-12-中旬',
  yd_jypp: 'Karsto,Orvel',
  yd_jypl: '电池,机油,轮胎',
  yd_fwmbkh: '兼做修理店',
  yd_jhfsdqy: '江岸区-后湖街、百步亭街',
  yd_jhqynxse: '120',
  yd_mdmj: '86',
  yd_mdrypz: '4',
  yd_clpz2: '2',
  yd_clpz4: '1',
  yd_mdpgpz: '电脑,打印机',
  yd_mdshpz: '充电机,电导仪',
  yd_sp1: filmIds.before,
  yd_sp4: filmIds.stock,
}

/**
 * Added to the planned entries only once a record has reached acceptance.
 */
const accepted: Entries = {
  yd_xgyy: '',
  yd_khny: '2026-10',
  yd_img: '9001,9002,9003,9001',
  yd_sp2: filmIds.inside,
  yd_sp3: filmIds.outside,
  yd_mdfsdqy: '江岸区-后湖街',
  yd_mdqynxse: '110',
}

/**
 * States whose sample log entry carries a reason.
 */
const refusals = [2, 7, 13, 14, 15, 17, 18, 19]

/** Writes a step into the record's log; a refusal with its reason. */
export function takeState(record: StoredYoudian, state: number | string, remark = '') {
  // Changes the record in place. The note depends on the generation too, as the same state number
  // can read differently in each. The remark goes into the log only.
  record.yd_status = String(state)
  record.yd_status_note = stateText(record.generation, state)
  // The state may come as text, hence the conversion before the comparison.
  const word = [13, 17].includes(Number(state)) ? '（退回）' : ''
  record.log.push({ info: record.yd_status_note + word, remark, addTime: timeText() })
}

function makeYoudian(
  id: string,
  generation: Generation,
  state: number,
  name: string,
  ownerId: string,
  account: PracticeUser | undefined,
): StoredYoudian {
  // Decides whether the `accepted` entries are spread in; for other states `false` is spread,
  // which adds nothing.
  const inAcceptance = [7, 8, 9, 10, 11, 16, 17, 18, 19].includes(state)
  const { provinceName, cityName, districtName } = areaFields(420102)
  const record: StoredYoudian = {
    id,
    generation,
    ownerId,
    yd_status: String(state),
    yd_name: name,
    yd_vlm_user_no: account?.record.userRecordNo ?? '',
    yd_vlm_user_id: account?.record.userId ?? '',
    yd_contact_name: '胡明亮',
    yd_phone: '13900000701',
    yd_area_id: '420102',
    provinceName,
    cityName,
    districtName,
    ...planned,
    ...(inAcceptance && accepted),
    log: [],
  }
  // Every record past state 1 first logs the opening step of its generation. State 13 of
  // generation 2 thus logs 12 and then 13, and ends with status 13.
  if (state > 1) takeState(record, generation === 1 ? 3 : 12)
  // The opening step must not be logged twice: state 3 of generation 1 and state 12 have just been
  // taken. In generation 2, state 3 is a step of its own and follows 12. State 1 has no log at all
  // and only gets its note.
  if (![1, 3, 12].includes(state) || (state === 3 && generation === 2))
    takeState(record, state, refusals.includes(state) ? '门店位置离现有优店不到一公里，请重新选址' : '')
  else record.yd_status_note = stateText(generation, state)
  return record
}

/** The shop's own account and its terminals. */
export function youdianPeople(world: World): PracticeUser[] {
  const provider = userByAccount(world, 'provider')!.record.userId
  const place = { userLng: '114.301200', userLat: '30.641800' }
  // Made before the terminals, whose userPid and userRegid point to it. They hang under this shop
  // and not under the provider.
  const record = makeRecord(
    '100151',
    'FWS',
    {
      name: '胡明亮',
      firm: '武汉后湖Karsto蓄电池优店',
      phone: '13800000141',
      district: 420102,
      address: '江岸区后湖大道 288 号',
    },
    { ...place, userPid: provider, userRegid: provider, userSaleType: 'PF', userClass: '二批商' },
  )
  // The index gives the ids 100251 to 100253. It also ends the phone number, which keeps its
  // length for up to eight terminals.
  const terminals = [
    ['后湖快修店', '鲁小军'],
    ['百步亭汽车电器', '方琴'],
    ['塔子湖商用车维修', '白建国'],
  ].map(([firm, name], at) =>
    makeRecord(
      String(100251 + at),
      'ZDS',
      {
        name,
        firm: `江岸区${firm}`,
        phone: `1380000014${at + 2}`,
        district: 420102,
        address: `江岸区后湖大道 ${301 + at} 号`,
      },
      { ...place, userPid: record.userId, userRegid: record.userId },
    ),
  )
  // The tie to the parent is set twice: by userPid in the record, and by d_pid, the parent's
  // dealer id, in the accounts.
  return [
    {
      account: 'youdian',
      note: '优店自己的账号',
      record,
      accounts: makeAccounts(record, 'SCZX', { d_pid: idsOf(provider).dealer }),
      menu: 'provider',
      reply: { ydShow: 1, isYdUser: 1, isRealYdSec: 1 },
    },
    ...terminals.map(shop => ({
      record: shop,
      accounts: makeAccounts(shop, 'HSWD', { d_pid: idsOf(record.userId).dealer }),
      menu: 'shop',
    })),
  ]
}

/** One shop in every state of both generations. What waits for a shop's word waits for others than `youdian`. */
export function addYoudians(world: World) {
  // A second call leaves the records and their changes alone.
  if (world.youdians) return
  const owner = userByAccount(world, 'provider')!.record.userId
  const [youdian, reminded, large] = ['youdian', 'remindedShop', 'largeProvider'].map(name =>
    userByAccount(world, name),
  )
  const names = ['香港路', '竹叶山', '丹水池', '二七路', '堤角', '谌家矶', '岱家山', '新荣村', '兴业路', '解放公园']
  // Generation 2 gets states 1 to 19 and comes first, generation 1 gets 1 to 11: 30 records in
  // all.
  const records = ([2, 1] as const).flatMap(generation =>
    Array.from({ length: generation === 1 ? 11 : 19 }, (_, at) => at + 1).map(state => {
      const account = state === 11 ? youdian : state === 12 ? reminded : large
      // The ten names repeat by the last digit of the state, so states 2 and 12 share one. State
      // 12 of generation 2 becomes 972012; addStatements relies on ids of this form.
      const name = state === 11 ? '后湖Karsto优店' : `${names[state % 10]}Karsto优店（${generation}代）`
      return makeYoudian(`97${generation}${String(state).padStart(3, '0')}`, generation, state, name, owner, account)
    }),
  )
  world.youdians = new Map(records.map(record => [record.id, record]))
  // Another brand than the offered ones, and no name for what else it deals in.
  Object.assign(world.youdians.get('972002')!, { yd_friend_business_brands: '驰力,旧牌', yd_type: '社区店' })
}
