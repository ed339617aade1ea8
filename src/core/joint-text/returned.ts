// Somebody goes on in a text that they brought with them, and of which nobody else knew just then. Later the others' text comes, and it
// begins with the same words: these are to stand there once.
import { isInWord } from '../base/text-changes.ts'
import { edited } from './edit.ts'
import type { Joint } from './join.ts'
import { type Logs, textOf, versionOf } from './logs.ts'

/**
 * `all` are the logs of both; `brought` names the one that the returned text begins with. What was written since goes to the others' text. Once
 * a word of that beginning was taken out, nobody can tell any more whether it is the same: both stay.
 */
export function withReturned(all: Logs, brought: string, returned: Joint, others: Joint): Logs {
  const had = [...textOf({ [brought]: all[brought]! })]
  const letters = [...others.text]
  const at = letters.findIndex((_, from) => isPart(had, letters, from))
  if (at < 0) return all
  const text = letters.toSpliced(at, had.length, returned.text).join('')
  return edited(all, versionOf(all), textOf(all), text, `o${brought}`)
}

function isPart(had: readonly string[], letters: readonly string[], from: number): boolean {
  const isCut = (at: number) => isInWord(letters[at - 1]) && isInWord(letters[at])
  return !isCut(from) && !isCut(from + had.length) && had.every((letter, at) => letter === letters[from + at])
}
