import { quietly } from '@/common/requests/quietly'
import { logMenuTap, logPictureTap } from './calls'

/** The recycling backend counts what users tap. */

const endings = { banner: '轮播', popup: '弹窗', notice: '' }

export const countPictureTap = (name: string | undefined, kind: keyof typeof endings) =>
  void quietly(logPictureTap((name ?? '') + endings[kind]))

export const countMenuTap = (menu?: string) => void quietly(logMenuTap(menu))
