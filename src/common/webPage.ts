import { globalData } from '@/app/globalData'
import { openPage } from '@/app/stack'

/** Opens a web page, most often one of a backend's own, inside the app. */
export function openWebPage(address: string) {
  globalData.cloudurl = address
  openPage('/cloud/pages/psH5/psd')
}
