import { requests } from '@/common/requests/backend'
import type { BackendReply } from '@/common/requests/reply'

export type Row = Record<string, string | number>

/** Asks the recycling backend. The tests know the sample records, so they take `data` as present. */
export const ask = async <Data = Row>(path: string, fields: object) =>
  (await requests.recycling<Data>(path, { ...fields })) as BackendReply & { data: Data }
