import { storage } from '@/shell/storage'
import { $appUrl } from '@/common/request/appUrl'
import { post } from '@/common/request/request'
import { getBranchInfo, isMultiStore } from './scope'

/** A setting of the company, as the service keeps it. */
export interface AppParam {
  paramId?: string
  paramCode: string
  paramName: string
  paramValue: string
  /** 0 = on; only the on/off settings ask for it. */
  paramStatus: number
}

/** One setting out of the cache; null where the company has none, which has a meaning of its own. */
export function getSetParas(code: string): AppParam | null {
  return storage.get<AppParam[]>('setParasList')?.find(param => param.paramCode === code) ?? null
}

/** Whether an on/off setting is on; a missing one is off. */
export const isOn = (code: string) => getSetParas(code)?.paramStatus === 0

/** One of the "0,1,0" flags of a setting. */
export const flagOf = (code: string, position: number) =>
  getSetParas(code)?.paramValue.split(',')[position] === '1'

const ownStore = () => (isMultiStore() ? getBranchInfo().branchId : null)

/** Fetches the company's settings anew; the pages read them from the cache. Undefined when that failed. */
export async function refreshSettings(): Promise<AppParam[] | undefined> {
  const reply = await post<AppParam[]>($appUrl.URL_AppParam_List, { branchId: ownStore() })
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
  const flags = (known?.paramValue ?? '').split(',')
  const paramValue = [0, 1]
    .map(position => (position === firstSteps[step] || flags[position] === '1' ? '1' : '0'))
    .join()
  const reply = known
    ? await post($appUrl.URL_AppParam_Update, { paramId: known.paramId, paramValue, paramStatus: 0 })
    : await addSetting({ paramCode: 'Novice', paramName: '新手引导', paramValue })
  return { saved: reply.invStaus, isNew: !known }
}
