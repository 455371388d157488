/** The record in a page's query parameter `info`; an empty one when it is missing or no JSON. */
export function infoOf<Info extends object>(text: string | undefined): Partial<Info> {
  try {
    const info = JSON.parse(text ?? '')
    return info && typeof info === 'object' ? info : {}
  } catch {
    return {}
  }
}
