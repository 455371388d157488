import { validateTel } from '@/common/navigation/appUtils'
import { problemOf } from '@/common/forms/checks'
import type { TransportDriver } from '../transferForm/calls'

export const driverForm = (driver: TransportDriver = {}) => ({
  carDriverName: driver.carDriverName ?? '',
  carDriverMobile: driver.carDriverMobile ?? '',
  carDept: driver.carDept ?? '',
  carNo: driver.carNo ?? '',
})

export type DriverForm = ReturnType<typeof driverForm>

export const driverProblem = (form: DriverForm) =>
  problemOf([
    [!form.carDriverName, '司机名称不能为空'],
    [!form.carDriverMobile, '司机手机号不能为空'],
    [!validateTel(form.carDriverMobile), '司机手机号格式不正确'],
    [!form.carDept, '司机单位不能为空'],
    [!form.carNo, '司机车牌号不能为空'],
  ])
