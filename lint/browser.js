/*
 * Reports uses of browser globals by testing the names that a file doesn't declare itself against
 * the list of the globals package, less the harmless ones and a few uses of document.
 */
import globals from 'globals'

/** Timers, plain values and an element's own DOM are no facility of the phone. */
const harmless = new RegExp(
  `^(${[
    '(set|clear)(Timeout|Interval)|(request|cancel)AnimationFrame|queueMicrotask|performance|console',
    'URL|URLSearchParams|Blob|File|FormData|Abort(Controller|Signal)|Text(En|De)coder|atob|btoa|DOMException',
    'Node|(HTML\\w*|SVG\\w*)?Element|\\w*Event|(Resize|Intersection|Mutation)Observer|getComputedStyle',
    'devicePixelRatio|DOM(Rect|Point|Matrix)|Path2D|ImageData',
  ].join('|')})$`,
)

/**
 * globalThis belongs to the language but leads to the rest, so it is named apart. hasOwn keeps
 * inherited names such as toString from matching.
 */
const isFacility = name => name === 'globalThis' || (Object.hasOwn(globals.browser, name) && !harmless.test(name))

/** The focus, a place to teleport to, and a canvas to draw on. */
function isOwnDom({ name, parent }) {
  if (name !== 'document') return false
  const member = parent.property?.name
  // The parent is the member access and its parent the call, so a tag other than a literal
  // 'canvas' is reported.
  if (member === 'createElement') return parent.parent.arguments?.[0]?.value === 'canvas'
  return member === 'activeElement' || member === 'body'
}

export const noBrowserFacility = {
  meta: {
    type: 'problem',
    schema: [],
    messages: { facility: "'{{name}}' is the browser's: use or add a function in src/platform/." },
  },
  create: context => ({
    'Program:exit'() {
      const { through, variables } = context.sourceCode.scopeManager.globalScope
      // Globals declared by the configuration resolve to variables without definitions and are
      // then missing from through.
      const undeclared = variables.filter(({ defs }) => !defs.length).flatMap(({ references }) => references)
      for (const { identifier: node, isValueReference } of new Set([...through, ...undeclared])) {
        if (isValueReference === false || !isFacility(node.name) || isOwnDom(node)) continue
        context.report({ node, messageId: 'facility', data: { name: node.name } })
      }
    },
  }),
}
