import type { PagePath } from '@/app/registry'
import { readStaff, readSubProviders } from './calls'
import { isLocked } from './records'

/** Somebody in a list by letters: of the staff, or a sub-provider. */
export interface Person {
  /** "1" for those without a letter. */
  letter: string
  imgId: unknown
  name: string
  /** The name that the dealer has given it. */
  remark?: string
  contact?: string
  isLocked?: boolean
  page: PagePath
  query: Record<string, unknown>
}

/** In the order of their letters; those of one letter stay as they came. */
export function byLetter(people: Person[]): Person[] {
  const groups = new Map<string, Person[]>()
  for (const person of people) groups.set(person.letter, [...(groups.get(person.letter) ?? []), person])
  return [...groups.keys()].sort().flatMap(letter => groups.get(letter)!)
}

interface PeopleKind {
  title: string
  hint: string
  label: string
  find(text: string): Promise<Person[]>
}

const staff: PeopleKind = {
  title: '门店员工列表',
  hint: '请输入员工姓名',
  label: '门店员工',
  find: async text =>
    byLetter(
      (await readStaff(text)).map(row => ({
        letter: row.userFirstLetter || '1',
        imgId: row.userImgId,
        name: row.userTrueName ?? '',
        contact: String(row.userMobile ?? ''),
        isLocked: isLocked(row),
        page: '/cloud/pages/personalList/storeStaff',
        query: { type: 'detail', name: row.userTrueName, userId: row.userId },
      })),
    ),
}

const subProviders: PeopleKind = {
  title: '下属服务商列表',
  hint: '请输入服务商网点名称或备注',
  label: '下级经销商',
  find: async text =>
    byLetter(
      (await readSubProviders(text)).map(row => ({
        letter: row.userFirstLetter || '1',
        imgId: row.userImgId,
        name: row.dCompanyName ?? '',
        remark: row.dNameRemark ?? '',
        contact: `${row.dContactName ?? ''} ${row.dContactMobile ?? ''}`,
        page: '/cloud/pages/personalList/jxsDetail',
        query: { userId: row.dUserId },
      })),
    ),
}

export const kindOf = (type: string | undefined) => (type === 'staff' ? staff : subProviders)
