/*
 * Checks how `moveTo` sets a customer's address and coordinates.
 */
import { expect, test } from 'vitest'
import { moveTo } from './place'

// One customer moves three times: the empty address accepts coordinates, a real address replaces
// them, and the last move leaves it standing.
test('a place brings its address along, unless it is known by its coordinates alone', () => {
  const custom = { address: '', loti: null, lati: null }
  const here = { name: '', phone: null, lonlat: '121.47,31.29', address: '东经121.47000° 北纬31.29000°' }
  moveTo(custom, here)
  expect(custom).toEqual({ address: here.address, loti: '121.47', lati: '31.29' })
  moveTo(custom, { ...here, address: '江湾大道218号' })
  moveTo(custom, { ...here, lonlat: '121.5,31.3' })
  expect(custom).toEqual({ address: '江湾大道218号', loti: '121.5', lati: '31.3' })
})
