import { requests } from '@/common/requests/backend'
import { dataOf } from '@/common/requests/reply'
import { sessionUser } from '@/common/session/current'
import type { CoinBalance } from './coins'

export const readCoins = async () =>
  dataOf(await requests.recycling<CoinBalance>('userService/queryKrb', { userId: sessionUser()?.userId })) ?? {}
