import type { PageResult } from '@/common/request/request'

/** The company's online shop, which customers open as a mini-program of their messenger. */
export interface Shop {
  storeId: string
  storeName: string
  storePhone: string
  storeAddress: string
  /** Its logo, and the picture that shows when it is passed on. */
  storeImage: string
  shareImage: string | null
  /** Its introduction, a text in HTML that is written elsewhere. */
  storeInfo: string | null
  branchId: string
  branchName: string
}

declare module '@/common/request/answers' {
  interface Answers {
    URL_StoreInfo_PageQuery: PageResult<Shop>
  }
}
