import { entriesIn, fileIds } from '@/common/values/codes'
import { storedText, type Generation, type ProgrammeShopFields, type ProgrammeShop } from '../programme/records'

const filing = {
  1: [
    ...['ydName', 'ydVlmUserNo', 'ydType', 'ydContactName', 'ydPhone', 'ydBjjh', 'ydBjyy', 'ydTymt', 'ydJhwc'],
    ...['ydJypp', 'ydFwmbkh', 'ydMdmj', 'ydMdrypz', 'ydClpz2', 'ydClpz4', 'ydMdpgpz', 'ydMdshpz', 'ydSp1'],
  ],
  2: [
    ...['ydAddress', 'ydMtImg', 'ydYyzzImg', 'ydFriendBusinessBrands', 'ydDndcnxse', 'ydYjdqjpkczs', 'ydJhfsdqy'],
    ...['ydJhqynxse', 'ydSp4'],
  ],
} as Record<Generation, StoredField[]>

const acceptance = {
  1: [
    ...['ydName', 'ydVlmUserNo', 'ydType', 'ydContactName', 'ydPhone', 'ydBjjh', 'ydXgyy', 'ydKhny', 'ydImg'],
    ...['ydSp2', 'ydSp3'],
  ],
  2: ['ydMdfsdqy', 'ydMdqynxse'],
} as Record<Generation, StoredField[]>

/** What each form sends; the second generation sends its own fields as well. */
const sentFields = { filing, acceptance }
export type FormName = keyof typeof sentFields

type StoredField = Exclude<keyof ProgrammeShopFields, 'id'>
const ownFields = ['areaText', 'otherCategories', 'askedCode'] as const
type Field = StoredField | (typeof ownFields)[number]

/**
 * The rows of a form, each as text; lists and file ids are joined by ",". The district's names, the categories in free
 * words, and the code whose account was looked up last stand beside the record's own fields.
 */
export type Entries = Record<Field, string>

const categories = ['电池', '机油']

function stored(record: Partial<ProgrammeShop>, field: Field) {
  const { provinceName, cityName, districtName, yd_jypl } = record
  switch (field) {
    case 'areaText':
      return provinceName ? [provinceName, cityName, districtName].filter(Boolean).join('-') : ''
    case 'askedCode':
      return storedText(record, 'ydVlmUserNo')
    case 'ydJypl':
      return entriesIn(yd_jypl)
        .filter(name => categories.includes(name))
        .join()
    case 'otherCategories':
      return entriesIn(yd_jypl)
        .filter(name => !categories.includes(name))
        .join()
    default: {
      const text = storedText(record, field)
      return /(AreaId|Img|Sp\d)$/.test(field) ? fileIds(text).join() : text
    }
  }
}

const fields = new Set([
  ...Object.values(filing).flat(),
  ...Object.values(acceptance).flat(),
  ...ownFields,
  ...(['ydAreaId', 'ydJypl'] as const),
])

export const entriesOf = (record: Partial<ProgrammeShop>) =>
  Object.fromEntries([...fields].map(field => [field, stored(record, field)])) as Entries

/** A choice that the list no longer offers counts as none. */
export const listed = (options: string[], choice: string) => (options.includes(choice) ? choice : '')

/** What the user has entered, as the backend takes it. */
export function toFields(
  form: FormName,
  generation: Generation,
  entries: Entries,
  record: Partial<ProgrammeShop>,
): ProgrammeShopFields {
  const { 1: common, 2: added } = sentFields[form]
  const names = generation === 1 ? common : [...common, ...added]
  const { ydAreaId, ydJypl, otherCategories } = entries
  return {
    ...(record.id && { id: record.id }),
    ...(generation === 2 && { ydVlmUserId: storedText(record, 'ydVlmUserId') }),
    ...Object.fromEntries(names.map(name => [name, entries[name]])),
    ...(ydAreaId && { ydAreaId }),
    ...(form === 'filing' && { ydJypl: [ydJypl, otherCategories].filter(Boolean).join() }),
  }
}
