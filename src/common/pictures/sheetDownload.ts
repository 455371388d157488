import { showToast } from '@/app/ui'
import { downloadDocument, openDocument } from '@/platform/documents'
import { useAction } from '../records/action'
import { quietly } from '../requests/quietly'

/** A backend that refuses a download answers with its usual reply in place of the file. */
const isSheet = ({ type }: File) => !type.startsWith('application/json')

/** Loads spreadsheets and opens them with the phone's viewer, one at a time. Tells how it went. */
export function useSheetDownload() {
  const action = useAction()
  const timesOpened = new Map<string, number>()

  /** Gives whether the sheet was opened. Every sheet of this name replaces the one before. */
  async function open(address: string, fileName: string): Promise<boolean> {
    let opened = false
    await action.read({
      overlay: '加载中',
      load: () => quietly(downloadDocument(address, fileName)),
      then(sheet) {
        if (sheet && isSheet(sheet)) opened = openDocument(sheet)
        else showToast('下载超时')
        if (opened) showToast(`已下载 ${fileName}`)
      },
    })
    return opened
  }

  /** Keeps the sheets that this page has opened before: "name.xls" is followed by "name1.xls", "name2.xls". */
  async function openNext(address: string, name: string): Promise<boolean> {
    const times = timesOpened.get(name) ?? 0
    const opened = await open(address, `${name}${times || ''}.xls`)
    if (opened) timesOpened.set(name, times + 1)
    return opened
  }

  return { open, openNext, running: action.running }
}
