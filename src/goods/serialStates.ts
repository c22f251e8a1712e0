/** Where a serial number stands, by the number that the service gives for it. */
export const serialStates = [
  { text: '待入库', tag: 'warning' },
  { text: '在库', tag: 'success' },
  { text: '待出库', tag: 'warning' },
  { text: '已出库', tag: 'default' },
] as const
