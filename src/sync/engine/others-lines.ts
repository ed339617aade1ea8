// Short lines, such as a task or a ledger's amount, that another device has just begun: whoever presses one gets a line of their own.
import { type EditTarget, editTargetsOf, sameEditTarget } from '../../core/sync/edit-targets.ts'
import type { RecordState } from '../../core/sync/state.ts'
import { isLongText } from '../../core/sync/text-places.ts'
import type { EngineCore } from './core.ts'
import type { RecordEntry } from './entry.ts'

/** A line counts as being written that long after its last letter: so long its writer's device takes no other words there. */
const BEING_WRITTEN_MS = 6000

/** As it was when one of its letters came. */
export interface OthersLine {
  readonly target: EditTarget
  readonly text: string
  readonly at: number
}

/** Before another device's draft is merged. What it corrects in an older line is no line of its own. */
export function noteOthersLines(core: EngineCore, { key, pk, state }: RecordEntry, draft: RecordState): void {
  const others = linesNow(core)
  for (const target of editTargetsOf(key, draft)) {
    const { field = '' } = target
    if (isLongText(pk, { ...target, field })) continue
    const [before, text] = [state, draft].map((each) => textIn(each, target)) as [string, string]
    if (text.trim() && (!before.trim() || isAmong(others, target, before)))
      others.push({ target, text, at: core.now() })
  }
  core.memory.othersLines = others
}

export const isWrittenByOthers = (core: EngineCore, target: EditTarget, text: string): boolean =>
  isAmong(linesNow(core), target, text)

const linesNow = ({ memory, now }: EngineCore) =>
  memory.othersLines.filter(({ at }) => Math.abs(now() - at) < BEING_WRITTEN_MS)

const isAmong = (others: readonly OthersLine[], target: EditTarget, text: string) =>
  others.some((other) => other.text === text && sameEditTarget(other.target, target))

function textIn({ f, c }: RecordState, { coll, item, field = '' }: EditTarget): string {
  const [value] = (coll === undefined ? f : c[coll]?.[item!]?.f)?.[field] ?? []
  return typeof value === 'string' ? value : ''
}
