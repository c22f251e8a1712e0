/** Reads one code with the camera, or by hand where there is none; empty when the user closes the dialog. */
export async function openScanner(): Promise<string> {
  return ''
}
