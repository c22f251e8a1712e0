const amounts = new Intl.NumberFormat('zh-CN', { minimumFractionDigits: 2, maximumFractionDigits: 2 })
const counts = new Intl.NumberFormat('zh-CN', { maximumFractionDigits: 4, useGrouping: false })

/** "-1,234.50". Read as a text, 1.005 is what it says and becomes 1.01. */
export const money = (value: number) => amounts.format(`${value}`)

/** "2.5", without zeros that nobody typed. */
export const count = (value: number) => counts.format(value)

/** "2026-05-01 09:30" */
export const minute = (time: string) => time.slice(0, 16).replace('T', ' ')
