// What a kind rules its paper with. Rules are gathered by their ink, so that a page is a handful of paths.

import { PAPER_INK } from '../../core/page/colours.ts'
import { INSERT_PAGE_METRICS as M, type WritingRegion } from '../../core/page/regions.ts'
import { ruleBar, ruleColumn, ruleStrength } from '../ruling/rule-path.ts'
import { measureText } from '../text/role-text.ts'

/** In the order in which they are painted. */
const INKS = {
  hair: { width: 1.5, fill: PAPER_INK.rule, opacity: 1 },
  fine: { width: 1, fill: PAPER_INK.rule, opacity: 0.8 },
  faint: { width: 1.35, fill: PAPER_INK.print, opacity: 0.6 },
  medium: { width: 1.35, fill: PAPER_INK.print, opacity: 1 },
  heavy: { width: 2.7, fill: PAPER_INK.print, opacity: 1 },
  dots: { width: 1, fill: PAPER_INK.dot, opacity: 1 },
} as const

export type RuleInk = keyof typeof INKS

export interface InsertLabelSpec {
  readonly text: string
  readonly x: number
  readonly baseline: number
  readonly size?: number
  readonly weight?: number
  readonly fill?: string
  /** 0 starts at x, 0.5 is centred on it, 1 ends there. */
  readonly align?: number
}

export interface RuledPath {
  readonly ink: RuleInk
  readonly d: string
  readonly fill: string
  readonly opacity: number
}

/** Where labels at the left margin begin. */
export const LABEL_LEFT = M.left + 1
const HEADING = { size: 19.8, weight: 600, gap: 14, drop: 7 }

export class Ruler {
  readonly labels: InsertLabelSpec[] = []
  private readonly drawn = new Map<string, RuledPath>()

  /** Device pixels for each unit of the page; none in print. */
  readonly pixels: number | undefined

  constructor(pixels: number | undefined) {
    this.pixels = pixels
  }

  /** From margin to margin unless its ends are given. */
  across(ink: RuleInk, y: number, x0: number = M.left, x1: number = M.right, width: number = INKS[ink].width): void {
    this.add(ink, ruleBar(x0, x1, y, width, this.pixels), ruleStrength(width, this.pixels))
  }

  down(ink: RuleInk, x: number, y0: number, y1: number, width: number = INKS[ink].width): void {
    this.add(ink, ruleColumn(x, y0, y1, width, this.pixels), ruleStrength(width, this.pixels))
  }

  /** Any filled outline. */
  shape(ink: RuleInk, d: string): void {
    this.add(ink, d, 1)
  }

  /** A hair line under each row of a region, or under its first ones. */
  rows({ top, pitch, count }: Pick<WritingRegion, 'top' | 'pitch' | 'count'>, rows = count): void {
    for (let row = 1; row <= rows; row++) this.across('hair', top + pitch * row)
  }

  label(text: string, x: number, baseline: number, more: Partial<InsertLabelSpec> = {}): void {
    this.labels.push({ text, x, baseline, ...more })
  }

  /** A small label in soft ink that names a field. */
  caption(text: string, x: number, baseline: number): void {
    this.label(text, x, baseline, { size: 17, fill: PAPER_INK.soft })
  }

  /** A word at the left margin, and a heavy rule from there to the right one. */
  heading(text: string, y: number): void {
    const { size, weight, gap, drop } = HEADING
    this.label(text, LABEL_LEFT, y + drop, { size, weight })
    this.across('heavy', y, M.left + measureText(text, 'print', size, weight) + gap)
  }

  titleBand(): void {
    this.caption('TITLE', LABEL_LEFT, 214)
    this.across('medium', M.titleRuleY)
  }

  paths(): RuledPath[] {
    const order = Object.keys(INKS)
    return [...this.drawn.values()].sort((a, b) => order.indexOf(a.ink) - order.indexOf(b.ink))
  }

  private add(ink: RuleInk, d: string, strength: number): void {
    const key = `${ink} ${strength}`
    const { fill, opacity } = INKS[ink]
    this.drawn.set(key, { ink, d: (this.drawn.get(key)?.d ?? '') + d, fill, opacity: opacity * strength })
  }
}
