import { randomInt } from 'node:crypto'
import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { answer } from '../answer.ts'
import { createCompany } from '../people/newCompany.ts'
import type { Database } from '../database.ts'
import { isPassword } from '../people/secrets.ts'
import { endSessions, openSession } from '../people/session.ts'
import { sql } from '../sql.ts'
import type { Act } from './act.ts'
import { comboChapter } from './combos.ts'
import { invitedShops } from './invites.ts'
import { onlineShopChapter } from './onlineShop.ts'
import { everydayChapter } from './everydayWork.ts'
import { marketingChapter, pointRules } from './marketing.ts'
import { partners } from './partners.ts'
import { goodsChapter } from './goods.ts'
import { moneyChapter } from './money.ts'
import { peopleChapter } from './people.ts'
import { preOrderChapter } from './preOrders.ts'
import { printingChapter } from './printing.ts'
import { purchaseChapter } from './purchases.ts'
import { returnsChapter } from './returns.ts'
import { salesChapter } from './sales.ts'
import { stockInChapter } from './stockIns.ts'
import { shelfChapter, warehouseChapter } from './warehouses.ts'

/** What the sample company holds, each chapter written through the actions that the app uses, in this order. */
const chapters: ((act: Act, given: { password: string; folder: string; db: Database }) => void)[] = [
  warehouseChapter,
  peopleChapter,
  partners,
  goodsChapter,
  shelfChapter,
  comboChapter,
  pointRules,
  stockInChapter,
  salesChapter,
  purchaseChapter,
  onlineShopChapter,
  moneyChapter,
  preOrderChapter,
  returnsChapter,
  everydayChapter,
  printingChapter,
  invitedShops,
  marketingChapter,
]

const loginName = '13800000001'

/**
 * The company that a new data folder starts with, for trying the app out. Its password is made up once and kept
 * beside the data, readable by the owner alone, so that every start can tell it.
 */
export function sampleCompany(db: Database, folder: string): { loginName: string; password: string } {
  const note = join(folder, 'sample-password.txt')
  if (!db.one(sql`SELECT 1 FROM Company`)) {
    const password = process.env.SAMPLE_PASSWORD || String(randomInt(100_000, 1_000_000))
    db.write(() => {
      const userId = createCompany(db, { phone: loginName, password, companyName: '江湾百货商行' })
      const { token } = openSession(db, userId)
      const act: Act = <T>(path: string, body = {}) => answer(db, folder, path, token, body) as T
      for (const chapter of chapters) chapter(act, { password, folder, db })
      endSessions(db, userId)
      writeFileSync(note, password, { mode: 0o600 })
    })
  }
  const password = existsSync(note) ? readFileSync(note, 'utf8') : ''
  const hash = db.value<string>(sql`SELECT passwordHash FROM User WHERE loginName = ${loginName as string}`)
  return { loginName, password: isPassword(password, hash) ? password : '（已修改）' }
}
