import { mayDo } from '@/common/session/permission'
import { toast } from '@/shell/feedback'
import type { Action } from './kind'

/** Does what a button is for, unless the user has no right to it or the document refuses; then he is told why. */
export async function press<On>({ right, refuses, run }: Action<On>, on: On): Promise<void> {
  if (right && !mayDo(right)) return
  const refusal = refuses?.(on)
  if (refusal) toast(refusal)
  else await run(on)
}
