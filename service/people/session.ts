import type { Database, Row } from '../database.ts'
import { raw, sql } from '../sql.ts'
import { codeOf, entriesOf, letters, numberOf, type Menu, type Right } from './menus.ts'
import { endOpening } from './checkCodes.ts'
import { hashToken, newToken } from './secrets.ts'

/** The prices of goods: retail, wholesale, the lowest to sell at, and what the shop pays. A user sees those that he may. */
export type PriceName = 'salePrice' | 'pfPrice' | 'lowerPrice' | 'buyPrice'

const day = 86_400_000
/** How long a session lasts after it was used last. */
const lifetime = 30 * day

/** The signed-in user, as the service knows him: nothing of this comes from the client. */
export class User {
  readonly userId: string
  /** The session that he asks in. */
  readonly session: string
  readonly companyId: string
  readonly branchId: string
  /** The company's main account: may do everything. */
  readonly isAdmin: boolean
  /** Manages his store. */
  readonly branchAdmin: boolean
  /** The company works in several stores. */
  readonly isMultiStore: boolean
  readonly isDemo: boolean
  readonly #pricePerm: string
  readonly #db: Database
  #codes?: Set<string>
  #warehouses?: string[]

  constructor(db: Database, row: Row) {
    this.#db = db
    this.userId = row.userId
    this.session = row.tokenHash
    this.companyId = row.companyId
    this.branchId = row.branchId
    this.isAdmin = row.isAdmin === 1
    this.branchAdmin = row.branchAdmin === 1
    this.isMultiStore = row.productType === 4
    this.isDemo = row.isDemo === 1
    this.#pricePerm = row.pricePerm
  }

  /** Whether his roles allow one of these. */
  may(...rights: Right[]): boolean {
    return this.isAdmin || rights.some(right => this.#allCodes.has(codeOf(right)))
  }

  /** What he has just written down by one of these rights he may correct, though he may change no other. */
  correctsOwn(rights: Right[]): void {
    for (const right of rights.filter(right => right.endsWith('.add')))
      for (const act of ['V', 'M']) this.#allCodes.add(codeOf(right).replace('A', act))
  }

  /** Whether his roles allow anything at all with one of the menu entries. */
  worksWith(menus: Menu[]): boolean {
    return (
      this.isAdmin || [...this.#allCodes].some(code => menus.some(menu => code.startsWith(numberOf(menu))))
    )
  }

  get #allCodes(): Set<string> {
    return (this.#codes ??= new Set(
      menuFlags(this.#db, this.userId).flatMap(({ menuCode, menuValue }) =>
        [...letters].filter((_, position) => menuValue[position] === '1').map(letter => menuCode + letter),
      ),
    ))
  }

  /** The warehouses a sub-account may use, in its own order; a store's manager uses all of his store, the main account all. */
  get warehouses(): string[] | 'all' {
    if (this.isAdmin) return 'all'
    return (this.#warehouses ??= this.#managesStore
      ? warehousesOfStore(this.#db, this.branchId)
      : warehousesOf(this.#db, this.userId))
  }
  /** Managers of stores look up what the others have, to send a customer there. */
  get looksIntoEveryWarehouse(): boolean {
    return this.isAdmin || this.#managesStore
  }
  get #managesStore(): boolean {
    return this.isMultiStore && this.branchAdmin
  }

  seesPrice(name: PriceName): boolean {
    return (
      this.isAdmin ||
      this.#pricePerm[['salePrice', 'pfPrice', 'buyPrice', 'lowerPrice'].indexOf(name)] === '0'
    )
  }
  /**
   * What goods are bought for. Who orders goods, brings them in or sends them back to the supplier writes these prices
   * himself and begins with them: without them they would come in, or go back, for nothing.
   */
  get seesBuyPrices(): boolean {
    return (
      this.seesPrice('buyPrice') ||
      this.may('buyOffer.add', 'buyOffer.change', 'buy.add', 'buyReturn.add', 'assembly.add', 'stockIn.add')
    )
  }
  /** Prices that goods are sold at and that he may not see; who sells needs the first two for his lines. */
  get hiddenSalePrices(): PriceName[] {
    const prices: PriceName[] = ['salePrice', 'pfPrice', 'lowerPrice']
    const hidden = prices.filter(name => !this.seesPrice(name))
    const sells =
      hidden.length &&
      this.worksWith(['shop', 'prices', ...entriesOf('销售'), ...entriesOf('报表'), ...entriesOf('营销')])
    return sells ? hidden.filter(name => name === 'lowerPrice') : hidden
  }
  get seesCost(): boolean {
    return this.isAdmin || this.#pricePerm[4] === '0'
  }
  get seesOthersDocuments(): boolean {
    return this.isAdmin || this.#pricePerm[5] === '1'
  }
  get keepsBusinessDate(): boolean {
    return !this.isAdmin && this.#pricePerm[6] === '1'
  }
  get billsForOthers(): boolean {
    return this.isAdmin || this.#managesStore || this.#pricePerm[7] === '1'
  }
  get keepsPrices(): boolean {
    return !this.isAdmin && this.#pricePerm[8] === '1'
  }
}

/** The flags of a user's roles by menu entry; what one of them allows is allowed. */
function menuFlags(db: Database, userId: string): { menuCode: string; menuValue: string }[] {
  const flags = new Map<string, string>()
  const rows = db.all<{ menuCode: string; menuValue: string }>(
    sql`SELECT menuCode, menuValue FROM UserRole JOIN RoleMenu USING (roleId) WHERE userId = ${userId}
      ORDER BY menuCode`,
  )
  for (const { menuCode, menuValue } of rows) {
    const known = flags.get(menuCode) ?? '0000000000'
    flags.set(
      menuCode,
      [...known].map((flag, i) => (flag === '1' || menuValue[i] === '1' ? '1' : '0')).join(''),
    )
  }
  return [...flags].map(([menuCode, menuValue]) => ({ menuCode, menuValue }))
}

const warehousesOf = (db: Database, userId: string) =>
  db
    .all(sql`SELECT warehouseId FROM UserWarehouse WHERE userId = ${userId} ORDER BY sort`)
    .map(row => row.warehouseId as string)

const warehousesOfStore = (db: Database, branchId: string) =>
  db
    .all(sql`SELECT warehouseId FROM Warehouse WHERE branchId = ${branchId} ORDER BY warehouseCode`)
    .map(row => row.warehouseId as string)

const ofUser = raw`FROM User JOIN Company USING (companyId) JOIN Branch USING (branchId)`

export function userOf(db: Database, token: string): User | undefined {
  const row = db.one(
    sql`SELECT User.*, productType, isDemo, tokenHash ${ofUser} JOIN Session USING (userId)
      WHERE tokenHash = ${hashToken(token)} AND expireTime > ${Date.now()} AND ended IS NULL AND isLock = 0
        AND User.isDel = 0`,
  )
  return row && new User(db, row)
}

/** Why the session of a token is over, where somebody ended it. */
export const sessionOver = (db: Database, token: string) =>
  db.one<{ ended: string }>(
    sql`SELECT ended FROM Session WHERE tokenHash = ${hashToken(token)} AND ended IS NOT NULL`,
  )?.ended

/** How far the phone of this session has to be, to know what its user may do by now. */
export const editionOf = (db: Database, token: string) =>
  db.one<{ edition: number }>(
    sql`SELECT edition ${ofUser} JOIN Session USING (userId) WHERE tokenHash = ${hashToken(token)}`,
  )?.edition

/** What the app keeps of a session. */
export function sessionOf(db: Database, userId: string) {
  const user = db.one(
    sql`SELECT companyLogo, companyName, userId AS currentUserId, User.companyId, companyPhone, industry, isAdmin,
        userPhone != '' AS isBindphone, isDemo, loginName, productType, isLock, userPhone, registerType,
        isModifyPwd, User.branchId, branchName, isMain AS currentBranchIsMain, branchAdmin, pricePerm
      ${ofUser} WHERE userId = ${userId}`,
  )!
  return { ...user, umList: menuFlags(db, userId), warehousePerm: warehousesOf(db, userId).join(',') }
}

/** Opens a session and answers with its token and all that the app keeps of it. */
export function openSession(db: Database, userId: string) {
  const token = newToken()
  db.run(sql`DELETE FROM Session WHERE expireTime < ${Date.now()}`)
  db.insert('Session', {
    tokenHash: hashToken(token),
    userId,
    expireTime: Date.now() + lifetime,
  })
  endOpening(db, userId)
  return { token, ...sessionOf(db, userId) }
}

/** Whoever works does not have to sign in again. Once a day is enough to note it, so that reading hardly ever writes. */
export function stayOpen(db: Database, token: string): void {
  const [tokenHash, now] = [hashToken(token), Date.now()]
  const until = now + lifetime
  const isDue = sql`SELECT 1 FROM Session
    WHERE tokenHash = ${tokenHash} AND expireTime > ${now} AND expireTime < ${until - day}`
  if (!db.one(isDue)) return
  try {
    db.write(() => db.update('Session', { expireTime: until }, { tokenHash }))
  } catch {
    // Somebody else writes for long: the answer does not wait for that, and the next question tries again.
  }
}

/** Ends the sessions of an account, but for the one that is kept; a phone that asks again hears why. */
export function endSessions(db: Database, userId: string, why = '登录已失效，请重新登录', kept = ''): void {
  db.run(
    sql`UPDATE Session SET ended = ${why} WHERE userId = ${userId} AND tokenHash != ${kept} AND ended IS NULL`,
  )
}

/** After a new password, whoever signed in with the old one signs in again; not the phone that set it. */
export const endOtherSessions = (db: Database, userId: string, kept?: string) =>
  endSessions(db, userId, '密码已修改，请重新登录', kept)
