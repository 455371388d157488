/** What a shell around the app offers under `window.velmoraShell`, before the app starts. */
export interface Shell {
  /** The one-time code of the user's WeChat log-in. */
  getLoginCode?(): Promise<string>
  /** Opens an event of a video channel. */
  openChannelsEvent?(event: { finderUserName: string; eventId: string }): Promise<unknown>
}

const patience = 10000

/** Empty in a plain browser, and when the shell's log-in fails or does not answer. */
export async function getLoginCode() {
  const { velmoraShell } = globalThis as { velmoraShell?: Shell }
  // The practice backend takes any code, so that binding can be tried without a shell.
  if (!velmoraShell?.getLoginCode) return import.meta.env.MODE === 'development' ? 'practice' : ''
  const late = new Promise<string>(resolve => setTimeout(resolve, patience, ''))
  try {
    return (await Promise.race([velmoraShell.getLoginCode(), late])) || ''
  } catch {
    return ''
  }
}
