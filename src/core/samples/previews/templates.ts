// A planner in the manner of each template, with its cover, and the two pages that tell most about it.
import { produce } from '../../base/produce.ts'
import { addDaysToKey, mondayOfKey } from '../../calendar/day-key.ts'
import { periodOf } from '../../calendar/period.ts'
import { stripCoverDesign } from '../../cover/cover-ext.ts'
import { templateCoverDesign } from '../../cover/template-covers.ts'
import { findPlanPage } from '../../inserts/pages.ts'
import { dayFaceOf, isDayPageKind } from '../../page-plan/faces.ts'
import { isDayHidden } from '../../page-plan/hidden-days.ts'
import { dayPageOrder, type PageOrderEntry } from '../../page-plan/page-order.ts'
import { newPagePlanRule, setPagePlanRule } from '../../page-plan/rules.ts'
import { insertAtSlot, pagesAroundDay } from '../../page-plan/sequence.ts'
import { type TemplateId, templatePlan } from '../../page-plan/templates.ts'
import { wizardText } from '../../page-plan/wizard-texts.ts'
import { mergeExtPatch } from '../../records/ext-patch.ts'
import type { DayKey, PlannerDraft } from '../../records/types.ts'
import { currentLanguage } from '../../texts/translate.ts'
import { ledgerPreviewPlanner } from './ledger.ts'
import {
  demoPreviewPlanner,
  PREVIEW_TIME,
  type PreviewClock,
  type PreviewPage,
  type PreviewPlanner,
  samplePreviewPlanner,
  setLooks,
  type ShownPlanner,
  todayOf,
} from './planners.ts'
import { addSampleTimeLog, addSampleWeekDiary } from './writing.ts'

/**
 * `templatePreview` takes a row in this order: `planner` gives the base, `write` adds to a draft
 * of it, and `pages` chooses from the finished result.
 */
interface PreviewRow {
  readonly planner: (clock: PreviewClock) => PreviewPlanner
  readonly write?: (data: PlannerDraft, today: DayKey) => void
  readonly pages: (finder: PageFinder) => PreviewPage[]
}

/**
 * The Monday of the week before, never of the current one: from Wednesday 2026-06-03 it goes back
 * to 27 May and then to Monday 25 May.
 */
const lastMonday = (today: DayKey) => mondayOfKey(addDaysToKey(today, -7))
/**
 * Slot 0 is the day's own page; inserts have other slots, which is how `PageFinder` tells them
 * apart.
 */
const daily = (day: DayKey): PreviewPage => ({ kind: 'daily', day, slot: 0 })
const weekly = (day: DayKey): PreviewPage => ({ kind: 'weekly', day, slot: 0 })

/**
 * The week page is sought from the chosen day, not from today, so that the two pictures belong
 * together. A written `wplan` insert is preferred to the plain weekly page.
 */
const dayAndWeek = (face: string) => (finder: PageFinder) => {
  const day = finder.fullestDay(face)
  return [daily(day), finder.insertNear(day, ({ kind }) => kind === 'wplan') ?? weekly(day)]
}

const rows: Readonly<Record<TemplateId, PreviewRow>> = {
  basic: { planner: samplePreviewPlanner, pages: dayAndWeek('daily') },
  diary: {
    planner: demoPreviewPlanner('diary'),
    // The five diary days run from Monday to Friday of last week, so they all lie before today.
    // `pages` uses the same Monday and so shows the week that was written here.
    write: (data, today) => addSampleWeekDiary(data, lastMonday(today)),
    pages: (finder) => [daily(finder.fullestDay('diary')), weekly(lastMonday(finder.today))],
  },
  work: { planner: demoPreviewPlanner('worklog'), pages: dayAndWeek('tasks') },
  tlog: {
    planner: demoPreviewPlanner('study'),
    write(data) {
      // The rule has to be in the data before `PageFinder` reads it, because `dayAndWeek('tlog')`
      // looks for days with that face. Its id and time are fixed, so each build gives the same
      // rule.
      const rule = newPagePlanRule({ k: 'tlog', every: 'day', at: 'base' }, 99, PREVIEW_TIME)
      setPagePlanRule(data, '0C0FFEE0-0000-4000-8000-0000000000A1', rule)
      addSampleTimeLog(data)
    },
    pages: dayAndWeek('tlog'),
  },
  ledger: { planner: ledgerPreviewPlanner, pages: dayAndWeek('ledger') },
  notes: {
    planner: demoPreviewPlanner('notes'),
    // Both inserts are sought around today by their look. If no written one exists, a day page and
    // a week page stand in, so there are two pages in either case.
    pages: (finder) => [
      finder.insertNear(finder.today, ({ look }) => look === 'line') ?? daily(finder.fullestDay('daily')),
      finder.insertNear(finder.today, ({ look }) => look === 'grid') ?? weekly(finder.today),
    ],
  },
}

/**
 * Dresses a base planner as the template: name and cover on the book, cover design and looks in
 * the data, then the row's extra writing. The pages are chosen last.
 */
export function templatePreview(template: TemplateId, clock: PreviewClock): ShownPlanner {
  const { planner, write, pages } = rows[template]
  // The two sample fields are taken out here only to keep them from `entry`, so the shown book
  // does not carry them.
  const {
    book: { isSample: _sample, sampleKind: _kind, ...entry },
    data: plain,
  } = planner(clock)
  const { cover, ext } = templateCoverDesign(template, currentLanguage())
  const book = { ...entry, name: wizardText(`tpl.${template}`), cover }
  // The base planner is remembered and shared between previews, so the changes go to a draft of a
  // copy. Its own cover design is stripped before the template's is merged in; otherwise parts of
  // the old one could remain.
  const data = produce({ ...plain, ext: mergeExtPatch(stripCoverDesign(plain.ext), ext)! }, (draft) => {
    setLooks(draft as PlannerDraft, templatePlan(template))
    write?.(draft as PlannerDraft, todayOf(clock))
  })
  // The finder reads page order from the data, so it must be made after the looks, rules and
  // writing are in place.
  return { book, data, pages: pages(new PageFinder({ book, data }, clock)) }
}

/** Looks through the days of a planner up to today. */
class PageFinder {
  readonly today: DayKey
  readonly #planner: PreviewPlanner
  readonly #clock: PreviewClock
  readonly #pages: readonly PageOrderEntry[]

  constructor(planner: PreviewPlanner, clock: PreviewClock) {
    this.today = todayOf(clock)
    this.#planner = planner
    this.#clock = clock
    const { book, data } = planner
    // 49 days are seven weeks from the start of the book; pages of later days are not found.
    const run = { first: periodOf(book).start, days: 49, weekStart: clock.weekStart }
    // Day keys are compared as text, which agrees with the order of dates because year, month and
    // day have fixed widths. Hidden days are dropped, so a preview never opens on one through the
    // search.
    this.#pages = dayPageOrder(data, book, run).filter(({ day }) => day <= this.today && !isDayHidden(data, day, book))
  }

  /** Of two that are equally full, the later. */
  fullestDay(face: string): DayKey {
    const { data } = this.#planner
    // A day page is judged by the face it shows, which can differ from its kind; other pages are
    // judged by their kind.
    const faceOf = ({ kind, day }: PageOrderEntry) => (isDayPageKind(kind) ? dayFaceOf(data, day) : kind)
    const days = this.#pages.filter((page) => page.slot === 0 && faceOf(page) === face)
    // The sort is stable and the pages come in day order, so the last of several equals is the
    // latest. If no day has the face, today is returned, whatever it shows.
    return days.toSorted((a, b) => this.#writingOn(a) - this.#writingOn(b)).at(-1)?.day ?? this.today
  }

  /** The last written one up to the day, else the first after it. */
  insertNear(day: DayKey, fits: (page: PageOrderEntry) => boolean): PreviewPage | null {
    // An insert without stored fields would make an empty picture, so it is passed over.
    const pages = this.#pages.filter((page) => page.slot !== 0 && fits(page) && this.#fieldsOn(page) > 0)
    const page = pages.findLast((one) => one.day <= day) ?? pages[0]
    // The kind is 'daily' for every insert, since it is reached through its day; the slot says
    // which page is meant.
    return page ? { kind: 'daily', day: page.day, slot: page.slot } : null
  }

  #fieldsOn({ day, slot }: PageOrderEntry): number {
    const { book, data } = this.#planner
    const page = insertAtSlot(pagesAroundDay(data, book, day, this.#clock.weekStart), slot)
    // A slot without a page and a page without a stored item both count as 0.
    return Object.keys((page && findPlanPage(data, page)?.item) ?? {}).length
  }

  #writingOn(page: PageOrderEntry): number {
    const { tasks = [], slots = [], notes = [], comment } = this.#planner.data.days[page.day] ?? {}
    const [written, painted] = [tasks.filter(({ text }) => text.trim()), slots.filter((pen) => pen >= 0)]
    // Tasks weigh 3, notes and a comment 2, painted slots and insert fields 1. Three written
    // tasks, ten painted slots, one note and a comment give 9 + 10 + 2 + 2 = 23. A day without a
    // record scores only its fields.
    return 3 * written.length + painted.length + 2 * notes.length + (comment ? 2 : 0) + this.#fieldsOn(page)
  }
}
