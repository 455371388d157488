import { openPart } from './parts/openPart'

/**
 * Reads a QR or bar code with the camera, from a picture, or typed by hand where neither will do.
 * Gives nothing when that was cancelled.
 */
export const scanCode = () => openPart<string>(() => import('./parts/CodeScanner.vue'))

/**
 * Reads one code after another while the camera keeps running; toasts and dialogs lie over it. `take` gets each text,
 * one at a time, and says whether to go on. `progress` is a line under the title. Ends when the scanner has closed.
 */
export async function scanCodes(take: (text: string) => boolean | Promise<boolean>, progress?: () => string) {
  await openPart(() => import('./parts/CodeScanner.vue'), { take, progress })
}
