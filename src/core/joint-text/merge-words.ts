// What two did to one line, put together by whole words. Of a word or number that both have changed the later one counts, never a mixture:
// half of each may be a dose, a time or an amount of money that nobody wrote.
import { sameWords, sharedEnds } from '../base/text-changes.ts'

/** What somebody made of a line. */
interface Version {
  readonly words: readonly string[]
  /** The white space before each. */
  readonly gaps: readonly string[]
  /** The place of what stands there now for each of the earlier words; -1 for one that was taken out. */
  readonly now: readonly number[]
  /** The places of what was added before each of them, and at the end. */
  readonly added: readonly (readonly number[])[]
}

/** A word of the merged line, and its places in both versions; -1 where it has none. */
interface Merged {
  readonly word: string
  readonly ours: number
  readonly theirs: number
}

/** No field of one line takes more. */
const LONGEST_LINE = 1000

/** Marks behind a word are words of their own: often somebody adds no more to it than a comma and the next thing. */
const WORDS = /(\s*)([、。，；：！？]|[^\s、。，；：！？]+?(?=[.,:;!?…]*(?:[\s、。，；：！？]|$))|[.,:;!?…]+)/gu

const isMark = (word: string) => /^[.,:;!?…、。，；：！？]/u.test(word)
const hasDigit = (word: string) => /\d/.test(word)

/** "010 1234", "3시 30분", "500 mg" and "€ 20" each say one thing. */
const isOneNumber = (word: string, next: string) =>
  (hasDigit(next) && (hasDigit(word) || /^\p{Sc}$/u.test(word))) ||
  (/^[\d.,/-]+$/.test(word) && !isMark(next) && /^(?:.|[\p{Script=Latin}µ°]{2,4})$/u.test(next))

/** `theirs` is added last, and is the later one, unless told otherwise. Whoever `goesOn` with their own words stays right behind these. */
export function mergeWords(ours: string, base: string, theirs: string, isOursLater = false, goesOn = false): string {
  if (ours === base || ours === theirs) return theirs
  if (theirs === base) return ours
  if (Math.max(ours.length, base.length, theirs.length) > LONGEST_LINE) return isOursLater ? ours : theirs
  const old = Array.from(base.matchAll(WORDS), ([, , word]) => word!)
  const [one, other] = [versionOf(old, ours), versionOf(old, theirs)]
  const line: Merged[] = []
  for (let at = 0, end = 0; at <= old.length; at = end) {
    line.push(...bothAdded(one, other, at, goesOn))
    end = at + 1
    while (end < old.length && isOneNumber(old[end - 1]!, old[end]!)) end++
    if (at < old.length) line.push(...whatCounts(old.slice(at, end), one, other, { at, isOursLater }))
  }
  // The word before a comma may be gone.
  while (line[0] && isMark(line[0].word) && line[0].ours !== 0 && line[0].theirs !== 0) line.shift()
  return textOf(line, one, other) + /\s*$/.exec(theirs)![0]
}

function versionOf(old: readonly string[], line: string): Version {
  const found = Array.from(line.matchAll(WORDS))
  const words = found.map(([, , word]) => word!)
  const now = old.map(() => -1)
  const added: number[][] = [...old, ''].map(() => [])
  let [from, start] = [0, 0]
  for (const [at, place] of [...sameWords(old, words), [old.length, words.length] as const]) {
    // Between two words that stayed.
    const isOne = at - from === 1 && place - start === 1
    for (; start < place; start++) {
      const became = old.findIndex((word, i) => i >= from && i < at && mayBecome(word, words[start]!, isOne))
      if (became < 0) added[from]!.push(start)
      else {
        now[became] = start
        from = became + 1
      }
    }
    now[at] = place
    ;[from, start] = [at + 1, place + 1]
  }
  return { words, gaps: found.map(([, gap]) => gap!), now, added }
}

/** Another number, or a word that was corrected; in the place of `one` word any other may stand. */
function mayBecome(word: string, next: string, isOne: boolean): boolean {
  if (isOne) return isMark(word) === isMark(next)
  if (hasDigit(word) || hasDigit(next)) return hasDigit(word) && hasDigit(next)
  const [start, end] = sharedEnds([...word], [...next])
  return (start + end) * 2 >= Math.max(word.length, next.length)
}

/** Of one word, or of one number in several words. What one has changed stays where the other took it out. */
function whatCounts(
  old: readonly string[],
  one: Version,
  other: Version,
  { at, isOursLater }: { readonly at: number; readonly isOursLater: boolean },
): Merged[] {
  const placesIn = ({ now, added }: Version) =>
    old.flatMap((_, i) => [...(i ? added[at + i]! : []), ...(now[at + i]! < 0 ? [] : [now[at + i]!])])
  const [ours, theirs] = [placesIn(one), placesIn(other)]
  const isAsBefore = (places: readonly number[], { words }: Version) =>
    places.length === old.length && places.every((place, i) => words[place] === old[i])
  const isOurs =
    isAsBefore(theirs, other) || (!isAsBefore(ours, one) && (isOursLater ? ours.length > 0 : !theirs.length))
  const isPaired = ours.length === theirs.length
  return (isOurs ? ours : theirs).map((place, i) => ({
    word: (isOurs ? one : other).words[place]!,
    ours: isOurs || isPaired ? ours[i]! : -1,
    theirs: !isOurs || isPaired ? theirs[i]! : -1,
  }))
}

/** What both have added alike stands there once. */
function bothAdded(one: Version, other: Version, at: number, goesOn: boolean): Merged[] {
  const ours = one.added[at]!.map((place) => ({ word: one.words[place]!, ours: place, theirs: -1 }))
  const theirs = other.added[at]!.map((place) => ({ word: other.words[place]!, ours: -1, theirs: place }))
  const [said, saidToo] = [ours, theirs].map((words) => ` ${words.map(({ word }) => word).join(' ')} `) as [
    string,
    string,
  ]
  if (!theirs.length || said.includes(saidToo)) return ours
  if (!ours.length || saidToo.includes(said)) return theirs
  // "milk" that became "milk, bread" and "milk 2" is "milk 2, bread".
  const isTheirsFirst = goesOn || (isMark(ours[0]!.word) && !isMark(theirs[0]!.word))
  return isTheirsFirst ? [...theirs, ...ours] : [...ours, ...theirs]
}

/** Words that touch only now get a space between them. */
function textOf(line: readonly Merged[], one: Version, other: Version): string {
  const last = { ours: -1, theirs: -1 }
  const gapBefore = ({ word, ours, theirs }: Merged, i: number) => {
    const { ours: oneBefore, theirs: otherBefore } = line[i - 1] ?? last
    if (theirs >= 0 && theirs === otherBefore + 1 && (otherBefore >= 0 || !i)) return other.gaps[theirs]!
    if (ours >= 0 && ours === oneBefore + 1 && (oneBefore >= 0 || !i)) return one.gaps[ours]!
    return i && !isMark(word) ? ' ' : ''
  }
  return line.map((merged, i) => gapBefore(merged, i) + merged.word).join('')
}
