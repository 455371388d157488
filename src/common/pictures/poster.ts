import { exportCanvas, loadImage } from '@/platform/canvas'

interface PosterCode {
  text: string
  /** Side, left and top edge as parts of the poster: of its width, its width and its height. */
  side: number
  left: number
  top: number
}

/** How much of a QR code may be hidden or damaged, from L to H. */
export type CodeLevel = 'L' | 'M' | 'Q' | 'H'

/** Draws a QR code as a picture, for a screen or a poster. */
export async function drawCode(text: string, size: number, level: CodeLevel = 'M') {
  const { toDataURL } = await import('qrcode')
  return toDataURL(text, { width: Math.round(size), margin: 1, errorCorrectionLevel: level })
}

/** Draws a poster as large as its background, with a QR code on it, and gives it as a file. */
export async function drawPoster(background: string, code: PosterCode) {
  const ground = await loadImage(background)
  const canvas = document.createElement('canvas')
  const { naturalWidth: width, naturalHeight: height } = ground
  canvas.width = width
  canvas.height = height
  const pen = canvas.getContext('2d')!
  pen.drawImage(ground, 0, 0)
  const side = code.side * width
  pen.drawImage(await loadImage(await drawCode(code.text, side)), code.left * width, code.top * height, side, side)
  return exportCanvas(canvas, { name: 'poster.png' })
}
