import { watch } from 'vue'
import { usePage } from '@/app/page'
import { quietly } from '../requests/quietly'
import { useRecord } from './record'

/**
 * A form's second record that belongs to an input: read at every showing, and dropped when the input changes.
 *
 * @param input what the record belongs to, as plain JSON
 */
export function useRecordFor<Data>(input: () => unknown, load: () => Promise<Data | undefined>) {
  const record = useRecord(load, { lazy: true })
  const current = () => JSON.stringify([input()])
  let askedFor: string | undefined
  function ask() {
    if (askedFor !== current()) record.data.value = undefined
    askedFor = current()
    void quietly(record.read())
  }
  const { page, onShow } = usePage()
  onShow(ask)
  // A part that is drawn later has missed the showing.
  if (page.shown) ask()
  watch(current, now => askedFor !== undefined && now !== askedFor && ask())
  return record
}
