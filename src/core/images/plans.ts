// How large a new picture may become: the sizes and qualities that are tried, and what a planner has room for.
import { roundHalfAway } from '../base/text.ts'

export type ImageKind = 'diary' | 'bg' | 'layer'

interface Profile {
  readonly mime: 'image/jpeg' | 'image/png'
  /** The longest side in pixels. */
  readonly long: number
  /** Bytes: the first try within `target` is taken, or else the first within `hard`. */
  readonly target: number
  readonly hard: number
}

const LADDER = { qualities: [0.82, 0.74, 0.66, 0.58, 0.5], steps: [1, 0.83, 0.67] } as const

/** `book` is the bytes of one planner; with less than `minLeft` of them free no picture is tried. */
export const PHOTO_BUDGET = {
  book: 10_000_000,
  minLeft: 40_000,
  photo: { mime: 'image/jpeg', long: 1080, target: 90_000, hard: 140_000 },
} as const

export const coverImageBudget = {
  book: 1_500_000,
  minLeft: 60_000,
  bg: { mime: 'image/jpeg', long: 1600, target: 400_000, hard: 600_000 },
  layer: { mime: 'image/jpeg', long: 1200, target: 180_000, hard: 300_000 },
  alpha: { mime: 'image/png', long: 1000, target: 300_000, hard: 300_000 },
} as const

export interface EncodeTry {
  readonly long: number
  /** A PNG has no quality. */
  readonly q: number | null
}

export interface EncodePlan extends Omit<Profile, 'long'> {
  readonly tries: readonly EncodeTry[]
  readonly left: number
}

export type PlanAnswer = EncodePlan | { readonly refused: 'budget'; readonly left: number }

export function photoEncodingPlan({ used }: { used: number }): PlanAnswer {
  return planWithin(PHOTO_BUDGET, used, PHOTO_BUDGET.photo)
}

export function coverImagePlan({ kind, used, alpha }: { kind: 'bg' | 'layer'; used: number; alpha?: boolean }) {
  return planWithin(coverImageBudget, used, coverImageBudget[kind === 'layer' && alpha ? 'alpha' : kind])
}

export function imagePlan(kind: ImageKind, used: number, alpha = false): PlanAnswer {
  return kind === 'diary' ? photoEncodingPlan({ used }) : coverImagePlan({ kind, used, alpha })
}

export const imageTryKey = ({ long, q }: EncodeTry): string => `${long}|${q ?? 'png'}`

/** `sizes` has the bytes of the tries that were made, by their keys. */
export function chooseTry(
  plan: PlanAnswer,
  sizes: Readonly<Record<string, number>>,
): (EncodeTry & { readonly bytes: number }) | { readonly refused: 'budget' | 'tooBig' } {
  if ('refused' in plan) return { refused: plan.refused }
  const made = plan.tries.map((one) => ({ ...one, bytes: sizes[imageTryKey(one)] ?? Infinity }))
  const within = (limit: number) => made.find(({ bytes }) => bytes <= limit)
  return within(plan.target) ?? within(plan.hard) ?? { refused: 'tooBig' }
}

export function formatBytes(bytes: number): string {
  const kilobytes = Math.round(bytes / 1000)
  return kilobytes < 1000 ? `${kilobytes} KB` : `${(Math.round(bytes / 100_000) / 10).toFixed(1)} MB`
}

function planWithin(budget: { book: number; minLeft: number }, used: number, profile: Profile): PlanAnswer {
  const left = budget.book - used
  if (left < budget.minLeft) return { refused: 'budget', left }
  const qualities = profile.mime === 'image/png' ? [null] : LADDER.qualities
  return {
    mime: profile.mime,
    target: Math.min(profile.target, left),
    hard: Math.min(profile.hard, left),
    tries: LADDER.steps.flatMap((step) => qualities.map((q) => ({ long: roundHalfAway(profile.long * step), q }))),
    left,
  }
}
