// The categories that rows are filed under, and their colours.
import { cutCodeUnits } from '../base/text.ts'
import { LEDGER_ROW_FIELDS } from '../inserts/kinds.ts'
import type { Language } from '../texts/translate.ts'
import { DEFAULT_LEDGER_CATEGORIES, SAVING_CATEGORY_NAMES } from './words.ts'

/** `tint` is the highlighter that goes with the pen. */
export const LEDGER_PENS = {
  ink: { hex: '#2B2A33', tint: '#CFCFD4' },
  red: { hex: '#D64541', tint: '#F7A6A8' },
  orange: { hex: '#E07A1F', tint: '#F8B38A' },
  mustard: { hex: '#B98A00', tint: '#F3DB78' },
  green: { hex: '#2E8B57', tint: '#BDE8DD' },
  teal: { hex: '#178A8A', tint: '#8EDCD2' },
  blue: { hex: '#2F6FD0', tint: '#A9CFF3' },
  purple: { hex: '#7B4FC4', tint: '#CDB6EF' },
  pink: { hex: '#D0478C', tint: '#F6AEC5' },
} as const

export type LedgerPen = keyof typeof LEDGER_PENS
export type CategoryColour = Exclude<LedgerPen, 'ink'>

export const LEDGER_PEN_KEYS = Object.keys(LEDGER_PENS) as LedgerPen[]
export const CATEGORY_COLOURS = LEDGER_PEN_KEYS.filter((key) => key !== 'ink')

/** Black ink is never stored, and no category has it. */
export const colouredPenKey = (key: unknown): CategoryColour | undefined =>
  CATEGORY_COLOURS.find((colour) => colour === key)
export const penHex = (key: unknown): string => LEDGER_PENS[colouredPenKey(key) ?? 'ink'].hex
export const colourInTurn = (index: number): CategoryColour => CATEGORY_COLOURS[index % CATEGORY_COLOURS.length]!

export interface LedgerCategory {
  readonly name: string
  readonly color: CategoryColour
  /** For a month. */
  readonly budget: number | null
  /** It holds savings, though its name no longer says so. */
  readonly saving?: true
  /** The names under which it held savings before. Rows keep them. */
  readonly was?: readonly string[]
  /** Its first name, by which it is known once it has another. */
  readonly first?: string
}

/** It stays when the category is renamed, or others are added before it. */
export const categoryId = ({ name, first = name }: Pick<LedgerCategory, 'name' | 'first'>): string => first

/** A name that another category has given up is no other's id. */
export function knownAs(id: string, name: string, others: readonly LedgerCategory[]): Pick<LedgerCategory, 'first'> {
  while (others.some((other) => categoryId(other) === id)) id += ' '
  return id === name ? {} : { first: id }
}

export const CATEGORY_NAME_MAX = LEDGER_ROW_FIELDS.lc
export const tidyCategoryName = (name: string): string => cutCodeUnits(name.trim(), CATEGORY_NAME_MAX).trim()

/** Until a list is stored, the usual categories follow the language. */
export function ledgerCategoriesOf(
  { cl, cats }: { readonly cl: readonly LedgerCategory[] | null; readonly cats: readonly string[] },
  language: Language,
): readonly LedgerCategory[] {
  if (cl) return cl
  const names = new Set([...DEFAULT_LEDGER_CATEGORIES[language], ...cats])
  return Array.from(names, (name, index) => ({ name, color: colourInTurn(index), budget: null }))
}

/** That of a usual category; any other name as it is. */
export function usualNameInEnglish(name: string): string {
  const { ko, en } = DEFAULT_LEDGER_CATEGORIES
  return en[ko.indexOf(name)] ?? name
}

/** A row holds less of a name than the longest usual category has, so a name also stands for the one it was cut from. */
function categoryCalled(categories: readonly LedgerCategory[], written: string): LedgerCategory | undefined {
  const name = written.trim()
  return (
    categories.find((each) => each.name === name) ?? categories.find((each) => tidyCategoryName(each.name) === name)
  )
}

/** A usual one may have been written by somebody whose planner speaks the other language. */
export function findCategory(categories: readonly LedgerCategory[], written: string): LedgerCategory | undefined {
  const inEnglish = (name: string) => tidyCategoryName(usualNameInEnglish(name.trim()))
  return categoryCalled(categories, written) ?? categories.find(({ name }) => inEnglish(name) === inEnglish(written))
}

/** The name as the list spells it. */
export const categoryLabel = (categories: readonly LedgerCategory[], written: string): string =>
  categoryCalled(categories, written)?.name ?? written

export const categoryColourOf = (categories: readonly LedgerCategory[], name: string): CategoryColour | null =>
  findCategory(categories, name)?.color ?? null

const saysSaving = (name: string) => SAVING_CATEGORY_NAMES.includes(name)
const holdsSavings = ({ name, saving }: LedgerCategory) => saving === true || saysSaving(name)

/** Also for a name that is not listed. */
export function isSavingCategory(categories: readonly LedgerCategory[], written: string): boolean {
  const listed = findCategory(categories, written)
  const name = written.trim()
  return listed ? holdsSavings(listed) : saysSaving(name) || categories.some(({ was }) => was?.includes(name))
}

export function savingCategoryName(categories: readonly LedgerCategory[], language: Language): string {
  const listed = categories.find(holdsSavings)
  return listed?.name ?? DEFAULT_LEDGER_CATEGORIES[language].at(-1)!
}

export type CategoryOp =
  | { readonly op: 'add'; readonly name: string }
  /** `before` is what it was when somebody began to write this name. What was stored on the way there has never been one. */
  | { readonly op: 'rename'; readonly i: number; readonly name: string; readonly before?: LedgerCategory }
  | { readonly op: 'color'; readonly i: number; readonly color: CategoryColour }
  | { readonly op: 'move'; readonly i: number; readonly by: -1 | 1 }
  | { readonly op: 'budget'; readonly i: number; readonly b: number }
  | { readonly op: 'delete'; readonly i: number }

export type CategoryError = 'name' | 'dup' | 'index' | 'budget'

/** The whole list after the change, in the form in which it is stored. Rows keep the names that they were written with. */
export function ledgerCategoryOp(categories: readonly LedgerCategory[], change: CategoryOp) {
  const list = changedList(categories, change)
  if (typeof list === 'string') return { error: list }
  return { cl: storedCategories(list) }
}

export const storedCategories = (list: readonly LedgerCategory[]) =>
  list.map(({ name, color, budget, saving, was, first }) => ({
    n: name,
    c: color,
    ...(budget && { b: budget }),
    ...(saving && !saysSaving(name) && { s: true }),
    ...(was && { w: was }),
    ...(first && { f: first }),
  }))

function keptAsSavings(category: LedgerCategory): Partial<LedgerCategory> {
  const { name, was = [] } = category
  if (!holdsSavings(category)) return {}
  return { saving: true, ...(!saysSaving(name) && { was: [...new Set([...was, name])] }) }
}

function changedList(list: readonly LedgerCategory[], change: CategoryOp): readonly LedgerCategory[] | CategoryError {
  const refusal = (name: string, own?: LedgerCategory) =>
    !name ? 'name' : list.some((each) => each !== own && tidyCategoryName(each.name) === name) ? 'dup' : null
  if (change.op === 'add') {
    const name = tidyCategoryName(change.name)
    const unused = CATEGORY_COLOURS.find((colour) => list.every(({ color }) => color !== colour))
    const added = { name, color: unused ?? colourInTurn(list.length), budget: null, ...knownAs(name, name, list) }
    return refusal(name) ?? [...list, added]
  }
  const { i } = change
  const category = list[i]
  if (!category) return 'index'
  switch (change.op) {
    case 'rename': {
      const name = tidyCategoryName(change.name)
      const { first: _first, ...kept } = category
      const known = knownAs(categoryId(category), name, list.toSpliced(i, 1))
      const savings = keptAsSavings(change.before ?? category)
      return refusal(name, category) ?? list.with(i, { ...kept, name, ...savings, ...known })
    }
    case 'color':
      return list.with(i, { ...category, color: change.color })
    case 'move': {
      const other = list[i + change.by]
      return other ? list.with(i, other).with(i + change.by, category) : 'index'
    }
    case 'budget':
      return Number.isInteger(change.b) && change.b >= 0
        ? list.with(i, { ...category, budget: change.b || null })
        : 'budget'
    case 'delete':
      return list.toSpliced(i, 1)
  }
}

/** A usual name that is longer than a stored one may be stays whole when the list is first stored. */
export function storedCategoryName(name: string): string {
  return DEFAULT_LEDGER_CATEGORIES.en.includes(name) ? name : tidyCategoryName(name)
}
