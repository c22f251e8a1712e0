import { $appUrl } from '@/common/request/appUrl'
import { post } from '@/common/request/request'

/** The company as everyone in it sees it, and its main account changes it. */
export interface Company {
  companyName: string
  /** The key of its picture; older records hold the text "null". */
  companyLogo: string | null
  companyPhone: string | null
  companyAddress: string | null
  industry: number | null
}

export interface Industry {
  dictCode: string
  dictValue: string
}

declare module '@/common/request/answers' {
  interface Answers {
    URL_Company_Detail: Company
    URL_Dictionary_List: Industry[]
  }
}

export async function findCompany(): Promise<Company | undefined> {
  const reply = await post($appUrl.URL_Company_Detail)
  if (!reply.invStaus) return
  const { companyLogo, ...company } = reply.returnData
  return { ...company, companyLogo: companyLogo === 'null' ? null : companyLogo || null }
}

export async function findIndustries(): Promise<Industry[] | undefined> {
  const reply = await post($appUrl.URL_Dictionary_List, { dictUniq: 'industry' })
  return reply.invStaus ? reply.returnData : undefined
}

export const industryName = (industries: Industry[], industry: number | null) =>
  industries.findLast(({ dictCode }) => dictCode === String(industry))?.dictValue ?? ''
