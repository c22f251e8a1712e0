import { createApp, nextTick } from 'vue'
import { afterAll, onTestFinished, vi } from 'vitest'
import App from '@/App.vue'
import { getCurrentPages, navigateTo, reLaunch, type PageState, type Params } from '@/shell/pages'
import { files } from '@/shell/routes'

/** An empty page, for the tested one to lie on. */
files['/src/pages/opener.vue'] = { default: { render: () => null } }

// Pages move out and Vant still measures a bar 300 ms after it was drawn; the window must outlive that, step by step:
// on a busy machine each step begins when the one before it is over.
afterAll(async () => {
  for (let step = 0; step < 4; step++) await new Promise(resolve => setTimeout(resolve, 150))
})

type Answer = (body: any) => unknown // eslint-disable-line @typescript-eslint/no-explicit-any

/**
 * For tests: opens a page above another one, whose state is `below`. `service` answers the actions by their path, with
 * `returnData`.
 */
export async function openPage(
  path: string,
  params: Params = {},
  { service = {}, below = {} }: { service?: Record<string, Answer>; below?: PageState } = {},
): Promise<void> {
  vi.stubGlobal('fetch', async (url: string, { body }: { body: string }) => {
    const answer = service[url.replace('/api/api/', '')]
    return Response.json({ invStaus: !!answer, returnData: await answer?.(JSON.parse(body)) })
  })
  document.body.innerHTML = '<div id="app"></div>'
  const app = createApp(App)
  app.mount('#app')
  onTestFinished(() => {
    app.unmount()
    vi.unstubAllGlobals()
  })
  await reLaunch('/pages/opener')
  Object.assign(getCurrentPages()[0]!.state, below)
  await navigateTo(path, params)
  await nextTick()
}

export const all = (selector: string) => [...document.querySelectorAll<HTMLElement>(selector)]

/** Taps the button or row that says or is called so. */
export async function press(name: string): Promise<void> {
  const wanted = all('button, .van-cell, [aria-label]').findLast(
    node => node.getAttribute('aria-label') === name || node.innerText.trim().startsWith(name),
  )
  if (!wanted) throw new Error(`Nothing to press says ${name}`)
  wanted.click()
  await nextTick()
}

export async function type(field: Element, text: string): Promise<void> {
  ;(field as HTMLInputElement).value = text
  field.dispatchEvent(new Event('input'))
  await nextTick()
}
