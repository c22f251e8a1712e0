import { randomUUID } from 'node:crypto'
import { mkdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { signedIn, writing, type Actions, type Call } from '../action.ts'
import { orRefuse, Refusal, refuseIf } from '../refusal.ts'
import { raw, sql } from '../sql.ts'
import { now } from '../time.ts'
import { fileName, sheetBehind } from './sheetFiles.ts'

/**
 * Printers that the service drives. No maker's printing service is connected yet: a printer is a folder beside the data,
 * and takes what it is to print as PDF files.
 */
const folderOf = ({ folder }: Call, deviceCode: string) => join(folder, 'cloud-printer', deviceCode)

const ownPrinter = ({ db, user, body }: Call, field: 'deviceId' | 'deviceCode') =>
  orRefuse(
    db.one(
      sql`SELECT deviceId, deviceCode FROM CloudPrinter
        WHERE ${raw(field)} = ${body.text(field)} AND companyId = ${user.companyId}`,
    ),
    '打印机不存在',
  )

function print(call: Call): string {
  const { deviceCode } = ownPrinter(call, 'deviceId')
  const [, code = '', name = ''] = /\/pdf\/([\w-]+)\/([^/]+)\.pdf$/.exec(call.body.text('url')) ?? []
  const file = sheetBehind(call.db, code)
  if (!file) throw new Refusal('打印文件不存在')
  const folder = folderOf(call, deviceCode)
  mkdirSync(folder, { recursive: true })
  // The same document may be printed twice within a second.
  const title = fileName(`${now()}_${name}_${randomUUID().slice(0, 4)}`)
  writeFileSync(join(folder, `${title}.pdf`), file)
  return '未接入云打印服务，单据已存入打印目录'
}

export const cloudPrinters: Actions = {
  'CloudPrintSetting/List': signedIn(({ db, user }) =>
    db.all(
      sql`SELECT deviceId, deviceCode, '打印目录' AS deviceTypeName, 0 AS deviceType, 1 AS bindStatus, 1 AS statusCode,
        '正常在线' AS statusMsg FROM CloudPrinter WHERE companyId = ${user.companyId} ORDER BY sort`,
    ),
  ),

  /** The number and the check code of a printer come as one text: "58200017_a7k2". */
  'CloudPrintSetting/BindCloudPrintDevice': writing.mainOnly(({ db, user, body }) => {
    const deviceCode = body.text('deviceCodes', 100).replace(/_[^_]*$/, '')
    refuseIf(!/^[\w-]{1,50}$/.test(deviceCode), '打印机编号只能是字母和数字')
    const known = db.one(sql`SELECT companyId FROM CloudPrinter WHERE deviceCode = ${deviceCode}`)
    refuseIf(known, known?.companyId === user.companyId ? '此打印机已绑定' : '已绑定到其他商户')
    db.insert('CloudPrinter', { deviceId: randomUUID(), companyId: user.companyId, deviceCode })
    return '绑定成功'
  }),

  'CloudPrintSetting/CheckCloudPrintDeviceState': signedIn(call => {
    ownPrinter(call, 'deviceCode')
    return '正常在线'
  }),

  'CloudPrintSetting/UnBindCloudPrintDevice': writing.mainOnly(call => {
    call.db.run(sql`DELETE FROM CloudPrinter WHERE deviceId = ${ownPrinter(call, 'deviceCode').deviceId}`)
    return '解绑成功'
  }),

  'CloudPrintSetting/PrintFileByUrl': writing.signedIn(print),
  'CloudPrintSetting/PrintHtmlToPic': writing.signedIn(print),
}
