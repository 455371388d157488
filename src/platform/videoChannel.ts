import type { Shell } from './chatLogin'

export interface ChannelEvent {
  /** The channel's account. */
  finderUserName: string
  eventId: string
}

/** What opens an event of a WeChat video channel. Only a shell around the app can: without one there is nothing. */
export function channelEventOpener(event: ChannelEvent) {
  const { velmoraShell: shell } = globalThis as { velmoraShell?: Shell }
  if (!shell?.openChannelsEvent) return
  return () => void shell.openChannelsEvent!(event).catch((error: unknown) => console.warn('openChannelsEvent', error))
}
