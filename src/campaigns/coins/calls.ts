import { requests } from '@/common/backend'
import { unlessRefused } from '@/common/quietly'
import { dataOf } from '@/common/reply'
import { sessionUser } from '@/common/session/current'
import type { CoinBalance } from './coins'

/** Nothing when the backend won't tell. */
export const readCoins = () =>
  unlessRefused(
    requests
      .doPostRecycle<CoinBalance>('userService/queryKrb', { userId: sessionUser()?.userId })
      .then(reply => dataOf(reply) ?? {}),
  )
