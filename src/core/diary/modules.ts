// What stands in the band under a diary's title: at most two of weather, mood, D-day and comment.
import { cutCharacters } from '../base/text.ts'
import { INSERT_LIMITS } from '../inserts/kinds.ts'
import { extRecord, type HasExt } from '../records/ext-bag.ts'

export const DIARY_MODULES = ['wx', 'mood', 'dday', 'cm'] as const
export type DiaryModule = (typeof DIARY_MODULES)[number]

export const DIARY_MODULE_LABELS = { wx: 'WEATHER', mood: 'MOOD', dday: 'D-DAY', cm: 'COMMENT' } as const
export const DEFAULT_DIARY_MODS = 'wx,mood'
const MAX_DIARY_MODULES = 2

export const isDiaryModule = (id: unknown): id is DiaryModule => DIARY_MODULES.some((known) => known === id)

/** What the planner's diaries show unless a page has a choice of its own. */
export function plannerDiaryMods(data: HasExt): string | null {
  const mods = extRecord(data, 'diary', 'set')?.mods
  return typeof mods === 'string' ? mods : null
}

/** Ids that this version does not know stay in the list. */
export function readDiaryMods(own: unknown, planner: string | null): string[] {
  const text = typeof own === 'string' ? own : (planner ?? DEFAULT_DIARY_MODS)
  const ids = text.split(',').map((id) => id.trim())
  return [...new Set(ids.filter(Boolean))].slice(0, MAX_DIARY_MODULES)
}

/** Null when there is no room for one more. */
export function toggleDiaryMod(modules: readonly string[], id: string): string[] | null {
  if (modules.includes(id)) return modules.filter((other) => other !== id)
  return modules.length < MAX_DIARY_MODULES ? [...modules, id] : null
}

export const swapDiaryMods = (modules: readonly string[]): string[] => modules.toReversed()

/** The first one, and beside it the chosen one or else the second. */
export function ddaysToShow<DDay extends { readonly id: string }>(ddays: readonly DDay[], chosen: unknown): DDay[] {
  const later = ddays.slice(2).find(({ id }) => id === chosen)
  return later ? [ddays[0]!, later] : ddays.slice(0, 2)
}

export function pickedDDay<DDay extends { readonly id: string }>(ddays: readonly DDay[], chosen: unknown) {
  return ddays.find(({ id }) => id === chosen) ?? ddays[0] ?? null
}

export const clampComment = (text: string): string =>
  cutCharacters(text.replace(/[\r\n]+/g, ' ').trim(), INSERT_LIMITS.cm)
