import { existsSync, readFileSync } from 'node:fs'
import { parseEnv } from 'node:util'

/** Windows writes texts in UTF-16 too, and begins them with a mark that tells the order of their bytes. */
export function settingsIn(file: Uint8Array): NodeJS.Dict<string> {
  const encodings: Record<string, string> = { fffe: 'utf-16le', feff: 'utf-16be' }
  const mark = Buffer.from(file.subarray(0, 2)).toString('hex')
  return parseEnv(new TextDecoder(encodings[mark]).decode(file))
}

/** Settings may stand in a file `.env`, which every system can write. Those that a start brings go before it. */
if (existsSync('.env'))
  for (const [name, value] of Object.entries(settingsIn(readFileSync('.env')))) process.env[name] ??= value
