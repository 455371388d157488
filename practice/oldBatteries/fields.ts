/** The records of a field that holds a JSON list; nothing when it holds anything else. */
export function listField<Row>(text: string | undefined): Partial<Row>[] | undefined {
  try {
    const rows: unknown = JSON.parse(text ?? '')
    return Array.isArray(rows) && rows.every(row => row && typeof row === 'object') ? rows : undefined
  } catch {
    return undefined
  }
}

/** A number from 0, also in the exponent form that JSON gives a very small one. */
export const isFigure = (value: unknown) => /^\d+(\.\d+)?(e-\d+)?$/.test(String(value))

export const isPositive = (value: unknown) => isFigure(value) && Number(value) > 0

/** The id after the highest one in use. */
export const nextId = (ids: Iterable<string>, first: number) => String(Math.max(first - 1, ...[...ids].map(Number)) + 1)
