/*
 * Holds the requests for registering a sales account: finding a company by name, asking for a code
 * by mobile number, and sending the registration.
 */
import type { Change } from '@/common/records/action'
import { unreadRecord } from '@/common/records/recordChange'
import { requests } from '@/common/requests/backend'
import { rowsOf } from '@/common/requests/reply'

export interface Company {
  company_id: string | number
  company_name?: string
}

export const readCompanies = async (name: string) =>
  rowsOf(await requests.sfa<Company[]>('common/queryCompanyList', { name }))

export const askRegisterCode = (mobile: string) => requests.sfa('login/getCodeRegister', { mobile })

/**
 * Calling this sends nothing. It describes the change, and the request goes out when `send` is
 * called.
 */
export const register = (fields: Record<'mobile' | 'code' | 'name' | 'companyId' | 'areaId', string>): Change => ({
  record: unreadRecord('new sales account'),
  send: () => requests.sfa('login/register', fields),
  maybeDone: '网络异常，注册可能已提交，请稍后尝试登录',
})
