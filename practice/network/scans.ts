/*
 * Answers what the scanner opens: meetings with a questionnaire and the activation of lithium
 * batteries. The codes offered for scanning are built from the same meetings table that the
 * answers read, so each offered meeting is known. Activated batteries are remembered in the world.
 */
import { labelled } from '../cloud/goods'
import { no, ok, timeText, type Area, type Handler } from '../practice'

declare module '../practice' {
  interface World {
    /** Codes of lithium batteries in use. */
    activated: Set<string>
  }
}

const day = 86_400_000

/**
 * away is added to the latitude in degrees, and days are offsets from now. Without days a meeting
 * runs from yesterday to tomorrow.
 */
const meetings: Record<string, { text: string; away?: number; days?: [from: number, to: number]; done?: true }> = {
  8801: { text: '会销问卷：就在这里' },
  8802: { text: '会销问卷：在别处', away: 1 },
  8803: { text: '会销问卷：已结束', days: [-3, -2] },
  8804: { text: '会销问卷：已提交过', done: true },
}

/** A meeting takes place where the map service was last asked about, so that it can be tried anywhere. */
const meeting: Handler = ({ fields: { amsId } }, _world, { requests }) => {
  const found = meetings[amsId]
  if (!found) return { status: 0, message: '会销活动不存在' }
  // Takes the last matching request; before the first one the fixed position below is used.
  const asked = requests.filter(({ endpoint }) => endpoint === 'map ws/geocoder/v1/').at(-1)
  // The location is read as latitude, then longitude. For 8802 one degree is added, some 111 km to
  // the north.
  const [lat, lng] = (asked?.query.location ?? '30.59276,114.30525').split(',').map(Number)
  const [from, to] = found.days ?? [-1, 1]
  const data = {
    ams_id: amsId,
    ams_lat: lat + (found.away ?? 0),
    ams_lng: lng,
    ams_start_time: timeText(Date.now() + from * day),
    ams_end_time: timeText(Date.now() + to * day),
    questionnaire_id: '4710137788470983',
  }
  return { status: 1, data }
}

/**
 * Nothing is recorded until all three checks have passed, so a refused code can be tried again.
 */
const activate: Handler = ({ fields: { barCode, snCode } }, { activated }) => {
  if (!labelled.some(({ QrCode }) => QrCode === barCode)) return no('电池编码不存在')
  if (!snCode) return no('SN码不能为空')
  if (activated.has(barCode)) return no('该电池已激活')
  activated.add(barCode)
  return ok()
}

/** What the scanner of the role home leads to. */
export const scans = {
  start(world) {
    // Keeps a set that is already there, and with it the batteries activated so far.
    world.activated ??= new Set()
  },
  endpoints: {
    'battery baseSettingRuleController/getActMeetingSaleInfo': meeting,
    'battery baseSettingRuleController/checkAmsReSubmit': ({ fields }) => ({
      status: 1,
      data: { flag: meetings[fields.amsId]?.done ? -1 : 1 },
    }),
    'battery thridLiOrderAppController/tmpActivate': activate,
  },
  codes: [
    { text: '转运单', code: 'hs_transferOrder_930001' },
    ...Object.entries(meetings).map(([amsId, { text }]) => ({ text, code: `amsId=${amsId}` })),
  ],
} satisfies Omit<Area, 'title'>
