import { reloadForRelease, watchUpdates } from '@/platform/update'

// The smallest app with a page of its own file.
const release = import.meta.env.VITE_RELEASE
document.body.append(`release ${release}`)

watchUpdates(apply => {
  const button = Object.assign(document.createElement('button'), { textContent: 'update', onclick: apply })
  document.body.append(button)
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
