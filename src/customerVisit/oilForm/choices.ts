import { queryDicList } from '@/common/requests/dictionary'
import { quietly } from '@/common/requests/quietly'
import { useRecord } from '@/common/records/record'

/** What the fields of an oil visit offer. Each list is a record of its own: a lost one is asked again alone. */
export function useChoices() {
  const listOf = (group: string) =>
    useRecord(async () => [...new Set((await queryDicList(group)).map(({ dic_value }) => dic_value))], { lazy: true })

  const lists = {
    visitGoal: listOf('visitGoal'),
    payedDay: listOf('payedDay'),
    finishedItem: listOf('finishedItem'),
    iol: listOf('iol'),
    unreason: listOf('unreason'),
    oilratio: listOf('oilratio'),
  }

  /** Asks for what has not come yet. The form can stand without. */
  const read = () =>
    Promise.all(
      Object.values(lists)
        .filter(({ data }) => !data.value)
        .map(list => quietly(list.read())),
    )

  return { ...lists, read }
}

/** Chips for a list of choices; what was chosen while it was still listed stays among them. */
export const chipsOf = (listed: string[] = [], chosen: string[]) =>
  [...new Set([...listed, ...chosen])].map(name => ({ name, value: name, check: chosen.includes(name) }))

/** The choices after a tap on one, in the order of their chips. */
export const switched = (chips: ReturnType<typeof chipsOf>, tapped: string) =>
  chips.filter(({ value, check }) => check !== (value === tapped)).map(({ value }) => value)
