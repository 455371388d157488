import { usePage } from '@/app/page'
import { showToast } from '@/app/ui'
import { getNetworkType } from '@/platform/network'

/** Says so each time the page shows without a network. */
export const useNetworkWarning = () =>
  usePage().onShow(() => getNetworkType() === 'none' && showToast('当前网络异常，请稍候再试'))
