import type { Change } from '@/common/records/action'
import { orderIn } from '@/common/records/lostOrder'
import { Changed } from '@/common/records/recordChange'
import { callOrderServer, type Fields } from '@/common/requests/backend'
import { quietly } from '@/common/requests/quietly'
import { readMaster } from '@/common/trade/masterRecord'
import { accepted, anyDataOf, listIn, messageOf, type Maybe, type Reply } from '@/common/requests/reply'
import { neededAccountId, playingUserId, pointsAccountId } from '../account/account'

type Code = string | number

export interface Prize {
  /** The name of its level. */
  prizeLvl?: string
  prizeText?: string
}

export interface Winner {
  contactName?: string | null
  prizeText?: string
}

export interface DrawResult extends Prize {
  /** A path on the order server; for coins one below the draw's folder. */
  prizePic?: string
  /** In the draw for coins: 1 for a prize order to confirm, 2 for nothing to confirm. */
  intRuleId?: Code
  /** The prize order. */
  orderId?: Code
}

interface DrawReply {
  prizeList?: Maybe<Prize[]>
  intgralVal?: Maybe<Code>
  drawCust?: Maybe<Code>
  drawList?: Maybe<Winner[]>
}

export interface DrawOverview {
  prizes: Prize[]
  balance: number
  /** Of one draw, in points or coins; "--" while the server names none, and decides. */
  cost: Code
  winners: Winner[]
}

const callDraws = <Data>(optCode: string, fields?: Fields) =>
  callOrderServer<Data>('dealer.frame.dealer', optCode, { workerId: pointsAccountId(), ...fields })

async function readDraw(optCode: string): Promise<DrawOverview> {
  const { prizeList, intgralVal, drawCust, drawList } = anyDataOf(await callDraws<DrawReply>(optCode)) ?? {}
  return {
    prizes: listIn(prizeList),
    balance: Number(intgralVal) || 0,
    cost: drawCust == null || drawCust === '' ? '--' : drawCust,
    winners: listIn(drawList),
  }
}

export const readPointsDraw = () => readDraw('queryDrawActing')
export const readCampaignDraw = () => readDraw('queryDrawActingNew')
export const readCoinDraw = () => readDraw('queryDrawActing1')

/** Nothing for a user without a master record. */
export async function readFreeDraws() {
  const record = await readMaster(playingUserId())
  return record && (Number(record.userFreeCj) || 0)
}

/** The server refuses a draw without a prize, although it was made and paid for. */
async function sendDraw(optCode: string, fields?: Fields): Promise<Reply<DrawResult>> {
  const reply = await callDraws<DrawResult>(optCode, fields)
  return !accepted(reply) && messageOf(reply) === '未中奖' ? { biz: { returnCode: 1 } } : reply
}

const draw = (optCode: string, fields?: Fields): Change<DrawResult> => ({
  ...orderIn('prizes'),
  before: async () => void neededAccountId(),
  send: () => sendDraw(optCode, fields),
  maybeDone: '网络异常，本次抽奖可能已计入，如有中奖请在抽奖订单中查看',
})

/** @param isFree the user was promised a free draw, which may have been used on another phone since */
export const drawForPoints = (isFree: boolean): Change<DrawResult> => ({
  ...draw('doDrawForPartner'),
  async before() {
    neededAccountId()
    if (isFree && (await quietly(readFreeDraws())) === 0) throw new Changed()
  },
})
export const drawForCoins = () => draw('doDrawForPartner1')
export const drawInCampaign = (cost: number) => draw('doDrawForPartnerNew', { jf: cost })
