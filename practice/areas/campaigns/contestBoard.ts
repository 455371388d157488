/*
 * Answers the manager's board with eight made-up rankings, list1 to list8, of 2 to 72 rows.
 */
import { ok, type Area, type Handler } from '../../practice'

const towns = ['武汉', '宜昌', '襄阳', '黄石', '荆州', '十堰', '孝感', '鄂尔多斯市东胜区']
const trades = ['蓄电池有限公司', '汽配商行', '电源', '汽车电器销售服务有限责任公司']

/**
 * Group 1 starts at NC421000 and group 2 at NC422000, so numbers stay distinct up to 1000 rows a
 * list.
 */
const rows = (group: number, count: number) =>
  Array.from({ length: count }, (_, at) => ({
    dealer_nc_no: `NC${420000 + group * 1000 + at}`,
    dealer_name: towns[(group + at) % towns.length] + trades[(group * 3 + at) % trades.length],
  }))

const board: Handler = () =>
  ok(Object.fromEntries([5, 9, 30, 12, 72, 3, 2, 8].map((count, at) => [`list${at + 1}`, rows(at + 1, count)])))

export default {
  title: 'Karsto红人课堂与竞赛榜',
  endpoints: { 'sale saleReport/queryJxsPhByYwjl': board },
  links: [{ text: '经销商销售竞赛榜', as: 'manager', page: '/activity/fightHard/index' }],
} satisfies Area
