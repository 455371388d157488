import { orderFile } from '@/common/requests/backend'
import { splitCodes } from '@/common/values/codes'

/** Photos whose file ids a backend joined with ",". A single one may come as a number. */
export const joinedPhotos = (ids: unknown, label: string) =>
  splitCodes(ids)
    .filter(Boolean)
    .map(id => ({ src: orderFile(id), label }))
