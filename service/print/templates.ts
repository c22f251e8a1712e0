import { signedIn, writing, type Actions, type Call } from '../action.ts'
import { kinds } from '../documents/kinds/index.ts'
import { newLink } from '../links/link.ts'
import { knownRecord } from '../masterRecords.ts'
import { Refusal, refuseIf } from '../refusal.ts'
import { documentToHandOut } from '../documents/paper.ts'
import { sql } from '../sql.ts'
import { fileName } from './sheetFiles.ts'

/** The kinds of document that are printed, by the names that the app asks for, in the order of the settings page. */
const printed: Record<string, string> = {
  Sale: '销售单',
  SaleOffer: '预售单',
  SaleReturn: '销售退货单',
  Buy: '进货单',
  BuyReturn: '进货退货单',
  CustomReceive: '收款单',
  SupplierPay: '付款单',
}

/** Whose templates the caller asks for: his own, or as the main account those of his staff. */
function ownerOf(call: Call, userId: string): string {
  const { user } = call
  if (!userId || userId === user.userId) return user.userId
  refuseIf(!user.isAdmin, '无此操作权限')
  return knownRecord(call, 'User', userId).userId
}

/**
 * How documents look on A4 paper. Everybody has one template for each kind, and may switch it off; a template is named
 * by its kind and whose it is.
 */
export const templates: Actions = {
  'UserPrinttemplate/List': signedIn(call => {
    const { db, body } = call
    const userId = ownerOf(call, body.text('queryUserId'))
    const off = db.all(sql`SELECT kind FROM TemplateOff WHERE userId = ${userId}`).map(({ kind }) => kind)
    const [busiType, status] = [body.text('busiType'), body.number('status')]
    return Object.entries(printed)
      .map(([kind, busiName]) => ({
        templateId: `${kind}.${userId}`,
        busiType: kind,
        busiName,
        tmpName: `${busiName} A4`,
        tmpType: 'A4',
        relativePath: kind,
        status: off.includes(kind) ? 1 : 0,
      }))
      .filter(template => !busiType || template.busiType === busiType)
      .filter(template => status === null || template.status === status)
  }),

  'UserPrinttemplate/Setting': writing.signedIn(call => {
    const { db, body } = call
    const [kind = '', owner = ''] = body.text('templateId').split('.')
    refuseIf(!Object.hasOwn(printed, kind) || !owner, '打印模板不存在')
    const userId = ownerOf(call, owner)
    db.run(sql`DELETE FROM TemplateOff WHERE userId = ${userId} AND kind = ${kind}`)
    if (body.flag('status')) db.insert('TemplateOff', { userId, kind })
  }),

  /**
   * Answers where the document can be read as a PDF. Of what the app sends only the kind and the id count: what is
   * printed is the document as it was saved.
   */
  'CloudPrintBill/GenHtmlOrPdf': writing.signedIn(call => {
    const { body } = call
    const name = body.text('printTemplateFilePath')
    const kind = Object.hasOwn(printed, name) && kinds.find(kind => kind.name === name)
    if (!kind) throw new Refusal('打印模板不存在')
    const docId = documentToHandOut(call, kind.type, idIn(body.text('printData', 2_000_000), kind.id))
    const title = fileName(body.text('selfDefinePath')) || printed[name]
    return `pdf/${newLink(call, docId)}/${title}.pdf`
  }),
}

function idIn(document: string, id: string): string {
  try {
    return String(JSON.parse(document)[id])
  } catch {
    throw new Refusal('单据内容不正确')
  }
}
