import type { Facts, Fact, Figure } from '@/components/facts/facts'
import type { Action } from '@/common/page/action'
import type { StoredAnnex } from '@/common/page/pictures'
import type { RefreshFlag } from '@/common/page/refreshFlag'
import type { Right } from '@/common/session/permission'
import type { BusinessType } from '@/common/trade/businessType'
import type { Numeric } from '@/common/values/numbers'
import type { Params } from '@/shell/pages'
import type { SavedLine } from '../copy'
import type { WireNames } from '../kind'

/** What stands on every saved document. */
export interface SavedDocument {
  isWriteBack: number
  branchName: string
  busiUserName: string
  createUserName: string
  createTime: string
  remark: string | null
  /** Left out by kinds whose pictures are asked for by themselves. */
  sysAnnexList?: StoredAnnex[] | null
  /** What accounts gain once it is void, or lose below 0; null for whoever may not see what it comes to. */
  accountChanges?: { accountName: string; changeAmt: Numeric }[]
  /** Which of its goods went back already. */
  cameBack?: string | null
}

/** A line as it is read: its figures are called the same for every kind. */
export interface ReadLine extends SavedLine {
  price: Numeric
  count: Numeric
  amt: Numeric
  warehouseName?: string | null
  discountAmt: Numeric
  taxAmt: Numeric
  realAmt: Numeric
  productDate: string | null
  validDayNum: number | null
  serialNoString: string | null
  relativePath?: string | null
}

/** The documents that settled a saved one, or that it settled. */
export interface WriteOffTraits<Doc> {
  isUsed: (doc: Doc) => boolean
  url: string
  query: (doc: Doc) => object
  /** Money is one question, goods are another. */
  queryTypes: number[]
  /** What they are called and where they open, by the beginning of their fields: "receive" for `receiveId`. */
  kinds: Record<string, [name: string, page: string]>
}

/** Goods of a document under a title of their own; an exchange has two such sections. */
export interface Section<Line, Doc = unknown> {
  title: string
  /** Which of the document's lines they are, if not all. */
  holds?: (line: Line) => boolean
  /** It stands there only when there are some. */
  ifAny?: true
  /** Only counts are told, no prices. Kinds whose lines have no price need not say so. */
  countsOnly?: true
  /** What all counts together are called, if not "合计数量". */
  totalName?: string
  /** What the count is called, if not "数量". */
  countName?: string
  /** Title of the sheet with everything about one line; without it lines cannot be tapped. */
  sheet?: string
  /** What the sheet tells, if not count and price; tax is added. */
  sheetFacts?: (line: Line) => Facts
  /** The setting under which prices are taxed. */
  tax?: 'SaleTax' | 'BuyTax'
  /** What its kind alone tells of a line. */
  notes?: (line: Line, doc: Doc) => Facts
}

/** A saved document on its page, and how a button changes it. */
export interface Saved<Doc> {
  doc: Doc
  /**
   * Asks the service to do something with the document, which is told by what it is called: "出库". The lists hear of it,
   * and the page shows the document as it is then. False when the service said no.
   */
  change: (what: string, url: string, says?: object) => Promise<boolean>
  /** For a button that asks the service by itself: lists and page follow what it changed. */
  changed: () => Promise<void>
}

/**
 * All that sets the page of one kind of saved document apart. What it does not name, the page does not have.
 * `kinds/stockIn/detail.ts` is a whole one.
 */
export interface DetailKind<Doc extends SavedDocument, Line extends SavedLine = SavedLine> {
  title: string
  /** A draft is called otherwise. */
  titleOf?: (doc: Doc) => string
  busiType: BusinessType
  names: Pick<WireNames, 'id'> & Partial<WireNames>
  /** The name under which the page gets the id of its document. */
  param: string
  /** Without one the list hands the whole document over, and the way leads back there when it was changed. */
  url?: string
  failed: string
  /** The lists that show the document: they are told when it changes, and it loads again when they were. */
  flags: RefreshFlag[]

  /** Who or what leads the page, and the state that is stamped on it. */
  head: (doc: Doc) => Fact
  stamp?: (doc: Doc) => [text: string, look?: 'done' | 'void'] | undefined
  figures?: (doc: Doc) => Figure[]
  facts: (doc: Doc) => Facts
  writeOffs?: WriteOffTraits<Doc>
  /** What it was turned from. */
  links?: (doc: Doc) => (false | { caption: string; text: string; page: string; params: Params })[]
  /** Its goods; documents about money have none. */
  sections?: Section<ReadLine & Line, Doc>[]
  settlement?: (doc: Doc) => Facts
  /** What is owed in the end, and how these sums come about. */
  balance?: { figures: (doc: Doc) => Figure[]; explained: string[] }
  /** Titled facts after who wrote the document. */
  groups?: (doc: Doc) => Record<string, Facts>
  /** The remark can be changed. */
  changeRemark?: { right: Right; url: string }

  /** Buttons in the title bar, two at most. */
  bar?: Action<Saved<Doc>>[]
  /** Buttons in the foot: what can be done with the document as it is, and the one thing that it waits for. */
  actions?: (doc: Doc) => (false | Action<Saved<Doc>>)[]
  next?: (doc: Doc) => false | Action<Saved<Doc>>
}
