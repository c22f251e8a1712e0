import {
  computed,
  inject,
  markRaw,
  onMounted,
  onScopeDispose,
  provide,
  reactive,
  shallowReactive,
  shallowRef,
  type Component,
  type InjectionKey,
} from 'vue'
import { tabBar } from '@/app.config'
import { awaitPages } from './allPages'
import { leaveToast } from './feedback'

export type Query = Record<string, string>
/** What a page opens another with; empty values are left out, records travel whole. */
export type Params = Record<string, unknown>
// Other pages on the stack read and write a page's state by the names they agreed on.
export type PageState = Record<string, any> // eslint-disable-line @typescript-eslint/no-explicit-any

type Hook = 'show' | 'hide' | 'backPress' | 'unsaved' | 'pullDownRefresh' | 'reachBottom'

export interface Page {
  readonly id: number
  /** The path without the leading slash: "pages/login/index". */
  readonly route: string
  readonly query: Query
  readonly component: Component
  readonly isTab: boolean
  /** Replaced by the page itself when it is made. */
  state: PageState
  readonly hooks: Record<Hook, (() => unknown)[]>
}

/** The sign-in page comes with the app's start. */
const start = import.meta.glob<{ default: Component }>('/src/pages/login/index.vue', { eager: true })

const pageKey: InjectionKey<Page> = Symbol('page')

/** The open pages; the last one is shown. A tab page or the sign-in page lies at the bottom. */
const stack = shallowReactive<Page[]>([])
/** Tab pages stay as they were while another tab is shown. */
const tabs = shallowReactive(new Map<string, Page>())
let lastId = 0

export const shownPage = computed(() => stack.at(-1))
/** Every page that is kept: all of them stay mounted, only the shown one is visible. */
export const keptPages = computed(() => [...tabs.values(), ...stack.filter(page => !page.isTab)])

export const getCurrentPages = (): readonly Page[] => stack
const isTabRoute = (route: string) => tabBar.some(tab => tab.route === route)

// ---- opening and closing

/** Opens a page on top of the shown one. */
export async function navigateTo(path: string, params?: Params): Promise<void> {
  if (isTabRoute(routeOf(path))) return switchTab(path)
  const page = await load('above', path, params)
  if (page) change(() => stack.push(page))
}

/**
 * Opens a page in the place of the shown one, and of the one below it if that has the same route: each bill that is written
 * from a list would leave a list behind. A tab that gives way takes the other tabs with it.
 */
export async function redirectTo(path: string, params?: Params): Promise<void> {
  if (isTabRoute(routeOf(path))) return switchTab(path)
  const page = await load('instead', path, params)
  if (!page) return
  change(() => {
    if (shownPage.value?.isTab) tabs.clear()
    stack.splice(stack.at(-2)?.route === page.route ? -2 : -1, 2, page)
  })
}

/** Closes every page, the tabs too, and opens this one. */
export async function reLaunch(path: string, params?: Params): Promise<void> {
  const page = await load('alone', path, params)
  if (!page) return
  change(() => {
    tabs.clear()
    if (page.isTab) tabs.set(page.route, page)
    stack.splice(0, stack.length, page)
  })
}

/** Shows a tab as it was left and closes every page above the tabs. */
export async function switchTab(path: string): Promise<void> {
  const route = routeOf(path)
  if (!isTabRoute(route)) return reLaunch(path)
  const kept = tabs.get(route)
  if (kept) coming.value = undefined
  const page = kept ?? (await load('alone', path))
  if (!page) return
  change(() => {
    tabs.set(route, page)
    stack.splice(0, stack.length, page)
  })
}

/** Goes back a number of pages; the first page always stays. */
export function navigateBack(delta = 1): void {
  const kept = Math.max(stack.length - delta, 1)
  if (kept < stack.length) change(() => stack.splice(kept))
}

/**
 * Goes back from a page whose work is done, and from whatever lies on it. A slow reply may come after the user has left:
 * then he stays where he is, and what was done is seen there.
 */
export function closePage(page: Page, delta = 1): void {
  const at = stack.indexOf(page)
  if (at > 0) change(() => stack.splice(Math.max(at + 1 - delta, 1)))
  else if (at < 0 && shownPage.value) void fire(shownPage.value, 'show')
}

/** Nothing lies below the shown page, and nobody waits to hear of the way back: it leads out of the app. */
export const isWayOut = () => !coming.value && stack.length === 1 && !stack[0]!.hooks.backPress.length

let asked: Page | undefined

/**
 * The user's own way back: arrow, back key or swipe. It gives up a page that is still on its way; a page that holds
 * unsaved work may keep him. False: nothing lies below, the way back leads out of the app.
 */
export async function pressBack(): Promise<boolean> {
  if (coming.value) {
    if (coming.value.place === 'above') coming.value = undefined
    return true
  }
  const page = shownPage.value
  if (!page || page === asked) return true
  if (page.hooks.backPress.length) {
    asked = page
    const answers = await fire(page, 'backPress').finally(() => (asked = undefined))
    if (answers.includes(true) || page !== shownPage.value) return true
  }
  if (stack.length === 1) return false
  navigateBack()
  return true
}

/** The page that is on its way; another one opened meanwhile overtakes it. */
const coming = shallowRef<{ place: 'above' | 'instead' | 'alone' }>()
export const isPageComing = () => !!coming.value

async function load(
  place: NonNullable<typeof coming.value>['place'],
  path: string,
  params: Params = {},
): Promise<Page | undefined> {
  const route = routeOf(path)
  const query: Query = Object.fromEntries(new URLSearchParams(path.split('?')[1]))
  for (const [name, value] of Object.entries(params)) {
    if (value === undefined || value === null || value === '') continue
    query[name] = typeof value === 'object' ? JSON.stringify(value) : String(value)
  }
  const mine = (coming.value = { place })
  const file = `/src/${route}.vue`
  const component = (start[file] ?? (await awaitPages(() => coming.value === mine))[file])?.default
  if (coming.value !== mine) return
  coming.value = undefined
  if (!component) return void console.error(`There is no page ${route}`)
  return {
    id: ++lastId,
    route,
    query,
    component: markRaw(component),
    isTab: isTabRoute(route),
    state: {},
    hooks: noHooks(),
  }
}

const routeOf = (path: string) => path.split('?')[0]!.replace(/^\//, '')

function change(edit: () => void): void {
  const before = shownPage.value
  // What was to lie on or replace the page shown so far has lost its place.
  if (coming.value?.place !== 'alone') coming.value = undefined
  edit()
  const now = shownPage.value
  if (now !== before) {
    leaveToast()
    if (before) void fire(before, 'hide')
    if (now) void fire(now, 'show')
  }
}

// ---- for the pages themselves

const noHooks = (): Page['hooks'] => ({
  show: [],
  hide: [],
  backPress: [],
  unsaved: [],
  pullDownRefresh: [],
  reachBottom: [],
})

/** Runs what the page has for this moment, and answers with all results. */
export const fire = (page: Page, hook: Hook) => Promise.all(page.hooks[hook].map(async run => run()))

/** The page that the calling component stands on. What is drawn over the pages has none. */
export const thisPage = () => inject(pageKey, undefined)!

/**
 * What a page's own script begins with. `state` is open to the other pages on the stack: goods are picked into the
 * document that it holds.
 */
export function usePage<S extends PageState>(initial: S = {} as S) {
  const page = thisPage()
  page.state = reactive(initial)
  return { page, query: page.query, state: page.state as S }
}

const hook = (name: Hook) => (run: () => unknown) => {
  const runs = thisPage().hooks[name]
  runs.push(run)
  onScopeDispose(() => runs.splice(runs.indexOf(run), 1))
}

/** At every showing, the first one included, and again whenever the page above goes back. */
export const onShow = hook('show')
export const onHide = hook('hide')
/** Before the user leaves by arrow, back key or swipe; answering true keeps the page open. */
export const onBackPress = hook('backPress')
/** Answers true while the page holds work that a reload would drop. */
export const onUnsaved = hook('unsaved') as (holds: () => boolean) => void
export const holdsUnsaved = ({ hooks }: Page) => hooks.unsaved.some(holds => holds())
/** Turns the pull-down gesture on; its mark stays until what is answered has settled. */
export const onPullDownRefresh = hook('pullDownRefresh')
export const onReachBottom = hook('reachBottom')

/** Called by the host of a page, around the page's own component. */
export function hostPage(page: Page): void {
  provide(pageKey, page)
  onMounted(() => {
    if (page === shownPage.value) void fire(page, 'show')
  })
}

/** The page that opened this one. */
export const pageBelow = (page: Page): Page | undefined => stack[stack.indexOf(page) - 1]

/** The record that a page was opened with as `data`. */
export function routeData<T>(query: Query): T | undefined {
  return query.data ? (JSON.parse(query.data) as T) : undefined
}
