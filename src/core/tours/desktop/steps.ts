// The steps of the desktop's tours: which page each needs, what it lights up there and on the palette, and what it says.
import { currentHandFontId } from '../../lettering/current-font.ts'
import { insetRect, type Rect, rectXYWH } from '../../base/rect.ts'
import type { PeriodSource } from '../../calendar/period.ts'
import { weekDays, type WeekStart } from '../../calendar/weeks.ts'
import { DailyPageGeometry } from '../../daily/layout.ts'
import { coverFaceLayout, mottoFaceLayout } from '../../front/layout.ts'
import { monthPlanLayout } from '../../month-plan/plan.ts'
import { MONTH_PAGE_LAYOUT } from '../../monthly/layout.ts'
import { DEFAULT_QUICK_MEMO_SHORTCUT, shortcutDisplay, shortcutKeyCaps } from '../../pads/shortcut/keys.ts'
import { shownChoice } from '../../page-plan/faces.ts'
import { shownWeekDays } from '../../page-plan/hidden-days.ts'
import { pageLooks, weeklyHasPage, weeklyLookOfSlot } from '../../page-plan/looks.ts'
import { cornerTurnZones } from '../../page/corners.ts'
import { PAGE_DESIGN_SIZE } from '../../page/sizes.ts'
import type { DayKey, PageKind, PlannerData } from '../../records/types.ts'
import { dayTaskLayout, type LongTaskMode } from '../../tasks/rows.ts'
import { standardClock, type TimetableClock } from '../../timetable/clock.ts'
import { weekColumns, WEEKLY_GEOMETRY } from '../../weekly/layout.ts'
import { DAILY_TOUR_SPOTS as SPOTS } from '../days.ts'
import { tourText as text } from './texts.ts'
import type { GlowTarget, TutorialTopic } from './topics.ts'

/**
 * Builds the list of steps for a tutorial topic. tutorialSteps picks the builder of the topic, and
 * each builder makes its steps through stepsOf, which ties them to a section and a scene and takes
 * title and body from the text table by id. Options given for a step override those defaults.
 * Builders read the context for the day, the week, the planner shown and the memo key. Last of
 * all, steps whose page has another look lose their rects but keep their words and palette
 * targets.
 */
export type TourScene = 'day' | 'week' | 'home' | 'motto' | 'cover'
/**
 * Sides as seen from the holes: placeCoachMark puts trailing to their right and leading to their
 * left.
 */
export type BubbleSide = 'below' | 'above' | 'trailing' | 'leading'

/**
 * The keys are also the type of a step's section, so a builder can only name a section that has an
 * entry here.
 */
export const TOUR_SECTIONS = {
  daily: { label: 'DAILY', tint: '#F5E2A0' },
  weekly: { label: 'WEEKLY', tint: '#C6DCF5' },
  home: { label: 'MONTHLY', tint: '#BDE8DD' },
  front: { label: 'FIRST PAGES', tint: '#F8CADB' },
  end: { label: 'QUILLMOOR', tint: '#DCD1F4' },
  pads: { label: 'PADS · STICKERS', tint: '#FFE7A3' },
}

/**
 * One bubble of a tour. The optional fields are independent of each other: a step may light up
 * spots on the page, buttons of the palette, both or neither.
 */
export interface PlannerTourStep {
  /**
   * Usually the id of its title in the text table, but padsInBrief replaces it after the words are
   * looked up, so it can't be used to find the text again.
   */
  readonly id: string
  readonly section: keyof typeof TOUR_SECTIONS
  /**
   * The page that must be open for the step. It need not match the section: pads steps use the day
   * page, and the end step uses the cover.
   */
  readonly scene: TourScene
  readonly title: string
  readonly body: string
  /** "–" stands between the two ends of a range. */
  readonly keys?: readonly string[]
  /** In units of the page. */
  readonly rects?: readonly Rect[]
  /** The button of the palette that the bubble points at. */
  readonly target?: GlowTarget
  /**
   * May be set without target, to light buttons up while the bubble belongs to something else.
   */
  readonly glow?: readonly GlowTarget[]
  /**
   * Sides to try first, best one first.
   */
  readonly prefer?: readonly BubbleSide[]
  /** The page takes clicks and typing inside the holes. */
  readonly interactive?: boolean
  /**
   * True only in the pads topic and when a key is set; the brief step of the full tour leaves it
   * out.
   */
  readonly waitsForHotKey?: boolean
  /** It offers the settings of the memo board's key, and leaving it asks whether the program may stay for that key. */
  readonly aboutHotKey?: boolean
}

/**
 * What the builders need to know about the planner on show. The steps are worked out from it once,
 * so they don't follow later changes of the planner.
 */
export interface TourContext {
  /**
   * Decides which look the daily page counts as, which carried task is lit up, and which weekday
   * column the weekly tour points at.
   */
  readonly day: DayKey
  /**
   * The week whose hidden days are looked up for the columns; the column itself is chosen by day.
   */
  readonly week: DayKey
  readonly weekStart: WeekStart
  /**
   * Swaps in the sample's wording for the intro, the motto and the end, lights up the book button
   * in the intro and at the end, and keeps the motto page from taking input.
   */
  readonly usesSample: boolean
  /** The person's own planner has memos from before there were links. */
  readonly hasOldMemos?: boolean
  /** The planner that is shown; without it every page counts as the usual one. */
  readonly planner?: { readonly data: PlannerData; readonly book: PeriodSource; readonly taskFit: LongTaskMode }
  /**
   * Supplies the phrase for the first hour in the timetable step; standardClock stands in when it
   * is absent.
   */
  readonly clock?: TimetableClock
  /** Null when none is set. */
  readonly padKey?: string | null
}

/**
 * Motto and cover count as daily, in line with frontSteps, which asks for their daily layouts.
 */
export const tourSceneKind = (scene: TourScene): PageKind =>
  scene === 'week' ? 'weekly' : scene === 'home' ? 'monthly' : 'daily'

/**
 * An empty list is possible: the weekly topic has no steps when the planner has no weekly page.
 */
export function tutorialSteps(topic: TutorialTopic, context: TourContext): PlannerTourStep[] {
  // The order of this array is the order of the tour. It takes padsInBrief in place of padSteps,
  // and it alone adds the end step, so a tour of a single topic stops at its last own step. A
  // builder that returns nothing simply leaves no gap.
  const full = () =>
    [dailySteps, padsInBrief, weeklySteps, monthlySteps, frontSteps, endStep].flatMap((build) => build(context))
  // The table holds functions, so only the chosen builder runs.
  const steps = { full, daily: dailySteps, weekly: weeklySteps, home: monthlySteps, front: frontSteps, pads: padSteps }[
    topic
  ](context)
  // Judged step by step, because a full tour crosses several pages. With a usual daily page and a
  // ledger month, only the home steps lose their rects. An empty list also replaces rects that a
  // builder had set.
  return steps.map((step) => (hasUsualLook(step.scene, context) ? step : { ...step, rects: [] }))
}

/** On a page of another look the spots would lie over other things than the words name. */
function hasUsualLook(scene: TourScene, { planner, day }: TourContext): boolean {
  // Without a planner there is no look to compare, so the rects stay.
  if (!planner) return true
  const { data } = planner
  // The daily look is asked for this one day, while the weekly and monthly looks below come from
  // the planner's ext.
  if (scene === 'day') return shownChoice(data, day) === 'daily'
  if (scene === 'week') return weeklyLookOfSlot(data.ext, 0) === 'todo'
  // Motto and cover reach this line too and always pass; a month fails only as a ledger.
  return scene !== 'home' || pageLooks(data.ext).m !== 'ledger'
}

/**
 * The ids of the text table, read off the second parameter of text.in, so that they follow the
 * table by themselves.
 */
type TextId = Parameters<typeof text.in>[1]
/**
 * Keeps just the ids that have a partner with "+". 'daily.dday' passes because 'daily.dday+'
 * exists; 'next' is left out, as there is no 'next+'. A step without its body text therefore fails
 * to compile.
 */
type StepId = { [Id in TextId]: `${Id}+` extends TextId ? Id : never }[TextId]
/**
 * Any field may be replaced, even id, title and body.
 */
type Options = Partial<PlannerTourStep>

/**
 * The cast makes each id pass as one whose text takes no values, so the compiler won't notice a
 * missing one. Texts with a placeholder, such as 'daily.timetable+', need a call of text with the
 * values instead.
 */
const say = (id: TextId) => text(id as 'next')

/**
 * Takes section and scene first, so a builder states them once for all its steps. The options are
 * spread last and win over the defaults; the default body is still looked up first, even when it
 * is then replaced.
 */
const stepsOf =
  (section: PlannerTourStep['section'], scene: TourScene) =>
  (id: StepId, options: Options = {}): PlannerTourStep => ({
    id,
    section,
    scene,
    title: say(id),
    body: say(`${id}+`),
    ...options,
  })

/**
 * The target also comes first in glow: pointingAt('text', 'meal') points at text and lights up
 * both. Spread it before other options with care, since a later glow replaces the whole list.
 */
const pointingAt = (target: GlowTarget, ...more: GlowTarget[]): Options => ({ target, glow: [target, ...more] })

/**
 * Follows the daily page from the top down, then goes on to the palette and to turning pages. Most
 * spots are fixed; the one for a carried task depends on what the day holds.
 */
function dailySteps(context: TourContext): PlannerTourStep[] {
  const step = stepsOf('daily', 'day')
  // Goes into the timetable text, so the hour named there agrees with the clock in use.
  const { fromPhrase } = context.clock ?? standardClock
  return [
    step('daily.intro', {
      rects: [SPOTS.date],
      ...(context.usesSample && { body: text('daily.intro+sample'), glow: ['book'] }),
    }),
    step('daily.dday', { rects: [SPOTS.dday] }),
    step('daily.dday-rule', { rects: [SPOTS.dday], glow: ['dday'] }),
    step('daily.comment', { rects: [SPOTS.comment] }),
    step('daily.dayoff', { rects: [SPOTS.commentMenu] }),
    step('daily.task-write', { rects: [SPOTS.taskText], keys: ['Enter', '↑', '↓'], prefer: ['trailing'] }),
    step('daily.task-category', { rects: [SPOTS.taskCategory], prefer: ['trailing'] }),
    step('daily.marks', { rects: [SPOTS.marks], prefer: ['leading', 'trailing'] }),
    step('daily.carry', { rects: [carriedRow(context) ?? SPOTS.marks], prefer: ['below', 'above', 'leading'] }),
    step('daily.memo', {
      body: say('daily.memo+') + (context.hasOldMemos ? say('daily.memo+old') : ''),
      rects: [SPOTS.memo],
      prefer: ['above'],
    }),
    step('daily.timetable', {
      body: text('daily.timetable+', { fromPhrase }),
      rects: [SPOTS.timetable],
      keys: ['1', '–', '7', 'E'],
      glow: ['pens', 'eraser'],
      prefer: ['leading', 'above'],
    }),
    step('daily.total', { rects: [SPOTS.total], prefer: ['below', 'leading'] }),
    step('daily.pens', pointingAt('pens')),
    step('daily.text-meal', pointingAt('text', 'meal')),
    step('daily.color', pointingAt('concept')),
    step('daily.turn', {
      rects: cornerTurnZones('daily', PAGE_DESIGN_SIZE.daily),
      keys: ['←', '→', 'Ctrl+[', 'Ctrl+]', 'T'],
      glow: ['arrows', 'today'],
      prefer: ['above'],
    }),
  ]
}

/**
 * The row of the first task of the day whose mark is 4, or null, in which case the step falls back
 * to the whole column of marks.
 */
function carriedRow({ planner, day }: TourContext): Rect | null {
  const tasks = planner?.data.days[day]?.tasks ?? []
  // A missing planner, a missing day and a day without such a task all end in -1 here.
  const at = tasks.findIndex(({ mark }) => mark === 4)
  if (at < 0) return null
  // A task was found, so planner is set. The task's index also serves for items, so the layout
  // must be given the full, unfiltered list; its row then gives the place on the page.
  const { items, rows } = dayTaskLayout(tasks, planner!.taskFit, 'daily', undefined, currentHandFontId())
  const rect = DailyPageGeometry.taskRowRect(items[at]!.row, rows)
  // A task over several lines is lit up whole: a row 24 high with a span of 2 gives 48. A span
  // below 1 still leaves one full row.
  return { ...rect, height: rect.height * Math.max(1, items[at]!.span) }
}

/**
 * The default key applies only when padKey is undefined. Null means that no key is set and passes
 * through, which selects the text without a key and turns waitsForHotKey off.
 */
function padSteps({ padKey = DEFAULT_QUICK_MEMO_SHORTCUT }: TourContext): PlannerTourStep[] {
  const step = stepsOf('pads', 'day')
  return [
    step('pads.peel', { ...pointingAt('pads'), keys: ['Ctrl+N'] }),
    step('pads.pin', { keys: ['←', '→'], glow: ['arrows'] }),
    step('pads.paper', { glow: ['pads'] }),
    step('pads.task', { rects: [SPOTS.taskText], prefer: ['trailing'] }),
    step('pads.hotkey', {
      body: padKey ? text('pads.hotkey+', { key: shortcutDisplay(padKey) }) : text('pads.hotkey+none'),
      keys: shortcutKeyCaps(padKey),
      waitsForHotKey: Boolean(padKey),
      aboutHotKey: true,
    }),
  ]
}

/**
 * The short form for the full tour. Titles are still found under the ids of the pads topic, then
 * the ids get the prefix "full." so that the two forms stay distinct. As in padSteps, null is kept
 * and leads to the text without a key.
 */
function padsInBrief({ padKey = DEFAULT_QUICK_MEMO_SHORTCUT }: TourContext): PlannerTourStep[] {
  const step = stepsOf('pads', 'day')
  return [
    step('pads.peel', { id: 'full.pads.peel', body: text('pads.peel+brief'), ...pointingAt('pads'), keys: ['Ctrl+N'] }),
    step('pads.hotkey', {
      id: 'full.pads.hotkey',
      body: padKey ? text('pads.hotkey+brief', { key: shortcutDisplay(padKey) }) : text('pads.hotkey+briefNone'),
      keys: shortcutKeyCaps(padKey),
    }),
  ]
}

function weeklySteps({ day, week, weekStart, planner }: TourContext): PlannerTourStep[] {
  // A planner without a weekly page has nothing to open for these steps, so the whole section
  // drops out.
  if (planner && !weeklyHasPage(planner.data.ext)) return []
  const step = stepsOf('weekly', 'week')
  const { goalFrame, reviewFrame, colTop, footRule } = WEEKLY_GEOMETRY
  // Without a planner weekColumns gets undefined instead of a list of shown days.
  const columns = weekColumns(planner && shownWeekDays(planner.data, weekDays(week, weekStart), planner.book))
  // The position of the day in its own week: with weeks that start on Monday, a Wednesday gives 2.
  const weekday = weekDays(day, weekStart).indexOf(day)
  // If that weekday is hidden, the first shown column takes its place: with Monday hidden and
  // Tuesday shown, 0 becomes 1.
  const column = columns.shown[weekday] ? weekday : columns.shown.indexOf(true)
  return [
    step('weekly.intro', { ...pointingAt('weekly', 'daily'), keys: ['W', 'D', 'Ctrl+1', 'Ctrl+2'] }),
    step('weekly.goal', { rects: [goalFrame] }),
    step('weekly.review', { rects: [reviewFrame] }),
    step('weekly.days', {
      rects: [rectXYWH(columns.x(column), colTop, columns.g.width, footRule + 2)],
      prefer: ['trailing', 'leading'],
    }),
  ]
}

/**
 * Takes no context, as its spots come from fixed layouts; tutorialSteps removes them where the
 * month is a ledger.
 */
function monthlySteps(): PlannerTourStep[] {
  const step = stepsOf('home', 'home')
  // The calendar spot starts 30 above the grid and is 30 taller, so it still ends at the grid's
  // bottom: y 100 and bottom 700 give a spot from 70 with a height of 630.
  const { x, y, width, bottom } = MONTH_PAGE_LAYOUT.grid
  const plan = monthPlanLayout()
  // The plan's spot starts 6 above the tape of the goals label. Its height is bottom - planTop, so
  // it ends level with the calendar's spot.
  const planTop = plan.goals.label.tape.y - 6
  return [
    step('home.intro', { ...pointingAt('home'), keys: ['M', 'Ctrl+0'] }),
    step('home.calendar', { rects: [rectXYWH(x, y - 30, width, bottom - y + 30)], prefer: ['trailing'] }),
    step('home.plan', { rects: [rectXYWH(plan.x - 10, planTop, plan.w + 20, bottom - planTop)], prefer: ['leading'] }),
  ]
}

/**
 * The two steps need different pages, so each calls stepsOf with its own scene. Only in the
 * person's own planner can the motto be written during the tour.
 */
function frontSteps({ usesSample }: TourContext): PlannerTourStep[] {
  // The motto's spot runs across from topRule.lower to bottomRule.upper, and down from top to
  // bottom.
  const { top, bottom, topRule, bottomRule } = mottoFaceLayout('daily')
  return [
    stepsOf('front', 'motto')('front.motto', {
      rects: [rectXYWH(topRule.lower, top, bottomRule.upper - topRule.lower, bottom - top)],
      ...(usesSample ? { body: text('front.motto+sample') } : { interactive: true }),
    }),
    stepsOf('front', 'cover')('front.cover', {
      rects: [insetRect(coverFaceLayout('daily').band, 0, 0, -150, 0)],
      glow: ['settings'],
    }),
  ]
}

/**
 * Joins two texts into one body. The first of them ends in a space in both languages, which keeps
 * the sentences apart.
 */
const endStep = ({ usesSample }: TourContext): PlannerTourStep[] => [
  stepsOf('end', 'cover')('end', {
    body: text(usesSample ? 'end+sample' : 'end+') + text('end+again'),
    glow: usesSample ? ['book'] : [],
  }),
]
