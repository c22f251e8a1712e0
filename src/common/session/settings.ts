import { ref } from 'vue'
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

declare module '@/common/request/answers' {
  interface Answers {
    URL_AppParam_List: AppParam[]
  }
}

/** Whatever shows a setting follows when the settings come anew. */
const timesFetched = ref(0)

/** One record out of the cache; null where the company has none, which has a meaning of its own. */
export function getSetParas(code: RecordCode): AppParam | null {
  void timesFetched.value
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

/** Whether the company has a record of it already. */
export const isSet = (name: SettingName) => getSetParas(settingOf(name).shares?.[0] ?? name) !== null

const ownStore = () => (isMultiStore() ? getBranchInfo().branchId : null)

/** Fetches the company's settings anew; the pages read them from the cache. Undefined when that failed. */
export async function refreshSettings(): Promise<AppParam[] | undefined> {
  const reply = await post($appUrl.URL_AppParam_List, { branchId: ownStore() })
  if (!reply.invStaus) return
  storage.set('setParasList', reply.returnData)
  timesFetched.value++
  return reply.returnData
}

interface Change extends Omit<AppParam, 'paramValue' | 'paramStatus'> {
  paramValue?: string
  paramStatus?: number
  /** The value that the user began with, where that is not the one in the cache. */
  begun?: string
}

/** The value as this phone knows it, with "0" for each place that was never set. */
const knownValue = (code: RecordCode, places: number) =>
  Array.from({ length: places }, (_, place) => flagsIn(code)[place] || '0').join()

/** Lists that were sent without an answer: each may be what the company has by now. */
const unanswered = new Map<RecordCode, string[]>()

/** What a list was like before, so that every place counts as changed that may be another one there. */
const formerList = (now: string, ...before: string[]) =>
  now
    .split(',')
    .map((value, place) => before.map(list => list.split(',')[place]).findLast(old => old !== value) ?? value)
    .join()

/**
 * Changes a record of the company, or makes it the first time; `isNew` tells which. A value left out stays as it is, and so
 * does what another phone changed in a list: the list goes with what it was like before.
 */
export async function writeSetting({ paramCode, paramName, begun, ...change }: Change) {
  const known = getSetParas(paramCode)
  const { paramValue } = change
  const lost = unanswered.get(paramCode) ?? []
  const before = paramValue !== undefined && {
    paramValue: formerList(paramValue, begun ?? knownValue(paramCode, paramValue.split(',').length), ...lost),
  }
  const reply = known
    ? await post($appUrl.URL_AppParam_Update, {
        paramId: known.paramId,
        paramStatus: 0,
        ...change,
        ...(before && { before }),
      })
    : await post($appUrl.URL_AppParam_Save, {
        paramCode,
        paramName,
        paramStatus: 0,
        paramValue: '0',
        belongBranchId: ownStore(),
        ...change,
        before: before || { paramValue: '0' },
      })
  if (reply.invStaus) unanswered.delete(paramCode)
  else if (reply.isUnanswered && paramValue !== undefined) unanswered.set(paramCode, [...lost, paramValue])
  return { saved: reply.invStaus, isNew: !known }
}

/** The company's first steps, as flags of the setting "Novice". */
export const firstSteps = { guideClosed: 0, industryChosen: 1 } as const

/** The list of a record with one place of it set anew. */
const placed = (code: RecordCode, places: number, place: number, value: string) => ({
  paramValue: knownValue(code, places)
    .split(',')
    .map((known, at) => (at === place ? value : known))
    .join(),
})

/** Notes that a first step is done; `isNew` tells whether the company had no such note yet. */
export const finishFirstStep = (step: keyof typeof firstSteps) =>
  writeSetting({ paramCode: 'Novice', paramName: '新手引导', ...placed('Novice', 2, firstSteps[step], '1') })

/** How a change is told; "保存" or "修改" goes before it. */
const changeTexts = { done: '成功', failed: '设置失败' }

/**
 * Turns a setting on or off, or sets it to a value, for the whole company. False when it was refused; the user is told
 * either way.
 */
export async function changeSetting(name: SettingName, value: boolean | string, texts = changeTexts) {
  const { title, shares } = settingOf(name)
  const paramStatus = value === false ? 1 : 0
  const { saved, isNew } = await writeSetting(
    shares
      ? inRecord(...shares, typeof value === 'string' ? value : String(Number(value)), paramStatus)
      : {
          paramCode: name,
          paramName: title,
          paramStatus,
          ...(typeof value === 'string' && { paramValue: value }),
        },
  )
  toast(`${isNew ? '保存' : '修改'}${saved ? texts.done : texts.failed}`)
  if (saved) await refreshSettings()
  return saved
}

function inRecord(code: keyof typeof flagRecords, place: number, value: string, status: number): Change {
  const { name, places, isAlwaysOn } = flagRecords[code]
  return {
    paramCode: code,
    paramName: name,
    paramStatus: isAlwaysOn ? 0 : status,
    ...placed(code, Math.max(places, place + 1), place, value),
  }
}
