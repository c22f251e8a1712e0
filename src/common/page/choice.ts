import { closePage, navigateTo, onShow, pageBelow, thisPage, type Page, type Params } from '@/shell/pages'

/**
 * A page on which something is chosen for the page below it. Both ends name it, so what is handed over has one type:
 *
 *   const selectCustom = choicePage<Custom>('/pages/other/SelectCustom', 'customValue')
 *
 *   useChoice(selectCustom, custom => (doc.partner = custom))   // the page that needs a customer
 *   selectCustom.open()
 *
 *   giveChoice(page, selectCustom, custom)                      // the page that offers them
 */
export interface ChoicePage<T, Given extends object = Params> {
  /** The field of the page below that takes the choice. */
  field: string
  open: (given?: Given) => Promise<void>
  /** Never there: it only tells the type of what is chosen. */
  gives?: (choice: T) => void
}

export const choicePage = <T, Given extends object = Params>(
  path: string,
  field: string,
): ChoicePage<T, Given> => ({ field, open: given => navigateTo(path, given as Params) })

/** Hands a choice over and goes back. Whoever leaves such a page without one hands over nothing. */
export function giveChoice<T>(
  picker: Page,
  { field }: Pick<ChoicePage<T>, 'field' | 'gives'>,
  choice: T,
): void {
  const caller = pageBelow(picker)
  if (caller) caller.state[field] = choice
  closePage(picker)
}

/** Takes a choice when the page is shown again, and once, so that nothing changed since comes back. */
export function useChoice<T>(
  { field }: Pick<ChoicePage<T>, 'field' | 'gives'>,
  take: (choice: T) => unknown,
): void {
  const page = thisPage()
  onShow(() => {
    const choice = page.state[field] as T | null | undefined
    if (choice === null || choice === undefined) return
    page.state[field] = null
    return take(choice)
  })
}
