import { showToast } from '@/app/ui'
import type { UploadReply } from '@/common/requests/backend'
import { loadImage } from '@/platform/canvas'
import { localAddress, releaseAddress } from '@/platform/files'
import { openPart } from '@/platform/parts/openPart'

/**
 * Lets the user cut a photo to a square, which the order server stores. Gives the answer of the upload with its `id`,
 * or nothing when the user went back without one.
 */
export async function cropPhoto(photo: File): Promise<UploadReply | undefined> {
  const address = localAddress(photo)
  try {
    const picture = await loadImage(address).catch(() => undefined)
    if (picture) return await openPart<UploadReply>(() => import('./SquareCropper.vue'), { picture })
    showToast('照片无法打开，请换一张')
  } finally {
    releaseAddress(address)
  }
}
