import { afterEach, expect, test, vi } from 'vitest'
import { h, shallowRef, type VNodeChild } from 'vue'
import { restartAt } from '@/app/stack'
import { showLoading, showToast } from '@/app/ui'
import { callOrderServer, requests } from '@/common/requests/backend'
import { getUserStatus } from '@/common/session/userStatus'
import Page from '@/home/pages/cstz.vue'
import { faultsOf } from './weather'

type Setup = () => () => VNodeChild

const link = { text: '', as: 'provider', page: '/home/pages/cstz' }

/** Lets a small page stand in for a real one. */
function standIn(setup: Setup) {
  const opened = vi.spyOn(Page as unknown as { setup: Setup }, 'setup').mockImplementation(setup)
  return { opened, faults: faultsOf(link) }
}
afterEach(() => void vi.restoreAllMocks())

const text = () => h('p', '内容')
const box = (style: string, child: VNodeChild = '内容') => h('div', { style }, [child])
const wide = () => box('width: 340px')
const ask = () => requests.recycling<unknown[]>('baseWeb/queryBaseDictByDicTypeCode', { dicTypeCode: 'SALE_BUSINESS' })

/** Asks, then draws what `draw` makes of the reply. */
const asking =
  <Reply>(request: () => Promise<Reply>, draw: (reply: Reply) => VNodeChild): Setup =>
  () => {
    const reply = shallowRef<Reply>()
    void request().then(came => (reply.value = came))
    return () => (reply.value ? draw(reply.value) : text())
  }
const doing =
  (action: () => unknown): Setup =>
  () => {
    void action()
    return text
  }

test.each<[string, Setup, RegExp[]]>([
  [
    'trusts its data',
    asking(ask, ({ data }) => h('p', `共 ${data} 条`)),
    [/^refused: shows "共 null 条/, /^data null: shows "共 null 条/],
  ],
  [
    'breaks on an empty text',
    asking(ask, ({ data }) => h('p', `共 ${((data as unknown[] | null) ?? []).map(String).length} 条`)),
    [/^data "": unexpected .*TypeError/s],
  ],
  [
    'takes a refusal of the order server for a record',
    asking(
      () => callOrderServer('auto.frame.base', 'queryBaseDictList', { dicTypeCode: 'ORDER_SOURCE' }),
      ({ biz }) => h('input', { value: biz.rmk ? `${Number(biz.rmk)}元` : '1元' }),
    ),
    [/^refused: shows "NaN元"/],
  ],
  [
    'asks only when it knows its position, and keeps its overlay',
    doing(async () => {
      const finish = showLoading('查询中')
      await new Promise(found => navigator.geolocation.getCurrentPosition(found))
      await ask()
      finish()
    }),
    [/^lost: keeps the overlay "查询中"/],
  ],
  ['says it late in a toast', doing(() => setTimeout(showToast, 500, `${undefined}`)), [/^normal: shows "undefined"/]],
  ['has a spinner and hidden text', () => () => [h('div', { class: 'page-wait' }), box('display: none')], [/is blank/]],
  ['is too wide', () => wide, [/^normal: overflows sideways by 20 px/]],
  ['has a number that does not wrap', () => () => box('white-space: nowrap', '8'.repeat(80)), [/overflows sideways/]],
  ['has too wide a list', () => () => box('height: 100%; overflow-y: auto', wide()), [/overflows sideways/]],
  [
    'finds no sample record',
    () => () => h('div', { class: 'page-notice', role: 'alert' }, '单据不存在'),
    [/^normal: says "单据不存在"/],
  ],
  [
    'has pale words, also on a coloured button',
    () => () => [box('color: #999'), h('button', { class: 'button', style: 'background: #ef2524' }, '提交')],
    [/^normal: is too pale: "内容" in div has #999999 on #f8f8f8/, /"提交" in button.button has #ffffff on #ef2524/],
  ],
  [
    'is pale where nothing can be done, and still fades in',
    () => () => [h('button', { class: 'button', disabled: true }, '提交'), box('animation: appear 20s -8s linear')],
    [],
  ],
  [
    'cuts a name',
    () => () => box('width: 100px; overflow: hidden; white-space: nowrap', '武汉江岸区汽车维修店'),
    [/cuts "武汉/],
  ],
  [
    'cuts the hint of a field',
    () => () => h('input', { placeholder: '请输入门店名称', style: 'width: 40px' }),
    [/cuts "请输/],
  ],
  ['has a strip that scrolls sideways', () => () => box('overflow-x: auto', wide()), []],
  ['has a picture alone', () => () => h('img', { src: '/pictures/empty.svg' }), []],
  ['closes its overlay after a pause', doing(() => setTimeout(showLoading(), 2000)), []],
  [
    'is blank, and leaves',
    () => {
      setTimeout(() => restartAt('/pages/login/subvue'), 1500)
      return () => null
    },
    [],
  ],
])('a page that %s', async (_does, setup, faults) => {
  expect(await standIn(setup).faults).toEqual(faults.map(fault => expect.stringMatching(fault)))
})

test.each<[string, () => unknown, number]>([
  ['nothing', () => {}, 1],
  ['for the master record alone', () => getUserStatus('100101'), 1],
  [
    "for somebody else's record",
    () => requests.recycling('appUserService/queryBaseUserInfoById', { userId: '100201' }),
    5,
  ],
  ['one of the newer sales services', () => requests.sfa('vlmMessage/getVlmCustomizeInfoList'), 8],
])('a page that asks %s', async (_what, request, times) => {
  const { opened, faults } = standIn(doing(request))
  await faults
  expect(opened).toHaveBeenCalledTimes(times)
})

test('a link that does not reach its page is a fault', async () => {
  expect(await faultsOf({ text: '', href: `/#${link.page}` })).toEqual(['normal: opens pages/login/index instead'])
})
