/** Backends send the same code as a number or as its digits; an empty value equals nothing, not even another one. */
export function sameCode(one: unknown, other: unknown) {
  return one != null && one !== '' && other != null && String(one) === String(other)
}

export const isOneOf = (code: unknown, ...codes: (string | number)[]) => codes.some(other => sameCode(code, other))
