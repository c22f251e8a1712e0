import { reactive } from 'vue'
import type { Path } from '@/common/request/appUrl'
import { lastRefusal, post } from '@/common/request/request'
import { toast } from '@/shell/feedback'

interface Asked<Answer> {
  answer?: Answer
  /** Failed: it could not be had, and there is none from before. */
  status: 'none' | 'loading' | 'failed'
  refusal?: string
  load: () => Promise<void>
}

interface Options<Answer> {
  /** Told where the service does not say why. */
  refusal?: string
  /** What else comes of the answer. */
  take?: (answer: Answer) => unknown
}

/**
 * One thing that the service is asked for: a record, or a list that comes whole. An answer that a newer question has
 * overtaken is dropped, and one to another question does not stay. What stands in its place asks again by itself.
 *
 *   const grades = useAnswer($appUrl.URL_CustomGrade_List, () => ({ isDel: 0 }))
 *   void grades.load()
 *
 *   <kvo-empty v-if="!grades.answer?.length" :of="grades" text="还没有会员价" />
 */
export function useAnswer<Answer>(
  url: Path<Answer>,
  question: () => object | undefined = () => undefined,
  { refusal, take }: Options<Answer> = {},
): Asked<Answer> {
  const asked = reactive({ status: 'none', refusal, load }) as Asked<Answer>
  let latest = 0
  let before: string | undefined

  async function load(): Promise<void> {
    const mine = ++latest
    const wanted = question()
    const now = JSON.stringify(wanted)
    if (now !== before) asked.answer = undefined
    before = now
    asked.status = 'loading'
    const reply = await post(url, wanted)
    if (mine !== latest) return
    if (reply.invStaus) {
      asked.answer = reply.returnData
      await take?.(asked.answer!)
    } else if (asked.answer) toast(lastRefusal.value || refusal || '没有取到数据')
    asked.status = reply.invStaus || asked.answer ? 'none' : 'failed'
  }

  return asked
}
