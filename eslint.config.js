import js from '@eslint/js'
import prettier from 'eslint-config-prettier'
import vue from 'eslint-plugin-vue'
import globals from 'globals'
import ts from 'typescript-eslint'

/** Layers, lowest first. Code may import from its own layer and from lower ones. */
const layers = [['types'], ['shared'], ['app'], ['stores'], ['features', 'admin', 'auth', 'layouts']]

/** The router and the start-up modules join all layers together, so `app` may reach upwards there. */
const joining = ['src/app/router/**', 'src/app/boot/**', 'src/app/App.vue', 'src/main.ts']

const notFrom = (folders, message) => ({
  'no-restricted-imports': [
    'error',
    { patterns: folders.map((folder) => ({ group: [`@/${folder}/*`, `@/${folder}/**`], message })) },
  ],
})

export default ts.config(
  { ignores: ['dist/', '.cache/', 'test-results/', 'playwright-report/'] },
  js.configs.recommended,
  ts.configs.strict,
  ts.configs.stylistic,
  vue.configs['flat/recommended'],
  {
    files: ['**/*.vue'],
    languageOptions: { parserOptions: { parser: ts.parser } },
  },
  {
    languageOptions: { globals: { ...globals.browser, ...globals.node } },
    rules: {
      'no-undef': 'off',
      // A request's failure holds its headers and body: it must not travel on as a cause.
      'preserve-caught-error': 'off',
      'vue/multi-word-component-names': 'off',
      'vue/require-default-prop': 'off',
      '@typescript-eslint/consistent-type-definitions': ['error', 'interface'],
      '@typescript-eslint/no-invalid-void-type': 'off',
      '@typescript-eslint/no-empty-function': 'off',
    },
  },
  ...layers.slice(0, -1).map((own, height) => ({
    files: own.map((folder) => `src/${folder}/**`),
    ignores: [...joining, 'src/**/*.test.ts'],
    rules: notFrom([...layers.slice(height + 1).flat(), 'ui'], 'A lower layer does not know the ones above it.'),
  })),
  {
    files: ['src/ui/**'],
    rules: notFrom(['stores', 'app', 'features', 'admin', 'auth', 'layouts'], 'Building blocks use src/shared alone.'),
  },
  prettier,
)
