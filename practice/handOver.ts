/** Hand-overs as the tab stores them. A link can't know where the app runs: it writes "{origin}" for that. */
export const handOverText = (values: object, origin: string) => JSON.stringify(values).replace(/\{origin\}/g, origin)
