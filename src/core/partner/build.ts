// The planner of a partner's plan. All its ids follow from the plan's code, so every device builds the same one.
import { uuidV5 } from '../base/ids.ts'
import { compareText } from '../base/text.ts'
import { stampOfDay } from '../calendar/local-dates.ts'
import { PARTNER_COVER } from '../cover/images.ts'
import { DailyPageGeometry as P } from '../daily/layout.ts'
import { editDayRecord } from '../edits/day.ts'
import { placeDDaysOnDay } from '../edits/dday-stamps.ts'
import { taskLineOf } from '../edits/tasks.ts'
import { extSet } from '../records/ext-bag.ts'
import type { BookEntry, DayKey, IsoTime, PlannerDraft, Task } from '../records/types.ts'
import { PARTNER_ITEMS } from '../tasks/partner-locks.ts'
import { timeLogNamespaceOf } from '../time-log/time-log.ts'
import { categoryOfItem, dayPadText, itemTaskText } from './day-words.ts'
import { examDDayId, partnerBookId, taskIdOfItem } from './ids.ts'
import { partnerLinkOf } from './link.ts'
import { daysBeforeExam, packPartnerPlan } from './pack.ts'
import type { PartnerPlan, PartnerPlanDay } from './plan.ts'
import { planStickers } from './stickers.ts'
import {
  DEFAULT_DDAY_TITLE,
  EXAM_DAY_SAYING,
  PARTNER_PROVERBS,
  partnerCategories,
  PEN,
  type Saying,
} from './study-words.ts'

export interface PlanOrder {
  readonly code: string
  readonly sandbox: boolean
  /** Null takes the plan as it came. */
  readonly start: DayKey | null
  readonly created: IsoTime
  readonly today: DayKey
}

export interface BuiltPartnerPlanner {
  readonly book: BookEntry & { readonly end: IsoTime }
  /** Fills the new planner. One that has its link already is a planner that was written in, and stays as it is. */
  readonly prepare: (data: PlannerDraft) => void
  /** How many items it has no place for. */
  readonly out: number
}

const COVER_COLOUR = 5
/**
 * Colours run from 0 to 8 and then begin again.
 */
const DAY_COLOURS = 9
/**
 * `top` is the highest place that a pad takes, and `lowest` the last `y` at which it still goes on
 * the page.
 */
const PAD = { x: 493, top: 1020, lowest: 1450 }
/** Where a day's tasks end. */
const belowTasks = (tasks: number) => P.gridTop + tasks * P.taskPitch(P.taskCount) + 8

export function buildPartnerPlanner(received: PartnerPlan, order: PlanOrder): BuiltPartnerPlanner {
  const plan = packPartnerPlan(received, order.start)
  const { code, sandbox, created, today } = order
  const { startDate, examDate } = plan
  const id = partnerBookId(code)
  const book = {
    id,
    name: taskLineOf(plan.title),
    start: stampOfDay(startDate),
    end: stampOfDay(examDate),
    cover: COVER_COLOUR,
    created,
  }
  // Days outside the range from start to exam are left out here and counted in `out` below. The
  // filter makes a new array, so sorting does not reorder the plan's own days.
  const entries = plan.days
    .filter(({ date }) => date >= startDate && date <= examDate)
    .sort((a, b) => compareText(a.date, b.date))
  const itemsOf = (days: readonly PartnerPlanDay[]) => days.reduce((count, { items }) => count + items.length, 0)
  // A plan may have nothing for the exam's day. This stands in for it, so that the day still gets
  // its saying.
  const examDay = entries.find(({ date }) => date === examDate) ?? { date: examDate, items: [] }

  // Tasks are replaced outright, while comment and colour are only filled in where there are none.
  // That is why `prepare` must stop before it gets here for a planner already written in.
  function writeDay(data: PlannerDraft, day: PartnerPlanDay, colour: number, saying: Saying | undefined): void {
    const { date, items, theme } = day
    const tasks = items.map((item, row): Task => {
      const { type: ty, minutes: m, count: n, url: u } = item
      const t = taskIdOfItem(id, item.id)
      // The record leads from the item to its task, and taskOfEvent looks there for the task of an
      // event. Minutes, count and address are left out when missing or zero.
      extSet(data, PARTNER_ITEMS, item.id, { t, d: date, ty, ...(m && { m }), ...(n && { n }), ...(u && { u }) })
      const cat = categoryOfItem(item, date === examDate)
      return { id: t, text: itemTaskText(item), mark: 0, row, ...(cat !== null && { cat }) }
    })
    editDayRecord(data, date, (record) => {
      record.tasks = tasks
      record.comment ||= saying ? `“${saying[0]}”\n${saying[1]}` : ''
      // Zero is a colour like the others, so only a missing theme is filled; an empty comment, in
      // contrast, counts as none.
      record.theme ??= colour
    })
    // The day's memo has the bare date as its key, which is how it is told from the time of a task
    // in the same namespace.
    if (theme) extSet(data, timeLogNamespaceOf(date), date, { memo: theme })
    const text = dayPadText(day, examDate)
    if (text === null) return
    // On a long day it would hide the last tasks and their boxes: it moves down, and in the end beside the page.
    const y = Math.max(Math.round(belowTasks(tasks.length)), PAD.top)
    // With few tasks `y` stays at 1020. Up to 1450 the pad is on the page; from 1451 on it goes to
    // the desk, and no position is stored.
    const loc = { at: `d:${date}`, ...(y > PAD.lowest ? { on: 'desk' } : { on: 'page', pg: 'd', x: PAD.x, y }) }
    const pad = { loc, sz: 'l', pr: 65, fit: true, look: 'base/toast', text, z: 0, t: created }
    // Namespaces go by month, and the id follows from the planner and the date, so the same day
    // has the same pad id on every device.
    extSet(data, `pad-${date.slice(0, 7)}`, uuidV5(id, `pad/${date}`), pad)
  }

  function writeLook(data: PlannerDraft): void {
    extSet(data, 'cover', 'look', { look: { kind: 'color', by: 'v2' } })
    extSet(data, 'cover', 'bg', { bg: { kind: 'image', img: PARTNER_COVER.id, of: '+color' } })
    extSet(data, 'cover', 'lay', { head: false, mark: false })
    extSet(data, 'cover', 'title', { off: true, t: created })
    // The picture is any partner's; the two names that the offer promises are written on it.
    const names = {
      k: 'text',
      text: `Quillmoor × ${plan.partner.name}`,
      font: 'clean',
      col: 'F8EBC4',
      fs: 72,
    }
    extSet(data, 'cover', uuidV5(id, 'cover/names'), {
      ...names,
      box: { x: 648, y: 620, w: 960, r: 0 },
      z: -499,
      t: created,
    })
    const everyDay = { k: 'tlog', place: { every: 'day', at: 'base' }, on: true, o: 0, t: created }
    extSet(data, 'layout', uuidV5(id, 'layout/tlog'), everyDay)
    extSet(data, 'paper', 'font', { hf: 'cute', t: created })
    extSet(data, 'prefs', 'dateStyle', { v: 'long', lang: 'ko' })
    for (const { day, row, name, x, y, size, turned } of planStickers(entries, plan)) {
      const sticker = { k: name, s: size, r: turned, z: row, t: created, loc: { at: `d:${day}`, pg: 'd', x, y } }
      // The id is derived twice, from the sticker's row and then from the day: one row on two days
      // gives two ids, and a rebuild gives the same ones again.
      extSet(data, `deco-${day.slice(0, 7)}`, uuidV5(uuidV5(id, `sticker/${row}`), day), sticker)
    }
  }

  function prepare(data: PlannerDraft): void {
    // The link is written first of all below, so a second call ends here and cannot replace tasks
    // that were changed meanwhile.
    if (partnerLinkOf(data)) return
    const { program: p, partner } = plan
    // Both are stored only when they apply. A missing `sb` reads as false in partnerLinkOf.
    const chosen = { ...(sandbox && { sb: true }), ...(order.start !== null && { st: startDate }) }
    extSet(data, 'partner', 'link', { c: code, p, n: partner.name, pi: partner.id ?? '', made: created, ...chosen })
    // Counted apart from the days, so that a day without items uses up no proverb: if the second
    // of three days is empty, the others get the first and the second proverb, while the colours
    // go 0, 1, 2.
    let sayings = 0
    for (const [at, day] of entries.filter(({ date }) => date < examDate).entries())
      writeDay(
        data,
        day,
        at % DAY_COLOURS,
        day.items.length ? PARTNER_PROVERBS[sayings++ % PARTNER_PROVERBS.length] : undefined,
      )
    // Written after the loop, which leaves the exam's day out, and always with colour 0.
    writeDay(data, examDay, 0, EXAM_DAY_SAYING)
    writeLook(data)

    const { prefs } = data
    // A title that is missing, or empty once made into a task line, gives the default.
    const title = taskLineOf(plan.ddayTitle ?? '') || DEFAULT_DDAY_TITLE
    // Only tasks on the exam's day get the exam pen, so without any it is not offered. Each pen is
    // copied, since the planner must not share objects with the constant list.
    prefs.categories = partnerCategories
      .filter((pen) => pen.id !== PEN.exam || examDay.items.length)
      .map((pen) => ({ ...pen }))
    // The exam comes first and leaves room for one of the D-days that were there before.
    prefs.ddays = [{ id: examDDayId(id), title, date: book.end, att: true }, ...prefs.ddays].slice(0, 2)
    prefs.lastKind = 'daily'
    // A day gets its D-days when it is opened, but not once it has passed.
    for (const day of [...daysBeforeExam(plan), examDate]) if (day <= today) placeDDaysOnDay(data, book, day, day)
  }

  // Counted from the plan as received, so that items lost in packing are included: 2 already out,
  // 40 received and 37 placed give 5.
  return { book, prepare, out: (received.out ?? 0) + itemsOf(received.days) - itemsOf(entries) }
}
