/** The older sales services write a missing value as "null" or "undefined", in ids too. */
const isUnset = (value: unknown) => value == null || value === 'null' || value === 'undefined'

/** A value of these services as a text; a missing one is empty. */
export const salesText = (value: unknown) => (isUnset(value) ? '' : String(value))

/** A record of these services with its missing values as empty texts. */
export const cleaned = <Row extends object>(row: Row) =>
  Object.fromEntries(Object.entries(row).map(([name, value]) => [name, isUnset(value) ? '' : value])) as Row
