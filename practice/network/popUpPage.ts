/*
 * Shows a page with one form for each account that has its own pop-ups, and handles what the forms
 * send. A request without a known account gets the list; one with an account has its choice
 * checked, stored through choosePopUps and answered with a redirect into that account's home. The
 * forms name no target, so they come back to this same address as a query.
 */
import { PracticeFile, type Handler, type World } from '../practice'
import { userByAccount, type PracticeUser } from '../users'
import { escapeHtml, htmlPage } from '../webPage'
import { choosePopUps, firstPopUps, popUpChoice, secondPopUps, type PopUpChoice } from './popUps'

/** Employees see their employer's pop-ups, and two roles have no home. */
const hasOwnPopUps = ({ account, record }: PracticeUser) =>
  Boolean(account) && !['YG', 'HSGC-YG', 'KQDK_RS'].includes(record.userType)

/**
 * If chosen is not among the choices, no option is marked and the browser shows the first one.
 */
function select(name: string, chosen: string, choices: Record<string, [text: string, ...unknown[]]>) {
  const options = Object.entries(choices).map(
    ([value, [text]]) => `<option value="${value}"${value === chosen ? ' selected' : ''}>${escapeHtml(text)}</option>`,
  )
  return `<select name="${name}">${options.join('')}</select>`
}

function row(world: World, user: PracticeUser) {
  const { account, record } = user
  const { first, second } = popUpChoice(world, user)
  // The two agreement choices stand for a provider's signature, so other roles are not offered
  // them.
  const firsts = Object.entries(firstPopUps).filter(([name]) => record.userType === 'FWS' || !name.startsWith('agree'))
  return `<section><form><h2>${escapeHtml(record.userRecordName || record.userContactName)}</h2>
<input type="hidden" name="as" value="${escapeHtml(account)}">
<label>第一个弹窗 ${select('first', first, Object.fromEntries(firsts))}</label>
<label>第二个弹窗 ${select('second', second, secondPopUps)}</label>
<button class="button">打开首页</button></form></section>`
}

const style = `
  main { max-width: 480px; margin: 0 auto }
  label { display: flex; justify-content: space-between; align-items: center; gap: 12px; margin-bottom: 10px }
  select { min-width: 0; flex: 0 1 260px; padding: 8px; border: 1px solid #ddd; border-radius: 6px; background: #fff; font: inherit }`

/** Lets choose the pop-ups of each account, and opens its home with them. */
export const popUpPage: Handler = ({ query }, world) => {
  const user = query.as && userByAccount(world, query.as)
  if (!user) {
    const rows = [...world.users.values()].filter(hasOwnPopUps).map(one => row(world, one))
    return htmlPage('首页弹窗', `<main><h1>首页弹窗</h1>${rows.join('')}<p><a href="/practice">返回</a></main>`, style)
  }
  // The cast proves nothing yet; the check below does. A missing first or second is undefined,
  // matches no key and ends in the 400 answer.
  const choice = { first: query.first, second: query.second } as PopUpChoice
  if (!Object.keys(firstPopUps).includes(choice.first) || !Object.keys(secondPopUps).includes(choice.second))
    return new PracticeFile('没有这个弹窗', 'text/plain; charset=utf-8', {}, 400)
  // Has to happen before the redirect, since the home that opens next is to show this choice.
  choosePopUps(world, user, choice)
  // URLSearchParams escapes the values, so the page arrives as %2Fhome%2Fpages%2FnewHome within
  // the query.
  const location = `/practice/enter?${new URLSearchParams({ as: query.as, page: '/home/pages/newHome' })}`
  return new PracticeFile(null, 'text/plain', { location }, 302)
}
