// The texts that take many words. When two people write in one of them, neither gives way; of names, titles and tasks the later counts.

/** By the namespace of their record, without its month. */
const ofRecords: Readonly<Record<string, RegExp>> = {
  ins: /^(text|cue|sum|[cd]\d+)$/,
  wdia: /^(text|line)$/,
  month: /^text$/,
  pad: /^text$/,
  /** The notes of a ledger's weeks and months. */
  lgr: /^(one|next)$/,
  wbox: /^text$/,
}

/** Whether this is one in the planner's extension bag. A task of an inserted page has a text, too, which is a line of its own. */
export function isLongRecordText(ns: string, field: string, record: { readonly k?: unknown } = {}): boolean {
  return record.k !== 'task' && (ofRecords[ns.split('-', 1)[0]!]?.test(field) ?? false)
}
