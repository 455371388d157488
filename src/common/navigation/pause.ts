/** Tests of long journeys leave the pauses out. */
export const pauses = { on: true }

export const pause = (time: number) =>
  new Promise<void>(resolve => (pauses.on ? void setTimeout(resolve, time) : resolve()))

/** Waits for what a page had better find, but not for long: on a slow network the page comes first. */
export const briefly = <Found>(awaited: Promise<Found>, time = 1000): Promise<Found | void> =>
  pauses.on ? Promise.race([awaited, pause(time)]) : awaited
