// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { saleFields, type FormField } from '@/common/trade/saleFields'
import { storage } from '@/shell/storage'
import { documentFrom } from '../copy'
import { saleCopy } from '../kinds/sale/copy'
import { useHiddenFields } from './hiddenFields'

test('a company hides all optional fields, but those that a copied bill has something in can still be changed', () => {
  const paramValue = Object.keys(saleFields)
    .map(() => 1)
    .join()
  storage.set('setParasList', [{ paramCode: 'Sale', paramStatus: 0, paramValue }])
  // The fee of 12 and the recipient's name count as something; a discount of 0 and a remark of
  // null do not, so those two stay hidden.
  const saved = { isWriteBack: 0, discountAmt: 0, otherFee: 12, sendName: '张三', remark: null }
  const doc = documentFrom(saleCopy, saved)
  const hides = useHiddenFields(doc, [])
  const shown = () => (Object.keys(saleFields) as FormField[]).filter(field => !hides(field))
  expect(shown()).toEqual(['otherFee', 'send'])
  // Emptied, the field stays where it is.
  doc.otherFee = ''
  // What the bill brought is gathered once, when useHiddenFields is called, so emptying the fee
  // later does not take it off that list.
  expect(shown()).toContain('otherFee')
})
