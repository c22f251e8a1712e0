import { ref, shallowRef } from 'vue'
import { $appUrl } from '@/common/request/appUrl'
import { post, type PageResult } from '@/common/request/request'
import { toast } from '@/shell/feedback'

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
  const templates = shallowRef<SpecTemplate[]>([])
  const status = ref<'loading' | 'none' | 'failed'>('loading')

  async function load(): Promise<void> {
    const reply = await post<PageResult<{ specTemplateId: string; paramName: string; paramValue: string }>>(
      $appUrl.URL__SysSpec_PageQuery,
      { page: 1, pageSize: 200 },
    )
    status.value = reply.invStaus ? 'none' : 'failed'
    if (!reply.invStaus) return toast(reply.invMessage || '获取规格失败！')
    templates.value = reply.returnData.list
      .map(({ specTemplateId, paramName, paramValue }) => ({
        specTemplateId,
        paramName,
        values: valuesIn(paramValue),
      }))
      .sort((a, b) => a.paramName.localeCompare(b.paramName, 'zh'))
  }
  void load()

  return { templates, status, load }
}
