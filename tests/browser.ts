import { execSync } from 'node:child_process'
import { existsSync } from 'node:fs'
import { delimiter, join } from 'node:path'
import type { LaunchOptions } from 'playwright-core'

/** The browser that journeys run in: the one that CHROMIUM names, a Chromium, or else what Windows and Macs have. */
export function browser(): LaunchOptions {
  const folders = process.env.PATH?.split(delimiter) ?? []
  const executablePath =
    process.env.CHROMIUM || folders.map(folder => join(folder, 'chromium')).find(path => existsSync(path))
  return executablePath ? { executablePath } : { channel: process.platform === 'win32' ? 'msedge' : 'chrome' }
}

/** `node tests/browser.ts`: Debian gets one where none is there. */
if (import.meta.main && process.platform === 'linux' && !browser().executablePath) {
  try {
    execSync('apt-get update -qq && apt-get install -y -qq chromium fonts-noto-cjk >/dev/null', {
      stdio: 'inherit',
    })
  } catch {
    console.error('请先安装 Chromium，或用环境变量 CHROMIUM 指定它的路径')
    process.exit(1)
  }
}
