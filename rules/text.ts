/** Signs that nobody sees come along when a code is copied out of a chat. One of them joins emojis, and stays. */
export const seen = (text: string) => text.replace(/(?!\u200d)\p{Cf}/gu, '')
