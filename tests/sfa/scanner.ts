import { expect, onTestFinished, vi } from 'vitest'
import { page } from 'vitest/browser'
import { closeTopLayer } from '@/app/layers'
import { ui } from '@/app/ui'

const field = () => page.getByPlaceholder('请输入编码')

export function withoutCamera() {
  const camera = vi
    .spyOn(navigator.mediaDevices, 'getUserMedia')
    .mockRejectedValue(new DOMException('', 'NotFoundError'))
  onTestFinished(() => camera.mockRestore())
}

/** Types a code into the open scanner. */
export async function enterCode(text: string) {
  await field().fill(text)
  await page.getByRole('button', { name: '确定' }).click()
}

/** The code has been looked up. The scanner waits for the next, or has closed because all are there. */
export const codeIsTaken = () => expect.poll(() => ui.overlays).toEqual([])
export const scannerIsClosed = () => expect.element(field()).not.toBeInTheDocument()

export async function closeScanner() {
  await codeIsTaken()
  if (field().query()) closeTopLayer()
  await scannerIsClosed()
}

export const answer = (name = '确定') => page.getByRole('alertdialog').getByRole('button', { name }).click()

/** The codes of the scanned rows, from the top. */
export const scannedCodes = () =>
  expect.poll(() =>
    page
      .getByRole('button', { name: '移除' })
      .elements()
      .map(button => button.ariaLabel!.split(' ')[1]),
  )
