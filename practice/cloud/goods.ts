/** Batteries that the sample jobs deliver. */
export const goods = {
  agm60: { sku: 'KS-AGM60-L2', goodsName: 'Karsto启停蓄电池', gsSkuInfo: 'AGM60-L2 12V60Ah' },
  agm80: { sku: 'KS-AGM80-L4', goodsName: 'Karsto启停蓄电池', gsSkuInfo: 'AGM80-L4 12V80Ah' },
  efb: { sku: 'OV-EFB65-D23L', goodsName: 'Orvel免维护蓄电池', gsSkuInfo: '55D23L 12V65Ah' },
  set: {
    sku: 'KS-AGM95-L5-SET',
    goodsName: 'Karsto启停蓄电池 AGM95 适配奔驰E级/宝马5系/奥迪A6L 免费上门安装 以旧换新',
    gsSkuInfo: 'AGM95-L5 12V95Ah 原厂升级款（含旧电池回收抵扣）',
  },
}

export type Goods = keyof typeof goods

/** Batteries whose labels can be scanned, by the code on them. */
export const labelled = (
  [
    ['KS2611080001', 'agm60', '2026-11-08'],
    ['KS2611080002', 'agm60', '2026-11-08'],
    ['OV2610150007', 'efb', '2026-10-15'],
    ['KS2610220003', 'agm80', '2026-10-22'],
    ['KS2610220004', 'agm80', '2026-10-22'],
  ] satisfies [string, Goods, string][]
).map(([QrCode, name, BzDate]) => ({
  QrCode,
  NcfProCode: goods[name].sku,
  InvType: `${goods[name].goodsName} ${goods[name].gsSkuInfo}`,
  BzDate,
}))

/** The address that a label's picture holds. */
export const labelAddress = (code: string) => `http://label.example.com/b?s=${code}&p=M`
