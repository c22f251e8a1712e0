/** Out of the picture for so long, a piece was put away; a blurred picture or a finger before the lens is shorter. */
const away = 500

/**
 * Tells pieces from pictures: a piece held before the camera is one, however long; the same code is another piece once
 * it was away. After each the camera rests for `pause` milliseconds, and whatever is held then comes after it.
 */
export class Pieces {
  /** When the pieces that were counted were seen last. */
  readonly #held = new Map<string, number>()
  #restsUntil = -Infinity

  /** The camera looks again after it was covered: what was held then may still be held. */
  resume(now: number, pause: number): void {
    for (const code of this.#held.keys()) this.#held.set(code, now + away)
    this.#restsUntil = now + pause
  }

  /** Whether the code in the picture is a piece that was not counted yet. */
  isNew(code: string, now: number, pause: number): boolean {
    const isHeld = now - (this.#held.get(code) ?? -Infinity) < away
    if (!isHeld) this.#held.delete(code)
    if (!isHeld && now < this.#restsUntil) return false
    this.#held.set(code, now)
    if (isHeld) return false
    this.#restsUntil = now + pause
    return true
  }
}
