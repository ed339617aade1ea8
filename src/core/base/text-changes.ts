// Where two forms of a text differ, as somebody would tell it who has changed the one into the other: letters within a word, and whole
// words and lines.
export const isInWord = (letter: string | undefined): boolean => letter !== undefined && /\S/.test(letter)

export interface Change {
  /** In the earlier text. */
  at: number
  count: number
  letters: string[]
}

/** More words than this are compared as one piece. */
const MOST_PAIRS = 2 ** 22

export function changesIn(before: readonly string[], now: readonly string[]): Change[] {
  let [start, end] = sharedEnds(before, now)
  const [longer, shortest] = before.length > now.length ? [before, now.length] : [now, before.length]
  const size = longer.length - shortest
  if (start + end === shortest) {
    if (!size) return []
    start = wholePiece(longer, start, size)
    end = shortest - start
    return [{ at: start, count: before.length - start - end, letters: now.slice(start, now.length - end) }]
  }
  while (start && isInWord(before[start - 1])) start--
  while (end && isInWord(before.at(-end))) end--
  return changedWords(wordsIn(before, start, end), wordsIn(now, start, end), start).map((change) =>
    withoutShared(change, before),
  )
}

export function sharedEnds(one: readonly string[], other: readonly string[]): [start: number, end: number] {
  const shortest = Math.min(one.length, other.length)
  let [start, end] = [0, 0]
  while (start < shortest && one[start] === other[start]) start++
  while (end < shortest - start && one.at(-1 - end) === other.at(-1 - end)) end++
  return [start, end]
}

/** In one place. */
export function onlyAdds(before: string, now: string): boolean {
  let start = 0
  while (start < before.length && before[start] === now[start]) start++
  return now.length >= before.length && now.endsWith(before.slice(start))
}

/** Of "an|an|as" and "an|as" the lines tell which one went: of all places where the piece may have been, it fills the best one. */
function wholePiece(letters: readonly string[], last: number, size: number): number {
  const isBreak = (at: number) => at === 0 || at === letters.length || letters[at - 1] === '\n' || letters[at] === '\n'
  const edge = (at: number) => (isBreak(at) ? 2 : isInWord(letters[at - 1]) && isInWord(letters[at]) ? 0 : 1)
  let [best, most] = [last, -1]
  for (let at = last; at >= 0; at--) {
    const edges = [edge(at), edge(at + size)] as const
    const worth = Math.min(...edges) * 3 + Math.max(...edges)
    if (worth > most && size > 1) [best, most] = [at, worth]
    if (letters[at - 1] !== letters[at - 1 + size]) break
  }
  return best
}

const wordsIn = (letters: readonly string[], start: number, end: number): string[] =>
  letters
    .slice(start, letters.length - end)
    .join('')
    .match(/\s|\S+/g) ?? []

/** The longest row of words that both have, by their places. */
export function sameWords(old: readonly string[], now: readonly string[]): [at: number, place: number][] {
  const row = Array.from({ length: old.length + 1 }, () => new Uint32Array(now.length + 1))
  for (let i = old.length; i--;)
    for (let j = now.length; j--;)
      row[i]![j] = old[i] === now[j] ? row[i + 1]![j + 1]! + 1 : Math.max(row[i + 1]![j]!, row[i]![j + 1]!)
  const same: [number, number][] = []
  for (let [i, j] = [0, 0]; i < old.length && j < now.length;)
    if (old[i] === now[j]) same.push([i++, j++])
    else if (row[i + 1]![j]! >= row[i]![j + 1]!) i++
    else j++
  return same
}

function changedWords(old: readonly string[], now: readonly string[], start: number): Change[] {
  const lettersIn = (words: readonly string[]) => [...words.join('')]
  if (old.length * now.length > MOST_PAIRS) {
    return [{ at: start, count: lettersIn(old).length, letters: lettersIn(now) }]
  }
  const changes: Change[] = []
  let [from, next, at] = [0, 0, start]
  for (const [i, j] of [...sameWords(old, now), [old.length, now.length] as const]) {
    const change = { at, count: lettersIn(old.slice(from, i)).length, letters: lettersIn(now.slice(next, j)) }
    if (change.count || change.letters.length) changes.push(change)
    at += change.count + lettersIn(old.slice(i, i + 1)).length
    ;[from, next] = [i + 1, j + 1]
  }
  return changes
}

/** "before" and "mine" share a letter, and yet are two words. */
function withoutShared({ at, count, letters }: Change, before: readonly string[]): Change {
  const [start, end] = sharedEnds(before.slice(at, at + count), letters)
  if ((start + end) * 2 < Math.max(count, letters.length)) return { at, count, letters }
  return { at: at + start, count: count - start - end, letters: letters.slice(start, letters.length - end) }
}
