import { withQuery } from '@/app/registry'

export const pages = '/recycle/pages/tabBar/recycleOrder'
export const submitPage = `${pages}/submitOrder` as const

export const terminalList = `${pages}/selectEndUser` as const

/** The choice of another terminal for the order in the making, whose lines stay. */
export const terminalChange = withQuery(terminalList, { fromList: 'true', changeFlag: 'true' })
