/** Whether the text is a mainland mobile number. */
export const checkMobile = (text: string) => /^1[2-9]\d{9}$/.test(text)
