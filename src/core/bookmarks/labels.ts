// A bookmark's name set from top to bottom on its narrow tab. Widths are estimated, so a tab is as long on every device.

import { charactersOf } from '../base/characters.ts'
import { BOOKMARK_TAB_METRICS, type TabPaper } from './tabs.ts'

/** In units of the page; `gap` and `sep` in ems. */
export const TAB_LAYOUT = {
  pad: 30,
  ems: [24, 21, 18],
  max: { daily: 300, weekly: 260 },
  inner: 28,
  gap: 0.4,
  sep: 0.6,
  ellipsis: '⋮',
} as const

export interface LabelCell {
  readonly t: string
  /** Upright, turned on its side, a short group across the tab, a separator of a date, or a gap between words. */
  readonly k: 'up' | 'turn' | 'tcy' | 'sep' | 'gap'
  /** Along the tab, in ems. */
  readonly len: number
}

export interface TabLabel {
  readonly cells: readonly LabelCell[]
  readonly em: number
  /** The length of its tab. */
  readonly h: number
  readonly cut: boolean
}

const UPRIGHT =
  '\\u1100-\\u11FF\\u2600-\\u27BF\\u2E80-\\u9FFF\\uA960-\\uA97F\\uAC00-\\uD7FF\\uF900-\\uFAFF\\uFF00-\\uFF60\\uFFE0-\\uFFE6\\u{1F000}-\\u{10FFFF}'
const isUpright = new RegExp(`^[${UPRIGHT}]`, 'u')
const isNumberOrDate = /^\d\d?(?:[/.:-]\d\d?)*$/

const widths: readonly (readonly [RegExp, number])[] = [
  [/\d/, 0.58],
  [/[mwMW]/, 0.88],
  [/[fijlrtI.,:;'!| ]/, 0.32],
  [/[A-Z]/, 0.68],
  [/[a-z]/, 0.55],
]

export const textWidthEm = (text: string): number =>
  charactersOf(text).reduce((sum, one) => sum + (widths.find(([set]) => set.test(one))?.[1] ?? 0.6), 0)

export function tabLabelCells(text: string): LabelCell[] {
  const cells: LabelCell[] = []
  let spaced = false
  let inPhrase = false
  for (const word of wordsOf(text.trim())) {
    if (word === ' ') {
      spaced = true
      continue
    }
    const alone = isUpright.test(word) || isNumberOrDate.test(word)
    if (inPhrase && !alone) cells.push(phraseCell(`${cells.pop()!.t} ${word}`))
    else {
      if (spaced) cells.push({ t: '', k: 'gap', len: TAB_LAYOUT.gap })
      cells.push(...(!alone ? [phraseCell(word)] : isUpright.test(word) ? [upright(word)] : numberCells(word)))
    }
    ;[spaced, inPhrase] = [false, !alone]
  }
  return cells
}

export function fitTabLabel(text: string, paper: TabPaper): TabLabel {
  const { ems, pad, max } = TAB_LAYOUT
  const cells = tabLabelCells(text)
  const length = cells.reduce((sum, { len }) => sum + len, 0)
  const em = ems.find((size) => length * size + pad <= max[paper])
  if (em) return { cells, em, h: Math.max(BOOKMARK_TAB_METRICS[paper].h, Math.ceil(length * em + pad)), cut: false }
  const smallest = ems.at(-1)!
  return { cells: cutCells(cells, (max[paper] - pad) / smallest - 1), em: smallest, h: max[paper], cut: true }
}

/** The size of a cell's letters. */
export function cellFontSize({ t, k }: LabelCell, em: number): number {
  const scale = k === 'tcy' ? Math.min(1, TAB_LAYOUT.inner / (textWidthEm(t) * em)) : k === 'sep' ? 0.8 : 1
  return 0.9 * em * scale
}

/** Upright characters one by one, blanks as " ", and the runs between them. */
function wordsOf(text: string): string[] {
  const words: string[] = []
  let open = false
  for (const character of charactersOf(text)) {
    const blank = !character.trim()
    const joins = !blank && !isUpright.test(character)
    words.push(joins && open ? words.pop()! + character : blank ? ' ' : character)
    open = joins
  }
  return words
}

const upright = (t: string): LabelCell => ({ t, k: 'up', len: 1 })
const turned = (t: string): LabelCell => ({ t, k: 'turn', len: textWidthEm(t) })

const phraseCell = (t: string): LabelCell =>
  charactersOf(t).length <= 2 && !t.includes(' ') ? { t, k: 'tcy', len: 1 } : turned(t)

const numberCells = (word: string): LabelCell[] =>
  word.split(/([/.:-])/).map((t, at) => (at % 2 ? { t, k: 'sep', len: TAB_LAYOUT.sep } : { t, k: 'tcy', len: 1 }))

function cutCells(cells: readonly LabelCell[], budget: number): LabelCell[] {
  const kept: LabelCell[] = []
  let room = budget
  for (const cell of cells) {
    if (cell.len > room) {
      const start = cell.k === 'turn' ? charactersOf(cell.t) : []
      while (start.length && textWidthEm(start.join('')) > room) start.pop()
      if (start.length) kept.push(turned(start.join('').trimEnd()))
      break
    }
    kept.push(cell)
    room -= cell.len
  }
  if (kept.at(-1)?.k === 'gap') kept.pop()
  return [...kept, upright(TAB_LAYOUT.ellipsis)]
}
