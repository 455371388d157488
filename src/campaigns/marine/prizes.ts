/*
 * Lists the prizes and adds up what a choice of them costs in batteries. Two of `goods1` and one
 * of `goods2` cost 2 × 8 + 20 = 36.
 */
import type { PictureName } from '@/common/pictures/pictures'

/** How many of each prize a shop takes. */
export interface PrizeCounts {
  goods1: number
  goods2: number
}

export interface MarinePrize {
  field: keyof PrizeCounts
  title: string
  tag: string
  /** What one of them costs. */
  batteries: number
  unit: string
  picture: PictureName
}

/**
 * `costOf` walks this list, so a prize missing here would cost nothing.
 */
export const prizes: MarinePrize[] = [
  {
    field: 'goods1',
    title: '专业下水裤',
    tag: '防水耐磨',
    batteries: 8,
    unit: '只/条',
    picture: 'campaigns/prize-waders',
  },
  {
    field: 'goods2',
    title: 'Karsto优品Sorvane船舶专用机油',
    tag: '18L/桶',
    batteries: 20,
    unit: '只/桶',
    picture: 'campaigns/prize-oil',
  },
]

/** In batteries. */
export const costOf = (counts: PrizeCounts) =>
  prizes.reduce((cost, { field, batteries }) => cost + batteries * counts[field], 0)

export const tooFew = '未兑奖数量不足'
