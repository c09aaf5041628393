import js from '@eslint/js'
import prettier from 'eslint-config-prettier'
import vue from 'eslint-plugin-vue'
import globals from 'globals'
import ts from 'typescript-eslint'
import { layers } from './eslint.layers.js'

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
      // The error of a request holds its headers and body, so it must not be passed on as the cause of another error.
      'preserve-caught-error': 'off',
      'vue/multi-word-component-names': 'off',
      // The build drops the styles of the kit's parts that no template names in this way.
      'vue/component-name-in-template-casing': ['error', 'PascalCase', { registeredComponentsOnly: false }],
      'vue/require-default-prop': 'off',
      '@typescript-eslint/consistent-type-definitions': ['error', 'interface'],
      '@typescript-eslint/no-invalid-void-type': 'off',
      '@typescript-eslint/no-empty-function': 'off',
      'vue/no-restricted-syntax': [
        'error',
        {
          selector:
            'VElement[rawName="QIcon"] > VStartTag:has(VIdentifier[name="aria-label"]):not(:has(VIdentifier[name="aria-hidden"]))',
          message: 'Quasar hides its icons from screen readers, whatever their label: use SignIcon.',
        },
      ],
      // Forbids shortcuts that only save lines. Conditional spreads, `...(has && { … })`, are fine.
      'no-restricted-syntax': [
        'error',
        {
          selector: 'ObjectExpression > SpreadElement > ObjectExpression',
          message: 'Write its members into the outer object: TypeScript finds no unknown ones in a spread literal.',
        },
        {
          selector: ':matches(ArrayExpression, CallExpression) > SpreadElement > ArrayExpression',
          message: 'Write its entries where they go: the spread adds nothing.',
        },
        {
          selector: 'VariableDeclarator[id.type="ArrayPattern"][init.type="ArrayExpression"]',
          message: 'Declare each by itself: nobody should have to count places.',
        },
        {
          selector:
            'VariableDeclarator[id.type="ArrayPattern"][init.callee.object.type="ArrayExpression"][init.callee.object.elements.0.type!="SpreadElement"]',
          message: 'Declare each by itself: nobody should have to count places.',
        },
        {
          selector:
            'CallExpression[callee.name="useAction"] > ObjectExpression > Property[key.name="then"][value.async=true]',
          message:
            'Steps only wait for loads that begin before the first pause: after an `await`, the next press would send the request again.',
        },
        {
          selector: 'AssignmentExpression > AssignmentExpression.right',
          message: 'Assign each by itself: the second is easily missed.',
        },
      ],
    },
  },
  {
    files: ['**/*.test.ts'],
    rules: {
      'no-restricted-properties': [
        'error',
        ...['waitFor', 'waitUntil'].map((property) => ({
          object: 'vi',
          property,
          message: 'It gives up after a second: expect.poll waits as long as vitest.config.ts says.',
        })),
      ],
    },
  },
  {
    files: ['src/**/*.{ts,vue}'],
    ignores: ['src/**/*.test.ts'],
    plugins: { orvix: { rules: { layers } } },
    rules: { 'orvix/layers': 'error' },
  },
  prettier,
)
