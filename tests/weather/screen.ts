/** What can be wrong with the screen as it stands. Each check gives its faults in words. */

const all = <Found extends Element = HTMLElement>(selector: string, inside: ParentNode = document.body) =>
  [...inside.querySelectorAll<Found>(selector)].filter(element => element.checkVisibility({ visibilityProperty: true }))

export const nameOf = (element: Element) => [element.localName, ...element.classList].join('.')
const textIn = (field: HTMLInputElement) => field.value || field.placeholder

const hasText = (element: Element) =>
  [...element.childNodes].some(node => node instanceof Text && node.data.trim()) ||
  (element.matches('input, textarea') && Boolean(textIn(element as HTMLInputElement)))

export function strayWords() {
  const texts = [document.body.innerText, ...all<HTMLInputElement>('input, textarea').map(textIn)]
  const lines = texts.flatMap(text => text.split('\n'))
  return lines.filter(line => /undefined|NaN|null/.test(line)).map(line => `shows "${line.trim().slice(0, 80)}"`)
}

/**
 * A page and its lists scroll up and down only. What is meant to scroll sideways is a strip, or says so with
 * `overflow: auto hidden`: the browser makes `overflow-y: auto` alone scroll both ways.
 */
function mustFit(element: Element) {
  if (element.matches('#app, .page, .page-content')) return true
  const { overflowX, overflowY } = getComputedStyle(element)
  if (overflowY !== 'auto' && overflowY !== 'scroll') return false
  return overflowX === 'hidden' || element.clientHeight > innerHeight / 2
}

/** The first element or text beyond an edge, unless something on the way cuts it off on purpose. */
function beyond(edge: number, parent: Element): Element | undefined {
  for (const node of parent.childNodes) {
    if (node instanceof Element) {
      const { right, width } = node.getBoundingClientRect()
      if (width && right > edge) return node
      const inner = getComputedStyle(node).overflowX === 'visible' && beyond(edge, node)
      if (inner) return inner
    } else {
      const text = document.createRange()
      text.selectNode(node)
      if (text.getBoundingClientRect().right > edge) return parent
    }
  }
}

export const overflow = () =>
  [document.documentElement, ...all('*').filter(mustFit)].flatMap(box => {
    const excess = box.scrollWidth - box.clientWidth
    if (excess <= 1) return []
    // The unseen margin that makes a small button easier to hit does no harm, as long as nothing scrolls for it.
    const scrolls = /auto|scroll/.test(getComputedStyle(box).overflowX)
    const culprit = beyond(box.getBoundingClientRect().right + 1, box) ?? (scrolls && box)
    return culprit ? `overflows sideways by ${excess} px: ${nameOf(culprit)}` : []
  })

const pen = document.createElement('canvas').getContext('2d')!
/** A browser tells how wide a value is, but not a placeholder. */
function isHintCut(field: Element) {
  if (!(field instanceof HTMLInputElement) || field.value) return false
  const { paddingLeft, paddingRight } = getComputedStyle(field)
  pen.font = getComputedStyle(field, '::placeholder').font
  const room = field.clientWidth - parseFloat(paddingLeft) - parseFloat(paddingRight)
  return pen.measureText(field.placeholder).width > room + 1
}

/** Texts that go on beyond the edge of their box. What is cut on purpose says so: it is a teaser. */
export const cutTexts = () =>
  all('*')
    .filter(box => hasText(box) && !box.matches('.teaser'))
    .filter(box => {
      const isWider = box.scrollWidth > box.clientWidth + 1
      return (isWider && /hidden|clip/.test(getComputedStyle(box).overflowX)) || isHintCut(box)
    })
    .map(box => `cuts "${box instanceof HTMLInputElement ? textIn(box) : box.innerText}": ${nameOf(box)}`)

/** No text, picture or frame under the bar. */
export function blank() {
  if (all('[role=alertdialog]').length) return []
  const [page] = all('.page.top')
  if (!page) return ['is blank']
  const bar = all('.page-bar, .nav-bar', page)[0]?.getBoundingClientRect().bottom ?? 0
  const isPicture = (element: Element) =>
    element.matches('img[src]:not([src=""]), svg, canvas, video, iframe') ||
    getComputedStyle(element).backgroundImage.includes('url(')
  const shown = all('*', page).filter(element => !element.closest('.page-bar, .nav-bar'))
  const under = shown.filter(element => element.getBoundingClientRect().bottom >= bar)
  return under.some(element => hasText(element) || isPicture(element)) ? [] : ['is blank']
}

/** The notice with a retry that stands in place of a page, record or list. */
export const problemNotices = () =>
  all('.page.top .page-notice[role=alert]').map(notice => `says "${notice.innerText.trim().split('\n')[0]}"`)

/** The drawn notice of a list or record that the backend does not have. */
export const emptyNotices = () =>
  all('.page.top .page-notice:not([role=alert])')
    .filter(notice => notice.querySelector('img[src*=empty]'))
    .map(notice => `is empty: "${notice.innerText.trim().split('\n')[0]}"`)
