/*
 * Checks the rules of the contest as plain functions, without a browser: which stage a day belongs
 * to, which days its figures cover, what a rank wins, when the halls are open and how figures are
 * written. Moments are passed in as arguments, so no clock has to be faked. The tables pick the
 * edges at which a result changes, and mix numbers, texts and empty values because the functions
 * have to take them all.
 */
import { expect, test } from 'vitest'
import { cityText, servedText } from '@/citypk/contest/boxTexts'
import { hallsFor, isQuizTime, isShort, optionsOf } from '@/citypk/contest/quiz'
import { averageText, rankingsOf } from '@/citypk/contest/rankings'
import {
  figureText,
  rangeOf,
  resultText,
  shareText,
  stageOf,
  type ContestStage,
  type ContestTier,
} from '@/citypk/contest/rules'

/**
 * The weekdays are numbered as Date.getDay does it, from Sunday as 0.
 */
const monday = 1
const tuesday = 2
const sunday = 0
/** A Monday just after midnight, behind the end of February. */
const today = new Date(2024, 2, 4, 0, 10).getTime()
/**
 * The ranges end on the Sunday before today and cover 7 and 28 days. 2024 is a leap year, so
 * counting back passes the 29th of February.
 */
const yesterday = '2024-03-03'
const lastWeek = '2024-02-26 - 2024-03-03'
const lastWeeks = '2024-02-05 - 2024-03-03'

// A Monday still belongs to the week that has just ended: week 2 is stage 1 on Monday and stage 2
// from Tuesday. From week 2 on, Mondays show the whole last week, and in weeks 6 and 10 the last
// four weeks. Whoever is out of the final stays at stage 3.
test.each<[week: number, weekday: number, stage: ContestStage, ifOut: ContestStage, days: string]>([
  [0, monday, 1, 1, yesterday],
  [0, tuesday, 1, 1, yesterday],
  [1, monday, 1, 1, yesterday],
  [1, sunday, 1, 1, yesterday],
  [2, monday, 1, 1, lastWeek],
  [2, tuesday, 2, 2, yesterday],
  [5, monday, 2, 2, lastWeek],
  [5, sunday, 2, 2, yesterday],
  [6, monday, 3, 3, lastWeeks],
  [6, tuesday, 4, 3, yesterday],
  [7, monday, 4, 3, lastWeek],
  [10, monday, 4, 3, lastWeeks],
  [11, monday, 4, 3, lastWeek],
])('week %i, weekday %i: stage %i, %i outside the final, figures of %s', (week, weekday, stage, ifOut, days) => {
  const day = { week, weekday }
  expect([stageOf(day), stageOf(day, true)]).toEqual([stage, ifOut])
  // A single day has ten characters and a range has more, so the length of the expected text tells
  // which time_type belongs to it.
  expect(rangeOf(day, today)).toEqual({ add_day: days, time_type: days.length > 10 ? 2 : 1 })
})

// A rank of 0 means no place, and wins nothing. The place goes before the honour: in stage 3 rank
// 4 is through in spite of the honour, and rank 16 needs it. In stage 4 the tier decides as well:
// rank 1 brings the best prize in tier 1, a smaller one in tier 3 and none in tier 0.
test.each<[stage: ContestStage, rank: number, tier: ContestTier, honour: boolean, text: RegExp]>([
  [2, 1, 3, false, /5000积分$/],
  [2, 3, 1, false, /3000积分$/],
  [2, 4, 1, true, /^很遗憾上周未获得奖励/],
  [2, 0, 1, false, /^很遗憾上周未获得奖励/],
  [3, 2, 1, false, /800油卡$/],
  [3, 4, 1, true, /^恭喜你已出圈/],
  [3, 15, 1, false, /^恭喜你已出圈/],
  [3, 16, 1, true, /获得荣誉奖$/],
  [3, 16, 1, false, /^很遗憾未出圈/],
  [3, 0, 1, true, /^很遗憾未出圈/],
  [4, 1, 1, false, /五菱mini$/],
  [4, 3, 1, false, /电动车$/],
  [4, 2, 2, false, /电动车$/],
  [4, 1, 3, false, /电动车$/],
  [4, 3, 3, true, /800油卡$/],
  [4, 1, 0, false, /^很遗憾未获得奖励！$/],
  [4, 4, 2, true, /获得荣誉奖$/],
  [4, 4, 2, false, /^很遗憾未获得奖励！$/],
])('stage %i, rank %i, tier %i, honour %s: %s', (stage, rank, tier, honour, text) =>
  expect(resultText(stage, rank, tier, honour)).toMatch(text),
)

test('what a day and a rank say', () => {
  const figures = { order_count: '26', order_effect_ave: 0 }
  const served = (stage: ContestStage, week: number, weekday: number) => servedText(stage, { week, weekday }, figures)
  // An average of 0 is written as dashes, while the number of orders stays.
  expect(served(2, 3, monday)).toBe('上周共服务完成26单，周均时效--分钟')
  // Stage 4 speaks of the whole final in week 10 alone. In week 9 it reads like any other week,
  // and on a Tuesday there is no text.
  expect(served(4, 10, monday)).toBe('总决赛服务完成26单，平均时效--分钟')
  expect(served(4, 9, monday)).toBe(served(2, 3, monday))
  expect(served(3, 7, tuesday)).toBe('')

  // A rank given as text counts like a number, and an empty one invites nobody. The field is then
  // absent, not false.
  expect(cityText(2, { week: 3, weekday: monday }, '3').invites).toBe(true)
  expect(cityText(2, { week: 3, weekday: monday }, '').invites).toBeUndefined()
  expect(cityText(3, { week: 6, weekday: monday }, 1).invites).toBe(true)
  // Stage 3 has its text on the Monday of week 6, and one week later there is none left.
  expect(cityText(3, { week: 7, weekday: monday }, 1).lines).toEqual([])
})

// The share needs rounding: 0.57 * 100 gives 56.99999999999999 in floating point, and must read
// 57%. One decimal is kept where there is one, as in 92.5%.
test.each([
  [0.57, '57%'],
  ['0.925', '92.5%'],
  [0, '--%'],
  [null, '--%'],
])('the share %s reads %s', (ratio, text) => expect(shareText(ratio)).toBe(text))

test('a figure of 0 or none is a dash', () =>
  expect([0, '0', '', undefined, '12'].map(figureText)).toEqual(['--', '--', '--', '--', '12']))

test('the halls open on Mondays from noon', () => {
  // Months count from 0, so 2 is March. The 4th is a Monday, and the halls shut as soon as Tuesday
  // begins.
  const at = (...time: [day: number, hour: number, minute: number, second: number]) =>
    isQuizTime(new Date(2024, 2, ...time).getTime())
  expect([at(4, 11, 59, 59), at(4, 12, 0, 0), at(4, 23, 59, 59), at(5, 0, 0, 0)]).toEqual([false, true, true, false])
})

// The silver hall is tested at the edges of weeks 3 to 6 and needs is_jh, the gold hall at those
// of weeks 7 to 10 without it. In an open week is_answer 0 turns the hall to used. Without any
// eligibility both stay shut.
test.each([
  [2, { is_jh: 1, is_answer: 1 }, 'shut', 'shut'],
  [3, { is_jh: 1, is_answer: 1 }, 'open', 'shut'],
  [6, { is_jh: '1', is_answer: '0' }, 'used', 'shut'],
  [6, { is_jh: 0, is_answer: 1 }, 'shut', 'shut'],
  [3, undefined, 'shut', 'shut'],
  [7, { is_jh: 0, is_answer: 1 }, 'shut', 'open'],
  [10, { is_answer: 0 }, 'shut', 'used'],
  [11, { is_jh: 1, is_answer: 1 }, 'shut', 'shut'],
])('week %i with %o: silver %s, gold %s', (week, eligibility, silver, gold) => {
  expect(hallsFor(week, eligibility, false)).toMatchObject({ silver, gold })
  // The last argument shuts the gold hall in every row and leaves the silver one as it was.
  expect(hallsFor(week, eligibility, true)).toMatchObject({ silver, gold: 'shut' })
})

// Exactly 30 is enough, and a balance that is empty or missing counts as short.
test('the gold hall asks for 30 points', () =>
  expect([29, '29', '', undefined, 30, '100'].map(isShort)).toEqual([true, true, true, true, false, false]))

// The times hold colons of their own, so a split at each colon would cut "10:00-17:00" short. The
// semicolon at the end must not add an empty third option.
test('an option keeps what stands behind its first colon', () =>
  expect(optionsOf({ q_select: 'A:10:00-17:00;B:全天;' })).toEqual([
    { option: 'A', content: '10:00-17:00' },
    { option: 'B', content: '全天' },
  ]))

// Unlike in figureText, 0 is a real value here, and only empty ones become dashes. Up to 999 the
// average stays in minutes; above that it is divided by 60: 999.5 / 60 = 16.658, written as
// 16.66h, and 1020 / 60 = 17 without decimals.
test.each([
  [0, '0min'],
  ['0', '0min'],
  ['', '--'],
  [null, '--'],
  [45.456, '45.46min'],
  [999, '999min'],
  [999.5, '16.66h'],
  ['1020', '17h'],
])('an average of %s reads %s', (value, text) => expect(averageText(value)).toBe(text))

test('the newest ranking comes first, and the kept statistics stay as they are', () => {
  const statistics = {
    cityPMList: [
      { add_day: '2023-03-13', nameType: '每日' },
      { add_day: '2023-03-06 - 2023-03-12', nameType: 'W1' },
    ],
    cityBDList: [{ mybd: { city_name: '武汉市' } }, { mybd: '' as const, otherbd: null }, {}],
  }
  const before = structuredClone(statistics)
  // The second round would come out in the opposite order if the first had reversed the given
  // lists in place.
  for (const _time of [1, 2]) {
    const { rows, boards, city } = rankingsOf(statistics, false)
    // A range is named by its last day, and the year is dropped: "2023-03-06 - 2023-03-12" becomes
    // 03-12.
    expect(rows.map(({ day }) => day)).toEqual(['03-12', '03-13'])
    expect(boards.map(({ title }) => title)).toEqual(['W3周赛榜单', 'W2周赛榜单', 'W1周赛榜单'])
    // Just one of the three entries names a city. The others hold an empty text or nothing, and
    // must be passed over.
    expect(city).toBe('武汉市')
  }
  expect(statistics).toEqual(before)
  expect(rankingsOf({}, true)).toMatchObject({ rows: [], boards: [] })
  // A row without a day still gets its place in the list, with an empty day and a dash for the
  // rank.
  expect(rankingsOf({ dealerPMList: [{ add_day: null }] }, true).rows).toMatchObject([{ day: '', rank: '--' }])
})
