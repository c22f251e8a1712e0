/** Whether it can be called at all: mobile, with an area code or an extension, or short; two may stand side by side. */
export const isPhone = (text: string) => /^[+(（]?\d[\d\s()（）/、,，转-]{2,}$/.test(text)
