import './app/oldPhones'
import { createApp } from 'vue'
import MyShowToast from './components/myShowToast/myShowToast.vue'
import App from './app/App.vue'
import { followHistory } from './app/history'
import { launch } from '@/common/navigation/launch'
import { openAddress, start } from './common/session/start'
import { NetworkError } from './platform/http'
import './styles/base.css'

// A lost request has written its console line, and the shared blocks have told the user.
window.addEventListener('unhandledrejection', event => {
  if (event.reason instanceof NetworkError) event.preventDefault()
})

const app = createApp(App).component('MyShowToast', MyShowToast)
app.config.errorHandler = error => {
  if (!(error instanceof NetworkError)) console.error(error)
}
app.mount('#app')
launch()
void start()
followHistory(openAddress)
