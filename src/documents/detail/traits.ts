import type { Right } from '@/common/session/permission'
import type { StoredAnnex } from '@/common/page/pictures'
import type { RefreshFlag } from '@/common/page/refreshFlag'
import type { BusinessType } from '@/common/trade/businessType'
import type { Numeric } from '@/common/values/numbers'
import type { Params } from '@/shell/pages'
import type { SavedLine } from '../copy'
import type { WireNames } from '../kind'

/** A fact of a saved document: its caption, and an amount, a sum, a tag or a plain text. */
type Fact = [
  caption: string,
  value: string | number | null | undefined,
  look?: 'amount' | 'sum' | 'warning' | 'success' | 'danger',
]
/** Facts in their order; what does not apply is false. */
export type Facts = (Fact | false)[]

/** What stands on every saved document. */
export interface SavedDocument {
  isWriteBack: number
  branchName: string
  busiUserName: string
  createUserName: string
  createTime: string
  productCount: number
  remark: string | null
  sysAnnexList: StoredAnnex[] | null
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

/** A strong amount under its caption; an open one is in the colour of debts. */
export type Figure = [caption: string, amount: Numeric, isOpen?: boolean]

/** The documents that settled a saved one, or that it settled. */
export interface WriteOffTraits<Doc> {
  isUsed: (doc: Doc) => boolean
  url: string
  query: (doc: Doc) => object
  /** They are asked for in turn, until there are some. */
  queryTypes: number[]
  /** What they are called and where they open, by the beginning of their fields: "receive" for `receiveId`. */
  kinds: Record<string, [name: string, page: string]>
}

/** All that sets the page of one kind of saved document apart. */
export interface DetailKind<Doc extends SavedDocument> {
  title: string
  busiType: BusinessType
  names: WireNames
  /** The name under which the page gets the id of its document. */
  param: string
  url: string
  failed: string
  /** The lists that show the document, and are told when it changes. */
  flags: RefreshFlag[]

  /** Who or what leads the page, and the state that is stamped on it. */
  head: (doc: Doc) => Fact
  stamp: (doc: Doc) => [text: string, look?: 'done' | 'void'] | undefined
  figures: (doc: Doc) => Figure[]
  facts: (doc: Doc) => Facts
  writeOffs?: WriteOffTraits<Doc>
  /** What it was turned from. */
  links?: (doc: Doc) => (false | { caption: string; text: string; page: string; params: Params })[]

  lines: {
    title: string
    /** Title of the sheet with everything about one line. */
    sheet: string
    /** The setting under which prices are taxed. */
    tax?: 'SaleTax' | 'BuyTax'
    /** What its kind alone tells of a line. */
    notes?: (line: ReadLine) => Facts
  }
  settlement?: (doc: Doc) => Facts
  /** What is owed in the end, and how these sums come about. */
  balance?: { figures: (doc: Doc) => Figure[]; explained: string[] }
  /** It can be printed and shared. */
  isPrinted?: true
  /** Titled facts after who wrote the document. */
  groups?: (doc: Doc) => Record<string, Facts>

  /** Its goods can move after it was saved; the field tells whether they have. */
  stockLater?: { field: keyof Doc; url: string; action: string }
  void: { right: Right; url: string }
  /** Begins a new document as this one, or says why not. */
  copy?: { page: string; refuses: (doc: Doc) => string | false | null }
  /** The remark can be changed; what else is sent then stays as it is. */
  changeRemark?: { right: Right; url: string; kept: (doc: Doc) => object }
}
