import { toast } from '@/shell/feedback'
import { storage } from '@/shell/storage'
import { $appUrl } from '@/common/request/appUrl'
import { post } from '@/common/request/request'
import { flagRecords, settingOf, type RecordCode, type SettingName } from './companySettings'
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

/** Turns one of the settings that share a record, which is read anew first: another phone may have turned its neighbour. */
export async function turnSetting(name: SettingName, on: boolean): Promise<boolean> {
  const [record, place] = settingOf(name).shares!
  const isFresh = await refreshSettings()
  const known = getSetParas(record)
  const flags = flagsIn(record)
  const { name: paramName, places } = flagRecords[record]
  const paramValue = Array.from({ length: Math.max(places, flags.length) }, (_, i) =>
    i === place ? Number(on) : flags[i] || 0,
  ).join()
  const reply = !isFresh
    ? { invStaus: false }
    : known
      ? await post($appUrl.URL_AppParam_Update, { paramId: known.paramId, paramValue, paramStatus: 0 })
      : await addSetting({ paramCode: record, paramName, paramValue })
  if (reply.invStaus) await refreshSettings()
  const done = known ? '修改' : '保存'
  toast(reply.invStaus ? `${done}成功` : `${done}设置失败`)
  return reply.invStaus
}
