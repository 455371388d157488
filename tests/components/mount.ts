import { createApp, type Component } from 'vue'
import { onTestFinished } from 'vitest'

/** Shows a component alone until its test ends, and gives the place where it stands. */
export function mount(component: Component) {
  const app = createApp(component)
  const place = document.body.appendChild(document.createElement('div'))
  app.mount(place)
  onTestFinished(() => {
    app.unmount()
    place.remove()
  })
  return place
}
