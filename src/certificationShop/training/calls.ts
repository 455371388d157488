/*
 * Lists trainings, reads one, signs a user in to it and saves its filing. The sign-in is judged by
 * reading the training again through `readTraining`, whereas a filing is sent without such a
 * check.
 */
import type { Change } from '@/common/records/action'
import { changedRecord } from '@/common/records/recordChange'
import { patient, requests } from '@/common/requests/backend'
import { dataOf, rowsOf } from '@/common/requests/reply'
import { neededUserId } from '@/common/session/current'
import { filedFields, type Filing } from './filing'
import { isTrained, isUnderWay, type TrainingRecord, type TrainingStatus, type TrainingRow } from './records'

export const readTrainings = async ({ rzStatus, recordInfo }: { rzStatus: TrainingStatus; recordInfo: string }) =>
  rowsOf(
    await requests.recycling<TrainingRow[]>(
      'rzdAfterService/queryRzdAfterTrainList',
      {
        userId: neededUserId(),
        rzStatus,
        recordInfo,
      },
      patient,
    ),
  )

/**
 * Gives undefined without a request when the user id is empty, and also when the reply holds no
 * training with an id.
 */
export async function readTraining(userId: string) {
  const path = 'rzdAfterService/queryRzdAfterTrainDetail'
  const training = userId ? dataOf(await requests.recycling<TrainingRecord>(path, { userId }, patient)) : undefined
  return training?.id ? training : undefined
}

/** For a training that has not begun. */
export const signIn = (userId: string, { rzStatus }: TrainingRecord): Change => ({
  record: changedRecord({
    name: `training of ${userId}`,
    entered: 'nothing',
    async read() {
      const training = await readTraining(userId)
      // Without a training there is no state to compare, so undefined is passed on instead of a
      // record with an empty status.
      return training && { rzStatus: training.rzStatus }
    },
    shown: { rzStatus },
    // A training that is already completed counts too, since its status may have moved past the
    // sign-in by the time it is read.
    isDone: now => isUnderWay(now) || isTrained(now),
  }),
  send: () => requests.recycling('rzdAfterService/userSign', { userId }, patient),
})

/** The same filing twice does no harm. */
export const saveFiling = ({ id }: TrainingRecord, filing: Filing) =>
  requests.recycling('rzdAfterService/saveUser', { id, ...filedFields(filing) }, patient)
