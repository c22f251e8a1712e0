export type Field = HTMLInputElement | HTMLTextAreaElement

/** Where somebody can type now. */
export const fieldWithCursor = () => document.activeElement?.closest<Field>(':is(input, textarea):read-write')

export const isSearch = (field: EventTarget | null): field is HTMLInputElement =>
  field instanceof HTMLInputElement && field.type === 'search'

/** It takes a price, a count or a rate; a phone number is a text. */
export const isForFigure = (field: EventTarget | null): field is HTMLInputElement =>
  field instanceof HTMLInputElement && ['numeric', 'decimal'].includes(field.inputMode)

/** Anything that is written there, but a password, which is taken as it is. */
export const isText = (field: EventTarget | null): field is Field =>
  (field instanceof HTMLTextAreaElement ||
    (field instanceof HTMLInputElement && field.type !== 'password')) &&
  field.selectionStart !== null
