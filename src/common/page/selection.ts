import { navigateBack, onShow, pageBelow, type Page, type PageState } from '@/shell/pages'

/**
 * How a picker hands over its choice: it writes a field that the page below waits for and goes back.
 * Leaving a picker without a choice writes nothing.
 */
export function returnSelection(picker: Page, selection: PageState): void {
  const caller = pageBelow(picker)
  if (caller) Object.assign(caller.state, selection)
  navigateBack()
}

/** Applies a picker's choice once, when the page is shown again, so that nothing changed since comes back. */
export function useSelectionReturn<T>(state: PageState, field: string, apply: (choice: T) => unknown): void {
  onShow(() => {
    const choice = state[field]
    if (choice === null || choice === undefined || choice === '') return
    state[field] = null
    return apply(choice as T)
  })
}
