// What two have written apart comes together: all letters of both, and what they need to be read as words.
import { isInWord } from '../base/text-changes.ts'
import {
  covers,
  GONE,
  idOf,
  isRepair,
  isSeparator,
  type Letter,
  lettersOf,
  type Log,
  type Logs,
  originOf,
  returnOf,
  separatorAt,
  shownIn,
  type Version,
  versionOf,
} from './logs.ts'

/** What one side shows. Letters that are emptied in the logs may still be there in its text. */
export interface Joint {
  readonly version: Version
  readonly text: string
}

type Mutable = Record<string, Log>

/** `all` are the logs of both. */
export function joined(all: Logs, mine: Joint, theirs: Joint): Logs {
  const now = versionOf(all)
  if (covers(mine.version, now) || covers(theirs.version, now)) return all
  const result: Mutable = { ...all }
  const sides = [mine, theirs].map(({ version, text }) => readAs(all, version, text)) as [Letter[], Letter[]]
  keepWhole(result, sides, [mine.version, theirs.version])
  keepApart(result, sides)
  return result
}

function readAs(logs: Logs, version: Version, text: string): Letter[] {
  const shown = shownIn(lettersOf(logs, version))
  const letters = [...text]
  if (letters.length === shown.length) letters.forEach((letter, at) => (shown[at]!.letter = letter))
  return shown
}

/** A word in which one side wrote while the other took it out stays, and not just the letters that were new in it. */
function keepWhole(all: Mutable, sides: readonly [Letter[], Letter[]], versions: readonly [Version, Version]): void {
  const letters = lettersOf(all)
  const isThere = idsOf(shownIn(letters))
  const isPassed = idsOf(letters.filter((letter) => letter.isPassed))
  for (const [side, shown] of sides.entries()) {
    const isNew = ({ writer, tick }: Letter) => !isRepair(writer) && tick > (versions[1 - side]![writer] ?? 0)
    for (const whole of wordsOf(shown)) {
      const word = whole.filter((letter) => !isPassed.has(idOf(letter)))
      const left = word.filter((letter) => isThere.has(idOf(letter)))
      if (!left.length || left.length === word.length || !left.every(isNew) || word.every(isNew)) continue
      // Each stands again where it stood.
      for (const letter of word)
        if (!isThere.has(idOf(letter)) && letter.letter !== GONE)
          all[returnOf(letter)] ??= [[letter.letter, letter.writer, letter.tick, 0]]
    }
  }
}

/**
 * Words that come to touch, though neither side had them so, get a separator; one that comes to lie beside a line break is needless. A letter
 * that stands again counts as the one that it stands for.
 */
function keepApart(all: Mutable, sides: readonly [Letter[], Letter[]]): void {
  const start = lettersOf({})[0]!
  const before = sides.map((side) => new Map(side.map((letter, at) => [originOf(letter), side[at - 1] ?? start])))
  const shown = shownIn(lettersOf(all))
  const isThere = new Set(shown.map(originOf))
  for (const [at, letter] of shown.entries()) {
    const last = shown[at - 1]
    // A blank parts words, but no lines.
    const isBehindBlank = last && isInWord(letter.letter) && !isInWord(last.letter) && last.letter !== '\n'
    if (!last || (isInWord(last.letter) !== isInWord(letter.letter) && !isBehindBlank)) continue
    if (last.writer === letter.writer && last.tick === letter.tick - 1) continue
    const were = before.flatMap((side) => side.get(originOf(letter)) ?? [])
    if (!were.length || were.some((each) => originOf(each) === originOf(last))) continue
    if (!isInWord(letter.letter)) {
      const needless = isSeparator(last) ? last : letter
      if (last.letter === '\n' && letter.letter === '\n' && isSeparator(last) !== isSeparator(letter))
        all[idOf(needless)] ??= [[1, needless.writer, needless.tick]]
      continue
    }
    const isLine = were.some((each) => each === start || each.letter === '\n')
    if (isBehindBlank && !isLine) continue
    const separator = separatorAt(letter, (name) => !all[name] || isThere.has(`${name}/1`))
    const origin = originOf(letter)
    const end = origin.lastIndexOf('/')
    all[separator] ??= [[isLine ? '\n' : ' ', origin.slice(0, end), Number(origin.slice(end + 1)), 0]]
  }
}

const idsOf = (letters: readonly Letter[]) => new Set(letters.map(idOf))

function wordsOf(letters: readonly Letter[]): Letter[][] {
  const words: Letter[][] = [[]]
  for (const letter of letters)
    if (isInWord(letter.letter)) words.at(-1)!.push(letter)
    else words.push([])
  return words.filter(({ length }) => length)
}
