import { BarcodeDetector, prepareZXingModule } from 'barcode-detector/ponyfill'
import decoder from 'zxing-wasm/reader/zxing_reader.wasm?url'
import type { CodeKind } from './reader'

// The decoder comes from the app itself: phones scan without the internet.
prepareZXingModule({ overrides: { locateFile: () => decoder } })

let detector: BarcodeDetector

onmessage = async ({ data }: MessageEvent<CodeKind[] | ImageBitmap>) => {
  if (Array.isArray(data)) {
    detector = new BarcodeDetector({ formats: data })
    return
  }
  const codes = await detector.detect(data).catch(() => undefined)
  data.close()
  postMessage(codes && (codes[0]?.rawValue ?? ''))
}
