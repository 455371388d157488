import type { KeptSession } from '@/common/session/current'
import { firstPage } from '@/common/session/home'
import { userTypeText } from '@/common/session/records'
import { PracticeFile, type Area, type Handler, type Link } from '../practice'
import { choiceOf, loginReply, practiceCode, userByAccount, usersByPhone, type PracticeUser } from '../users'
import { escapeHtml, htmlPage, scriptValue } from '../webPage'

const address = (as: string, page = '') =>
  '/practice/enter?' + new URLSearchParams({ as, ...(page && { page }) }).toString()

/** Addresses of the app that name no account are for visitors: nobody is logged in there. */
const asVisitor = 'onclick="sessionStorage.clear();localStorage.clear()"'

const link = (to: Link) =>
  'page' in to
    ? `<a href="${escapeHtml(address(to.as, to.page))}">${escapeHtml(to.text)}</a>`
    : `<a href="${escapeHtml(to.href)}" ${to.href.startsWith('/practice') ? '' : asVisitor}>${escapeHtml(to.text)}</a>`

const codePicture = (code: string) => `/battery/qCodeServlet?codeContent=${encodeURIComponent(code)}`

const style = `
  main { max-width: 760px; margin: 0 auto; padding: 20px 16px 40px }
  h1 { margin: 0 0 4px; font-size: 24px }
  h2 { margin: 28px 0 10px }
  .hint { color: #555 }
  .cards { display: grid; grid-template-columns: repeat(auto-fill, minmax(230px, 1fr)); gap: 10px }
  .card { display: flex; flex-direction: column; padding: 12px 14px; background: #fff; border: 1px solid #ececec; border-radius: 8px; color: inherit; text-decoration: none }
  .card:hover, .card:focus-visible { border-color: #ef2524 }
  .card b { margin: 4px 0 2px }
  .card small { display: block; color: #6b6b6b; font-size: 13px }
  .card i { align-self: flex-start; padding: 0 7px; border-radius: 10px; background: #fdeaea; color: #c81d1c; font-size: 12px; font-style: normal; line-height: 20px }
  .links { display: flex; flex-wrap: wrap; gap: 8px }
  .links a, .reset { padding: 6px 12px; border: 1px solid #ddd; border-radius: 16px; background: #fff; color: #222; text-decoration: none }
  .reset { display: inline-block; margin-top: 32px; color: #c81d1c }
  .codes { margin-top: 10px }
  .codes img { width: 100%; max-width: 180px; display: block; margin: 6px auto 0 }
  code { font-size: 13px; overflow-wrap: anywhere }`

/** One card for each phone number: some open several accounts. */
function card([user, ...others]: PracticeUser[]) {
  const { userRecordName, userContactName, userContactPhone } = user.record
  const roles = [user, ...others].map(({ record }) => userTypeText[record.userType]).join(' / ')
  const about = [userRecordName && userContactName, user.note].filter(Boolean).join('，')
  return `<a class="card" href="${address(user.account!)}"><i>${escapeHtml(roles)}</i>
<b>${escapeHtml(userRecordName || userContactName)}</b>
<small>${escapeHtml(about)}</small><small>${escapeHtml(`${userContactPhone} · ${user.account}`)}</small></a>`
}

const overview: Handler = (_request, world, { areas }) => {
  const samples = [...world.users.values()].filter(user => user.account)
  const byPhone = new Map<string, PracticeUser[]>()
  for (const user of samples) {
    const phone = user.record.userContactPhone!
    byPhone.set(phone, [...(byPhone.get(phone) ?? []), user])
  }
  const invitations = samples
    .filter(({ record }) => record.userType === 'FWS')
    .map(({ record }): Link => ({ text: record.userRecordName!, href: `/order/vlm?toreg=true&pId=${record.userId}` }))
  const sections: Pick<Area, 'title' | 'links' | 'codes'>[] = [
    ...areas,
    { title: '服务商的注册邀请', links: invitations },
  ]
  return htmlPage(
    'Velmora 练习后台',
    `<main><h1>Velmora 练习后台</h1>
<p class="hint">点一个账号就能进入应用。在登录页，所有手机号都可以用验证码 <b>${practiceCode}</b>。
<h2>账号</h2><div class="cards">${[...byPhone.values()].map(card).join('')}</div>
${sections
  .filter(({ links, codes }) => links?.length || codes?.length)
  .map(
    ({ title, links = [], codes = [] }) =>
      `<h2>${escapeHtml(title)}</h2><div class="links">${links.map(link).join('')}</div>
<div class="cards codes">${codes
        .map(
          ({ text, code }) => `<div class="card"><b>${escapeHtml(text)}</b><code>${escapeHtml(code)}</code>
<img src="${codePicture(code)}" alt="" loading="lazy"></div>`,
        )
        .join('')}</div>`,
  )
  .join('')}
<a class="reset" href="/practice/reset">恢复全部样例数据</a></main>`,
    style,
  )
}

/** Leaves the tab as a log-in of that account does, and opens the page. */
const enter: Handler = ({ query }, world) => {
  const user = userByAccount(world, query.as)
  if (!user) return new PracticeFile(`没有账号 ${query.as}`, 'text/plain; charset=utf-8', {}, 404)
  const phone = user.record.userContactPhone!
  const shares = usersByPhone(world, phone).length > 1
  const reply = loginReply(world, user)
  const session: KeptSession = { reply, ...(shares && { choice: choiceOf(user) }) }
  // Whoever has several accounts starts at the log-in, where the app lets choose.
  const choosing = shares && !query.page
  const page = choosing ? '/pages/login/login' : query.page || firstPage(reply)
  return htmlPage(
    'Velmora',
    `<script>
  sessionStorage.clear()
  localStorage.clear()
  localStorage.setItem('mobile', ${scriptValue(phone)})
  ${
    choosing
      ? ''
      : `localStorage.setItem('loginTokenPartner', ${scriptValue(reply.loginToken)})
  sessionStorage.setItem('session', JSON.stringify(${scriptValue(session)}))`
  }
  location.replace('/#' + ${scriptValue(page.startsWith('/') ? page : '/' + page)})
</script>`,
  )
}

export default {
  title: '练习',
  endpoints: {
    practice: overview,
    'practice enter': enter,
    'practice reset': (_request, _world, practice) => {
      practice.reset()
      return new PracticeFile(null, 'text/plain', { location: '/practice' }, 302)
    },
  },
} satisfies Area
