import { storage } from '@/shell/storage'
import { $appUrl } from '@/common/request/appUrl'
import { post } from '@/common/request/request'
import { settingOf, type RecordCode, type SettingName } from './companySettings'
import { getBranchInfo, isMultiStore } from './scope'

/** A setting of the company, as the service keeps it. */
export interface AppParam {
  paramId?: string
  paramCode: RecordCode
  paramName: string
  paramValue: string
  /** 0 = on; only the on/off settings ask for it. */
  paramStatus: number
}

/** One record out of the cache; null where the company has none, which has a meaning of its own. */
export function getSetParas(code: RecordCode): AppParam | null {
  return storage.get<AppParam[]>('setParasList')?.find(param => param.paramCode === code) ?? null
}

/** The "0,1,0" of a record that holds several settings, as a list. */
export const flagsIn = (code: RecordCode) => (getSetParas(code)?.paramValue ?? '').split(',')

/** What a setting is set to, as text; undefined where the company has not set it. */
export function settingValue(name: SettingName): string | undefined {
  const { shares } = settingOf(name)
  return shares ? flagsIn(shares[0])[shares[1]] : getSetParas(name)?.paramValue
}

/** Whether a setting is on; one that the company never touched is off. */
export function isOn(name: SettingName): boolean {
  return settingOf(name).shares ? settingValue(name) === '1' : getSetParas(name)?.paramStatus === 0
}

const ownStore = () => (isMultiStore() ? getBranchInfo().branchId : null)

/** Fetches the company's settings anew; the pages read them from the cache. Undefined when that failed. */
export async function refreshSettings(): Promise<AppParam[] | undefined> {
  const reply = await post($appUrl.URL_AppParam_List, { branchId: ownStore() })
  if (!reply.invStaus) return
  storage.set('setParasList', reply.returnData)
  return reply.returnData
}

type NewParam = Omit<AppParam, 'paramId' | 'paramStatus'>

export const addSetting = (param: NewParam) =>
  post($appUrl.URL_AppParam_Save, { ...param, paramStatus: 0, belongBranchId: ownStore() })

/** The company's first steps, as flags of the setting "Novice". */
export const firstSteps = { guideClosed: 0, industryChosen: 1 } as const

/** Notes that a first step is done; `isNew` tells whether the company had no such note yet. */
export async function finishFirstStep(step: keyof typeof firstSteps) {
  const known = getSetParas('Novice')
  const flags = flagsIn('Novice')
  const paramValue = [0, 1]
    .map(position => (position === firstSteps[step] || flags[position] === '1' ? '1' : '0'))
    .join()
  const reply = known
    ? await post($appUrl.URL_AppParam_Update, { paramId: known.paramId, paramValue, paramStatus: 0 })
    : await addSetting({ paramCode: 'Novice', paramName: '新手引导', paramValue })
  return { saved: reply.invStaus, isNew: !known }
}
