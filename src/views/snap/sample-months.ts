// A planner whose month and inserted pages are written on, for the scenes. The month is filled with the days of the sample fortnight.
import { addDaysToKey } from '../../core/calendar/day-key.ts'
import { stampOfDay } from '../../core/calendar/local-dates.ts'
import { addMonthsToKey } from '../../core/calendar/months.ts'
import { findInsertPage, type PageRequest } from '../../core/inserts/pages.ts'
import { insertTasksOf } from '../../core/inserts/insert-tasks.ts'
import type { InsertKind, NoteLook } from '../../core/inserts/kinds.ts'
import type { MonthPlanOp } from '../../core/month-plan/plan.ts'
import { eventRepeatRule } from '../../core/monthly/events.ts'
import { layoutFromPlan, type PagePlan } from '../../core/page-plan/page-plan.ts'
import type { Day, DayKey, ExtBag, Mark } from '../../core/records/types.ts'
import { buildSamplePlanner } from '../../core/samples/sample-planner.ts'
import { currentLanguage } from '../../core/texts/translate.ts'
import { createPlannerStore, type PlannerStore } from '../../store/planner-store.ts'

/**
 * The planner is built with this id, and `addSampleInsert` writes with the same one, so that
 * function fits only planners made by `plannerOfMonth`.
 */
const BOOK = '5A3B1E00-0000-4000-8000-000000000001'
/**
 * Months count from 0 here, so this is 15 March 2026. A fixed date keeps the sample the same
 * whatever the day of the run.
 */
const sunday = new Date(2026, 2, 15)
const say = (korean: string, english: string) => (currentLanguage() === 'ko' ? korean : english)
/**
 * Counts on from the first of the month, so a date past its end runs into the next one: 34 in
 * '2026-03' is 3 April. Some events and due dates below rely on that.
 */
const dayIn = (month: string, date: number): DayKey => addDaysToKey(`${month}-01`, date - 1)

interface MonthSample {
  readonly month: string
  /** So many of its days are written. */
  readonly written: number
  /**
   * Only what differs from the default plan in `plannerOfMonth`.
   */
  readonly plan?: Partial<PagePlan>
  readonly ext?: ExtBag
}

/**
 * Builds a store of its own instead of touching the app's. The sample's days are dealt out over
 * the wanted month, the page plan is turned into layout records, and both go in together as one
 * book.
 */
export function plannerOfMonth({ month, written, plan, ext }: MonthSample): PlannerStore {
  const { book, data } = buildSamplePlanner(sunday, BOOK, sunday)
  const fortnight = Object.values(data.days)
  const days = Array.from({ length: written }, (_, at): [DayKey, Day] => {
    // When more days are wanted than the sample holds, it starts again from its first day.
    const day = fortnight[at % fortnight.length]!
    // Varies how full the days are. Of each day's tasks at most 2, 3 or 7 are kept: positions 0 to
    // 5 get 7, 2, 3, 3, 2 and 7. The test by three goes first, so position 10 gets 2 although it
    // divides by five. The day's own D-days are dropped in favour of the ones below.
    return [dayIn(month, at + 1), { ...day, ddays: [], tasks: day.tasks.slice(0, at % 3 === 1 ? 2 : at % 5 ? 3 : 7) }]
  })
  // A month with nothing written gets no D-days either, so it really looks empty.
  const ddays = written
    ? [
        { id: 'show', title: say('전시 오픈', 'Opening'), date: stampOfDay(dayIn(month, 12)) },
        { id: 'mum', title: say('엄마 생신', 'Mum’s birthday'), date: stampOfDay(dayIn(month, 21)) },
        { id: 'trip', title: say('제주 여행', 'Trip to Jeju'), date: stampOfDay(dayIn(month, 29)) },
      ]
    : []
  // Defaults first, then the caller's plan, which replaces whole entries: an `inserts` list given
  // there is not merged with the empty one.
  const whole: PagePlan = { base: Array(7).fill('daily'), off: [], inserts: [], w: 'todo', m: 'todo', ...plan }
  // The fixed time and the empty list of ids make the layout independent of when it is built. The
  // caller's `ext` is spread after it below and wins where keys are equal.
  const layout = layoutFromPlan(whole, { ids: [], now: '2026-01-01T00:00:00Z' }).ext
  const store = createPlannerStore()
  // The book reaches from two months before to six months after, so for '2026-03' it runs from 1
  // January to 1 September. The shown month therefore has neighbours on both sides.
  store.useMemoryBook(
    {
      ...book,
      end: stampOfDay(addMonthsToKey(`${month}-01`, 6)),
      start: stampOfDay(addMonthsToKey(`${month}-01`, -2)),
    },
    { days: Object.fromEntries(days), weeks: {}, prefs: { ...data.prefs, ddays }, ext: { ...layout, ...ext } },
  )
  return store
}

/**
 * Fills the month's plan through the same operations for every field. `kept` is the number of
 * days, from the 1st, for which the habits are answered; with 0 only their names are written.
 */
export function writeMonthPlan(planner: PlannerStore, month: string, kept: number): void {
  // The habits miss days in different rhythms, set by their position. In the first nine days the
  // walk is off on 1, 4 and 7, reading on 4 and 8, and water on 4 and 9. A missed day is written
  // as off, not left out.
  const habits = [say('아침 산책', 'Morning walk'), say('독서', 'Reading'), say('물 2L', 'Water')]
  const ops: MonthPlanOp[] = [
    { k: 'goal', i: 1, text: say('전시 준비 끝까지 즐겁게', 'Enjoy the show to its last day') },
    { k: 'goal', i: 2, text: say('책 세 권 읽기', 'Read three books') },
    { k: 'goalDone', i: 2, on: true },
    { k: 'todo', i: 1, text: say('치과 예약', 'Book the dentist') },
    { k: 'todoDone', i: 1, on: true },
    { k: 'todo', i: 2, text: say('여권 갱신하기', 'Renew the passport') },
    {
      k: 'todo',
      i: 3,
      text: say('겨울옷 정리하고 안 입는 옷은 모아서 기부하러 가기', 'Sort out the winter clothes'),
    },
    {
      k: 'memo',
      text: say(
        '바쁠수록 저녁은 집에서.\n주말 하루는 비워 두기',
        'Dinner at home, however busy.\nKeep one weekend day free',
      ),
    },
    ...habits.flatMap((text, at): MonthPlanOp[] => [
      { k: 'habitName', i: at + 1, text },
      ...Array.from({ length: kept }, (_, d): MonthPlanOp => ({
        k: 'habitDay',
        i: at + 1,
        d: d + 1,
        on: (d + at) % (3 + at) !== 0,
      })),
    ]),
  ]
  // Run in the order of the list, so that a goal or to-do has its text before it is ticked, and a
  // habit its name before its days.
  for (const op of ops) planner.runMonthPlanOp(month, op)
}

export function writeEvents(planner: PlannerStore, month: string): void {
  // The 13th is crowded on purpose: four events start there and the spring show runs across it.
  // Their times are listed out of order and one has none. The trip from 29 to 34 goes over the end
  // of the month.
  const events: [text: string, from: number, c: number, more?: { to?: number; tm?: string; weekly?: true }][] = [
    [say('요가', 'Yoga'), 2, 3, { tm: '19:00', weekly: true }],
    [say('봄 전시', 'Spring show'), 12, 0, { to: 18 }],
    [say('부산 출장', 'Busan trip'), 4, 1, { to: 6 }],
    [say('팀 점심', 'Team lunch'), 13, 2, { tm: '12:30' }],
    [say('치과', 'Dentist'), 13, 4, { tm: '09:30' }],
    [say('민지 생일 파티', 'Mina’s party'), 13, 5, { tm: '18:00' }],
    [say('도록 입고', 'Catalogues arrive'), 13, 1],
    [say('제주 여행', 'Trip to Jeju'), 29, 4, { to: 34 }],
  ]
  // Without `to` an event ends on the day it starts, and the `{}` covers rows that have no fourth
  // entry.
  for (const [text, from, c, { to = from, tm, weekly } = {}] of events) {
    const s = dayIn(month, from)
    // Needs an open book, as `dataOf!` takes it for granted. The weekly rule is derived from the
    // event's own first day.
    planner.monthEvents.event(planner.getState().dataOf!, {
      text,
      s,
      e: dayIn(month, to),
      c,
      tm: tm ?? null,
      rp: weekly ? eventRepeatRule('weekly', s) : null,
    })
  }
}

/**
 * `due` is a date counted from the first of the month that the page's day lies in, not a number of
 * days from that day.
 */
type TaskRow = [text: string, mark: Mark, due?: number, progress?: number]

/**
 * A function, so that the language is read when the page is written and not when the module loads.
 * The due dates reach beyond the month: 45 becomes 14 April when the month is March.
 */
const tasks = (): TaskRow[] => [
  [say('전시 도록 원고 넘기기', 'Hand in the catalogue text'), 1, 4],
  [say('인쇄소 견적 세 군데 받기', 'Get three printers’ quotes'), 1, 4],
  [say('초대장 보내기', 'Send the invitations'), 2, 9, 60],
  [say('자동차 보험 갱신', 'Renew the car insurance'), 0, 20],
  [
    say('엄마 생신 선물 고르고 손편지 써서 함께 포장하기', 'Choose Mum’s present, write her a letter and wrap both'),
    0,
    27,
  ],
  [say('제주 숙소 예약', 'Book a room in Jeju'), 0, 28],
  [say('사진첩 정리', 'Sort the photos'), 3],
  [say('건강검진 예약', 'Book a check-up'), 0, 45],
]

/**
 * Texts by kind of page, with the page's own field names as keys. They are functions for the sake
 * of the language too. A kind that isn't listed gets no fields.
 */
const fields: Partial<Record<InsertKind, () => Record<string, string>>> = {
  note: () => ({
    title: say('봄 전시 아이디어', 'Ideas for the spring show'),
    text: say(
      '입구는 어둡게, 안으로 갈수록 밝아지게.\n첫 방에는 작은 그림 하나만 걸고, 두 번째 방부터 계절 순서대로 천천히 늘려 간다.\n\n- 벽 색은 따뜻한 회색\n- 설명 글은 세 줄을 넘기지 않기\n- 마지막 방에 앉을 자리',
      'Dark at the door, brighter the further you go.\nHang one small picture in the first room, then let the others follow the seasons, slowly.\n\n- Warm grey walls\n- No label longer than three lines\n- Somewhere to sit in the last room',
    ),
  }),
  cornell: () => ({
    title: say('색채학 3강: 보색과 대비', 'Colour theory 3: contrast'),
    cue: say('보색이란?\n\n\n동시 대비\n\n면적 효과', 'Complements?\n\n\nSimultaneous\n\nArea effect'),
    text: say(
      '색상환에서 마주 보는 두 색. 섞으면 무채색이 되고, 나란히 두면 서로를 더 선명하게 한다.\n같은 회색도 바탕에 따라 달라 보인다.\n\n넓을수록 더 밝고 선명해 보인다.',
      'Two colours that face each other on the wheel. Mixed they turn grey; side by side each makes the other sing.\nOne grey looks different on each ground.\n\nThe larger the area, the brighter it seems.',
    ),
    sum: say(
      '색은 혼자 보이지 않는다. 늘 옆의 색과 함께 고를 것.',
      'No colour is seen alone. Always choose it with its neighbour.',
    ),
  }),
  quote: () => ({
    text: say('천천히 가도 괜찮아.\n멈추지만 않는다면.', 'Go as slowly as you like,\nas long as you keep going.'),
    by: say('할머니의 편지에서', 'from Grandma’s letter'),
  }),
  // Only the title; its rows are tasks and are written by `addSampleInsert`.
  todo: () => ({ title: say('이사 준비', 'Before the move') }),
  wplan: () => ({
    d1: say('안내문 초안\n인쇄소 전화', 'Draft the leaflet\nCall the printer'),
    d3: say('조명 리허설, 끝나고 팀 저녁', 'Lighting rehearsal, then dinner with the team'),
    d4: say('전시 오픈!', 'Opening!'),
    d6: say('늦잠, 장보기', 'Sleep in, groceries'),
    text: say('목요일 전에는 새 일을 받지 않기', 'Take on nothing new before Thursday'),
  }),
  // The numbered fields tell the same story as the events and D-days above: the trip to Busan on
  // 4, the opening on 12, the birthday on 21 and Jeju on 29.
  mplan: () => ({
    title: say('전시 준비 끝까지 즐겁게', 'Enjoy the show to its last day'),
    c4: say('부산 출장', 'Busan trip'),
    c12: say('전시 오픈\n저녁 6시', 'Opening\n6 pm'),
    c21: say('엄마 생신, 케이크 찾고 꽃 사 가기', 'Mum’s birthday, fetch the cake and flowers'),
    c29: say('제주', 'Jeju'),
    text: say('셋째 주는 조금 느슨하게', 'Take the third week a little easier'),
  }),
  wsum: () => ({ text: say('다음 주에는 오전을 비워 두자.', 'Next week, keep the mornings free.') }),
  msum: () => ({ text: say('많이 만들고 많이 걸은 달.', 'A month of making, and of long walks.') }),
}

/** One more page after the day, written or not. */
export function addSampleInsert(
  planner: PlannerStore,
  day: DayKey,
  k: InsertKind,
  written: boolean,
  look?: NoteLook,
): void {
  const made = planner.inserts.addOne(BOOK, day, k, look ? { look } : {})
  // A page that couldn't be added ends here quietly, and one that should stay blank ends here
  // after being added.
  if (!made?.ok || !written) return
  // The page is looked up again in the fresh state, as adding it changed the data. Its id is then
  // set to the one just made and `swap` is cleared, so that the writes below go to this very page.
  const page: PageRequest = {
    ...findInsertPage(planner.getState().data, made.id)!.item,
    page: made.id,
    swap: undefined,
  }
  for (const [field, text] of Object.entries(fields[k]?.() ?? {})) planner.inserts.writeField(BOOK, page, field, text)
  // The goal, review and stars belong to the week and not to the page, so they are written to the
  // week that holds `day`.
  if (k === 'wplan' || k === 'wsum')
    planner.editWeek(day, (week) => {
      week.goal = say('전시를 무사히 열기', 'Open the show without a hitch')
      week.review = say(
        '정신없었지만 결국 해냈다. 도와준 사람들에게 꼭 인사하기.',
        'Hectic, but we made it. Thank everyone who helped.',
      )
      week.stars = 4
    })
  if (k !== 'todo' && k !== 'mtask') return
  // A task's id is known only once it is written. So each row is written first, then the state is
  // read anew and the last task taken as the new one; the mark, date and progress go to that id.
  // This needs new tasks to land at the end of the list.
  for (const [row, [text, mark, due, progress]] of tasks().entries()) {
    planner.inserts.writeTask(BOOK, page, row, text)
    const { ns, id } = insertTasksOf(planner.getState().data, made.id).at(-1)!
    planner.inserts.setTaskMark(BOOK, ns, id, mark)
    // The first seven characters of a day key are its month: '2026-03-12' gives '2026-03'. Rows
    // without a due date or progress skip these calls.
    if (due) planner.inserts.setInsertTaskDue(BOOK, ns, id, dayIn(day.slice(0, 7), due))
    if (progress) planner.inserts.taskProgress(BOOK, ns, id, progress)
  }
}

export const sampleProverb = (): string =>
  say(
    '“티끌 모아 태산”\n오늘 푼 한 문제가 시험 날의 한 문제예요.',
    '“Little strokes fell great oaks”\nEach question today is one less to fear.',
  )
