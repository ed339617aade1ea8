/*
 * Feeds plain data to the functions that choose steps, sample days, key actions and bubble places,
 * for the desktop tour and the touch tour, and compares what they return. Cases that differ only
 * in their input stand in tables, and a loop turns each row into a test whose title the row's name
 * completes. Where an input has many fields, usual values are spread first and the row's own after
 * them, so a row states only what matters to it. The shared contexts are read or copied and not
 * changed, so the tests do not depend on their order.
 */
import { expect, test } from 'vitest'
import { periodOf } from '../calendar/period.ts'
import { rectBottom, rectRight, rectXYWH } from '../base/rect.ts'
import { layoutFromPlan, type PagePlan } from '../page-plan/page-plan.ts'
import { defaultPagePlan } from '../page-plan/templates.ts'
import { emptyPlannerData } from '../records/planner.ts'
import { buildSamplePlanner } from '../samples/sample-planner.ts'
import { sampleTourDays } from './days.ts'
import { tourKeyAction, type TourKey } from './desktop/keys.ts'
import { type CoachMarkInput, placeCoachMark } from './desktop/place.ts'
import { type TourContext, tutorialSteps } from './desktop/steps.ts'
import { TUTORIAL_TOPICS } from './desktop/topics.ts'
import { weekColumns } from '../weekly/layout.ts'
import { overlapOf } from './shapes.ts'
import { resumeIndex } from './touch/ids.ts'
import { type GuideBubbleInput, mergeHoles, placeGuideBubble } from './touch/place.ts'
import { parseTourQa } from './touch/qa.ts'
import { type GuideContext, guideTourSteps } from './touch/steps.ts'

/**
 * The day is a Tuesday and the week begins on the Monday before it. Tests that light up a day's
 * column rely on that pairing.
 */
const context: TourContext = { day: '2026-09-29', week: '2026-09-28', weekStart: 'monday', usesSample: false }

// The counts follow the order of `TUTORIAL_TOPICS`, so adding a step, or moving a topic, has to be
// matched here.
test('the topics have the steps that the settings count', () =>
  expect(TUTORIAL_TOPICS.map((topic) => tutorialSteps(topic, context).length)).toEqual([28, 16, 4, 3, 2, 5]))

test('a planner of other pages gets no weekly steps that it lacks, and no holes over other things', () => {
  const stepsIn = (plan: Partial<PagePlan>) => {
    // Fixed ids and a fixed time keep the layout the same on every run. Counting from 10 gives
    // each suffix two digits, which keeps the last group of the id at its twelve characters.
    const ids = Array.from({ length: 16 }, (_, at) => `0F8FAD5B-D9CB-469F-A165-7086772895${at + 10}`)
    const { ext } = layoutFromPlan({ ...defaultPagePlan, ...plan }, { ids, now: '2026-09-01T00:00:00Z' })
    // Only the page layout differs from an empty planner, so a difference in the steps comes from
    // the plan.
    const planner = { data: { ...emptyPlannerData(), ext }, book: { start: '2026-09-01' }, taskFit: 'wrap' } as const
    return tutorialSteps('full', { ...context, planner })
  }
  const diary = stepsIn({ base: defaultPagePlan.base.map(() => 'diary'), w: 'none' })
  // Steps without holes are filtered out first: they may stay in the tour, but must not light up
  // anything. A `Set` keeps the order of first appearance, so home before front is checked too.
  expect([...new Set(diary.filter(({ rects }) => rects?.length).map(({ section }) => section))]).toEqual([
    'home',
    'front',
  ])
  // Stricter than the check above: the weekly steps must be gone altogether, not merely without
  // holes.
  expect(diary.filter(({ section }) => section === 'weekly')).toEqual([])
  // With days 6 and 7 off, the first hole must follow the columns of the changed plan. It is
  // Tuesday's because the shared context has that day.
  const [tuesday] = stepsIn({ off: [6, 7] }).find(({ id }) => id === 'weekly.days')!.rects!
  expect([tuesday!.x, tuesday!.width].map(Math.round)).toEqual([428, 370])
})

test('in a week from Sunday the day’s own column is lit up', () => {
  // The day stays the 29th from the shared context. Counted from Sunday the 27th it is column 2,
  // while in a week from Monday it would be column 1.
  const steps = tutorialSteps('full', { ...context, week: '2026-09-27', weekStart: 'sunday' })
  expect(steps.find(({ id }) => id === 'weekly.days')!.rects![0]!.x).toBe(weekColumns().x(2))
})

/**
 * The first two rows expect the day before the end and the last week that lies wholly inside the
 * period: the 28th begins a week that a period ending on the 30th cuts short, so the 21st is
 * chosen. With a single day there is nothing earlier, and its own day and week are taken.
 */
const days: [name: string, start: string, end: string, day: string, week: string][] = [
  ['ends on a Sunday', '2026-09-01', '2026-09-27', '2026-09-26', '2026-09-21'],
  ['ends on a Wednesday', '2026-09-01', '2026-09-30', '2026-09-29', '2026-09-21'],
  ['has one day', '2026-09-30', '2026-09-30', '2026-09-30', '2026-09-28'],
]
for (const [name, start, end, day, week] of days)
  test(`of a sample that ${name} a full day and week are shown`, () =>
    expect(sampleTourDays({ start, end }, '2026-12-01', 'monday', {})).toMatchObject({ day, week }))

test('whoever starts on any day of the week is shown a full day', () => {
  // 21 to 27 December 2026 run from Monday to Sunday, so each weekday is a starting day once.
  for (const date of [21, 22, 23, 24, 25, 26, 27]) {
    // Months count from 0, so 11 is December. Noon keeps the date well away from midnight.
    const { book, data } = buildSamplePlanner(new Date(2026, 11, date, 12), 'A', new Date(2026, 0, 1))
    const { day } = sampleTourDays(periodOf(book), '2026-12-31', 'monday', data.days)
    expect(data.days[day]).toMatchObject({ dayOff: false })
    // Empty task lines are left out of the count, so a page of blank rows would not pass as a full
    // day.
    expect(data.days[day]!.tasks.filter(({ text }) => text).length).toBeGreaterThan(3)
  }
})

/**
 * The two rows with Escape show the precedence: while typing it blurs the field, but during
 * composition it is passed on, so that the input method can use it.
 */
const keys: [name: string, press: Partial<TourKey>, action: string][] = [
  ['a held arrow does not race', { key: 'ArrowRight', repeat: true }, 'swallow'],
  ['the planner’s shortcuts rest', { key: 'z', ctrlKey: true }, 'swallow'],
  ['Alt+F4 still closes', { key: 'F4', altKey: true }, 'pass'],
  ['Enter in the motto is a line break', { key: 'Enter', typing: true, interactive: true }, 'pass'],
  ['Escape first leaves the motto', { key: 'Escape', typing: true, interactive: true }, 'blur'],
  ['a syllable keeps its Escape', { key: 'Escape', typing: true, composing: true }, 'pass'],
]
/**
 * A key press with nothing held and nothing focused. Each row switches on only the flags it is
 * about.
 */
const plain = {
  key: '',
  ctrlKey: false,
  metaKey: false,
  altKey: false,
  repeat: false,
  composing: false,
  typing: false,
  interactive: false,
}
for (const [name, press, action] of keys)
  test(`in a tour ${name}`, () => expect(tourKeyAction({ ...plain, ...press })).toBe(action))

/**
 * The limits of 548 and 865 checked below are this room's right and bottom edges less 12.
 */
const room = rectXYWH(0, 0, 560, 877)
/**
 * `edge` is the side of the bubble that carries the arrow, so a bubble under its spot has it at
 * the top. `undefined` expects no arrow at all.
 */
const marks: [name: string, input: Partial<CoachMarkInput>, edge: string | undefined][] = [
  ['under a spot at the top', { holes: [rectXYWH(20, 30, 320, 50)] }, 'top'],
  ['over a spot at the bottom', { holes: [rectXYWH(20, 740, 320, 100)] }, 'bottom'],
  ['beside a tall spot, narrower', { holes: [rectXYWH(280, 60, 260, 780)], prefer: ['leading'] }, 'trailing'],
  ['towards a palette at the left', { palette: { side: 'left', along: 860 } }, 'leading'],
  ['without a pointer over a spot that leaves no room', { holes: [rectXYWH(40, 60, 480, 780)] }, undefined],
]
for (const [name, input, edge] of marks)
  test(`a bubble of the desktop lies ${name}`, () => {
    // The height falls as the width grows, as with wrapped text: 300 wide gives 200 high, 200 wide
    // gives 300. That makes the narrower bubble beside a tall spot really taller.
    const place = placeCoachMark({ holes: [], room, palette: null, heightAt: (width) => 60_000 / width, ...input })
    const covers = input.holes?.some((hole) => overlapOf(hole, place)) ?? false
    // Covering a hole is expected exactly where there is no arrow. A row without holes counts as
    // covering nothing.
    expect([place.arrow?.edge, covers, rectRight(place) <= 548 && rectBottom(place) <= 865]).toEqual([
      edge,
      !edge,
      true,
    ])
  })

/**
 * In the first row a bubble under the hole would start at 814 and end past the limit of 808, so it
 * goes over it, at 740 - 14 - 200 = 526. On the lying screen 200 is more than 0.45 × 390 = 175.5,
 * so under and over are not tried; beside the hole it starts at 314 and ends at 654, within 832.
 */
const bubbles: [name: string, input: Partial<GuideBubbleInput>, lies: unknown][] = [
  ['over a hole at the bottom', { holes: [rectXYWH(10, 740, 370, 60)] }, { arrow: { edge: 'bottom' } }],
  [
    'beside a hole on a lying screen',
    { usable: rectXYWH(0, 0, 844, 390), holes: [rectXYWH(100, 100, 200, 200)] },
    { arrow: { edge: 'leading' } },
  ],
  [
    'docked away from the hole with large text',
    { holes: [rectXYWH(10, 30, 100, 40)], largeText: true },
    { docked: true, y: 608 },
  ],
  ['under the head while one types', { holes: [rectXYWH(10, 300, 370, 60)], typing: true }, { docked: true, y: 86 }],
]
for (const [name, input, lies] of bubbles)
  test(`a touch bubble lies ${name}`, () => {
    // Less the margin of 12 this leaves 36 to 808 from top to bottom. The hole near the top sends
    // the docked bubble to 808 - 200 = 608, and while typing it starts at 80 + 6 = 86.
    const usual = {
      usable: rectXYWH(0, 24, 390, 796),
      holes: [],
      tablet: false,
      typing: false,
      headerBottom: 80,
      largeText: false,
    }
    // A constant height keeps the sums independent of the width. `toMatchObject` compares only the
    // fields a row names.
    expect(placeGuideBubble({ ...usual, heightAt: () => 200, ...input })).toMatchObject(lies as object)
  })

// The first two are 10 apart. The third spans 5 to 25: joined with the first it reaches from 0 to
// 25, and only a second search with that larger rectangle takes in the other.
test('holes that meet only through a third become one', () =>
  expect(mergeHoles([rectXYWH(0, 0, 10, 10), rectXYWH(20, 0, 10, 10), rectXYWH(5, 5, 20, 2)])).toEqual([
    rectXYWH(0, 0, 30, 10),
  ]))

const touch: GuideContext = {
  part: 'full',
  form: 'tabletRail',
  news: false,
  sample: true,
  phoneApp: false,
  screenReader: false,
  penActive: false,
  barBookInMenu: true,
  hasSync: true,
  hasWeeks: true,
}

// The paint and write steps are still in the list, but without `tries`; `?? []` makes such steps
// vanish from the result.
test('without the sample nobody is asked to paint or write', () =>
  expect(guideTourSteps({ ...touch, sample: false }).flatMap(({ tries }) => tries ?? [])).toEqual([
    'turn',
    'pickPen',
    'weekFlip',
    'holdPen',
  ]))

test('a stored step is taken up there, or at the next that this device has', () => {
  // A tablet without sync lacks the share step and both sync steps, which gives the stored ids
  // below something to skip.
  const steps = guideTourSteps({ ...touch, hasSync: false })
  const at = (stored: unknown) => steps[resumeIndex(steps, stored)]!.id
  // `daily.share` moves on to the weekly step. `chrome.settings` would lead to the sync steps,
  // which are missing, and so ends at `desk.theme`. `end` gives the last step, while an unknown id
  // or `null` starts from the first.
  expect(['daily.paint', 'daily.share', 'chrome.settings', 'end', 'daily', null].map(at)).toEqual([
    'daily.paint',
    'weekly.flip',
    'desk.theme',
    'tools.pens',
    'chrome.book',
    'chrome.book',
  ])
})

// `sideways` is not an accepted value, so `force` from the first query stays, whereas `down`
// replaces `up`. `chrome.settings` is accepted as well, but read as `sync.about`. The leading
// question mark does no harm, since `URLSearchParams` drops it.
test('a later query overrides only with a value that is accepted', () =>
  expect(
    parseTourQa(
      new URLSearchParams('?tour=force&weekSwipe=up'),
      new URLSearchParams('tour=sideways&weekSwipe=down&tourKilled=chrome.settings'),
    ),
  ).toMatchObject({
    tour: 'force',
    weekSwipe: 'down',
    killed: 'sync.about',
    reset: false,
  }))
