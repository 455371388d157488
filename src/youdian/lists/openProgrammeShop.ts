import type { usePage } from '@/app/page'
import { rootOf } from '../programme/calls'
import type { Generation, ProgrammeShop } from '../programme/records'
import { formPageOf } from '../programme/states'

/** Opens a record on the form that shows its state. */
export const openProgrammeShop = (
  { openPage }: Pick<ReturnType<typeof usePage>, 'openPage'>,
  generation: Generation,
  { id, yd_status: status }: ProgrammeShop,
) => openPage(`${rootOf(generation)}/${formPageOf(status)}`, { status, id })
