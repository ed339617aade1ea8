// A year of ordinary use and one of very heavy use, the same in every run: for measuring a window from outside.
import { addDaysToKey } from '../calendar/day-key.ts'
import { stampOfDay } from '../calendar/local-dates.ts'
import { encodeStrokes, type InkPoint, type InkStroke } from '../ink/codec.ts'
import { DIARY_PAINT, InkLimits } from '../ink/limits.ts'
import { writeInkGroup } from '../inserts/ink-groups.ts'
import { ensurePlanPage, requestInsertPage } from '../inserts/pages.ts'
import { addDeco, addPad, type PadLoc } from '../pads/records.ts'
import { newPagePlanRule, type NewRule, setPagePlanRule } from '../page-plan/rules.ts'
import { pagesAroundDay } from '../page-plan/sequence.ts'
import { emptyDay } from '../records/day.ts'
import { emptyPlannerData } from '../records/planner.ts'
import type { BookEntry, DayKey, PlannerDraft } from '../records/types.ts'
import { SeededIdGenerator } from './seeded-ids.ts'

export interface DemoYear {
  readonly book: BookEntry
  readonly data: PlannerDraft
}

const TASKS = [
  '주간 회의',
  '메일 답장',
  '기획서 초안',
  '자료 조사',
  '보고서 검토',
  '영어 공부',
  '운동',
  '장보기',
  '책 읽기',
  '방 정리',
]
/**
 * The 1 stands twice, so two tasks in five get it on average.
 */
const MARKS = [1, 1, 2, 3, 4] as const
const RULES: readonly NewRule[] = [
  { k: 'wplan', every: 'week', at: 'before' },
  { k: 'mplan', every: 'month', at: 'before' },
  { k: 'note', every: 'book', at: 'before', n: 2 },
  { k: 'note', every: 'day', at: 'after' },
]
/**
 * Drawn from with `below(8)`, and the pad looks with `below(7)`; those bounds must follow the
 * lengths of these lists.
 */
const PERF_STICKERS = ['star', 'heart', 'check', 'exclaim', 'one', 'two', 'done', 'meet']
const PERF_PAD_LOOKS = ['butter', 'blossom', 'sky', 'mint', 'lavender', 'cat', 'lined']

/** About half of the days are written on. A note follows each Wednesday, or with `dailyNotes` every day. */
export function makeDemoYear(year = 2026, dailyNotes = false): DemoYear {
  // Every value comes from this one sequence, so adding, removing or reordering a draw changes all
  // that follows it.
  const below = drawsFrom(7)
  const ids = new SeededIdGenerator('perf-light')
  const start = stampOfDay(`${year}-01-01`)
  const book = {
    id: ids.next(),
    name: `${year} 플래너`,
    cover: 3,
    start,
    end: stampOfDay(`${year}-12-31`),
    created: start,
  }
  const data = emptyPlannerData()
  for (const [order, rule] of RULES.entries()) {
    const stored = newPagePlanRule(rule, order, `${year}-01-01T09:00:00Z`)
    // Without `dailyNotes`, the daily note rule is limited to weekday 3, Wednesday. The other
    // rules are stored as they are.
    setPagePlanRule(data, ids.next(), { ...stored, ...(rule.every === 'day' && !dailyNotes && { wd: [3] }) })
  }
  for (const key of daysOf(year)) {
    // Draws 0 to 51 leave the day unwritten, so about 48 in 100 get an entry.
    if (below(100) >= 52) continue
    const day = (data.days[key] = emptyDay())
    day.tasks = Array.from({ length: 2 + below(5) }, (_, row) => ({
      id: ids.next(),
      text: TASKS[below(TASKS.length)]!,
      mark: MARKS[below(MARKS.length)]!,
      cat: below(7),
      row,
    }))
    // Three to six runs of 2 to 7 slots, with gaps of 0 to 3. Arguments are evaluated left to
    // right, so `fill` starts at the old `slot` and ends before the advanced one: from 10 with a
    // length of 5 it fills 10 to 14. A run past the end of the slots is cut off there.
    for (let runs = 3 + below(4), slot = 8 + below(6); runs > 0; runs--, slot += below(4))
      day.slots.fill(below(7), slot, (slot += 2 + below(6)))
    if (below(3) === 0) day.comment = '오늘도 수고했어'
  }
  return { book, data }
}

/** Pads and stickers on most days, and after every day a note full of ink. */
export function makeHeavyYear(): DemoYear {
  const { book, data } = makeDemoYear(2026, true)
  const below = drawsFrom(11)
  const ids = new SeededIdGenerator('perf-heavy')
  const planned = { ...data }
  // All notes are looked up before the loop below makes any page. They follow the order of
  // `daysOf(2026)`, so `notes[index]` belongs to that day's key.
  const notes = daysOf(2026).map((key) =>
    pagesAroundDay(planned, book, key, 1).after.find(({ kind }) => kind === 'note'),
  )

  for (const [index, key] of daysOf(2026).entries()) {
    const [t, month] = [`${key}T21:00:00Z`, key.slice(0, 7)]
    // Pads and stickers are grouped by month under ids such as `pad-2026-01`.
    const stickPad = (loc: Omit<PadLoc, 'on'>, sz: 's' | 'xs', text: string, z: number) =>
      addPad(data, `pad-${month}`, ids.next(), {
        loc: { ...loc, on: 'page' },
        sz,
        look: `base/${PERF_PAD_LOOKS[below(7)]}`,
        text,
        z,
        t,
      })
    const stickSticker = (loc: Omit<PadLoc, 'on'>, z: number, r?: number) =>
      addDeco(data, `deco-${month}`, ids.next(), {
        loc,
        k: `base/${PERF_STICKERS[below(8)]}`,
        r: r ?? below(30) - 15,
        z,
        t,
      })

    const day = data.days[key]
    if (day) {
      // A written day has at least two tasks, so there is a first one to copy. Each copy needs its
      // own id, and its row is the length before the push.
      while (day.tasks.length < 7) day.tasks.push({ ...day.tasks[0]!, id: ids.next(), row: day.tasks.length })
      day.comment = '오늘도 수고했어 — 내일은 조금 더 일찍 일어나기'
    }
    if (below(10) < 8) {
      const onDay = { at: `d:${key}`, pg: 'd' } as const
      stickPad({ ...onDay, x: 820 + below(200), y: 1500 + below(200) }, 's', '할 일 메모\n장보기 · 운동', 2)
      // The bound is drawn anew at every check. Counts 0 and 1 always pass and 2 passes half the
      // time, giving two or three stickers. Drawing it once before the loop would shift every
      // later draw.
      for (let count = 0; count < 2 + below(2); count++)
        stickSticker({ ...onDay, x: 200 + below(900), y: 300 + below(1500) }, 3 + count)
    }

    const note = notes[index]
    // The planned note has to become a real page before ink, pad or sticker can refer to its id.
    const made = note && ensurePlanPage(data, requestInsertPage(data, note), new Date(t), ids.next())
    if (!made?.ok) continue
    const writeInk = (strokes: InkStroke[], x: number, y: number, z: number) =>
      writeInkGroup(
        data,
        { kind: 'page', pageId: made.id },
        { id: ids.next(), strokes: encodeStrokes(strokes), x, y, z },
        t,
      )
    // Three groups at heights 300, 700 and 1100. The highlight, the pad and the sticker follow
    // with higher `z` values.
    for (const z of [0, 1, 2]) writeInk(scribbles(36, below), 80, 300 + 400 * z, z)
    writeInk([HIGHLIGHT], 70, 320, 5)
    const onNote = { at: `i:${made.id}`, pg: 'i' } as const
    stickPad({ ...onNote, x: 900, y: 1300 }, 'xs', '중요!', 6)
    stickSticker({ ...onNote, x: 1100, y: 400 }, 7, 10)
  }
  return { book, data: { ...data } }
}

const { quarter, colors, widths } = InkLimits
const HIGHLIGHT: InkStroke = {
  tool: 'marker',
  color: colors.yellow,
  w: DIARY_PAINT.widths.mid,
  points: [
    [0, 0],
    [530 * quarter, 0],
  ],
}

/**
 * Strokes start in a grid of twelve to a row; index 13 begins at x 70 to 89 and y 76 to 95. Each
 * step moves x by -2 to 6 and y by -5 to 5, so a stroke drifts right and stays roughly level, like
 * handwriting. Stored points are held at 0 or above.
 */
function scribbles(count: number, below: (bound: number) => number): InkStroke[] {
  return Array.from({ length: count }, (_, index) => {
    let [x, y] = [(index % 12) * 70 + below(20), Math.floor(index / 12) * 76 + below(20)]
    const points = Array.from({ length: 18 + below(24) }, (): InkPoint => {
      x += below(9) - 2
      y += below(11) - 5
      return [Math.max(0, x) * quarter, Math.max(0, y) * quarter]
    })
    return { tool: 'pen', color: colors.black, w: widths.mid, points }
  })
}

const daysOf = (year: number): DayKey[] =>
  Array.from({ length: 365 }, (_, index) => addDaysToKey(`${year}-01-01`, index))

/**
 * The mask keeps the state from going negative, so a draw lies between 0 and bound - 1. Seed 7
 * gives the state 1282168116 first, and `below(100)` returns 16.
 */
function drawsFrom(seed: number): (bound: number) => number {
  let state = seed
  // A plain product would be rounded, and lose the low bits that small draws are made of.
  return (bound) => (state = (Math.imul(state, 1_103_515_245) + 12_345) & 0x7fffffff) % bound
}
