export const pause = (time: number) => new Promise<void>(resolve => setTimeout(resolve, time))

/** Waits for what a page had better find, but not for long: on a slow network the page comes first. */
export const briefly = <Found>(awaited: Promise<Found>, time = 1000): Promise<Found | void> =>
  Promise.race([awaited, pause(time)])
