/*
 * Draws the sample pictures as SVG text and stores them in `world.files`, where a name is made of
 * `order` or `battery` and a file id. Small helpers return pieces of markup that the larger
 * pictures join. The claim code is a QR code drawn from its modules, and it is stored for one
 * order at a time.
 */
import QRCode from 'qrcode'
import type { World } from '../practice'
import { svgFile } from '../svgFile'

const svg = (width: number, height: number, shapes: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}" width="600" height="${(600 * height) / width}">${shapes}</svg>`

const text = (x: number, y: number, size: number, fill: string, words: string) =>
  `<text x="${x}" y="${y}" font-size="${size}" fill="${fill}" text-anchor="middle" font-family="sans-serif">${words}</text>`

/**
 * The shape is 150 wide and 110 high with its terminals. Placed at y 260 it ends at 370, where the
 * board in `stacked` begins; the upper row at 150 ends at 260.
 */
const battery = (x: number, y: number) =>
  `<g transform="translate(${x} ${y})"><path d="M18 0h20v12H18zM112 0h20v12h-20z" fill="#8b949b"/>` +
  '<rect y="12" width="150" height="98" rx="6" fill="#30383e"/><rect x="22" y="44" width="106" height="40" fill="#d8342b"/></g>'

const stacked = svg(
  600,
  450,
  '<rect width="600" height="450" fill="#dfe5e9"/><rect x="40" y="370" width="520" height="30" fill="#b58a55"/>' +
    [battery(65, 260), battery(225, 260), battery(385, 260), battery(145, 150), battery(305, 150)].join(''),
)

export const voucher = svg(
  600,
  450,
  '<rect width="600" height="450" fill="#fff"/><circle cx="300" cy="110" r="46" fill="#2fa866"/>' +
    '<path d="m277 110 17 17 30-34" fill="none" stroke="#fff" stroke-width="9"/>' +
    text(300, 220, 40, '#333', '转账成功') +
    text(300, 256, 18, '#777', '（样例，仅供练习）') +
    '<path d="M110 310h380M110 350h380M110 390h240" stroke="#ddd" stroke-width="10"/>',
)

const brand = (letter: string, fill: string) =>
  svg(100, 100, `<rect width="100" height="100" rx="14" fill="${fill}"/>${text(50, 70, 58, '#fff', letter)}`)

function qrPicture(content: string) {
  const { size, data } = QRCode.create(content).modules
  // `data` holds the modules row by row. With a size of 25, index 27 is column 2 of row 1 and is
  // drawn at 4, 3, because 2 is added for the white margin.
  const squares = [...data].map((dark, at) => (dark ? `M${(at % size) + 2} ${Math.floor(at / size) + 2}h1v1h-1z` : ''))
  return svg(
    size + 4,
    size + 4,
    `<rect width="100%" height="100%" fill="#fff"/><path d="${squares.join('')}" shape-rendering="crispEdges"/>`,
  )
}

/** Files of the order server. */
export const photos = { stacked: '9501', voucher: '9502', claimCode: '9503' }

const keep = ({ files }: World, name: string, picture: string) => void files.set(name, svgFile(picture))

/**
 * Encoding turns `id=910010` into `id%3D910010`, so the whole pair arrives as the value of
 * `scene`.
 */
export const claimAddress = (outId: string) =>
  `/#/recycle/pages/batchDeliveryFWS/index?scene=${encodeURIComponent(`id=${outId}`)}`

/** Stores the code by which a car owner claims an order's money. */
export const addClaimCode = (world: World, fileId: string, outId: string, origin = '') =>
  keep(world, `order ${fileId}`, qrPicture(origin + claimAddress(outId)))

/**
 * The claim code is left to `addClaimCode`, since its picture depends on an order id.
 */
export function addPhotos(world: World) {
  keep(world, `order ${photos.stacked}`, stacked)
  keep(world, `order ${photos.voucher}`, voucher)
}

export function addBrandPictures(world: World) {
  keep(world, 'battery 9111', brand('K', '#d8342b'))
  keep(world, 'battery 9112', brand('O', '#2b6fd8'))
}
