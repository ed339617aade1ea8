// One text that several people write in. Each writer, which is one run of the program on one device, only ever adds to a log of its
// own, and the text is what all logs say together. So it is the same wherever the same logs are, in whatever order they came: nothing
// here asks for the time, or for who is connected.
//
// Each letter, each `BACK` and each letter taken out counts one tick of its writer.
import { isRecord } from '../base/json.ts'
import { remembered } from '../base/produce.ts'
import { charCount } from '../base/text.ts'
import { isInWord } from '../base/text-changes.ts'
import { isWhole } from '../records/reading.ts'

/** The first letter hangs on the one with that tick of that writer, before (0) or behind (1) it; each further one behind the last. */
type Typed = readonly [text: string, writer: string, tick: number, side: 0 | 1]
/** So many letters, from that one on. */
type TakenOut = readonly [count: number, writer: string, tick: number]
export type Log = readonly (Typed | TakenOut)[]
export type Logs = Readonly<Record<string, Log>>
/** How many ticks of each writer are known. */
export type Version = Readonly<Record<string, number>>

/** Takes out the last letter of its run that is left. The next one hangs before that: a syllable grows by taking its own place. */
export const BACK = '\b'
/** A letter that was taken out. It is the highest of all, so that of two forms of one log the emptied one wins. */
export const GONE = '\uffff'
/** Both of them: one of the many forms that a syllable has had. */
const PASSED = '\ufffe'

/** What is typed must not pass for a sign, nor be read as another letter elsewhere. */
export const fitForLogs = (text: string): string => text.replace(/[\b\ufffe\uffff\p{Surrogate}]/gu, '\ufffd')

/** A text that grows beyond any that people write is not joined. */
const MOST_TICKS = 2 ** 20
const WRITER = /^[+^]*o?[0-9a-f]{1,64}(\/\d{1,9})*$/

export interface Letter {
  readonly writer: string
  readonly tick: number
  letter: string
  isOut: boolean
  /** Its writer took it back at once, as the first forms of a syllable. */
  isPassed?: true
  /** Its writer went on with it right behind the letter on which it hangs. */
  goesOn?: true
  /** What hangs before it and behind it. */
  readonly kids: [Letter[]?, Letter[]?]
}

export const idOf = ({ writer, tick }: Pick<Letter, 'writer' | 'tick'>) => `${writer}/${tick}`

/** Those of a repair are named after the letter that it was made for: whoever makes it makes the same. */
export const returnOf = (letter: Letter) => `+${idOf(letter)}`
/** The letter that was written first, of one that stands again. */
export function originOf(letter: Letter): string {
  let id = idOf(letter)
  while (id[0] === '+') id = id.slice(1, id.lastIndexOf('/'))
  return id
}
/** Whoever takes out a line takes its separator along: words that come to touch there once more get a further one. */
export const separatorAt = (letter: Letter, isFree: (separator: string) => boolean): string => {
  let separator = `^${originOf(letter)}`
  while (!isFree(separator)) separator = `^${separator}`
  return separator
}
export const isSeparator = ({ writer }: Letter): boolean => writer[0] === '^'

/** Once the word behind it is gone, words need no separator. Another word that was written in between needs it as well. */
export function isNeeded(order: readonly Letter[], at: number, isOut = (letter: Letter) => letter.isOut): boolean {
  const name = order[at]!.writer.replace(/^\^+/, '')
  for (let next = at + 1; next < order.length; next++) {
    if (!isOut(order[next]!)) return true
    if (idOf(order[next]!) === name) return false
  }
  return true
}
/** An empty line that leads to one further down. */
export const rowBelow = (writer: string, tick: number) => `${writer || '0'}/${tick}`
/** What a program without logs has written in one go is compared anew each time, and may have become shorter. */
export const rewrittenBy = (node: string, since: string) => `o${node}${since}`
const isRewritten = (writer: string) => writer[0] === 'o'
export const isRepair = (writer: string) => /^[+^]/.test(writer)

/** The rest of a word comes before a new word, and that before a new line. */
function rankOf({ letter, writer }: Letter): number {
  if (isRepair(writer)) return writer[0] === '^' ? 3 : 4
  return letter === '\n' ? 2 : isInWord(letter) ? 0 : 1
}

export const ticksOf = remembered((log: Log): number => log.reduce((sum, [what]) => sum + ticksIn(what), 0))

const ticksIn = (what: string | number) => (typeof what === 'number' ? what : charCount(signsOf(what)))

export const signsOf = (typed: string): string => typed.replaceAll(PASSED, GONE + BACK)

export const versionOf = (logs: Logs): Version =>
  Object.fromEntries(Object.entries(logs).map(([writer, log]) => [writer, ticksOf(log)]))

export const covers = (version: Version, other: Version): boolean =>
  Object.keys(other).every((writer) => (version[writer] ?? 0) >= other[writer]!)

/** The letters of that version in their order, with those that were taken out. The first stands for the beginning of the text. */
export function lettersOf(logs: Logs, version?: Version): Letter[] {
  const root: Letter = { writer: '', tick: 0, letter: '', isOut: true, kids: [] }
  const known = new Map<string, (Letter | undefined)[]>([['', [root]]])
  const hanging: [letter: Letter, writer: string, tick: number, side: 0 | 1][] = []
  const gone: TakenOut[] = []
  for (const writer in logs) {
    const letters: (Letter | undefined)[] = []
    known.set(writer, letters)
    readLetters(logs[writer]!, writer, version ? (version[writer] ?? 0) : Infinity, letters, hanging, gone)
  }
  // What hangs on a letter that has not come yet waits for it.
  for (const [letter, writer, tick, side] of hanging) {
    const letters = known.get(writer) ?? []
    const parent =
      letters[tick] ??
      (isRewritten(writer) ? (letters.findLast((each) => each && each.tick < tick) ?? root) : undefined)
    if (parent) (parent.kids[side] ??= []).push(letter)
  }
  for (const [count, writer, from] of gone) {
    const letters = known.get(writer) ?? []
    for (let tick = from; tick < Math.min(from + count, letters.length); tick++)
      if (letters[tick]) letters[tick]!.isOut = true
  }
  const order = inOrder(root)
  for (let at = order.length; at--;)
    if (!order[at]!.isOut && isSeparator(order[at]!) && !isNeeded(order, at)) order[at]!.isOut = true
  return order
}

function readLetters(
  log: Log,
  writer: string,
  last: number,
  letters: (Letter | undefined)[],
  hanging: [Letter, string, number, 0 | 1][],
  gone: TakenOut[],
): void {
  let tick = 0
  for (const step of log) {
    if (tick >= last) return
    if (step.length === 3) {
      const count = Math.min(step[0], last - tick)
      gone.push([count, step[1], step[2]])
      tick += count
      continue
    }
    const run: Letter[] = []
    let [, parentWriter, parentTick, side] = step
    const type = (letter: string) => {
      if (tick++ >= last) return
      const next: Letter = { writer, tick, letter, isOut: false, kids: [] }
      letters[tick] = next
      // Most hang behind the one before them.
      if (run.length && side === 1 && run.at(-1)!.tick === parentTick) {
        next.goesOn = true
        run.at(-1)!.kids[1] = [next]
      } else hanging.push([next, parentWriter, parentTick, side])
      run.push(next)
      ;[parentWriter, parentTick, side] = [writer, tick, 1]
    }
    const takeBack = () => {
      const letter = tick++ < last ? run.pop() : undefined
      if (!letter) return
      letter.isOut = letter.isPassed = true
      ;[parentWriter, parentTick, side] = [writer, letter.tick, 0]
    }
    for (const sign of signsOf(step[0]))
      if (sign === BACK) takeBack()
      else type(sign)
  }
}

function inOrder(root: Letter): Letter[] {
  const order: Letter[] = []
  const open: Letter[] = [root]
  const halfway = new Set<Letter>()
  const add = (kids: Letter[] | undefined) => {
    if (!kids) return
    if (kids.length > 1) kids.sort(inPlace)
    for (let at = kids.length; at--;) open.push(kids[at]!)
  }
  for (let next; (next = open.pop());) {
    if (next.kids[0] && !halfway.has(next)) {
      halfway.add(next)
      open.push(next)
      add(next.kids[0])
      continue
    }
    order.push(next)
    add(next.kids[1])
  }
  return order
}

const inPlace = (one: Letter, other: Letter): number =>
  rankOf(one) - rankOf(other) ||
  Number(other.goesOn ?? false) - Number(one.goesOn ?? false) ||
  (one.writer < other.writer ? -1 : one.writer > other.writer ? 1 : one.tick - other.tick)

export const shownIn = (letters: readonly Letter[]): Letter[] => letters.filter(({ isOut }) => !isOut)

export const textOf = (logs: Logs, version?: Version): string =>
  shownIn(lettersOf(logs, version))
    .map(({ letter }) => letter)
    .join('')

/** Without the letters that were taken out: a deleted sentence is nobody's business any more. */
export function emptied(logs: Logs): Logs {
  const out = new Map<string, Set<number>>()
  for (const { writer, tick, letter, isOut } of lettersOf(logs)) {
    if (!isOut || letter === GONE || !isInWord(letter)) continue
    if (!out.has(writer)) out.set(writer, new Set())
    out.get(writer)!.add(tick)
  }
  if (!out.size) return logs
  const emptyLog = ([writer, log]: [string, Log]): [string, Log] => {
    const ticks = out.get(writer)
    if (!ticks) return [writer, log]
    let tick = 0
    const emptyStep = (step: Log[number]): Log[number] => {
      if (step.length === 3) tick += step[0]
      if (step.length === 3) return step
      const typed = Array.from(signsOf(step[0]), (sign) => (ticks.has(++tick) ? GONE : sign)).join('')
      return [typed.replaceAll(GONE + BACK, PASSED), step[1], step[2], step[3]]
    }
    return [writer, log.map(emptyStep)]
  }
  return Object.fromEntries(Object.entries(logs).map(emptyLog))
}

/** A log that another device has sent, or null for anything else. */
export const readLog = (value: unknown): Log | null => (Array.isArray(value) ? checkedLog(value) : null)

const checkedLog = remembered((log: readonly unknown[]): Log | null => {
  const isStep = (step: unknown) => {
    if (!Array.isArray(step) || typeof step[1] !== 'string' || !isCount(step[2])) return false
    if (step[1] !== '' && !WRITER.test(step[1])) return false
    return typeof step[0] === 'string'
      ? step.length === 4 && (step[3] === 0 || step[3] === 1)
      : step.length === 3 && isCount(step[0])
  }
  return log.every(isStep) && ticksOf(log as Log) <= MOST_TICKS ? (log as Log) : null
})

const isCount = (value: unknown): value is number => isWhole(value) && value >= 0 && value <= MOST_TICKS

export const isWriter = (name: string): boolean => WRITER.test(name)

export const readVersion = (value: unknown): Version | null =>
  isRecord(value) && Object.entries(value).every(([writer, ticks]) => isWriter(writer) && isCount(ticks))
    ? (value as Version)
    : null
