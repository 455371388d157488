/** Backends send the same code as a number or as its digits; an empty value equals nothing, not even another one. */
export function sameCode(one: unknown, other: unknown) {
  return one != null && one !== '' && other != null && String(one) === String(other)
}

/** Whether two plain values, such as lists or filters, hold the same. */
export const isSame = (one: unknown, other: unknown) => JSON.stringify(one) === JSON.stringify(other)

export const isOneOf = (code: unknown, ...codes: (string | number)[]) => codes.some(other => sameCode(code, other))

/** Several codes in one text, joined by ",". */
export const splitCodes = (list: unknown) => String(list ?? '').split(',')

/** The entries of a list that is one text; none for an empty text. */
export const entriesIn = (list: unknown) => splitCodes(list).filter(Boolean)

/** Whether a mark is set or an id given; some backends write "0" for none. */
export const isSet = (value: unknown) => Boolean(value) && !sameCode(value, 0)

/** The file ids in such a text. */
export const fileIds = (list: unknown) => splitCodes(list).filter(isSet)
