import { orderFile } from '@/common/backend'

/** Photos whose file ids a backend joined with ",". A single one may come as a number. */
export const joinedPhotos = (ids: unknown, label: string) =>
  String(ids ?? '')
    .split(',')
    .filter(Boolean)
    .map(id => ({ src: orderFile(id), label }))
