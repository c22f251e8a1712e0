/*
 * Feeds one text to `settingsIn` in four byte forms and expects the same two settings from each,
 * without the mark or the carriage returns.
 */
import { expect, test } from 'vitest'
import { settingsIn } from './environment.ts'

const text = 'HOST=0.0.0.0\r\nPORT=8081\r\n'
const mark = '\ufeff'

test.each([
  ['as most systems write it', Buffer.from(text)],
  ['with a byte-order mark', Buffer.from(mark + text)],
  ['in UTF-16', Buffer.from(mark + text, 'utf16le')],
  ['in UTF-16, the other way round', Buffer.from(mark + text, 'utf16le').swap16()],
])('settings are read: %s', (_, file) => {
  expect(settingsIn(file)).toEqual({ HOST: '0.0.0.0', PORT: '8081' })
})
