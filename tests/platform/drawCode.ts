import { toCanvas } from 'qrcode'

/** QR codes as a camera sees them, with some room around them; the first one in the middle. */
export async function drawCode(...texts: string[]) {
  const canvas = Object.assign(document.createElement('canvas'), { width: 640, height: 480 })
  const pen = canvas.getContext('2d')!
  pen.fillStyle = '#ddd'
  pen.fillRect(0, 0, 640, 480)
  for (const [at, text] of texts.entries()) {
    const width = at ? 150 : 280
    pen.drawImage(await toCanvas(text, { width }), at ? 0 : 180, at ? 0 : 100)
  }
  return canvas
}

const odd = [
  '0001101',
  '0011001',
  '0010011',
  '0111101',
  '0100011',
  '0110001',
  '0101111',
  '0111011',
  '0110111',
  '0001011',
]
const mirrored = (bars: string) => [...bars].reverse().join('')
const inverted = (bars: string) => [...bars].map(bar => 1 - Number(bar)).join('')

/** A photo of a tilted label with a bar code of thirteen digits, the first one a 6. */
export function drawBars(digits: string, tilt: number) {
  const half = (part: string, write: (bars: string, at: number) => string) =>
    [...part].map((digit, at) => write(odd[Number(digit)], at)).join('')
  const left = half(digits.slice(1, 7), (bars, at) => ('011100'[at] === '1' ? mirrored(inverted(bars)) : bars))
  const bars = `101${left}01010${half(digits.slice(7), inverted)}101`
  const canvas = Object.assign(document.createElement('canvas'), { width: 800, height: 600 })
  const pen = canvas.getContext('2d')!
  pen.fillStyle = '#998'
  pen.fillRect(0, 0, 800, 600)
  pen.translate(400, 300)
  pen.rotate((tilt * Math.PI) / 180)
  pen.fillStyle = '#fff'
  pen.fillRect(-230, -80, 460, 160)
  pen.fillStyle = '#111'
  for (const [at, bar] of [...bars].entries()) if (bar === '1') pen.fillRect(-190 + at * 4, -65, 4, 130)
  return canvas
}
