/*
 * Plays the server for the brand street campaign, keeping streets and their target shops in the
 * world. A street moves through toSign, salon, targets, video and done; sign, applyForSalon,
 * completeSigning and takeVideo each make one of these steps, and ofStreet refuses them in another
 * state. A target's agreement goes from open to started and then to signed, or back to open,
 * through ofTarget. Queries turn the same records into rows, while the statistics compute sales
 * from shop id and month instead of storing them.
 */
import { signingStates, streetStates, streetTargets, shopTypes } from '@/campaigns/streets/records'
import {
  addStreetSamples,
  candidateRow,
  isActive,
  sampleStreets,
  shopsOf,
  streetRow,
  targetRow,
  targetsOf,
  typeNameOf,
  waitingTarget,
  type PracticeStreet,
  type PracticeTarget,
} from '../../campaigns/streets'
import { filmBytes } from '../../instalments/film'
import { cutPage, no, ok, PracticeFile, timeText, type Area, type Handler, type Link, type World } from '../../practice'

/**
 * The total counts the rows before the page is cut, so callers must filter first.
 */
const page = <Row>(rows: Row[], fields: Record<string, string>) => ok(cutPage(rows, fields), { total: rows.length })

/**
 * Searches the values of a finished row as text, so numbers match by their digits. An empty search
 * is contained in any value and lets the row through.
 */
const holds = (row: object, text = '') => Object.values(row).some(value => String(value).includes(text.trim()))
/**
 * An empty or absent filter accepts everything. Both sides are compared as text because request
 * fields are strings while records hold numbers.
 */
const isMeant = (wanted: string | undefined, value: unknown) => !wanted || wanted === String(value)

/** Answers for a street that exists, and for a change only in the state it belongs to. */
const ofStreet =
  (work: (street: PracticeStreet, world: World, fields: Record<string, string>) => unknown, status?: number): Handler =>
  ({ fields }, world) => {
    // Requests name the street as id or streetId; id wins when both are filled.
    const street = world.streets.find(({ id }) => id === (fields.id || fields.streetId))
    if (!street) return no('未找到该街道')
    // Handlers built without a status skip this check and must guard the state themselves, as
    // setTarget does.
    if (status && street.status !== status) return no('街道当前状态不支持该操作')
    return work(street, world, fields)
  }

/**
 * The counterpart of ofStreet for a target: zId wins over id, and signing, when given, is the one
 * agreement state in which the work may run.
 */
const ofTarget =
  (
    work: (target: PracticeTarget, world: World, fields: Record<string, string>) => unknown,
    signing?: number,
  ): Handler =>
  ({ fields }, world) => {
    const target = world.streetTargets.find(({ id }) => id === (fields.zId || fields.id))
    if (!target) return no('未找到该目标终端')
    if (signing && target.signing !== signing) return no('协议当前状态不支持该操作')
    return work(target, world, fields)
  }

/** A provider sees its own streets, and those in which shops of its own take part. */
function queryStreets({ fields }: Parameters<Handler>[0], world: World) {
  const { id, userId } = fields
  const sees = (street: PracticeStreet) =>
    street.userId === userId ||
    targetsOf(world, street.id).some(target => String(world.users.get(target.userId)?.record.userPid) === userId)
  // An id narrows the answer to that street; an unknown one gives an empty page, not a refusal.
  const streets = world.streets.filter(street => (id ? street.id === id : sees(street)))
  return page(
    streets.map(street => streetRow(world, street)),
    fields,
  )
}

/**
 * Length and status are tested on the stored street, but the free text on the finished row, since
 * it may match values that streetRow adds.
 */
const queryManaged: Handler = ({ fields }, world) =>
  page(
    world.streets
      .filter(({ km, status }) => isMeant(fields.street_km, km) && isMeant(fields.status, status))
      .map(street => streetRow(world, street))
      .filter(row => holds(row, fields.recordInfo)),
    fields,
  )

/**
 * Uses the same isActive test as applyForSalon, so jhNum is the number that decides whether the
 * salon can be requested.
 */
const counts = ofStreet((street, world) => {
  const targets = targetsOf(world, street.id)
  return ok({ mbzdNum: targets.length, jhNum: targets.filter(target => isActive(world, target)).length })
})

/**
 * Leaves out shops that are a target in any street, not just this one, because setTarget would
 * refuse them. The smallest jl comes first, and linksOf relies on that when it takes the first
 * candidate.
 */
const candidatesOf = (world: World, street: PracticeStreet) =>
  shopsOf(world, street.userId)
    .filter(({ record }) => !world.streetTargets.some(({ userId }) => userId === record.userId))
    .map(({ record }) => candidateRow(world, record.userId))
    .sort((one, other) => one.jl - other.jl)

const queryCandidates = ofStreet((street, world, fields) =>
  page(
    candidatesOf(world, street).filter(row => holds(row, fields.recordInfo)),
    fields,
  ),
)

/**
 * Type and agreement state are compared on the finished rows, so these filters depend on the field
 * names targetRow gives.
 */
const queryTargets = ofStreet((street, world, fields) =>
  page(
    targetsOf(world, street.id)
      .map(target => targetRow(world, target))
      .filter(row => isMeant(fields.zds_type, row.zds_type) && isMeant(fields.qy_status, row.qy_status))
      .filter(row => holds(row, fields.recordInfo)),
    fields,
  ),
)

const setTarget = ofStreet((street, world, { user_id, zds_type }) => {
  // Targets may be added in the other states too, which is why ofStreet gets no status here and
  // the finished street is ruled out by hand.
  if (street.status === streetStates.done) return no('街道已完成，不能再设置目标终端')
  if (world.streetTargets.some(({ userId }) => userId === user_id)) return no('该终端商已是目标终端')
  // One above the highest id, so 5 and 9 lead to '10'. Counting the targets would not do, since
  // changeTarget removes some and the count could then hit an id still in use.
  const id = String(Math.max(...world.streetTargets.map(target => Number(target.id))) + 1)
  world.streetTargets.unshift({
    id,
    streetId: street.id,
    userId: user_id,
    type: Number(zds_type),
    signing: signingStates.open,
  })
  return ok()
})

/** What the shop's home reminds of. */
function remind({ users }: World, { userId }: PracticeTarget, streetQY: string) {
  // The target's shop must be among the users.
  const user = users.get(userId)!
  // The record is replaced by a copy, so code still holding the former record object does not see
  // the new streetQY.
  user.record = { ...user.record, streetQY }
}

const changeTarget = ofTarget((target, world, { zds_type, is_delect }) => {
  // A signed agreement fixes the shop and its type, so both removal and change stop here.
  if (target.signing === signingStates.signed) return no('该终端已签署协议，不能修改')
  if (is_delect === '-1') {
    // Puts a new array into the world; a reference to the old list taken earlier would still
    // contain the target.
    world.streetTargets = world.streetTargets.filter(other => other !== target)
    // A started agreement has left its id in the shop's streetQY. Without clearing it the shop
    // would be reminded of a target that is gone.
    if (target.signing === signingStates.started) remind(world, target, '')
  } else target.type = Number(zds_type)
  return ok()
})

/**
 * Builds the handler for one step between agreement states; ofTarget refuses a target that is not
 * in the from state.
 */
const moveSigning = (from: number, to: number) =>
  ofTarget((target, world) => {
    target.signing = to
    // Starting stores the target's id as the reminder. Signing and withdrawing both clear it, as
    // the shop then has nothing left to answer.
    remind(world, target, to === signingStates.started ? target.id : '')
    return ok()
  }, from)

/**
 * Stands as the second party in the provider's agreement and as the third in the shop's.
 */
const guarantor = {
  name: 'Karsto湖北销售服务中心',
  address: '武汉市江汉区建设大道 700 号',
}

function termOf(street: PracticeStreet) {
  // Before the provider has signed, the term is shown as if it began now; sign then fixes the
  // start.
  const start = street.signed ?? timeText()
  // The T turns the stored text into the ISO form, which Date reads as local time.
  const end = new Date(start.replace(' ', 'T'))
  // A term begun on 29 February ends on 1 March, because the next year has no such day and Date
  // rolls over.
  end.setFullYear(end.getFullYear() + 1)
  return { qyTime: start.slice(0, 10), ztTime: timeText(end.getTime()).slice(0, 10), brand: street.brand }
}

function partyOf({ users }: World, userId: string) {
  const { record } = users.get(userId)!
  const { provinceName, cityName, districtName } = record
  // The area stays a separate object so that an agreement can spread the one of the party it
  // concerns: the provider in providerAgreement, the shop in shopAgreement.
  return {
    name: record.userRecordName,
    address: String(record.userAddress ?? ''),
    area: { provinceName, cityName, districtName },
  }
}

const providerAgreement = ofStreet((street, world) => {
  const { name, address, area } = partyOf(world, street.userId)
  return ok({
    user_record_name: name,
    address,
    user_record_name1: guarantor.name,
    address1: guarantor.address,
    street_km: street.km,
    ...area,
    ...termOf(street),
  })
})

const shopAgreement = ofTarget((target, world) => {
  const street = world.streets.find(({ id }) => id === target.streetId)!
  // Street and target both carry a userId, so one mapping serves both. The order matters: the
  // street's owner is the provider, the target's user the shop.
  const [provider, shop] = [street, target].map(({ userId }) => partyOf(world, userId))
  // The term is taken from the street, so a shop that signs months later still gets the provider's
  // start and end day.
  return ok({
    user_record_name: provider.name,
    address: provider.address,
    user_record_name1: shop.name,
    address1: shop.address,
    user_record_name2: guarantor.name,
    address2: guarantor.address,
    zds_type: target.type,
    zds_type_name: typeNameOf(target.type),
    ...shop.area,
    ...termOf(street),
  })
})

const sign = ofStreet(street => {
  street.status = streetStates.salon
  // From here on termOf counts the year from this moment instead of from the time of the request.
  street.signed = timeText()
  return ok()
}, streetStates.toSign)

const applyForSalon = ofStreet((street, world, { sqTime, sqAreaId, sqAdder }) => {
  const active = targetsOf(world, street.id).filter(target => isActive(world, target)).length
  // The number of active shops needed depends on the street's length, unlike the fixed number of
  // signatures in completeSigning.
  if (active < streetTargets(street.km).shops) return no('激活的目标终端商数量不足')
  street.salon = { day: sqTime, districtId: Number(sqAreaId), address: sqAdder }
  street.status = streetStates.targets
  return ok()
}, streetStates.salon)

/**
 * Serves both the check and its message, so the two cannot drift apart.
 */
const neededSignatures = 8

const completeSigning = ofStreet((street, world) => {
  // Started agreements do not count: with 7 signed and 3 started the street stays where it is.
  const signed = targetsOf(world, street.id).filter(({ signing }) => signing === signingStates.signed).length
  if (signed < neededSignatures) return no(`已签署${signed}家，至少需要${neededSignatures}家目标终端签署协议`)
  street.status = streetStates.video
  return ok()
}, streetStates.targets)

const takeVideo = ofStreet((street, _world, { spId }) => {
  // The id is stored as sent; start looks for the film of such an id under 'order ' followed by
  // the id.
  street.video = spId
  street.status = streetStates.done
  return ok()
}, streetStates.video)

/** What a shop has sold by then; always the same for a shop and month. */
function salesOf({ userId, type }: PracticeTarget, month: string) {
  // The target's type must be one of shopTypes, or there is nothing to destructure.
  const { monthly, yearly, startStop, startStopShare } = shopTypes.find(one => one.type === type)!
  // The year is dropped, so the same month gives the same figures in any year.
  const [, number] = month.split('-').map(Number)
  // Gives 60 to 129 percent of the monthly target. Shop 10 in month 3 has 130 + 87 = 217, which
  // leaves 7 modulo 70, so 67 percent: a target of 100 yields 67.
  const inMonth = (at: number) => Math.round((monthly * (60 + ((Number(userId) * 13 + at * 29) % 70))) / 100)
  // Runs from January to the asked month, so the yearly figures are sums to date.
  const months = Array.from({ length: number }, (_, at) => inMonth(at + 1))
  // parseInt keeps the leading number of the share. The yearly figure adds the rounded months: at
  // '30%' two months of 25 give 7 + 7 = 14, not the 15 that 50 would give.
  const shareOf = (count: number) => Math.floor((count * parseInt(startStopShare)) / 100)
  return {
    month: inMonth(number),
    year: months.reduce((sum, count) => sum + count, 0),
    monthStartStop: shareOf(inMonth(number)),
    yearStartStop: months.reduce((sum, count) => sum + shareOf(count), 0),
    monthly,
    yearly,
    startStop,
  }
}

const signedOf = (world: World, { id }: PracticeStreet) =>
  targetsOf(world, id).filter(({ signing }) => signing === signingStates.signed)

const statistics = ofStreet((street, world, { month }) => {
  const types = shopTypes.map(({ type, monthly, yearly, startStop }, at) => {
    const shops = signedOf(world, street).filter(target => target.type === type)
    const sales = shops.map(target => salesOf(target, month))
    // Returned as a function so that the lists below can each add up the field they need; a type
    // without signed shops sums to 0.
    const sum = (field: keyof (typeof sales)[number]) => sales.reduce((total, one) => total + one[field], 0)
    // byType is read by position, so its order must match that of shopTypes.
    const wanted = streetTargets(street.km).byType[at]
    return { typeName: `${typeNameOf(type)}门店`, shops, sum, wanted, monthly, yearly, startStop }
  })
  // Targets are per shop and scaled by the wanted number of shops, not the signed one: 2 wanted
  // shops at 30 a month make a monthTarget of 60 even if one has signed.
  return ok({
    signStreetBOList: types.map(({ typeName, wanted, shops }) => ({
      typeName,
      targetCount: wanted,
      actualCount: shops.length,
    })),
    rechargeBatteryBOList: types.map(({ typeName, sum, wanted, monthly, yearly }) => ({
      typeName,
      monthActualCount: sum('month'),
      monthTarget: wanted * monthly,
      yearActualCount: sum('year'),
      yearMonthTarget: wanted * yearly,
    })),
    startStopBatteryBOList: types.map(({ typeName, sum, wanted, startStop }) => ({
      typeName,
      monthSaleCount: sum('monthStartStop'),
      yearSaleCount: sum('yearStartStop'),
      yearTarget: wanted * startStop,
    })),
  })
})

const shopFigures = ofStreet((street, world, { month }) =>
  ok(
    signedOf(world, street).map(target => {
      const sales = salesOf(target, month)
      // The warning is set below 80 percent of the monthly target, compared in whole numbers: with
      // a target of 50, 39 sold warns (390 < 400) and 40 does not.
      return {
        userRecordName: partyOf(world, target.userId).name,
        zdsTypeName: typeNameOf(target.type),
        monthBatteryCount: sales.month,
        monthTargetNum: sales.monthly,
        yearBatteryCount: sales.year,
        yearTargetNum: sales.yearly,
        monthStartStopCount: sales.monthStartStop,
        yearStartStopCount: sales.yearStartStop,
        yearStartNum: sales.startStop,
        monthlySalesWarning: sales.month * 10 < sales.monthly * 8,
      }
    }),
  ),
)

const film: Handler = () => new PracticeFile(filmBytes(), 'video/mp4')

function linksOf(world: World): Link[] {
  const home = '/activity/shalong'
  // Packs a whole row into the address as encoded JSON, so the page can open without asking for it
  // again. The encoding keeps characters such as & in a name from splitting the query.
  const withInfo = (name: string, info: object, type?: string) =>
    `${home}/${name}?${type ? `type=${type}&` : ''}info=${encodeURIComponent(JSON.stringify(info))}`
  // The sample streets must already be in the world, so the links can be built only after start
  // has added them.
  const streetIn = (state: keyof typeof sampleStreets) => world.streets.find(({ id }) => id === sampleStreets[state])!
  const chosen = (state: keyof typeof sampleStreets, isSelf = true) => ({
    streetId: sampleStreets[state],
    streetType: String(streetIn(state).km),
    isSelf,
  })
  /** The large provider has a street in each of the later states. */
  const own = (text: string, name: string, state: keyof typeof sampleStreets) => ({
    text: `品牌一条街：${text}`,
    as: state === 'toSign' ? 'provider' : 'largeProvider',
    page: `${home}/${name}`,
    handOver: chosen(state),
  })
  // Undefined when the street has no target; the link that needs one is then left out, as with
  // candidate and openTarget.
  const salonTarget = targetsOf(world, sampleStreets.salon)[0]
  const candidate = candidatesOf(world, streetIn('salon'))[0]
  const openTarget = targetsOf(world, sampleStreets.targets).find(({ signing }) => signing === signingStates.open)
  // Where own is spread, page comes after it on purpose, so that the special address replaces the
  // plain one.
  return [
    { text: '品牌一条街', as: 'provider', page: `${home}/selectStreet` },
    own('待签约', 'index', 'toSign'),
    own('待召开沙龙', 'index', 'salon'),
    own('待终端签约', 'index', 'targets'),
    own('待上传视频', 'index', 'video'),
    own('已完成', 'index', 'done'),
    own('签署协议', 'fwsAgreement', 'toSign'),
    own('已签署的协议', 'fwsAgreement', 'salon'),
    own('设置目标终端', 'step2-1', 'salon'),
    ...(candidate ? [{ ...own('设置终端类型', 'step2-2', 'salon'), page: withInfo('step2-2', candidate, 'add') }] : []),
    ...(salonTarget
      ? [
          {
            ...own('修改终端类型', 'step2-2', 'salon'),
            page: withInfo('step2-2', targetRow(world, salonTarget), 'edit'),
          },
        ]
      : []),
    own('申请沙龙', 'step2-3', 'salon'),
    own('已申请的沙龙', 'step2-3', 'targets'),
    own('目标终端', 'mbZds', 'targets'),
    own('终端签约', 'step3-1', 'targets'),
    ...(openTarget
      ? [
          {
            ...own('发起终端协议', 'zdsAgreement', 'targets'),
            page: `${home}/zdsAgreement?id=${openTarget.id}&qyStatus=1`,
          },
        ]
      : []),
    { text: '品牌一条街：终端商签约', as: 'remindedShop', page: `${home}/zdsAgreement?id=${waitingTarget}` },
    own('上传视频', 'step4-1', 'video'),
    own('已上传的视频', 'step4-1', 'done'),
    { text: '品牌一条街：业务经理', as: 'manager', page: `${home}/ywjl` },
    {
      text: '品牌一条街：其他服务商的街道',
      as: 'provider',
      page: withInfo('fwsDetail', streetRow(world, streetIn('targets'))),
      handOver: chosen('targets', false),
    },
    own('数据统计', 'statistics', 'targets'),
    {
      ...own('签约门店明细', 'storeDetail', 'targets'),
      page: `${home}/storeDetail?date=${timeText().slice(0, 7)}`,
    },
  ]
}

const street = (name: string) => `battery streetDataService/${name}`
const { open, started, signed } = signingStates

export default {
  title: '品牌一条街',
  after: ['network', 'cards', 'files'],
  start(world) {
    // Must run before the loop, which gives the streets with a video a film to play. A file
    // already stored under that key is kept.
    addStreetSamples(world)
    for (const { video } of world.streets)
      if (video && !world.files.has(`order ${video}`))
        world.files.set(`order ${video}`, new Blob([filmBytes()], { type: 'video/mp4' }))
  },
  endpoints: {
    [street('queryStreetData')]: queryStreets,
    [street('queryStreetDataYwjl')]: queryManaged,
    [street('zkslData')]: counts,
    [street('myXY')]: providerAgreement,
    [street('myQY')]: sign,
    [street('queryCheckMBZD')]: queryCandidates,
    [street('queryMBZD')]: queryTargets,
    [street('szMBZD')]: setTarget,
    [street('xgMBZD')]: changeTarget,
    [street('zdXY')]: shopAgreement,
    [street('zdsFqqy')]: moveSigning(open, started),
    [street('zdsQxqs')]: moveSigning(started, open),
    [street('zdsQY')]: moveSigning(started, signed),
    [street('wcSl')]: applyForSalon,
    [street('wcZSQS')]: completeSigning,
    [street('wcSpsc')]: takeVideo,
    'battery streetStastics/getData': statistics,
    'battery streetStastics/getDetail': shopFigures,
    'battery view/images/sl.mp4': film,
  },
  links: linksOf,
} satisfies Area
