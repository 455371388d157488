import { settings } from '@/app/settings'

/** What a push message carries for the app. */
export type PushPayload = Record<string, unknown>

const patience = 10000

async function subscribe() {
  const registration = (await navigator.serviceWorker?.getRegistration()) && (await navigator.serviceWorker.ready)
  if (!registration?.pushManager) return ''
  const { pushManager } = registration
  const options = { userVisibleOnly: true, applicationServerKey: settings.pushPublicKey }
  const subscription = await pushManager.subscribe(options).catch(async () => {
    // One that was made with a former key stands in the way.
    await (await pushManager.getSubscription())?.unsubscribe()
    return pushManager.subscribe(options)
  })
  return JSON.stringify(subscription)
}

/** The push client id of this phone; empty without a key, an agreement or a service that answers. Asks nobody. */
export async function getPushClientId() {
  if (!settings.pushPublicKey || globalThis.Notification?.permission !== 'granted') return ''
  const late = new Promise<string>(resolve => setTimeout(resolve, patience, ''))
  return Promise.race([subscribe().catch(() => ''), late])
}

/** Asks the user for the permission to notify, then gives the push client id. For the tap on "登录" only. */
export async function requestPush() {
  if (settings.pushPublicKey && globalThis.Notification?.permission === 'default')
    await Notification.requestPermission()
  return getPushClientId()
}

/** Calls back with the payload of each message that the user taps, also of the one that started the app. */
export function onPushTap(callback: (payload: PushPayload) => void) {
  navigator.serviceWorker?.addEventListener('message', ({ data }) => {
    if (data?.type === 'push-tap') callback(data.payload ?? {})
  })
}
