import { entryPage } from '@/app.config'
import { reLaunch } from '@/shell/pages'
import { protectedStorage } from '@/shell/protectedStorage'
import { $login } from './login'

/** Ends the session and forgets the password, so that nobody else gets in on this device; the account's name stays. */
export async function signOut(): Promise<void> {
  $login.forget()
  await protectedStorage.remove('password')
  await reLaunch(entryPage)
}
