import type { Menu } from '@/components/list/kind'

/** Documents that are either valid or void. */
export const validOrVoid: Menu = {
  choices: [
    { text: '已作废', asks: { isWriteBack: 1 } },
    { text: '默认状态', asks: { isWriteBack: 0 } },
  ],
  standard: 1,
}
