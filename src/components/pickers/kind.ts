/** One kind of master record, as `KvoPicker` offers it. */
export interface PickerKind<Row extends object> {
  title: string
  /** The fields of a row that hold its key and its caption. */
  id: keyof Row
  name: keyof Row
  /** What a row says below its caption. */
  note?: (row: Row) => string | undefined
  /** What should be thought of before the row is taken, as a mark beside it. */
  warning?: (row: Row) => string | false
  /** The query of the rows; without one the page gives them. */
  url?: string
  /** Conditions of the query, for a new document or for a filter. */
  query?: (addReceipt: boolean) => object
  /** The rows that the user may choose, in his own order. */
  visible?: (rows: Row[]) => Row[]
  /** Caption of the first row of a filter, which stands for no restriction. */
  all?: () => string | undefined
  /** What a new document begins with; `all` is the row without restriction where it is offered. */
  preset?: (rows: Row[], all?: Row) => Row | undefined
  /** What its user should know of the row that it would begin with, whether that one stands there or another. */
  presetWarning?: (rows: Row[]) => string | undefined
  /** Loads, and hands over its preset, as soon as the page opens, whatever the page is for. */
  eager?: true
  /** Says why a row cannot be taken for a new document as it is, and how the user may change that. */
  obstacle?: (row: Row) => Obstacle | undefined
  /** What stands in the place of the rows when there are none. */
  empty?: string
}

export interface Obstacle {
  note: string
  action: string
  /** Asks the user and clears the way; false when he, or the service, says no. */
  remove: () => Promise<boolean>
}
