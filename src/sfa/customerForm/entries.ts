import type { Check } from '@/common/forms/checks'
import { splitCodes } from '@/common/values/codes'
import type { SalesDealer, SupplierRow } from '../customers/records'
import { salesText } from '../customers/texts'
import { brandText, byBrand, lacksOtherName, readBrands, type BrandEntry } from './brands'
import { displayPhotoList, readDisplayPhotos } from './displayPhotos'

export const replacementFields = ['乘用车', '商用车']

const unknownFlow = '信息未获取'
export const recoverFlows = ['单位上门回收', '个体上门回收', '供货商上门回收', '供货商折旧换新回收', unknownFlow]

const listOf = (text: unknown) => splitCodes(salesText(text)).filter(Boolean)

/** What the form holds of a customer; without one, the empty form. */
export const entriesOfCustomer = (customer?: SalesDealer, suppliers: SupplierRow[] = []) => ({
  dealerType: salesText(customer?.dealerType),
  dealerName: salesText(customer?.dealerName),
  dealerContactName: salesText(customer?.dealerContactName),
  dealerContactMobile: salesText(customer?.dealerContactMobile),
  dealerAddress: salesText(customer?.dealerAddress),
  dealerAddressLatitude: salesText(customer?.dealerAddressLatitude),
  dealerAddressLongitude: salesText(customer?.dealerAddressLongitude),
  dealerAreaId: salesText(customer?.dealerAreaId),
  dealerSubType: salesText(customer?.dealerSubType),
  brand: readBrands(customer?.dealerBrand, customer ? '' : byBrand),
  dealerFields: listOf(customer?.dealerFields),
  dealerMainField: salesText(customer?.dealerMainField),
  dealerRelas: suppliers,
  recoverFlow: listOf(customer?.recoverFlow),
  photos: readDisplayPhotos(customer?.imgData),
})

export type CustomerEntries = ReturnType<typeof entriesOfCustomer>

/** The ticks after a tap, in the order of the options. */
export const toggled = (options: string[], ticked: string[], tapped: string) =>
  options.filter(option => ticked.includes(option) !== (option === tapped))

/** Not knowing excludes every other answer. */
export const toggledFlows = (ticked: string[], tapped: string) =>
  toggled(recoverFlows, ticked, tapped).filter(flow => (flow === unknownFlow) === (tapped === unknownFlow))

export const supplierIdsOf = (suppliers: SupplierRow[]) => suppliers.map(row => row.dealer_id).join(',')

export function checksOfCustomer(form: CustomerEntries, dictionary?: BrandEntry[]): Check[] {
  const required = (value: string | string[], label: string): Check => [!value.length, `${label}不能为空`]
  return [
    required(form.dealerType, '客户类型'),
    required(form.dealerName, '售点名称'),
    required(form.dealerContactName, '店主姓名'),
    required(form.dealerContactMobile, '联系电话'),
    [!/^1[3456789]\d{9}$/.test(form.dealerContactMobile), '联系电话应为11位数字'],
    required(form.dealerAddress, '  详细地址'),
    required(form.dealerAreaId, '所在街道'),
    required(form.dealerSubType, '细分形态'),
    required(form.brand.type, '销售品牌'),
    required(form.dealerFields, '更换领域'),
    required(form.recoverFlow, '废铅回收流向'),
    [lacksOtherName(form.brand), '请填写其他品牌名称'],
    [!brandText(form.brand, dictionary), '请选择品牌'],
  ]
}

export function fieldsOfCustomer(form: CustomerEntries, dictionary?: BrandEntry[]) {
  const { brand, dealerFields, dealerAddressLatitude, dealerAddressLongitude } = form
  const supplierIds = supplierIdsOf(form.dealerRelas)
  return {
    dealerType: form.dealerType,
    dealerName: form.dealerName,
    dealerContactName: form.dealerContactName,
    dealerContactMobile: form.dealerContactMobile,
    dealerAddress: form.dealerAddress,
    ...(dealerAddressLatitude && { dealerAddressLatitude, dealerAddressLongitude }),
    dealerAreaId: form.dealerAreaId,
    dealerSubType: form.dealerSubType,
    dealerBrandType: brand.type,
    dealerBrand: brandText(brand, dictionary),
    ...(brand.other.trim() && { dealerBrand_: brand.other.trim() }),
    dealerFields: dealerFields.join(','),
    dealerMainField: dealerFields.length > 1 ? form.dealerMainField : dealerFields.join(','),
    recoverFlow: form.recoverFlow.join(','),
    dealerRelas: supplierIds,
    ...(supplierIds && { supplierIds }),
    imgData: displayPhotoList(form.photos),
  }
}

export type CustomerFields = ReturnType<typeof fieldsOfCustomer>
