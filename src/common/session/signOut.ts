import { entryPage } from '@/app.config'
import { $appUrl } from '@/common/request/appUrl'
import { post } from '@/common/request/request'
import { reLaunch } from '@/shell/pages'
import { protectedStorage } from '@/shell/protectedStorage'
import { $login } from './login'

/** Ends the session and forgets the password, so that nobody else gets in on this device; the account's name stays. */
export async function signOut(): Promise<void> {
  // Nobody waits for the reply: without a network the session ends on this device alone.
  void post($appUrl.URL_Login_Logout)
  $login.forget()
  await protectedStorage.remove('password')
  await reLaunch(entryPage)
}
