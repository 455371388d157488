import { computed, ref, shallowRef } from 'vue'
import { usePagedList } from '@/common/records/pagedList'
import { readLessons, type ClassCategory } from './calls'

/** The lessons of the chosen categories, which come with the lessons themselves. */
export function useLessonList() {
  const searchVal = ref('')
  const levelOneList = shallowRef<ClassCategory[]>([])
  /** The categories below one of the first level. */
  const below = shallowRef<{ current: number; list: ClassCategory[] }>()
  const chosen = ref<{ classTypId: string | number; classTypId2: string | number }>({ classTypId: '', classTypId2: '' })
  /** The marked positions. */
  const current = ref(0)
  const current2 = ref(0)
  let first = true
  let asked = 0

  const list = usePagedList({
    filters: { searchVal, chosen, current, current2 },
    question: () => ({ infoContent: searchVal.value, ...chosen.value }),
    async load({ infoContent }, page, limit) {
      const mine = ++asked
      // The first answer brings the categories that the next page is asked for.
      const answer = await readLessons({ infoContent, ...chosen.value }, page, limit)
      if (mine === asked) take(answer)
      return answer
    },
  })

  function take(answer: Awaited<ReturnType<typeof readLessons>>) {
    levelOneList.value = answer.levelOneList
    below.value = { current: current.value, list: answer.levelTwoList }
    if (first) {
      chosen.value = {
        classTypId: answer.levelOneList[0]?.classTypeId ?? '',
        classTypId2: answer.levelTwoList[0]?.classTypeId ?? '',
      }
      first = false
    }
    if (!answer.levelTwoList.length) chosen.value.classTypId2 = ''
  }

  const levelTwoList = computed(() => (below.value?.current === current.value ? below.value.list : []))

  return {
    list,
    searchVal,
    levelOneList,
    levelTwoList,
    current,
    current2,
    toActive(at: number) {
      current.value = at
      current2.value = 0
      chosen.value = { classTypId: levelOneList.value[at].classTypeId, classTypId2: '' }
      void list.restart()
    },
    change2(at: number) {
      current2.value = at
      chosen.value.classTypId2 = levelTwoList.value[at].classTypeId
      void list.restart()
    },
  }
}
