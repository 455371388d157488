import { isMobile } from '@/common/values/pasted'
import { problemOf } from '@/common/forms/checks'
import { sameCode } from '@/common/values/codes'
import { textOf, type ConsumerRule } from './records'

const labels: Record<string, string> = {
  DWMC: '单位名称',
  SJH: '手机号',
  SFZH: '身份证号',
  SZDQ: '所在地区',
  CPH: '车牌号',
}
const suffixes: Record<string, string> = { 1: '(选填)', 2: '(必填)' }

/** One thing that an intake asks about the consumer. */
interface ConsumerField {
  id: string
  title: string
  placeholder: string
  /** It must be filled. */
  flag: boolean
}

/** What is typed, by the field's id. */
export type ConsumerValues = Record<string, string | undefined>

export const consumerFields = (rule: ConsumerRule[]): ConsumerField[] =>
  rule
    .filter(row => !sameCode(row.messageStusta, 0))
    .map(({ messageName, messageStusta }) => {
      const id = textOf(messageName)
      const label = labels[id] ?? ''
      return {
        id,
        title: label + (suffixes[textOf(messageStusta)] ?? ''),
        placeholder: `请填写${label}`,
        flag: sameCode(messageStusta, 2),
      }
    })

const fieldProblem = ({ id, flag, placeholder }: ConsumerField, val = '') =>
  problemOf([
    [id === 'SJH' && val !== '' && !isMobile(val), '手机号格式不正确'],
    [id === 'SFZH' && val.length > 18, '身份证号长度不能超过18'],
    [id === 'CPH' && val.length > 10, '车牌号超长'],
    [flag && val === '', placeholder],
  ])

/** The message of the last row that fails. */
export const consumerProblem = (fields: ConsumerField[], values: ConsumerValues) =>
  fields.flatMap(field => fieldProblem(field, values[field.id]) ?? []).at(-1)

/** A draft may hold a value whose row the rule has hidden since: that one is sent empty. */
export function consumerRequest(fields: ConsumerField[], values: ConsumerValues) {
  const valueOf = (id: string) => (fields.some(field => field.id === id) && values[id]) || ''
  return {
    goodsSaleRecordName: valueOf('DWMC'),
    goodsSaleRecordMobile: valueOf('SJH'),
    goodsSaleRecordIdCard: valueOf('SFZH'),
    goodsSaleRecordAddress: valueOf('SZDQ'),
    goodsSaleRecordCar: valueOf('CPH'),
  }
}
