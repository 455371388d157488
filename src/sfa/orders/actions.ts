import { usePage } from '@/app/page'
import { showToast } from '@/app/ui'
import type { BarAction } from '@/components/bars/ActionBar.vue'
import { dial } from '@/platform/dial'
import { orderToReopen, type SfaOrderRecord } from './records'
import type { DetailControl, RowControl } from './rules'

export const cancelReasons = ['客户取消订单', '供货商无库存，调不到货', '供货商超时']

export function callSupplier({ supperContactMobile }: SfaOrderRecord) {
  if (supperContactMobile) dial(supperContactMobile)
  else showToast('供应商电话没有维护')
}

/** Back on a list or a detail no edit is under way: the next opening of the order form starts a new order. */
export const useEndOfEdit = () => usePage().onShow(orderToReopen.clear)

const looks: Partial<Record<DetailControl | RowControl, BarAction['look']>> = {
  申请售后: 'grey',
  作废订单: 'grey',
  联系供货商: 'plain',
  联系采购商: 'plain',
  编辑订单: 'plain',
  同步到交易系统: 'plain',
}

const fromLeft: BarAction['look'][] = ['grey', 'plain', undefined]

/** Only a step that moves the order on gets a filled button, and stands at the right. */
export const buttonsOf = <Control extends DetailControl | RowControl>(
  controls: Control[],
  steps: Record<Control, () => unknown>,
) =>
  controls
    .map((text): BarAction => ({ text, look: looks[text], run: steps[text] }))
    .sort((one, other) => fromLeft.indexOf(one.look) - fromLeft.indexOf(other.look))
