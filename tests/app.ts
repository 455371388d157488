import { createApp, type App } from 'vue'
import { afterEach, expect } from 'vitest'
import { page } from 'vitest/browser'
import AppRoot from '@/app/App.vue'
import { closeAllLayers } from '@/app/layers'
import { leaving, stack, topPage } from '@/app/stack'
import { clearUi, ui } from '@/app/ui'
import { emptySession } from '@/common/session/current'
import { start } from '@/common/session/start'
import MyShowToast from '@/components/myShowToast/myShowToast.vue'
import { http } from '@/platform/http'
import { startPractice } from '../practice'
import { loginReply, userByAccount } from '../practice/users'

/**
 * Opens the app as a user finds it, against a practice backend of its own:
 *
 *   const practice = await openApp('/cloud/pages/deliver/deliveryItem', 'provider')
 *   await page.getByText('配送服务').click()
 *   expect(practice.sent('order distribute.frame.service/…')).toEqual([…])
 *
 * `page` comes from 'vitest/browser'. Without an account nobody is logged in. What is sent can be read from the
 * practice backend, refused with `override` and lost with `lose`.
 */
export async function openApp(address = '', account?: string, practice = startPractice()) {
  closeApp()
  http.send = practice.send
  if (account) {
    const user = userByAccount(practice.world, account)
    if (!user) throw new Error(`no account "${account}" in the practice backend`)
    const reply = loginReply(practice.world, user)
    sessionStorage.setItem('session', JSON.stringify({ reply }))
    localStorage.setItem('loginTokenPartner', reply.loginToken ?? '')
    localStorage.setItem('mobile', user.record.userContactPhone ?? '')
  }
  history.replaceState(null, '', location.pathname + '#' + address)
  const place = document.createElement('div')
  place.id = 'app'
  document.body.append(place)
  app = createApp(AppRoot).component('MyShowToast', MyShowToast)
  app.mount(place)
  await start()
  return practice
}

let app: App | undefined
const send = http.send

/** Leaves nothing behind for the next test. */
function closeApp() {
  app?.unmount()
  app = undefined
  document.getElementById('app')?.remove()
  closeAllLayers()
  clearUi()
  ui.toast = undefined
  stack.length = 0
  leaving.length = 0
  emptySession()
  localStorage.clear()
  sessionStorage.clear()
  http.send = send
}
afterEach(closeApp)

export const button = (name: string) => page.getByRole('button', { name, exact: true })
export const tap = (name: string) => button(name).click()
export const says = (text: string | RegExp) =>
  expect.element(page.getByText(text, { exact: true }).last()).toBeVisible()
/** Whole log-ins lie between some pages. */
export const isOn = (path: string) =>
  expect.poll(() => topPage()?.path, { timeout: 9000 }).toBe(path.replace(/^\//, ''))

/** Chooses in the sheet that a row of a form opens. */
export async function choose(row: string, option: string) {
  await page.getByRole('button', { name: row }).first().click()
  await page.getByRole('dialog').getByRole('button', { name: option, exact: true }).click()
}

/** Takes the photo of a slot and waits until it stands there. */
export async function take(label: string) {
  await tap(label)
  await expect.element(button(label).getByRole('presentation')).toBeVisible()
}

/** Lets the user choose these files whenever the app asks for photos. */
export function chooseFiles(...files: File[]) {
  const click = HTMLInputElement.prototype.click
  HTMLInputElement.prototype.click = function () {
    if (this.type !== 'file') return click.call(this)
    const chosen = new DataTransfer()
    for (const file of files) chosen.items.add(file)
    this.files = chosen.files
    this.dispatchEvent(new Event('change'))
  }
  return () => void (HTMLInputElement.prototype.click = click)
}

/** A small picture, as a camera would give it. */
export async function photo(name = 'photo.png') {
  const canvas = document.createElement('canvas')
  canvas.width = canvas.height = 8
  canvas.getContext('2d')!.fillRect(0, 0, 8, 8)
  return new File([await new Promise<Blob>(done => canvas.toBlob(blob => done(blob!)))], name, { type: 'image/png' })
}
