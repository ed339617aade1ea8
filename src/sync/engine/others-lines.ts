// What another device is just writing: a short line that it has begun, such as a task or a ledger's amount, or more at the end of a text.
// Who presses such a line before they can have seen it gets one of their own, and in a text their words begin behind it. Whoever has seen it goes
// on with it.
import { SEEN_MS } from '../../core/sync/clock.ts'
import { type EditTarget, editTargetsOf, sameEditTarget } from '../../core/sync/edit-targets.ts'
import type { RecordState } from '../../core/sync/state.ts'
import { isLine, isLongText } from '../../core/sync/text-places.ts'
import type { EngineCore } from './core.ts'
import type { RecordEntry } from './entry.ts'

/** It counts as being written that long after its last letter: so long its writer's device takes no other words there. */
export const BEING_WRITTEN_MS = 6000

/** As it was when one of its letters came. */
export interface OthersLine {
  readonly target: EditTarget
  readonly text: string
  /** Where in the text it begins. */
  readonly from: number
  readonly at: number
}

/** Before another device's draft is merged. What it corrects in an older text is nothing of its own. */
export function noteOthersLines(core: EngineCore, { key, pk, state }: RecordEntry, draft: RecordState): void {
  const others = linesNow(core)
  for (const target of editTargetsOf(key, draft)) {
    const { field = '' } = target
    const place = { ...target, field }
    const [before, text] = [state, draft].map((each) => textIn(each, target)) as [string, string]
    const goesOn = [isLine, isLongText].some((isText) => isText(pk, place, state)) && text.startsWith(before)
    const from = !before.trim() ? 0 : (wordsIn(others, target, before)?.from ?? (goesOn ? before.length : null))
    if (text.trim() && from !== null) others.push({ target, text, from, at: core.now() })
  }
  core.memory.othersLines = others
}

/** What somebody else is just writing in a text. */
export interface OthersWords {
  /** Where they begin. */
  readonly from: number
  /** All of them have stood here for long enough. */
  readonly isSeen: boolean
}

export function othersWords(core: EngineCore, target: EditTarget, text: string): OthersWords | null {
  const words = wordsIn(linesNow(core), target, text)
  return words ? { from: words.from, isSeen: Math.abs(core.now() - words.at) >= SEEN_MS } : null
}

const linesNow = ({ memory, now }: EngineCore) =>
  memory.othersLines.filter(({ at }) => Math.abs(now() - at) < BEING_WRITTEN_MS)

const wordsIn = (others: readonly OthersLine[], target: EditTarget, text: string): OthersLine | undefined =>
  others.findLast((other) => other.text === text && sameEditTarget(other.target, target))

function textIn({ f, c }: RecordState, { coll, item, field = '' }: EditTarget): string {
  const [value] = (coll === undefined ? f : c[coll]?.[item!]?.f)?.[field] ?? []
  return typeof value === 'string' ? value : ''
}
