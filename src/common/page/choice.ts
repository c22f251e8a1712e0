import { closePage, navigateTo, shownPage, type Page, type Params } from '@/shell/pages'

/**
 * A page on which something is chosen for another one, which waits for it:
 *
 *   const selectCustom = choicePage<Custom>('/pages/other/SelectCustom')
 *
 *   doc.partner = await selectCustom.open()   // the page that needs a customer
 *   selectCustom.give(custom)                 // the page that offers them
 *
 * Whoever goes back without a choice never gets past the `await`: begin nothing before it that has to end.
 */
export function choicePage<Choice, Given extends object = Params>(path: string) {
  /** By page, as one may be opened on the way from another. */
  const waiting = new WeakMap<Page, (choice: Choice) => void>()
  return {
    async open(given?: Given): Promise<Choice> {
      await navigateTo(path, given as Params)
      const page = shownPage.value!
      const choice = await new Promise<Choice>(resolve => waiting.set(page, resolve))
      closePage(page)
      return choice
    },
    give: (choice: Choice) => waiting.get(shownPage.value!)?.(choice),
  }
}
