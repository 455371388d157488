import { shallowRef } from 'vue'
import { showDialog, showLoading } from '@/app/ui'
import { useAction } from '@/common/records/action'
import { dateFormat } from '@/common/navigation/appUtils'
import { orderFile } from '@/common/requests/backend'
import { passes } from '@/common/forms/checks'
import { dateText } from '@/common/values/dates'
import { usePhotoUpload } from '@/common/forms/photo'
import type { CurrentPlace } from '@/common/forms/place'
import { quietly } from '@/common/requests/quietly'
import { useRecord } from '@/common/records/record'
import { sessionUser } from '@/common/session/current'
import { isTapFresh } from '@/platform/tap'
import { readAttendanceUser, readClockIns, sendClockIn } from './calls'
import { attendanceUserId, type ClockType } from './records'

interface ClockInOptions {
  /** "1" for the daily clock-in; one at a visit has no type. */
  clockInType?: '1'
  /** Finds the place anew once the photo is taken; without it the place that `clockIn` was given counts. */
  locate?(): Promise<CurrentPlace | undefined>
}

/** How a clock-in has ended. */
export interface ClockInCard {
  accepted: boolean
  punchTime: string
  /** The photo's address. */
  imgadd: string
  addr: string
  clockType?: ClockType
  /** Why it was refused. */
  message: string
}

/** The day as the backend wants it: "2024-8-5". */
export const clockDay = () => dateText(Date.now(), 'YYYY-M-D')

export const clockInKey = (userId: string, day: string) => ['clock in', userId, day]

const overlay = '识别中...'

/** Clocks the user in with a photo of the face. `ClockInCards` shows how it ended. */
export function useClockIn({ clockInType, locate }: ClockInOptions = {}) {
  const userId = attendanceUserId()
  const user = useRecord(() => readAttendanceUser(userId), {
    // Others open the same visit form and never clock in.
    lazy: !clockInType && sessionUser()?.userType !== 'YWJL',
  })
  const card = shallowRef<ClockInCard>()
  const action = useAction()
  const { take } = usePhotoUpload({ from: 'camera', face: true, compress: true, overlay })

  /** What must be known of the place and the user. Reads again what is missing before it says so. */
  async function mayClockIn(place: Pick<CurrentPlace, 'province' | 'city'> | undefined) {
    if (!passes([[!place?.province && !place?.city, '获取定位失败']])) return false
    const hasArea = () => Boolean(user.data.value?.managerAreaStr)
    if (!hasArea() && !(await action.read({ overlay: '加载中', load: user.read }))) return false
    return passes([[!hasArea(), '未设置管辖区域']])
  }

  /** The day's clock-ins before the last try: one more proves that it has arrived. */
  let earlier: number | undefined

  /** Gives the reason of a refusal, otherwise whether it was accepted. */
  async function attempt(place: CurrentPlace): Promise<boolean | string> {
    const day = clockDay()
    const ended = { imgadd: '', addr: place.address, message: '' }
    const now = () => dateFormat('YYYY-MM-DD hh:mm:ss')
    let fields = {}
    let close: (() => void) | undefined

    const accepted = await action
      .run({
        key: clockInKey(userId, day),
        isDone: async () => earlier !== undefined && (await readClockIns(userId, day)).length > earlier,
        async before() {
          const clockIns = quietly(readClockIns(userId, day))
          // It took long to find the place: the camera needs another tap.
          if (!isTapFresh() && !(await showDialog({ text: '请拍摄人脸照片完成打卡', confirmText: '拍照' })))
            return false
          const photo = await take()
          if (!photo) return false
          close = showLoading(overlay)
          const found = locate ? await locate() : place
          if (!found) return false
          earlier = (await clockIns)?.length
          Object.assign(ended, { imgadd: orderFile(photo.id), addr: found.address })
          fields = {
            userId,
            picId: photo.id,
            provinceName: found.province,
            cityName: found.city,
            addr: found.address,
            ...(clockInType && { clockInType }),
          }
        },
        send: () => sendClockIn(fields),
        refused: ({ message }) => void (ended.message = message),
        then: data => void (card.value = { ...ended, accepted: true, punchTime: now(), clockType: data?.type }),
      })
      .finally(() => close?.())

    if (ended.message) card.value = { ...ended, accepted: false, punchTime: now() }
    return ended.message || accepted
  }

  let answer: ((again: boolean) => void) | undefined
  function end(again: boolean) {
    card.value = undefined
    answer?.(again)
    answer = undefined
  }

  /** Gives true once the backend has accepted it. After a refusal it waits for what the user does with the card. */
  async function clockIn(place: CurrentPlace): Promise<boolean> {
    if (!(await mayClockIn(place))) return false
    for (;;) {
      end(false)
      const outcome = await attempt(place)
      if (typeof outcome === 'boolean') return outcome
      if (!(await new Promise<boolean>(resolve => (answer = resolve)))) return false
    }
  }

  return {
    clockIn,
    /** How many clock-ins of the day are known to stand before the next one: a former try is none of its answers. */
    setEarlier: (count: number) => void (earlier = count),
    card,
    /** Closes the card; after a refusal that gives the clock-in up. */
    close: () => end(false),
    retry: () => end(true),
    userId,
    user,
    mayClockIn,
    running: action.running,
  }
}

export type ClockIn = ReturnType<typeof useClockIn>
