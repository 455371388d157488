import { withQuery, type PageAddress } from '@/app/registry'
import { picture, type PictureName } from '@/common/pictures/pictures'
import { topRow, type MenuEntry } from '@/common/session/menuTable'

const carSearch = 'app/carModels/carSearch.html'

/** The boxes that the home brings along itself, whatever the server's menu says. */
const box = (title1: string, title2: string, page: PageAddress | typeof carSearch, image: PictureName): MenuEntry => ({
  title1,
  title2,
  page,
  image: picture(image),
})

export const memberBoxes = [
  box('积分商城', '商城兑好礼', '/jsIndex/pages/home/index', 'jssc'),
  box('积分抽奖', '限时抽大奖', '/jsIndex/pages/jfcj', 'menu-cjdd'),
  box('积分明细', '积分兑大奖', '/jsIndex/pages/integral/index', 'jfmx'),
]

const providers = box('服务商列表', '服务商', '/customerVisit/pages/FWS/list', 'guanli')
const shops = box('终端商列表', '终端商管理', '/customerVisit/pages/ZDS/list', 'menu-xjzds')
const visits = box('拜访记录', '一键新增', withQuery('/customerVisit/pages/list', { type: 'YWJL' }), 'baifang')

/** "辖区用户管理" of the manager. */
export const managerBoxes = [
  providers,
  shops,
  box('认证店进度', '电工店及认证店', '/sfa/pages/myCenter/rzdYWJL', 'renzhengdian'),
  visits,
  box('24年优店管理', '优店管理', '/sfa/pages/youdian/yd/yd-admin', 'youdiankaohe'),
  box('二代优店管理', '二代优店管理', '/partner/pages/youdian/yd/yd-list-ywjl', 'diamond'),
  box('品牌一条街', '重点终端布局', '/activity/shalong/ywjl', 'shalong'),
]

const repBoxes = [providers, shops, visits, box('车型适配', '查询车型适配数据', carSearch, 'menu-cxsp')]
const meetingBoxes = [
  box('会销活动', '记录会销情况', '/customerVisit/pages/YWY/marketable/marketable-list', 'hxhd'),
  box('周报', '工作周汇报', '/customerVisit/pages/weekly/weeklyList', 'zhoubao'),
]

/** Regional managers and one kind of rep hold sales meetings and report each week. */
export const repBoxesOf = (userType?: string) =>
  userType === 'BFYWY-DQJL' || userType === 'BFYWY-JY' ? [...repBoxes, ...meetingBoxes] : repBoxes

export const engineerTop = [topRow.SYS, topRow.CXSP]
export const engineerBoxes = [
  box(
    '质量电池审核',
    '审核终端商/服务商提报的质量电池',
    withQuery('/qualityBattery/pages/myOrder', { type: 'orderAudit' }),
    'battery-audit',
  ),
  box('认证店售后培训', '对全国联保认证店进行售后培训', '/certificationShop/pages/rzdAfterSale/list', 'renzhengdian'),
]
