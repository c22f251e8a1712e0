import { isPrinterReady, sendToPrinter } from '@/common/phone/printer'
import { $appUrl } from '@/common/request/appUrl'
import { post } from '@/common/request/request'
import { settingValue } from '@/common/session/settings'
import { chooseAction, hideLoading, showLoading, toast } from '@/shell/feedback'
import { printInCloud, templatesOf } from './cloud'
import { choicesIn } from './slip/choices'
import { bytesOf } from './slip/escpos'
import { readySigns } from './slip/gbk'
import type { SlipKind } from './slip/kind'
import { paperSize } from './slip/sheets'
import { slipOf } from './slip/slip'

/** Prints the receipt of a document on the paired Bluetooth printer; true once it has taken all of it. */
async function printSlip<Doc>(kind: SlipKind<Doc>, doc: Doc): Promise<boolean> {
  if (!(await isPrinterReady())) return false
  showLoading('正在打印中...')
  try {
    const asked = post($appUrl.URL__PrintSetting_List, { type: 1, busiType: kind.busiType })
    readySigns()
    const reply = await asked
    if (!reply.invStaus) {
      toast('获取打印数据失败！')
      return false
    }
    const slip = slipOf(kind, doc, choicesIn(reply.returnData), paperSize())
    const isPrinted = await sendToPrinter(bytesOf(slip))
    if (isPrinted) toast('打印成功！')
    return isPrinted
  } finally {
    hideLoading()
  }
}

const byBluetooth = '蓝牙打印'

async function printAsChosen<Doc extends object>(kind: SlipKind<Doc>, doc: Doc): Promise<boolean> {
  const mode = settingValue('printDefault') ?? '0'
  if (mode === '0') return printSlip(kind, doc)
  const templates = await templatesOf(kind.busiType)
  const ways = templates.map(({ tmpName }) => tmpName)
  if (mode === '2') ways.unshift(byBluetooth)
  const way = mode === '2' || ways.length > 1 ? await chooseAction(ways, '选择打印方式') : ways[0]
  if (way === byBluetooth) return printSlip(kind, doc)
  const template = templates.find(({ tmpName }) => tmpName === way)
  if (template) await printInCloud(template, doc)
  return false
}

let isPrinting = false

/**
 * Prints a document the way that the company has chosen: a receipt at the counter, a page on a cloud printer, or
 * whichever the user wants; once, however often he taps. True when a receipt is out.
 */
export async function printDocument<Doc extends object>(kind: SlipKind<Doc>, doc: Doc): Promise<boolean> {
  if (isPrinting) return false
  isPrinting = true
  try {
    return await printAsChosen(kind, doc)
  } finally {
    isPrinting = false
  }
}
