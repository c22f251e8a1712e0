/** No shop counts further in one field: what has eight digits is the barcode that a hand scanner typed into it. */
export const mostPieces = 9_999_999
/** Nor does one thing cost more. */
export const highestPrice = mostPieces
