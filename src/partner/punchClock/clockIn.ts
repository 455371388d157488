import { shallowRef } from 'vue'
import { showDialog, showLoading } from '@/app/ui'
import { useAction } from '@/common/records/action'
import { changedRecord } from '@/common/records/recordChange'
import { timeNow } from '@/common/values/clock'
import { orderFile } from '@/common/requests/backend'
import { passes } from '@/common/forms/checks'
import { dateText } from '@/common/values/dates'
import { usePhotoUpload } from '@/common/forms/photo'
import type { CurrentPlace } from '@/common/forms/place'
import { useRecord } from '@/common/records/record'
import { sessionUser } from '@/common/session/current'
import { isTapFresh } from '@/platform/tap'
import { readAttendanceUser, readClockIns, sendClockIn } from './calls'
import { dayChecks, isInArea } from './daily'
import { attendanceUserId, isInside, isOutside, type ClockRecord, type ClockType } from './records'

interface ClockInOptions {
  /** The customer whose visit it begins. Without one it is that of the day, which has rules of its own. */
  visited?: string | number
  /** Finds the place anew once the photo is taken; without it the place that `clockIn` was given counts. */
  locate?(): Promise<CurrentPlace | undefined>
}

/** How a clock-in has ended. */
export interface ClockInCard {
  accepted: boolean
  /** Empty when it is an earlier one, of which no more is known. */
  time: string
  /** The photo's address. */
  photo: string
  address: string
  type?: ClockType
  /** Why it was refused. */
  message: string
}

/** The day as the backend wants it: "2024-8-5". */
export const clockDay = () => dateText(Date.now(), 'YYYY-M-D')

const overlay = '识别中...'

/** Clocks the user in with a photo of the face. `ClockInCards` shows how it ended. */
export function useClockIn({ visited, locate }: ClockInOptions) {
  const daily = visited === undefined
  const userId = attendanceUserId()
  const user = useRecord(() => readAttendanceUser(userId), {
    // Others open the same visit form and never clock in.
    lazy: !daily && sessionUser()?.userType !== 'YWJL',
  })
  const card = shallowRef<ClockInCard>()
  /** The accepted clock-in that the user has not read of yet. */
  let untold: ClockInCard | undefined
  const action = useAction()
  const { take } = usePhotoUpload({ from: 'camera', face: true, compress: true, overlay })

  /** What must be known of the place and the user. Reads again what is missing before it says so. */
  async function mayClockIn(place: CurrentPlace | undefined): Promise<boolean> {
    if (!passes([[!place?.province && !place?.city, '获取定位失败']])) return false
    const hasArea = () => Boolean(user.data.value?.managerAreaStr)
    if (!hasArea() && !(await action.read({ overlay: '加载中', load: user.read }))) return false
    return passes([[!hasArea(), '未设置管辖区域']])
  }

  /** Whether the day still takes a clock-in; outside the area the user is asked. */
  async function isDayOpen(clockIns: ClockRecord[], inside: boolean) {
    if (!passes(dayChecks(clockIns, inside))) return false
    return inside || showDialog({ title: '提示', text: '不在打卡区域内，是否继续打卡？' })
  }

  /** Gives the reason of a refusal, otherwise whether it was accepted. */
  async function attempt(place: CurrentPlace): Promise<boolean | string> {
    const day = clockDay()
    const inside = isInArea(place, user.data.value?.managerAreaStr)
    const kind = !daily ? 'at a visit' : inside ? 'inside' : 'outside'
    let clockIns: ClockRecord[] = []
    const ended = { time: '', photo: '', address: '', message: '' }
    let fields = {}
    let close = () => {}

    const accepted = await action
      .run({
        record: changedRecord({
          name: `clock-in ${kind} of ${userId} on ${day}`,
          // Those of all visits count together: one at the next customer is none at this.
          entered: { visited },
          async read() {
            // Not for longer: questions follow, and an overlay would take their taps.
            clockIns = await readClockIns(userId, day).finally(showLoading('加载中'))
            // One of another kind says nothing of this one.
            return { count: (daily ? clockIns.filter(inside ? isInside : isOutside) : clockIns).length }
          },
          listedOn: '/partner/pages/punchClock/cardRecord',
          isDone: (now, before) => now.count > before.count,
        }),
        async before() {
          if (daily && !(await isDayOpen(clockIns, inside))) return false
          // It took long to get here: the camera needs another tap.
          if (!isTapFresh() && !(await showDialog({ text: '请拍摄人脸照片完成打卡', confirmText: '拍照' })))
            return false
          const photo = await take()
          if (!photo) return false
          close = showLoading(overlay)
          const here = locate ? await locate() : place
          if (!here) return false
          Object.assign(ended, { photo: orderFile(photo.id), address: here.address })
          fields = {
            picId: photo.id,
            provinceName: here.province,
            cityName: here.city,
            addr: here.address,
            ...(daily && { clockInType: '1' }),
          }
        },
        send: () => sendClockIn(userId, fields).finally(() => (ended.time = timeNow())),
        refused: ({ message }) => void (ended.message = message),
        then: data => void (untold = { ...ended, accepted: true, type: data?.type }),
      })
      .finally(() => close())

    if (ended.message) card.value = { ...ended, accepted: false }
    return ended.message || accepted
  }

  let answer: ((again: boolean) => void) | undefined
  function end(again: boolean) {
    card.value = undefined
    answer?.(again)
    answer = undefined
  }

  /** Gives true once the backend has accepted it. After a refusal it waits for what the user does with the card. */
  async function clockIn(place: CurrentPlace | undefined): Promise<boolean> {
    if (!(await mayClockIn(place))) return false
    for (;;) {
      end(false)
      const outcome = await attempt(place!)
      if (typeof outcome === 'boolean') return outcome
      if (!(await new Promise<boolean>(resolve => (answer = resolve)))) return false
    }
  }

  return {
    clockIn,
    card,
    /** Shows the accepted clock-in, once what it belongs to has succeeded too. */
    tell() {
      card.value = untold
      untold = undefined
    },
    /** Closes the card; after a refusal that gives the clock-in up. */
    close: () => end(false),
    retry: () => end(true),
    userId,
    user,
    running: action.running,
  }
}

export type ClockIn = ReturnType<typeof useClockIn>
