import { fields, goodsFields, type Choices, type SlipKind } from './kind'

/** One choice as the service keeps it; "0" is on, "1" off. */
export interface PrintSetting {
  code: string
  value: string
}

/** Texts of QR codes, joined by commas. */
const codesIn = (texts = '') =>
  texts
    .split(',')
    .map(text => text.trim())
    .filter(Boolean)

/** What the company chose. Whatever it never touched is printed, and nothing is added to the goods. */
export function choicesIn(records: PrintSetting[]): Choices {
  const values = Object.fromEntries(records.map(({ code, value }) => [code, value]))
  return {
    header: values.header ?? '',
    footer: values.footer ?? '',
    codes: codesIn(values.footerImg),
    shows: Object.fromEntries([
      ...fields.map(field => [field, values[field] !== '1']),
      ...goodsFields.map(field => [field, values[field] === '0']),
    ]) as Choices['shows'],
  }
}

/** The codes of a kind as they are until the company chooses otherwise. */
export function startingChoices({ fields, goodsFields }: Pick<SlipKind<never>, 'fields' | 'goodsFields'>) {
  const all = (captions: object, value: string) => Object.keys(captions).map(code => [code, value])
  return Object.fromEntries([
    ...all(fields, '0'),
    ...(goodsFields ? [...all(goodsFields, '1'), ['footerImg', '']] : []),
    ...['header', 'footer'].map(code => [code, '']),
  ]) as Record<string, string>
}
