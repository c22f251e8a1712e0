// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { modal } from '@/shell/feedback'
import { uploadPictures, type Picked } from './upload'

vi.mock('@/shell/feedback', () => ({ modal: vi.fn() }))

test('failed pictures are named; what was sent is not sent again, and the order stays', async () => {
  const sent: string[] = []
  let refused = ['b']
  vi.stubGlobal('fetch', async (_: string, { body }: { body: FormData }) => {
    const { name } = body.get('file') as File
    // The throw is caught within upload, which leaves this picture without an annex while the
    // others keep theirs.
    if (refused.includes(name)) throw new TypeError('no network')
    sent.push(name)
    return { status: 200 }
  })
  const pictures: Picked[] = ['a', 'b', 'c'].map(name => ({ file: new File(['x'], name) }))

  // Going on without the failed picture runs otherWay, which sets the list to return, before the
  // false ends the loop.
  vi.mocked(modal).mockImplementationOnce(async ({ otherWay }) => {
    await otherWay!()
    return false
  })
  const [a, c, ...more] = (await uploadPictures(pictures))!
  expect(more).toEqual([])
  expect(modal).toHaveBeenCalledWith(expect.objectContaining({ title: '第2张图片上传失败！' }))
  // Ten digits of seconds, three zeros for the milliseconds, then the picture's index 0.
  expect(a!.relativePath).toMatch(/^karvo\/phoneImg\/\d{4}\/\d\d\/\d\d\/\d{10}0000-\w+\.jpg$/)

  // False without otherWay means going back, so no list is given.
  vi.mocked(modal).mockResolvedValueOnce(false)
  expect(await uploadPictures(pictures), 'on the way back').toBeUndefined()

  vi.mocked(modal).mockImplementationOnce(async () => {
    refused = []
    return true
  })
  // The list follows the pictures, although b was sent last.
  expect(await uploadPictures(pictures)).toEqual([a, pictures[1]!.annex, c])
  expect(sent).toEqual(['a', 'c', 'b'])
})
