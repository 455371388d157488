import { isSet, splitCodes } from '@/common/values/codes'
import { salesText } from '../customers/texts'

export const displayCaptions = ['门头广告', '陈列货架', '拜访礼品']

/** The file id in each of a shop's three photo slots, empty where there is no photo. */
export function readDisplayPhotos(imgData: unknown) {
  const ids = splitCodes(imgData).map(salesText)
  return displayCaptions.map((_, slot) => (isSet(ids[slot]) ? ids[slot] : ''))
}

/** Those that were taken, with what they show. */
export const displayPhotosIn = (ids: string[]) =>
  displayCaptions.flatMap((label, slot) => (ids[slot] ? { id: ids[slot], label } : []))

export const displayPhotoList = (ids: string[]) => displayCaptions.map((_, slot) => ids[slot] || '0').join(',')
