/*
 * Reads the oil campaign for a shop's order and for a provider's overview, both under the session
 * user's id and type.
 */
import { requests } from '@/common/requests/backend'
import { dataOf } from '@/common/requests/reply'
import { sessionUser } from '@/common/session/current'
import type { OilCampaign, OilProviderFigures } from './campaign'

/**
 * Read anew for each request, so a changed session counts at once.
 */
const user = () => ({ userId: sessionUser()?.userId, userType: sessionUser()?.userType })

export const readOilCampaign = async () =>
  dataOf(await requests.sfa<OilCampaign>('newAct/queryJyActZdsGoodsList', user()))

export const readProviderFigures = async () =>
  dataOf(await requests.sfa<OilProviderFigures>('newAct/queryJyActFwsDetail', user()))
