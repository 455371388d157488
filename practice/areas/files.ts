import QRCode from 'qrcode'
import { PracticeFile, type Area, type Handler, type World } from '../practice'
import { samplePictures } from '../pictures'
import { svgFile } from '../svgFile'

const downloads = { order: 'ImgBase/sys/DownFileServlet', battery: 'DownFileServlet' }

/** Keeps an upload and answers as both servers do: with a text that holds its id. */
const upload =
  (server: keyof typeof downloads): Handler =>
  ({ file, origin, query }, { files }) => {
    if (!file) return new PracticeFile('没有收到文件', 'text/plain; charset=utf-8', {}, 400)
    const id = String(10001 + files.size)
    files.set(`${server} ${id}`, file)
    return {
      id,
      url: `${origin}/${server}/${downloads[server]}?id=${id}`,
      ...(query.isVin && { vin: 'LSVAG2180E2100001' }),
    }
  }

function download({ endpoint, prefix, query }: Parameters<Handler>[0], { files }: World) {
  const file = files.get(`${prefix} ${query.id}`)
  if (file) return new PracticeFile(file, file.type || 'application/octet-stream')
  console.error(`practice: "${endpoint}" has no file of that id`)
  return new PracticeFile('没有这个文件', 'text/plain; charset=utf-8', {}, 404)
}

const qrPicture: Handler = async ({ query }) =>
  new PracticeFile(
    await QRCode.toString(query.codeContent || ' ', { type: 'svg', margin: 2, width: 400 }),
    'image/svg+xml',
  )

export default {
  title: '文件与图片',
  start({ files }) {
    for (const [name, picture] of Object.entries(samplePictures)) {
      if (!files.has(name)) files.set(name, svgFile(picture))
    }
  },
  endpoints: {
    'order ImgBase/sys/UploadFileServlet': upload('order'),
    'order ImgBase/sys/DownFileServlet': download,
    'order control/qcodeServlet': qrPicture,
    'battery UploadFileServlet': upload('battery'),
    'battery DownFileServlet': download,
    'battery qCodeServlet': qrPicture,
  },
} satisfies Area
