import type { Address } from '@/components/pickers/pages'
import type { StoredAnnex } from '@/common/page/pictures'
import type { AppParam } from '@/common/session/settings'
import type { Custom } from '@/common/trade/partners'

/**
 * What the actions answer, by the key of their path: `post` brings it without being told. An answer whose type only
 * one page knows is typed there.
 */
export interface Answers {
  URL__CustomAddress_List: Address[]
  URL_Annex_List: StoredAnnex[]
  URL_AppParam_List: AppParam[]
  URL_Billno_Generator: string
  URL_CustomDetail: Custom
  URL_Product_CheckBarCodeRepeat: boolean
}
