import type { Act } from './act.ts'

/** The shop has a cloud printer in its back room. */
export const printingChapter = (act: Act) =>
  act('CloudPrintSetting/BindCloudPrintDevice', { deviceCodes: '58200017_a7k2' })
