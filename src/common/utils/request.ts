import { build, entryPage, networkTimeout } from '@/app.config'
import { hideLoading } from '@/shell/feedback'
import { navigateTo, shownPage } from '@/shell/pages'
import { storage } from '@/shell/storage'

/** What every action of the service answers with. */
export interface ReplyEnvelope<T = unknown> {
  invStaus: boolean
  /** Only "003" has a meaning here: the session is gone. */
  invState?: string
  /** What the user is told on a refusal. */
  invMessage?: string
  returnData: T
  /** Address of stored files; a file is shown at this, "/" and its key. */
  ossPrefix?: string
}

export interface PageResult<Row> {
  list: Row[]
  /** Rows of the whole query. */
  total: number
}

export interface CallOptions {
  url: string
  data?: object
  method: 'GET' | 'POST' | 'PUT' | 'DELETE'
  header?: Record<string, string>
}

export interface CallReply {
  statusCode: number
  data: unknown
  config: CallOptions
}

type Body = object | undefined

/** The single road to the service. Start-up sets the interceptors below; a call without a reply rejects. */
export const $request = {
  interceptor: {
    /** May change a call just before it is sent. */
    request: (options: CallOptions): void => {
      options.header = { token: storage.get<string>('token') ?? '' }
    },
    /** What it answers is what the caller gets. */
    response: (reply: CallReply): unknown => reply.data,
  },

  async request<T>(options: CallOptions): Promise<T> {
    const config = { ...options }
    $request.interceptor.request(config)
    const response = await fetch(build.serviceAddress + config.url, {
      method: config.method,
      headers: { 'content-type': 'application/json', ...config.header },
      body: config.data && JSON.stringify(config.data),
      signal: AbortSignal.timeout(networkTimeout),
    })
    const reply: CallReply = {
      statusCode: response.status,
      data: await response.json().catch(() => undefined),
      config,
    }
    if ((reply.data as ReplyEnvelope | undefined)?.invState === '003') return signInAgain()
    const settled = $request.interceptor.response(reply) || reply
    if (response.status !== 200) throw settled
    return settled as T
  },

  get: <T>(url: string, data?: Body) => $request.request<T>({ url, data, method: 'GET' }),
  post: <T>(url: string, data?: Body) => $request.request<T>({ url, data, method: 'POST' }),
  put: <T>(url: string, data?: Body) => $request.request<T>({ url, data, method: 'PUT' }),
  delete: <T>(url: string, data?: Body) => $request.request<T>({ url, data, method: 'DELETE' }),
}

/** The interrupted work never goes on: signing in again closes its page. */
function signInAgain(): Promise<never> {
  hideLoading()
  if (`/${shownPage.value?.route}` !== entryPage) void navigateTo(entryPage)
  return new Promise(() => {})
}

/**
 * How pages ask the service. It never rejects: a call without a usable reply comes back as a refusal that says so,
 * and the page treats it like any other "no": its mask goes, its text shows, its form stays.
 */
export async function post<T = unknown>(url: string, data?: Body): Promise<ReplyEnvelope<T>> {
  try {
    return await $request.post<ReplyEnvelope<T>>(url, data)
  } catch (cause) {
    const refusal = cause as Partial<ReplyEnvelope<T>>
    const invMessage = refusal.invStaus === false ? refusal.invMessage : '网络连接失败，请检查网络后再试'
    return { invStaus: false, invState: 'network', invMessage, returnData: undefined as T }
  }
}
