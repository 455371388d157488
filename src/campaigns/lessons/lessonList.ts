import { computed, shallowRef, toRefs } from 'vue'
import { useKept } from '@/common/forms/draft'
import { usePagedList } from '@/common/records/pagedList'
import { readLessons, type LessonCategory, type LessonQuestion } from './calls'

interface LessonFilters {
  searchVal: string
  chosen: Omit<LessonQuestion, 'infoContent'>
  /** The places of the category and of the one below it. */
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
  const { searchVal: keyword, current: category, current2: subcategory } = toRefs(filters)
  const categories = shallowRef<LessonCategory[]>([])
  /** The categories below one of the first level. */
  const below = shallowRef<{ category: number; list: LessonCategory[] }>()
  let asked = 0

  const list = usePagedList({
    filters,
    question: () => ({ infoContent: keyword.value, ...filters.chosen }),
    async load({ infoContent }, page, limit) {
      const mine = ++asked
      // The first answer brings the categories that the next page is asked for.
      const answer = await readLessons({ infoContent, ...filters.chosen }, page, limit)
      if (mine === asked) take(answer)
      return answer
    },
  })

  function take(answer: Awaited<ReturnType<typeof readLessons>>) {
    categories.value = answer.levelOneList
    below.value = { category: category.value, list: answer.levelTwoList }
    if (filters.isFirst) {
      filters.chosen = {
        classTypId: answer.levelOneList[0]?.classTypeId ?? '',
        classTypId2: answer.levelTwoList[0]?.classTypeId ?? '',
      }
      filters.isFirst = false
    }
    if (!answer.levelTwoList.length) filters.chosen.classTypId2 = ''
  }

  const subcategories = computed(() => (below.value?.category === category.value ? below.value.list : []))

  return {
    list,
    keyword,
    categories,
    category,
    subcategories,
    subcategory,
    chooseCategory(at: number) {
      category.value = at
      subcategory.value = 0
      filters.chosen = { classTypId: categories.value[at].classTypeId, classTypId2: '' }
      void list.restart()
    },
    chooseSubcategory(at: number) {
      subcategory.value = at
      filters.chosen.classTypId2 = subcategories.value[at].classTypeId
      void list.restart()
    },
  }
}
