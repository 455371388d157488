import { usePage } from '@/app/page'
import { useAction } from '@/common/records/action'
import { passes } from '@/common/forms/checks'
import { sameCode } from '@/common/values/codes'
import { useDraft } from '@/common/forms/draft'
import { exact } from '@/common/values/numbers'
import { useRecord } from '@/common/records/record'
import { factoryActor } from '../actor'
import { publishPrices, readPricesToPublish } from './calls'
import { useToday } from './days'
import { usePriceFields, type PriceField } from './priceFields'
import { changesText } from './typedNumbers'

const hasPrice = (field: PriceField) => exact(field.bbgPrice).gt(0)

export function usePublishing() {
  const { query } = usePage<{ factoryId: string }>()
  const { factoryId, factoryName, userId } = factoryActor({ factoryId: query.factoryId })

  const { today } = useToday()
  const record = useRecord(() => readPricesToPublish(factoryId))
  const typed = useDraft<Record<string, string>>('prices', {})
  const prices = usePriceFields(() => record.data.value, typed)
  const action = useAction(record.reload)

  function submit() {
    prices.tidy()
    const fields = prices.fields.value
    const lacking = fields.find(field => sameCode(field.row.gpEffectiveStatus, 1) && !hasPrice(field))
    const isSound = passes([
      [!fields.some(hasPrice), '价格不能小于或等于0'],
      [Boolean(lacking), `${lacking?.bbgType ?? ''}的发布价格不能小于或等于0`, lacking?.bbgType],
    ])
    if (!isSound) return
    // One that was typed back to what the screen shows counts too: a try without an answer may have changed it.
    const entered = fields.filter(({ key }) => key in typed)
    const changes = changesText(
      entered.map(({ bbgType = '', row, bbgPrice }) => [bbgType, row.gpPrice, bbgPrice]),
      '元/吨',
    )
    return action.run({
      ...publishPrices(
        { factoryId, userId },
        fields.map(({ row }) => row),
        entered.map(({ row, bbgPrice = '' }) => ({ row, price: bbgPrice })),
      ),
      // A slip of the finger would reach every supplier.
      ask: changes ? { title: '确认发布以下价格吗', text: changes } : undefined,
      overlay: '提交中',
      done: '提交成功',
      leaves: 1000,
    })
  }

  return { factoryName, today, record, prices, submit, running: action.running }
}
