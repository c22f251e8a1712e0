import { expect, test } from 'vitest'
import { testCompany } from '../testing.ts'

test('a setting saved twice is one record, and only the newest value counts', () => {
  const { ask } = testCompany()
  ask('AppParam/Save', { paramCode: 'SaleTax', paramName: '销售税率', paramValue: '0', paramStatus: 1 })
  ask('AppParam/Save', { paramCode: 'SaleTax', paramName: '销售税率', paramValue: '13', paramStatus: 0 })
  expect(ask('AppParam/List')).toMatchObject([{ paramCode: 'SaleTax', paramValue: '13', paramStatus: 0 }])
  // Another phone knows of no rate yet, and turns the tax on, too.
  ask('AppParam/Save', { paramCode: 'SaleTax', paramName: '销售税率', paramValue: '0', paramStatus: 0 })
  const [{ paramId, paramValue }] = ask('AppParam/List')
  expect(paramValue).toBe('13')
  ask('AppParam/Update', { paramId, paramValue: '0', paramStatus: 0 })
  expect(ask('AppParam/List')).toMatchObject([{ paramValue: '0' }])
})

test('two phones that turn two flags of one list at the same moment both keep theirs', () => {
  const { ask } = testCompany()
  const value = () => ask('AppParam/Detail', { paramCode: 'setExamine' }).paramValue
  // Neither phone knows of a list yet, and each sends the whole of its own.
  ask('AppParam/Save', { paramCode: 'setExamine', paramValue: '1,0,0,0,0,0', place: 0 })
  ask('AppParam/Save', { paramCode: 'setExamine', paramValue: '0,0,1,0,0,0', place: 2 })
  expect(value()).toBe('1,0,1,0,0,0')

  const { paramId } = ask('AppParam/Detail', { paramCode: 'setExamine' })
  ask('AppParam/Update', { paramId, paramValue: '0,0,1,0,0,0', place: 0 })
  ask('AppParam/Update', { paramId, paramValue: '1,0,1,2,0,0', place: 3 })
  expect(value()).toBe('0,0,1,2,0,0')
})
