import { ref } from 'vue'
import { build, entryPage, networkTimeout } from '@/app.config'
import { hideLoading } from '@/shell/feedback'
import { firstPicture } from '@/shell/firstPicture'
import { timeLimit } from '@/shell/network'
import { reLaunch, shownPage } from '@/shell/pages'
import { storage } from '@/shell/storage'
import { UUID } from '../values/uuid'
import type { Path } from './appUrl'

/** What every action of the service answers with: a yes brings data, a no brings words for the user, and never both. */
export type ReplyEnvelope<T = unknown> = Yes<T> | No

interface Told {
  /** What the user is told, on a refusal above all. */
  invMessage?: string
  /** Only "003" has a meaning here: the session is gone. */
  invState?: string
  /** Rises with every change of what the phone keeps of its user's rights and the company's settings. */
  invEdition?: number
}

interface Yes<T> extends Told {
  invStaus: true
  returnData: T
  /** Address of stored files; a file is shown at this, "/" and its key. */
  ossPrefix?: string
}

interface No extends Told {
  invStaus: false
  /** The field of the form that is at fault, if it is one: `refuse` shows it. */
  invField?: string
  /** The document that an earlier try has saved: it has moved goods or money, and this one changes nothing of it. */
  invSaved?: string
  /** No answer came: the service may have done it all the same. */
  isUnanswered?: true
  /** What the user has to decide first; `sendMoves` asks him, and sends the same again. */
  invAsks?: Asks
}

export interface Asks {
  /** The warehouse that is being counted. */
  locked?: string
  /** Goods of a document were counted since: what lies there afterwards, either way. */
  counted?: {
    code: string
    countedAt: string
    /** It is not finished yet. */
    isDraft?: number
    /** The answer that is offered first. */
    usual: 'stands' | 'moves'
    /** The void bill whose place this one may take, and the copy that may take the place of one that is made void. */
    instead?: string
    copy?: string
    /** The goods do not move yet, as the document is only saved; or it is made void, and they may move back. */
    isWaiting?: boolean
    isVoid?: boolean
    /**
     * With the place where the document has to do with more than one. None where only those of the copy were counted.
     */
    goods: ({ name: string; unitName: string; place?: string } & Record<'stands' | 'moves', number>)[]
  }
}

/** The count stands, or the goods move only now; or a copy takes the place of the bill. */
export type AfterCount = 'stands' | 'moves' | 'copied'

/** What the last reply said of it; unknown until a session has had one. */
export const edition = ref<number>()

/** The words of the last "no" that the service gave; none where it did not answer. Pages without rows say them. */
export const lastRefusal = ref('')

export interface PageResult<Row> {
  list: Row[]
  /** Rows of the whole query. */
  total: number
}

/** The tries that were never answered: pressed again, each is the same one, and not done twice. */
const unanswered = new Map<string, string>()

/**
 * The single road to the service. It never rejects: a call without a usable reply comes back as a refusal that says
 * so, and the page treats it like any other "no": its mask goes, its text shows, its form stays.
 */
export async function post<T = unknown>(
  url: Path<T>,
  data?: object,
  /** What is said beside the call, which stays the same whatever that is. */
  says?: Record<string, string>,
  timeout = networkTimeout,
): Promise<ReplyEnvelope<T>> {
  const token = sessionToken()
  const call = `${token} ${url} ${JSON.stringify(data)}`
  const tryId = unanswered.get(call) ?? UUID()
  const query = `${new URLSearchParams(says)}`
  try {
    // Asking takes a slow phone as long as drawing does.
    if (firstPicture()) await firstPicture()
    const response = await fetch(`${build.serviceAddress}${url}${query && `?${query}`}`, {
      method: 'POST',
      headers: { 'content-type': 'application/json', token },
      body: JSON.stringify({ tryId, ...data }),
      signal: timeLimit(timeout),
    })
    const reply = (await response.json()) as ReplyEnvelope<T>
    unanswered.delete(call)
    if (reply.invState === '003') return signInAgain(token, reply.invMessage)
    if (reply.invEdition !== undefined && token === sessionToken()) edition.value = reply.invEdition
    if (!reply.invStaus) lastRefusal.value = reply.invMessage ?? ''
    if (response.ok || reply.invStaus === false) return reply
  } catch {
    // No network, no answer in time, or an answer that is none of the service's.
  }
  unanswered.set(call, tryId)
  lastRefusal.value = ''
  return { invStaus: false, invMessage: '网络连接失败，请检查网络后再试', isUnanswered: true }
}

const sessionToken = () => storage.get<string>('token') ?? ''

/** The interrupted work never goes on, and no way leads back to it. Late answers to a former session change nothing. */
function signInAgain(refused: string, reason?: string): Promise<never> {
  if (refused === sessionToken() && `/${shownPage.value?.route}` !== entryPage) {
    storage.remove('token')
    hideLoading()
    void reLaunch(entryPage, { reason })
  }
  return new Promise(() => {})
}
