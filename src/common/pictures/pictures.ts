import type { PictureName } from './pictureNames'

export type { PictureName }

/**
 * The address of one of the app's own pictures. Its name is its path in `public/pictures/`, without ".svg":
 * "empty", "wallet/coin", "vlmfxbg.png". `npm run types` makes the type from that folder, so no list is shipped.
 */
export function picture(name: PictureName) {
  const address = `/pictures/${name}${name.includes('.') ? '' : '.svg'}`
  // A name that is put together from data gets past the type check.
  if (import.meta.env.DEV && !Object.keys(import.meta.glob('/public/pictures/**')).includes(`/public${address}`))
    console.error(`no picture "${name}" in public/pictures`)
  return address
}
