import { computed, shallowRef, toRefs } from 'vue'
import { useKept } from '@/common/forms/draft'
import { usePagedList } from '@/common/records/pagedList'
import { readLessons, type ClassCategory, type LessonQuestion } from './calls'

interface LessonFilters {
  searchVal: string
  chosen: Omit<LessonQuestion, 'infoContent'>
  /** The marked positions. */
  current: number
  current2: number
  /** No category is chosen yet: the first answer brings them. */
  isFirst: boolean
}

/** The lessons of the chosen categories, which come with the lessons themselves. */
export function useLessonList() {
  const filters = useKept<LessonFilters>('filters', {
    searchVal: '',
    chosen: { classTypId: '', classTypId2: '' },
    current: 0,
    current2: 0,
    isFirst: true,
  })
  const levelOneList = shallowRef<ClassCategory[]>([])
  /** The categories below one of the first level. */
  const below = shallowRef<{ current: number; list: ClassCategory[] }>()
  let asked = 0

  const list = usePagedList({
    filters,
    question: () => ({ infoContent: filters.searchVal, ...filters.chosen }),
    async load({ infoContent }, page, limit) {
      const mine = ++asked
      // The first answer brings the categories that the next page is asked for.
      const answer = await readLessons({ infoContent, ...filters.chosen }, page, limit)
      if (mine === asked) take(answer)
      return answer
    },
  })

  function take(answer: Awaited<ReturnType<typeof readLessons>>) {
    levelOneList.value = answer.levelOneList
    below.value = { current: filters.current, list: answer.levelTwoList }
    if (filters.isFirst) {
      filters.chosen = {
        classTypId: answer.levelOneList[0]?.classTypeId ?? '',
        classTypId2: answer.levelTwoList[0]?.classTypeId ?? '',
      }
      filters.isFirst = false
    }
    if (!answer.levelTwoList.length) filters.chosen.classTypId2 = ''
  }

  const levelTwoList = computed(() => (below.value?.current === filters.current ? below.value.list : []))

  return {
    list,
    ...toRefs(filters),
    levelOneList,
    levelTwoList,
    toActive(at: number) {
      Object.assign(filters, { current: at, current2: 0 })
      filters.chosen = { classTypId: levelOneList.value[at].classTypeId, classTypId2: '' }
      void list.restart()
    },
    change2(at: number) {
      filters.current2 = at
      filters.chosen.classTypId2 = levelTwoList.value[at].classTypeId
      void list.restart()
    },
  }
}
