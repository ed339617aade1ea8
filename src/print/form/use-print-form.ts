// What a person has chosen in the print form, what that comes to, and the run that it starts. The form holds no planner.
import { useEffect, useState } from 'react'
import { useWrittenPages } from '../../ui/state/written-days.ts'
import { getBridge } from '../../bridge/current.ts'
import type { PrintProgress, PrintRunResult } from '../../bridge/members/print.ts'
import { isDayKey } from '../../core/calendar/day-key.ts'
import { weekStartNumber } from '../../core/calendar/weeks.ts'
import { type DailyLayout, printLayoutOf, sheetCountOf } from '../../core/print/layouts.ts'
import { pdfFileName } from '../../core/print/names.ts'
import {
  clampToRange,
  currentPageRange,
  printPageCount,
  type PrintPeriod,
  printRange,
  printSummary,
  recordedDaysRange,
  thisPeriodRange,
  weeklyRangeText,
} from '../../core/print/period.ts'
import {
  frontMatterAllowed,
  MAX_ANDROID_PRINT_PAGES,
  MAX_PRINT_PAGES,
  PRINT_FRONT_ITEMS,
  type PrintRequest,
} from '../../core/print/plan.ts'
import { printText } from '../../core/print/texts.ts'
import type { PageKind } from '../../core/records/types.ts'
import { useWeekStart } from '../../store/device/week-start.ts'
import { useMirror } from '../../store/shared/mirror.ts'
import { requestCommand } from '../../ui/commands.ts'
import { useToday } from '../../ui/state/today.ts'

/**
 * Keeps the raw choices of the print form and derives from them, on every render, the layout, the
 * dates, the page and sheet counts and the messages that the forms show. The planner's facts come
 * from the mirror, and the counts of pages beside the dated ones are asked of another window by
 * command. A run sends the derived values as one request over the bridge; its progress and its
 * answer come back as state. A new choice clears the last answer, so a result on screen belongs to
 * the choices beside it.
 */
interface PrintChoice {
  readonly kind: PageKind
  readonly paper: DailyLayout
  readonly period: PrintPeriod
  readonly cutGuides: boolean
  readonly frontMatter: boolean
  readonly inserts: boolean
}

/**
 * Taken from the hook's return value, so a field added there reaches the forms without a second
 * declaration.
 */
export type PrintForm = ReturnType<typeof usePrintForm>

/** For a form that is shown once the mirror is ready: it begins with the page that is open then. */
export function usePrintForm(touch: boolean) {
  const mirror = useMirror((all) => all)
  const [today, weekStart] = [useToday(), useWeekStart()]
  const book = mirror.books.find(({ id }) => id === mirror.activeId)
  const range = printRange(book, today)
  // The function runs for the first render only. Pages turned in the planner later don't move the
  // chosen period.
  const [chosen, setChosen] = useState<PrintChoice>(() => ({
    kind: mirror.nav.kind,
    paper: 'dailyHalf',
    period: currentPageRange(mirror.nav.kind, mirror.nav, range, weekStart),
    cutGuides: true,
    frontMatter: true,
    inserts: true,
  }))
  // Another planner may be opened while the form is.
  const kind = chosen.kind === 'weekly' && !mirror.weeklyShown ? 'daily' : chosen.kind
  // Clamped for use but not written back: if the range shrinks and grows again, the days first
  // chosen return.
  const [from, to] = [clampToRange(chosen.period[0], range), clampToRange(chosen.period[1], range)]
  const layout = printLayoutOf(kind, chosen.paper)

  const { progress, busy, result, run, forgetResult } = usePrintRun()
  const choose = (change: Partial<PrintChoice>) => {
    forgetResult()
    setChosen((before) => ({ ...before, ...change }))
  }

  // Counted for daily pages even while the switch is off, as its row names the number it would
  // add.
  const insertCount = usePagesBeside(kind === 'daily', true, from, to)
  // Asked for only with the switch off; `inserts` below then takes this count in place of the
  // other.
  const furtherCount = usePagesBeside(kind === 'daily' && !chosen.inserts, false, from, to)
  const { composition, stats } = mirror
  const written = useWrittenPages(book?.id)
  const hasInserts = composition?.written.length || composition?.rules.some(({ on }) => on)
  const dated = printPageCount(layout, [from, to], weekStart, stats)
  const inserts = chosen.inserts ? insertCount : furtherCount
  // A week or a month may take several pages. With 5 weeks and `weekPages` at 2 this gives 10. For
  // these kinds `inserts` is 0, so the factor never multiplies inserts.
  const pages = (dated + inserts) * { daily: 1, weekly: mirror.weekPages, monthly: mirror.monthPages }[kind]
  const offersFront = frontMatterAllowed(layout) && book !== undefined
  const front = offersFront && chosen.frontMatter
  const sheets = sheetCountOf(layout, pages + (front ? PRINT_FRONT_ITEMS.length : 0))
  const limit = touch ? MAX_ANDROID_PRINT_PAGES : MAX_PRINT_PAGES
  // False within the limit, otherwise the message itself, which both becomes the form's error and
  // blocks the run.
  const tooMany = pages > limit && printText(touch ? 'touch.tooMany' : 'tooMany', { n: limit })
  // Kinds are matched by first letter, which differs among daily, weekly and monthly. Both ends of
  // each span go in, so the recorded range reaches across the whole span.
  const around = written?.spans
    .filter(({ anchor }) => anchor[0] === kind[0])
    .flatMap(({ first, last }) => [first, last])
  const recorded = recordedDaysRange([...(written?.days ?? stats.recordKeys), ...(around ?? [])], range)

  return {
    ...chosen,
    kind,
    layout,
    from,
    to,
    range,
    book,
    choose,
    chooseDay(end: 0 | 1, day: string) {
      // Text that isn't a day is dropped and the old period stays. The other end is stored as
      // clamped, as the person sees it.
      if (isDayKey(day)) choose({ period: end === 0 ? [day, to] : [from, day] })
    },
    kinds: PDF_LAYOUT_KINDS.filter(({ id }) => id !== 'weekly' || mirror.weeklyShown).map((row) => ({
      ...row,
      title: printText(`kind.${row.id}`),
    })),
    periods: [
      { title: printText('thisPage'), period: currentPageRange(kind, mirror.nav, range, weekStart) },
      {
        title: printText(kind === 'daily' ? 'thisWeek' : 'thisMonth'),
        period: thisPeriodRange(kind, today, range, weekStart),
      },
      { title: printText('recorded'), period: recorded },
    ],
    weeksLine: kind === 'weekly' && weeklyRangeText(from, to, weekStart),
    offersFront,
    /** Null where there are none to offer. */
    insertCount: kind === 'daily' && hasInserts ? insertCount : null,
    summary: printSummary(layout, dated, inserts, sheets, front),
    progress,
    busy,
    result,
    error: tooMany || (result && !result.ok && result.message) || null,
    canRun: getBridge().print !== undefined && book !== undefined && !busy && !tooMany,
    run(output: PrintRequest['output']) {
      // `inserts` is the switch here and hides the count of the same name outside.
      const { cutGuides, frontMatter, inserts } = chosen
      const fileName = pdfFileName(layout, book?.name ?? '', from, to)
      // Calls the `run` of `usePrintRun`, not this method, whose name isn't in scope in its own
      // body. Layout and dates are the derived ones, so the request matches the summary.
      return run({ output, layout, from, to, cutGuides, frontMatter, inserts, weekStart, fileName })
    },
  }
}

const PDF_LAYOUT_KINDS = [
  { id: 'daily', icon: 'daily' },
  { id: 'weekly', icon: 'weekly' },
  { id: 'monthly', icon: 'calendar' },
] as const

/** Of the run that is under way, whichever window began it. */
export function usePrintProgress(): PrintProgress | null {
  const [progress, setProgress] = useState<PrintProgress | null>(null)
  // A report that is no longer running becomes null, which is what frees the form. The
  // subscription's own return value serves as the effect's cleanup.
  useEffect(() => getBridge().print?.onProgress((told) => setProgress(told.running ? told : null)), [])
  return progress
}

function usePrintRun() {
  const progress = usePrintProgress()
  const [asking, setAsking] = useState(false)
  const [result, setResult] = useState<PrintRunResult | null>(null)
  // Resolves in every case the host can bring about: a rejected call is logged and becomes
  // undefined, as does a bridge without print.
  async function run(request: PrintRequest): Promise<PrintRunResult> {
    setResult(null)
    setAsking(true)
    const failed = { ok: false, message: printText(`failed.${request.output}`) } as const
    const answer = await getBridge()
      .print?.run(request)
      .catch((error: unknown) => console.error('[print] the host did not answer', error))
    // An answer that is neither ok nor canceled and has no message would leave the form silent, so
    // the general failure text replaces it.
    const ended = answer && (answer.ok || answer.canceled || answer.message) ? answer : failed
    setAsking(false)
    setResult(ended)
    return ended
  }
  // `asking` covers the time before the first progress report, and `progress` covers a run begun
  // in another window.
  return { progress, busy: asking || progress !== null, result, run, forgetResult: () => setResult(null) }
}

/** Only the planner window can count them. */
function usePagesBeside(wanted: boolean, inserts: boolean, from: string, to: string): number {
  const [count, setCount] = useState(0)
  const weekStart = weekStartNumber(useWeekStart())
  const composition = useMirror((mirror) => mirror.composition)
  const stats = useMirror((mirror) => mirror.stats)
  // `composition` and `stats` aren't sent with the command; they are listed so that a change in
  // the planner has the pages counted again.
  useEffect(() => {
    if (!wanted) return
    let current = true
    void requestCommand('composition.pdfCount', { from, to, weekStart, inserts }).then(({ ok, data }) => {
      // An answer to an earlier question is ignored once the dates or switches have changed. When
      // the command fails, the last count stays.
      if (current && ok && typeof data === 'number') setCount(data)
    })
    return () => void (current = false)
  }, [wanted, inserts, from, to, weekStart, composition, stats])
  // The state may still hold a count from before, so 0 is given directly while none is wanted.
  return wanted ? count : 0
}
