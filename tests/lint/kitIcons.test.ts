/*
 * Checks that the project's own icon style sheet draws the signs needed by the Vant controls in
 * use. signsIn reads the imports of a source text and gathers signs in two ways: ownSigns searches
 * the installed code of a control and its parts, and namedSigns searches the attributes in the
 * template. What the kit's style sheet does not know is dropped, and the rest is compared with
 * drawn.
 */
import { existsSync, readdirSync, readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { found, sources } from '../sources'

const kit = new URL('../../node_modules/vant/es/', import.meta.url)
const read = (file: URL) => readFileSync(file, 'utf8')
const signsOf = (sheet: URL) => new Set(found(read(sheet), /\.van-icon-([\w-]+)/g))
const kitSigns = signsOf(new URL('icon/index.css', kit))
const drawn = signsOf(new URL('../../src/styles/kitIcons.css', import.meta.url))

/** The signs that a control draws by itself, also through the controls that it is made of. */
function ownSigns(control: string, seen = new Set<string>()): string[] {
  const folder = new URL(`${control}/`, kit)
  // seen ends circles between controls that import one another. A folder without style is taken
  // for a helper, and icon itself adds no sign of its own.
  if (control === 'icon' || seen.has(control) || !existsSync(new URL('style', folder))) return []
  seen.add(control)
  return readdirSync(folder)
    .filter(file => file.endsWith('.mjs'))
    .map(file => read(new URL(file, folder)))
    .flatMap(code => {
      const parts = found(code, /from "\.\.\/([\w-]+)\//g)
      const naming = found(code, /((?:icon\w*"?:|"name":|name\d* =|return ").*)/gi).join('\n')
      const drawsSigns = parts.includes('icon') || /icon: makeStringProp/i.test(code)
      // A string followed by a colon is a key and is skipped. Other words may slip through here;
      // signsIn removes them by kitSigns.
      return [...(drawsSigns ? found(naming, /"([\w-]+)"(?!:)/g) : []), ...parts.flatMap(part => ownSigns(part, seen))]
    })
}

/** The signs that a template names in the attributes of a control. */
const namedSigns = (text: string, control: string) =>
  found(text, new RegExp(`<${control}(\\s(?:"[^"]*"|[^>"])*)>`, 'g')).flatMap(attributes => [
    ...found(attributes, control === 'Icon' ? /name="([^"]*)"/g : /icon="([^"]*)"/gi).flatMap(value => [
      value,
      ...found(value, /'([\w-]+)'/g),
    ]),
    ...found(attributes, /arrow-direction="(\w+)"/g).map(direction => `arrow-${direction}`),
  ])

function signsIn(text: string) {
  const controls = found(text, /import \{([^}]+)\} from 'vant'/g).flatMap(names => names.split(','))
  const signs = controls.flatMap(imported => {
    // With "Icon as Sign", name finds the control in the kit and local finds its tag in the
    // template.
    const [name, local = name] = imported.trim().split(' as ')
    // Functions such as showToast and type imports start with a small letter and draw nothing
    // here.
    if (!/^[A-Z]/.test(name)) return []
    // NoticeBar becomes notice-bar, the name of its folder.
    return [...ownSigns(name.replace(/\B[A-Z]/g, '-$&').toLowerCase()), ...namedSigns(text, local)]
  })
  return [...new Set(signs)].filter(sign => kitSigns.has(sign))
}

test.each([
  ['Rate', '<Rate />', ['star', 'star-o']],
  ['Search', '<Search />', ['search', 'clear']],
  ['Calendar', '<Calendar />', ['arrow-double-left']],
  ['NoticeBar', '<NoticeBar left-icon="volume-o" />', ['volume-o', 'cross']],
  ['Icon', `<Icon :name="count > 0 ? 'like' : 'like-o'" />`, ['like', 'like-o']],
])('the signs of %s are found', (control, template, signs) => {
  expect(signsIn(`import { ${control} } from 'vant'\n${template}`)).toEqual(expect.arrayContaining(signs))
})

test('styles/kitIcons.css draws every sign of the controls in use', () => {
  const missing = sources().flatMap(({ file, text }) =>
    signsIn(text)
      .filter(sign => !drawn.has(sign))
      .map(sign => `${file}: ${sign}`),
  )
  expect(missing).toEqual([])
})
