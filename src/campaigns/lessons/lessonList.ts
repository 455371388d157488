import { reactive, ref, shallowRef } from 'vue'
import { usePagedList } from '@/common/records/pagedList'
import { readLessons, type ClassCategory } from './calls'

/** The lessons of the chosen categories, which come with the lessons themselves. */
export function useLessonList() {
  const searchVal = ref('')
  const levelOneList = shallowRef<ClassCategory[]>([])
  const levelTwoList = shallowRef<ClassCategory[]>([])
  const chosen = reactive<{ classTypId: string | number; classTypId2: string | number }>({
    classTypId: '',
    classTypId2: '',
  })
  /** The marked positions. */
  const current = ref(0)
  const current2 = ref(0)
  let first = true
  let asked = 0

  const list = usePagedList({
    filters: searchVal,
    async load(infoContent, page, limit) {
      const mine = ++asked
      // The first answer brings the categories that the next page is asked for.
      const answer = await readLessons({ infoContent, ...chosen }, page, limit)
      if (mine === asked) take(answer)
      return answer
    },
  })

  function take(answer: Awaited<ReturnType<typeof readLessons>>) {
    levelOneList.value = answer.levelOneList
    levelTwoList.value = answer.levelTwoList
    if (first) {
      chosen.classTypId = answer.levelOneList[0]?.classTypeId ?? ''
      chosen.classTypId2 = answer.levelTwoList[0]?.classTypeId ?? ''
      first = false
    }
    if (!answer.levelTwoList.length) chosen.classTypId2 = ''
  }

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
      chosen.classTypId = levelOneList.value[at].classTypeId
      chosen.classTypId2 = ''
      // They belong to the former category.
      levelTwoList.value = []
      void list.restart()
    },
    change2(at: number) {
      current2.value = at
      chosen.classTypId2 = levelTwoList.value[at].classTypeId
      void list.restart()
    },
  }
}
