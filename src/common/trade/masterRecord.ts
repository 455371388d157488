import { requests } from '../requests/backend'
import { defineHandOver } from '../navigation/handOver'
import { dataOf } from '../requests/reply'
import type { BaseUserRecord } from '../session/records'

/** The shop or user whose record the next page shows. */
export const openedUserId = defineHandOver<string>('detuserId', { kept: true })

/** Anybody's master record on the recycling backend. */
export const readMaster = async (userId: string | undefined) =>
  dataOf(await requests.recycling<BaseUserRecord>('appUserService/queryBaseUserInfoById', { userId }))
