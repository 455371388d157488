/*
 * Builds the flat ESLint configuration as one ordered list, where a later entry overrides an
 * earlier one for the files that both match. Shared presets come first, then the project's rules
 * for every file, then entries narrowed by files and ignores that switch on the house rules where
 * they hold. Prettier's entry has to follow the presets, because it works by switching off their
 * formatting rules.
 */
import js from '@eslint/js'
import vue from 'eslint-plugin-vue'
import ts from 'typescript-eslint'
import prettier from 'eslint-config-prettier'
import globals from 'globals'
import house from './lint/index.js'

/**
 * Scripts and components under src/. Entries that use it exempt folders through ignores, such as
 * src/platform/ for browser facilities.
 */
const app = 'src/**/*.{ts,vue}'

/**
 * Shared by the barred globals and the barred properties. structuredClone is in both lists, since
 * the first catches the bare name and the second catches it behind window.
 */
const tooNew = 'The old phones that the app is built for lack it.'

/**
 * A later entry replaces a rule's options as a whole and doesn't merge them, so a second
 * no-restricted-properties entry for files in src/ would drop the list given there.
 * 'AbortSignal.timeout' is split at the dot and barred on that object alone, while randomUUID is
 * barred on any object.
 */
export default ts.config(
  { ignores: ['dist', 'node_modules', 'coverage', 'src/common/pictures/pictureNames.d.ts'] },
  js.configs.recommended,
  ...ts.configs.recommended,
  ...vue.configs['flat/recommended'],
  prettier,
  {
    languageOptions: { globals: { ...globals.browser, ...globals.node } },
    linterOptions: { reportUnusedDisableDirectives: 'error' },
    plugins: { house },
    rules: {
      'house/disable-says-why': 'error',
      '@typescript-eslint/no-explicit-any': 'error',
      '@typescript-eslint/no-unused-vars': ['error', { argsIgnorePattern: '^_', varsIgnorePattern: '^_' }],
      'no-console': ['error', { allow: ['warn', 'error'] }],
      eqeqeq: ['error', 'always', { null: 'ignore' }],
      'vue/multi-word-component-names': 'off',
      'vue/require-default-prop': 'off',
      // Widgets keep the names under which the whole system knows them.
      'vue/prop-name-casing': 'off',
      'vue/no-v-html': 'error',
      'vue/enforce-style-attribute': ['error', { allow: ['scoped'] }],
    },
  },
  {
    files: ['**/*.vue'],
    languageOptions: { parserOptions: { parser: ts.parser } },
    // The type check knows every name, those of the browser's types too.
    rules: { 'no-undef': 'off' },
  },
  {
    files: [app],
    rules: {
      'house/import-direction': 'error',
      // The types of the DOM and of Node promise these, whatever `lib` of tsconfig.json says.
      'no-restricted-globals': [
        'error',
        ...['structuredClone', 'reportError', 'requestIdleCallback', 'BigInt64Array', 'BigUint64Array'].map(name => ({
          name,
          message: tooNew,
        })),
        ...['process', 'Buffer', 'global', 'setImmediate'].map(name => ({ name, message: 'Only Node has it.' })),
      ],
      'no-restricted-properties': [
        'error',
        ...['structuredClone', 'randomUUID', 'throwIfAborted', 'roundRect'].map(property => ({
          property,
          message: tooNew,
        })),
        ...['AbortSignal.timeout', 'AbortSignal.any', 'AbortSignal.abort', 'URL.canParse', 'URL.parse']
          .map(name => name.split('.'))
          .map(([object, property]) => ({ object, property, message: tooNew })),
      ],
    },
  },
  { files: [app], ignores: ['src/{app,platform}/**', 'src/main.ts'], rules: { 'house/no-browser-facility': 'error' } },
  { files: [app], ignores: ['src/{app,common/session}/**'], rules: { 'house/navigate-by-page': 'error' } },
  // The viewer is opened as a layer, which the back key closes.
  { files: [app], ignores: ['src/platform/parts/PhotoViewer.vue'], rules: { 'house/no-kit-popup': 'error' } },
  { files: ['src/**/*.vue'], rules: { 'house/no-endpoint-in-component': 'error' } },
  { files: ['practice/**', 'tests/**', 'vite/**', '*.config.*'], rules: { 'no-console': 'off' } },
  {
    files: ['tests/**/*.browser.test.ts'],
    rules: {
      'no-restricted-properties': [
        'error',
        ...['mock', 'doMock'].map(property => ({
          object: 'vi',
          property,
          message: 'Screen tests share the modules of the app: spy on something, or let a page stand in (standIn).',
        })),
      ],
    },
  },
)
