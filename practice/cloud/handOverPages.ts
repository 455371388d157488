/*
 * Builds the two pages on which a job is passed on, one listing a provider's sub-providers, the
 * other its staff. Each handler checks that the job exists, turns the people's rows into choices
 * of id, name and about, and gives choicePage the fixed part of a call. The page's script adds the
 * tapped id to that call, posts it to the order servlet, and goes back on returnCode '1' or shows
 * the reply's rmk.
 */
import { PracticeFile, type Handler } from '../practice'
import { escapeHtml, scriptValue, webPage } from '../webPage'
import { personById, personRow, staffOf, subProviderRow, subProvidersOf } from './people'

interface Choice {
  id: string
  name?: string
  about?: string
}

/** A page of the order server: whoever is tapped gets the job, and the page closes. */
function choicePage(title: string, choices: Choice[], field: string, call: Record<string, unknown>) {
  const buttons = choices.map(
    ({ id, name, about }) => `<button class="choice" value="${escapeHtml(id)}" onclick="choose(this)">
<b>${escapeHtml(name)}</b><br>${escapeHtml(about)}</button>`,
  )
  // The field is written into the script as a bare property name, so it has to be a valid
  // identifier. It follows the spread and so wins over a key of the same name in the call.
  return webPage(
    title,
    `<p id="problem" role="alert">${choices.length ? '' : '暂无数据'}</p>${buttons.join('')}
<script>
  async function choose(button) {
    const biz = { ...${scriptValue(call)}, ${field}: button.value }
    const body = new URLSearchParams({ d: JSON.stringify({ biz }) })
    const reply = await fetch('/order/control/BusinessServlet', { method: 'POST', body })
      .then(answer => answer.json())
      .catch(() => ({ biz: { rmk: '网络异常' } }))
    if (reply.biz.returnCode === '1') back()
    else problem.textContent = reply.biz.rmk
  }
</script>`,
    `.choice { display: block; width: 100%; margin: 0 0 10px; padding: 12px 16px; border: 0; border-radius: 8px; background: #fff; color: inherit; font: inherit; text-align: left }
  #problem { color: #c81d1c }`,
  )
}

const service = 'distribute.frame.service'
const missing = () => new PracticeFile('订单不存在', 'text/plain; charset=utf-8', {}, 404)

/** Hands a rescue to a shop. */
export const shopPage: Handler = ({ query: { dId, userId, dealerId } }, world) => {
  if (!world.jobs.has(dId)) return missing()
  const choices = subProvidersOf(world, dealerId)
    .map(subProviderRow)
    .map(shop => ({ id: shop.dId, name: shop.dShopName, about: `${shop.dContactName} ${shop.dContactMobile}` }))
  return choicePage('转给终端商', choices, 'transferDealerId', {
    sid: service,
    optCode: 'dealerTransferOrder',
    dIds: dId,
    userId,
    userType: 1,
    dOptSystem: '2',
  })
}

/** Assigns a rescue to a person, first of all to whoever is asking. */
export const workerPage: Handler = ({ query: { dId, userid, dealerid } }, world) => {
  if (!world.jobs.has(dId)) return missing()
  // An unknown asker becomes an empty array, which flat() drops, so the list is then just the
  // staff. A userStatus of -1 is filtered out below.
  const choices = [personById(world, userid) ?? [], staffOf(world, dealerid)]
    .flat()
    .map(user => personRow(world, user))
    .filter(({ userStatus }) => Number(userStatus) > -1)
    .map(person => ({
      id: person.userId,
      name: person.userId === userid ? `${person.userTrueName}（自己）` : person.userTrueName,
      about: `${person.userMobile} ${person.statusStr}`,
    }))
  return choicePage('指派救援人员', choices, 'distributeUserId', {
    sid: service,
    optCode: 'dealerDistributeOrder',
    dIds: dId,
    userId: userid,
    userType: 1,
    action: 'distributeUser',
    dOptSystem: 2,
  })
}
