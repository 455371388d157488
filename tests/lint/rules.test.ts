/*
 * Tries the project's lint rules on small pieces of code. For each row in cases, the bad piece
 * must be reported by the rule that heads the row, and the good piece must not be. Code is linted
 * as text under a made-up path, because several rules depend on where a file lies; the helpers
 * below build the imports and components that the rows need.
 */
import { ESLint } from 'eslint'
import { expect, test } from 'vitest'

/**
 * Made without options, so it finds the project's own configuration from the working directory.
 * The test therefore covers how the rules are switched on as well as what they do.
 */
const eslint = new ESLint()
/**
 * The .vue paths are parsed as components, so plain script has to be wrapped before it is linted
 * there.
 */
const script = (code: string) => `<script setup lang="ts">\n${code}\n</script>\n`
const take = (names: string, from: string) => `import { ${names} } from '${from}'`
const calendar = (attributes: string) => `<template><Calendar ${attributes} /></template>`
/**
 * A page and an ordinary module of the same area. Many rows differ in this alone: openPage is
 * refused in the module, while requests may be imported there and not in the page.
 */
const page = 'src/sfa/pages/note/zdWeek/list.vue'
const subject = 'src/sfa/notes/notes.ts'

/** By rule: the file, what fails there, and what passes there, or in the file named last. */
const cases: Record<string, [file: string, bad: string, good: string, goodFile?: string][]> = {
  'house/import-direction': [
    ['src/common/a.ts', "import '@/components/A.vue'", "import '@/app/ui'"],
    ['src/common/session/a.ts', "export * from '../../zbk/cards/a'", "export * from '../codes'"],
    ['src/app/a.ts', "import type { A } from '@/common/a'", "import '@/platform/http'"],
    ['src/components/a.ts', "import('@/cloud/jobs/calls')", "import('./oldBatLi/batText.vue')"],
    [page, script("import './detail.vue'"), script("import './parts/Row.vue'")],
    [subject, "import '@/activity/ZAV/index.vue'", "import '../jobs/JobHead.vue'"],
    // The areas have an order, which a page stands above.
    ['src/cloud/jobs/a.ts', "import '@/home/warranty/calls'", "import '@/sfa/orders/calls'"],
    ['src/cloud/jobs/a.ts', "import '@/citypk/contest/calls'", "import '@/citypk/contest/calls'", page],
    [subject, "import '../../../practice/users'", "import 'vue'"],
  ],
  'house/no-browser-facility': [
    [subject, "localStorage.getItem('a')", "localStorage.getItem('a')", 'src/platform/a.ts'],
    [subject, "globalThis.fetch('/a')", 'setTimeout(() => new ResizeObserver(() => {}))'],
    [subject, 'location.reload()', 'let a: Storage; const location = { lat: 1 }; a = location.lat'],
    [page, script('navigator.vibrate(1)'), script('navigator.vibrate(1)'), 'src/app/A.vue'],
    [page, script("document.createElement('a')"), script("document.createElement('canvas')")],
  ],
  'house/no-endpoint-in-component': [
    [
      page,
      script(take('requests as r', '@/common/requests/backend')),
      take('requests', '@/common/requests/backend'),
      subject,
    ],
    [
      page,
      script(take('callSales', '../../../../common/requests/backend')),
      script(take('orderFile', '@/common/requests/backend')),
    ],
    [
      page,
      script("import * as all from '@/common/requests/backend'"),
      script(take('type Fields', '@/common/requests/backend')),
    ],
    [page, script(take('http', '@/platform/http')), script(take('NetworkError', '@/platform/http'))],
  ],
  'house/navigate-by-page': [
    [subject, take('openPage', '@/app/stack'), take('topPage', '@/app/stack')],
    [
      'src/common/a.ts',
      "export { goBack } from '../app/stack.ts'",
      take('goBack', '@/app/stack'),
      'src/common/session/a.ts',
    ],
  ],
  'house/no-kit-popup': [
    [subject, take('showConfirmDialog', 'vant'), take('showDialog', '@/app/ui')],
    [page, script(take('Popup', 'vant')), script(take('Picker', 'vant'))],
    [subject, "import Toast from 'vant/es/toast'", take('type ToastOptions', 'vant')],
    [page, calendar(''), calendar(':poppable="false"')],
  ],
  'vue/enforce-style-attribute': [[page, '<style>p {}</style>', '<style scoped>p {}</style>']],
  '@typescript-eslint/no-explicit-any': [[subject, 'let a: any', 'let a: unknown']],
  'house/disable-says-why': [
    [subject, '// eslint-disable-next-line eqeqeq\n1 == 2', '// eslint-disable-next-line eqeqeq -- ids vary\n1 == 2'],
    [subject, '/* eslint-disable */', '/* eslint-disable eqeqeq -- ids vary */'],
    [subject, '/* eslint eqeqeq: off */', '// eslint knows this'],
    [
      page,
      '<template><!-- eslint-disable vue/no-v-html --><p v-html="a" /></template>',
      '<template><!-- eslint-disable vue/no-v-html -- cleaned --><p v-html="a" /></template>',
    ],
  ],
  'no-restricted-globals': [['src/platform/a.ts', 'structuredClone({})', 'structuredClone({})', 'practice/a.ts']],
  'no-restricted-properties': [['src/platform/a.ts', 'crypto.randomUUID()', 'crypto.getRandomValues(bytes)']],
}

async function rulesBroken(filePath: string, code: string) {
  // lintText returns a list of results, with one entry for the one text given.
  const [{ messages, fatalErrorCount }] = await eslint.lintText(code, { filePath })
  // A piece that cannot be parsed is not examined by the rules. A good piece with a slip in it
  // would then pass without having been tested.
  expect(fatalErrorCount).toBe(0)
  return messages.map(({ ruleId }) => ruleId)
}

// goodFile falls back to file. With a fourth value the same code can be tried in two places:
// structuredClone({}) fails in src/platform/a.ts and passes in practice/a.ts.
test.each(
  Object.entries(cases).flatMap(([rule, rows]) =>
    rows.map(([file, bad, good, goodFile = file]) => ({ rule, file, bad, good, goodFile })),
  ),
)('$rule: $bad', { timeout: 60000 }, async ({ rule, file, bad, good, goodFile }) => {
  expect(await rulesBroken(file, bad)).toContain(rule)
  // Other rules may still complain about the good piece; just the one under test has to be silent.
  expect(await rulesBroken(goodFile, good)).not.toContain(rule)
})
