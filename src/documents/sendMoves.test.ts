/*
 * Plays scripted replies to sendMoves and checks which answer goes out with each call and how the
 * question to the user is worded. The request, the dialog and the unlocking are mocked, so a case
 * is a queue of replies that the loop in sendMoves takes one by one. Answers are kept per tryId in
 * that module and outlive a single call, until a definite reply ends the try.
 */
import { expect, test, vi } from 'vitest'
import { unlockToGoOn } from '@/components/pickers/warehouses'
import { post, type ReplyEnvelope } from '@/common/request/request'
import { modal } from '@/shell/feedback'
import { sendMoves } from './sendMoves'

vi.mock('@/common/request/request', () => ({ post: vi.fn() }))
vi.mock('@/shell/feedback', () => ({ modal: vi.fn() }))
vi.mock('@/components/pickers/warehouses', () => ({ unlockToGoOn: vi.fn() }))

const goods = [{ name: '矿泉水', unitName: '瓶', stands: 27, moves: 24 }]
const counted = { code: 'PD1', countedAt: '2026-05-01T09:30:00', usual: 'stands' as const, goods }
/**
 * Against the 27 that stand, 30 means that goods come in and 24 that they leave; a list with both
 * gets the words for both ways.
 */
const [more, less] = [{ ...goods[0]!, moves: 30 }, goods[0]!]
const asks = (invAsks: object) => ({ invStaus: false, invAsks }) as ReplyEnvelope
const lost: ReplyEnvelope = { invStaus: false, isUnanswered: true }
const done: ReplyEnvelope = { invStaus: true, returnData: 'd' }

test('who has said what becomes of the stock is not asked again by a locked warehouse or a lost answer', async () => {
  vi.mocked(modal).mockResolvedValue(true)
  vi.mocked(unlockToGoOn).mockResolvedValue(true)
  // The first save uses up three replies: the question, the lock and the lost answer. Its repeat
  // and the save of b take one each.
  for (const reply of [asks({ counted }), asks({ locked: 'w' }), lost, done, done])
    vi.mocked(post).mockResolvedValueOnce(reply)
  const save = (tryId: string) => sendMoves('/api/Sale/Save', { tryId })
  expect(await save('a')).toBe(lost)
  expect(await save('a')).toBe(done)
  await save('b')
  expect(modal).toHaveBeenCalledTimes(1)
  const said = vi.mocked(post).mock.calls.map(([, , says]) => says!.afterCount)
  // The lost reply keeps the answer for a, so the repeat begins with stands; b has a tryId of its
  // own and begins with ask.
  expect(said).toEqual(['ask', 'stands', 'stands', 'stands', 'ask'])
})

test.each([
  ['货回来了吗？', '盘点后没动', '盘点后回来', { isVoid: true, goods: [more] }],
  ['货又拿走了吗？', '盘点后没动', '盘点后拿走', { isVoid: true, goods: [less] }],
  ['货退回了吗？', '盘点后没动', '盘点后退回', { isVoid: true, goods: [more, less] }],
  ['货是什么时候拿走的？', '盘点前已拿走', '盘点后才拿走', { goods: [less] }],
  ['货是什么时候收到的？', '盘点前已收到', '盘点后才收到', { goods: [more] }],
  ['货是什么时候进出的？', '盘点前已进出', '盘点后才进出', { goods: [more, less] }],
  ['货是什么时候拿走的？', '盘点前已拿走', '还没拿走', { isWaiting: true, goods: [less] }],
])('%s %s, %s', async (title, confirmText, cancelText, told) => {
  // Confirming picks the usual answer, here stands, and sends the loop on to the second reply,
  // which ends it.
  vi.mocked(modal).mockResolvedValue(true)
  vi.mocked(post)
    .mockResolvedValueOnce(asks({ counted: { ...counted, ...told } }))
    .mockResolvedValueOnce(done)
  await sendMoves('/api/Sale/Save', { tryId: 'c' })
  expect(modal).toHaveBeenLastCalledWith(expect.objectContaining({ title, confirmText, cancelText }))
})
