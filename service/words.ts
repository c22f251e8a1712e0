const segmenter = new Intl.Segmenter('zh', { granularity: 'word' })

/**
 * The words of a text that was typed without blanks: "红色炒锅28" is 红色, 炒锅 and 28. What no dictionary knows, such as a
 * shop's name, is read in twos: 东门老周 is 东门 and 老周. A single character says too little to stand alone and stays with
 * its neighbour, so that 红牛 does not find 红烧牛肉面.
 */
export const wordsOf = (typed: string): string[] =>
  (typed.match(/\p{Script=Han}+|\P{Script=Han}+/gu) ?? [])
    .flatMap(run =>
      /\p{Script=Han}/u.test(run) ? [...segmenter.segment(run)].map(word => word.segment) : run,
    )
    .join(' ')
    .replace(/(?<!\S)\S(?: \S(?!\S))+/gu, singles => singles.replaceAll(' ', '').replace(/..(?=..)/gu, '$& '))
    .replace(/ (?=\S(?!\S))|(?<=^\S) /gu, '')
    .split(' ')

/** What was typed between blanks: each part has to be found, wherever it stands. */
export const partsOf = (keyword: string): string[] => keyword.split(/\s+/).filter(Boolean)
