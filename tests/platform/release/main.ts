import { reloadForRelease, watchUpdates } from '@/platform/update'

// The smallest app with a page of its own file.
const release = import.meta.env.VITE_RELEASE
document.body.append(`release ${release}`)

watchUpdates(apply => {
  function onclick() {
    // An app goes on asking while it restarts.
    setInterval(() => fetch('order/').catch(() => {}), 20)
    void apply()
  }
  document.body.append(Object.assign(document.createElement('button'), { textContent: 'update', onclick }))
})

async function openPage() {
  if (location.hash !== '#/page') return
  try {
    document.body.append((await import('./page')).text)
  } catch {
    if (!(await reloadForRelease())) document.body.append('no page')
  }
}
addEventListener('hashchange', openPage)
void openPage()
