import { build, networkTimeout } from '@/app.config'
import { storage } from '@/shell/storage'
import type { ReplyEnvelope } from './request'

/** The session: each field lies in storage under its own name. */
const sessionKeys = [
  'token',
  'companyLogo',
  'companyName',
  'currentUserId',
  'companyId',
  'companyPhone',
  'industry',
  'isAdmin',
  'isBindphone',
  'isDemo',
  'loginName',
  'productType',
  'isLock',
  'userPhone',
  'umList',
  'registerType',
  'isModifyPwd',
  'branchId',
  'branchName',
  'currentBranchIsMain',
  'warehousePerm',
  'branchAdmin',
  'pricePerm',
] as const

export type UserInfo = Record<(typeof sessionKeys)[number], unknown>

interface MenuFlags {
  menuCode: string
  menuValue: string
}

/** The action letter of each position of a role's flags. */
const letters = [...'VAMWPOISYJ']

export const $login = {
  /** Signs in with a password (type 1) or to a demo account; a session is stored before the caller goes on. */
  async login(account: {
    type: number | string
    loginName: string
    password?: string
  }): Promise<ReplyEnvelope<UserInfo>> {
    const { type, loginName, password } = account
    const withPassword = Number(type) === 1
    const response = await fetch(
      `${build.serviceAddress}/api/api/Login/${withPassword ? 'Login' : 'DemoLogin'}`,
      {
        method: 'POST',
        headers: { 'content-type': 'application/json' },
        body: JSON.stringify(withPassword ? { loginName, passWord: password } : { loginName }),
        signal: AbortSignal.timeout(networkTimeout),
      },
    )
    const reply = (await response.json()) as ReplyEnvelope<UserInfo>
    if (reply.invStaus) {
      $login.forget()
      $login.setUserInfo({ data: reply })
    }
    return reply
  },

  /** Ends the session on this device; the rest of it is overwritten by the next one. */
  forget(): void {
    storage.remove('token', 'companyLogo', 'isAdmin', 'isDemo', 'permission')
  },

  setUserInfo({ data }: { data: ReplyEnvelope<UserInfo> }): void {
    const user = data.returnData
    for (const key of sessionKeys) storage.set(key, user[key])
    const menus = (user.umList ?? []) as MenuFlags[]
    if (user.isAdmin !== 1 && menus.length) storage.set('permission', permissionCodes(menus))
  },
}

/** "10002A" for each action that a role allows, each once. */
export function permissionCodes(menus: MenuFlags[]): string[] {
  const codes = menus.flatMap(({ menuCode, menuValue }) =>
    letters.filter((_, position) => menuValue?.[position] === '1').map(letter => menuCode + letter),
  )
  return [...new Set(codes)]
}
