import { modal, type Question } from '@/shell/feedback'

/** Tells what stays on the screen until its user has read it. */
export const notice = (told: Pick<Question, 'title' | 'content'>) =>
  modal({ ...told, confirmText: '知道了', cancelText: '' })
