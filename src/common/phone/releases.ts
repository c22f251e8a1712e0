import { build, version } from '@/app.config'
import { openApp } from '@/shell/apps'
import { modal, toast } from '@/shell/feedback'
import { platform } from '@/shell/device'
import { $appUrl } from '@/common/request/appUrl'
import { post, type PageResult } from '@/common/request/request'

/** A released version of the app. */
export interface Release {
  version: string
  versionContent: string
  /** Where its Android package lies. */
  downUrl: string
}

declare module '@/common/request/answers' {
  interface Answers {
    MobileUpgrade_PageQuery: PageResult<Release>
  }
}

/** The newest release comes first. Undefined when that could not be asked, null when there is none. */
export async function latestRelease(): Promise<Release | null | undefined> {
  const reply = await post($appUrl.MobileUpgrade_PageQuery, {
    page: 1,
    pageSize: 50,
    upStatus: 1,
  })
  return reply.invStaus ? (reply.returnData.list[0] ?? null) : undefined
}

/** The maker decides what is newest: any other version than the installed one is an update. */
export const isUpdate = (release: Release) => release.version !== version

/**
 * Offers a release. An Android package goes to the system, which downloads it and installs nothing that is not signed
 * like the installed app; everywhere else the app's store has it.
 */
export async function offerUpdate(release: Release): Promise<void> {
  const agreed = await modal({
    title: `发现新版本${release.version}`,
    content: release.versionContent,
    confirmText: '立即更新',
    cancelText: '下次再说',
  })
  if (!agreed) return
  const address = platform === 'android' ? release.downUrl : build.appStore
  if (!address.startsWith('https://')) return toast('更新失败，请联系客服')
  await openApp(address)
}
