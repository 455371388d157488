import { toCanvas } from 'qrcode'

/** A QR code as a camera sees it, with some room around it. */
export async function drawCode(text: string) {
  const canvas = Object.assign(document.createElement('canvas'), { width: 640, height: 480 })
  const pen = canvas.getContext('2d')!
  pen.fillStyle = '#ddd'
  pen.fillRect(0, 0, 640, 480)
  pen.drawImage(await toCanvas(text, { width: 280 }), 180, 100)
  return canvas
}
