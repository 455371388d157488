import type { usePage } from '@/app/page'
import { rootOf } from '../programme/calls'
import type { Generation, YoudianRecord } from '../programme/records'
import { formOf } from '../programme/states'

/** Opens a record on the form that shows its state. */
export const openYoudian = (
  { openPage }: Pick<ReturnType<typeof usePage>, 'openPage'>,
  generation: Generation,
  { id, yd_status: status }: YoudianRecord,
) => openPage(`${rootOf(generation)}/${formOf(status)}`, { status, id })
