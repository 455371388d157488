import { gbkBytes } from './gbk'

/** A string of the printer's language. Its text can neither end it nor start a command. */
const quoted = (text: string) => `"${text.replace(/[\r\n]/g, '').replace(/"/g, '\\["]')}"`

/** The TSPL commands of one label: the code as a line of text, and below it as a QR code. Places are printer dots. */
export const labelCommands = (text: string) =>
  [
    'SIZE 40mm 30mm',
    'GAP 0',
    'CLS',
    `TEXT 80,15,"TSS24.BF2",0,1,1,${quoted(text)}`,
    `QRCODE 80,40,Q,7,A,0,${quoted(text)}`,
    'PRINT 1,1',
  ].map(command => gbkBytes(`${command}\r\n`))
