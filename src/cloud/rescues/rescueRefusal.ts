import { ref } from 'vue'
import { showToast } from '@/app/ui'
import type { Action } from '@/common/records/action'
import { isOneOf, sameCode } from '@/common/values/codes'
import { quietly } from '@/common/requests/quietly'
import { listIn } from '@/common/requests/reply'
import { jobCaller } from '@/cloud/jobs/caller'
import { refuseJob, type HeldJob } from '@/cloud/jobs/calls'
import type { RescueReasons } from '@/cloud/jobs/records'
import { readReasons } from './calls'
import { leaveTrail } from './trail'

/** The reasons that a rescue can be refused or cancelled for: they change with how far it is. */
export function reasonsFor(lists: RescueReasons, dStatus: string | undefined, userType: 1 | 2) {
  const name = isOneOf(dStatus, 0, 5)
    ? (`RESCUE_REFUSE_OPT${userType}` as const)
    : sameCode(dStatus, 60)
      ? 'RESCUE_CANCLE_OPT3'
      : sameCode(dStatus, 65)
        ? 'RESCUE_CANCLE_OPT4'
        : 'RESCUE_CANCLE_OPT2'
  return listIn(lists[name]).map(reason => reason.d_name)
}

interface RefusalSteps {
  /** After a success; the sheet is closed by then, and the job has left the trail. */
  then(): unknown
  leaves?: boolean | number
  /** The pages on the road send the account's own code for who refuses. */
  ownCode?: boolean
}

/** Refusing or cancelling a rescue: a sheet that asks why, and the call. The sheet stays until the server has agreed. */
export function useRescueRefusal(action: Action, { then, leaves, ownCode }: RefusalSteps) {
  const asksWhy = ref(false)
  const title = ref('')
  const reasons = ref<string[]>([])
  let lists: RescueReasons | undefined
  let job: HeldJob

  const load = async () => (lists = await readReasons())
  void quietly(load())

  /** `dStatus` chooses the reasons. */
  async function askWhy(refusedJob: HeldJob, verb: string, dStatus = refusedJob.dStatus) {
    if (action.running.value || !(lists || (await action.read({ overlay: '加载中~', load })))) return
    job = refusedJob
    title.value = `${verb}原因：`
    reasons.value = reasonsFor(lists ?? {}, dStatus, jobCaller().userType)
    if (reasons.value.length) asksWhy.value = true
    else showToast('暂无可选项')
  }

  function refuse({ reason, remark }: { reason: string; remark: string }) {
    const { userType, accountType } = jobCaller()
    const byStaff = ownCode ? !sameCode(accountType, 1) : userType === 2
    const fields = { reason, refuseReason: reason, refuseRmark: remark, userType: ownCode ? accountType : userType }
    const { dId: jobId, dStatus } = job
    return action.run({
      ...refuseJob(job, byStaff, fields),
      overlay: '提交中~',
      done: '取消成功',
      leaves,
      changed: () => (asksWhy.value = false),
      then() {
        asksWhy.value = false
        if (sameCode(dStatus, 60)) leaveTrail(jobId)
        return then()
      },
    })
  }

  return { asksWhy, title, reasons, askWhy, refuse }
}
