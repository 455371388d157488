import { createCanvas, exportCanvas } from '@/platform/canvas'

/** How a picture lies under the crop box. All lengths are pixels of the working area. */

interface Size {
  width: number
  height: number
}

export interface Box extends Size {
  left: number
  top: number
}

/** The picture is scaled about its own centre. */
export interface Placement extends Box {
  scale: number
}

/** "660rpx" counts in 750ths of the window's width, any other length in pixels. */
export const pixelsOf = (length: string, windowWidth: number) =>
  Math.trunc(parseInt(length) * (length.includes('rpx') ? windowWidth / 750 : 1))

export const centred = (size: Size, area: Size): Box => ({
  ...size,
  left: Math.trunc((area.width - size.width) / 2),
  top: Math.trunc((area.height - size.height) / 2),
})

/** A portrait picture starts as wide as the box, any other as high. */
export function fitted({ width, height }: Size, box: Size, area: Size): Placement {
  const size =
    width < height
      ? { width: box.width, height: Math.trunc((box.width * height) / width) }
      : { width: Math.trunc((box.height * width) / height), height: box.height }
  return { ...centred(size, area), scale: 1 }
}

/** A jump is a second finger taken for the first, and moves nothing. */
export const dragged = (now: Placement, dx: number, dy: number): Placement => ({
  ...now,
  left: now.left + (Math.abs(dx) < 100 ? dx : 0),
  top: now.top + (Math.abs(dy) < 100 ? dy : 0),
})

/** @param spread how much farther apart the fingers are now */
export function pinched(now: Placement, spread: number, least: number, most: number): Placement {
  const scale = now.scale + 0.005 * spread
  return scale >= least && scale <= most ? { ...now, scale } : now
}

/** When the fingers lift, a picture that is not enlarged springs back to the box's edges. */
export function released(now: Placement, start: Box, box: Box): Placement {
  if (now.scale > 1) return now
  if (now.scale < 1) return { ...now, scale: 1, ...(now.width < now.height ? { left: box.left } : { top: box.top }) }
  function held(side: 'left' | 'top') {
    const farEdge = 2 * start[side] - box[side]
    if (now[side] > start[side] && now[side] > box[side]) return box[side]
    return now[side] < start[side] && now[side] < farEdge ? farEdge : now[side]
  }
  return { ...now, left: held('left'), top: held('top') }
}

/** What the box shows, as a PNG of `size`. */
export async function cutStrip(picture: CanvasImageSource, at: Placement, box: Box, size: Size = box) {
  const canvas = createCanvas(size.width, size.height)
  const pen = canvas.getContext('2d')!
  pen.fillRect(0, 0, size.width, size.height)
  pen.imageSmoothingQuality = 'high'
  pen.scale(size.width / box.width, size.height / box.height)
  pen.translate(at.left + at.width / 2 - box.left, at.top + at.height / 2 - box.top)
  pen.scale(at.scale, at.scale)
  pen.drawImage(picture, -at.width / 2, -at.height / 2, at.width, at.height)
  return exportCanvas(canvas, { name: 'vin.png' })
}
