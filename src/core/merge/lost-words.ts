// Whether an edit took words away that had stood in the planner, or only added some.
import { editedKeys } from '../base/tables.ts'
import type { PlannerData, Prefs } from '../records/types.ts'

export function losesWords(before: PlannerData, after: PlannerData): boolean {
  const loses = <Member>(old: Readonly<Record<string, Member>>, now: Readonly<Record<string, Member>>) =>
    old !== now && editedKeys(old, now).some((key) => losesText(old[key], now[key]))
  return (
    loses(before.days, after.days) ||
    loses(before.weeks, after.weeks) ||
    loses(before.ext, after.ext) ||
    (before.prefs !== after.prefs && losesText(writtenIn(before.prefs), writtenIn(after.prefs)))
  )
}

/** The other preferences are choices. */
const writtenIn = ({ categories, ddays, mottoText }: Prefs) => ({ categories, ddays, mottoText })

function losesText(old: unknown, now: unknown): boolean {
  if (old === now) return false
  if (typeof old === 'string') return !keepsWords(old, typeof now === 'string' ? now : '')
  if (typeof old !== 'object' || old === null) return false
  const next = typeof now === 'object' ? now : null
  if (Array.isArray(old)) {
    const items = Array.isArray(next) ? next : []
    return old.some((item, at) => losesText(item, isNamed(item) ? items.find(({ id }) => id === item.id) : items[at]))
  }
  return Object.entries(old).some(([name, value]) => losesText(value, (next as Record<string, unknown> | null)?.[name]))
}

const isNamed = (item: unknown): item is { readonly id: unknown } =>
  typeof item === 'object' && item !== null && 'id' in item

/** When something was written, and pictures, are no words. */
const noWord = /^\d{4}-\d\d-\d\dT|^.{400}/

/** All of them are still there in their order, though one may have grown at its ends. */
function keepsWords(old: string, now: string): boolean {
  const words = now.split(/\s+/)
  let at = 0
  return old.split(/\s+/).every((word) => {
    if (!word || noWord.test(word)) return true
    at = words.findIndex((next, i) => i >= at && (next.startsWith(word) || next.endsWith(word))) + 1
    return at > 0
  })
}
