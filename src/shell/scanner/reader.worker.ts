import { BarcodeDetector, prepareZXingModule } from 'barcode-detector/ponyfill'
import decoder from 'zxing-wasm/reader/zxing_reader.wasm?url'

// The decoder comes from the app itself: phones scan without the internet.
prepareZXingModule({ overrides: { locateFile: () => decoder } })

/** What was taken for goods' code once is read wherever goods are scanned. */
const squares = ['qr_code', 'data_matrix', 'pdf417'] as const
const detector = new BarcodeDetector({ formats: ['linear_codes', ...squares] })

onmessage = async ({ data }: MessageEvent<ImageBitmap>) => {
  const codes = await detector.detect(data).catch(() => undefined)
  data.close()
  // The square one beside a barcode leads to the maker's page.
  const barcode = codes?.find(({ format }) => !squares.some(square => square === format))
  postMessage(codes && ((barcode ?? codes[0])?.rawValue ?? ''))
}
