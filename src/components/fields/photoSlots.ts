import { usePhotoUpload, type PhotoSteps } from '@/common/forms/photo'
import { useTaps } from '@/common/navigation/taps'

/** A place for one photo of a form. */
export interface PhotoPlace {
  /** The field that holds its file id. */
  name: string
  label?: string
  /** What the user reads while a photo that is needed is missing. */
  missing?: string
}

/**
 * Takes the photos of a form; `photos` holds the file ids by their places. A tap on one place keeps the others waiting
 * for two seconds, and whatever sends the form asks `isResting`.
 */
export function usePhotoSlots(photos: Record<string, string>, steps?: PhotoSteps) {
  const { take } = usePhotoUpload(steps)
  const taps = useTaps(2000)

  async function takePhoto(slot: string) {
    if (!taps.counts()) return
    const photo = await take()
    if (photo?.id) photos[slot] = String(photo.id)
  }

  return { takePhoto, isResting: taps.isTooSoon }
}
