/** The phone's own time as "YYYY-MM-DD hh:mm:ss". */
export function timeNow() {
  const now = new Date()
  return new Date(now.getTime() - now.getTimezoneOffset() * 60000).toISOString().slice(0, 19).replace('T', ' ')
}

export const today = () => timeNow().slice(0, 10)
