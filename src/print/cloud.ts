import { $appUrl } from '@/common/request/appUrl'
import { post } from '@/common/request/request'
import { $businessType, type BusinessType } from '@/common/trade/businessType'
import { hideLoading, showLoading, toast } from '@/shell/feedback'

/** How a kind of document looks on paper that the service draws. */
export interface Template {
  templateId: string
  /** The kind by its name: "Sale". */
  busiType: string
  busiName: string
  tmpName: string
  /** The paper: "A4", "241*140". */
  tmpType: string
  relativePath: string
  /** 0: the user has it on. */
  status: number
}

export interface CloudPrinter {
  deviceId: string
  deviceCode: string
  deviceTypeName: string
  deviceType: number
  bindStatus: number
  /** 1: ready to print. */
  statusCode: number
  statusMsg: string
}

declare module '@/common/request/answers' {
  interface Answers {
    URL_CloudPrintSetting_List: CloudPrinter[]
    URL_UserPrinttemplate_List: Template[]
  }
}

/** The templates that the user has on for a kind of document. When there are none he reads why. */
export async function templatesOf(type: BusinessType): Promise<Template[]> {
  const reply = await post($appUrl.URL_UserPrinttemplate_List, {
    busiType: Object.entries($businessType).find(([, number]) => number === type)![0],
    status: 0,
  })
  if (!reply.invStaus) toast(reply.invMessage ?? '')
  else if (!reply.returnData.length) toast('模板已全部关闭！请前往启用模板')
  return reply.invStaus ? reply.returnData : []
}

/** Has the service draw a saved document, and answers the address of the PDF. */
export async function pdfOf(template: Template, doc: object, name?: string): Promise<string | undefined> {
  const reply = await post($appUrl.URL_CloudPrintBill_GenHtmlOrPdf, {
    printTemplateFilePath: template.relativePath,
    printType: 1,
    printData: JSON.stringify(doc),
    selfDefinePath: name,
  })
  if (reply.invStaus) return `${reply.ossPrefix}/${reply.returnData}`
  toast(reply.invMessage ?? '')
}

/** The first printer that is online; when there is none the user reads why. */
async function findPrinter(): Promise<CloudPrinter | undefined> {
  const reply = await post($appUrl.URL_CloudPrintSetting_List)
  if (!reply.invStaus) return void toast(reply.invMessage ?? '')
  const ready = reply.returnData.find(({ statusCode }) => statusCode === 1)
  if (!ready) toast(reply.returnData[0]?.statusMsg ?? '未绑定任何云打印！')
  return ready
}

/** Width and height of the paper in millimetres; without a height it is as long as the document. */
type PaperSize = [width: number | null, height: number | null]
const papers: Record<string, PaperSize> = {
  '241*140': [241, 140],
  '241*93': [241, null],
  '190*130': [190, null],
  A4: [217, null],
}

/** Prints a file that the service has drawn on one of the company's cloud printers, and tells what came of it. */
export async function printFile(url: string, [paperWidth, paperHeight]: PaperSize = [null, null]) {
  showLoading('正在打印')
  const printer = await findPrinter()
  if (printer) {
    const reply = await post($appUrl.URL_CloudPrintSetting_PrintFileByUrl, {
      deviceId: printer.deviceId,
      url,
      fileType: 1,
      paperWidth,
      paperHeight,
      paperType: 3,
      timeOut: null,
    })
    toast((reply.invStaus ? reply.returnData : reply.invMessage) ?? '')
  }
  hideLoading()
}

/** The same for a saved document, as the template draws it. */
export async function printInCloud(template: Template, doc: object): Promise<void> {
  showLoading('正在打印')
  const url = await pdfOf(template, doc)
  if (url) await printFile(url, papers[template.tmpType])
  hideLoading()
}
