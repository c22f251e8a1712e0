import { format } from 'node:util'
import { now } from './time.ts'

// Each line of the log begins with the time.
for (const kind of ['log', 'error'] as const) {
  const write = console[kind]
  console[kind] = (...told) => write(format(...told).replace(/^/gm, `${now()} `))
}
// Where it lies on a full disk, lines are missing there, and everybody works on.
for (const stream of [process.stdout, process.stderr]) stream.on('error', () => {})
