import { reactive } from 'vue'
import { post, type ReplyEnvelope } from '@/common/request/request'
import { changesOf, unsure } from '@/common/values/lists'
import { UUID } from '@/common/values/uuid'
import { toast, whileSaving } from '@/shell/feedback'
import { markChanged, type RefreshFlag } from './refreshFlag'
import { refuse } from './refuse'

interface Kept<Fields> {
  /** What the service calls a known record by, and its paths for a new one and for a known one, if those can be opened. */
  id: string
  save: string
  update?: string
  /** The lists that show it, unless they load anew whenever they are shown. */
  flag?: RefreshFlag
  /** The first field that is at fault, and why. */
  refuses?: (fields: Fields) => [field: string, text: string] | false | undefined
  /**
   * The fields as the service takes them, where that is not as they stand here: all of them, or those that were changed.
   * The whole form comes along for what is only understood together.
   */
  sends?: (fields: Partial<Fields>, form: Fields) => object
  /** What is said afterwards. */
  done?: (isNew: boolean) => string
  failed?: (why?: string) => string
  /** Awaited before the form is done with. */
  saved?: (reply: string) => unknown
}

/** Nothing: the user went back when he was asked about it. */
type More = object | undefined

export interface RecordForm<Fields> {
  /** For a form in a sheet: whether it is open. */
  show: boolean
  isBusy: boolean
  isNew: boolean
  fields: Fields
  /** Shows a known record, or a new one that may begin with something. */
  open: (record?: object) => void
  hasChanged: () => boolean
  /** A try to save it got no answer. */
  mayBeThere: boolean
  /** False: something is missing, and the user is told. */
  isComplete: () => boolean
  /** `more` goes along with what stands on the form, such as pictures that are sent first; without it nothing is saved. */
  save: (more?: () => More | Promise<More>) => Promise<boolean>
}

/**
 * The form of a record. A new one is sent whole, by an id that it gets here: whatever was changed when it is sent again
 * for want of an answer, it is the same one. A known one is sent with nothing but what was changed on the form since it
 * was opened: the rest may have been changed on another phone meanwhile, and stays. It goes with what stood there
 * before, so that of a list, too, only what was ticked or taken away here is different then.
 *
 *   const unit = useRecordForm({ unitName: '', isDecimal: 0 }, {
 *     id: 'unitId', save: $appUrl.URL_Unit_Save, update: $appUrl.URL_Unit_Update,
 *     refuses: ({ unitName }) => !unitName && ['unitName', '请输入单位名称'],
 *     saved: () => void units.refresh(),
 *   })
 *   unit.open(row)
 *
 *   <kvo-form v-model:show="unit.show" :title="unit.isNew ? '新增' : '编辑'" :save="unit.save">
 *     <van-field v-model="unit.fields.unitName" name="unitName" label="单位名称" required />
 *   </kvo-form>
 */
export function useRecordForm<Fields extends object>(blank: Fields, kept: Kept<Fields>): RecordForm<Fields> {
  const {
    id,
    refuses,
    sends = fields => fields,
    done = () => '保存成功',
    failed = why => why || '保存失败！',
  } = kept
  let before: Partial<Fields> = { ...blank }
  let recordId: unknown
  let formId = ''
  const form = reactive({
    show: false,
    isBusy: false,
    isNew: true,
    mayBeThere: false,
    fields: { ...blank },
    open,
    hasChanged,
    isComplete,
    save,
  }) as RecordForm<Fields>

  function open(record: object = {}) {
    const known = record as Partial<Fields> & Record<string, unknown>
    const names = Object.keys(blank) as (keyof Fields)[]
    before = Object.fromEntries(names.map(name => [name, known[name] ?? blank[name]])) as Fields
    recordId = known[id]
    formId = UUID()
    Object.assign(form, { show: true, isNew: !recordId, mayBeThere: false, fields: { ...before } })
  }

  function hasChanged() {
    return Object.keys(changesOf(before, form.fields)).length > 0
  }

  function isComplete(): boolean {
    const fault = refuses?.(form.fields)
    return !fault || refuse(...fault)
  }

  function changes() {
    const changed = changesOf(before, form.fields)
    const former = Object.entries(before).filter(([name]) => name in changed)
    return {
      ...sends(changed, form.fields),
      before: sends(Object.fromEntries(former) as Partial<Fields>, form.fields),
    }
  }

  async function save(more?: () => More | Promise<More>): Promise<boolean> {
    if (!isComplete()) return false
    form.isBusy = true
    return whileSaving(() => send(more)).finally(() => (form.isBusy = false))
  }

  async function send(more: () => More | Promise<More> = () => ({})): Promise<boolean> {
    const { isNew } = form
    const [opened, sent] = [before, { ...form.fields }]
    const said = isNew ? { formId, ...sends(sent, sent) } : { [id]: recordId, ...changes() }
    const added = await more()
    if (!added) return false
    const reply: ReplyEnvelope<string> = await post(isNew ? kept.save : kept.update!, { ...said, ...added })
    if (kept.flag && (reply.invStaus || reply.isUnanswered)) markChanged(kept.flag)
    if (reply.invStaus) await kept.saved?.(reply.returnData)
    if (reply.invStaus) toast(done(isNew))
    else if (reply.isUnanswered) {
      form.mayBeThere = true
      // The next record may stand in the sheet by now.
      if (before === opened) before = unsure(before, sent)
    }
    return reply.invStaus || refuse(reply.invField, failed(reply.invMessage))
  }

  return form
}
