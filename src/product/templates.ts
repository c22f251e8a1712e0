import { computed } from 'vue'
import { useAnswer } from '@/common/page/useAnswer'
import { $appUrl } from '@/common/request/appUrl'
import type { PageResult } from '@/common/request/request'

/** A specification that the shop keeps ready for new goods: 颜色 with 白色, 蓝色 and 黄色. */
export interface SpecTemplate {
  specTemplateId: string
  paramName: string
  values: string[]
}

/** The values of a text such as "[白色,蓝色]", or of one that was typed with any comma. */
export const valuesIn = (text: string) => [
  ...new Set(
    text
      .replace(/^\[|\]$/g, '')
      .split(/[,，]/)
      .map(value => value.trim())
      .filter(Boolean),
  ),
]

/** The shop's specifications in the order of their names. */
export function useSpecTemplates() {
  const kept = useAnswer<PageResult<{ specTemplateId: string; paramName: string; paramValue: string }>>(
    $appUrl.URL__SysSpec_PageQuery,
    () => ({ page: 1, pageSize: 200 }),
    { refusal: '获取规格失败！' },
  )
  void kept.load()
  const templates = computed<SpecTemplate[]>(() =>
    (kept.answer?.list ?? [])
      .map(({ specTemplateId, paramName, paramValue }) => ({
        specTemplateId,
        paramName,
        values: valuesIn(paramValue),
      }))
      .sort((a, b) => a.paramName.localeCompare(b.paramName, 'zh')),
  )
  return { templates, kept }
}
