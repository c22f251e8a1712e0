/** A word by which customers are put together for a round. */
export interface Label {
  dictId: string
  itemText: string
}

/** The company's list of words that holds them. */
export const customLabels = 'Custom_Lable'
