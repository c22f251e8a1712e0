// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest'
import { $appUrl } from '@/common/request/appUrl'
import { post } from '@/common/request/request'
import { $businessType } from '@/common/trade/businessType'
import { modal, toast } from '@/shell/feedback'
import { hasNumber, newForm, noteAnswer, noteTry, tellLastBill } from './lastTry'

vi.mock('@/common/request/request', () => ({ post: vi.fn() }))
vi.mock('@/shell/feedback', () => ({ toast: vi.fn(), modal: vi.fn() }))

const busiType = $businessType.Sale
/**
 * isUnanswered sets this apart from a refusal, which has invStaus false too but did come from the
 * service.
 */
const lost = { invStaus: false, isUnanswered: true } as const

/** A bill that got no answer, and what the service says of it later: nothing while the network is away. */
function loses(returnData?: object | null) {
  // The code is set by hand, so only the next form has to fetch a number and gets XS2.
  const form = { ...newForm(), code: 'XS1' }
  const tryId = noteTry(busiType, form, 'two')
  noteAnswer(busiType, form, lost)
  vi.mocked(post).mockImplementation(async (url, body) => {
    if (url === $appUrl.URL_Billno_Generator) return { invStaus: true, returnData: 'XS2' }
    // Every other request must ask about exactly the lost try: same form, same code, same tryId.
    expect(body).toMatchObject({ busiType, code: 'XS1', formId: form.formId, tryId })
    // undefined stands for a network that is away, null for an answer that no such bill was saved.
    return returnData === undefined ? lost : { invStaus: true, returnData }
  })
  return form
}

// Calls are forgotten between tests, so counts such as the two modals below start from zero.
beforeEach(() => void vi.clearAllMocks())

test.each([
  ['上一单已保存', { docId: 'd', stands: 'asSent' }],
  ['上一单已保存，之后的修改没有保存', { docId: 'd', stands: 'asBefore' }],
  ['上一单已作废', { docId: 'd', stands: 'void' }],
  ['上一单未保存', null],
])(
  '%s is told as the next form opens, and asked about until its user saves the next bill',
  async (title, became) => {
    loses(became)
    await tellLastBill(busiType)
    expect(toast).toHaveBeenLastCalledWith(title, 3000)

    // The toast alone settles nothing: the new form asks again in a modal. Declined, it gets no
    // go-ahead; accepted, it takes the number XS2.
    const next = newForm()
    vi.mocked(modal).mockResolvedValueOnce(false)
    expect(await hasNumber(busiType, next)).toBe(false)
    expect(vi.mocked(modal).mock.lastCall![0].title).toBe(title)
    vi.mocked(modal).mockResolvedValueOnce(true)
    expect(await hasNumber(busiType, next)).toBe(true)
    expect(next.code).toBe('XS2')

    // Once accepted, the matter is closed, and a further form passes without a third modal.
    expect(await hasNumber(busiType, newForm())).toBe(true)
    expect(modal).toHaveBeenCalledTimes(2)
  },
)

test('who goes on with a draft whose answer was lost is not asked whether it is another one', async () => {
  loses({ docId: 'd', stands: 'asSent' })
  // The third argument names the draft at hand. It equals the docId that the service reports, so
  // there is no other bill to ask about.
  expect(await hasNumber(busiType, newForm(), 'd')).toBe(true)
  expect(modal).not.toHaveBeenCalled()
})

test('nothing is saved until the service has told of the last bill', async () => {
  loses()
  const next = { ...newForm(), code: 'XS2' }
  await tellLastBill(busiType)
  expect(toast).not.toHaveBeenCalled()
  // Having a code already does not help: while the fate of the last bill is unknown, the answer
  // stays false.
  expect(await hasNumber(busiType, next)).toBe(false)
})

test('what is pressed again is the same try, and what is corrected another one', () => {
  const form = newForm()
  const first = noteTry(busiType, form, 'two')
  noteAnswer(busiType, form, lost)
  // Same form and same content after a lost answer keep the id; changing 'two' to 'three' makes a
  // new one.
  expect(noteTry(busiType, form, 'two')).toBe(first)
  expect(noteTry(busiType, form, 'three')).not.toBe(first)
  // The service says which bill is there already: from now on nobody is to take even the same for one of its own.
  noteAnswer(busiType, form, { invStaus: false, invSaved: 'd' })
  const again = noteTry(busiType, form, 'three')
  // The content is still 'three', yet invSaved in the answer before ends the reuse of its id.
  expect(again).not.toBe(first)
})

test('a refused correction does not hide that an earlier try may be saved', async () => {
  const form = loses({ docId: 'd', stands: 'asBefore' })
  // Replaces the answers set up in loses, which insist on the id of the first try; here a question
  // about either try is answered.
  vi.mocked(post).mockResolvedValue({ invStaus: true, returnData: { docId: 'd', stands: 'asBefore' } })
  noteTry(busiType, form, 'three')
  noteAnswer(busiType, form, { invStaus: false, invMessage: '库存不足，无法开单！' })
  // The refusal of 'three' was a real answer, but that of 'two' is still missing, so the user must
  // be told of it.
  await tellLastBill(busiType)
  expect(toast).toHaveBeenLastCalledWith('上一单已保存，之后的修改没有保存', 3000)
})
