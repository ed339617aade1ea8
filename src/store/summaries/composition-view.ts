// What the windows that arrange a planner know of it: its rules, a week as an example, and the pages that are written on.
import { sha256Hex } from '../../core/base/digest.ts'
import { canonicalJson, deepCopy, isRecord } from '../../core/base/json.ts'
import { groupBy } from '../../core/base/lists.ts'
import { remembered } from '../../core/base/produce.ts'
import { rememberedFor } from '../../core/base/remember.ts'
import { compareText, cutCharacters } from '../../core/base/text.ts'
import { bookHasDay, periodOf, type PeriodSource } from '../../core/calendar/period.ts'
import { weekDays, type WeekStartNumber } from '../../core/calendar/weeks.ts'
import { type CoverDecoration, coverDecorations, type CoverDesign, coverDesignOf } from '../../core/cover/design.ts'
import { noteLookOf, type NoteLook } from '../../core/inserts/kinds.ts'
import { type InsertEntry, listInsertPages, writtenInsertIds } from '../../core/inserts/pages.ts'
import {
  type CompositionSummary,
  compositionSummary,
  weekBaseFaces,
  type WeekdayFace,
  weekdaysOff,
} from '../../core/page-plan/composition.ts'
import { dayFaceOf, PAGE_FACE_KINDS } from '../../core/page-plan/faces.ts'
import { countHiddenWrittenDays, effectiveHiddenWeekdays } from '../../core/page-plan/hidden-days.ts'
import { hidesHolidays, LAYOUT, listPagePlanRules, type PlanRule, weekendRuleOf } from '../../core/page-plan/rules.ts'
import { type PagePosition, pagePositions, writtenPagesOfRule } from '../../core/page-plan/sequence.ts'
import { extBagOf, extNames, extNamespace, extRecord, type HasExt } from '../../core/records/ext-bag.ts'
import type { DayKey, ExtRecord, PlannerData } from '../../core/records/types.ts'

/**
 * The picked members are for showing; item carries the whole record, so a change based on it keeps
 * members that are not picked here.
 */
export interface RuleView extends Pick<
  PlanRule,
  'id' | 'k' | 'every' | 'at' | 'on' | 'from' | 'look' | 'n' | 'name' | 'o' | 'drawn'
> {
  /** Sets the page of every day. */
  readonly base: boolean
  /** Pages of the rule that hold writing. */
  readonly written: number
  /** The rule as it is stored, to be written back with changes. */
  readonly item: ExtRecord
}

/** One page of the example week. */
export interface PreviewPage {
  readonly kind: string
  readonly day: DayKey
  readonly hidden?: true
  /** Of the day's own page, when that is not the daily page. */
  readonly face?: string
  readonly look?: NoteLook
}

export interface WrittenInsert {
  readonly id: string
  readonly k: string
  readonly at: string
  /** Its title, or how its text begins. */
  readonly text: string
}

export interface CompositionView {
  readonly rules: readonly RuleView[]
  /** Whether the planner has a last page. */
  readonly hasEnd: boolean
  readonly preview: readonly PreviewPage[]
  readonly written: readonly WrittenInsert[]
  /** Saturday and Sunday are both off. */
  readonly weekendOn: boolean
  /**
   * The plain opposite of weekendOn, so it is also true when just one of the two days is off.
   */
  readonly weekendIncluded: boolean
  readonly weekendItem: ExtRecord | null
  /** Written days that show although their weekday is off. */
  readonly weekendWritten: number
  readonly weekStart: WeekStartNumber
  readonly today: DayKey
  readonly pattern: CompositionSummary
  readonly base: readonly ({ readonly wd: number } & WeekdayFace)[]
  readonly hide: readonly number[]
  readonly holidaysOff: boolean
  readonly cover: CoverDesign
  readonly coverItems: readonly CoverDecoration[]
  /** Another text whenever the cover looks different. */
  readonly coverKey: string
}

/**
 * Joins the part that planView keeps for an extension bag with values asked for on each call,
 * among them those that need the period, today or the start of the week. Such a value must not
 * move into planView, which would go on giving an old result.
 */
export function compositionView(
  data: PlannerData,
  period: PeriodSource,
  today: DayKey,
  weekStart: WeekStartNumber = 1,
): CompositionView {
  const hide = weekdaysOff(data)
  const weekendOn = hide.includes(6) && hide.includes(7)
  // Takes the period into account, which hide does not. When it is empty, no written days are
  // counted and weekendWritten is 0.
  const hiding = effectiveHiddenWeekdays(data, period)
  return {
    ...planView(data),
    hasEnd: periodOf(period).end !== undefined,
    preview: weekPreview(data, period, weekDays(today, weekStart), weekStart),
    weekendOn,
    weekendIncluded: !weekendOn,
    weekendWritten: hiding.length ? countHiddenWrittenDays(data, hiding, period) : 0,
    weekStart,
    today,
    pattern: compositionSummary(data, { weekStart, today }),
    base: weekBaseFaces(data, { weekStart, today }).days,
    hide,
    holidaysOff: hidesHolidays(data),
    cover: coverDesignOf(data),
    coverItems: coverDecorations(data),
  }
}

/** What only the extension bag tells: an edit of a day keeps it. */
const planView = rememberedFor(
  (data: PlannerData) => [extBagOf(data)],
  (data) => ({
    rules: listPagePlanRules(data).map((rule) => ruleView(data, rule)),
    written: writtenInserts(data),
    weekendItem: deepCopy(weekendRuleOf(data)),
    coverKey: coverKeyOf(data),
  }),
)

function ruleView(data: PlannerData, rule: PlanRule): RuleView {
  const { id, k, every, at, on, from, look, n, name, o, drawn } = rule
  // All three must hold: a rule for every day, placed at the base, of a kind that can be a day's
  // face. A note inserted after Fridays is therefore no base rule.
  const base = every === 'day' && at === 'base' && (PAGE_FACE_KINDS as readonly string[]).includes(k)
  // A copy, so that whoever changes the item leaves the planner's own record alone. A rule without
  // a record gets an empty item.
  const item = deepCopy(extRecord(data, LAYOUT, id) ?? {})
  return { id, k, every, at, on, from, look, n, name, o, drawn, base, written: writtenPagesOfRule(data, id), item }
}

/**
 * The days must be ascending and not empty, since the first and the last bound the search for
 * positions. A day of the period without a position becomes one hidden daily page.
 */
function weekPreview(
  data: PlannerData,
  period: PeriodSource,
  days: readonly DayKey[],
  weekStart: WeekStartNumber,
): readonly PreviewPage[] {
  const { positions } = pagePositions(data, period, { from: days[0]!, to: days.at(-1)!, weekStart })
  const pages = groupBy(positions, (position) => position.d)
  return (
    days
      // Those before a planner begins are no days off.
      .filter((day) => bookHasDay(period, day))
      .flatMap(
        (day): readonly PreviewPage[] =>
          pages.get(day)?.map((page) => previewPage(data, page)) ?? [{ kind: 'daily', day, hidden: true }],
      )
  )
}

function previewPage(data: PlannerData, { d: day, k: slot, kind, page, id, look, rule, daily }: PagePosition) {
  // Slot 0 is the day's own page: its kind stays 'daily', and a Wednesday set to tasks adds the
  // face 'tasks' beside it.
  if (slot === 0) {
    const face = kind ?? dayFaceOf(data, day)
    return { kind: 'daily', day, ...(face !== 'daily' && { face }) }
  }
  if (daily || kind === undefined) return { kind: 'daily', day }
  if (kind !== 'note') return { kind, day }
  // A note that is already stored may have a look of its own; it wins over the look of the
  // position, which wins over that of the rule.
  const stored = listInsertPages(data).find((entry) => entry.id === (page ?? id))?.item.look
  return { kind, day, look: noteLookOf(stored ?? look ?? (rule && extRecord(data, LAYOUT, rule)?.look)) }
}

/**
 * The order of kinds among the written pages. The rank in listed comes to (index + 9) % 9: 'note'
 * gives 0, 'quote' 7, and a kind missing here, with index -1, gives 8 and so comes last.
 */
const KIND_ORDER = ['note', 'todo', 'diary', 'wplan', 'wsum', 'msum', 'mplan', 'quote']
const SHOWN_CHARACTERS = 40

function writtenInserts(data: HasExt): readonly WrittenInsert[] {
  const written = writtenInsertIds(data)
  return inListOrder(listInsertPages(data)).filter(({ id }) => written.has(id))
}

/**
 * The rank decides first; within one rank the places compare as text, so 'd:2026-03-03' precedes
 * 'd:2026-03-06'. Sorting works on the new array from map and leaves the given pages in their
 * order.
 */
const inListOrder = remembered((pages: readonly InsertEntry[]): readonly WrittenInsert[] =>
  pages
    .map(listed)
    .sort((a, b) => a.rank - b.rank || compareText(a.page.at, b.page.at))
    .map(({ page }) => page),
)

const listed = remembered(({ id, item }: InsertEntry) => ({
  rank: (KIND_ORDER.indexOf(item.k) + KIND_ORDER.length + 1) % (KIND_ORDER.length + 1),
  page: { id, k: item.k, at: String(item.at), text: beginningOf(item) },
}))

function beginningOf({ title, text }: ExtRecord): string {
  const lines = [title, ...(typeof text === 'string' ? text.split('\n') : [])]
  const first = lines.find((line): line is string => typeof line === 'string' && line.trim() !== '')
  // Trimmed before the cut, so blanks at the start use up none of the 40 characters. A page
  // without writing gives an empty text.
  return cutCharacters(first?.trim() ?? '', SHOWN_CHARACTERS)
}

function coverKeyOf(data: HasExt): string {
  if (!isRecord(data.ext?.cover)) return ''
  const items = coverDecorations(data).map(({ id, x, y, z, s, r }) => [id, x, y, z, s, r])
  // Sorted, so that the order in which photos were stored does not change the key; only their ids
  // go in.
  const photos = Object.keys(extNamespace(data, 'photo')).sort()
  // Whatever else comes to be drawn on the cover has to be added to this list, or the key stays
  // the same when the cover changes. A title size going from 80 to 90 gives another key, a new
  // motto does not.
  return sha256Hex(canonicalJson([extNamespace(data, 'cover'), extNames(data, /^cimg-/), photos, items])).slice(0, 12)
}
