import type { ServerMenuTag } from './records'

/** The menus with their table come after the log-in page: they have no part in the first load. */
const menus = () => import('./menus')

export const getMenuList = async (menu?: ServerMenuTag[]) => (await menus()).getMenuList(menu)
export const getYwyList = async () => (await menus()).getYwyList()
export const getFwgcsList = async () => (await menus()).getFwgcsList()
