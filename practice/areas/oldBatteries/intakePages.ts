/*
 * Offers links to the pages that take single batteries into stock, all opened as the collection
 * centre. Some get a product as if it had just been scanned.
 */
import { products } from '../../oldBatteries/catalogue'
import { batteryCode } from '../../oldBatteries/stock'
import type { Area } from '../../practice'

/**
 * `page` may bring its own query, as the link to the stored battery does with its code and goods
 * id.
 */
const link = (text: string, page: string, handOver?: Record<string, unknown>) => ({
  text,
  as: 'centre',
  page: `/recycle/pages/batterRecycle/${page}`,
  handOver,
})

export default {
  title: '旧电订单',
  after: ['oldBatteries/stock'],
  links: [
    link('单只入库：手动', 'comsumerRegister'),
    link('单只入库：已扫码', 'comsumerRegister', { netxfzScanInfo: products[0] }),
    link('单只入库：扫码简表', 'scanRegister', { netxfzScanInfo: products[1] }),
    link('单只入库：选择电池类型', 'selectType'),
    link('单只入库：选择品牌', 'selectBrand'),
    link('单只入库：选择型号', 'selectModel'),
    link('单只入库：选择安时数', 'selectAH'),
    link('单只入库：入库成功', `inStoreSucc?dianchi=${batteryCode('950008')}&goodsId=950008`),
    link('确认入库（示例页）', 'scanCfInStore'),
    link('入库订单详情（示例页）', 'otherInStoreDetail'),
  ],
} satisfies Area
