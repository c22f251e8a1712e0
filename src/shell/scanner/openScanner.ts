import { drawOver } from '../drawOver'

/** Reads one code with the camera, or by hand where there is none; empty when the user closes the dialog. */
export async function openScanner(): Promise<string> {
  const { default: ScanDialog } = await import('./ScanDialog.vue')
  return new Promise(resolve => {
    const remove = drawOver(ScanDialog, { onClose: resolve, onClosed: () => remove() })
  })
}
