/**
 * The tests have a day of their own, so that no calendar turns them red: it begins when they do, and time runs on.
 * TODAY='2027-01-01 00:20' npm test begins at another moment.
 */
const today = process.env.TODAY ?? '2026-12-16 10:00'

function moveClock(today: string) {
  const RealDate = Date
  const ahead = RealDate.parse(today.replace(' ', 'T')) - RealDate.now()
  const now = () => RealDate.now() + ahead
  globalThis.Date = new Proxy(RealDate, {
    construct: (date, values, target) => Reflect.construct(date, values.length ? values : [now()], target),
    get: (date, name) => (name === 'now' ? now : Reflect.get(date, name)),
  })
}

/** For where the practice backend runs beside the tests. */
export const beginToday = () => moveClock(today)

/**
 * The same for a page or a worker. It has to come before Vitest, whose fake clocks begin at the present moment, and put
 * back the `Date` that they found.
 */
export const clockScript = `(${moveClock})(${JSON.stringify(today)})`
export const clockOption = `--import=data:text/javascript,${encodeURIComponent(clockScript)}`
