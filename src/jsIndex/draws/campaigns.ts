import type { PictureName } from '@/common/pictures/pictures'

interface DrawCampaign {
  top: PictureName
  /** Of one draw, in points. */
  cost: number
  /** Counts the prize. */
  unit: string
}

const campaign = (top: PictureName, cost: number, unit = '台'): DrawCampaign => ({ top, cost, unit })

const campaigns = [
  campaign('points/flip-1', 300),
  campaign('points/flip-2', 400),
  campaign('points/flip-3', 600),
  campaign('points/flip-4', 800),
  campaign('points/flip-5', 300),
  campaign('points/flip-6', 500),
  campaign('points/flip-7', 1000, '部'),
]

/** They are counted from 1. Nothing for one that does not exist. */
export const campaignOf = (type = ''): DrawCampaign | undefined => campaigns[Number(type) - 1]
