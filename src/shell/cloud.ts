import { build, networkTimeout } from '@/app.config'
import { timeLimit } from './network'

const ask = (collection: string, options?: RequestInit) =>
  fetch(`${build.serviceAddress}/cloud/${collection}`, {
    ...options,
    signal: timeLimit(networkTimeout),
  }).catch(() => undefined)

/** The shell's own records on the service, open before anyone has signed in. A failure is never told. */
export const cloud = {
  /** The first record of a collection, if there is one and it arrives. */
  async first<Record>(collection: string): Promise<Record | undefined> {
    const reply = await ask(collection)
    return reply?.ok ? reply.json().catch(() => undefined) : undefined
  },

  async add(collection: string, record: object): Promise<void> {
    await ask(collection, { method: 'POST', body: JSON.stringify(record) })
  },
}
