// What somebody did to a text goes into their own log.
import { type Change, changesIn, isInWord } from '../base/text-changes.ts'
import {
  BACK,
  fitForLogs,
  isRepair,
  isNeeded,
  isSeparator,
  type Letter,
  lettersOf,
  type Log,
  type Logs,
  returnOf,
  rowBelow,
  shownIn,
  signsOf,
  textOf,
  ticksOf,
  type Version,
} from './logs.ts'

/**
 * The logs with the writer's own gone on by what made `text` of `before`, which is the text of that version: letters that it shows may
 * be gone from the logs by now. What others wrote since stays as it is. `isApart` when nobody sees it being written.
 */
export function edited(
  logs: Logs,
  version: Version,
  before: string,
  text: string,
  writer: string,
  isApart = false,
): Logs {
  let result = logs
  let known = version
  const old = [...fitForLogs(before)]
  // From the end on, so that the places before it hold.
  for (const found of changesIn(old, [...fitForLogs(text)]).reverse()) {
    const change = withOwnBreak(found, old, () => shownIn(lettersOf(result, known)))
    const { at, count, letters } = isApart
      ? inWholeNumber(change, old, (from, to) => isOwn(result, known, writer, from, to))
      : change
    const log = changed(result, known, writer, at, count, letters.join(''))
    result = { ...result, [writer]: log }
    known = { ...known, [writer]: ticksOf(log) }
  }
  return result
}

/** A line goes with the break that was written with it: on that of the next line somebody else may be writing. */
function withOwnBreak(change: Change, old: readonly string[], letters: () => readonly Letter[]): Change {
  const { at, count } = change
  const end = at + count
  if (change.letters.length || count < 2 || old[at - 1] !== '\n' || old[end - 1] !== '\n') return change
  const shown = letters()
  const isFollowed = (place: number) => {
    const [one, next] = [shown[place], shown[place + 1]]
    return one !== undefined && one.writer === next?.writer && one.tick + 1 === next.tick
  }
  return isFollowed(at - 1) && isFollowed(end - 1) ? { ...change, at: at - 1 } : change
}

const isDigit = (letter: string) => /\p{N}/u.test(letter)
const isInNumber = (letter: string | undefined) => letter !== undefined && /[\p{N}.,:/]/u.test(letter)
/** Some languages write whole lines without a space. */
const LONGEST_WORD = 30

/**
 * Whoever corrects a number while another one may be correcting it unseen writes it anew: of "0.5" that became "0.75" and "0.25" both are
 * left, and no number that nobody wrote.
 */
function inWholeNumber(change: Change, old: readonly string[], isOwn: (from: number, to: number) => boolean): Change {
  const { at, count, letters } = change
  const around = (isPart: (letter: string | undefined) => boolean): [number, number] => {
    let [from, to] = [at, at + count]
    while (isPart(old[from - 1])) from--
    while (isPart(old[to])) to++
    return [from, to]
  }
  const [start, end] = around(isInNumber)
  const isCorrected = end > at + count || old.slice(at, at + count).some(isDigit)
  if (start === at || !isCorrected || !old.slice(start, end).some(isDigit)) return change
  const word = around(isInWord)
  const [from, to] = word[1] - word[0] > LONGEST_WORD ? [start, end] : word
  if (isOwn(from, to)) return change
  return { at: from, count: to - from, letters: [...old.slice(from, at), ...letters, ...old.slice(at + count, to)] }
}

const isOwn = (logs: Logs, version: Version, writer: string, from: number, to: number) =>
  shownIn(lettersOf(logs, version))
    .slice(from, to)
    .every((letter) => letter.writer === writer)

export interface Shown {
  readonly logs: Logs
  readonly version: Version
  readonly text: string
}

/**
 * Whoever presses a row further down begins with empty lines up to there. Two who do that share them: each line is named after the
 * letter that it follows, so it is there once, whoever adds it. Answers what `shown` becomes by these lines alone.
 */
export function withRows(shown: Shown, text: string): Shown {
  const rows = text.startsWith(shown.text) && /^\n{2,}(?=.)/.exec(text.slice(shown.text.length))
  if (!rows) return shown
  let { logs, version } = shown
  for (const _ of rows[0]) {
    const order = lettersOf(logs, version)
    const [writer, tick, side] = placeAt(order, shownIn(order).at(-1), '\n')
    const row = rowBelow(writer, tick)
    // It was taken out, or others hang in its place.
    if (side === 0 || version[row] || isRepair(writer)) return shown
    logs = { ...logs, [row]: logs[row] ?? [['\n', writer, tick, side]] }
    version = { ...version, [row]: 1 }
  }
  const isThere = textOf(logs, version) === shown.text + rows[0]
  return isThere ? { logs, version, text: shown.text + rows[0] } : shown
}

type Place = readonly [writer: string, tick: number, side: 0 | 1]
const isSamePlace = (one: Place | undefined, other: Place) => one?.every((part, at) => part === other[at]) === true

function changed(logs: Logs, version: Version, writer: string, at: number, count: number, text: string): Log {
  const order = lettersOf(logs, version)
  const shown = shownIn(order)
  const gone = new Set(shown.slice(at, at + count))
  const left = shown[at - 1]
  // It would go along, and was still there for whoever took out what is behind it.
  if (left && isSeparator(left) && !isNeeded(order, order.indexOf(left), (each) => each.isOut || gone.has(each)))
    return changed(logs, version, writer, at - 1, count + 1, left.letter + text)
  const log = [...(logs[writer] ?? [])]
  const end = endOf(log, writer)
  let goesOnAt = end?.next
  /** The last run goes on. */
  const goOn = (more: string) => {
    const [typed, ...place] = log.pop() as Extract<Log[number], { length: 4 }>
    log.push([typed + more, ...place])
  }
  const last = shown[at]
  if (last && gone.size === 1 && last.writer === writer && last.tick === end?.last && !logs[returnOf(last)]) {
    goOn(BACK)
    goesOnAt = [writer, last.tick, 0]
  } else if (gone.size) {
    for (const letter of gone) takeOut(log, letter, logs, version)
    goesOnAt = undefined
  }
  if (!text) return log
  const place = placeAt(order, shown[at - 1], text)
  // A sentence stays in one piece, also where somebody else goes on behind its first words.
  if ([rightBehind(order, shown[at - 1]), place].some((each) => isSamePlace(goesOnAt, each))) goOn(text)
  else log.push([text, ...place])
  return log
}

function takeOut(log: Log[number][], letter: Letter, logs: Logs, version: Version): void {
  const { writer, tick } = letter
  const last = log.at(-1)
  if (last?.length === 3 && last[1] === writer && last[2] + last[0] === tick)
    log[log.length - 1] = [last[0] + 1, writer, last[2]]
  else log.push([1, writer, tick])
  // It was brought back meanwhile, which does not show here yet.
  const again = returnOf(letter)
  if (logs[again] && !version[again]) log.push([1, again, 1])
}

function placeAt(order: readonly Letter[], behind: Letter | undefined, text: string): Place {
  let at = placeOf(order, behind)
  // A new word comes behind what was taken out of the one before: somebody may be correcting that.
  if (!isInWord(text[0])) while (order[at + 1]?.isOut && isInWord(order[at + 1]!.letter)) at++
  return rightBehind(order, order[at])
}

const placeOf = (order: readonly Letter[], behind: Letter | undefined): number =>
  behind ? order.indexOf(behind) : order.findIndex(({ writer }) => writer === '')

function rightBehind(order: readonly Letter[], behind: Letter | undefined): Place {
  const at = placeOf(order, behind)
  const left = order[at]!
  const next = left.kids[1] && order[at + 1]!
  return next ? [next.writer, next.tick, 0] : [left.writer, left.tick, 1]
}

/** The last letter of the last run that is left, and the place where that run goes on. */
function endOf(log: Log, writer: string): { readonly last: number | undefined; readonly next: Place } | undefined {
  const step = log.at(-1)
  if (step?.length !== 4) return undefined
  const [text, ...place] = step
  const run: number[] = []
  let next: Place = place
  let tick = ticksOf(log.slice(0, -1))
  for (const sign of signsOf(text)) {
    tick++
    const taken = sign === BACK ? run.pop() : undefined
    if (sign !== BACK) run.push(tick)
    if (sign !== BACK) next = [writer, tick, 1]
    else if (taken !== undefined) next = [writer, taken, 0]
  }
  return { last: run.at(-1), next }
}
