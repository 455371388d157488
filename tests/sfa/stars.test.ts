import { expect, test } from 'vitest'
import { ratingOf, starText } from '@/sfa/centre/stars'

test.each([
  [0, [3, 0], '您暂时无评级'],
  [2, [2], '恭喜您升级为2星级'],
  [2, [null, 2], '恭喜您升级为2星级'],
  ['4', [1, '3', 4], '恭喜您从3星级升级为4星级'],
  [3, [4, 3], '很遗憾您从4星级降级为3星级'],
])('level %s after %j', (star, levels, text) => {
  const starHistory = levels.map(starLevelShow => ({ starLevelShow }))
  expect(ratingOf({ star, starHistory }).message).toBe(`尊敬的会员，${text}`)
})

test('ratios without a base or a result are dashes, and a short history is filled up', () => {
  const { rows, updatedOn } = ratingOf({
    starHistory: [
      { month: 4, wdContractCount: '0', wdContractOverCount: 2, urgentOrderEffectAve: '0', zdsCount: 8, hyZdsCount: 0 },
      {
        month: 5,
        wdContractCount: 3,
        wdContractOverCount: 1,
        zdsCount: '8',
        hyZdsCount: 4,
        addTime: '2025-06-01 02:00:00',
      },
    ],
  })
  expect(rows.map(({ name, online, all }) => [name, ...online, ...all])).toEqual([
    ['4月', '--', '--', '--'],
    ['5月', '--', '33.33%', '50%'],
    ['暂无数据', '--', '--', '--'],
  ])
  expect([updatedOn, ratingOf({}).updatedOn]).toEqual(['2025-06-01', '--'])
  expect([0, 6, null, '5'].map(starText)).toEqual(['未评级', '未评级', '未评级', '五星级'])
})
