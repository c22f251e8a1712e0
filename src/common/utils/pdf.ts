import worker from 'pdfjs-dist/legacy/build/pdf.worker.min.mjs?url'

/** Wide enough for small print when a page is looked at closely. */
const pageWidth = 1600

/** The pages of a PDF document as pictures, each as soon as it is drawn. The reader is loaded with the first document. */
export async function* pdfPages(url: string): AsyncGenerator<Blob> {
  const { getDocument, GlobalWorkerOptions } = await import('pdfjs-dist/legacy/build/pdf.mjs')
  GlobalWorkerOptions.workerSrc = worker
  const loading = getDocument({ url })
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
