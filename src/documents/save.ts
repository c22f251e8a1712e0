import { markChanged } from '@/common/page/refreshFlag'
import { post } from '@/common/request/request'
import type { Annex } from '@/common/request/upload'
import { isOn } from '@/common/session/settings'
import { hideLoading, showLoading, toast } from '@/shell/feedback'
import { reLaunch, redirectTo } from '@/shell/pages'
import { saveBody } from './body'
import type { OpenDocument } from './document'

/**
 * Saves an open document: the kind's checks, the pictures, then the document itself, once. Whatever says no leaves the
 * page as it was.
 */
export async function saveDocument(
  doc: OpenDocument,
  button: object,
  upload: () => Promise<Annex[]>,
): Promise<void> {
  const { kind } = doc
  for (const check of kind.checks) if (!(await check(doc))) return
  showLoading('正在保存！')
  try {
    const reply = await post<string>(kind.save, saveBody(doc, button, await upload()))
    if (!reply.invStaus) return toast(reply.invMessage || '保存失败')
    if (kind.flag) markChanged(kind.flag)
    const { result, list } = kind.routes
    if (result && isOn('ShowResults')) return await reLaunch(result, { [kind.names.id]: reply.returnData })
    toast('保存成功')
    await redirectTo(list)
  } finally {
    hideLoading()
  }
}
