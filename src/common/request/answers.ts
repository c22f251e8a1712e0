import type { Address } from '@/components/pickers/pages'
import type { Warehouse } from '@/components/pickers/warehouses'
import type { Release } from '@/common/phone/releases'
import type { StoredAnnex } from '@/common/page/pictures'
import type { UserInfo } from '@/common/session/login'
import type { AppParam } from '@/common/session/settings'
import type { Custom } from '@/common/trade/partners'
import type { Company, Industry } from '@/company/company'
import type { LastPrice } from '@/documents/cart/lastPrices'
import type { SkuRow } from '@/documents/goods/goods'
import type { BookStock } from '@/documents/kinds/stocktaking/useCounting'
import type { InvoiceRecord } from '@/documents/invoicing'
import type { Grade } from '@/partners/grade'
import type { PointEntry, Points } from '@/partners/points'
import type { Visit } from '@/partners/visits'
import type { KnownGoods } from '@/product/library'
import type { CloudPrinter, Template } from '@/print/cloud'
import type { HardwareRecord } from '@/hardware/hardware'
import type { SavedProduct } from '@/product/saved'
import type { SavedShopOrder } from '@/shop/order'
import type { Shop } from '@/shop/shop'
import type { Sums } from '@/reports/report'
import type { Location, SkuPlaces } from '@/warehouses/skuPlaces'
import type { Combo, MonthOfDebt, SkuLocation, SkuStock } from './publicRequest'
import type { PageResult } from './request'

/**
 * What the actions answer, by the key of their path: `post` brings it without being told. Lists and details know
 * their rows from their definitions.
 */
export interface Answers {
  Activity_PageQuery: PageResult<{ activityImage: string; image: string }>
  Hardware_PageQuery: PageResult<HardwareRecord>
  Login: UserInfo
  MobileUpgrade_PageQuery: PageResult<Release>
  URL__CustomAddress_List: Address[]
  URL__Login_OneKeyLogin: UserInfo
  URL__PrintSetting_List: { code: string; value: string }[]
  URL__Product_MainPicture: { skuId: string; mainPictureURL: string | null }[]
  URL__ShortUrl_GenCode: string
  URL_Annex_List: StoredAnnex[]
  URL_AppParam_List: AppParam[]
  URL_BarCodeHouse_Query: KnownGoods
  URL_Billno_Generator: string
  URL_CloudPrintBill_GenHtmlOrPdf: string
  URL_CloudPrintSetting_BindCloudPrintDevice: string
  URL_CloudPrintSetting_CheckCloudPrintDeviceState: string
  URL_CloudPrintSetting_List: CloudPrinter[]
  URL_CloudPrintSetting_PrintFileByUrl: string
  URL_CloudPrintSetting_PrintHtmlToPic: string
  URL_CloudPrintSetting_UnBindCloudPrintDevice: string
  URL_Company_Detail: Company
  URL_CustomPoint_PageQuery: PageResult<Points>
  URL_CustomPoint_PageQueryFlow: PageResult<PointEntry>
  URL_CustomReceivable_Reconciliation: { arrearsMonthList: MonthOfDebt[] | null }
  URL_CustomDetail: Custom
  URL_CustomGrade_List: Grade[]
  URL_CustomSkuprice_List: LastPrice[]
  URL_CustomVisit_PageQuery: PageResult<Visit>
  URL_Data_TodoCount: { typeCode: string; count: number }[]
  URL_Dictionary_List: Industry[]
  URL_FindPassword_GetLicenseCode: string
  URL_Invite_InviteWithDrawTotalAmt: number
  URL_Invoice_List: InvoiceRecord[]
  URL_Invtak_BookList: BookStock[]
  URL_Login_DemoLogin: UserInfo
  URL_Login_Detail: UserInfo
  URL_Product_CheckBarCodeRepeat: boolean
  URL_Product_DrawSkuCodes: string[]
  URL_Product_PageQuerySKU: PageResult<SkuRow>
  URL_Product_SmartMatchSku: SkuRow[]
  URL_Product_SpuDetail: SavedProduct
  URL_Product_Update: string[]
  URL_ProductCombo_ComboPageQueryByProduct: PageResult<Combo>
  URL_ProductSkuLocation_List: SkuLocation[]
  URL_ProductSkuLocation_PageQuery: PageResult<SkuPlaces>
  URL_ReportBIForManage_BusiData: Sums
  URL_ReportForProfit_IncomeAndOutcome: { className: string; financeAmt: number }[]
  URL_ReportForProfit_List: { financeType: 1 | 2; financeName: string; financeAmt: number | null }[]
  URL_SerialNo_SeriList: { serialId: string; serialNo: string }[]
  URL_Stock_PageQuery: PageResult<SkuStock>
  URL_Stock_QueryTotalByWarehouse: { totalAmt: number; totalCount: number }[]
  URL_StoreInfo_GenMiniQRUrl: string
  URL_StoreInfo_PageQuery: PageResult<Shop>
  URL_StoreOrder_Detail: SavedShopOrder
  URL_TdMap_Geocoder: string
  URL_User_Detail: { inviteCode: string }
  URL_UserPrinttemplate_List: Template[]
  URL_Warehouse_PageQuery: PageResult<Warehouse>
  URL_WarehouseLocation_PageQuery: PageResult<Location>
}
