// The texts in which two people may write apart. In a long one their letters are joined, in a line their words; of all else the later
// value counts.

/** By the namespace of their record, without its month. */
type Fields = Readonly<Record<string, RegExp>>

const longTexts: Fields = {
  ins: /^(text|cue|sum|[cd]\d+)$/,
  wdia: /^(text|line)$/,
  month: /^text$/,
  pad: /^text$/,
  /** The notes of a ledger's weeks and months. */
  lgr: /^(one|next)$/,
  wbox: /^text$/,
}

const lines: Fields = {
  ins: /^(title|line|by|cm|li\d+)$/,
  /** Goals, to-dos and habits. */
  month: /^(t\d|name)$/,
  mev: /^text$/,
  rtask: /^text$/,
  tlog: /^memo$/,
  bmk: /^name$/,
  pen: /^name$/,
  lgr: /^name$/,
  dpic: /^cap$/,
  cover: /^text$/,
}

interface Kind {
  readonly k?: unknown
}

const isAmong = (fields: Fields, ns: string, field: string) => fields[ns.split('-', 1)[0]!]?.test(field) ?? false

/** Whether this is one in the planner's extension bag. A task of an inserted page has a text, too, which is a line of its own. */
export const isLongRecordText = (ns: string, field: string, { k }: Kind = {}): boolean =>
  k !== 'task' && isAmong(longTexts, ns, field)

export const isLineInRecord = (ns: string, field: string, { k }: Kind = {}): boolean =>
  isAmong(lines, ns, field) || (k === 'task' && field === 'text')
