import { isOneOf } from '@/common/values/codes'
import type { Maybe } from '@/common/requests/reply'

type Code = number | string

/** A car owner's batteries under the national joint warranty, and the shop or provider that tests them. */
export interface JointOrder {
  jointId?: Code
  jointNo?: string
  /** 1 reported, 2 saved while it is tested, 5 tested. */
  jointStatus?: Maybe<Code>
  jointType?: JointType | ''
  carOwnerName?: string
  carOwnerMobile?: Code
  carOwnerAddress?: string
  zdsOrFwsId?: Code
  zdsOrFwsName?: string
  zdsOrFwsContactMobile?: Code
  zdsOrFwsAddress?: string
  goodsList?: Maybe<JointBattery[]>
}

export interface JointBattery {
  jointGoodsId?: Code
  goodsBarcode?: string
  goodsSku?: string
  goodsBrand?: string
  goodsSeries?: string
  goodsModel?: string
  carOwnerCarLicense?: string
  /** Past its warranty period: 0 no. The detail and the detection each have a field of their own. */
  isZbk?: Maybe<Code>
  isZbkExpire?: Maybe<Code>
  goodsVoltage?: Maybe<Code>
  goodsConductance?: Maybe<Code>
  checkResult?: Maybe<DetectionResult>
  /** Replaced: 0 no, 1 yes. */
  isChange?: Maybe<Code>
  newGoodsBarcode?: Maybe<string>
  /** The photos' ids, joined by ",". */
  goodAttachment?: Maybe<string>
  remark?: Maybe<string>
}

/** How the batteries are tested: at the shop, or where the car stands. */
export type JointType = '自行前往门店' | '上门救援'
type DetectionResult = '更换电池' | '电池良好' | '充电后再检测' | '电池良好需充电' | '其他'

export const jointTypes: JointType[] = ['自行前往门店', '上门救援']
export const checkResults: DetectionResult[] = ['更换电池', '电池良好', '充电后再检测', '电池良好需充电', '其他']

/** What the maker pays for a test. */
export const feeStandard = (jointType?: JointType | '') =>
  jointType === '自行前往门店' ? '商用车电池，每只40元；乘用车电池，每只30元' : '商用车：200元；乘用车：100元'

/** Province, city and district at the beginning of an address. */
export const areaOf = (address?: string) => address && `${address.split('区')[0]}区`

export const jointList = '/cloud/pages/joint-guarantee/list'

export const isToTest = ({ jointStatus }: JointOrder) => isOneOf(jointStatus, 1, 2)
