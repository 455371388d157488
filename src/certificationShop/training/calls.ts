import type { Change } from '@/common/records/action'
import { requests } from '@/common/requests/backend'
import { dataOf, rowsOf } from '@/common/requests/reply'
import { sessionUser } from '@/common/session/current'
import { filedFields, type Filing } from './filing'
import { isTrained, isUnderWay, type RzdAfterTrainRecord, type RzdTrainStatus, type TrainingRow } from './records'

export const readTrainings = async ({ rzStatus, recordInfo }: { rzStatus: RzdTrainStatus; recordInfo: string }) =>
  rowsOf(
    await requests.doPost3<TrainingRow[]>('rzdAfterService/queryRzdAfterTrainList', {
      userId: sessionUser()?.userId,
      rzStatus,
      recordInfo,
    }),
  )

export async function readTraining(userId: string) {
  const path = 'rzdAfterService/queryRzdAfterTrainDetail'
  const training = userId ? dataOf(await requests.doPost3<RzdAfterTrainRecord>(path, { userId })) : undefined
  return training?.id ? training : undefined
}

/** For a training that has not begun. */
export const userSign = (userId: string, { id }: RzdAfterTrainRecord): Change => ({
  key: ['userSign', userId, id],
  send: () => requests.doPost3('rzdAfterService/userSign', { userId }),
  async isDone() {
    const now = await readTraining(userId)
    return now !== undefined && (isUnderWay(now) || isTrained(now))
  },
})

/** The same filing twice does no harm. */
export const saveFiling = ({ id }: RzdAfterTrainRecord, filing: Filing): Change => ({
  send: () => requests.doPost3('rzdAfterService/saveUser', { id, ...filedFields(filing) }),
})
