import { getCurrentScope, onScopeDispose } from 'vue'
import { showDialog } from '@/app/ui'
import { choosePhotos, compressPhoto, type PhotoChoice } from '@/platform/photos'
import { useAction } from './action'
import { orderFile, readUpload, recycleFile, requests, type UploadReply } from './backend'

/** What the servers are told about a photo. */
export const photoCall = { sid: 'base.uploadfile', moduleFolder: 'baseUser', defaultAlbum: 1 }
const large = 250 * 1024

/** Makes a large photo smaller; nothing when that fails. */
export const smaller = async (photo: File) =>
  photo.size > large ? compressPhoto(photo, 5).catch(() => undefined) : photo

export interface PhotoSteps {
  from?: PhotoChoice['from']
  /** The server that keeps the photo; pages show it through that server's download address. */
  store?: 'order' | 'recycle'
  /** Large photos are made smaller before they go out. */
  compress?: boolean
  overlay?: string
  /** What the user reads when the server did not take the photo. */
  failed?: string
}

/** Photos that went out from here, by their address: the same bytes need not come back over a slow network. */
const sent = new Map<string, string>()
const mostSent = 40

export const photoSource = (address: string) => sent.get(address) ?? address

function keepSent(address: string, file: File) {
  sent.set(address, URL.createObjectURL(file))
  const [oldest] = sent
  if (sent.size <= mostSent) return
  sent.delete(oldest[0])
  URL.revokeObjectURL(oldest[1])
}

/** Sends a file to one of the two servers. An answer without `id` means that it was not taken. */
export async function uploadPhoto(file: File, store: PhotoSteps['store'] = 'order'): Promise<UploadReply> {
  const text =
    store === 'order'
      ? await requests.doUpload('ImgBase/sys/UploadFileServlet', file, photoCall)
      : await requests.doUpload1('UploadFileServlet?moduleFolder=record', file, { name: 'xin' })
  const reply = readUpload(text)
  if (reply.id) keepSent((store === 'order' ? orderFile : recycleFile)(reply.id), file)
  return reply
}

/** Lets the user take or pick one photo and uploads it; gives the answer with its `id`, or nothing. */
export function usePhotoUpload(steps: PhotoSteps = {}) {
  const action = useAction()
  let here = true
  if (getCurrentScope()) onScopeDispose(() => (here = false))

  async function take(own: PhotoSteps = {}): Promise<UploadReply | undefined> {
    const { from, store, compress, overlay = '上传中~', failed = '上传失败，请重试' } = { ...steps, ...own }
    if (action.running.value) return
    const [photo] = await choosePhotos({ from })
    if (!photo) return
    let uploaded: UploadReply | undefined
    const send = () =>
      action.run({
        overlay,
        async send() {
          const file = compress ? await smaller(photo) : photo
          const reply = file && (await uploadPhoto(file, store).catch(() => undefined))
          if (reply?.id) uploaded = reply
          return { status: uploaded ? 200 : 500 }
        },
        // The question below tells it.
        refused() {},
      })
    // At the roadside a photo often can't be taken a second time: it is kept until it has arrived or is given up.
    while (!(await send()) && here) {
      if (!(await showDialog({ text: failed, confirmText: '重试' }))) return
    }
    return uploaded
  }

  return { take, running: action.running }
}
