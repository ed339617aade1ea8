// Stories of people who write in one text, letter by letter and through a field like the program's own, and what must be there in the
// end. Every word is new, so each can be followed: nobody's may be lost, come twice, or come back once it was taken out.
import { besideOthers } from '../core/base/text.ts'

/** What a story needs of a person's device. */
export interface Desk {
  text(): string
  write(text: string): void
  /** All that it has told of what gave way to others' words. */
  told(): string
  /** Whether they are in the field. */
  focus(isIn: boolean): void
  online(isUp: boolean): void
  /** The connection dies, and it takes a while until that is noticed. */
  mute(): void
  restart(isKilled: boolean): Promise<void>
}

export interface Chance {
  readonly next: () => number
  readonly below: (count: number) => number
}

const mostly = {
  line: 30,
  on: 16,
  above: 16,
  amid: 8,
  correct: 12,
  takeLine: 7,
  takeWord: 6,
  takeAll: 1,
  undo: 7,
  paste: 5,
}
/** How often each thing happens; on trains there are hours offline, closed programs and connections that die. */
const habits = {
  calm: { ...mostly, offline: 4, close: 0, kill: 0, mute: 0 },
  onTrains: { ...mostly, offline: 12, close: 8, kill: 5, mute: 6 },
}
type Deed = keyof (typeof habits)['calm']
/** What nobody does in a text of one line; a task without words would be no task any more. */
const NOT_IN_A_LINE: readonly string[] = ['line', 'above', 'takeLine', 'takeAll'] satisfies Deed[]

interface Step {
  readonly deed: Deed
  readonly pauseMs: number
  readonly keyMs: number
  /** Where in the text, from 0 to 1. */
  readonly at: number
  readonly words: number
  readonly staysIn: boolean
}

export interface Story {
  /** What stands there before is long known to all. */
  readonly first: string
  readonly isLine: boolean
  readonly people: readonly (readonly Step[])[]
  readonly newWord: (who: number) => string
}

export function tellStory({ next, below }: Chance, people: number, mood: keyof typeof habits, isLine = false): Story {
  const deeds = Object.entries(habits[mood]).flatMap(([deed, often]) =>
    Array.from({ length: isLine && NOT_IN_A_LINE.includes(deed) ? 0 : often }, () => deed as Deed),
  )
  const used = new Set<string>()
  function newWord(who: number): string {
    const letters = Array.from({ length: 4 }, (_, at) =>
      at % 2 ? 'bdfgklmnprstvz'[below(14)] : 'aeiou'[below(5)],
    ).join('')
    const syllables = Array.from({ length: 4 }, (_, at) => syllable(at ? below(19) : LEADS[who]!, below(588))).join('')
    const word = below(2) ? 'ABC'[who] + letters : syllables
    if (used.has(word)) return newWord(who)
    used.add(word)
    return word
  }
  const step = (): Step => ({
    deed: deeds[below(deeds.length)]!,
    pauseMs: next() < 0.5 ? below(1200) : below(9000),
    keyMs: 90 + below(160),
    at: next(),
    words: 1 + below(3),
    staysIn: next() < 0.6,
  })
  return {
    first: Array.from({ length: isLine ? 1 : below(4) }, (_, at) => `${newWord(at % 2)} ${newWord(at % 2)}`).join('\n'),
    isLine,
    people: Array.from({ length: people }, () => Array.from({ length: 3 + below(5) }, step)),
    newWord,
  }
}

/** The first consonants of Korean words tell who writes them, as the first letters of others do. */
const LEADS = [0, 2, 3]
const syllable = (lead: number, rest: number) => String.fromCodePoint(0xac00 + lead * 588 + rest)
const partsOf = (text: string) => text.normalize('NFD')
const writerOf = (word: string) =>
  Math.max('ABC'.indexOf(word[0]!), LEADS.indexOf(partsOf(word).codePointAt(0)! - 0x1100))
/** What stands there after each key. */
const formsOf = (letter: string) =>
  Array.from(partsOf(letter), (_, at) =>
    partsOf(letter)
      .slice(0, at + 1)
      .normalize('NFC'),
  )

const wordsIn = (text: string) => text.split(/\s+/).filter(Boolean)
const placeOf = (text: string, word: string) => ` ${text} `.replace(/\s/g, ' ').indexOf(` ${word} `)

/** What must become of the words. */
class Ledger {
  readonly #isLine: boolean
  /** Of each word that somebody has finished: whether it was taken out last. */
  readonly #isOut = new Map<string, boolean>()
  readonly #sentences: { readonly who: number; readonly words: readonly string[] }[] = []
  readonly #corrections: { readonly from: string; readonly to: string; readonly who: number }[] = []
  /** Beginnings of words that somebody took out while another was writing them, and the words. */
  readonly #torn = new Set<string>()
  readonly #tornWords = new Set<string>()
  /** What an undo has left of words. */
  readonly #halves = new Set<string>()

  constructor(isLine: boolean) {
    this.#isLine = isLine
  }

  /** They are about to be written. */
  expect(who: number, words: readonly string[]): void {
    this.#sentences.push({ who, words })
  }

  expectCorrection(from: string, to: string, who: number): void {
    this.expect(who, [to])
    this.#corrections.push({ from, to, who })
  }

  note(who: number, before: readonly string[], after: readonly string[], isUndo: boolean): void {
    for (const word of before.filter((each) => !after.includes(each))) {
      if (this.#isOut.has(word)) this.#isOut.set(word, true)
      else if (writerOf(word) !== who) this.#tear(who, word, before)
    }
    const isWhole = (word: string) => this.#sentences.some(({ words }) => words.includes(word))
    for (const word of after.filter((each) => !before.includes(each))) if (isWhole(word)) this.#isOut.set(word, false)
    if (isUndo) for (const word of after) if (!this.#isOut.has(word)) this.#halves.add(word)
  }

  #tear(who: number, part: string, before: readonly string[]): void {
    this.#torn.add(part)
    const isBegun = (word: string) => partsOf(word).startsWith(partsOf(part)) && !before.includes(word)
    const sentence = this.#sentences.findLast((each) => each.who !== who && each.words.some(isBegun))
    for (const word of sentence?.words.filter(isBegun) ?? []) this.#tornWords.add(word)
  }

  faultsIn(text: string, told: string): string[] {
    const there = wordsIn(text)
    const known = [...this.#isOut.keys()]
    const isWhole = (word: string) => this.#sentences.some(({ words }) => words.includes(word))
    const faults = [...this.#isOut].flatMap(([word, isOut]) => {
      const count = there.filter((each) => each === word).length
      if (count > 1) return [`${word} is doubled`]
      if (isOut && count) return [`${word} is back`]
      if (isOut || count || this.#tornWords.has(word) || told.includes(word)) return []
      // Of two who go on from one beginning the second one's rest is a word of its own.
      if (this.#isLine && there.some((rest) => !isWhole(rest) && word.endsWith(rest))) return []
      return [`${word} is missing${!this.#isLine && this.#isContested(word) ? ONE_WORD : ''}`]
    })
    const isExcused = (word: string) =>
      this.#halves.has(word) ||
      known.some((each) => word.includes(each)) ||
      [...this.#torn].some((part) => word.includes(part) || known.includes(part + word))
    const scraps = there.filter((word) => !isWhole(word) && !isExcused(word))
    return [...faults, ...scraps.map((word) => `${word} is a scrap`)]
  }

  #isContested(word: string): boolean {
    const own = this.#corrections.find(({ to }) => to === word)
    return this.#corrections.some(({ from, who }) => from === own?.from && who !== own.who)
  }
}

/** Of two who correct one word of a text before either sees the other, nothing can tell who is right. */
export const ONE_WORD = ', which two have corrected at once'

/** Somebody in a field: what others write moves their caret along. */
export class Writer {
  text = ''
  caret = 0
  /** What an undo leads back to. */
  earlier: string[] = []
  #seen = ''
  readonly #desk: Desk
  readonly #wait: Clock['wait']
  readonly #note: (before: string, after: string, isUndo: boolean) => void

  constructor(
    desk: Desk,
    wait: Clock['wait'],
    note: (before: string, after: string, isUndo: boolean) => void = () => {},
  ) {
    this.#desk = desk
    this.#wait = wait
    this.#note = note
  }

  look(): void {
    const now = this.#desk.text()
    if (now === this.#seen) return
    this.#seen = now
    Object.assign(this, besideOthers(this.text, this.caret, now))
    this.earlier = []
  }

  put(next: string, to: number, isUndo = false): void {
    this.#note(this.text, next, isUndo)
    ;[this.text, this.caret] = [next, to]
    this.#desk.write(next)
    this.#seen = this.#desk.text()
  }

  async type(letters: string, keyMs: number): Promise<void> {
    for (const letter of letters) {
      this.look()
      this.earlier.push(this.text)
      for (const [at, form] of formsOf(letter).entries()) {
        if (at) this.look()
        const { text, caret } = this
        const from = caret - Math.min(at, 1)
        this.put(text.slice(0, from) + form + text.slice(caret), from + form.length)
        await this.#wait(keyMs)
      }
    }
  }
}

export interface Clock {
  readonly wait: (ms: number) => Promise<unknown>
  /** Until everybody has everything. */
  readonly settle: () => Promise<unknown>
}

/** Answers what went wrong, and what was done, for whoever looks into it. */
export async function playStory(
  { first, isLine, people, newWord }: Story,
  desks: readonly Desk[],
  { wait, settle }: Clock,
): Promise<{ readonly faults: readonly string[]; readonly told: readonly string[] }> {
  const ledger = new Ledger(isLine)
  const told = [`They have ${JSON.stringify(first)}`]
  ledger.expect(0, wordsIn(first))
  ledger.note(0, [], wordsIn(first), false)
  desks[0]!.write(first)
  await settle()

  async function live(who: number): Promise<void> {
    const desk = desks[who]!
    const say = (what: string) => told.push(`${'ABC'[who]} ${what}`)
    const writer = new Writer(desk, wait, (before, after, isUndo) =>
      ledger.note(who, wordsIn(before), wordsIn(after), isUndo),
    )
    const sentence = (count: number) => {
      const words = Array.from({ length: count }, () => newWord(who))
      ledger.expect(who, words)
      return words.join(' ')
    }

    for (const { deed, pauseMs, keyMs, at, words, staysIn } of people[who]!) {
      await wait(pauseMs)
      desk.focus(true)
      writer.look()
      const { text } = writer
      const lines = text.split('\n')
      const line = Math.floor(at * lines.length)
      const start = lines.slice(0, line).reduce((sum, { length }) => sum + length + 1, 0)
      const word = wordsIn(text)[Math.floor(at * wordsIn(text).length)]
      const wordEnd = word ? placeOf(text, word) + word.length : 0
      const write = async (place: number, before: string) => {
        const said = sentence(words)
        say(`${deed} ${JSON.stringify(lines[line])}: ${said}`)
        writer.caret = place
        await writer.type(before + said, keyMs)
      }
      const takeOut = (from: number, to: number) => {
        say(`takes out ${JSON.stringify(text.slice(from, to))}`)
        writer.earlier.push(text)
        writer.put(text.slice(0, from) + text.slice(to), from)
      }
      if (deed === 'line') await write(text.length, text && '\n')
      else if (deed === 'on') await write(start + lines[line]!.length, lines[line] ? ' ' : '')
      else if (deed === 'amid' && word) await write(wordEnd, ' ')
      else if (deed === 'above') {
        if (text) writer.put(`${text.slice(0, start)}\n${text.slice(start)}`, start)
        await wait(keyMs)
        await write(writer.caret, '')
      } else if (deed === 'correct' && word && word.length >= 4) {
        const ending = `x${newWord(who).slice(2)}`
        ledger.expectCorrection(word, word.slice(0, -1) + ending, who)
        say(`corrects ${word} to ${word.slice(0, -1) + ending}`)
        writer.put(text.slice(0, wordEnd - 1) + text.slice(wordEnd), wordEnd - 1)
        await wait(keyMs)
        await writer.type(ending, keyMs)
      } else if (deed === 'takeLine' && lines[line]) {
        const from = line && line === lines.length - 1 ? start - 1 : start
        takeOut(from, from + lines[line].length + 1)
      }
      if (deed === 'takeWord' && word && !(isLine && word === text))
        takeOut(wordEnd - word.length, wordEnd + Number(text[wordEnd] === ' '))
      else if (deed === 'takeAll') takeOut(0, text.length)
      else if (deed === 'undo' && writer.earlier.length) {
        const to = writer.earlier.at(-6) ?? writer.earlier[0]!
        say(`undoes ${JSON.stringify(text)} to ${JSON.stringify(to)}`)
        writer.earlier = []
        writer.put(to, to.length, true)
      } else if (deed === 'paste') {
        const between = isLine ? ' ' : '\n'
        const pasted = `${text && between}${sentence(2)}${between}${sentence(1)}`
        say(`pastes ${JSON.stringify(pasted)}`)
        writer.earlier.push(text)
        writer.put(text + pasted, text.length + pasted.length)
      } else if (deed === 'close' || deed === 'kill') {
        await wait(1500)
        say(deed === 'kill' ? 'has the program killed' : 'closes the program')
        desk.focus(false)
        await wait(300)
        await desk.restart(deed === 'kill')
      } else if (deed === 'mute' || deed === 'offline') {
        say(`is ${deed}`)
        if (deed === 'mute') desk.mute()
        else desk.online(false)
        await wait(500)
      }
      await wait(keyMs)
      if (!staysIn) desk.focus(false)
      if (deed !== 'offline' && at > 0.7) desk.online(true)
    }
    await wait(300)
    desk.focus(false)
    desk.online(true)
  }
  await Promise.all(desks.map((_, who) => live(who)))
  await settle()

  const texts = desks.map((desk) => desk.text())
  const notices = desks.map((desk) => desk.told())
  const faults = texts.some((text) => text !== texts[0])
    ? ['the texts differ']
    : ledger.faultsIn(texts[0]!, notices.join(' '))
  return { faults, told: [...told, ...notices, ...texts.map((text) => JSON.stringify(text))] }
}
