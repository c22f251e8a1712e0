import { Capacitor } from '@capacitor/core'
import { FileTransfer } from '@capacitor/file-transfer'
import { Directory, Filesystem } from '@capacitor/filesystem'
import { Share } from '@capacitor/share'
import { networkTimeout } from '@/app.config'
import { timeLimit } from './network'

/** A file that was downloaded: into the phone's cache, or into the browser's memory. */
interface DownloadedFile {
  name: string
  address: string
}

/** Fetches a file; nothing when it does not arrive whole. */
export async function download(url: string, name: string): Promise<DownloadedFile | undefined> {
  name = name.replace(/[\\/:*?"<>|]/g, '-')
  try {
    return { name, address: await (Capacitor.isNativePlatform() ? toCache(url, name) : toMemory(url)) }
  } catch {
    return
  }
}

async function toCache(url: string, name: string): Promise<string> {
  const { uri } = await Filesystem.getUri({ directory: Directory.Cache, path: name })
  await FileTransfer.downloadFile({
    url,
    path: uri,
    connectTimeout: networkTimeout,
    readTimeout: networkTimeout,
  })
  return uri
}

async function toMemory(url: string): Promise<string> {
  const reply = await fetch(url, { signal: timeLimit(networkTimeout) })
  if (!reply.ok) throw new Error(`${reply.status} ${url}`)
  return URL.createObjectURL(await reply.blob())
}

/** Offers a file to the other apps of the phone; a browser that knows none saves it. */
export async function sendFile({ name, address }: DownloadedFile): Promise<void> {
  if (Capacitor.isNativePlatform()) {
    await Share.share({ files: [address], dialogTitle: '发送' }).catch(() => {}) // closed without a choice
    return
  }
  const content = await (await fetch(address)).blob()
  const files = [new File([content], name, { type: content.type })]
  if (navigator.canShare?.({ files })) return navigator.share({ files }).catch(() => {})
  const link = document.createElement('a')
  link.href = address
  link.download = name
  link.click()
}
