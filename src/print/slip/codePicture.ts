import { drawingSVG, qrcode } from 'bwip-js/generic'

/** A QR code as a picture, and how many squares it has at each side. */
export function codePicture(text: string) {
  const code = { bcid: 'qrcode', text, eclevel: 'M', scale: 1 }
  const svg = qrcode(code, drawingSVG())
  const [, side] = svg.match(/viewBox="0 0 (\d+)/)!
  return { href: `data:image/svg+xml,${encodeURIComponent(svg)}`, squares: Number(side) / 2 }
}
