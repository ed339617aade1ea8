// A planner that holds every kind of record, the same at each run. Records are written by the rules that the program writes them with.
import { addDaysToKey, isoWeekdayOfKey, mondayOfKey } from '../src/core/calendar/day-key.ts'
import { stampOfDay, toIsoSeconds } from '../src/core/calendar/local-dates.ts'
import { type CoverOperation, editCoverIn } from '../src/core/cover/edit.ts'
import { swapDayPage } from '../src/core/edits/swap.ts'
import { encodeStrokes } from '../src/core/ink/codec.ts'
import { InkLimits } from '../src/core/ink/limits.ts'
import { patchInsertPage, saveLedgerConfig, setLedgerRecord } from '../src/core/inserts/fields.ts'
import { writeInkGroup } from '../src/core/inserts/ink-groups.ts'
import { writeInsertTask } from '../src/core/inserts/insert-tasks.ts'
import { INSERT_KINDS, kindOfChoice } from '../src/core/inserts/kinds.ts'
import { createInsertPageAt, findInsertPage } from '../src/core/inserts/pages.ts'
import { eventRepeatRule, writeMonthEvent } from '../src/core/monthly/events.ts'
import { addPad, type PadLoc, padNamespaceAt } from '../src/core/pads/records.ts'
import { setSkippedIn } from '../src/core/page-plan/hidden-days.ts'
import { applyPenSet } from '../src/core/pens/pen-sets.ts'
import { bookToText, emptyPlannerData } from '../src/core/records/planner.ts'
import { extSet } from '../src/core/records/ext-bag.ts'
import type { BookEntry, DayKey, ExtRecord, PlannerData, PlannerDraft, RepeatRule } from '../src/core/records/types.ts'
import { REPEATING_TASKS } from '../src/core/repeats/repeating-tasks.ts'
import * as days from '../src/core/samples/demos/days.ts'
import { type Demo, demoTime, setUpTime } from '../src/core/samples/demos/demo.ts'
import * as layers from '../src/core/samples/demos/layers.ts'
import { addDemoMonths } from '../src/core/samples/demos/months.ts'
import { NOTES_MONTHS } from '../src/core/samples/demos/notes-words.ts'
import { addDemoBookmark, addDemoRule } from '../src/core/samples/demos/pages.ts'
import { type DemoPhotos, demoPhotoRecords } from '../src/core/samples/demos/photos.ts'
import { SAMPLE_PEN_KEYS } from '../src/core/samples/sample-text.ts'
import { SeededIdGenerator } from '../src/core/samples/seeded-ids.ts'
import { repaintTaskCells, setTaskTimeIn } from '../src/core/time-log/paint.ts'
import { setHandPaintedSlots, setTimeLogMemo } from '../src/core/time-log/time-log.ts'
import cafe from '../assets/demo-photos/demo-cafe.jpg?inline'
import sky from '../assets/demo-photos/demo-sky.jpg?inline'

/** The week of all kinds begins on `day`. An empty day lies before it, and an empty week after it. */
export function everyKindPlanner(day: DayKey): { entry: BookEntry; data: PlannerData; text: string } {
  // Fifteen days in all: the empty day before `day`, the seven of the full week, and the empty
  // week up to thirteen days after it. `dates` below counts the same span, from index 0 for the
  // day before to index 14 for the last.
  const start = stampOfDay(addDaysToKey(day, -1))
  // The id is fixed because it also seeds the generator of record ids in withEveryKind; a random
  // one would make a different planner at each run.
  const id = '0B0E7C1A-0000-4000-8000-00000000A11C'
  const entry = { id, name: '온갖 기록', start, end: stampOfDay(addDaysToKey(day, 13)), created: start, cover: 4 }
  const dates = Array.from({ length: 15 }, (_, index) => addDaysToKey(day, index - 1))
  const data = withEveryKind(emptyPlannerData(), entry, dates, [day])
  return { entry, data, text: bookToText(data) }
}

/** Adds what a planner has once, and to each week that begins on one of `weeks` all that days, weeks and months can hold. */
export function withEveryKind(
  data: PlannerDraft,
  book: BookEntry,
  dates: readonly DayKey[],
  weeks: readonly DayKey[],
): PlannerData {
  // One generator serves all parts, so an id depends on how many were drawn before it. A record
  // that is added early shifts the ids of those that come after.
  const ids = new SeededIdGenerator(book.id)
  // A new outer object, so that the merging below leaves the bag of the caller's `data` as it was.
  const ext = { ...data.ext }
  /** Each part is written into a bag of its own: outside an edit, every record that is set copies the whole bag. */
  function write(part: (demo: Demo) => void, span: readonly DayKey[], photos: DemoPhotos): void {
    // A span needs at least one day: both ends are taken without a check.
    const [first, last] = [span[0]!, span.at(-1)!]
    // Days, weeks and preferences are still the objects of `data`, so what a part writes into them
    // is there at once. A part that put a new object in the place of one of them would lose it,
    // since only `ext` is taken back.
    const own = { ...data, ext: {} as PlannerDraft['ext'] }
    // Counts from the first day of the span. In a week day(1) is its second day; in the part that
    // is written once, day(0) is the first day of the planner.
    const day = (index: number) => addDaysToKey(first, index)
    const words = { language: 'ko', say: ([korean]: readonly string[]) => korean! } as const
    part({ data: own, book, photos, days: span, first, last, day, newId: () => ids.next(), ...words })
    // Merged one namespace at a time, so that records of earlier parts stay beside the new ones.
    // Where an id is there twice, the later part wins.
    for (const [ns, records] of Object.entries(own.ext)) ext[ns] = { ...ext[ns], ...records }
  }
  for (const first of weeks) {
    const week = Array.from({ length: 7 }, (_, index) => addDaysToKey(first, index))
    // A week that begins on 2026-03-02 takes the pictures of 2026, even if it runs into another
    // year.
    write(writeWeek, week, photosOfYear(first.slice(0, 4)))
  }
  // After the weeks, because writeFullDay empties the task list of its day and writeOtherDays
  // deletes a day: what this part had put there would be gone. The year 0000 keeps its pictures
  // apart from those of the weeks.
  write(writeWhatIsThereOnce, dates, photosOfYear('0000'))
  return { ...data, ext }
}

/**
 * The bytes stand in base64 behind the comma of a data address, and atob gives one letter for each
 * byte: `data:image/jpeg;base64,AQI=` becomes the bytes 1 and 2.
 */
const bytesOf = (address: string) => Uint8Array.from(atob(address.split(',')[1]!), (letter) => letter.charCodeAt(0))
const pictures = demoPhotoRecords({ 'demo-cafe': bytesOf(cafe), 'demo-sky': bytesOf(sky) })

/** Each year stores pictures of its own, so that they grow with the planner. */
const photosOfYear = (year: string): DemoPhotos =>
  Object.fromEntries(Object.entries(pictures).map(([name, photo]) => [name, { ...photo, hex: year + photo.hex }]))

/**
 * The demo helpers take a pair of texts, of which `say` uses the first. Both are the same here, so
 * either choice gives the same words.
 */
const said = (text: string) => [text, text] as const

/**
 * The span is the whole planner here, so `first` is the empty day before the full week. The repeat
 * is changed after it was made, and the cover is edited before layers are put on it.
 */
function writeWhatIsThereOnce(demo: Demo): void {
  const { data, first, newId } = demo
  const now = setUpTime(demo)
  data.prefs.mottoText = '하루 한 장'
  // The set is made from the pens that the preferences hold at this moment.
  applyPenSet(data, { id: newId(), name: '일하는 날', pens: data.prefs.categories, t: now }, newId(), '', newId, now)
  addDemoRule(demo, { k: 'ledgerm', every: 'month', at: 'after' })
  // Counted from the first day, so that it falls on the same pages whichever weekday a test runs on.
  const weekday = isoWeekdayOfKey(demo.day(4))
  const repeat = days.addDemoRepeat(demo, said('화분에 물 주기'), SAMPLE_PEN_KEYS.me, [weekday], first)
  // The weekday is that of index 4, so among fifteen days the task falls on index 4 and index 11.
  for (const day of demo.days) if (isoWeekdayOfKey(day) === weekday) repeat(day, 'open')
  // It ends with the planner. Otherwise today's page would begin with it on one weekday, and a bench that writes there be asked
  // whether all later days are meant too.
  const [[id, record]] = Object.entries(data.ext[REPEATING_TASKS]!) as [[string, ExtRecord]]
  // The part began with an empty bag, so the first entry is the repeat made above. It is set again
  // under its own id, with nothing but the end of its rule changed.
  extSet(data, REPEATING_TASKS, id, { ...record, rule: { ...(record.rule as RepeatRule), end: demo.last } })
  days.addDemoDDay(demo, said('월급날'), demo.day(9), { freq: 'monthly', on: [25], start: first, auto: false })
  // The weekly rule is derived from the same day on which the event starts.
  const yoga = { id: newId(), text: '요가', s: first, c: 3, tm: '19:00', rp: eventRepeatRule('weekly', first) }
  writeMonthEvent(data, yoga, now)

  saveLedgerConfig(data, { open: 80_000_000, wb: 25_000_000, mb: 120_000_000, from: first }, now)
  const rent = { k: 'sub', name: '월세', cat: '생활', amt: 45_000_000, kind: 'e', every: 'm', on: 1, mode: 'split' }
  setLedgerRecord(data, newId(), { ...rent, from: first, t: now })
  // The place is `pin` here and a day in writeFullDay, so pads of both sorts are held.
  addDeskPad(demo, 'pin', 30, '늘 보이는 메모', demoTime(first, 9))

  // The cover gets the description of a picture without its hex, and an id cut from the first 27
  // characters of that. Four of these are the year that photosOfYear put in front, so the same
  // picture has another id in another year.
  const image = (name: keyof DemoPhotos) => {
    const { hex, ...picture } = demo.photos[name]!
    return { ...picture, id: hex.slice(0, 27) }
  }
  const design: CoverOperation[] = [
    { setBg: { kind: 'tex', tx: 'kraft', c: null } },
    { addPhoto: { image: image('demo-sky'), at: { x: 640, y: 1050 } } },
    { addText: { text: '올해의 다짐', font: 'cute', fs: 88, card: 'tape', at: { x: 641, y: 1420 } } },
    { titleMove: { x: 640, y: 470 } },
  ]
  const cover = { ...demo.book, ext: data.ext }
  // The operations run in turn on the same object, so each finds the cover as the ones before it
  // left it.
  for (const operation of design) editCoverIn(cover, operation, { newId, now })
  // An operation may have given `cover` a new bag. Without this line the layers below would go
  // into the one from before the edits.
  data.ext = cover.ext
  const stuck = [layers.pad('mint', 140, 1560, said('표지의 메모')), layers.sticker('star', 1020, 1680, -12)]
  layers.addDemoLayers(demo, layers.ON_COVER, stuck, demoTime(first, 10))
}

/**
 * writeFullDay has to come before writeOtherDays, which takes the first task of the second day: it
 * is the one carried over from the full day.
 */
function writeWeek(demo: Demo): void {
  writeFullDay(demo, demo.first)
  writeOtherDays(demo)
  writeInserts(demo)
  writeWeekAndMonth(demo)
}

function writeFullDay(demo: Demo, day: DayKey): void {
  const { data, newId } = demo
  const time = demoTime(day, 20)
  const record = days.demoDay(demo, day)
  // A list of its own, so that the tasks below are the only ones, whatever demoDay had put there.
  record.tasks = []
  const moved = days.addDemoTasks(demo, day, SAMPLE_PEN_KEYS, [
    [...said('도록 원고 넘기기'), 'me', 'done'],
    [...said('초대장 보내기'), 'meet', 'partial', { pr: 60 }],
    [...said('인쇄소 견적 받기'), 'meet', 'moved'],
    [...said('안 해도 되는 일'), 'me', 'open', { cx: true }],
  ])
  // Four tasks stand above, in rows 0 to 3, so this one takes row 4.
  record.tasks.push({ id: newId(), text: '약 먹기', mark: 0, row: 4, rm: `${day}T06:00@elsewhere`, dt: '식후 30분' })
  // What addDemoTasks returned for the full day is handed to the next day, with no new tasks
  // beside it. The time log in writeOtherDays depends on finding a task there.
  days.addDemoTasks(demo, demo.day(1), {}, [], moved)
  days.paintDemoSlots(record, 9, 11.5, 0)
  days.addDemoMeal(demo, day, 12)
  days.addDemoTimeNote(demo, day, 14, said('전시장 답사'))
  // The test of the moved day looks for this text under the day before. Without a comment it would
  // compare undefined with undefined and pass before anything had moved.
  record.comment = '차근차근 해낸 날'
  days.setDemoLinks(demo, day, [said('액자 가게 전화번호'), [...said('전시 안내'), 'https://gallery.example/spring']])
  // Ten days after the full day, which is still within the planner of everyKindPlanner.
  const trip = { id: newId(), title: '제주 여행', date: stampOfDay(demo.day(10)) }
  data.prefs.ddays.push(trip)
  days.copyDemoDDay(demo, trip, day)

  // Drawn ahead of the pad, because the ink below names the pad by this id.
  const pad = newId()
  const loc = { ...layers.onDay(day), on: 'page', x: 420, y: 1120 } as const
  addPad(data, padNamespaceAt(time), pad, {
    loc,
    sz: 'xs',
    look: 'base/butter',
    text: '우유 사기',
    t: toIsoSeconds(time),
  })
  // One stroke of four points. The last has a negative y, so coordinates below zero are encoded
  // too.
  const tick = [
    [0, 300],
    [500, 900],
    [600, 900],
    [1600, -300],
  ] as const
  const strokes = encodeStrokes([{ tool: 'pen', color: InkLimits.colors.black, w: InkLimits.widths.mid, points: tick }])
  writeInkGroup(data, { kind: 'pad', padId: pad }, { id: newId(), strokes, x: 350, y: 550 }, toIsoSeconds(time))
  layers.addDemoLayers(demo, layers.onDay(day), [layers.sticker('sunny', 230, 1280, 12)], time, 2)
  // The desk pad and the bookmark are tied to the day by `d:` and its key. Once the day has moved,
  // the test searches the stored records for exactly this text, so both have to follow.
  addDeskPad(demo, `d:${day}`, 560, '책상 위의 메모', time)
  addDemoBookmark(demo, `d:${day}`, said('꽉 찬 날'), time)
}

/** A time log, a checklist, a day off in a colour of its own, and one that is skipped. */
function writeOtherDays(demo: Demo): void {
  const { data, book, day } = demo
  swapDayPage(data, book.id, day(1), 'tlog', demoTime(day(1), 8))
  // Reads the task that writeFullDay carried over; if the day had none, this would throw.
  const { id } = data.days[day(1)]!.tasks[0]!
  // The time is set first, and then the cells of the same task are painted anew. The slots painted
  // by hand come last, beside those of the task.
  setTaskTimeIn(data, day(1), id, { s: 540, e: 630 }, null)
  repaintTaskCells(data, day(1), id)
  setHandPaintedSlots(data, day(1), [18, 19])
  setTimeLogMemo(data, day(1), '오전에 몰아서')
  swapDayPage(data, book.id, day(2), 'tasks', demoTime(day(2), 8))
  days.addDemoTasks(demo, day(2), SAMPLE_PEN_KEYS, [[...said('짐 싸기'), 'me', 'missed']])
  days.setDemoMemos(demo, day(3), [[said('충전기 챙기기'), said('여행')]])
  Object.assign(days.demoDay(demo, day(3)), { theme: 5 })
  Object.assign(days.demoDay(demo, day(4)), { dayOff: true })
  // The skipped day keeps no record among the days, just the mark that is set next.
  delete data.days[day(5)]
  setSkippedIn(data, day(5), true)
}

/** The day of the week that each follows, and what is written on it. Kinds that are not here get one line. */
const inserts = {
  diary: [
    0,
    {
      title: '맑은 날',
      text: '아침부터 하늘이 높았다.\n카페에 앉아 오래 그림을 그렸다.',
      wx: 'sun',
      mood: 'happy',
      pp: 2,
    },
  ],
  ledger: [0, { li0: '비빔밥', lc0: '식비', la0: '9,000', li1: '용돈', la1: '50,000', lk1: 'i', text: '아껴 쓴 날' }],
  'note/grid': [0, { title: '방 배치' }],
  note: [1, { title: '전시 아이디어', text: '입구는 어둡게, 안으로 갈수록 밝게.' }],
  'note/blank': [1, { title: '낙서' }],
  cornell: [1, { title: '색채학', cue: '보색이란?', text: '마주 보는 두 색.', sum: '색은 혼자 보이지 않는다.' }],
  quote: [2, { text: '천천히 가도 괜찮아.', by: '할머니' }],
  todo: [2, { title: '이사 준비' }],
  mtask: [2, {}],
  wplan: [3, { d1: '안내문 초안', d4: '전시 오픈', text: '새 일은 받지 않기' }],
  mplan: [3, { title: '끝까지 즐겁게', c12: '부산 출장', text: '셋째 주는 느슨하게' }],
  wsum: [3, { text: '오전을 비워 두자.' }],
  msum: [4, { text: '많이 걸은 달.' }],
  ledgerw: [4, {}],
  ledgerm: [4, {}],
} satisfies Record<string, InsertSample>
/**
 * `day` counts from the first day of the week, and `fields` is what patchInsertPage is given. The
 * table is checked against this with `satisfies`, which keeps its keys as they are, so that
 * writeInserts can name a page by its choice.
 */
type InsertSample = [day: number, fields: Record<string, string | number>]

/**
 * Makes one page for each choice, remembers its id under that choice, and then decorates some of
 * the pages by name.
 */
function writeInserts(demo: Demo): void {
  const { data, newId } = demo
  const time = demoTime(demo.first, 21)
  // A kind that joins INSERT_KINDS without a row in the table still gets a page, on day(4) with
  // one line of text.
  const others = INSERT_KINDS.filter((kind) => !Object.hasOwn(inserts, kind))
  const all = {
    ...inserts,
    ...Object.fromEntries(others.map((kind): [string, InsertSample] => [kind, [4, { text: '한 줄' }]])),
  }
  // Entries come in the order of the table, then the other kinds, so ids are drawn in the same
  // order at each run. That order also goes into the time of each page.
  const made = Object.entries(all).map(([choice, [day, fields]], order) => {
    // A choice such as `note/grid` is split into the kind of the page and its look.
    const [{ k, look }, id] = [kindOfChoice(choice), newId()]
    createInsertPageAt(data, demo.day(day), k, demoTime(demo.first, 21, order), id, { look })
    // The fields are written by id, so the page has to exist first.
    patchInsertPage(data, id, fields)
    return [choice, id]
  })
  // The pages of the other kinds are in here as well, but the type names just those of the table.
  const page = Object.fromEntries(made) as Record<keyof typeof inserts, string>

  const photo = { name: 'demo-cafe', fr: 'instant', x: 860, y: 1250, long: 560, r: 4, cap: said('단골 자리') } as const
  layers.addDemoPhoto(demo, page.diary, photo, time, 1)
  layers.addDemoHighlight(demo, page.diary, ['line', 0, 120, 620, 3], time)
  layers.addDemoDoodle(demo, page.diary, 160, 1500, time)
  layers.addDemoLayers(demo, layers.onInsert(page.diary), [layers.sticker('star', 1080, 900, 8)], time, 2)
  layers.addDemoTextBoxes(
    demo,
    page['note/grid'],
    [
      [200, 520, said('책상')],
      [700, 520, said('책장')],
    ],
    300,
    time,
  )
  layers.addDemoPhoto(demo, page['note/grid'], { name: 'demo-sky', fr: 'instant', x: 640, y: 1300, long: 600 }, time, 3)
  layers.addDemoDoodle(demo, page['note/blank'], 420, 700, time)
  layers.addDemoLayers(demo, layers.onInsert(page.note), [layers.pad('lined', 760, 1300, said('비워 두기'), 's')], time)
  for (const id of [page.todo, page.mtask]) {
    // The kind and the place are read back from the stored page, so that the task is filed under
    // what createInsertPageAt made of them.
    const { k, at, pos } = findInsertPage(data, id)!.item
    writeInsertTask(data, { page: id, k, at, pos }, 0, '여권 갱신', time, { page: id, task: newId() })
  }
}

function writeWeekAndMonth(demo: Demo): void {
  const { data, first, newId } = demo
  // The full week may begin on any weekday, so its Monday can lie before it: 2026-03-05 gives the
  // Monday 2026-03-02 and the month 2026-03.
  const [time, monday, month] = [demoTime(first, 22), mondayOfKey(first), first.slice(0, 7)]
  data.weeks[monday] = { goal: '전시를 무사히 열기', review: '정신없었지만 해냈다.', stars: 4 }
  // With the end moved to the first day, the span stays within one month, even where the week runs
  // into the next.
  addDemoMonths({ ...demo, last: first }, NOTES_MONTHS, time)
  writeMonthEvent(data, { id: newId(), text: '봄 전시', s: first, e: demo.day(3), c: 0 }, toIsoSeconds(time))
  // These two are filed under the week and the month, not under a new id. Two weeks of one month
  // write the same month record, and the later one takes the place of the earlier.
  setLedgerRecord(data, `w-${monday}`, { k: 'lw', one: '장은 한 번에 보기' })
  setLedgerRecord(data, `m-${month}`, { k: 'lm', next: '택시 대신 걷기' })
  // The key is that of the day, and `pg` is what sets the page of the week apart from it.
  layers.addDemoLayers(demo, { at: `d:${first}`, pg: 'w' }, [layers.sticker('star', 120, 560)], time)
  // A month takes the place of an inserted page's id here.
  layers.addDemoLayers(demo, layers.onInsert(`m:${month}`), [layers.pad('sky', 1100, 12, said('이달의 메모'))], time)
}

/**
 * Both pads stand at the same `dx`, and `dy` keeps them apart: 30 for the pinned one and 560 for
 * that of the day.
 */
function addDeskPad({ data, newId }: Demo, at: string, dy: number, text: string, time: Date): void {
  const loc: PadLoc = { at, on: 'desk', side: 'l', dx: 30, dy }
  addPad(data, padNamespaceAt(time), newId(), { loc, sz: 's', look: 'base/sky', text, t: toIsoSeconds(time) })
}
