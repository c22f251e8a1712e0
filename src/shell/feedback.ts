import { closeToast, showConfirmDialog, showDialog, showLoadingToast, showToast } from 'vant'

/** A short text at the top of the screen, without an icon. */
export function toast(text: string, duration = 2000): void {
  showToast({ message: text, position: 'top', duration })
}

interface Question {
  title?: string
  content?: string
  confirmText?: string
  /** Empty: the only way on is to confirm. */
  cancelText?: string
}

/** Asks in a dialog; true when the user agreed. */
export async function modal({
  title = '',
  content = '',
  confirmText = '确定',
  cancelText = '取消',
}: Question): Promise<boolean> {
  const options = { title, message: content, confirmButtonText: confirmText, cancelButtonText: cancelText }
  try {
    await (cancelText ? showConfirmDialog(options) : showDialog(options))
    return true
  } catch {
    return false
  }
}

let mask: ReturnType<typeof showLoadingToast> | undefined

/** Covers the app while work is under way that must not be disturbed. */
export function showLoading(text: string): void {
  mask = showLoadingToast({ message: text, forbidClick: true, duration: 0 })
}

/** Takes the mask away; a toast shown since then stays. */
export function hideLoading(): void {
  mask?.close()
  mask = undefined
}

export const hideToast = () => closeToast(true)
