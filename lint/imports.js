/*
 * Holds the lint rules that judge an import by the module it comes from and the names it takes.
 * onImports turns each kind of import into one record with the target's path from src/, and the
 * rules get their import listeners from it. importDirection compares the folders of both ends,
 * while the bans on particular exports are built with barring.
 */
import path from 'node:path'
import { fileURLToPath } from 'node:url'

const src = fileURLToPath(new URL('../src', import.meta.url))
const fromSrc = file => path.relative(src, file).split(path.sep).join('/')

/**
 * Visits static imports, re-exports and `import()`. `file` is the target's path from `src/`, whether it is written
 * with the alias or relative, and missing for a package. `names` are the values taken; '*' stands for all.
 */
function onImports(context, visit) {
  function check(node, names) {
    // import() may hold a template literal, of which the text before the first placeholder is
    // read. A specifier in a variable gives no string and is skipped.
    const source = node.source?.value ?? node.source?.quasis?.[0].value.cooked
    if (typeof source !== 'string') return
    // './calls.ts?raw' and './calls' become the same module, so the tables below need no endings.
    // The ending .vue stays, as isPage tests for it.
    const written = source.split('?')[0].replace(/\.[jt]s$/, '')
    const [, inSrc] = /^(?:@|\/src)\/(.*)/.exec(written) ?? []
    let file
    if (inSrc) file = path.posix.normalize(inSrc)
    else if (written.startsWith('.')) file = fromSrc(path.resolve(path.dirname(context.filename), written))
    visit({ node, source, file, names })
  }
  const isType = node => node.importKind === 'type' || node.exportKind === 'type'
  // The name on the exporting side: { a as b } gives 'a' in an import and in a re-export alike.
  // Default and namespace imports have no such name and count as '*'.
  const nameOf = part => (part.imported ?? (part.exported && part.local))?.name ?? '*'
  // Type imports are still visited, but with no names: the bans on exports let them pass, while
  // importDirection checks them too.
  const named = node => check(node, isType(node) ? [] : node.specifiers.filter(part => !isType(part)).map(nameOf))
  return {
    ImportDeclaration: named,
    ExportNamedDeclaration: named,
    ExportAllDeclaration: node => check(node, isType(node) ? [] : ['*']),
    ImportExpression: node => check(node, ['*']),
  }
}

/** A rule that keeps some exports of some modules out: `isBarred(name, module)`. */
const barring = (isBarred, message) => ({
  meta: { type: 'problem', schema: [], messages: { barred: `{{name}} of '{{source}}': ${message}` } },
  create: context =>
    onImports(context, ({ node, source, file, names }) => {
      for (const name of names) {
        if (isBarred(name, file ?? source)) context.report({ node, messageId: 'barred', data: { name, source } })
      }
    }),
})

/**
 * An import may stay on its level or go to a lower number. Folders not listed count as 3, the
 * business areas.
 */
const layers = { app: 0, platform: 0, styles: 0, common: 1, components: 2 }

/** The business areas whose subjects others may import, each those before it. Every other folder is an area of its own. */
const areas = [
  'jsIndex',
  'youdian',
  'sfa',
  'recycle',
  'afterSale',
  'cloud',
  'home',
  'campaigns',
  'partner',
  'customerVisit',
  'qualityBattery',
  'zbk',
  'zbkhd',
]
const folderOf = file => file.split('/')[0]
/**
 * Places start at 1: jsIndex is 1, youdian 2. A folder not listed gives 0, which turns into
 * Infinity, so two such folders can't import each other's subjects.
 */
const areaPlace = file => areas.indexOf(folderOf(file)) + 1 || Infinity
const layerOf = file => layers[folderOf(file)] ?? 3

/** The folders that the router takes pages from. Widgets that also have a route stay widgets. */
const isPage = file =>
  /^((pages|activity)\/[^/]+\/[^/]+|[^/]+\/pages\/.+)\.vue$/.test(file) && !file.includes('/parts/')

export const importDirection = {
  meta: {
    type: 'problem',
    schema: [],
    messages: {
      upwards:
        "Imports run one way: areas → components → common → app and platform. Move what '{{source}}' shares down.",
      later: `A subject imports from its own area and those before it, a page from any: ${areas.join(' < ')}. Move what '{{source}}' shares down.`,
      page: "'{{source}}' is a page: open it by its path, or move what is shared to a subject folder.",
      outside: "'{{source}}' is no part of the app.",
    },
  },
  // The first check that fits ends the chain, so an import gets one report at most. Pages come
  // before the layers, because they are barred even within their own area.
  create(context) {
    const own = fromSrc(context.filename)
    return onImports(context, ({ node, source, file }) => {
      if (!file || file === '../package.json') return
      const report = messageId => context.report({ node, messageId, data: { source } })
      if (file.startsWith('../')) report('outside')
      else if (isPage(file)) report('page')
      else if (layerOf(file) > layerOf(own)) report('upwards')
      else if (
        !isPage(own) &&
        folderOf(file) !== folderOf(own) &&
        layerOf(file) === 3 &&
        areaPlace(file) >= areaPlace(own)
      )
        report('later')
    })
  },
}

/**
 * Exports that send requests, by module. askPrice matches but calls doesn't, as a capital must
 * follow the verb; '*' covers namespace and dynamic imports.
 */
const senders = {
  'common/requests/backend': /^(\*|requests|(call|send|ask|upload)([A-Z].*)?)$/,
  'platform/http': /^(\*|http)$/,
}

export const noEndpointInComponent = barring(
  (name, module) => senders[module]?.test(name),
  "a component sends no request itself. Path, fields and reply type go to the subject's calls.ts.",
)

export const navigateByPage = barring(
  (name, module) => module === 'app/stack' && /^(\*|openPage|replacePage|restartAt|goBack|openUrl)$/.test(name),
  'take it from usePage(), so that a late answer cannot move another page.',
)

// `Uploader` opens the kit's picture preview.
const kitPopups =
  /^\*$|Toast|Dialog|Notify|ImagePreview|^(Popup|Popover|Overlay|ActionSheet|ShareSheet|Dropdown(Menu|Item)|NumberKeyboard|Uploader)$/

/**
 * Below 'vant/' any name is barred, while a bare style import takes no names and passes.
 */
const kitImports = barring(
  (name, module) => (module === 'vant' ? kitPopups.test(name) : module.startsWith('vant/')),
  "the back key would not close it. Use showToast or showDialog of '@/app/ui', BottomSheet or CardPopup.",
)

export const noKitPopup = {
  meta: {
    ...kitImports.meta,
    messages: {
      ...kitImports.meta.messages,
      calendar: 'The back key would not close this calendar: put it in a BottomSheet, with :poppable="false".',
    },
  },
  create(context) {
    const inScript = kitImports.create(context)
    const inTemplate = {
      "VElement[rawName='Calendar'] > VStartTag"(node) {
        // Only a bound literal false counts. A variable, or poppable without the colon, is
        // reported.
        const isInline = node.attributes.some(
          ({ key, value }) => key.argument?.name === 'poppable' && value?.expression?.value === false,
        )
        if (!isInline) context.report({ node, messageId: 'calendar' })
      },
    }
    // Files not read by the Vue parser lack this service and get the import check alone.
    return context.sourceCode.parserServices.defineTemplateBodyVisitor?.(inTemplate, inScript) ?? inScript
  },
}
