import { sameCode } from '@/common/values/codes'
import type { SfaGoodsRecord } from '../goodsList/records'

export type NamedGoods = Pick<SfaGoodsRecord, 'goodsSku' | 'goodsName' | 'goodsBrand' | 'goodsModel'>

export interface GoodsLine extends NamedGoods {
  num: number
}

export const lineOf = ({ goodsSku, goodsName, goodsBrand, goodsModel }: NamedGoods, num: number): GoodsLine => ({
  goodsSku,
  goodsName,
  goodsBrand,
  goodsModel,
  num,
})

export const findLine = (lines: GoodsLine[], goods: NamedGoods) =>
  lines.find(line => sameCode(line.goodsSku, goods.goodsSku))

export const wanted = (lines: GoodsLine[]) => lines.filter(line => line.num > 0)

export const piecesIn = (lines: GoodsLine[]) => lines.reduce((total, line) => total + line.num, 0)
