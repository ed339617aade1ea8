// How much of what the planners hold, for the week's report. It counts records and never looks at their words.
import { isRecord } from '../base/json.ts'
import { extEntries, extList, extRecord, monthNamespaces, extNames } from '../records/ext-bag.ts'
import type { ExtRecord, PlannerData } from '../records/types.ts'
import type { Counts } from './names.ts'

/** Reported also when there are none. */
const ALWAYS = `app.books page.used/daily page.used/weekly page.used/monthly book.weekend_hidden bookmark.count cover.photo
  cover.decor dday.count repeat.count set.carry_partial set.carry_missed set.motto habit.count set.habit_row_off
  reminder.count pad.folded pen.count`

/**
 * The order of the names and of the constants must agree; the cast fixes only how many there are.
 */
const [INSERTS, PADS, STICKERS, MONTHS] = ['ins', 'pad', 'deco', 'month'].map(monthNamespaces) as [
  RegExp,
  RegExp,
  RegExp,
  RegExp,
]

/**
 * The counts to start from. countPlanner adds to them for one planner per call, so the same object
 * is handed on from planner to planner.
 */
export const noPlannerCounts = (): Counts => Object.fromEntries(ALWAYS.split(/\s+/).map((name) => [name, 0]))

const isWritten = (text: unknown) => typeof text === 'string' && text.trim() !== ''

export function countPlanner(counts: Counts, data: PlannerData): void {
  // A boolean adds 1 or 0, so a setting ends up as the number of planners that have it. Adding 0
  // still creates the entry.
  const add = (name: string, more: number | boolean = 1) => void (counts[name] = (counts[name] ?? 0) + Number(more))
  const addFor = (head: string, value: unknown) => isWritten(value) && add(`${head}/${String(value)}`)
  const { prefs } = data
  add('app.books')
  add('page.used/daily', Object.keys(data.days).length)
  add('page.used/weekly', Object.keys(data.weeks).length)
  add('dday.count', prefs.ddays.length)
  add('pen.count', prefs.categories.length)
  add('set.carry_partial', prefs.carryPartial === true)
  add('set.carry_missed', prefs.carryMissed === true)
  add('set.motto', isWritten(prefs.mottoText))
  // Only a stored 0 means off; a planner without this record isn't counted.
  add('set.habit_row_off', extRecord(data, 'prefs', 'habitDaily')?.v === 0)
  add('bookmark.count', extEntries(data, 'bmk').length)
  add('repeat.count', extEntries(data, 'rtask').length)
  for (const { tasks, notes } of Object.values(data.days)) {
    add('reminder.count', tasks.filter(({ rm }) => rm).length)
    // Of the notes, only those of kind 'meal' count. A mark that is missing or unknown makes it a
    // plain 'meal'.
    for (const { kind, mk = '' } of notes)
      if (kind === 'meal') addFor('marker.count', ['exercise', 'sleep', 'move'].includes(mk) ? mk : 'meal')
  }
  for (const { item } of extList(data, INSERTS)) if (item.k !== 'task') addFor('insert.used', item.k)
  for (const [id, { k, on, place, look, hide }] of extEntries(data, 'layout')) {
    // The 'weekend' entry says which days are hidden and is no rule for an inserted page, so the
    // next line leaves it out of the rest.
    if (id === 'weekend') add('book.weekend_hidden', Array.isArray(hide) && hide.length > 0)
    // Only an explicit `false` switches a rule off; without `on` it counts.
    if (id === 'weekend' || !isWritten(k) || on === false) continue
    addFor('insert.rule', k)
    addFor('insert.look', look)
    if (isRecord(place) && place.at === 'base') addFor('book.base', k)
  }
  for (const ns of extNames(data, MONTHS)) {
    add('page.used/monthly')
    // Up to three per month, so a habit named in two months counts twice.
    add('habit.count', ['h1', 'h2', 'h3'].filter((id) => isWritten(extRecord(data, ns, id)?.name)).length)
  }
  const [pads, stickers] = [extList(data, PADS), extList(data, STICKERS)]
  for (const { item } of pads) {
    addFor('pad.live', item.look)
    addFor('pad.size', item.sz)
    addFor('pad.at', padPlaceOf(item))
    add('pad.folded', item.fold === true)
  }
  for (const { item } of stickers) addFor('sticker.live', item.k)
  const look = extRecord(data, 'cover', 'look')?.look
  const coverKind = isRecord(look) && look.kind
  // One pad or sticker on the cover is enough, and more don't raise the count: `cover.decor` grows
  // by at most 1 per planner.
  const stuck = [...pads, ...stickers].some(({ item }) => padPlaceOf(item) === 'cover')
  add('cover.photo', coverKind === 'photo')
  add('cover.decor', stuck || coverKind === 'pattern' || extRecord(data, 'cover', 'title') !== null)
}

function padPlaceOf({ loc }: ExtRecord): string | null {
  if (!isRecord(loc) || typeof loc.at !== 'string') return null
  if (loc.at === 'pin' || loc.at === 'cover') return loc.at
  // The order decides: a place that starts with 'd:' is 'page' when `on` is 'page', and 'day'
  // otherwise. Null for any other place makes addFor skip it.
  return loc.at.startsWith('i:') || loc.on === 'page' ? 'page' : loc.at.startsWith('d:') ? 'day' : null
}
