/*
 * Holds the form for a new supplier and turns it into the fields of the request. A form starts as
 * `emptySupplier`, is judged by `supplierChecks` and then goes through `newSupplier`, which checks
 * nothing itself. Who manages the supplier, and for which area, depends on whether the session is
 * a transfer point.
 */
import { globalData } from '@/app/globalData'
import { isMobile } from '@/common/values/pasted'
import type { Check } from '@/common/forms/checks'
import { splitCodes } from '@/common/values/codes'
import type { PickAreaNode } from '@/common/session/areas'
import { sessionUser } from '@/common/session/current'
import { isTransferPoint } from '@/common/session/recyclingAccount'
import { managerInCharge, supplierOwnerId } from '../actor'
import type { NewSupplier } from './calls'

export const emptySupplier = () => ({
  supplierName: '',
  contactName: '',
  contactMobile: '',
  /** Province, city and district; a city without districts is the last itself. */
  area: [] as Pick<PickAreaNode, 'text' | 'value'>[],
  address: '',
})

type SupplierForm = ReturnType<typeof emptySupplier>

export const supplierChecks = (form: SupplierForm): Check[] => [
  [!form.supplierName, '供应商名称不能为空'],
  [!form.contactName, '联系人不能为空'],
  [!form.contactMobile, '联系电话不能为空'],
  [!isMobile(form.contactMobile), '请输入正确的手机号'],
  [!form.area.length, '所在地区不能为空'],
  [!form.address, '详细地址不能为空'],
]

/** Who looks after a new supplier: a transfer point's own manager, otherwise the user. */
export const supplierManager = () =>
  isTransferPoint() ? managerInCharge() : { id: sessionUser()?.userId ?? '', name: sessionUser()?.realName ?? '' }

export function newSupplier({ supplierName, contactName, contactMobile, area, address }: SupplierForm): NewSupplier {
  // The last level picked is the most exact, so province, city and district give the district's
  // value. An empty `area` gives an empty id.
  const areaId = area.at(-1)?.value ?? ''
  // Outside a transfer point only the name comes from here: the id is then `supplierOwnerId()`,
  // and the area is the first of the login's city codes.
  const manager = supplierManager()
  return {
    supplierName,
    ktVLM: '0',
    saleChannel: '',
    contactName,
    contactMobile,
    areaId,
    address,
    // The backend lists it as "FQDWD" all the same.
    sysPlatform: 'JZZYD',
    managerId: isTransferPoint() ? manager.id : supplierOwnerId(),
    managerName: manager.name,
    managerAreaId: isTransferPoint() ? areaId : splitCodes(globalData.loginReply?.customerCityIds)[0],
    fqdwdCreatedUserId: supplierOwnerId(),
  }
}
