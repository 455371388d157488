import axe from 'axe-core'
import { nameOf } from './screen'

/**
 * Words too pale for what they stand on, the first of each kind. Where a picture, a gradient or something else lies
 * between, nothing can be told.
 */
export async function paleWords() {
  // What is still fading in counts as it will stand.
  for (const animation of document.getAnimations())
    if (animation.effect?.getComputedTiming().endTime !== Infinity) animation.finish()
  const { violations } = await axe.run('#app', {
    runOnly: 'color-contrast',
    resultTypes: ['violations'],
    elementRef: true,
    selectors: false,
    iframes: false,
    preload: false,
  })
  const kinds = new Map<string, string>()
  for (const { element, any } of violations.flatMap(({ nodes }) => nodes)) {
    const { fgColor, bgColor, contrastRatio, expectedContrastRatio } = any[0].data as Record<string, string>
    const kind = `${nameOf(element!)} has ${fgColor} on ${bgColor}, ${contrastRatio} of ${expectedContrastRatio}`
    if (!kinds.has(kind)) kinds.set(kind, `is too pale: "${element!.textContent.trim().slice(0, 40)}" in ${kind}`)
  }
  return [...kinds.values()]
}
