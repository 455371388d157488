import { toRaw } from 'vue'
import { passes } from '@/common/forms/checks'

/** Whether an entry takes one more goods or vehicle line; says so when it does not. */
export const hasRoom = (lines: unknown[], tooMany: string) => passes([[lines.length >= 3, tooMany]])

const keys = new WeakMap<object, number>()
let lastKey = 0

/** Lines have no id, and their cards must stay theirs while others come and go. */
export function keyOf(line: object) {
  const raw = toRaw(line)
  if (!keys.has(raw)) keys.set(raw, ++lastKey)
  return keys.get(raw)!
}
