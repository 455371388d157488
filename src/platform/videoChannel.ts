import type { Shell } from './chatLogin'

export interface ChannelEvent {
  /** The channel's account. */
  finderUserName: string
  eventId: string
}

/** Opens an event of a WeChat video channel. Only a shell around the app can: gives whether there is one. */
export function openChannelsEvent(event: ChannelEvent) {
  const { velmoraShell } = globalThis as { velmoraShell?: Shell }
  if (!velmoraShell?.openChannelsEvent) return false
  velmoraShell.openChannelsEvent(event).catch((error: unknown) => console.warn('openChannelsEvent', error))
  return true
}
