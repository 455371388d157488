import { computed, shallowRef } from 'vue'
import { useKeptValue } from '@/common/forms/draft'
import { patient, requests } from '@/common/requests/backend'
import { unlessRefused } from '@/common/requests/quietly'
import { rowsOf } from '@/common/requests/reply'
import { sessionUser } from '@/common/session/current'

/** Whose figures a manager can look at: its own, or those of a city company. */
export interface CityCompanyChoice {
  company_name: string
  user_id?: string | number
}

const ownName = '地市公司'

async function readCompanies(): Promise<CityCompanyChoice[]> {
  const userId = sessionUser()?.userId
  const found = await requests.recycling<CityCompanyChoice[]>('zbkController/querySzCityCompany', { userId }, patient)
  return [{ company_name: ownName, user_id: userId }, ...rowsOf(found)]
}

/** The manager's companies, for `CompanyDrop` and the list that follows it. */
export function useCompanies() {
  const choices = shallowRef<CityCompanyChoice[]>([])
  const chosen = useKeptValue('company', undefined as CityCompanyChoice | undefined)
  const current = computed(() => chosen.value ?? choices.value[0])
  return {
    choices,
    /** Nothing until the user picks one; a filter of the list. */
    chosen,
    current,
    name: computed(() => current.value?.company_name ?? ownName),
    choose: (choice: CityCompanyChoice) => (chosen.value = choice),
    /** For a list's `load`: the id to ask with, once the companies are there. Nothing when they were refused. */
    async readId() {
      if (!choices.value.length) choices.value = (await unlessRefused(readCompanies())) ?? []
      return current.value?.user_id
    },
  }
}

export type Companies = ReturnType<typeof useCompanies>
