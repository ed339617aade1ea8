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

/** `theirs` is added last, and is the later one, unless told otherwise. What gives way to the later one is put into `lost`. */
export function mergeWords(
  ours: string,
  base: string,
  theirs: string,
  isOursLater = false,
  lost: string[] = [],
): string {
  if (ours === base || ours === theirs) return theirs
  if (theirs === base) return ours
  if (Math.max(ours.length, base.length, theirs.length) > LONGEST_LINE) {
    lost.push(isOursLater ? theirs : ours)
    return isOursLater ? ours : theirs
  }
  const old = Array.from(base.matchAll(WORDS), ([, , word]) => word!)
  const [one, other] = inOwnWords(old, versionOf(old, ours), versionOf(old, theirs))
  const line: Merged[] = []
  const addBefore = (at: number) => {
    const hasWrittenOnto = ({ words, now }: Version) => at > 0 && apart(old[at - 1]!, words[now[at - 1]!] ?? '') !== ''
    line.push(...bothAdded(one, other, at, hasWrittenOnto(other) && !hasWrittenOnto(one)))
  }
  for (const thing of thingsIn(old)) {
    addBefore(thing.from)
    line.push(...whatCounts(thing, one, other, { isOursLater, lost }))
  }
  addBefore(old.length)
  // The word before a comma may be gone.
  while (line[0] && isMark(line[0].word) && line[0].ours !== 0 && line[0].theirs !== 0) line.shift()
  return textOf(line, one, other) + /\s*$/.exec(theirs)![0]
}

/** A word, or one number in several words. */
interface Thing {
  readonly from: number
  readonly old: readonly string[]
}

function thingsIn(old: readonly string[]): Thing[] {
  const starts = old.flatMap((word, at) => (at && isOneNumber(old[at - 1]!, word) ? [] : [at]))
  return starts.map((from, i) => ({ from, old: old.slice(from, starts[i + 1]) }))
}

const placesOf = ({ from, old }: Thing, { now, added }: Version) =>
  old.flatMap((_, i) => [...(i ? added[from + i]! : []), ...(now[from + i]! < 0 ? [] : [now[from + i]!])])

function isAsBefore(thing: Thing, version: Version): boolean {
  const places = placesOf(thing, version)
  return places.length === thing.old.length && places.every((place, i) => version.words[place] === thing.old[i])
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

/** With a space before or behind what somebody wrote right onto a word; empty for another word. A digit more makes another number. */
function apart(word: string, next: string): string {
  const isBehind = next.startsWith(word)
  if (isMark(word) || next.length <= word.length || !(isBehind || next.endsWith(word))) return ''
  const more = isBehind ? next.slice(word.length) : next.slice(0, -word.length)
  if (hasDigit(word) && hasDigit(more)) return ''
  return isBehind ? `${word} ${more}` : `${more} ${word}`
}

/** "a" may as well have become "and", and "5" that became "5mg" is a dose. */
const staysItself = (word: string) => /(?:..|[\p{Script=Hangul}\p{Lu}])$/u.test(word) && !/\d$/.test(word)
/** Such as "으로", which says nothing without its word. */
const isEnding = (parts: string) =>
  /[\d\p{Script=Hangul}] \p{Script=Hangul}|\p{Script=Latin} \p{Script=Latin}/u.test(parts)

/**
 * Whoever writes onto a word has not corrected it. Where the other one has changed it, too, what was written there is a word of its own: "6명" that
 * became "6명KIDS" and "6명으로 변경" is "6명으로 변경 KIDS".
 */
function inOwnWords(old: readonly string[], one: Version, other: Version): [Version, Version] {
  let [ours, theirs] = [one, other]
  for (const thing of thingsIn(old))
    for (const [i, word] of thing.old.entries()) {
      if (isAsBefore(thing, ours) || isAsBefore(thing, theirs)) break
      const at = thing.from + i
      const [next, nextToo] = [ours, theirs].map(({ words, now }) => words[now[at]!] ?? word) as [string, string]
      if (next === nextToo) continue
      const [parts, partsToo] = [apart(word, next), apart(word, nextToo)]
      if (next !== word && apart(next, nextToo)) ours = withWord(old, ours, at, word)
      else if (nextToo !== word && apart(nextToo, next)) theirs = withWord(old, theirs, at, word)
      else if (parts && partsToo) {
        if (isEnding(partsToo) && !isEnding(parts)) ours = withWord(old, ours, at, parts)
        else theirs = withWord(old, theirs, at, partsToo)
      } else if (!staysItself(word)) continue
      else if (parts) ours = withWord(old, ours, at, parts)
      else if (partsToo) theirs = withWord(old, theirs, at, partsToo)
    }
  return [ours, theirs]
}

function withWord(old: readonly string[], { words, gaps, now }: Version, at: number, text: string): Version {
  const line = words.map((word, place) => gaps[place]! + (place === now[at] ? text : word))
  return versionOf(old, line.join(''))
}

/** Another number, or a word that was corrected; in the place of `one` word any other may stand. */
function mayBecome(word: string, next: string, isOne: boolean): boolean {
  if (isOne) return isMark(word) === isMark(next)
  if (staysItself(word) && apart(word, next)) return true
  if (hasDigit(word) || hasDigit(next)) return hasDigit(word) && hasDigit(next)
  const [start, end] = sharedEnds([...word], [...next])
  return (start + end) * 2 >= Math.max(word.length, next.length)
}

/** What one has changed stays where the other took it out. */
function whatCounts(
  thing: Thing,
  one: Version,
  other: Version,
  { isOursLater, lost }: { readonly isOursLater: boolean; readonly lost: string[] },
): Merged[] {
  const [ours, theirs] = [placesOf(thing, one), placesOf(thing, other)]
  const isOurs =
    isAsBefore(thing, other) || (!isAsBefore(thing, one) && (isOursLater ? ours.length > 0 : !theirs.length))
  const [version, places] = isOurs ? [other, theirs] : [one, ours]
  if (places.length && !isAsBefore(thing, version)) lost.push(places.map((place) => version.words[place]!).join(' '))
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
