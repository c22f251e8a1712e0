import { $appUrl } from '@/common/request/appUrl'
import { post } from '@/common/request/request'
import { printDocument } from '@/print/printDocument'
import { toast } from '@/shell/feedback'
import type { SavedSale } from './detail'
import { shareSale } from './share'
import { saleSlip } from './slip'

/** What can be done with a sale of which only the id is known, such as one that was just saved. */
const withSale = (act: (doc: SavedSale) => unknown) => async (saleId: string) => {
  const reply = await post<SavedSale>($appUrl.URL_Sale_Detail, { saleId })
  if (reply.invStaus) await act(reply.returnData)
  else toast(reply.invMessage || '获取销售单详情失败！')
}

export const printSavedSale = withSale(doc => printDocument(saleSlip, doc))
export const shareSavedSale = withSale(shareSale)
