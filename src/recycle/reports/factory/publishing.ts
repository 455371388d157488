import { ref } from 'vue'
import { usePage } from '@/app/page'
import { showToast } from '@/app/ui'
import { useAction } from '@/common/records/action'
import { passes } from '@/common/forms/checks'
import { sameCode } from '@/common/values/codes'
import { daysAgo } from '@/common/values/dates'
import { useDraft } from '@/common/forms/draft'
import { exact } from '@/common/values/numbers'
import { useRecord } from '@/common/records/record'
import { factoryActor } from '../actor'
import type { FactoryPriceRow } from '../records'
import { publishPrices, readPricesToPublish } from './calls'
import { usePriceFields, type PriceField } from './priceFields'
import { askAboutCorrected, isAltered } from './typedNumbers'

/** A price that is no longer in force must not go out again unnoticed. */
const withoutLapsedPrice = (row: FactoryPriceRow) =>
  sameCode(row.gpEffectiveStatus, 2) ? { ...row, gpPrice: '0' } : row

const hasPrice = (field: PriceField) => exact(field.bbgPrice).gt(0)

export function usePublishing() {
  const { query, onShow, leave } = usePage<{ factoryId: string }>()
  const { factoryId, factoryName, userId } = factoryActor({ factoryId: query.factoryId })

  const today = ref(daysAgo(0))
  onShow(() => (today.value = daysAgo(0)))

  const record = useRecord(async () => (await readPricesToPublish(factoryId)).map(withoutLapsedPrice))
  const typed = useDraft<Record<string, string>>('prices', {})
  const prices = usePriceFields(() => record.data.value, typed)
  const action = useAction()

  function submit() {
    const asTyped = prices.fields.value
    prices.tidy()
    const corrected = prices.fields.value.filter((field, at) => isAltered(asTyped[at].bbgPrice, field.bbgPrice))
    const priced = prices.fields.value.filter(hasPrice)
    const lacking = prices.fields.value.find(field => sameCode(field.row.gpEffectiveStatus, 1) && !hasPrice(field))
    const isSound = passes([
      [!priced.length, '价格不能小于或等于0'],
      [Boolean(lacking), `${lacking?.bbgType ?? ''}的发布价格不能小于或等于0`],
    ])
    if (!isSound) return
    return action.run({
      ...publishPrices(
        userId,
        priced.map(({ row, bbgPrice }) => ({ gp_id: row.gpId, gp_price: String(bbgPrice) })),
      ),
      ask: askAboutCorrected(corrected.map(({ bbgType, bbgPrice }) => [`${bbgType ?? ''}的价格`, bbgPrice])),
      overlay: '提交中',
      leaves: true,
      then() {
        showToast('提交成功')
        leave(1000)
      },
    })
  }

  return { factoryName, today, record, prices, submit, running: action.running }
}
