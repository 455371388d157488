import { createCanvas, exportCanvas } from '@/platform/canvas'

/**
 * How a picture lies under the square frame. Lengths count in sides of the frame, from its middle; with `zoom` 1 the
 * picture just covers it.
 */
export interface View {
  x: number
  y: number
  zoom: number
  /** Quarter turns, clockwise. */
  turns: number
}

interface Size {
  width: number
  height: number
}

export type Point = [x: number, y: number]

export const maxZoom = 4
export const startView: View = { x: 0, y: 0, zoom: 1, turns: 0 }

const between = (least: number, value: number, most: number) => Math.min(most, Math.max(least, value))

/** Leaves no part of the frame empty. */
export function covering({ x, y, zoom, turns }: View, { width, height }: Size): View {
  const side = Math.min(width, height)
  const [across, down] = turns % 2 ? [height, width] : [width, height]
  const reach = (length: number) => Math.max(0, (length / side) * zoom - 1) / 2
  return { x: between(-reach(across), x, reach(across)), y: between(-reach(down), y, reach(down)), zoom, turns }
}

/** Zooms and keeps the point `at` of the picture where it is. */
export function zoomed(view: View, zoom: number, [x, y]: Point = [0, 0]): View {
  const wanted = between(1, zoom, maxZoom)
  const growth = wanted / view.zoom
  return { ...view, zoom: wanted, x: x - (x - view.x) * growth, y: y - (y - view.y) * growth }
}

/** Turns by a quarter around the middle of the frame. */
export const turned = ({ x, y, zoom, turns }: View): View => ({ x: -y, y: x, zoom, turns: (turns + 1) % 4 })

/** What the frame shows, as a square picture. */
export function cut(picture: HTMLImageElement, { x, y, zoom, turns }: View, side = 500) {
  const { naturalWidth: width, naturalHeight: height } = picture
  const canvas = createCanvas(side, side)
  const pen = canvas.getContext('2d')!
  pen.imageSmoothingQuality = 'high'
  pen.translate(side * (0.5 + x), side * (0.5 + y))
  pen.rotate((turns * Math.PI) / 2)
  const scale = (side * zoom) / Math.min(width, height)
  pen.scale(scale, scale)
  pen.drawImage(picture, -width / 2, -height / 2)
  return exportCanvas(canvas, { name: 'photo.png' })
}
