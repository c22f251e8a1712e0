/*
 * Starts the service as a process of its own, reads address and account from what it prints, signs
 * in and measures the time up to then. The benchmark does this in turn for a filled folder and a
 * new one, and prints both medians side by side.
 */
import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Row } from '../service/database.ts'
import { compare, print } from './table.ts'

/** The service as it is started for a shop, once its owner has signed in, and how long he waited for that. */
export async function start(folder: string) {
  const since = performance.now()
  // Port 0 lets the system choose a free one, so the address is known only from the output.
  const env = { ...process.env, DATA_DIR: folder, PORT: '0' }
  const service = spawn(process.execPath, ['service/main.ts'], { env, stdio: ['ignore', 'pipe', 'inherit'] })
  let told = ''
  // Output comes in pieces of any length, so they are joined until a line begins with the
  // password; address and account have to be printed before it.
  while (!/^密码/m.test(told)) told += String((await once(service.stdout, 'data'))[0])
  const [, address] = told.match(/^(http\S+)\/$/m)!
  const [, loginName] = told.match(/^账号 (.+)$/m)!
  const [, passWord] = told.match(/^密码 (.+)$/m)!

  async function ask(path: string, body: object, token = ''): Promise<Row> {
    const call = { method: 'POST', body: JSON.stringify(body), headers: { token } }
    const reply = (await (await fetch(`${address}/api/api/${path}`, call)).json()) as Row
    if (!reply.invStaus) throw new Error(`${path}: ${reply.invMessage}`)
    return reply.returnData
  }
  const account = { loginName, passWord }
  const { token } = await ask('Login/Login', account)
  return {
    ask,
    token: token as string,
    account,
    waited: performance.now() - since,
    async stop() {
      service.kill()
      // Waiting for the exit keeps two services from sharing a folder, and lets the temporary one
      // be removed afterwards.
      await once(service, 'exit')
    },
  }
}

/** Years of business make nobody wait in the morning. */
export async function starting(folder: string): Promise<void> {
  const young = mkdtempSync(join(tmpdir(), 'karvo-bench-'))
  const firstAnswer = async (folder: string) => {
    const { waited, stop } = await start(folder)
    await stop()
    return waited
  }
  // Makes four pairs of starts, of which the first is not counted.
  const times = await compare(
    3,
    () => firstAnswer(folder),
    () => firstAnswer(young),
  )
  rmSync(young, { recursive: true })
  print('启动（对照：只有示例公司）', [
    { what: '启动后第一次登录', unit: 'ms', ...times, goal: { times: 2 } },
  ])
}
