import { shallowReactive } from 'vue'

/** The geometry of the bars that pages draw themselves, in pixels of the screen. */
export interface NavInfo {
  titleBarHeight: number
  statusBarHeight: number
  fontSize: number
  navHeight: number
}

/**
 * What the whole app knows of its session. Each subject declares its own keys beside the code that owns them:
 *
 *   declare module '@/app/globalData' {
 *     interface GlobalData { userToken?: string }
 *   }
 *
 * Records in here are replaced, not changed in place: that is what redraws the screens that show them.
 * What one page hands to another does not belong here: see `defineHandOver`.
 */
export interface GlobalData {
  firstShow?: boolean
  navInfo?: NavInfo
  /** The page size of the recycling lists. */
  limit?: number
}

export const globalData = shallowReactive<GlobalData>({})

/** Puts everything back to what a fresh start finds; the bars' geometry is the phone's and stays. */
export function resetGlobalData() {
  const { navInfo } = globalData
  for (const key of Object.keys(globalData)) delete (globalData as Record<string, unknown>)[key]
  Object.assign(globalData, {
    cloudAccount: {},
    firstShow: true,
    limit: 10,
    ...(navInfo && { navInfo }),
  })
}

resetGlobalData()
