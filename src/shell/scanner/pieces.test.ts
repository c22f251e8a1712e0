/*
 * Plays films of camera pictures to `Pieces` and checks at which pictures it counts a piece. In a
 * film each letter is one picture with that code and a dot is one without. The last test covers
 * `resume`, where the clock jumps and what was held must stay counted.
 */
import { expect, test } from 'vitest'
import { Pieces } from './pieces'

/** What the camera sees, every 100 ms if not said otherwise, and after how many of these pictures a piece was counted. */
test.each<[string, string[], number[], number?]>([
  ['a piece held for three seconds counts once', ['a'.repeat(30)], [0]],
  ['put away and held again, it counts again', ['a'.repeat(12), '.'.repeat(6), 'aaa'], [0, 18]],
  ['a few blurred pictures do not count it again', ['a'.repeat(15), '...', 'aaaa', '..', 'aaaaa'], [0]],
  ['the next piece waits until the camera has rested', ['aaa', '.', 'b'.repeat(15)], [0, 15]],
  ['the same goods, changed in the rest, count after it', ['aa', '......', 'a'.repeat(12)], [0, 15]],
  ['two codes in one picture count once each', ['ab'.repeat(20)], [0, 15]],
  ['a slow phone counts it once, too', ['aaaa', '.', 'aaaa'], [0], 700],
  ['and the next one', ['aaa', '..', 'aaa'], [0, 5], 700],
])('%s', (_, film, counted, every = 100) => {
  const pieces = new Pieces()
  // The dots become blanks and are trimmed only after the split, so that a picture without a code
  // keeps its place and its time.
  const codes = [...film.join('').replaceAll('.', ' ')].map(code => code.trim())
  // With a pause of 1500 and a picture every 100 ms, no second piece can count before index 15.
  expect(codes.flatMap((code, i) => (pieces.isNew(code, i * every, 1500) ? [i] : []))).toEqual(counted)
})

test('goods that sent the user to another page are not counted again when he comes back with them', () => {
  const pieces = new Pieces()
  expect(pieces.isNew('a', 0, 1500)).toBe(true)
  // The rest now lasts until 11000, so `b` at 13400 counts, though `a` is still held.
  pieces.resume(9000, 2000)
  const seen = Array.from({ length: 40 }, (_, i) => pieces.isNew('a', 9300 + i * 100, 2000))
  expect(seen).not.toContain(true)
  expect(pieces.isNew('b', 13_400, 2000)).toBe(true)
})
