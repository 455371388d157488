import { isMobile } from '@/common/values/pasted'
import type { Check } from '@/common/forms/checks'
import type { TransportDriver } from './calls'

export const driverForm = (driver: TransportDriver = {}) => ({
  carDriverName: driver.carDriverName ?? '',
  carDriverMobile: driver.carDriverMobile ?? '',
  carDept: driver.carDept ?? '',
  carNo: driver.carNo ?? '',
  /** It can't be changed here, and goes back as it was read. */
  carImgId: driver.carImgId || '',
})

export type DriverForm = ReturnType<typeof driverForm>

export const driverChecks = (form: DriverForm): Check[] => [
  [!form.carDriverName, '司机名称不能为空', '姓名'],
  [!form.carDriverMobile, '司机手机号不能为空', '手机号码'],
  [!isMobile(form.carDriverMobile), '司机手机号格式不正确', '手机号码'],
  [!form.carDept, '司机单位不能为空', '单位'],
  [!form.carNo, '司机车牌号不能为空', '车牌号'],
]
