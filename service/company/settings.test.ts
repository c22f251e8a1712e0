import { expect, test } from 'vitest'
import { testCompany } from '../testing.ts'

test('a setting saved twice is one record, and only the newest value counts', () => {
  const { ask } = testCompany()
  ask('AppParam/Save', { paramCode: 'SaleTax', paramName: '销售税率', paramValue: '0', paramStatus: 1 })
  ask('AppParam/Save', { paramCode: 'SaleTax', paramName: '销售税率', paramValue: '13', paramStatus: 0 })
  expect(ask('AppParam/List')).toMatchObject([{ paramCode: 'SaleTax', paramValue: '13', paramStatus: 0 }])
  // Another phone knows of no rate yet, and turns the tax on, too.
  ask('AppParam/Save', { paramCode: 'SaleTax', paramValue: '0', paramStatus: 0, before: { paramValue: '0' } })
  const [{ paramId, paramValue }] = ask('AppParam/List')
  expect(paramValue).toBe('13')
  ask('AppParam/Update', { paramId, paramValue: '0', paramStatus: 0 })
  expect(ask('AppParam/List')).toMatchObject([{ paramValue: '0' }])
})

test('two phones that change one list at the same moment both keep what they changed', () => {
  const { ask } = testCompany()
  const change = (paramCode: string, before: string, paramValue: string) => {
    const { paramId } = ask('AppParam/Detail', { paramCode }) ?? {}
    ask(paramId ? 'AppParam/Update' : 'AppParam/Save', {
      paramId,
      paramCode,
      paramValue,
      before: { paramValue: before },
    })
    return ask('AppParam/Detail', { paramCode }).paramValue
  }
  const none = '0,0,0,0,0,0'
  // Neither phone knows of a list yet, and each sends the whole of its own.
  change('setExamine', none, '1,0,0,0,0,0')
  expect(change('setExamine', none, '0,0,1,0,0,0')).toBe('1,0,1,0,0,0')
  expect(change('setExamine', '1,0,0,0,0,0', '0,0,0,2,0,0')).toBe('0,0,1,2,0,0')
  // One of them has a newer app, with a further place.
  change('setExamine', '0,0,1,2,0,0,0', '0,0,1,2,0,0,1')
  expect(change('setExamine', '0,0,1,2,0,0', '1,0,1,2,0,0')).toBe('1,0,1,2,0,0,1')

  change('Menu', '', '1;2;3')
  change('Menu', '1;2;3', '1;3')
  expect(change('Menu', '1;2;3', '3;1;2;4')).toBe('3;1;4')
})
