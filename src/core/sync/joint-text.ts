// Two people write into one text at once. A record keeps the last write alone, so each device sees to it that this write holds what was
// written on it: where that stands already, else beneath the words of the other.

/** Their text with what was written here. `versions` are what stood here, from before the first key to after the last one. */
export function joinTexts(versions: readonly string[], theirs: string): string {
  const { forms, next } = formsOf(versions)
  const { lines, words } = forms[0]!
  // Words that were only taken out here, and stand there as before, were brought back by whoever is writing them.
  if (theirs === versions[0] && !words) return theirs
  if (versions.includes(theirs)) return versions.at(-1)!
  const [known, instead] =
    forms
      .flatMap((form) => [[form.lines, lines] as const, [form.words, words] as const])
      .find(([there]) => hasLines(theirs, there)) ?? []
  if (known !== undefined && !isApart(versions, lines, known, theirs)) return withLines(theirs, known, instead!)
  // Somebody may go on in the same line.
  if (!words || hasWords(theirs, words)) return theirs
  const grown = withGrownLines(versions, lines, theirs)
  const there = grown.split('\n').map((line) => line.trim())
  const isThere = (line: string) => !line.trim() || there.includes(line.trim())
  const missing = lines.split('\n').every(isThere) ? [] : words.split('\n').filter((line) => !isThere(line))
  if (!missing.length) return grown
  if (hasLines(grown, next)) return withLines(grown, next, [...missing, next].join('\n'))
  return [...(grown.trim() ? [grown.trimEnd()] : []), ...missing].join('\n')
}

/** Of several lines that were written here, some stand there beside `known`: the other has written between them. */
function isApart(versions: readonly string[], lines: string, known: string, theirs: string): boolean {
  const here = lines.split('\n')
  const beside = linesOf(withLines(theirs, known, ''))
  const isBeside = (line: string) => beside.includes(line) || partIn(beside, versions, line) !== undefined
  return here.length > 1 && here.some((line) => line.trim() && !known.split('\n').includes(line) && isBeside(line))
}

/** Each line that has arrived in part is whole then. */
function withGrownLines(versions: readonly string[], lines: string, theirs: string): string {
  const there = theirs.split('\n')
  for (const line of lines.split('\n')) {
    const part = there.includes(line) ? undefined : partIn(there, versions, line)
    if (part !== undefined) there[there.indexOf(part)] = line
  }
  return there.join('\n')
}

/** The newest form of a line, from while it was written, that stands among these. One that is a line of its own by now is none. */
function partIn(there: readonly string[], versions: readonly string[], line: string): string | undefined {
  const now = linesOf(versions.at(-1)!)
  let form = line
  for (let at = versions.length - 1; at > 0; at--) {
    const { from, to } = changedLines(versions[at - 1]!, versions[at]!)
    const place = to.indexOf(form)
    if (place < 0) continue
    if (from.length !== to.length || !from[place]!.trim()) return undefined
    form = from[place]!
    if (there.includes(form) && !now.includes(form)) return form
  }
  return undefined
}

/** Whether the next version was written where the last one was, and not above or below other lines. */
export function isSamePlace(versions: readonly string[], next: string): boolean {
  const [before, last] = versions.slice(-2).map(linesOf)
  if (!before || !last) return true
  const [from, behind] = sharedEnds([before, last])
  const [nextFrom, nextBehind] = sharedEnds([last, linesOf(next)])
  return nextFrom <= last.length - behind && last.length - nextBehind >= from
}

/** The lines in which two versions of a text differ, as they are in each. */
export function changedLines(before: string, text: string): { readonly from: string[]; readonly to: string[] } {
  const [old, now] = [linesOf(before), linesOf(text)]
  const [above, below] = sharedEnds([old, now])
  return { from: old.slice(above, old.length - below), to: now.slice(above, now.length - below) }
}

const linesOf = (text: string): string[] => (text ? text.split('\n') : [])

interface Form {
  /** All of the lines that were written in. */
  readonly lines: string
  /** What is new in them. */
  readonly words: string
}

/** The lines of each version in which anything was written, the newest first, and the line that follows them. */
function formsOf(versions: readonly string[]): { readonly forms: readonly Form[]; readonly next: string } {
  const texts = versions.map(linesOf)
  const before = texts[0]!
  const [above, below] = sharedEnds(texts)
  const parts = texts.map((lines) => lines.slice(above, lines.length - below).join('\n'))
  // What was typed may end like a line that was taken out next.
  const steps = parts.slice(1).map((part, at) => sharedEnds([parts[at]!, part]))
  const [start, end] = [0, 1].map((side) => Math.min(...steps.map((ends) => ends[side]!))) as [number, number]
  const forms = parts.map((part) => {
    const stop = part.length - end
    const cuts = (at: number) => /^\S\S$/.test(part.slice(Math.max(0, at - 1), at + 1))
    const wordStart = cuts(start) ? start - /\S*$/.exec(part.slice(0, start))![0].length : start
    const wordEnd = cuts(stop) ? stop + /^\S*/.exec(part.slice(stop))![0].length : stop
    return { lines: part, words: stop > start ? part.slice(wordStart, wordEnd).trim() : '' }
  })
  return { forms: forms.toReversed(), next: before[before.length - below] ?? '' }
}

/** How much all of them have in common at their start, and behind that at their end. */
function sharedEnds(all: readonly (string | readonly string[])[]): [start: number, end: number] {
  const first = all[0]!
  const shared = (most: number, isSame: (other: string | readonly string[], count: number) => boolean) => {
    let least = most
    for (const other of all) {
      let count = 0
      while (count < least && isSame(other, count)) count++
      least = count
    }
    return least
  }
  const shortest = Math.min(...all.map(({ length }) => length))
  const start = shared(shortest, (other, count) => other[count] === first[count])
  return [start, shared(shortest - start, (other, count) => other.at(-1 - count) === first.at(-1 - count))]
}

/** Not within longer words. */
function hasWords(text: string, words: string): boolean {
  const parts = text.split(words)
  return parts.slice(1).some((after, at) => !/[\p{L}\p{N}]$/u.test(parts[at]!) && !/^[\p{L}\p{N}]/u.test(after))
}

const placeOf = (text: string, lines: string) => `\n${text}\n`.indexOf(`\n${lines}\n`)

const hasLines = (text: string, lines: string) => lines.trim() !== '' && placeOf(text, lines) >= 0

/** An empty text takes the lines out. */
function withLines(text: string, lines: string, next: string): string {
  const at = placeOf(text, lines)
  const [before, after] = [text.slice(0, at), text.slice(at + lines.length)]
  return next.trim() ? before + next + after : before ? before.slice(0, -1) + after : after.slice(1)
}
