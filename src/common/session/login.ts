import { storage } from '@/shell/storage'
import { $appUrl } from '@/common/request/appUrl'
import { post, type ReplyEnvelope } from '@/common/request/request'
import { UUID } from '@/common/values/uuid'
import { codeOf } from './permission'
import { getBranchInfo } from './scope'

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

declare module '@/common/request/answers' {
  interface Answers {
    Login: UserInfo
    URL__Login_OneKeyLogin: UserInfo
    URL_Login_DemoLogin: UserInfo
    URL_Login_Detail: UserInfo
  }
}

interface MenuFlags {
  menuCode: string
  menuValue: string
}

/** The action letter of each position of a role's flags. */
const letters = [...'VAMWPOISYJ']

/** By this the service knows a phone that signed in before: no stranger's wrong passwords lock it out. */
function phoneKey(): string {
  if (!storage.get('phoneKey')) storage.set('phoneKey', UUID())
  return storage.get<string>('phoneKey')!
}

export const $login = {
  /** Signs in with a password (type 1) or to a demo account; a session is stored before the caller goes on. */
  async login(account: {
    type: number | string
    loginName: string
    password?: string
  }): Promise<ReplyEnvelope<UserInfo>> {
    const { type, loginName, password } = account
    const reply =
      Number(type) === 1
        ? await post($appUrl.Login, { loginName, passWord: password, phoneKey: phoneKey() })
        : await post($appUrl.URL_Login_DemoLogin, { loginName })
    if (reply.invStaus) $login.setUserInfo(reply.returnData)
    return reply
  },

  /** Goes on with the session after a reload, with the rights that the user has by now. */
  async resume(): Promise<void> {
    const token = storage.get('token')
    const reply = await post($appUrl.URL_Login_Detail)
    if (reply.invStaus && storage.get('token') === token) $login.setUserInfo({ ...reply.returnData, token })
  },

  /** Ends the session on this device; the rest of it is overwritten by the next one. */
  forget(): void {
    storage.remove('token', 'companyLogo', 'isAdmin', 'isDemo', 'permission')
  },

  /** Begins a session with what the service answered to a sign-in. */
  setUserInfo(user: UserInfo): void {
    $login.forget()
    for (const key of sessionKeys) storage.set(key, user[key])
    const menus = (user.umList ?? []) as MenuFlags[]
    if (user.isAdmin === 1 || !menus.length) return
    // A role may open the cost prices to an account that may not see them.
    const hidden = getBranchInfo().pricePerm.costPermission ? '' : codeOf('costPrice.see')
    storage.set(
      'permission',
      permissionCodes(menus).filter(code => code !== hidden),
    )
  },
}

/** "10002A" for each action that a role allows, each once. */
function permissionCodes(menus: MenuFlags[]): string[] {
  const codes = menus.flatMap(({ menuCode, menuValue }) =>
    letters.filter((_, position) => menuValue?.[position] === '1').map(letter => menuCode + letter),
  )
  return [...new Set(codes)]
}
