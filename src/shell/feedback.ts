import { h, reactive, ref } from 'vue'
import { ActionSheet, closeToast, showConfirmDialog, showDialog, showToast, Toast } from 'vant'
import { drawOver } from './drawOver'

/** Kept here, because Vant lets the same text, told again, vanish in the first one's time. */
let toastEnds: ReturnType<typeof setTimeout> | undefined
let toastBegan = 0

/** A short text at the top of the screen, without an icon. */
export function toast(text: string, duration = 2000): void {
  clearTimeout(toastEnds)
  showToast({ message: text, position: 'top', duration: 0 })
  toastEnds = setTimeout(closeToast, duration)
  toastBegan = Date.now()
}

/** A message stays behind with its page; what was told on leaving, such as 保存成功, goes along. */
export function leaveToast(): void {
  if (Date.now() - toastBegan > 500) closeToast()
}

export interface Question {
  title?: string
  content?: string
  confirmText?: string
  /** Empty: the only way on is to confirm. */
  cancelText?: string
  /** Where the lesser button leads. Whoever goes back takes neither way. */
  otherWay?: () => unknown
  /** What is agreed to cannot be undone: the way on is red. */
  isDanger?: boolean
}

let lastQuestion: Promise<unknown> = Promise.resolve()

/** Asks in a dialog; true when the user agreed. A question asked meanwhile waits for its turn. */
export async function modal(question: Question): Promise<boolean> {
  const answer = lastQuestion.then(() => ask(question))
  lastQuestion = answer
  mask.questions++
  const way = await answer.finally(() => mask.questions--)
  if (way === 'other') await question.otherWay?.()
  return way === 'agreed'
}

let isLeaving = false

/** The way back closes a question as its lesser button does, but leads nowhere. */
export function leaveQuestion(button: HTMLElement): void {
  isLeaving = true
  button.click()
  isLeaving = false
}

let asked = 0
/** How many questions there have been so far. */
export const questionsAsked = () => asked

function ask({ title = '', content = '', confirmText = '确定', cancelText = '取消', isDanger }: Question) {
  asked++
  let isLeft = false
  const dialog = (cancelText ? showConfirmDialog : showDialog)({
    title,
    message: content,
    messageAlign: content.includes('\n') ? 'left' : undefined,
    confirmButtonText: confirmText,
    confirmButtonColor: isDanger ? 'var(--danger)' : undefined,
    cancelButtonText: cancelText,
    closeOnPopstate: false,
    beforeClose() {
      if (isLeaving) isLeft = true
      return true
    },
  })
  return dialog.then(
    () => !isLeft && ('agreed' as const),
    () => !isLeft && ('other' as const),
  )
}

/**
 * Offers a list at the bottom of the screen, under the name of what it is about; answers with the text that was tapped,
 * if any.
 */
export function chooseAction<const Text extends string>(
  texts: readonly Text[],
  about?: string,
): Promise<Text | undefined> {
  mask.questions++
  return new Promise(resolve => {
    const show = ref(true)
    const remove = drawOver(() =>
      h(ActionSheet, {
        show: show.value,
        description: about,
        actions: texts.map(name => ({ name, color: name === '删除' ? 'var(--danger)' : undefined })),
        cancelText: '取消',
        closeOnClickAction: true,
        closeOnPopstate: false,
        'onUpdate:show': (shown: boolean) => (show.value = shown),
        onSelect: ({ name }: { name?: string }) => resolve(name as Text),
        onClosed() {
          mask.questions--
          resolve(undefined)
          remove()
        },
      }),
    )
  })
}

/** Nothing is under way while the user is asked. */
const mask = reactive({ show: false, message: '', questions: 0 })
let maskIsDrawn = false

/** Covers the app while work is under way that must not be disturbed; toasts lie above it. */
export function showLoading(text: string): void {
  mask.message = text
  mask.show = true
  if (maskIsDrawn) return
  maskIsDrawn = true
  drawOver(() =>
    h(Toast, {
      show: mask.show && !mask.questions,
      message: mask.message,
      type: 'loading',
      duration: 0,
      overlay: true,
      overlayStyle: { background: 'transparent' },
    }),
  )
}

export function hideLoading(): void {
  mask.show = false
}

/** A form that is being saved is covered, and its keyboard closed: a late correction would be lost under 保存成功. */
export function whileSaving<T>(work: () => Promise<T>): Promise<T> {
  if (document.activeElement instanceof HTMLElement) document.activeElement.blur()
  showLoading('正在保存！')
  return work().finally(hideLoading)
}
