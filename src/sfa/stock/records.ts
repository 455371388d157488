import { sameCode } from '@/common/values/codes'
import type { Tone } from '@/common/values/tones'
import type { Maybe } from '@/common/requests/reply'

/** 0 is for the filter only. */
export type GoodsStorageStatus = 0 | 1 | 2 | 3

export const storageStates: { value: GoodsStorageStatus; text: string; tone?: Tone }[] = [
  { value: 0, text: '全部状态' },
  { value: 1, text: '服务商已入库', tone: 'under-way' },
  { value: 2, text: '终端商已入库', tone: 'under-way' },
  { value: 3, text: '已生成质保卡', tone: 'done' },
]

export interface StockBattery {
  goodsBarCode: string
  goodsSpec?: string
  goodsStatus?: number | string
  /** The provider and the shop that scanned it last. */
  lastScanFWS?: string
  lastScanZDS?: string
  lastStorageTime?: string
}

export const storageStateOf = ({ goodsStatus }: StockBattery) =>
  storageStates.find(({ value }) => value && sameCode(value, goodsStatus))

export interface BatteryTrail {
  goodsBarCode?: string
  goodsSpec?: string
  /** 1 when the battery has a warranty card, and when it has an order. */
  isGenerateZBK?: number | string
  isGenerateOrder?: number | string
  storageScanLog?: Maybe<{ operateName?: string; operateTime?: string }[]>
}
