import { showToast } from '@/app/ui'
import { setValue } from '@/common/navigation/appUtils'

/**
 * A voltage or conductance as it was typed, without its unit and cut to two decimals. Gives no text, and says so, when
 * it is no figure.
 */
export function measured(text: string | undefined) {
  const figure = String(text ?? '').replace(/[^\d.]/g, '')
  if (figure.startsWith('.') || figure.split('.').length > 2) {
    showToast('请输入小数或正整数')
    return ''
  }
  return figure.replace(/(\.\d\d)\d+$/, '$1')
}

/**
 * For "保存", which may come before a field is left: the rows take their figures as the fields would. False when a
 * measured value was no figure, which has been told.
 */
export function endFigures<Name extends string>(
  rows: { [Field in Name]?: string | number }[],
  { values, fees }: { values: Name[]; fees: Name[] },
) {
  let areFigures = true
  const end = (row: (typeof rows)[number], name: Name, clean: (text: string) => string) => {
    const text = String(row[name] ?? '')
    const cleaned = clean(text)
    if (cleaned !== text) row[name] = cleaned
    return Boolean(cleaned || !text)
  }
  for (const row of rows) {
    for (const name of values) areFigures = end(row, name, measured) && areFigures
    for (const name of fees) end(row, name, setValue)
  }
  return areFigures
}
