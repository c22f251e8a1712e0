import { layLabel } from './labelLayout'
import type { Label, LabelSettings } from './labels'
import { encode, printable } from './slip/gbk'

/** The commands for a label printer. Each label is drawn once and printed in as many copies as are wanted. */
export function labelBytes(labels: Label[], settings: LabelSettings): Uint8Array {
  const bytes: number[] = []
  for (const label of labels)
    for (const command of [
      `SIZE ${settings.width} mm,${settings.height} mm`,
      `GAP ${settings.gap} mm,0 mm`,
      'CLS',
      ...layLabel(label, settings).map(part =>
        'text' in part
          ? `TEXT ${part.x},${part.y},"TSS20.BF2",0,1,1,"${quoted(part.text)}"`
          : `BARCODE ${part.x},${part.y},"${part.kind}",${part.height},1,0,${part.bar},${part.bar},"${part.code}"`,
      ),
      `PRINT 1,${label.printCount}`,
    ])
      encode(`${command}\r\n`, bytes)
  return Uint8Array.from(bytes)
}

/** A quotation mark would end the text. */
const quoted = (text: string) => printable(text).replaceAll('"', "''")
