import './environment.ts'
import './log.ts'
import cluster from 'node:cluster'
import { once } from 'node:events'
import { existsSync, mkdirSync } from 'node:fs'
import { createServer, type AddressInfo } from 'node:net'
import { availableParallelism, networkInterfaces } from 'node:os'
import { join, resolve } from 'node:path'
import { DatabaseSync } from 'node:sqlite'
import { Worker } from 'node:worker_threads'
import { Database } from './database.ts'
import { listen } from './listen.ts'
import { Refusal } from './refusal.ts'
import { sampleCompany } from './sample/company.ts'

/**
 * The service works in several processes on one database file, so that a long report holds nobody up. The first process
 * prepares the data, starts the others, replaces one that dies and ends them all.
 */
const { DATA_DIR, HOST = '127.0.0.1', PROCESSES = Math.min(availableParallelism(), 6) } = process.env
// Nothing written there means `data`, too, but books that already lie in the project's own folder are found again.
const folder = resolve(DATA_DIR || (DATA_DIR === '' && existsSync('karvo.db') ? '' : 'data'))
// Whatever is written is for whoever started this, and for nobody else on the computer.
process.umask(0o077)
const isDev = process.argv.includes('--dev')

/** A further Ctrl+C is heard as well, or it would cut short what is still done with the books. */
const onSignal = (stop: () => void) => {
  for (const signal of ['SIGINT', 'SIGTERM'] as const) process.on(signal, stop)
}

/** Where others in the same network find this computer. */
const ownAddresses = () =>
  Object.values(networkInterfaces())
    .flat()
    .filter(own => own && own.family === 'IPv4' && !own.internal)
    .map(own => own!.address)

if (cluster.isWorker) {
  // Ctrl+C reaches all processes at once; the first one ends the others.
  process.on('SIGINT', () => {})
  const { stop } = await listen(folder, isDev)
  process.once('SIGTERM', stop)
} else {
  const path = join(folder, 'karvo.db')
  const account = prepareData(path)
  process.on('exit', () => existsSync(path) && bringTogether(path))

  // For whoever starts it, so these lines stand without the time.
  const tell = (port: number) => {
    const isOpen = HOST === '0.0.0.0' || HOST === '::'
    const host = isOpen || HOST === '127.0.0.1' ? 'localhost' : HOST
    console.info(`http://${host}:${port}/`)
    if (isOpen) for (const own of ownAddresses()) console.info(`手机打开 http://${own}:${port}/`)
    console.info(`账号 ${account.loginName}`)
    console.info(`密码 ${account.password}`)
  }
  const begin = (port: number) => {
    tell(port)
    // Everybody is at work meanwhile, and stays so whatever comes of it.
    const books = new Worker(new URL('lookThrough.ts', import.meta.url), { workerData: path })
    books.on('error', cause => console.error('账目没有核对完', cause))
  }
  if (isDev || Number(PROCESSES) <= 1) {
    const { port, stop } = await listen(folder, isDev)
    onSignal(stop)
    begin(port)
  } else {
    await startOthers(begin)
  }
}

function prepareData(path: string) {
  try {
    mkdirSync(folder, { recursive: true })
    const db = new Database(path)
    const account = sampleCompany(db, folder)
    db.close()
    return account
  } catch (cause) {
    const { syscall, errcode = 0 } = cause as { syscall?: string; errcode?: number }
    // SQLite's numbers for a file that is read-only, cannot be read or written, has no room left or cannot be opened.
    if (syscall || [8, 10, 13, 14].includes(errcode & 0xff))
      console.error(`数据文件夹 ${folder} 无法写入：请检查它的权限和磁盘空间`)
    else if (cause instanceof Refusal) console.error(cause.message)
    else throw cause
    process.exit(1)
  }
}

/**
 * Where several processes end in the same moment, none is the last to close the file, and the newest work stays beside it.
 * Whoever copies the one file has all books. `Database` isn't asked for this: it would also bring them up to a newer version,
 * where the program was updated meanwhile.
 */
function bringTogether(path: string): void {
  try {
    const file = new DatabaseSync(path)
    // Only who has read the file brings it together.
    file.exec('SELECT 1 FROM sqlite_schema')
    file.close()
  } catch {
    // Somebody else is at work in it.
  }
}

/** The one that was asked for, or for 0 any that is free: all processes have to share the same. */
async function portToShare(): Promise<number> {
  const { PORT = '8080' } = process.env
  if (Number(PORT)) return Number(PORT)
  const probe = createServer().listen(0, HOST)
  await once(probe, 'listening')
  const { port } = probe.address() as AddressInfo
  probe.close()
  await once(probe, 'close')
  return port
}

async function startOthers(begin: (port: number) => void): Promise<void> {
  const port = await portToShare()
  const start = () => void cluster.fork({ PORT: port })
  let hasBegun = false
  let isEnding = false
  const others = () => Object.values(cluster.workers ?? {}).filter(other => other !== undefined)

  cluster.once('listening', () => {
    hasBegun = true
    for (let started = 1; started < Number(PROCESSES); started++) start()
    begin(port)
  })
  cluster.on('exit', ({ process: { pid } }, code, signal) => {
    if (isEnding) return void (others().length || process.exit(0))
    // The first one could not begin, and has said why.
    if (!hasBegun) process.exit(1)
    console.error(`进程${pid}意外退出（${signal ?? code}），已重新启动`)
    setTimeout(() => isEnding || start(), 1000)
  })
  onSignal(() => {
    isEnding = true
    if (!others().length) process.exit(0)
    for (const other of others()) other.process.kill('SIGTERM')
  })
  start()
}
