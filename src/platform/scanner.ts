import { openPart } from './parts/openPart'

/**
 * Reads a QR or bar code with the camera, from a picture, or typed by hand where neither will do.
 * Gives nothing when that was cancelled.
 */
export const scanCode = () => openPart<string>(() => import('./parts/CodeScanner.vue'))
