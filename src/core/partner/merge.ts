// Two plans became one: what was written in the planner of the one that is gone joins the planner of the other. Where both hold
// something the kept planner wins, but no word is lost.
import { uuidV5 } from '../base/ids.ts'
import { canonicalJson, deepCopy, isRecord } from '../base/json.ts'
import { type Draft, settled } from '../base/produce.ts'
import { entriesOf } from '../base/tables.ts'
import { MAX_DDAYS } from '../ddays/ddays.ts'
import { editDayRecord, readDayRecord } from '../edits/day.ts'
import { inkNamespaceOf } from '../inserts/attachments.ts'
import { effectivePens } from '../pens/pens.ts'
import { EMPTY_SLOT } from '../records/day.ts'
import { extEntries, extNames, extPatch, extRecord, extSet } from '../records/ext-bag.ts'
import { emptyWeek } from '../records/planner.ts'
import type { Day, DayKey, DDay, ExtRecord, PlannerData, PlannerDraft, Task } from '../records/types.ts'
import { MARK } from '../tasks/marks.ts'
import { PARTNER_ITEMS } from '../tasks/partner-locks.ts'
import { TIME_LOG_NS_RE, timeLogKey, timeLogNamespaceOf } from '../time-log/time-log.ts'
import { appendTask, cellsOf } from './apply-events.ts'
import { examDDayId, taskIdOfItem } from './ids.ts'
import { PARTNER_MARKS } from './marks.ts'
import { penLike } from './pens.ts'

/**
 * The ids of both planners. Ids of tasks and D-days are derived from them, so they must not be
 * swapped.
 */
interface Books {
  readonly keepBook: string
  readonly dropBook: string
}

/** Merging the same planner again changes nothing. */
export function mergePartnerDuplicate(kept: PlannerDraft, dropped: PlannerData, books: Books): void {
  // Days have to come first: they fill the maps of tasks, pens and painted cells that marks and
  // records go by.
  const merge = new Merge(kept, dropped, books)
  for (const day of Object.keys(dropped.days).sort()) merge.day(day)
  merge.marks()
  merge.records()
  for (const [monday, { goal, review, stars }] of Object.entries(dropped.weeks)) {
    // An empty week must not create a record in the kept planner.
    if (!goal && !review && !stars) continue
    const week = (kept.weeks[monday] ??= emptyWeek())
    Object.assign(week, {
      goal: joined(week.goal, goal),
      review: joined(week.review, review),
      stars: week.stars || stars,
    })
  }
  merge.ddays(kept.prefs.ddays, dropped.prefs.ddays)
  if (dropped.prefs.mottoText) kept.prefs.mottoText = joined(kept.prefs.mottoText ?? '', dropped.prefs.mottoText)
}

/**
 * Text that is already contained is not added, which is what makes a second merge harmless: "a"
 * and "b" give "a" above "b", and joining "b" again changes nothing.
 */
const joined = (kept: string, dropped: string) =>
  kept.includes(dropped) ? kept : kept ? `${kept}\n${dropped}` : dropped

/**
 * The link stays that of the kept planner, and items and marks need their ids translated, so these
 * three are not copied with the rest.
 */
const OTHER_NAMESPACES = /^(?!partner(?:-items|-marks)?$)/
/**
 * Built records have ids derived from their own planner, so the same pad has another id in each.
 * These are compared by what they show.
 */
const BUILT_NAMESPACES = /^(?:pad-|deco-|layout$)/

/** What a built pad, sticker or rule shows on which page; it may have been pushed about there. */
const likeness = ({ k, text, look, place, loc }: ExtRecord) =>
  canonicalJson([k, text, look, place, isRecord(loc) ? loc.at : null].map((part) => part ?? null))

class Merge {
  readonly #kept: PlannerDraft
  readonly #dropped: PlannerData
  readonly #dropBook: string
  /** By a dropped task of the plan: its item, and its id in the kept planner. */
  readonly #items = new Map<string, { key: string; item: ExtRecord; id: string; isNew: boolean }>()
  readonly #dayOfTask = new Map<string, DayKey>()
  /**
   * By a dropped pen: the kept planner's counterpart, or null if it has none.
   */
  readonly #pens = new Map<number, number | null>()
  /** What the kept planner has from the dropped one: only that may the dropped events take back. */
  readonly #marked = new Set<string>()
  readonly #painted = new Map<string, number>()

  constructor(kept: PlannerDraft, dropped: PlannerData, { keepBook, dropBook }: Books) {
    this.#kept = kept
    this.#dropped = dropped
    this.#dropBook = dropBook
    for (const [day, { tasks }] of entriesOf(settled(kept).days))
      for (const { id } of tasks) this.#dayOfTask.set(id, day)
    for (const [key, item] of extEntries(dropped, PARTNER_ITEMS)) {
      const own = extRecord(kept, PARTNER_ITEMS, key)?.t
      // Settled here, before merging writes any item. Later it could no longer be told whether the
      // kept planner knew the item from the start or has just received it.
      const isNew = typeof own !== 'string'
      if (typeof item.t === 'string')
        this.#items.set(item.t, { key, item, isNew, id: isNew ? taskIdOfItem(keepBook, key) : own })
    }
  }

  day(key: DayKey): void {
    const from = readDayRecord(this.#dropped, key)
    // Before the day is opened below, as this edits records itself, and perhaps those of another
    // day to which the task was moved.
    for (const task of from.tasks) this.#task(key, task)
    editDayRecord(this.#kept, key, (day) => {
      for (const [slot, cell] of from.slots.entries()) {
        // Only empty slots are filled. The pen is asked for only then, so a pen whose cells all
        // lose out is not looked up for them.
        const pen = cell !== EMPTY_SLOT && day.slots[slot] === EMPTY_SLOT ? this.#pen(cell) : null
        // Remembered with the translated pen, so that `marks` can tell these cells from those that
        // the kept planner already had.
        if (pen !== null) this.#painted.set(`${key}/${slot}`, (day.slots[slot] = pen))
      }
      day.comment = joined(day.comment, from.comment)
      joinMemos(day, from)
      day.dayOff ||= from.dayOff
      if (from.theme !== undefined) day.theme ??= from.theme
      for (const note of from.notes) if (!day.notes.some(({ id }) => id === note.id)) day.notes.push({ ...note })
      this.ddays(day.ddays, from.ddays)
    })
  }

  ddays(kept: Draft<DDay>[], dropped: readonly DDay[]): void {
    // Each planner has an exam D-day under its own id. The dropped one, and what was placed from
    // it, would show the exam twice.
    const exam = examDDayId(this.#dropBook)
    for (const dday of dropped)
      if (dday.id !== exam && dday.source !== exam && kept.length < MAX_DDAYS && !kept.some(({ id }) => id === dday.id))
        kept.push(deepCopy(dday) as Draft<DDay>)
  }

  marks(): void {
    for (const [key, mark] of extEntries(this.#dropped, PARTNER_MARKS)) {
      if (extRecord(this.#kept, PARTNER_MARKS, key)) continue
      const t = this.#keptId(String(mark.t))
      const cat = this.#pens.get(mark.cat as number)
      // A cell stays listed only if this merge painted it, and with the mark's pen. Otherwise a
      // later revert could clear a cell that the kept planner had by itself.
      const c = cellsOf(mark).filter((cell) => this.#painted.has(cell) && this.#painted.get(cell) === cat)
      extSet(this.#kept, PARTNER_MARKS, key, deepCopy(mark))
      // The claim on the task's mark survives only if the task or its mark came over from the
      // dropped planner. Otherwise the mark belongs to the kept one, and a revert has to leave it.
      extPatch(this.#kept, PARTNER_MARKS, key, {
        t: this.#dayOfTask.has(t) ? t : undefined,
        ...(!this.#marked.has(t) && { pm: false, mk: undefined, pr: undefined }),
        ...(c.length ? { c, cat } : { c: undefined, cat: undefined }),
      })
    }
  }

  records(): void {
    // These ids come from the dropped planner's own id, so comparing ids would not find their
    // counterparts, and the names would lie on the cover twice.
    const coverLayers = ['cover/names', 'cover/logo'].map((name) => uuidV5(this.#dropBook, name))
    for (const ns of extNames(this.#dropped, OTHER_NAMESPACES)) {
      const own = BUILT_NAMESPACES.test(ns) ? extEntries(this.#kept, ns) : []
      // Gathered before anything is copied, so records are compared with what the kept planner
      // had, not with each other.
      const held = new Set(own.map(([, record]) => likeness(settled(record))))
      for (const [id, record] of extEntries(this.#dropped, ns)) {
        if (TIME_LOG_NS_RE.test(ns)) this.#timeLog(ns, id, record)
        else if (!coverLayers.includes(id) && !(held.has(likeness(record)) && this.#isAsBuilt(id)))
          this.#copy(ns, id, record)
      }
    }
  }

  /** Its id was derived, and nobody wrote on it by hand. */
  #isAsBuilt(id: string): boolean {
    // The character at index 14 of a UUID is its version, and 5 means that it was derived from a
    // name. A pad with ink on it is copied even if its like exists, or the handwriting would be
    // lost.
    return id[14] === '5' && !extEntries(this.#dropped, inkNamespaceOf(`p:${id}`) ?? '').length
  }

  #copy(ns: string, id: string, record: ExtRecord): void {
    if (!extRecord(this.#kept, ns, id)) extSet(this.#kept, ns, id, deepCopy(record))
  }

  /** A day's memo, or the time of a task. */
  #timeLog(ns: string, id: string, record: ExtRecord): void {
    // The key of a task's time has the task's id after a slash; the key of a day's memo is the
    // date alone.
    const task = id.split('/')[1]
    if (task !== undefined) {
      // The time goes to the day on which the task stands in the kept planner, which may be
      // another than before. Without such a task it is left out.
      const day = this.#dayOfTask.get(this.#keptId(task))
      if (day) this.#copy(timeLogNamespaceOf(day), timeLogKey(day, this.#keptId(task)), record)
      return
    }
    // If there was no memo, the copy already holds the text and joining adds nothing; if there was
    // one, the copy does nothing and the texts are joined.
    this.#copy(ns, id, record)
    const own = extRecord(this.#kept, ns, id)?.memo
    if (typeof record.memo === 'string')
      extPatch(this.#kept, ns, id, { memo: joined(typeof own === 'string' ? own : '', record.memo) })
  }

  #keptId(task: string): string {
    return this.#items.get(task)?.id ?? task
  }

  #task(day: DayKey, task: Task): void {
    const planned = this.#items.get(task.id)
    const id = this.#keptId(task.id)
    const standsOn = this.#dayOfTask.get(id)
    if (standsOn !== undefined) {
      // A task of the plan is joined with its counterpart. Any other task with an id that is
      // already there is left as the kept planner has it.
      if (planned)
        this.#joinTask(
          this.#kept.days[standsOn]!.tasks.find((other) => other.id === id)!,
          task,
        )
      return
    }
    // It was taken out of the kept planner, and stays out.
    if (planned && !planned.isNew) return
    const { cat: ownPen, ...rest } = task
    const cat = ownPen === undefined ? null : this.#pen(ownPen)
    // The pen is taken out and put back translated, since the old number may mean another pen
    // here. With no counterpart the task has none.
    appendTask(this.#kept, day, { ...rest, id, ...(cat !== null && { cat }) })
    // Marks and times are merged later and look for the task here.
    this.#dayOfTask.set(id, day)
    if (!planned) return
    extSet(this.#kept, PARTNER_ITEMS, planned.key, { ...planned.item, t: id })
    this.#marked.add(id)
  }

  #joinTask(kept: Draft<Task>, dropped: Task): void {
    if (kept.mark === MARK.none && dropped.mark !== MARK.none) {
      kept.mark = dropped.mark
      this.#marked.add(kept.id)
    }
    // Progress comes over only where both marks agree. This follows the step above, so a mark just
    // taken brings its progress with it.
    for (const name of [...(kept.mark === dropped.mark ? (['pr'] as const) : []), 'cx', 'rm', 'fit'] as const)
      if (kept[name] === undefined && dropped[name] !== undefined) Object.assign(kept, { [name]: dropped[name] })
    // A differing title is kept in the details: with no details yet, a dropped task "B" with the
    // details "C" adds "B" and below it "C".
    const details = [dropped.text === kept.text ? '' : dropped.text, dropped.dt ?? ''].reduce(joined, kept.dt ?? '')
    if (details) kept.dt = details
  }

  #pen(id: number): number | null {
    // Asked with `has`, because null is an answer too and need not be worked out again.
    if (!this.#pens.has(id)) {
      const like = effectivePens(this.#dropped).find((pen) => pen.id === id)
      this.#pens.set(id, like ? penLike(this.#kept, like) : null)
    }
    return this.#pens.get(id)!
  }
}

function joinMemos(kept: Draft<Day>, dropped: Day): void {
  const pairsOf = ({ memos, memoTags }: Day) =>
    Array.from(
      { length: Math.max(memos.length, memoTags.length) },
      (_, at) => [memos[at] ?? '', memoTags[at] ?? ''] as const,
    )
  for (const [memo, tag] of pairsOf(dropped)) {
    // Read anew for each memo, as the round before may have replaced both lists.
    const pairs = pairsOf(kept as Day)
    if (!(memo || tag) || pairs.some((pair) => pair[0] === memo && pair[1] === tag)) continue
    const free = pairs.findIndex((pair) => !pair[0] && !pair[1])
    // The first pair with neither memo nor tag is used, else a new one is added at the end. Both
    // lists are then written back at equal length, so that each tag stays with its memo.
    pairs[free < 0 ? pairs.length : free] = [memo, tag]
    kept.memos = pairs.map((pair) => pair[0])
    kept.memoTags = pairs.map((pair) => pair[1])
  }
}
