import { BarcodeDetector, prepareZXingModule, type BarcodeFormat } from 'barcode-detector/ponyfill'
import reader from 'zxing-wasm/reader/zxing_reader.wasm?url'

// The reader comes from the app's own files, never from another host.
prepareZXingModule({ overrides: { locateFile: () => reader }, fireImmediately: true })

const squares: BarcodeFormat[] = ['qr_code', 'data_matrix']
const bars: BarcodeFormat[] = ['code_128', 'code_39', 'code_93', 'ean_13', 'ean_8', 'upc_a', 'upc_e']
const detector = new BarcodeDetector({ formats: [...squares, ...bars] })

/** Finds a QR or bar code in a picture. Bars alone can be misread: `sure` is false for them. */
export async function readCode(picture: ImageBitmapSource) {
  const [code] = await detector.detect(picture)
  return code && { text: code.rawValue, sure: (squares as string[]).includes(code.format) }
}
