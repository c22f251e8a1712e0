/** One figure beside the bare one of the same run. */
export interface Result {
  what: string
  /** Milliseconds, or KB. */
  unit: 'ms' | 'KB'
  ours: number
  bare?: number
  /** What we want to reach, as a bound or as a multiple of the bare figure. */
  goal?: { most?: number; times?: number }
}

export function median(values: number[]): number {
  const sorted = values.toSorted((a, b) => a - b)
  return sorted[Math.floor(sorted.length / 2)]!
}

/** How many milliseconds something takes. */
export function timed(run: () => unknown): number {
  const start = performance.now()
  run()
  return performance.now() - start
}

/** Runs both in turn, so that whatever else the machine does weighs on both alike. */
export async function compare(
  runs: number,
  ours: () => Promise<number> | number,
  bare: () => Promise<number> | number,
): Promise<{ ours: number; bare: number }> {
  const times: [number[], number[]] = [[], []]
  for (let run = 0; run <= runs; run++) {
    const pair = [await ours(), await bare()] as const
    // The first run warms up.
    if (run) pair.forEach((time, side) => times[side]!.push(time))
  }
  return { ours: median(times[0]), bare: median(times[1]) }
}

const wide = (text: string) => [...text].reduce((width, letter) => width + (letter > '\u2e80' ? 2 : 1), 0)
const pad = (text: string, width: number) => text + ' '.repeat(Math.max(width - wide(text), 0))

export function print(title: string, results: Result[]): void {
  console.log(`\n${title}`)
  for (const { what, unit, ours, bare, goal = {} } of results) {
    const figure = (value: number) =>
      `${value < 10 ? value.toFixed(2) : value.toFixed(0)} ${unit}`.padStart(9)
    const most = Math.min(goal.most ?? Infinity, (goal.times ?? Infinity) * (bare ?? Infinity))
    const beside = bare === undefined ? '' : `${figure(bare)} ${(ours / bare).toFixed(1).padStart(5)}×`
    const reached = most === Infinity ? '' : `${ours <= most ? '✓' : '✗'} 目标${figure(most)}`
    console.log(`  ${pad(what, 34)}${figure(ours)}  ${pad(beside, 18)} ${reached}`)
  }
}
