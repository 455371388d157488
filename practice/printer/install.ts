import { commandText, hexText, installRadio, practicePrinter, printerCookie } from './radio'

// Runs in the browser, under the dev server only.

/** The label as a slip over the app: its commands and their bytes. A tap takes it away. */
function showSlip(bytes: number[]) {
  const slip = document.createElement('pre')
  slip.textContent = `练习打印机：${bytes.length} 字节（点一下关闭）\n\n${commandText(bytes)}\n${hexText(bytes)}`
  slip.style.cssText = `position: fixed; inset: 8px 8px auto; z-index: 9000; max-width: 460px; margin: 0 auto;
    padding: 12px; font: 12px/1.5 monospace; white-space: pre-wrap; overflow-wrap: anywhere; cursor: pointer;
    background: #fffef5; border-radius: 6px; box-shadow: 0 2px 14px rgb(0 0 0 / 35%)`
  slip.onclick = () => slip.remove()
  document.body.append(slip)
}

if (document.cookie.split('; ').includes(printerCookie)) installRadio(practicePrinter(showSlip).radio)
