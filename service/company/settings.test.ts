import { expect, test } from 'vitest'
import { testCompany } from '../testing.ts'

test('a setting saved twice is one record, and only the newest value counts', () => {
  const { ask } = testCompany()
  ask('AppParam/Save', { paramCode: 'SaleTax', paramName: '销售税率', paramValue: '0', paramStatus: 1 })
  ask('AppParam/Save', { paramCode: 'SaleTax', paramName: '销售税率', paramValue: '13', paramStatus: 0 })
  expect(ask('AppParam/List')).toMatchObject([{ paramCode: 'SaleTax', paramValue: '13', paramStatus: 0 }])
})
