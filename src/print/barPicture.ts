import { code128, drawingSVG, ean13 } from 'bwip-js/generic'

/** The bars of a code as a picture to be stretched, and how many narrow ones it is wide. */
export function barPicture(kind: 'EAN13' | 'EAN128', text: string) {
  const svg =
    kind === 'EAN13'
      ? ean13({ bcid: 'ean13', text, scale: 1 }, drawingSVG())
      : code128({ bcid: 'code128', text, scale: 1 }, drawingSVG())
  const [, width] = svg.match(/viewBox="0 0 (\d+)/)!
  return {
    href: `data:image/svg+xml,${encodeURIComponent(svg.replace('<svg ', '<svg preserveAspectRatio="none" '))}`,
    bars: Number(width),
  }
}
