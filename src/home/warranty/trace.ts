import { listIn, type Maybe } from '@/common/requests/reply'

/** How a battery left one of the maker's warehouses; the backend names its columns in Chinese. */
type WarehouseRecord = Partial<
  Record<
    '电池码' | '存货编码' | '规格' | '品牌' | '出库时间' | '仓库' | '出库单据号' | '客户' | '收货地址',
    string | number | null
  >
>

/** A movement between the stocks of dealers. */
interface StockMovement {
  /** The time, the document and the warehouse. */
  sj?: string
  dh?: string | number
  ck?: string
  /** Who sent it, who received it, and where. */
  dw?: string
  kh?: string
  dz?: string
  /** What recorded it. */
  cj?: string
}

export interface BatteryTrace {
  barcodeCPK?: Maybe<WarehouseRecord[]>
  data?: Maybe<StockMovement[]>
}

type TraceCard = [label: string, value: string | number | null | undefined][]

/** Scans that tell nothing of where a battery went. */
const otherScans = ['其他场景扫码入库', '其他场景扫码出库']

/**
 * What the trace shows: the movements in stock as they came, then the warehouses, the last one first. A movement that
 * a warehouse has recorded too stands there only.
 */
export function traceCards(trace: BatteryTrace | undefined): TraceCard[] {
  const warehouses = [...listIn(trace?.barcodeCPK)].reverse()
  const documents = new Set(warehouses.map(record => String(record['出库单据号'] || '')).filter(Boolean))
  const movements = listIn(trace?.data).filter(
    ({ cj = '', dh }) => !otherScans.includes(cj) && !documents.has(String(dh ?? '')),
  )
  const battery = (record: WarehouseRecord = {}): TraceCard => [
    ['电池编码', record['电池码']],
    ['存货编码', record['存货编码']],
    ['规格', record['规格']],
    ['品牌', record['品牌']],
  ]
  return [
    ...movements.map(({ sj, dh, ck, dw, kh, dz, cj }): TraceCard => [
      ...battery(warehouses[0]),
      ['出库/入库时间', sj],
      ['出库/入库单号', dh],
      ['发货/收货仓库', ck],
      ['发出单位', dw],
      ['收货客户', kh],
      ['发货/收货地址', dz],
      ['记录来源场景', cj],
    ]),
    ...warehouses.map((record): TraceCard => [
      ...battery(record),
      ['出库时间', record['出库时间']],
      ['仓库', record['仓库']],
      ['出库单据号', record['出库单据号']],
      ['客户', record['客户']],
      ['收货地址', record['收货地址']],
    ]),
  ]
}
