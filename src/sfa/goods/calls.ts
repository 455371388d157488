import { requests } from '@/common/requests/backend'
import { dataOf, listIn, Refusal, type Maybe } from '@/common/requests/reply'

type Texts = Maybe<string[]>

export async function readBrandsAndSeries(type: string, brand: string) {
  const found = dataOf(await requests.sfa<{ brands?: Texts; series?: Texts }>('order/goodsAttrs', { type, brand }))
  return { brands: listIn(found?.brands), series: listIn(found?.series) }
}

/** The SKU of the battery with this code. */
export async function readBarcodeSku(barcode: string) {
  const reply = await requests.sfa<{ goodsSku?: Maybe<string | number> }>('actOrder/queryBarcodeSku', { barcode })
  const sku = dataOf(reply)?.goodsSku
  if (!sku) throw new Refusal(reply, '无法识别该条码')
  return String(sku)
}
