import { shallowRef } from 'vue'
import { showToast } from '@/app/ui'
import { showRefusal, useAction } from '@/common/action'
import { type BackendReply } from '@/common/backend'
import type { ShopRow } from './records'

/** Looks one shop or provider up by what was typed. */
export function useFoundShop<Shop extends ShopRow>(ask: () => Promise<BackendReply<Shop | '' | null>>) {
  const found = shallowRef<Shop>()
  const { run } = useAction()

  const search = () =>
    run({
      overlay: '查询中',
      send: ask,
      then({ data }) {
        found.value = data && data.user_id ? data : undefined
        if (!found.value) showToast('未查询到相关用户')
      },
      refused(reply) {
        found.value = undefined
        showRefusal(reply)
      },
    })

  return { found, search }
}
