import { openPart } from './parts/openPart'

export interface Scan {
  text: string
  /** It was typed by hand, not read from a label. */
  typed: boolean
}

/** How many are scanned, and how many there are to scan where that is known. */
export type ScanCount = [scanned: number, wanted?: number]

/**
 * Reads a QR or bar code with the camera, from a picture, or typed by hand where neither will do.
 * Gives nothing when that was cancelled.
 */
export const scanCode = () => openPart<Scan>(() => import('./parts/CodeScanner.vue'))

/**
 * Reads one code after another while the camera keeps running; toasts and dialogs lie over it. `take` gets each scan,
 * one at a time, and says whether to go on. The count stands under the title, and closes the scanner once it is full.
 * Ends when the scanner has closed.
 */
export async function scanCodes(take: (scan: Scan) => boolean | Promise<boolean>, count: () => ScanCount) {
  await openPart(() => import('./parts/CodeScanner.vue'), { take, count })
}
