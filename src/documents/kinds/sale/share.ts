/*
 * Lets the user send a sale to its customer, either as a link to a slip page or as a PDF that is
 * opened in the app first. The link carries only the ids of sale and company, with a short text
 * about the sale.
 */
import { shareLink } from '@/common/phone/share'
import { $businessType } from '@/common/trade/businessType'
import { year } from '@/common/values/filters'
import { fixed } from '@/common/values/numbers'
import { pdfOf, templatesOf } from '@/print/cloud'
import { chooseAction, hideLoading, showLoading } from '@/shell/feedback'
import { navigateTo } from '@/shell/pages'
import { storage } from '@/shell/storage'
import type { SavedSale } from './detail'

const ways = ['小票页面', 'PDF单据'] as const

/** A sale goes to its customer: as a page that he opens, or as a file. */
export async function shareSale(doc: SavedSale): Promise<void> {
  const way = await chooseAction(ways, '分享')
  if (way === 'PDF单据') await openPdf(doc)
  // Ends here after the PDF too, and for any answer that is not the slip page.
  if (way !== '小票页面') return
  const { saleId, saleCode, saleDate, customName, openAmt } = doc
  // A void sale owes nothing, so its state takes the place of the debt.
  const state = doc.isWriteBack ? '已作废' : `欠款:${fixed(openAmt)}`
  await shareLink(
    's.html',
    { saleId, companyId: storage.get('companyId') },
    {
      title: `${storage.get('companyName')}-${saleCode}`,
      text: `${customName}-${year(saleDate)}-${state}`,
    },
  )
}

async function openPdf(doc: SavedSale): Promise<void> {
  const { saleDate, saleCode, customName } = doc
  const templates = await templatesOf($businessType.Sale)
  const names = templates.map(({ tmpName }) => tmpName)
  // Asks only when there is a choice. A single template is taken at once; with none, the name is
  // undefined, nothing is found and the function ends quietly.
  const chosen = names.length > 1 ? await chooseAction(names, '选择PDF分享的尺寸') : names[0]
  const template = templates.find(({ tmpName }) => tmpName === chosen)
  if (!template) return
  showLoading('加载中...')
  const url = await pdfOf(template, doc, `${year(saleDate)}_${saleCode}`)
  hideLoading()
  // Without an address the user stays where he is.
  if (url) await navigateTo('/pages/common/pdf/pdf', { url, saleDate, customName })
}
