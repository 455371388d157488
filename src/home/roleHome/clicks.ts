import { requests } from '@/common/backend'
import { askQuietly } from '@/common/quietly'
import { sessionUser } from '@/common/session/current'

/** The recycling backend counts what users tap. */

const endings = { banner: '轮播', popup: '弹窗', notice: '' }

export function saveCheckLbtk(name = '', kind: keyof typeof endings) {
  const fields = { user_id: sessionUser()?.userId, type: name + endings[kind] }
  void askQuietly(requests.doPost3('/userService/saveCheckLbtk', fields))
}

export const saveUserClickMenu = (menu = '') =>
  void askQuietly(requests.doPost3('userService/saveUserClickMenu', { user_id: sessionUser()?.userId, menu }))
