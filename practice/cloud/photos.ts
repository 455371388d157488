/*
 * Draws an SVG picture for each caption and stores it in the world's files under 'order ' and its
 * photoId, the id by which sample jobs refer to it.
 */
import type { World } from '../practice'
import { svgFile } from '../svgFile'

/** What workers photograph; the sample jobs show these drawings in place of photos. */
const captions = [
  '预检图片',
  '电池二维码',
  '车牌',
  '安装中',
  '安装完成',
  '服务确认单',
  '车牌号',
  '车架号',
  '局部搭电',
  '全车搭电',
  '仪表盘亮起',
  '质保卡',
  '付款凭证',
  '新电池',
  '其他补充',
  '送货单',
] as const

const drawing = (caption: string, hue: number) =>
  `<svg xmlns="http://www.w3.org/2000/svg" width="600" height="800"><rect width="600" height="800" fill="hsl(${hue} 28% 78%)"/>` +
  `<rect y="560" width="600" height="240" fill="hsl(${hue} 14% 56%)"/>` +
  '<rect x="150" y="340" width="300" height="230" rx="14" fill="#2f3a42"/><rect x="150" y="340" width="300" height="56" rx="14" fill="#d8342b"/>' +
  '<rect x="190" y="306" width="56" height="40" fill="#9aa3a9"/><rect x="354" y="306" width="56" height="40" fill="#9aa3a9"/>' +
  `<text x="300" y="500" font-size="44" fill="#fff" text-anchor="middle" font-family="sans-serif">${caption}</text></svg>`

/**
 * The id follows from the caption's place: 预检图片 at 0 is 9101, 车牌 at 2 is 9103. Putting a caption
 * in the middle shifts the ids after it.
 */
export const photoId = (caption: (typeof captions)[number]) => String(9101 + captions.indexOf(caption))

export function addPhotos({ files }: World) {
  captions.forEach((caption, at) => files.set(`order ${photoId(caption)}`, svgFile(drawing(caption, at * 47))))
}
