import { requests } from '@/common/requests/backend'
import { dataOf } from '@/common/requests/reply'
import { sessionUser } from '@/common/session/current'
import { wholesaleId } from '@/jsIndex/account/account'
import type { CardRewardInfo } from './rewards'

export const readCardRewards = async () =>
  dataOf(
    await requests.recycling<CardRewardInfo>('zbkController/rzd4Jl', {
      userId: sessionUser()?.userId,
      dealerId: wholesaleId(),
    }),
  )
