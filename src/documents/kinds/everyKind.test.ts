// @vitest-environment happy-dom
import { beforeEach, expect, test } from 'vitest'
import { openDocument } from '@/common/trade/businessType'
import { getCurrentPages, reLaunch } from '@/shell/pages'
import { storage } from '@/shell/storage'
import type { DocumentKind } from '../kind'

const files = import.meta.glob('../../pages/**/*.vue')
const modules = import.meta.glob<object>('./*/index.ts', { eager: true })
const isKind = (value: unknown): value is DocumentKind =>
  typeof value === 'object' && value !== null && 'routes' in value && 'busiType' in value
const kinds = Object.values(modules).flatMap(module => Object.values(module).filter(isKind))

beforeEach(() => storage.set('isAdmin', 1))

/** A page that is missing would open nothing, and nobody would see why. */
test('every kind of document has the pages that it names, and one that opens it out of its list', async () => {
  const routes = kinds.flatMap(kind => Object.values(kind.routes))
  expect(routes.filter(route => !files[`../..${route}.vue`])).toEqual([])
  for (const { busiType, title } of kinds) {
    await reLaunch('/pages/home/my/my')
    openDocument(busiType, 'x')
    await expect.poll(() => getCurrentPages().length, { message: title }).toBe(2)
  }
})
