import { settings } from '@/app/settings'
import { computed, ref } from 'vue'
import { globalData } from '@/app/globalData'
import { usePage } from '@/app/page'
import { withQuery, type PageAddress } from '@/app/registry'
import { picture, type PictureName } from '@/common/pictures/pictures'
import { quietly } from '@/common/requests/quietly'
import { webAddress } from '@/common/requests/webPage'
import { readUnfinishedCount } from './calls'

const box = (title1: string, page: PageAddress, name: PictureName, pageCount = 0) => ({
  title1,
  page,
  image: picture(name),
  pageCount,
})

const orderList = '/sfa/pages/orderTrack/orderTrackList'
const webHost = '/sfa/pages/web/webPage'

const repBoxes = (unfinishedCount: number) => [
  box('客户', '/sfa/pages/customerList/customerList', 'menu-xjzds'),
  box('客户拜访', '/sfa/pages/customerVisit/cVisitListNew', 'menu-shdz'),
  box('商品', '/sfa/pages/goodsList/goodsList', 'menu-xdck'),
  box('电话订单', '/sfa/pages/telephoneOrder/telephoneOrder', 'menu-lxywy'),
  box('订单跟踪', orderList, 'menu-cgdd', unfinishedCount),
  box('车型适配', webHost, 'menu-cxsp'),
]

const orderBoxes = [
  box('采购订单', withQuery(orderList, { home: 'cg' }), 'menu-cgdd'),
  box('配送订单', withQuery(orderList, { home: 'ps' }), 'menu-psdd'),
]

export function useWorkstation() {
  const { onShow, openPage } = usePage()
  const unfinishedCount = ref(0)
  const boxes = computed(() =>
    globalData.salesAccount?.userType === 'YW' ? repBoxes(unfinishedCount.value) : orderBoxes,
  )

  onShow(async () => (unfinishedCount.value = (await quietly(readUnfinishedCount())) ?? unfinishedCount.value))

  function open({ page }: { page: PageAddress }) {
    if (page === webHost) webAddress.set(`${settings.orderBase}app/carModels/carSearch.html`)
    openPage(page)
  }

  return { boxes, open }
}
