/*
 * Checks how sendings are split, queued and ended, against a fake BleClient that takes the
 * plugin's place. The fake keeps each chunk whose write succeeded, and the callback by which a
 * device reports that it is gone. Adapter, connections and queue live in the module and outlast a
 * test, so each test begins by opening and connecting anew.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { connect, openAdapter, send } from './bluetooth'

const outlet = { deviceId: 'printer', serviceId: 's', characteristicId: 'c' }
const printer = vi.hoisted(() => ({
  received: [] as number[][],
  write: vi.fn<(...call: unknown[]) => Promise<void>>(),
  leave: () => {},
}))

vi.mock('@capacitor-community/bluetooth-le', () => ({
  BleClient: {
    initialize: async () => {},
    isEnabled: async () => true,
    connect: async (_id: string, onDisconnect: () => void) => void (printer.leave = onDisconnect),
    getServices: async () => [
      { uuid: 's', characteristics: [{ uuid: 'c', properties: { write: true }, descriptors: [] }] },
    ],
    // A chunk is recorded only after its write resolves, so a failed one leaves no trace.
    write: (_device: string, _service: string, _characteristic: string, value: DataView) =>
      printer.write().then(() => void printer.received.push([...new Uint8Array(value.buffer)])),
  },
}))

beforeEach(async () => {
  printer.received.length = 0
  printer.write.mockReset().mockResolvedValue()
  await openAdapter()
  await connect('printer')
})

test('a receipt goes out in steps of 20 bytes, and the next one waits for its end', async () => {
  await Promise.all([send(outlet, new Uint8Array(41).fill(1)), send(outlet, new Uint8Array(5).fill(2))])
  expect(printer.received.map(chunk => [chunk[0], chunk.length])).toEqual([
    [1, 20],
    [1, 20],
    [1, 1],
    [2, 5],
  ])
})

test('a printer that goes away ends the sending and says so; the next sending has its own try', async () => {
  // Of three chunks the first arrives; the second drops the connection before it fails, which
  // makes the code 10006 rather than 10007.
  printer.write.mockResolvedValueOnce().mockImplementationOnce(async () => {
    printer.leave()
    throw new Error('Not connected to device.')
  })
  await expect(send(outlet, new Uint8Array(60))).rejects.toMatchObject({ code: 10006 })
  expect(printer.received).toHaveLength(1)

  await connect('printer')
  await send(outlet, new Uint8Array(5))
  // One chunk from before the break, one from now.
  expect(printer.received).toHaveLength(2)
})
