import { isSet } from '@/common/values/codes'

/** A stored value as its field shows it: 0 is one. */
export const textOf = (value: unknown) => String(value ?? '')

/** A photo's id; some records have "0" for none. */
export const photoOf = (value: unknown) => (isSet(value) ? String(value) : '')
