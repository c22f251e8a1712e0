import { appendFileSync } from 'node:fs'
import { join } from 'node:path'
import { now } from '../time.ts'

/**
 * Sends a text message. The local service has no provider for them: the message goes to an outbox file that only the
 * owner of the data folder can read, and the terminal tells where, never what.
 */
export function sendSms(folder: string, phone: string, text: string): void {
  const outbox = join(folder, 'sms-outbox.txt')
  appendFileSync(outbox, `${now()} ${phone} ${text}\n`, { mode: 0o600 })
  console.log(`未配置短信服务，短信已写入 ${outbox}`)
}
