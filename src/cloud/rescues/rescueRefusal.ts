import { ref, shallowRef } from 'vue'
import { showToast } from '@/app/ui'
import type { Action } from '@/common/action'
import { accepted, type OrderServerReply } from '@/common/backend'
import { isOneOf, sameCode } from '@/common/codes'
import { jobCaller } from '@/cloud/jobs/caller'
import { callJobs, refuseJob } from '@/cloud/jobs/calls'
import type { RescueOptionLists } from '@/cloud/jobs/records'
import { leaveTrail } from './trail'

/** The reasons that a rescue can be refused or cancelled for: they change with how far it is. */
export function reasonsFor(lists: RescueOptionLists, dStatus: string | undefined, userType: 1 | 2) {
  const name = isOneOf(dStatus, 0, 5)
    ? (`RESCUE_REFUSE_OPT${userType}` as const)
    : sameCode(dStatus, 60)
      ? 'RESCUE_CANCLE_OPT3'
      : sameCode(dStatus, 65)
        ? 'RESCUE_CANCLE_OPT4'
        : 'RESCUE_CANCLE_OPT2'
  return (lists[name] ?? []).map(reason => reason.d_name)
}

interface RefusalSteps {
  /** After a success; the sheet is closed by then, and the job has left the trail. */
  then(): unknown
  refused?(reply: OrderServerReply): unknown
  leaves?: boolean
  /** The pages on the road send the account's own code for who refuses. */
  ownCode?: boolean
}

/** Refusing or cancelling a rescue: a sheet that asks why, and the call. The sheet stays until the server has agreed. */
export function useRescueRefusal(action: Action, { then, refused, leaves, ownCode }: RefusalSteps) {
  const tkshow = ref(false)
  const title = ref('')
  const jdyy = ref<string[]>([])
  const jdlist = shallowRef<RescueOptionLists>()
  let job: { dId: string; dStatus?: string }

  async function load() {
    const reply = await callJobs<RescueOptionLists>('queryRescueOptionList')
    jdlist.value = accepted(reply) ? (reply.biz.data ?? {}) : undefined
    return reply
  }
  void load()

  async function doReject(dId: string, dStatus: string | undefined, verb: string) {
    if (!jdlist.value) await action.run({ overlay: '加载中~', send: load })
    if (!jdlist.value) return
    job = { dId, dStatus }
    title.value = `${verb}原因：`
    jdyy.value = reasonsFor(jdlist.value, dStatus, jobCaller().userType)
    if (jdyy.value.length) tkshow.value = true
    else showToast('暂无可选项')
  }

  function tojd({ reason, remark }: { reason: string; remark: string }) {
    const { userType, user_type } = jobCaller()
    const byStaff = ownCode ? !sameCode(user_type, 1) : userType === 2
    const { dId, dStatus } = job
    return action.run({
      overlay: '提交中~',
      leaves,
      refused,
      send: () =>
        refuseJob(dId, byStaff, {
          reason,
          refuseReason: reason,
          refuseRmark: remark,
          userType: ownCode ? user_type : userType,
        }),
      then() {
        tkshow.value = false
        if (sameCode(dStatus, 60)) void leaveTrail(dId)
        return then()
      },
    })
  }

  return { tkshow, title, jdyy, doReject, tojd }
}
