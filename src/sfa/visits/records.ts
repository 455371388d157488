import { sameCode } from '@/common/values/codes'

type Code = string | number

/** A rep's visit to a customer's shop. */
export interface StoreVisitRecord {
  visit_id?: Code
  dealer_id: Code
  dealer_name?: string
  dealer_address?: string
  dealer_type?: string
  dealer_contact_name?: string
  dealer_contact_mobile?: string
  /** 1 in the shop, 2 finished. */
  visit_status?: Code
  visit_sign_in_time?: string
  visit_sign_out_time?: string
  dealer_brand?: string
  shop_sales?: Code
  company_sales?: Code
  can_recover?: string
  recoverPrice?: Code
  supplyPrice?: Code
  decorate_pics?: string
  banner_pics?: Code
  goods_pics?: Code
  visit_remark?: string
}

export const isFinished = (visit?: StoreVisitRecord) => sameCode(visit?.visit_status, 2)
