import { needed } from '@/common/requests/failure'
import { sessionUser } from '@/common/session/current'

/** The user's id in the fields of a change, which does not go out without it. */
export const neededUserId = () => needed(sessionUser()?.userId, '登录已失效，请重新登录')
