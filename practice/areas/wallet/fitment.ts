/*
 * Collects reports that a battery does not fit a car, in a list in the world that start creates if
 * needed, and links to the pages concerned.
 */
import { done, refused, type Area } from '../../practice'
import { fitmentPage, fitmentSample } from '../../wallet/fitment'

declare module '../../practice' {
  interface World {
    /** Reports that a battery does not fit a car. */
    fitmentReports: Call[]
  }
}

export default {
  title: '结算与员工',
  after: ['wallet/settlement'],
  start(world) {
    world.fitmentReports ??= []
  },
  endpoints: {
    'order carModels.dealer.service/addBaseModelsMatchingCorrect': ({ call }, { fitmentReports }) => {
      // An empty name or SKU is refused before anything is stored; other fields are kept
      // unchecked.
      if (!call!.dicName || !call!.goodsSku) return refused('纠错信息不完整')
      fitmentReports.push(call!)
      return done()
    },
  },
  links: [
    { text: '车型适配纠错', as: 'provider', page: fitmentPage, stored: fitmentSample },
    { text: '认证店管理', as: 'provider', page: '/cloud/pages/psH5/rzd-admin' },
    { text: '认证店管理（终端商）', as: 'shop', page: '/cloud/pages/psH5/rzd-admin' },
  ],
} satisfies Area
