import { toast } from '@/shell/feedback'
import { storage } from '@/shell/storage'

export const $Permission = {
  /** Whether the signed-in user may take the action behind a code such as "10002A". */
  purview(code: string): boolean {
    return storage.get('isAdmin') === 1 || (storage.get<string[]>('permission') ?? []).includes(code)
  },
}

/** The test before an action; tells the user when he may not. */
export function mayDo(code: string): boolean {
  const may = $Permission.purview(code)
  if (!may) toast('无此操作权限')
  return may
}
