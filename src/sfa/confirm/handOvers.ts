import { defineHandOver } from '@/common/navigation/handOver'

export interface SeriesLine {
  actGoodsId?: string | number
  goodsCount: string | number
}

/** The lines of a series order, which has no cart. An empty list once they are ordered. */
export const seriesLines = defineHandOver<SeriesLine[]>('newdataArray', { kept: true })

/** The numbers of all orders of one submission, joined by ",". */
export const orderNumbers = defineHandOver<string>('SubmitorderNo', { kept: true })
