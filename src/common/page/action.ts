import { mayDo, type Right } from '@/common/session/permission'
import { chooseAction, toast } from '@/shell/feedback'

/** A button: what it says, who may press it, why it may say no to this document or record, and what it does. */
export interface Action<On> {
  text: string
  right?: Right
  refuses?: (on: On) => string | false | null | undefined
  run: (on: On) => unknown
}

/** Does what a button is for, unless the user has no right to it or the document refuses; then he is told why. */
export async function press<On>({ right, refuses, run }: Action<On>, on: On): Promise<void> {
  if (right && !mayDo(right)) return
  const refusal = refuses?.(on)
  if (refusal) toast(refusal)
  else await run(on)
}

/** Offers all that can be done with a record in a sheet under its name, and does what is tapped; false if nothing was. */
export async function offer<On>(name: string, actions: (false | Action<On>)[], on: On): Promise<boolean> {
  const offered = actions.filter(action => action !== false)
  const chosen = await chooseAction(
    offered.map(({ text }) => text),
    name,
  )
  const action = offered.find(({ text }) => text === chosen)
  if (action) await press(action, on)
  return !!action
}
