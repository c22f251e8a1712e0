import type { Combo, MonthOfDebt, SkuLocation, SkuStock } from './publicRequest'
import type { PageResult } from './request'

/**
 * What the actions answer, by the key of their path: `post` brings it without being told. A room that has a name for
 * what it is answered says so beside that type (`declare module`); lists and details know their rows from their
 * definitions.
 */
export interface Answers {
  Activity_PageQuery: PageResult<{ activityImage: string; image: string }>
  URL__PrintSetting_List: { code: string; value: string }[]
  URL__Product_MainPicture: { skuId: string; mainPictureURL: string | null }[]
  URL__ShortUrl_GenCode: string
  URL_Billno_Generator: string
  URL_CloudPrintBill_GenHtmlOrPdf: string
  URL_CloudPrintSetting_BindCloudPrintDevice: string
  URL_CloudPrintSetting_CheckCloudPrintDeviceState: string
  URL_CloudPrintSetting_PrintFileByUrl: string
  URL_CloudPrintSetting_PrintHtmlToPic: string
  URL_CloudPrintSetting_UnBindCloudPrintDevice: string
  URL_CustomReceivable_Reconciliation: {
    arrearsMonthList: MonthOfDebt[] | null
    /** Of his receipts the oldest that is still to be written off; only its readers learn its number. */
    waitingReceipt: { receiveCode: string | null } | null
  }
  URL_Data_TodoCount: { typeCode: string; count: number }[]
  URL_FindPassword_GetLicenseCode: string
  URL_Invite_InviteWithDrawTotalAmt: number
  URL_Product_CheckBarCodeRepeat: boolean
  URL_Product_DrawSkuCodes: string[]
  URL_Product_Update: string[]
  URL_ProductCombo_ComboPageQueryByProduct: PageResult<Combo>
  URL_ProductSkuLocation_List: SkuLocation[]
  URL_ReportForProfit_IncomeAndOutcome: { className: string; financeAmt: number }[]
  URL_ReportForProfit_List: { financeType: 1 | 2; financeName: string; financeAmt: number | null }[]
  URL_SerialNo_SeriList: { serialId: string; serialNo: string }[]
  URL_Stock_PageQuery: PageResult<SkuStock>
  URL_Stock_QueryTotalByWarehouse: { totalAmt: number; totalCount: number }[]
  URL_StoreInfo_GenMiniQRUrl: string
  URL_TdMap_Geocoder: string
  URL_User_Detail: { inviteCode: string }
}
