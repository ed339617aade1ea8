// Ready-made compositions for a new planner.
import type { ExtBag, ExtRecord, IsoTime } from '../records/types.ts'
import { LAYOUT, newPagePlanRule, type NewRule, WEEKEND } from './rules.ts'

/**
 * Turns a named preset into the layout records that a new planner starts with. presetToRules looks
 * the name up in COMPOSITION_PRESETS, stores each rule under the id at the same position, and adds
 * the record of weekdays off where needed. The position also becomes the rule's order, so the
 * sequence in a preset matters.
 */
interface CompositionPreset {
  /** Saturday and Sunday are off, unless the owner wants them. */
  readonly weekend: boolean
  readonly rules: readonly NewRule[]
}

const weekPlan = { k: 'wplan', every: 'week', at: 'before' } as const

export const COMPOSITION_PRESETS = {
  basic: { weekend: false, rules: [] },
  withDiary: { weekend: false, rules: [{ k: 'diary', every: 'day', at: 'after' }] },
  diaryOnly: { weekend: false, rules: [{ k: 'diary', every: 'day', at: 'base' }] },
  tasksOnly: { weekend: false, rules: [{ k: 'tasks', every: 'day', at: 'base' }] },
  work: { weekend: true, rules: [weekPlan] },
  study: { weekend: false, rules: [weekPlan, { k: 'note', every: 'book', at: 'after', n: 20 }] },
} as const satisfies Record<string, CompositionPreset>
export type CompositionPresetName = keyof typeof COMPOSITION_PRESETS

/**
 * hasOwn keeps inherited names such as "toString" from passing as presets.
 */
export const isCompositionPreset = (name: unknown): name is CompositionPresetName =>
  typeof name === 'string' && Object.hasOwn(COMPOSITION_PRESETS, name)

export interface PresetOptions {
  readonly preset?: CompositionPresetName
  readonly weekendIncluded?: boolean
  /**
   * Must hold at least as many ids as the preset has rules: "study" takes two.
   */
  readonly ids: readonly string[]
  readonly now: IsoTime
}

/** The rules of a new planner; an empty bag when it needs none. */
export function presetToRules({ preset = 'basic', weekendIncluded, ids, now }: PresetOptions): ExtBag {
  const { weekend, rules }: CompositionPreset = COMPOSITION_PRESETS[preset]
  const layout: Record<string, ExtRecord> = Object.fromEntries(
    rules.map((rule, order) => [ids[order]!, { ...newPagePlanRule(rule, order, now) }]),
  )
  // An explicit choice wins both ways: "work" hides 6 and 7 unless weekendIncluded is true, and
  // "basic" hides them when it is false.
  if (!(weekendIncluded ?? !weekend)) layout[WEEKEND] = { hide: [6, 7] }
  return Object.keys(layout).length ? { [LAYOUT]: layout } : {}
}
