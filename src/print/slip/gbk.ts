const [firstLead, firstTrail, trails] = [0x81, 0x40, 190]
const notTrail = 0x7f

/** Every character that takes two bytes in receipt printers, in the order of its bytes: the platform knows them all. */
function decodeAll(): string {
  const pairs = new Uint8Array(126 * trails * 2)
  let length = 0
  for (let lead = firstLead; lead < 0xff; lead++)
    for (let trail = firstTrail; trail < 0xff; trail++)
      if (trail !== notTrail) {
        pairs[length++] = lead
        pairs[length++] = trail
      }
  return new TextDecoder('gbk').decode(pairs)
}

let all = ''
const places = new Map<string, number>()

/** Takes a moment the first time: best while something else is waited for. */
export function readySigns(): void {
  all ||= decodeAll()
}

/** Where a character stands among them; -1 if printers lack it. */
function placeOf(character: string): number {
  readySigns()
  let place = places.get(character)
  if (place === undefined) places.set(character, (place = all.indexOf(character === '¥' ? '￥' : character)))
  return place
}

/**
 * A text as the printer can show it: "²" becomes "2", what it has no sign for "？". Control characters, which it would
 * take for commands, are dropped.
 */
export const printable = (text: string) =>
  text.replace(/[^ -~]/gu, character => {
    if (placeOf(character) >= 0) return character
    if (/[\p{C}\p{M}]/u.test(character)) return ''
    const plain = character.normalize('NFKC')
    return /^[ -~]+$/.test(plain) || placeOf(plain) >= 0 ? plain : '？'
  })

/** Adds the bytes of a printable text. */
export function encode(text: string, bytes: number[]): void {
  for (const character of text) {
    const code = character.charCodeAt(0)
    if (code < 0x80) {
      bytes.push(code)
      continue
    }
    const place = placeOf(character)
    const trail = firstTrail + (place % trails)
    bytes.push(firstLead + Math.floor(place / trails), trail < notTrail ? trail : trail + 1)
  }
}
