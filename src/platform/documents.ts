import { files } from './files'

/** Loads a document. Fails with a `NetworkError`, also on an HTTP error: the caller tells the user. */
export async function downloadDocument(address: string, name: string) {
  const content = await files.load(address)
  return new File([content], name, { type: content.type })
}

/** Hands a document to the phone, which opens it in its viewer. False when there is nothing to open. */
export function openDocument(document: File) {
  if (!document.size) return false
  files.save(document, document.name)
  return true
}
