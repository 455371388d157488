// Checked by `npm run types`, never run: it fails when a library's types bring a newer `lib` in.
export const tooNew = [
  // @ts-expect-error ES2021, but not in Safari 14.0
  WeakRef,
  // @ts-expect-error ES2022
  Object.hasOwn,
  // @ts-expect-error ES2023
  [0].findLast,
  // @ts-expect-error ES2023
  [0].toSorted,
  // @ts-expect-error ES2024
  Object.groupBy,
  // @ts-expect-error ES2024
  Promise.withResolvers,
  // @ts-expect-error ES2025
  new Set().union,
  // @ts-expect-error ES2025
  new Map().keys().toArray,
]
