// package.json keeps to the reader's version 6.0: later ones draw nothing in Chromium up to 118.
import worker from 'pdfjs-dist/legacy/build/pdf.worker.min.mjs?url'
import { networkTimeout } from '@/app.config'
import { timeLimit } from '@/shell/network'

/** How Chinese documents number their characters: most leave it to the reader to know. */
const characterMaps = import.meta.glob<string>('/node_modules/pdfjs-dist/cmaps/*GB*.bcmap', {
  query: '?url&no-inline',
  import: 'default',
  eager: true,
})

class ReaderData {
  async fetch({ filename }: { filename: string }): Promise<Uint8Array> {
    const address = characterMaps[`/node_modules/pdfjs-dist/cmaps/${filename}`]
    if (!address) throw new Error(`The PDF reader comes without ${filename}`)
    return new Uint8Array(await (await fetch(address)).arrayBuffer())
  }
}

/** Wide enough for small print when a page is looked at closely. */
const pageWidth = 1600

/** The pages of a PDF document as pictures, each as soon as it is drawn. The reader is loaded with the first document. */
export async function* pdfPages(url: string): AsyncGenerator<Blob> {
  if (!url) throw new Error('No document to show')
  // The reader itself would wait for a silent server forever.
  const reply = await fetch(url, { signal: timeLimit(networkTimeout) })
  if (!reply.ok) throw new Error(`${reply.status} ${url}`)
  const data = new Uint8Array(await reply.arrayBuffer())
  const { getDocument, GlobalWorkerOptions } = await import('pdfjs-dist/legacy/build/pdf.mjs')
  GlobalWorkerOptions.workerSrc = worker
  const loading = getDocument({ data, BinaryDataFactory: ReaderData })
  try {
    const file = await loading.promise
    for (let number = 1; number <= file.numPages; number++) {
      const page = await file.getPage(number)
      const viewport = page.getViewport({ scale: pageWidth / page.getViewport({ scale: 1 }).width })
      const canvas = document.createElement('canvas')
      canvas.width = viewport.width
      canvas.height = viewport.height
      await page.render({ canvas, viewport }).promise
      yield await new Promise<Blob>(resolve => canvas.toBlob(picture => resolve(picture!)))
    }
  } finally {
    await loading.destroy()
  }
}
