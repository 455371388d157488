/** Hand-overs as the tab stores them. A link can't know where the app runs: it writes "{origin}" for that. */
export const handOverText = (values: object, origin: string) => JSON.stringify(values).replace(/\{origin\}/g, origin)

/** Records as the phone's storage keeps them; a text stands there as it is. */
export const storedTexts = (records: object = {}) =>
  Object.fromEntries(
    Object.entries(records).map(([key, record]) => [key, typeof record === 'string' ? record : JSON.stringify(record)]),
  )
