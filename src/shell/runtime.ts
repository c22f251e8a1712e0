import { App } from '@capacitor/app'
import { Capacitor, registerPlugin } from '@capacitor/core'
import { version } from '@/app.config'
import { discard, type DownloadedFile } from './files'

/** The version that the phone has installed; in a browser the one that is running. */
export const installedVersion = async () =>
  Capacitor.isNativePlatform() ? (await App.getInfo()).version : version

interface PackageInstaller {
  /** Rejects a package that does not carry the running app's own signature, before anything is installed. */
  install(options: { path: string }): Promise<void>
}
const installer = registerPlugin<PackageInstaller>('PackageInstaller')

/** Installs a downloaded release over the running app. Where the phone cannot verify or refuses it, it is thrown away. */
export async function installUpdate(release: DownloadedFile): Promise<boolean> {
  try {
    await installer.install({ path: release.address })
    return true
  } catch {
    await discard(release)
    return false
  }
}

export const restart = () => window.location.reload()
