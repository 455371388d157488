import { computed, toRefs } from 'vue'
import { showToast } from '@/app/ui'
import { useKept } from '@/common/forms/draft'
import { useAction } from '@/common/records/action'

/** Looks one shop or provider up by `keyword`. What was found counts only while the field holds that text. */
export function useFoundShop<Shop>(read: (keyword: string) => Promise<Shop | undefined>) {
  const { keyword, answer } = toRefs(
    useKept('looked up', { keyword: '', answer: undefined as { asked: string; shop?: Shop } | undefined }),
  )
  const action = useAction()

  function search() {
    const asked = keyword.value
    return action.read({
      overlay: '查询中',
      load: () => read(asked),
      then(shop) {
        answer.value = { asked, shop }
        if (!shop) showToast('未查询到相关用户')
      },
      refused({ message }) {
        answer.value = undefined
        showToast(message)
      },
    })
  }

  function clear() {
    keyword.value = ''
    answer.value = undefined
  }

  const found = computed(() => (answer.value?.asked === keyword.value ? answer.value.shop : undefined))
  return { keyword, found, search, clear }
}
