// Part of the service worker: shows push messages and tells the app which one was tapped.
// A message is JSON text: { "title": "…", "body": "…", "payload": { "orderId": "…" } }

function read(data) {
  try {
    const message = data.json()
    return message && typeof message === 'object' ? message : { body: String(message) }
  } catch {
    return { body: data ? data.text() : '' }
  }
}

self.addEventListener('push', event => {
  const { title, body, payload } = read(event.data)
  const options = { body, data: payload, icon: 'pictures/app-192.png', vibrate: [200, 100, 200] }
  event.waitUntil(self.registration.showNotification(title || 'Velmora', options))
})

async function tell(payload) {
  const { scope } = self.registration
  const open = await self.clients.matchAll({ type: 'window', includeUncontrolled: true })
  // Web pages of the backends live on the same origin; the app itself stands at the top.
  const app = open.find(({ url, frameType }) => frameType !== 'nested' && url.replace(/[?#].*/, '') === scope)
  const shown = app ? await app.focus().catch(() => app) : await self.clients.openWindow(scope)
  if (shown) shown.postMessage({ type: 'push-tap', payload })
}

self.addEventListener('notificationclick', event => {
  event.notification.close()
  event.waitUntil(tell(event.notification.data))
})
