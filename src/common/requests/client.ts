import { addresses, requests } from './backend'
import { tradeInStyles } from '../trade/tradeIn'
import { getAreaData, getPickAreaData } from '../session/areas'
import { getFwgcsList, getMenuList, getYwyList } from '../session/menus'
import { getUserStatus } from '../session/userStatus'

/** The one object through which pages reach the backends. */
export const $http = {
  ...addresses,
  ...requests,
  getMenuList,
  getUserStatus,
  getAreaData,
  getPickAreaData,
  getYwyList,
  getFwgcsList,
  activityInfo: tradeInStyles,
}

export type BackendClient = typeof $http
