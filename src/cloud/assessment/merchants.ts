/** The counts behind an assessment, by the name of their list; each row names its merchant in `serviceName`. */
export type SecondaryMerchantFigures = Record<string, Record<string, number | string | null>[] | null | undefined>

interface MerchantTable {
  title: string
  list: string
  /** The heads of the counts, and their fields. */
  columns: [head: string, field: string][]
}

const table = (title: string, list: string, ...columns: MerchantTable['columns']): MerchantTable => ({
  title,
  list,
  columns: [['二批商', 'serviceName'], ...columns],
})

export const merchantTables = [
  table('网单快速安装', 'ksazList', ['时效10-30分钟', 'bxsCount'], ['时效30-60分钟', 'yxsCount']),
  table('网单及时确认收货率', 'jsshList', ['派单总订单', 'pdCount'], ['及时确认收货', 'qrshCount']),
  table('网单退单率', 'tdlList', ['总派单数', 'pdCount'], ['退单数', 'tdCount']),
  table('网单订单当天完结率', 'dtwjList', ['当天派单订单', 'ddpdCount'], ['当天完成订单数', 'ddwjCount']),
  table('网单十分钟联系客户占比', 'sfzlxList', ['总派单数', 'ddpdCount'], ['十分钟联系客户订单数', 'jslxCount']),
  table('网单72小时不安装订单', 'qrbazList', ['72小时未安装订单数', 'csCount']),
  table('KA订单时效', 'kasxList', ['30分钟内送达', 'bxsCount'], ['2小时后送达', 'ka2xsCount']),
  table('KA退单率', 'katdlList', ['总派单数', 'pdCount'], ['退单量', 'tdCount']),
  table('KA及时呼叫占比', 'jshjList', ['总派单数', 'jslxpdCount'], ['及时呼叫订单数', 'jslxCount']),
  table('KA及时上传图片', 'jsscList', ['10分钟内上传图片', 'sfzscCount'], ['30分钟以上上传图片', 'cssfzscCount']),
]
