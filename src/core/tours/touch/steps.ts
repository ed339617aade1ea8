// The steps of the touch tour for each form of the screen: what each needs shown, lights up, lets one try, and says.
import { type GuidePart, type GuideStepId, isNewsStep, stepInPart } from './ids.ts'
import { guideText } from './texts.ts'

/**
 * The form chooses wording and anchors through `by` in `allSteps`, and `daily.share` is kept for
 * the phone alone. A new form needs an entry in the record inside `by`.
 */
export type GuideForm = 'phone' | 'tabletRail' | 'tabletBar'

/**
 * The keys are also the permitted values of a step's `head`, so a step under a new heading does
 * not compile until a tint is added here.
 */
export const GUIDE_SECTION_TINTS = {
  DAILY: '#F5E2A0',
  WEEKLY: '#C6DCF5',
  TOOLS: '#BDE8DD',
  PLANNER: '#F8CADB',
  QUILLMOOR: '#DCD1F4',
  SYNC: '#D3EAB4',
  DESK: '#F4D3AE',
  MONTHLY: '#BDE8DD',
  'FIRST PAGES': '#F8CADB',
}

export type PaperAnchor = `paper.${'page' | 'timetable' | 'tasks' | 'dday' | 'motto' | 'outerEdge' | 'bottomEdge'}`
/** All but those of the paper are `data-tour` marks. */
export type GuideAnchor = PaperAnchor | `chrome.${string}` | `tools.${string}` | 'week.strip'

/**
 * `title` and `body` are finished strings, not ids of texts. An optional field is left out where
 * it does not apply, which is why `allSteps` adds some of them by a conditional spread.
 */
export interface GuideTourStep {
  readonly id: GuideStepId
  readonly head: keyof typeof GUIDE_SECTION_TINTS
  /** "mine" is the person's own planner. */
  readonly scene: 'overview' | 'time' | 'write' | 'weekly' | 'home' | 'front' | 'mine'
  /**
   * Given with the scenes `overview`, `time` and `write`, and absent from those that show no
   * single day of the sample: weekly, home, front and mine.
   */
  readonly day?: 'start' | 'practice'
  /** The bubble points at the first. */
  readonly anchors: readonly GuideAnchor[]
  /**
   * `paint` and `write` are handed out only while the sample is open, so that nobody is asked to
   * mark their own planner. `holdPen` names a gesture but does not count as practice, see
   * `stepHasPractice`.
   */
  readonly tries?: 'turn' | 'weekFlip' | 'pickPen' | 'paint' | 'write' | 'holdPen'
  /**
   * Matches the movement asked for: left to turn a day, up to flip a week, right to paint along a
   * row. The paint step drops it together with `tries`.
   */
  readonly ghost?: 'left' | 'right' | 'up'
  /** A pane of the settings. */
  readonly opens?: 'sync' | 'desk' | 'pens'
  readonly title: string
  readonly body: string
}

export interface GuideContext {
  readonly part: GuidePart
  readonly form: GuideForm
  /** Only what is new. */
  readonly news: boolean
  /** The sample is open: only there one paints and writes. */
  readonly sample: boolean
  /**
   * Independent of `form`: with a tablet form it selects the Android wording for the rail and,
   * together with `penActive`, turning by finger.
   */
  readonly phoneApp: boolean
  readonly screenReader: boolean
  /**
   * On a tablet this changes the paint text even without `phoneApp`; turning by finger needs both.
   */
  readonly penActive: boolean
  /**
   * Read for `tabletBar` alone: true says that the book is in the More menu, false that it stands
   * at the left end of the bar.
   */
  readonly barBookInMenu: boolean
  /**
   * False removes both steps that open the sync pane, and `introWords` then stops promising sync
   * in its news text.
   */
  readonly hasSync: boolean
  /**
   * False removes `weekly.flip` only; the monthly step and the others stay.
   */
  readonly hasWeeks: boolean
}

/**
 * The pen step has `holdPen` and also `opens` a pane, so it is treated like a step without
 * practice. A step with no `tries` gives false too.
 */
export const stepHasPractice = ({ tries }: GuideTourStep): boolean => tries !== undefined && tries !== 'holdPen'
export const isTurnStep = ({ tries }: GuideTourStep): boolean => tries === 'turn' || tries === 'weekFlip'

/**
 * Builds the whole list for this context, then filters it, so the order of `allSteps` is kept. On
 * a tablet without sync, `daily.share`, `sync.about` and `sync.devices` fall out, which leaves 12
 * of the 15 steps before the part or the news is considered.
 */
export function guideTourSteps(context: GuideContext): GuideTourStep[] {
  const { part, news, form, hasSync, hasWeeks } = context
  const applies = ({ id, opens }: GuideTourStep) =>
    (id !== 'daily.share' || form === 'phone') && (opens !== 'sync' || hasSync) && (id !== 'weekly.flip' || hasWeeks)
  // With `news` set, `part` is not looked at: the news steps come from all parts. `applies` holds
  // in both cases, so news about sync is not shown where there is no sync.
  return allSteps(context).filter((step) => applies(step) && (news ? isNewsStep(step.id) : stepInPart(part, step.id)))
}

/**
 * Taken from the signature of `guideText.in`, so an id that is not in the table fails to compile
 * here instead of showing an empty bubble.
 */
type TextId = Parameters<typeof guideText.in>[1]

/**
 * Joins without a separator: an appended text must bring its own blank. `false` becomes an empty
 * string, which lets callers write `sample && 'book.sample'`. The cast only settles the type; the
 * real id is passed on at run time, but with no values, so a text with placeholders such as
 * `count` does not belong here.
 */
const say = (...ids: readonly (TextId | false)[]) => ids.map((id) => (id ? guideText(id as 'next') : '')).join('')
const words = (title: TextId, ...body: readonly (TextId | false)[]) => ({ title: say(title), body: say(...body) })

/**
 * Returns the steps in the order of the tour, including those this device lacks; `guideTourSteps`
 * drops them afterwards. Wording, anchors and practice are therefore decided here, and presence is
 * decided there.
 */
function allSteps({ form, phoneApp, sample, screenReader, penActive, barBookInMenu }: GuideContext): GuideTourStep[] {
  const phone = form === 'phone'
  // The bar takes the rail's value unless a third is given: `by('write.body', 'write.tablet')`
  // yields `write.tablet` for both tablet forms. The three arguments are evaluated before one is
  // picked, so they must be cheap and free of side effects.
  const by = <const Value>(onPhone: Value, onRail: Value, onBar: Value = onRail) =>
    ({ phone: onPhone, tabletRail: onRail, tabletBar: onBar })[form]
  // Painting is a drag, so with a screen reader the step only describes it: `paint.view`, without
  // `tries` or `ghost`. The write step asks for `sample` alone and keeps its practice with a
  // screen reader.
  const paints = sample && !screenReader
  // Decides between lighting up the whole page and only its outer edge, and has to agree with the
  // text: `turn.edge` tells one to grab the edge, `turn.finger` to swipe anywhere. The weekly step
  // goes by `phone` alone.
  const fingersTurn = phone || (phoneApp && penActive)
  // Either the id of the TalkBack sentence or `false`, which `say` leaves out. Both turning steps
  // append it, since they offer the button it names.
  const spoken = screenReader && phoneApp && 'turn.talkBack'
  // `as const` is needed in these shared pieces: without it `scene` and `day` would widen to
  // `string` and no longer fit a step once spread.
  const atStart = { scene: 'overview', day: 'start' } as const
  const atPractice = { scene: 'overview', day: 'practice' } as const
  // Shared by the steps that open the sync and desk panes: the bubble points at the settings
  // button while `opens` names the pane.
  const inSettings = { scene: 'mine', anchors: ['chrome.settings'] } as const
  const book = by<TextId>(
    'book.body',
    phoneApp ? 'book.railAndroid' : 'book.rail',
    barBookInMenu ? 'book.bar' : 'book.barRoomy',
  )
  return [
    {
      id: 'chrome.book',
      head: 'PLANNER',
      ...atStart,
      anchors: ['chrome.book'],
      ...words('book.title', book, sample && 'book.sample'),
    },
    {
      id: 'chrome.kind',
      head: 'PLANNER',
      ...atStart,
      anchors: ['chrome.kind', 'chrome.today'],
      ...words('kind.title', 'kind.body'),
    },
    {
      id: 'daily.turn',
      head: 'DAILY',
      ...atStart,
      anchors: [fingersTurn ? 'paper.page' : 'paper.outerEdge'],
      tries: 'turn',
      ghost: 'left',
      ...words('turn.title', phone ? 'turn.body' : fingersTurn ? 'turn.finger' : 'turn.edge', spoken),
    },
    {
      id: 'tools.case',
      head: 'TOOLS',
      ...atPractice,
      anchors: phone ? ['tools.case', 'tools.capsule'] : ['tools.case'],
      tries: 'pickPen',
      ...words(
        by<TextId>('tools.title', 'tools.railTitle', 'tools.barTitle'),
        by<TextId>('tools.body', 'tools.rail', 'tools.bar'),
      ),
    },
    {
      id: 'daily.paint',
      head: 'DAILY',
      scene: 'time',
      day: 'practice',
      anchors: ['paper.timetable'],
      ...(paints && { tries: 'paint', ghost: 'right' }),
      ...words(
        'paint.title',
        !paints ? 'paint.view' : phone ? 'paint.body' : penActive ? 'paint.tabletPen' : 'paint.tablet',
      ),
    },
    {
      id: 'daily.write',
      head: 'DAILY',
      scene: 'write',
      day: 'practice',
      anchors: phone ? ['paper.tasks', 'chrome.zoomHeader'] : ['paper.tasks'],
      ...(sample && { tries: 'write' }),
      ...words(
        'write.title',
        sample ? by<TextId>('write.body', 'write.tablet') : by<TextId>('write.view', 'write.tabletView'),
      ),
    },
    { id: 'daily.dday', head: 'DAILY', ...atPractice, anchors: ['paper.dday'], ...words('dday.title', 'dday.body') },
    {
      id: 'daily.share',
      head: 'DAILY',
      ...atPractice,
      anchors: ['chrome.share'],
      ...words('share.title', 'share.body'),
    },
    {
      id: 'weekly.flip',
      head: 'WEEKLY',
      scene: 'weekly',
      anchors: phone ? ['paper.page', 'week.strip'] : ['paper.bottomEdge'],
      tries: 'weekFlip',
      ghost: 'up',
      ...words('weekly.title', phone ? 'weekly.body' : 'weekly.book', spoken),
    },
    {
      id: 'home.overview',
      head: 'MONTHLY',
      scene: 'home',
      anchors: ['chrome.kind'],
      ...words('home.title', 'home.body', by<TextId>('home.phone', 'home.rail', 'home.bar')),
    },
    {
      id: 'front.pages',
      head: 'FIRST PAGES',
      scene: 'front',
      anchors: ['paper.motto'],
      ...words('front.title', phone ? 'front.phone' : 'front.tablet', 'front.rest'),
    },
    {
      id: 'sync.about',
      head: 'SYNC',
      ...inSettings,
      opens: 'sync',
      ...words('sync.title', form === 'tabletBar' ? 'sync.bar' : 'sync.body'),
    },
    { id: 'sync.devices', head: 'SYNC', ...inSettings, opens: 'sync', ...words('devices.title', 'devices.body') },
    {
      id: 'desk.theme',
      head: 'DESK',
      ...inSettings,
      opens: 'desk',
      ...words('desk.title', form === 'tabletBar' ? 'desk.bar' : 'desk.body'),
    },
    {
      id: 'tools.pens',
      head: 'TOOLS',
      scene: 'mine',
      anchors: [form === 'tabletRail' ? 'tools.pens' : 'tools.case'],
      tries: 'holdPen',
      opens: 'pens',
      ...words('pens.title', by<TextId>('pens.phone', 'pens.rail', 'pens.bar'), 'pens.rest'),
    },
  ]
}

/**
 * What both cards depend on. `hasSync` is added for the opening card alone, because the closing
 * texts do not mention sync.
 */
type CardFacts = Pick<GuideContext, 'sample' | 'news' | 'part'>

/**
 * `news` is tested before `sample`, so the card for news reads the same with or without the
 * sample.
 */
export const introWords = ({ sample, news, hasSync }: CardFacts & Pick<GuideContext, 'hasSync'>) =>
  news
    ? words('news.title', hasSync ? 'news.body' : 'news.bodyNoSync')
    : words('intro.title', sample ? 'intro.body' : 'intro.bodyNoSample')

export function outroWords({ sample, news, part }: CardFacts) {
  // The part is tested before `news`. `end.partSample` comes first in the body and carries its
  // blank at the end, so without the sample the body begins cleanly with `end.partBody`.
  if (part !== 'full') return words('end.partTitle', sample && 'end.partSample', 'end.partBody')
  return words('end.title', news ? 'news.end' : sample ? 'end.body' : 'end.bodyNoSample')
}

/** The first hour of the evening that is still empty, as a stored row. */
export function paintPracticeRow(slots: readonly number[]): number {
  // A row is six slots, so row 12 covers slots 72 to 77. A negative number means unpainted and pen
  // 0 counts as paint: with slot 72 at 0 and 78 to 83 negative, the answer is 13. Slots beyond the
  // end of a short array count as empty, because `every` is true for an empty slice.
  for (let row = 12; row < 24; row++) if (slots.slice(6 * row, 6 * row + 6).every((pen) => pen < 0)) return row
  // Reached when each of the rows 12 to 23 has some paint. The caller gets 12 here as well, so
  // that result does not prove the row empty.
  return 12
}
