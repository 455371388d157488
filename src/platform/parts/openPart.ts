import type { Component } from 'vue'
import { openLayer } from '@/app/layers'
import { showLoading, showToast } from '@/app/ui'
import { agreeToRestart } from '../restart'
import { reloadForRelease } from '../update'

const patience = 20000

/** Loads a screen of the phone layer at its first use and shows it above everything; see `openLayer`. */
export async function openPart<Result>(
  load: () => Promise<{ default: Component }>,
  props: Record<string, unknown> = {},
): Promise<Result | undefined> {
  const finish = showLoading()
  let part: { default: Component }
  try {
    part = await Promise.race([
      load(),
      new Promise<never>((_, fail) => setTimeout(fail, patience, new Error('time-out'))),
    ])
  } catch (error) {
    console.warn(error)
    finish()
    let endWait: (() => void) | undefined
    const agree = async () => Boolean((endWait = await agreeToRestart()))
    if (!(await reloadForRelease(agree))) {
      endWait?.()
      showToast('网络异常')
    }
    return undefined
  }
  finish()
  return openLayer<Result>(part.default, props)
}
