// How soon the planner is there, and what it does while it is left alone. Each time is taken in turns with its bare counterpart.
import { setTimeout as sleep } from 'node:timers/promises'
import { bookToText, newPlannerData } from '../../src/core/records/planner.ts'
import type { ChromiumWindow } from '../../src/host/desktop/chromium/window.ts'
import { viewAddress } from '../../src/host/windows/view-loader.ts'
import { markIntroductionsSeen, newDataFolder, startProgram } from '../program.ts'
import type { Bench } from './bench.ts'
import { onOwnDisplay } from './display.ts'
import { type FullPlanner, fullPlanner } from './full-planner.ts'
import { startHost, until } from './host.ts'
import { folderWith } from './planner-folder.ts'
import { epochNow, type Marks, startOfBareWindow, startOfProgram } from './starts.ts'

const STANDS = 'main: the page stands'
/**
 * With these stations a start counts as finished when the last of them is reached.
 */
const ALL_SHOWN = [STANDS, 'main: shown', 'rings: shown', 'palette: shown']
const TURNS = 5
/** The browser keeps a script compiled from its second use on. */
const EARLIER_STARTS = 2
/**
 * Used twice: as the length of the recording, and as the number of timers that each window may
 * fire in it.
 */
const REST_SECONDS = 30

/**
 * Without figures this gives NaN, which printMarks turns into an empty column.
 */
const median = (figures: readonly number[]) => figures.toSorted((a, b) => a - b)[Math.floor(figures.length / 2)] ?? NaN

/**
 * With null the folder holds no planner; it then serves as the profile of the bare window.
 */
async function inFolder<T>(
  planner: Pick<FullPlanner, 'entry' | 'text'> | null,
  work: (path: string) => Promise<T>,
): Promise<T> {
  const folder = planner ? await folderWith(planner) : newDataFolder()
  markIntroductionsSeen(folder.path)
  try {
    // The await matters: without it the folder would be removed while the work is still going on.
    return await work(folder.path)
  } finally {
    await folder.remove()
  }
}
const withEmptyPlanner = <T>(work: (path: string) => Promise<T>) =>
  inFolder({ entry: fullPlanner(1).entry, text: bookToText(newPlannerData()) }, work)

/** The median of the ratios: both of a turn meet the same load of the machine. */
async function inTurns(ours: () => Promise<number>, other: () => Promise<number>): Promise<number> {
  const turns: [number, number][] = []
  // Seven turns, each with both starts one after the other, so that neither slows down the other.
  while (turns.length < EARLIER_STARTS + TURNS) turns.push([await ours(), await other()])
  // The first two turns are dropped on both sides, as their scripts may not be kept compiled yet.
  const later = turns.slice(EARLIER_STARTS)
  console.log(`  ${[0, 1].map((side) => `${Math.round(median(later.map((turn) => turn[side]!)))} ms`).join(' ÷ ')}`)
  // A calm turn of 900 ÷ 600 ms and a busy one of 1800 ÷ 1200 ms both give 1.5, though their times
  // differ twofold.
  return median(later.map(([a, b]) => a / b))
}

function printMarks(ours: readonly Marks[], bare: readonly Marks[]): void {
  // Skips the same early starts as inTurns. A start without the mark adds nothing to the median.
  const timeOf = (starts: readonly Marks[], name: string) =>
    Math.round(median(starts.slice(EARLIER_STARTS).flatMap((marks) => marks.get(name) ?? [])))
  // The rows follow the program's own order of events, taken from its last start. Marks that only
  // the bare window has are not printed.
  const stations = [...ours.at(-1)!.keys()].toSorted((a, b) => timeOf(ours, a) - timeOf(ours, b))
  console.log(`  ${'ms until'.padEnd(32)}${'program'.padStart(8)}${'bare'.padStart(8)}`)
  for (const name of stations)
    console.log(`  ${name.padEnd(32)}${[ours, bare].map((all) => `${timeOf(all, name) || ''}`.padStart(8)).join('')}`)
}

/**
 * Two folders, one for the program and one for the bare window, last through all turns. That is
 * what makes these later starts: each side finds what its earlier ones left behind.
 */
const laterStart = (headless: boolean, stations: readonly string[]) =>
  withEmptyPlanner((folder) =>
    inFolder(null, async (profile) => {
      const [ours, bare]: [Marks[], Marks[]] = [[], []]
      const ratio = await inTurns(
        async () => {
          const { marks } = await startOfProgram(folder, headless, stations)
          ours.push(marks)
          // The slowest station decides: 700, 820, 760 and 910 ms count as 910.
          return Math.max(...stations.map((name) => marks.get(name)!))
        },
        async () => {
          const marks = await startOfBareWindow(profile, headless)
          bare.push(marks)
          return marks.get(STANDS)!
        },
      )
      printMarks(ours, bare)
      return ratio
    }),
  )

async function tenYears(): Promise<number> {
  const planner = fullPlanner(10)
  console.log(`  a file of ${(Buffer.byteLength(planner.text) / 1e6).toFixed(1)} MB`)
  // Gives a function that starts the program anew at each call, in the form that inTurns takes.
  const start = (folder: string) => async () => (await startOfProgram(folder, true, [STANDS])).marks.get(STANDS)!
  // The full planner comes first and is therefore the dividend: 1.3 means that ten years cost 30 %
  // more than an empty planner.
  return inFolder(planner, (full) => withEmptyPlanner((empty) => inTurns(start(full), start(empty))))
}

/** On a display, where the palette has a window of its own. */
const scriptIn = (language: string) => () =>
  onOwnDisplay(() =>
    withEmptyPlanner(async (folder) => (await startOfProgram(folder, false, [STANDS], language)).scriptKb),
  )

/**
 * Code to be run inside the window. The buffered option also delivers a paint that happened before
 * the observer was there, and adding the time origin makes the result comparable with a time taken
 * outside the window.
 */
const firstContent = `new Promise((done) => new PerformanceObserver((list) => {
  for (const { startTime } of list.getEntriesByName('first-contentful-paint')) done(performance.timeOrigin + startTime)
}).observe({ type: 'paint', buffered: true }))`

/** The settings, beside an open planner. */
const furtherWindow = () =>
  withEmptyPlanner((folder) =>
    inFolder(null, async (profile) => {
      // One host serves all turns, so only the settings window is new each time and the start of
      // the program stays out of the figure.
      const host = await startHost(folder, { headless: true })
      async function openSettings() {
        await sleep(1000)
        // Taken after the pause and right before the request, so only the opening itself is timed.
        const asked = epochNow()
        const window = (await host.open({ view: viewAddress('settings') })) as ChromiumWindow
        await new Promise<void>((done) => window.on('loaded', () => done()))
        const drawn = (await window.run(firstContent)) as number
        await sleep(500)
        // Destroyed at the end of every turn, so that the next one has to build the window again.
        window.destroy()
        return drawn - asked
      }
      try {
        // The first turn must not begin while the planner is still loading, or the two would
        // compete.
        await until(host.windows()[0]!, `performance.getEntriesByName('the page stands').length > 0`)
        const openBare = async () => (await startOfBareWindow(profile, true, true)).get('a further window')!
        return await inTurns(openSettings, openBare)
      } finally {
        await host.end()
      }
    }),
  )

/**
 * The time stamps of a trace are in microseconds, which is why the limit below is 500 000 for half
 * a second.
 */
interface TraceEvent {
  name: string
  pid: number
  ts: number
  args: { data?: { message?: string } }
}

/** Between these two notes in the trace the line of the present minute glides to its new place. */
const GLIDE = { transitionrun: 'the now line moves', transitionend: 'the now line rests' }
/** With the first frame after its end a glide is over; that one may have to be painted anew, which takes its time. */
const LAST_FRAME_US = 500_000

/**
 * Runs in the page, where this module's constants are out of reach, so the names come in as an
 * argument. Both events bubble, so one listener on the document hears the line even if its element
 * is replaced.
 */
const noteGlides = (names: typeof GLIDE) => {
  for (const [event, name] of Object.entries(names))
    document.addEventListener(event, ({ target }) => {
      if ((target as Element).closest('[data-now-line]')) console.timeStamp(name)
    })
}

/** What the browser notes of all windows while nobody touches them. */
const traceOfRest = () =>
  onOwnDisplay(() =>
    inFolder(fullPlanner(3), async (folder): Promise<TraceEvent[]> => {
      const program = await startProgram(folder, { QUILLMOOR_HEADLESS: '0' })
      try {
        const palette = await program.window('palette')
        await palette.waitForSelector('.pal-card.open')
        // The pages before and after the open one are pictured first.
        await sleep(15_000)
        // The listeners are added before the recording starts, so a glide that begins early in it
        // is noted as well.
        await (await program.window('main')).evaluate(noteGlides, GLIDE)
        const browser = palette.context().browser()!
        await browser.startTracing(undefined, {
          categories: ['devtools.timeline', 'disabled-by-default-devtools.timeline.frame'],
        })
        await sleep(REST_SECONDS * 1000)
        // A frame at the end shows that frames are noted at all.
        await palette.evaluate(() => {
          // This note marks the end of the rest, and the new background then forces a frame after
          // it.
          console.timeStamp('rested')
          document.body.style.background = 'red'
        })
        await sleep(2000)
        const events: TraceEvent[] = JSON.parse((await browser.stopTracing()).toString()).traceEvents
        const end = events.findLast(({ name }) => name === 'TimeStamp')!.ts
        // Without this check a recording that lacks frames altogether would pass as a perfect
        // zero.
        if (!events.some(({ name, ts }) => name === 'DrawFrame' && ts > end)) throw new Error('No frames are noted.')
        // Cuts off the end note and the frame that was forced, so neither counts as unrest.
        return events.filter(({ ts }) => ts < end)
      } finally {
        await program.end()
      }
    }),
  )

/**
 * Both rows about rest share one recording. The promise is kept, not its result, so a second
 * caller joins a recording that is still running; if it fails, both rows fail with the same error.
 */
let rest: Promise<TraceEvent[]> | undefined
const atRest = async (...names: string[]) => (await (rest ??= traceOfRest())).filter(({ name }) => names.includes(name))

/** All but those of the now line, which glides on once a minute. */
async function framesAtRest(): Promise<number> {
  const notes = await atRest('TimeStamp')
  const timesOf = (name: string) => notes.filter(({ args }) => args.data?.message === name).map(({ ts }) => ts)
  const ends = timesOf(GLIDE.transitionend)
  // Each start is paired with the first end after it. A glide still under way when the recording
  // ends has none, and Infinity makes it cover all frames that follow.
  const glides = timesOf(GLIDE.transitionrun).map(
    (start) => [start, ends.find((end) => end > start) ?? Infinity] as const,
  )
  // Sorted by time, because the search below takes the first match for the earliest frame.
  const frames = (await atRest('DrawFrame')).toSorted((one, other) => one.ts - other.ts)
  // For an end at 10.0 s, a first frame at 10.016 s still belongs to the glide. If the next one
  // comes at 10.7 s, the glide stops at its end and that frame counts as one too many.
  const lastOf = (end: number) => frames.find(({ ts }) => ts > end && ts < end + LAST_FRAME_US)?.ts ?? end
  const spans = glides.map(([start, end]) => [start, lastOf(end)] as const)
  const others = frames.filter(({ ts }) => !spans.some(([start, last]) => ts > start && ts <= last))
  console.log(`  ${frames.length - others.length} frames of the now line`)
  return others.length
}

/** A timer that sets itself anew has another number each time, so it is the window that is looked at. */
async function surplusTimers(): Promise<number> {
  const fired = await atRest('TimerFire', 'FireAnimationFrame', 'FireIdleCallback')
  // Windows are told apart by their process, so those that share one would be counted together.
  const windows = new Set(fired.map(({ pid }) => pid))
  const counts = [...windows].map((window) => fired.filter(({ pid }) => pid === window).length)
  console.log(`  timers fired, by window: ${counts.join(', ') || 'none'}`)
  // The allowance holds for each window alone: 42 and 12 fired in 30 s give 12 + 0, as a quiet
  // window cannot make up for a busy one.
  return counts.reduce((sum, count) => sum + Math.max(0, count - REST_SECONDS), 0)
}

/**
 * These measurements repeat their own turns or share one recording, so the runner calls each just
 * once per take.
 */
const once = { anyPlanner: true, runs: 1 } as const
const asRatio = { ...once, unit: '×' } as const

export default [
  {
    name: 'a later start until the page stands ÷ a bare window',
    ...asRatio,
    goal: { most: 1.5 },
    measure: () => laterStart(true, [STANDS]),
  },
  {
    name: 'a later start with rings and palette ÷ a bare window',
    ...asRatio,
    goal: { most: 2 },
    // Not headless here, since the palette is a station of its own and has its window only on a
    // display.
    measure: () => onOwnDisplay(() => laterStart(false, ALL_SHOWN)),
  },
  {
    name: 'a start with ten years of every kind ÷ an empty planner',
    ...asRatio,
    goal: { most: 1.3 },
    measure: tenYears,
  },
  {
    name: 'script before the daily page stands, in Korean',
    ...once,
    unit: 'KB',
    goal: { most: 900 },
    measure: scriptIn('ko'),
  },
  {
    name: 'script before the daily page stands, in English',
    ...once,
    unit: 'KB',
    goal: { most: 900 },
    measure: scriptIn('en'),
  },
  {
    name: 'a further window until its first content ÷ a bare one',
    ...asRatio,
    goal: { most: 2 },
    measure: furtherWindow,
  },
  {
    name: 'at rest: frames drawn in 30 s, but for the now line',
    ...once,
    unit: 'count',
    goal: { most: 0 },
    measure: framesAtRest,
  },
  {
    name: 'at rest: timers beyond one a second and window',
    ...once,
    unit: 'count',
    goal: { most: 0 },
    measure: surplusTimers,
  },
] satisfies Bench[]
