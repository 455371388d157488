import { userTypeText } from '@/common/session/records'
import type { Code, Handler, Link, World } from './practice'
import { practiceCode, practicePassword, type PracticeUser, type RecyclingUser } from './users'
import { escapeHtml, htmlPage } from './webPage'

const entrance = (query: Record<string, string>) => escapeHtml(`/practice/enter?${new URLSearchParams(query)}`)

/** Addresses of the app that name no account are for visitors: nobody is logged in there. */
const asVisitor = 'onclick="sessionStorage.clear();localStorage.clear()"'

function link(to: Link) {
  const text = escapeHtml(to.text)
  if ('href' in to)
    return `<a class="entry" href="${escapeHtml(to.href)}" title="${escapeHtml(to.href)}"
${to.href.startsWith('/practice') ? '' : asVisitor}>${text}</a>`
  return `<a class="entry" href="${entrance({ as: to.as, page: to.page, link: to.text })}"
title="${escapeHtml(to.page)}">${text} <small>${escapeHtml(to.as)}</small></a>`
}

const codeCard = ({ text, code }: Code) =>
  `<div class="entry card"><b>${escapeHtml(text)}</b><code>${escapeHtml(code)}</code>
<img src="/battery/qCodeServlet?codeContent=${escapeHtml(encodeURIComponent(code))}" alt="" loading="lazy"></div>`

const accountCard = (account: string, role: string, name = '', about = '', phone = '') =>
  `<a class="entry card" href="${entrance({ as: account })}"><i>${escapeHtml(role)}</i><b>${escapeHtml(name)}</b>
<small>${escapeHtml(about)}</small><small>${escapeHtml([phone, account].filter(Boolean).join(' · '))}</small></a>`

/** One card for each phone number: some open several accounts. */
function userCard([user, ...others]: PracticeUser[]) {
  const { userRecordName, userContactName, userContactPhone } = user.record
  const roles = [user, ...others].map(({ record }) => userTypeText[record.userType]).join(' / ')
  const about = [userRecordName && userContactName, user.note].filter(Boolean).join('，')
  return accountCard(user.account!, roles, userRecordName || userContactName, about, userContactPhone)
}

const recyclingCard = ({ account, note, battery }: RecyclingUser) =>
  accountCard(
    account!,
    `回收账号 ${battery.sysPlatform}`,
    battery.userTrueName,
    note,
    `${battery.userMobile} · 初始密码 ${practicePassword}`,
  )

function groupBy<Row>(rows: Row[], keyOf: (row: Row) => string) {
  const groups = new Map<string, Row[]>()
  for (const row of rows) groups.set(keyOf(row), [...(groups.get(keyOf(row)) ?? []), row])
  return groups
}

function accountCards({ users, recyclingUsers }: World) {
  const named = [...users.values()].filter(user => user.account)
  return [
    ...[...groupBy(named, user => user.record.userContactPhone!).values()].map(userCard),
    ...[...recyclingUsers.values()].filter(user => user.account).map(recyclingCard),
  ]
}

function section(title: string, links: string[], cards: string[]) {
  const count = links.length + cards.length
  if (!count) return ''
  return `<details data-title="${escapeHtml(title)}"><summary>${escapeHtml(title)} <small>${count}</small></summary>
<div class="links">${links.join('')}</div><div class="cards">${cards.join('')}</div></details>`
}

const style = `
  main { max-width: 760px; margin: 0 auto; padding: 20px 16px 40px }
  h1 { margin: 0 0 4px; font-size: 24px }
  [hidden] { display: none !important }
  small { color: #6b6b6b; font-size: 13px; font-weight: normal }
  .hint { color: #555 }
  .problems { padding: 10px 14px; border-radius: 8px; background: #fdeaea; color: #c81d1c; font-size: 13px; white-space: pre-wrap; overflow-wrap: anywhere }
  .search { position: sticky; top: 0; padding: 8px 0; background: #f8f8f8 }
  .search input { width: 100%; padding: 10px 16px; border: 1px solid #ddd; border-radius: 22px; font: inherit; font-size: 16px }
  details { border-bottom: 1px solid #e4e4e4 }
  summary { padding: 11px 0; font-size: 16px; font-weight: bold; cursor: pointer }
  .cards, .links { margin-bottom: 12px }
  .cards:empty, .links:empty { display: none }
  .cards { display: grid; grid-template-columns: repeat(auto-fill, minmax(230px, 1fr)); gap: 10px }
  .card { display: flex; flex-direction: column; padding: 12px 14px; background: #fff; border: 1px solid #ececec; border-radius: 8px; color: inherit; text-decoration: none }
  a:hover, a:focus-visible { border-color: #d01c1b }
  .card b { margin: 4px 0 2px }
  .card i { align-self: flex-start; padding: 0 7px; border-radius: 10px; background: #fdeaea; color: #c81d1c; font-size: 12px; font-style: normal; line-height: 20px }
  .card img { width: 180px; height: 180px; margin: 6px auto 0 }
  .links { display: flex; flex-wrap: wrap; gap: 8px }
  .links a, .reset { padding: 6px 12px; border: 1px solid #ddd; border-radius: 16px; background: #fff; color: #222; text-decoration: none }
  .reset { display: inline-block; margin-top: 32px; color: #c81d1c }
  code { font-size: 13px; overflow-wrap: anywhere }`

/** The search and the open sections are kept in the history entry, so that the way back from a page finds them. */
const script = `
  const search = document.querySelector('input')
  const sections = [...document.querySelectorAll('details')]
  const opened = new Set(history.state?.opened ?? ['账号'])
  const keep = () => history.replaceState({ search: search.value, opened: [...opened] }, '')
  function show() {
    const words = search.value.toLowerCase().split(/\\s+/).filter(Boolean)
    for (const section of sections) {
      const entries = [...section.querySelectorAll('.entry')]
      for (const entry of entries) {
        const text = [section.dataset.title, entry.textContent, entry.title].join(' ').toLowerCase()
        entry.hidden = !words.every(word => text.includes(word))
      }
      const count = entries.filter(entry => !entry.hidden).length
      section.querySelector('summary small').textContent = count
      section.hidden = !count
      section.open = words.length > 0 || opened.has(section.dataset.title)
    }
    document.getElementById('nothing').hidden = sections.some(section => !section.hidden)
  }
  for (const section of sections)
    section.firstChild.onclick = () => {
      if (search.value.trim()) return
      opened[section.open ? 'delete' : 'add'](section.dataset.title)
      keep()
    }
  search.oninput = () => (show(), keep())
  search.value = history.state?.search ?? ''
  show()`

/** The page /practice: the accounts, then each area's links and codes under its heading. */
export const overview: Handler = (_request, world, { areas, problems }) => {
  const sections = [...groupBy(areas, area => area.title)].map(([title, files]) =>
    section(title, files.flatMap(area => area.links).map(link), files.flatMap(area => area.codes).map(codeCard)),
  )
  return htmlPage(
    'Velmora 练习后台',
    `<main><h1>Velmora 练习后台</h1>
<p class="hint">点一个账号就能进入应用。在登录页，所有手机号都可以用验证码 <b>${practiceCode}</b>；回收登录页也可以用初始密码 <b>${practicePassword}</b>。</p>
${problems.length ? `<p class="problems">${escapeHtml(problems.join('\n'))}</p>` : ''}
<div class="search"><input type="search" aria-label="搜索" placeholder="搜索页面名称、路径、账号或码" autocomplete="off"></div>
${section('账号', [], accountCards(world))}${sections.join('')}
<p id="nothing" class="hint" hidden>没有找到</p>
<a class="reset" href="/practice/reset">恢复全部样例数据</a></main><script>${script}</script>`,
    style,
  )
}
