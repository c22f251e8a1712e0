/** Out of the picture for so long, a piece was put away; a blurred picture or a finger before the lens is shorter. */
const away = 500
/** A slow phone sees less than two pictures in that time, and one without the code may just be blurred. */
const missing = 2

/**
 * Tells pieces from pictures: a piece held before the camera is one, however long; the same code is another piece once
 * it was away. After each the camera rests for `pause` milliseconds, and whatever is held then comes after it.
 */
export class Pieces {
  /** The pieces that were counted: when they were seen last, and how many pictures went by without them since. */
  readonly #held = new Map<string, { seen: number; missed: number }>()
  #restsUntil = -Infinity

  /** The camera looks again after it was covered: what was held then may still be held. */
  resume(now: number, pause: number): void {
    for (const code of this.#held.keys()) this.#held.set(code, { seen: now + away, missed: 0 })
    this.#restsUntil = now + pause
  }

  /** Takes the next picture, and says whether the code in it is a piece that was not counted yet; most have none. */
  isNew(code: string, now: number, pause: number): boolean {
    for (const [other, piece] of this.#held)
      if (other !== code && ++piece.missed >= missing && now - piece.seen >= away) this.#held.delete(other)
    const isHeld = this.#held.has(code)
    if (!code || (!isHeld && now < this.#restsUntil)) return false
    this.#held.set(code, { seen: now, missed: 0 })
    if (isHeld) return false
    this.#restsUntil = now + pause
    return true
  }
}
