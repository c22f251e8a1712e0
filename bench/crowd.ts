/*
 * Puts the service under the load of 200 people and prints how long they wait beside one person
 * alone. The calls form one list of a hundred: 85 from day100, ten sales to save and five logins.
 * work goes through that list by a fixed timetable and notes how long the answers take. Its rounds
 * run one after another, and the times of the first are thrown away, so that neither side pays for
 * a cold service.
 */
import { start } from './start.ts'
import { median, print } from './table.ts'

const people = 200
const seconds = 20

const day = (back: number) => new Date(Date.now() - back * 86_400_000).toISOString().slice(0, 10)
const usual = { isWriteBack: 0, isDel: 0, searchType: 2, sortType: 'desc', sortOrder: 'sale_date' }

/** What a shop asks in a hundred calls. */
const day100: [times: number, path: string, body: object][] = [
  [20, 'Sale/PageQuery', usual],
  [5, 'Sale/PageQuery', { ...usual, busiDateStart: day(30), outStatus: 0 }],
  [5, 'Sale/PageQueryTotal', { ...usual, busiDateStart: day(30) }],
  [20, 'Product/PageQuery', {}],
  [5, 'Stock/PageQuery', {}],
  [10, 'Custom/PageQuery', {}],
  [5, 'Data/TodoCount', {}],
  [10, 'AppParam/List', {}],
  [5, 'ReportForSale/PageQueryForBusiDate', { busiDateStart: day(30), pageSize: 31 }],
]

/** Many people at work on the service as it is started for them, beside one alone. */
export async function crowd(folder: string, sale: object): Promise<void> {
  const { ask, token, account, stop } = await start(folder)
  const calls = [
    ...day100.flatMap(([times, ...call]) => Array<typeof call>(times).fill(call)),
    ...Array<[string, object]>(10).fill(['Sale/Save', sale]),
    ...Array<[string, object]>(5).fill(['Login/Login', account]),
  ]

  /** Everyone asks once a second, whether or not his last answer is there. */
  async function work(count: number): Promise<[path: string, time: number][]> {
    // Holds promises and not times: an answer isn't awaited before the next call goes out, so slow
    // answers pile up instead of thinning the load.
    const times: Promise<[string, number]>[] = []
    const start = performance.now()
    for (let asked = 0; asked < count * seconds; asked++) {
      // Reckoned from the start and not from the last call, so a late timer doesn't shift the
      // rest. With 200 people, call 400 is due after 2,000 ms.
      const wait = start + (asked * 1000) / count - performance.now()
      if (wait > 1) await new Promise(resolve => setTimeout(resolve, wait))
      // 37 shares no factor with the 100 calls, so a hundred steps reach each call once, well
      // mixed: 0, 37, 74, 11.
      const [path, body] = calls[(asked * 37) % calls.length]!
      const from = performance.now()
      // What is never answered counts as the slowest.
      const never = (cause: unknown) => (console.error(path, cause), Infinity)
      const time = ask(path, body, token).then(() => performance.now() - from, never)
      times.push(time.then(time => [path, time]))
    }
    return Promise.all(times)
  }

  try {
    await work(5)
    const alone = await work(1)
    const together = await work(people)
    // Part 0.99 of 4,000 times is index 3,960 once sorted; of one person's 20 times it is index
    // 19, the slowest.
    const at = (part: number, times: [string, number][]) =>
      times.map(([, time]) => time).sort((a, b) => a - b)[Math.floor(times.length * part)]!
    const paths = [...new Set(together.map(([path]) => path))]
    print(`${people} 人同时使用，每人每秒一次（对照：一人独用）`, [
      ...[0.5, 0.99].map(part => ({
        what: `${part * 100}% 的回答在此时间内`,
        unit: 'ms' as const,
        ours: at(part, together),
        bare: at(part, alone),
        goal: part === 0.99 ? { most: 200 } : {},
      })),
      ...paths.map(what => ({
        what,
        unit: 'ms' as const,
        ours: at(
          0.99,
          together.filter(([path]) => path === what),
        ),
        bare: median(alone.filter(([path]) => path === what).map(([, time]) => time)),
      })),
    ])
  } finally {
    await stop()
  }
}
