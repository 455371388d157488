/*
 * Follows vouchers from the wallet of a provider through a shared link to the shop that claims
 * them, with requests refused, lost or answered too late. Sharing takes two requests, one that
 * opens a share and one that attaches the vouchers to it, and the link is copied even when the
 * second fails. Most of the tests are about that gap: vouchers must not vanish, go into two shares
 * or be claimed twice. Copied links are collected in copied, while practice.world shows who really
 * holds what.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { goBack, openPage, topPage } from '@/app/stack'
import { monthOf } from '@/common/values/dates'
import { startPractice } from '../../practice'
import { ok } from '../../practice/replies'
import { userByAccount } from '../../practice/users'
import { button, isOn, openApp, reloadApp, says, tap } from '../app'

const service = 'battery userService'
const attach = `${service}/krqFx1`
const claim = `${service}/krqFxLq`
const wallet = '/activity/karstoTicket/index'
const claimPage = '/activity/karstoTicket/share'
const ledger = '/activity/karstoTicket/detail'
const sampleShare = `${claimPage}?path=ticket&id=8201&userId=100101&userName=骏途`

/** What went into the clipboard, since this browser has no share sheet. */
let copied: string[] = []
beforeEach(() => {
  copied = []
  // The clipboard is replaced by a list, which is emptied for each test. The function returned
  // from beforeEach runs after the test and puts the real method back.
  vi.spyOn(navigator.clipboard, 'writeText').mockImplementation(async text => void copied.push(text))
  return () => vi.restoreAllMocks()
})

/** Where a shared link leads: to the entry page, with its query. */
const entryOf = (text = copied.at(-1)!) => '/pages/login/index' + new URL(text.slice(text.indexOf('http'))).search

/**
 * The white space required after the price keeps 5 from matching 50.
 */
const voucher = (price: number) => page.getByRole('checkbox', { name: new RegExp(`￥\\s*${price}\\s`) })
async function figure(label: string, sum: string) {
  // Waits for the label first, because element() on the next line does not retry. Label and sum
  // are then compared as one text, so a sum from a neighbouring cell can not match.
  await says(label)
  const cell = page.getByText(label, { exact: true }).element().parentElement!
  await expect.element(cell).toHaveTextContent(label + sum)
}
const heldBy = (practice: ReturnType<typeof startPractice>, account: string) =>
  practice.world.vouchers
    .filter(({ userId }) => userId === userByAccount(practice.world, account)!.record.userId)
    .map(({ price }) => price)

async function send(...prices: number[]) {
  // Without prices nothing more is ticked, and whatever is ticked already gets shared.
  for (const price of prices) await voucher(price).click()
  await tap('去分享')
  await says(/^\d+张，共￥\d+\.\d\d$/)
  // The dialog has a button of the same name as the page, hence the search inside the dialog.
  await page.getByRole('alertdialog').getByRole('button', { name: '去分享' }).click()
}

test('two vouchers go by a link from the provider to a shop, and both ledgers show it', async () => {
  const practice = await openApp('/home/pages/newHome', 'provider')
  await tap('我知道了')
  await tap('我的')
  await tap('Karsto券')
  await isOn(wallet)
  // With nothing ticked, the tap may only ask for a choice.
  await tap('去分享')
  await says('请选择Karsto券')
  await voucher(30).click()
  await voucher(12.5).click()
  await says('￥42.50')
  await send()
  await expect.poll(() => copied.length).toBe(1)
  expect(copied[0]).toMatch(/给你发了42.5元的Karsto券 http/)
  await says('￥0.00')
  await expect.element(voucher(30)).not.toBeInTheDocument()
  // The new share of 42.50 and the open sample share of 35.50 make 78.00.
  await figure('分享中金额', '￥78.00')

  await openApp(entryOf(), 'shop', practice)
  await isOn(claimPage)
  await says('42.5元')
  await tap('立即领取')
  await says('领取后可在“Velmora小程序”-“我的”-“其他服务”-“Karsto券”板块查看')
  await tap('我知道了')
  await expect.element(button('已领取')).toBeDisabled()
  expect(heldBy(practice, 'shop')).toEqual(expect.arrayContaining([30, 12.5]))

  await openApp(ledger, 'shop', practice)
  await says('￥42.50')
  await openApp(wallet, 'provider', practice)
  await tap('查看明细')
  // The same sum leaves the provider with a minus sign and reaches the shop without one.
  await says('-￥42.50')
})

test.each([
  ['refused', false],
  ['lost', false],
  ['answer lost', true],
])('vouchers whose way into the share is %s are neither lost nor sent elsewhere', async (weather, arrives) => {
  const practice = await openApp(wallet, 'provider')
  if (weather === 'refused') practice.refuse(attach, '系统繁忙')
  else if (weather === 'lost') practice.lose(attach)
  else practice.loseAnswer(attach)
  await send(30, 50)
  // Waits until the request is recorded and keeps its share id, to compare it with that of the
  // second attempt.
  const [{ krqFxId }] = await vi.waitUntil(() => practice.sent(attach).length && practice.sent(attach))
  if (!arrives) {
    const notice = '2张共￥80.00的Karsto券可能未放入分享，好友暂时无法领取'
    await says(notice)
    await says('￥80.00')
    await expect.element(button('去分享')).toBeEnabled()
    practice.restore()
    // The notice has to survive a reload, or the user would forget vouchers that sit in no share.
    await reloadApp()
    await says(notice)
    await tap('重新放入')
  }
  await expect.element(voucher(50)).not.toBeInTheDocument()
  expect(button('重新放入').query()).toBeNull()
  // Putting them in again uses the same share id, so the link that is already out becomes valid.
  // When only the answer was lost, the page finds that out itself and sends nothing more.
  expect(practice.sent(attach).map(sent => sent.krqFxId)).toEqual(arrives ? [krqFxId] : [krqFxId, krqFxId])
  expect(copied).toHaveLength(1)
  await openApp(entryOf(), 'shop', practice)
  await says('80元')
})

test('no link goes out for a voucher that is in an earlier share, whose answer was lost', async () => {
  const practice = await openApp(wallet, 'provider')
  // The vouchers do arrive, but the list of shares can not be read either, so the page can not
  // know and has to warn.
  practice.loseAnswer(attach, `${service}/queryKrqFxList`)
  await send(30)
  await says('1张共￥30.00的Karsto券可能未放入分享，好友暂时无法领取')
  practice.restore()
  await voucher(50).click()
  await tap('去分享')
  // The check before sharing now sees that the 30 has gone and stops before a link is made. Only
  // the next attempt goes through, with the 50 alone.
  await says('记录已有变化，请核对')
  await expect.element(voucher(30)).not.toBeInTheDocument()
  expect(copied).toHaveLength(1)
  await send()
  await expect.poll(() => practice.sent(attach).map(({ ids }) => ids.split(',').length)).toEqual([1, 1])
})

test('whoever shares the same vouchers once more sends the same link', async () => {
  const practice = await openApp(wallet, 'provider')
  practice.refuse(attach, '系统繁忙')
  await send(30)
  await says('系统繁忙')
  practice.restore()
  await send()
  await expect.element(voucher(30)).not.toBeInTheDocument()
  expect(copied).toHaveLength(2)
  expect(copied[1]).toBe(copied[0])
  // The second attempt takes up the share that the first one opened, so a friend who already has
  // the link can use it.
  expect(practice.sent(`${service}/krqFx`)).toHaveLength(1)
})

test('an answer that a reload cut off leaves no false alarm', async () => {
  const practice = await openApp(wallet, 'provider')
  // The vouchers are attached, then the answer hangs forever, as if the page were closed while
  // waiting.
  practice.override(attach, async (_request, next) => {
    await next()
    return new Promise(() => {})
  })
  await send(30)
  await expect.poll(() => practice.sent(attach).length).toBe(1)
  practice.restore()
  await reloadApp()
  await expect.element(voucher(50)).toBeVisible()
  expect(voucher(30).query()).toBeNull()
  await expect.poll(() => practice.sent(`${service}/queryKrqFxList`).length).toBe(1)
  expect(button('重新放入').query()).toBeNull()
})

test('vouchers that arrived after the page was left are not taken for refused ones', async () => {
  const practice = await openApp(wallet, 'provider')
  // Will hold the function that lets the waiting request go on, so the test decides when the
  // vouchers arrive.
  let arrive = () => {}
  practice.override(attach, async (_request, next) => {
    await new Promise<void>(done => (arrive = done))
    return next()
  })
  await send(30)
  await expect.poll(() => practice.sent(attach).length).toBe(1)
  goBack()
  openPage(wallet)
  await says('1张共￥30.00的Karsto券可能未放入分享，好友暂时无法领取')
  // Released only after the page was left and opened again, and after it has warned. Putting them
  // in again then meets vouchers that are there already, which must count as success.
  arrive()
  await expect.poll(() => practice.world.voucherShares[0]?.vouchers.length).toBe(1)
  practice.restore()
  await tap('重新放入')
  await expect.element(button('重新放入')).not.toBeInTheDocument()
  await expect.element(voucher(30)).not.toBeInTheDocument()
})

test('an open share is sent again as it is, or cancelled', async () => {
  const practice = await openApp(wallet, 'provider')
  await send(30)
  await expect.element(voucher(30)).not.toBeInTheDocument()
  await page.getByRole('tab', { name: '分享中' }).click()
  await says('分享2张Karsto券')
  await button('重新分享').last().click()
  await expect.poll(() => copied.length).toBe(2)
  expect(copied[1]).toMatch(/给你发了35.5元的Karsto券 .*ticketId=8201&/)
  // Sending an open share again only copies its link; no voucher is attached anew.
  expect(practice.sent(attach)).toHaveLength(1)

  practice.refuse(`${service}/krqQxFx`, '该分享已被领取')
  await button('取消分享').last().click()
  await says('该分享已被领取')
  await says('分享2张Karsto券')
  // The cancellation took effect though its answer was lost, so the page reports success. Of 65.50
  // in shares, the 30.00 just sent remain.
  practice.loseAnswer(`${service}/krqQxFx`)
  await button('取消分享').last().click()
  await says('取消成功')
  await expect.element(page.getByText('分享2张Karsto券')).not.toBeInTheDocument()
  await figure('分享中金额', '￥30.00')
})

test('a share whose vouchers never arrived can be cancelled', async () => {
  const practice = startPractice()
  // Shared by the overrides: cancelling pops the row, so the list read afterwards is empty.
  const rows = [{ id: '8399', price: 0, num: 0 }]
  practice.override(`${service}/queryKrqFxList`, () => ({ status: 200, data: rows }))
  practice.override(`${service}/queryKrqFxMx`, () => ({ status: 200, data: { list: [] } }))
  practice.override(`${service}/krqQxFx`, () => ({ status: 200, data: rows.pop() }))
  // current=2 opens the wallet on the tab of open shares.
  await openApp(`${wallet}?current=2`, 'provider', practice)
  await tap('取消分享')
  await says('取消成功')
  await says('暂无分享中的Karsto券')
})

test('hundreds of vouchers are ticked and shared at once', async () => {
  const practice = startPractice()
  const [first] = practice.world.vouchers
  // 999 times 0.1 has to show as exactly 99.90, which plain adding of floating-point numbers would
  // not guarantee.
  practice.world.vouchers = Array.from({ length: 999 }, (_, at) => ({ ...first!, id: String(9000 + at), price: 0.1 }))
  await openApp(wallet, 'provider', practice)
  await expect.element(voucher(0.1).first()).toBeVisible()
  // Only a part of the list is in the document, so ticking all has to work on the data and not on
  // the visible boxes.
  expect(voucher(0.1).elements().length).toBeLessThan(60)
  await page.getByRole('checkbox', { name: '全选' }).click()
  await says('￥99.90')
  await voucher(0.1).first().click()
  await expect.element(page.getByRole('checkbox', { name: '全选' })).not.toBeChecked()
  await send()
  // One was unticked, so a single request carries 998 ids.
  await expect.poll(() => practice.sent(attach)[0]?.ids.split(',').length).toBe(998)
  await page.getByRole('tab', { name: 'V7可用' }).click()
  // Another tab starts with nothing ticked, so vouchers out of sight can not be shared by mistake.
  await says('￥0.00')
})

test.each([
  ['refused', '系统繁忙', '立即领取'],
  ['lost', /^网络异常，请在/, '立即领取'],
  ['answer lost', /^领取后可在/, '已领取'],
])('a claim that is %s takes the vouchers once at most', async (weather, text, state) => {
  const practice = await openApp(sampleShare, 'shop')
  if (weather === 'refused') practice.refuse(claim, '系统繁忙')
  else if (weather === 'lost') practice.lose(claim)
  else practice.loseAnswer(claim)
  await tap('立即领取')
  await says(text)
  if (state === '已领取') await tap('我知道了')
  await expect.element(button(state)).toBeVisible()
  practice.restore()
  // After a refused or lost claim the button still works, and the second tap brings the vouchers.
  if (state === '立即领取') {
    await tap(state)
    await says(/^领取后可在/)
  }
  expect(heldBy(practice, 'shop').filter(price => price === 15.5)).toHaveLength(1)
  // A claim counted twice would show here as a second move of 35.50.
  expect(practice.world.voucherMoves.filter(({ price }) => price === 35.5)).toHaveLength(1)
})

test('a claim that was sent without a look at the own sum is not stuck when its answer is lost', async () => {
  const practice = await openApp(sampleShare, 'shop')
  // Without the own sum the page can not tell after the lost answer whether the vouchers came. The
  // tap after restore has to discover that they did, without sending a second claim.
  practice.refuse(`${service}/queryUserKrqDataSum`, '系统繁忙')
  practice.loseAnswer(claim)
  await tap('立即领取')
  await says(/^网络异常，请在/)
  practice.restore()
  await tap('立即领取')
  await expect.element(button('已领取')).toBeDisabled()
  expect(practice.sent(claim)).toHaveLength(1)
})

test.each([
  ['before the tap', '记录已有变化，请核对', 0],
  ['in the same moment', '该分享已被领取或已失效', 1],
])('a share that somebody else has claimed %s can not be claimed any more', async (_, text, sent) => {
  const practice = await openApp(sampleShare, 'shop')
  await expect.element(button('立即领取')).toBeVisible()
  const takeAway = () => (practice.world.voucherShares.find(({ id }) => id === '8201')!.type = 2)
  // With 0 the share is gone before the tap and the check of the page stops the claim. With 1 it
  // goes between that check and the claim, so the backend has to turn it down.
  if (sent)
    practice.override(claim, (_request, next) => {
      takeAway()
      return next()
    })
  else takeAway()
  await tap('立即领取')
  await says(text)
  await expect.element(button('已领取')).toBeDisabled()
  expect(practice.sent(claim)).toHaveLength(sent)
})

test('only shops and providers claim, and the sharer cancels', async () => {
  const practice = await openApp(sampleShare, 'manager')
  await tap('立即领取')
  await says('无领取权限')
  // The manager is turned away on the page, before any request.
  expect(practice.sent(claim)).toEqual([])
  await openApp(sampleShare, 'provider', practice)
  await tap('取消分享')
  await isOn(wallet)
  await says('分享2张Karsto券')
})

test('a link without a session leads to the log-in, an incomplete one to an end', async () => {
  await openApp(sampleShare)
  await isOn('/pages/login/login')
  // The details of the share go along to the log-in page, so they are still there once the user
  // has logged in.
  expect(topPage()?.query).toEqual({ path: 'ticket', ticketId: '8201', ticketUserId: '100101', ticketUserName: '骏途' })
  await openApp(claimPage)
  await says('暂无数据')
  await tap('确定')
  await isOn('/pages/login/login')
  // An id without the sharer is incomplete too, but a user with a session goes to the home page
  // and not to the log-in.
  await openApp(`${claimPage}?id=8201`, 'shop')
  await isOn('/home/pages/newHome')
})

async function chooseMonth(shown: string, month: number) {
  // The button bears the month shown at the moment, so the caller has to know that label.
  await tap(shown)
  ;(page.getByRole('dialog').getByText(`${month}月`, { exact: true }).element() as HTMLElement).click()
  await tap('确定')
}

test('a month that can not be read gives way to the one that is shown', async () => {
  const practice = await openApp(ledger, 'provider')
  await figure('其他入', '￥100.00')
  practice.refuse(`${service}/queryKrqLogSum`, '系统繁忙')
  const month = monthOf(Date.now())
  // Two months other than the current one: in May 6 and 7, in September 5 and 6. All have one
  // digit, as the "-0" below expects.
  const [other, third] = [5, 6, 7].filter(number => number !== Number(month.slice(5)))
  await chooseMonth(month, other)
  await says('系统繁忙')
  expect(practice.sent(`${service}/queryKrqLogSum`).at(-1)?.month).toMatch(`-0${other}`)
  // Month and figures go back together, so the old sums never stand under the new month.
  await expect.element(button(month)).toBeVisible()
  await figure('其他入', '￥100.00')

  // Without rows there is nothing to go back to.
  practice.override(`${service}/queryKrqLogSum`, () => ok({ list1: [], list2: [] }))
  await chooseMonth(month, other)
  // An empty answer is a valid one, so the new month stays and its sum is zero.
  await figure('其他入', '￥0.00')
  practice.refuse(`${service}/queryKrqLogSum`, '系统繁忙')
  await chooseMonth(`${month.slice(0, 5)}0${other}`, third)
  // With no rows to return to, the refused month shows -- and not a zero that nobody has read.
  await figure('其他入', '--')
})
