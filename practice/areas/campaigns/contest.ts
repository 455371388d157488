/*
 * Serves the city contest: its figures, challenges to providers and a quiz that pays points. What
 * callers change lives in two sets of world.cityContest. A challenge adds an id to the first, and
 * the standing reads it back; an award adds a member to the second, and the eligibility check
 * reads that. The award also books points to the member, whose balance the eligibility answer
 * shows.
 */
import { currentWeek, figures, periodTexts, questions, statistics } from '../../campaigns/contest'
import { balanceOf, book } from '../../points/purses'
import { done, refused, type Area, type Handler, type Link, type World } from '../../practice'
import { svgFile } from '../../svgFile'

/**
 * Without a kept aspect ratio the picture stretches to whatever box the page gives it, leaving no
 * margins.
 */
const drawing = (height: number, body: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" width="700" height="${height}" preserveAspectRatio="none" viewBox="0 0 700 ${height}">${body}</svg>`

const head = (colour: string) =>
  drawing(
    260,
    `<rect width="700" height="260" fill="${colour}"/><circle cx="640" cy="20" r="120" fill="#fff" opacity=".3"/>`,
  )

/** The frames that the order server stores. */
const frames = {
  9828198: drawing(200, '<rect width="700" height="200" fill="#fff8ef"/>'),
  9828497: head('#ffe3bd'),
  9828507: drawing(
    30,
    '<rect width="700" height="30" fill="#fff8ef"/><rect y="20" width="700" height="10" fill="#ffe3bd"/>',
  ),
  9828526: head('#ffe9c9'),
  9828528: head('#ffe0c4'),
  9842581: drawing(80, '<rect width="700" height="80" fill="#ffe9d6"/>'),
}

/**
 * The audit flag goes from 0 to 1 once challenge has stored the same id.
 */
const standing: Handler = ({ call }, { cityContest }) =>
  done({
    dealerDto: { dLj: '2', dLjAudit: cityContest.challenged.has(String(call!.id)) ? 1 : 0 },
    dealerMap: figures,
    cityMap: { city_name: '武汉市', active_level: 1, effect_rank: 2 },
  })

const challenge: Handler = ({ call }, { cityContest: { challenged } }) => {
  const id = String(call!.id)
  if (!id) return refused('未找到服务商')
  if (challenged.has(id)) return refused('您已发起过挑战')
  challenged.add(id)
  return done()
}

/** Each hall takes one attempt of a member. */
const mayAnswer = ({ cityContest }: World, wid: string) => !cityContest.answered.has(wid)

/**
 * Asking changes nothing; the attempt is used up in award.
 */
const eligibility: Handler = ({ call }, world) => {
  const wid = String(call!.wid)
  return done({ jf: String(balanceOf(world, wid)), is_jh: 1, is_answer: mayAnswer(world, wid) ? 1 : 0 })
}

const award: Handler = ({ call }, world) => {
  const { did, ruleId } = call!
  // Rule 101 pays 200 points and rule 102 pays 300. Another rule finds undefined and is refused on
  // the next line, before an attempt is used up.
  const points = { 101: 200, 102: 300 }[Number(ruleId)]
  if (!did || !points) return refused('请先注册会员')
  // Tested again because the eligibility answer may be out of date by now. The member is marked
  // before the points are booked, so a repeated call ends here.
  if (!mayAnswer(world, String(did))) return refused('本周已答题，请勿重复提交')
  world.cityContest.answered.add(String(did))
  book(world, String(did), '城市PK答题', points)
  return done()
}

const link = (text: string, page: string): Link => ({ text, as: 'provider', page: `/citypk/pages/${page}` })

export default {
  title: '城市PK赛',
  after: ['points/mall'],
  start(world) {
    world.cityContest ??= { challenged: new Set(), answered: new Set() }
    // Frames are written at each start, whereas contest sets that exist already are kept. A key
    // looks like "order 9828198".
    for (const [id, frame] of Object.entries(frames)) world.files.set(`order ${id}`, svgFile(frame))
  },
  endpoints: {
    'order dealer.frame.dealer/queryDayWeek': () => done(String(currentWeek)),
    'order dealer.frame.dealer/queryPKday': () => done(periodTexts()),
    'order dealer.frame.dealer/queryDealerPM': standing,
    'order dealer.frame.dealer/upDealerLj': challenge,
    'order dealer.frame.dealer/queryStatisticsPM': () => done(statistics()),
    'order dealer.frame.dealer/queryDealerXX': eligibility,
    'order dealer.frame.dealer/queryQuestionLibrary': ({ call }) => done(questions.slice(0, Number(call!.limit))),
    'order dealer.frame.dealer/addQuestionJF': award,
  },
  links: [
    link('网单时效PK', 'index'),
    link('积分轰趴馆', 'pkUnitHome'),
    link('题库练习', 'answer'),
    link('银馆答题', 'answer?endTime=3&ruleId=101'),
    link('个人排名', 'personRank?type=person'),
    link('城市榜单', 'personRank?type=city'),
  ],
} satisfies Area
