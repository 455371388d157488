import { expect, test, vi } from 'vitest'
import { pageAt } from '@/app/registry'
import { restartAt } from '@/app/stack'
import { launch } from '@/common/navigation/launch'
import { landingPage, loginPage } from '@/common/session/home'
import { ui } from '@/app/ui'
import { linkGoals } from '@/common/session/linkTargets'
import { startPractice } from '../../practice'
import { sampleOrders } from '../../practice/oldBatteries/samples'
import { userByAccount } from '../../practice/users'
import { openDoors, type Door } from './doors'

const door = '/sfa/pages/login/kong'
const ownRecord = ['/jsIndex/pages/zdsList/zdsSH', '/pages/login/regtext']

/** Where the links of each type lead. */
const goals: Record<string, Door['opens']> = {
  1: '/sfa/pages/orderTrack/orderDetail',
  2: '/sfa/pages/afterSales/afterSalesDet',
  3: '/recycle/pages/batterySale/saleOrderDetail',
  4: 'nothing',
  5: ownRecord,
  6: ['/jsIndex/pages/zdsList/zdsSH', '/cloud/pages/zdsList/zdsDet'],
  7: ['/cloud/pages/DistributionList/Distrlidet', '/cloud/pages/rescueList/rescueDet'],
  8: 'nothing',
  9: '/qualityBattery/pages/orderDetail',
  10: '/sfa/pages/note/noteH5',
  11: ['/sfa/pages/note/zdWeek/day', '/sfa/pages/note/zdWeek/week'],
  12: '/cloud/pages/joint-guarantee/detection',
}

const typeOf = (link: string) => new URLSearchParams(link.split('?')[1]).get('urlType') ?? ''

const { world } = startPractice()
const messages = world.messages.filter(message => !message.msgMiniappReadFlag)
const phoneOf = (account: string) => userByAccount(world, account)!.record.userContactPhone

test('every type of link has a message', () => {
  const types = new Set(messages.map(({ wxJupmUrl }) => typeOf(wxJupmUrl)))
  expect([...types].sort()).toEqual(Object.keys(goals).sort())
  for (const type of linkGoals.keys()) expect([...types]).toContain(type)
})

/** The job of this one is gone. */
const withdrawn = (link: string) => link.includes('dId=799999')

test('every message leads to its record', async () => {
  const doors = await openDoors('provider', '/sfa/pages/note/index')
  for (const infoType of new Set(messages.map(message => message.infoType))) {
    await doors.show(pageAt(`/sfa/pages/note/note?infoType=${infoType}`)!)
    for (const { msgTitle, wxJupmUrl } of messages.filter(message => message.infoType === infoType)) {
      const rows = [...document.querySelectorAll<HTMLElement>('.page.top .message')]
      await doors.go({
        name: msgTitle,
        tap: () => rows.find(row => row.textContent.includes(msgTitle))!.click(),
        ...(withdrawn(wxJupmUrl) ? { opens: 'nothing', says: '订单不存在' } : { opens: goals[typeOf(wxJupmUrl)] }),
      })
    }
  }
  doors.finish()
})

const ofProvider = [...messages.map(({ wxJupmUrl }) => wxJupmUrl), `${door}?urlType=13`]
  .filter(link => !withdrawn(link))
  .map(link => ['provider', 'FWS', link.split('?')[1]])

test('every link from outside leads to its record', async () => {
  const doors = await openDoors(undefined, loginPage)
  const links = [
    ...ofProvider,
    ['shop', 'ZDS', 'urlType=5'],
    ['shop', 'ZDS', `urlType=3&outId=${sampleOrders.everyMode}`],
  ]
  for (const [account, userType, query] of links) {
    const type = typeOf(`?${query}`)
    const goal = type === '11' ? 'nothing' : type === '13' ? landingPage : goals[type]
    const link = pageAt(`${door}?${query}&userType=${userType}&mobile=${phoneOf(account)}`)!
    await doors.go({
      name: `${account} ${query}`,
      async tap() {
        restartAt(link)
        await doors.quiet()
        // From one account to another the user is asked.
        ui.dialogs.at(-1)?.answer(true)
        await doors.quiet()
        // The session is set up a moment before the link's page opens.
        await vi.advanceTimersByTimeAsync(200)
      },
      // The door itself stays where a link opens nothing.
      opens: goal === 'nothing' ? door : goal,
    })
  }
  doors.finish()
})

test('a tapped push message opens the deliveries', async () => {
  launch()
  const doors = await openDoors('provider', landingPage)
  await doors.go({
    name: 'push',
    async tap() {
      const data = { type: 'push-tap', payload: { orderId: 700101 } }
      navigator.serviceWorker.dispatchEvent(new MessageEvent('message', { data }))
      await vi.advanceTimersByTimeAsync(5000)
    },
    opens: '/cloud/pages/DistributionList/DistributionList',
  })
  doors.finish()
})
