import type { PictureName } from '@/common/pictures/pictures'
import type { RecycleIdentity } from './records'

export const rolePictures: Record<string, PictureName> = {
  HSWD: 'recycle/role-outlet',
  SCZX: 'recycle/role-centre',
  JZZYD: 'recycle/role-transfer',
  SQHSS: 'recycle/role-centre',
  JXS: 'recycle/role-centre',
}

export const identityTexts: Record<string, string | undefined> = {
  HSWD: '销售蓄电池给消费，从消费者回收旧电',
  SCZX: '负责从回收网点收储旧电',
  JZZYD: '负责接收旧电转运订单',
  SQHSS: '分公司授权的合格回收商',
  JXS: '分公司经销商',
}

export const isOffered = ({ platform }: RecycleIdentity) => platform !== 'HSGC' && platform !== 'SCZX_SJ'

/** The parties that can register themselves. */
export const registeringRoles = [
  { name: '终端回收渠道', platform: 'HSWD', text: '从终端产废点回收废旧电池' },
  { name: '一级回收渠道', platform: 'SCZX', text: '负责从终端回收渠道收储旧电' },
  { name: '集中转运点', platform: 'JZZYD', text: '负责接收旧电转运订单' },
]
