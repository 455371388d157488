import type { Handler, PracticeRequest } from './practice'
import { storedTexts } from './handOver'
import { PracticeFile } from './replies'
import { fitmentPage, fitmentSample } from './wallet/fitment'

const entities: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;', "'": '&#39;' }
export const escapeHtml = (text: unknown) => String(text ?? '').replace(/[&<>"']/g, sign => entities[sign])

/** A value inside a script: no text can end the script from in there. */
export const scriptValue = (value: unknown) => JSON.stringify(value ?? null).replace(/</g, '\\u003c')

const look = `
  * { box-sizing: border-box }
  body { margin: 0; color: #222; background: #f8f8f8; font: 15px/1.6 -apple-system, 'PingFang SC', 'Noto Sans CJK SC', 'Microsoft YaHei', sans-serif }
  header { position: sticky; top: 0; display: flex; align-items: center; height: 48px; background: #fff; border-bottom: 1px solid #ececec; z-index: 1 }
  header h1 { flex: 1; margin: 0 64px 0 0; font-size: 17px; text-align: center; overflow: hidden; white-space: nowrap; text-overflow: ellipsis }
  header button { width: 64px; height: 48px; border: 0; background: none; color: #d01c1b; font: inherit }
  main { padding: 12px }
  section { margin: 0 0 12px; padding: 14px 16px; background: #fff; border-radius: 8px; overflow-wrap: anywhere }
  h2 { margin: 0 0 8px; font-size: 16px }
  p { margin: 0 0 8px }
  dl { display: grid; grid-template-columns: auto 1fr; gap: 4px 16px; margin: 0 }
  dt { color: #696969 }
  dd { margin: 0 }
  .button { display: block; width: 100%; padding: 11px; border: 0; border-radius: 22px; color: #fff; background: #d01c1b; font: inherit; text-align: center; text-decoration: none }`

/** A whole document. `body` is HTML: whatever comes from outside goes through `escapeHtml` first. */
export const htmlPage = (title: string, body: string, style = '') =>
  new PracticeFile(
    `<!doctype html><html lang="zh-CN"><meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1">
<link rel="icon" href="data:,"><title>${escapeHtml(title)}</title><style>${look}${style}</style>
${body}</html>`,
    'text/html; charset=utf-8',
    { 'cache-control': 'no-store' },
  )

/**
 * A page of a backend as the app's web-page hosts show it. Its bar leads back to the app; scripts in `body` have
 * `back()` and `openInApp('/page?query')`.
 */
export const webPage = (title: string, body: string, style = '') =>
  htmlPage(
    title,
    `<script>
  const tell = message => parent.postMessage(message, location.origin)
  // Only the order cloud's host hears messages; in the others a page goes back as in any browser.
  const isHeard = () => parent !== window && parent.location.hash.startsWith('#/cloud/pages/psH5/psd')
  const back = () => (isHeard() ? tell({ action: 'back' }) : history.back())
  const openInApp = url => (parent === window ? location.assign('/#' + url) : tell({ action: 'navigate', url }))
</script>
<header><button onclick="back()">返回</button><h1>${escapeHtml(title)}</h1></header>
<main>${body}</main>`,
    style,
  )

/** The backends' own pages that are not needed to carry a job on. */
const titles: Record<string, string> = {
  'order app/carModels/carSearch.html': '车型适配',
  'order app/wallet/wallet.index.jsp': '结算对账',
  'order app/delivery/delivery.c.sh.jxs.detail.jsp': '配送单详情',
  'order app/electronicWarranty/warranty_index.jsp': '电子质保卡',
  'order app/electronicWarranty/warranty.statistics.sixmonth.jsp': '质保卡统计',
  'order integralshop/dealer/home/integral.dealer.shop.index.jsp': '积分商城',
  'order integralshop/dealer/home/integral.service.list.jsp': '积分售后',
  'order integralshop/dealer/order/integral.jsp': '我的积分',
  'order integralshop/dealer/order/order_list.jsp': '兑换记录',
  'order integralshop/dealer/order/cart_list.jsp': '购物车',
  'order integralshop/dealer/goods/goods.detail.jsp': '商品详情',
  'cap applet/appletcapform.jsp': '问卷调查',
}

type Query = Record<string, string>

/** Pages of the app that these lead to, and what they leave in the phone's storage for them. */
export const leadsTo: Record<string, (query: Query) => [text: string, page: string, stored?: object]> = {
  'order app/carModels/carSearch.html': () => ['车型适配纠错', fitmentPage, fitmentSample],
  'order app/delivery/delivery.c.sh.jxs.detail.jsp': ({ dId = '' }) => [
    '在应用中打开',
    `/cloud/pages/DistributionList/Distrlidet?dId=${encodeURIComponent(dId)}`,
  ],
}

const plainPage: Handler = ({ endpoint, query }) => {
  const rows = Object.entries(query).map(([name, value]) => `<dt>${escapeHtml(name)}<dd>${escapeHtml(value)}`)
  const [text, page, stored] = leadsTo[endpoint]?.(query) ?? []
  const link =
    text &&
    `<p id="inApp"><button class="button" onclick="openInApp(this.value)" value="${escapeHtml(page)}">${text}</button>`
  return webPage(
    titles[endpoint],
    `<section><h2>${titles[endpoint]}</h2><p>练习后台只提供这个网页的入口，没有内容。应用传来：
<dl>${rows.join('') || '<dt>没有参数'}</dl></section>
<section id="handed" hidden><h2>应用交回</h2><p></section>${link ?? ''}
<script>
  Object.assign(localStorage, ${scriptValue(storedTexts(stored))})
  const show = () => {
    handed.hidden = !location.hash
    handed.lastChild.textContent = decodeURIComponent(location.hash.slice(1))
  }
  addEventListener('hashchange', show)
  show()
  // A host that hears nothing opens nothing.
  if (parent !== window && !isHeard()) document.getElementById('inApp')?.remove()
</script>`,
  )
}

/** Gives a plain page to a web address that no area answers; its query and what the app hands back stand on it. */
export const webPageOf = ({ method, endpoint }: PracticeRequest) =>
  method === 'GET' && titles[endpoint] ? plainPage : undefined
