/** Whether the text is a mainland mobile number. */
export const checkMobile = (text: string) => /^1[2-9]\d{9}$/.test(text)

/** Whether it can be called at all: mobile, with an area code, or a short number; two may stand side by side. */
export const isPhone = (text: string) => /^[+(（]?\d[\d\s()（）/、,，-]{2,}$/.test(text)
