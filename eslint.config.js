import js from '@eslint/js'
import ts from 'typescript-eslint'
import vue from 'eslint-plugin-vue'
import globals from 'globals'

export default ts.config(
  { ignores: ['dist', 'data', 'android', 'ios'] },
  js.configs.recommended,
  ts.configs.recommended,
  vue.configs['flat/essential'],
  {
    files: ['**/*.vue'],
    languageOptions: { parserOptions: { parser: ts.parser } },
  },
  {
    languageOptions: { globals: { ...globals.browser, ...globals.node } },
    rules: {
      'no-undef': 'off',
      'no-irregular-whitespace': 'off', // the wide blank of Chinese texts
      'vue/multi-word-component-names': 'off',
      // A component may work on the record that it was given; it just does not replace it.
      'vue/no-mutating-props': ['error', { shallowOnly: true }],
      'no-restricted-syntax': [
        'error',
        'ObjectExpression > SpreadElement > ObjectExpression',
        ':matches(ArrayExpression, CallExpression) > SpreadElement > ArrayExpression',
      ],
      '@typescript-eslint/no-unused-vars': ['error', { argsIgnorePattern: '^_', ignoreRestSiblings: true }],
    },
  },
  {
    // The phone is reached through src/shell alone, and the app and its service meet over HTTP alone.
    files: ['src/**/*.{ts,vue}'],
    ignores: ['src/shell/**'],
    rules: {
      'no-restricted-imports': [
        'error',
        { patterns: ['@capacitor/*', '@capacitor-community/*', '@aparajita/*', '**/service/**'] },
      ],
      'no-restricted-globals': [
        'error',
        'navigator',
        'localStorage',
        'sessionStorage',
        'history',
        'location',
      ],
    },
  },
  {
    // Phones keep the browser that they were sold with: from Chromium 97 and Safari 15.4 on the app works.
    files: ['{src,rules}/**/*.{ts,vue}'],
    ignores: ['**/*.test.ts'],
    rules: {
      'no-restricted-properties': [
        'error',
        ...['toSorted', 'toReversed', 'toSpliced', 'with'].map(property => ({ property })),
        ...['timeout', 'any'].map(property => ({ object: 'AbortSignal', property })),
        ...['Object', 'Map'].map(object => ({ object, property: 'groupBy' })),
        { object: 'Promise', property: 'withResolvers' },
      ],
    },
  },
  {
    files: ['service/**/*.ts'],
    rules: { 'no-restricted-imports': ['error', { patterns: ['**/src/**', '@/*'] }] },
  },
  {
    // Both ask the rules of the trade, which know neither of them.
    files: ['rules/**/*.ts'],
    ignores: ['rules/**/*.test.ts'],
    rules: { 'no-restricted-imports': ['error', { patterns: ['*', '!./*'] }] },
  },
)
