import { requests } from '@/common/requests/backend'
import { dataOf } from '@/common/requests/reply'
import { sessionUser } from '@/common/session/current'
import { wholesaleId } from '@/common/session/roles'
import type { CardRewardCounts } from './rewards'

export const readCardRewards = async () =>
  dataOf(
    await requests.recycling<CardRewardCounts>('zbkController/rzd4Jl', {
      userId: sessionUser()?.userId,
      dealerId: wholesaleId(),
    }),
  )
