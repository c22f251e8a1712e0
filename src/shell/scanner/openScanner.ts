import { drawOver } from '../drawOver'
import ScanDialog from './ScanDialog.vue'

/** Reads one code with the camera, or by hand where there is none; empty when the user closes the dialog. */
export function openScanner(): Promise<string> {
  return new Promise(resolve => {
    const remove = drawOver(ScanDialog, { onClose: resolve, onClosed: () => remove() })
  })
}
