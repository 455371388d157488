import { showToast } from '@/app/ui'
import { scanCode, type Scan } from '@/platform/scanner'
import { labelCode } from './batteryCode'

/**
 * The code of a scanned battery: that of its label, as `codeIn` reads it, or what was typed in its place. Where neither
 * is a code, it is what `codeIn` makes of the text.
 */
export function codeOfScan<Code extends string | undefined>({ text, typed }: Scan, codeIn: (text: string) => Code) {
  const code = codeIn(text)
  return code || (typed && /^[\w-]+$/.test(text) ? text : code)
}

/** Scans one battery and gives its code; nothing when that was cancelled, empty for a text that is no battery's. */
export async function scanBatteryCode(codeIn: (text: string) => string | undefined = labelCode) {
  const scan = await scanCode()
  return scan && codeOfScan(scan, codeIn)
}

/** As `scanBatteryCode`, for whom only a battery's code will do: any other text is told, and gives nothing. */
export async function needBatteryCode(otherwise = '请扫描正确的条码', codeIn?: Parameters<typeof scanBatteryCode>[0]) {
  const code = await scanBatteryCode(codeIn)
  if (code === '') showToast(otherwise)
  return code || undefined
}
