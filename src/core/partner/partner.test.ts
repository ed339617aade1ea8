/*
 * Checks the partner feature from end to end: links and JSON from outside are read, a plan is
 * built into a planner, events are applied to it, two planners of one plan are merged, and polls
 * are timed. The tests start from one sample plan and go through the real readers, so what a
 * reader refuses never gets to the planner. Planners are changed through produce, whose result is
 * the same object when nothing was written; several tests use toBe to show that a step left no
 * trace.
 */
import { createHmac } from 'node:crypto'
import { describe, expect, test } from 'vitest'
import { produce } from '../base/produce.ts'
import { DailyPageGeometry as P } from '../daily/layout.ts'
import { extEntries, extList, extPatch, extRecord } from '../records/ext-bag.ts'
import { bookToText, newPlannerData, parseBookText } from '../records/planner.ts'
import type { PlannerData, PlannerDraft } from '../records/types.ts'
import { setTimeLogMemo, timeLogEntryOf, timeLogMemo } from '../time-log/time-log.ts'
import { eventsPath, mayAskPartner, partnerApiBase } from './api.ts'
import { applyPartnerEvents } from './apply-events.ts'
import { buildPartnerPlanner } from './build.ts'
import { dayPadText, itemTaskText } from './day-words.ts'
import { readEventsAnswer } from './events.ts'
import { partnerBookId, partnerIdFor, partnerRootOf, taskIdOfItem } from './ids.ts'
import { fillPartnerUrl, parsePlanLink, parseProgramLink } from './links.ts'
import { partnerMarkedTaskIds } from './marks.ts'
import { mergePartnerDuplicate } from './merge.ts'
import { partnerStartSummary, startDateRange } from './pack.ts'
import { mergesTold, type PartnerPlan, readClaimAnswer, readPartnerPlan, readPlanInfo } from './plan.ts'
import { samplePlan } from './sample-plan.ts'
import { afterPoll, mayPoll, whileStudying } from './schedule.ts'
import { partnerConsentTexts } from './texts.ts'

/**
 * Plan codes in the accepted form of 22 characters; with one more the link below is refused.
 */
const [A, B] = ['A'.repeat(22), 'B'.repeat(22)]
const DAY = '2026-03-02'
const plan = samplePlan(DAY)

const orderOf = (code: string, start: string | null) => ({
  code,
  sandbox: false,
  start,
  created: '2026-03-01T00:00:00Z',
  today: DAY,
})
const prepareOf = (of: PartnerPlan, code: string, start: string | null) =>
  buildPartnerPlanner(of, orderOf(code, start)).prepare
/**
 * With no arguments this is the sample plan under code A from its own start date, which is what
 * most tests compare against.
 */
const built = (of = plan, code = A, start: string | null = null) =>
  produce(newPlannerData(), prepareOf(of, code, start)) as PlannerData
const edited = (data: PlannerData, edit: (draft: PlannerDraft) => unknown) => produce(data, edit)
const allTasks = (data: PlannerData) => Object.values(data.days).flatMap(({ tasks }) => tasks)
/**
 * Task ids come from the book id and the item id, so the same item has another id under code B.
 * After a merge the default code A finds the tasks of the planner that was kept.
 */
const taskOf = (data: PlannerData, item: string, code = A) =>
  allTasks(data).find(({ id }) => id === taskIdOfItem(partnerBookId(code), item))

/**
 * It is never set back, so events of a later call to told are newer than those of earlier calls,
 * in other tests too. A test that needs an old event has to pass its own stamp.
 */
let minute = 0
/** Each is later than the one before; local time is that of the stamps. */
function told(data: PlannerData, ...events: object[]): PlannerData {
  const stamped = events.map((event) => {
    const at = new Date(Date.UTC(2026, 2, 2, 0, ++minute)).toISOString().replace('.000', '')
    // The spread comes last so that a test can override the kind, the status or the stamp.
    return { kind: 'lecture', status: 'completed', at, ...event }
  })
  return edited(data, (draft) => applyPartnerEvents(draft, readEventsAnswer({ events: stamped })!.events, 0))
}
const span = (from: string, to: string, endDay = DAY) => ({
  startedAt: `${DAY}T${from}:00Z`,
  endedAt: `${endDay}T${to}:00Z`,
})
/**
 * Slots are ten minutes long and slot 0 is 06:00, so 09:00 is slot 18 and 23:50 is slot 107. Slots
 * from 108 on hold the hours after midnight. A negative pen is a free cell.
 */
const painted = (data: PlannerData, day = DAY) =>
  data.days[day]!.slots.flatMap((pen, slot) => (pen < 0 ? [] : `${slot}=${pen}`))

describe('what comes from outside', () => {
  // Each link is tried as a plan link and then as a program link, so null means that both refused
  // it. The last three fail for a code that is too long, another host and a program name that
  // begins with a hyphen.
  test.each([
    [`quillmoor://plan/${A}/return/?s=1`, { code: A, sandbox: true, ret: true }],
    [`https://www.quillmoor.example/plan/${A}?s=2`, { code: A, sandbox: false, ret: false }],
    ['quillmoor://plan/p/abc/', { program: 'abc', sandbox: false }],
    [`quillmoor://plan/${A}x`, null],
    [`https://quillmoor.example.org/plan/${A}`, null],
    ['quillmoor://plan/p/-bc', null],
  ])('the link %s', (link, read) => expect(parsePlanLink(link) ?? parseProgramLink(link)).toEqual(read))

  // An address without the placeholder opens on any https host here, but the id is only filled in
  // where the host is listed for that partner, and never into the host itself. The partner
  // "constructor" must not be found through the prototype of the list, and an encoded brace is
  // refused even on a listed host.
  test.each([
    ['https://listed.example/{pid}?u={pid}', 'p', `https://listed.example/${A}?u=${A}`],
    ['https://other.example/a', 'q', 'https://other.example/a'],
    ['https://other.example/{pid}', 'p', null],
    ['https://{pid}.listed.example/', 'p', null],
    ['https://listed.example/{pid}', 'constructor', null],
    ['https://listed.example/%7Bx', 'p', null],
    ['http://listed.example/a', 'p', null],
  ])('the page %s of partner %s', (url, partner, opened) => {
    expect(fillPartnerUrl(url, A, partner, { p: ['listed.example'] })).toBe(opened)
  })

  test('a published build asks its own server only, and every cursor that is kept gets through', () => {
    const site = 'https://plans.example'
    // The override is ignored when qa is false, so the base is built from the site.
    const base = partnerApiBase({ qa: false, sandbox: true, override: 'http://localhost:1' }, site)!
    const may = (address: string, body?: string) => mayAskPartner(address, body, false, site)
    const cursorOf = (cursor: string) => readEventsAnswer({ events: [], cursor })!.cursor
    expect(base).toBe(`${site}/api/partner/v1`)
    // The cursor mixes characters that encodeURIComponent leaves as they are, such as ! and ',
    // with some that it encodes. Both kinds have to pass the address check, or polling would stop
    // at such a cursor.
    expect([may(base + eventsPath(A, "a!'()*/ 가")), may(`${base}/programs/abc/claim`, '{}')]).toEqual([true, true])
    // Refused in turn are a path that climbs, a body sent to a plan's address, and another host.
    const refused = [
      may(`${base}/plans/${A}/../x`),
      may(`${base}/plans/${A}`, '{}'),
      may(`http://localhost/plans/${A}`),
    ]
    expect(refused).toEqual([false, false, false])
    // A lone surrogate cannot be percent-encoded, as encodeURIComponent throws on it, and 200
    // Hangul syllables would take 1800 characters once encoded. Such cursors become null when
    // read, before an address is made of them.
    expect(["a!'", '가'.repeat(200), '\ud83d', ''].map(cursorOf)).toEqual(["a!'", null, null, null])
  })

  test('items and events that cannot be kept are dropped one by one', () => {
    // Of the four ids two are reserved and the last is a duplicate, so one item is left. Its http
    // address is dropped without costing the item.
    const items = ['__proto__', 'keep', 'constructor', 'constructor'].map((id) => ({
      id,
      title: '가\n나',
      url: 'http://a.example',
    }))
    // The day that does not exist is skipped before its items are read. Its ids are therefore not
    // taken, and the same id still counts on the real day.
    const read = readPartnerPlan({
      ...plan,
      days: [
        { date: '2026-02-30', items },
        { date: DAY, items },
      ],
    })!
    expect(read.days).toEqual([{ date: DAY, items: [{ id: 'constructor', type: 'other', title: '가\n나' }] }])
    // Two keys that records cannot have, and two stamps that are no valid time: a day that does
    // not exist and the hour 24.
    const odd = [
      { key: '__proto__' },
      { key: 'keep' },
      { key: 'x', at: '2026-02-30T00:00:00Z' },
      { key: 'y', at: `${DAY}T24:00:00Z` },
    ]
    // The last event has no key, and its mark is found under the id of its item.
    const data = told(built(read), ...odd, { itemId: 'constructor' })
    expect(extEntries(data, 'partner-marks').map(([key]) => key)).toEqual(['constructor'])
    expect(allTasks(data)).toMatchObject([{ text: '• 가 나', mark: 1 }])
  })

  test('an offer that is ready needs its plan, which takes the header of the offer', () => {
    const { days, ...header } = plan
    expect(readPlanInfo({ ...header, status: 'ready' })).toBe(null)
    // The plan here holds nothing but its days; version and header are filled in from the offer
    // around it, and the result equals the full plan.
    expect(readClaimAnswer({ ...header, code: A, status: 'ready', plan: { days } })?.info.plan).toEqual(plan)
    expect([mergesTold({ mergedInto: B }, A), mergesTold({ code: A, mergedFrom: B }, A)]).toEqual([[[A, B]], [[B, A]]])
    // A name that ends in a vowel takes 와, not 과.
    expect(partnerConsentTexts('나무').title).toBe('나무와 연결할까요?')
  })
})

test('the id for a partner is the HMAC that partners have been given', () => {
  const key = Uint8Array.from({ length: 32 }, (_, at) => 255 - 3 * at)
  // The expected value is worked out with node:crypto, apart from the code under test. The
  // message, the base64url form and the cut to 22 characters all decide the id, so a change to one
  // of them gives every partner new ids.
  const hmac = createHmac('sha256', key).update('Quillmoor/partner-id/v1/tovrelle').digest('base64url')
  expect(partnerIdFor(partnerRootOf(key), 'tovrelle')).toBe(hmac.slice(0, 22))
})

describe('the planner of a plan', () => {
  test('has its tasks, saying, D-day, pad and stickers, and reads back from its file', () => {
    const data = built()
    // toMatchObject compares array lengths, so the day must have exactly these four tasks,
    // although two are checked by category alone.
    expect(data.days[DAY]).toMatchObject({
      tasks: [
        { text: '▶ 1강 · 선사·초기 국가 · 40분', cat: 0 },
        { cat: 0 },
        { text: '✎ 기출 20문항', cat: 1 },
        { cat: 2 },
      ],
      comment: expect.stringMatching(/^“.+”\n.+$/),
      ddays: [{ title: '한능검' }],
    })
    // Pads and stickers are told apart by the prefix of their record id, and each names its
    // picture in another field. Sorting makes the order of the records irrelevant.
    const stuck = extList(data, /^(pad|deco)-/).filter(({ item }) => (item.loc as { at: string }).at === `d:${DAY}`)
    expect(stuck.map(({ item }) => item.k ?? item.look).sort()).toEqual([
      'base/toast',
      'tovrelle/gichul20',
      'tovrelle/hello',
      'tovrelle/together',
    ])
    expect(parseBookText(bookToText(data))).toEqual(data)
  })

  test('keeps every line free of its stickers', () => {
    const middles = extList(built(), /^deco-/).map(({ item }) => (item.loc as { y: number }).y)
    const halfOfTallest = 47
    expect(Math.min(...middles) - halfOfTallest).toBeGreaterThan(P.lineY(19))
  })

  test('is not filled a second time', () => {
    // The person's own words are in the planner before it is prepared again; a second filling
    // would overwrite them and return a new object.
    const written = edited(built(), ({ days }) => (days[DAY]!.tasks[0]!.text = 'mine'))
    expect(edited(written, prepareOf(plan, A, null))).toBe(written)
  })

  test('takes twelve items of a day as it came, and all of a joined day', () => {
    const items = (day: number) =>
      Array.from({ length: 15 }, (_, n) => ({ id: `i${day}-${n}`, type: 'quiz', title: 'a' }))
    const full = { ...plan, days: plan.days.slice(0, -1).map((day, at) => ({ ...day, items: items(at) })) }
    // The exam is on 2026-03-23, so a start on the 8th leaves 15 days for 21. Each day is first
    // cut from 15 items to 12; then six joins of the smallest neighbours follow, the first making
    // a day of 24. All 252 items remain.
    const data = built(full, A, '2026-03-08')
    expect([allTasks(data).length, data.days['2026-03-08']!.tasks.length, data.days[DAY]]).toEqual([
      21 * 12,
      24,
      undefined,
    ])
    const places = extList(data, /^pad-/).map(({ item }) => item.loc as { at: string; on: string })
    expect(places.find(({ at }) => at === 'd:2026-03-08')?.on).toBe('desk')
    expect([partnerStartSummary(full, DAY), partnerStartSummary(full, '2026-03-08')]).toEqual([
      { days: 22, packed: false },
      { days: 16, packed: true },
    ])
    // From the 8th there are exactly 15 days to the exam, the least allowed, so the latest start
    // is that same day. From the 9th there are 14 and no range is given.
    expect(['2026-03-08', '2026-03-09'].map((today) => startDateRange(plan, today)?.max)).toEqual([
      '2026-03-08',
      undefined,
    ])
  })

  test('holds all of a day that was sent in two parts, and knows how many items it has no place for', () => {
    const sent = (date: string, ...titles: string[]) => ({
      date,
      items: titles.map((title, at) => ({ id: `${date}-${title}-${at}`, type: 'quiz', title })),
    })
    // The blank item is refused by the reader, and the two of February lie before the start.
    // Together they make the 3 that have no place.
    const days = [sent(DAY, 'a', ' '), sent('2026-03-03', 'b'), sent(DAY, 'c'), sent('2026-02-01', 'd', 'e')]
    const read = readPartnerPlan({ ...plan, days })!
    const { prepare, out } = buildPartnerPlanner(read, orderOf(A, null))
    const data = produce(newPlannerData(), prepare) as PlannerData
    expect([data.days[DAY]!.tasks.map(({ text, row }) => [text, row]), out]).toEqual([
      [
        ['✎ a', 0],
        ['✎ c', 1],
      ],
      3,
    ])
    expect(partnerStartSummary(read, DAY).packed).toBe(false)
  })

  test('says minutes once, and finds a summary by the lecture where the theme names none', () => {
    const lecture = { id: 'a', type: 'lecture', minutes: 40 }
    // The first title already says 40 minutes despite its space. In the second, 40분 is only the
    // tail of 140분, so the minutes are added.
    expect(['강 40 분', '140분'].map((title) => itemTaskText({ ...lecture, title }))).toEqual([
      '▶ 강 40 분',
      '▶ 140분 · 40분',
    ])
    expect(dayPadText({ date: DAY, theme: '중세②', items: [{ ...lecture, title: '5강 · 고려' }] }, '')).toContain(
      '무신 정변',
    )
  })
})

describe('study at the partner', () => {
  test('ticks, paints free cells and writes the time; taken back, it leaves what the person did', () => {
    // A cell that the person has painted inside the time of the first event; neither the event nor
    // taking it back may change it.
    const before = edited(built(), ({ days }) => (days[DAY]!.slots[19] = 4))
    const lecture = { key: 'k', itemId: 'l0' }
    const data = told(
      before,
      { ...lecture, status: 'progress', ...span('09:00', '09:30') },
      { ...lecture, ...span('14:00', '14:20') },
    )
    const { id, mark } = taskOf(data, 'l0')!
    // The log starts at 540, which is 09:00, and ends at 590 because the 30 and 20 minutes studied
    // are added up; the break until 14:00 is left out.
    expect([mark, painted(data), timeLogEntryOf(data, DAY, id)]).toEqual([
      1,
      ['18=0', '19=4', '20=0', '48=0', '49=0'],
      { s: 540, e: 590 },
    ])
    expect([...partnerMarkedTaskIds(data)]).toEqual([id])
    // An event older than the last one applied under its key changes nothing.
    expect(told(data, { ...lecture, status: 'reverted', at: '2026-03-01T00:00:00Z' })).toBe(data)
    // Progress told after completion does not untick the task.
    expect(taskOf(told(data, { ...lecture, status: 'progress' }), 'l0')!.mark).toBe(1)

    const back = told(data, { ...lecture, status: 'reverted' })
    expect([back.days, timeLogEntryOf(back, DAY, id)]).toEqual([before.days, null])
    // The person now changes the mark, one painted cell and the log. Taking the event back clears
    // only what still stands as the partner left it: cells 18, 48 and 49. Completing it again does
    // not replace the mark 3.
    const changed = edited(data, (draft) => {
      draft.days[DAY]!.tasks[0]!.mark = 3
      draft.days[DAY]!.slots[20] = 5
      extPatch(draft, 'tlog-2026-03', `${DAY}/${id}`, { e: 600 })
    })
    const kept = told(changed, { ...lecture, status: 'reverted' }, lecture)
    expect([taskOf(kept, 'l0')!.mark, painted(kept), timeLogEntryOf(kept, DAY, id)]).toEqual([
      3,
      ['19=4', '20=5'],
      { s: 540, e: 600 },
    ])
  })

  test('a quiz sets the progress, also of a task that was moved', () => {
    const quiz = { key: 'q', itemId: 'q0', kind: 'quiz' }
    let data = edited(built(), ({ days }) =>
      days['2026-03-03']!.tasks.push({ ...days[DAY]!.tasks.splice(2, 1)[0]!, row: 9 }),
    )
    // Each state is applied to the result of the one before. 18 of 20 questions give 90 percent
    // and mark 2; all 20 give mark 1 even though the status is only progress; after the reversal
    // -1 stands for no progress.
    const states = [{ solved: 18 }, { solved: 20, status: 'progress' }, { status: 'reverted' }].map((state) => {
      const { mark, pr } = taskOf((data = told(data, { ...quiz, ...state })), 'q0')!
      return [mark, pr]
    })
    expect(states).toEqual([
      [2, 90],
      [1, 100],
      [0, -1],
    ])
  })

  test('without an item it is found by its title, on its day first; else it gets a task, and paints past midnight', () => {
    // Spacing and punctuation differ from the title in the plan, so it has to be matched loosely.
    const title = '기출20문항!'
    const extra = { title: '특강', ...span('23:50', '00:20', '2026-03-03') }
    const data = told(
      built(),
      { key: 'a', title, date: '2026-03-04' },
      { key: 'b', title },
      { key: 'c', title },
      { key: 'd', ...extra },
      { key: 'e', ...extra },
    )
    expect(['q0', 'q1', 'q2', 'q3'].map((item) => taskOf(data, item)!.mark)).toEqual([1, 1, 1, 0])
    // Two events with different keys but the same title share one added task, in the row after the
    // four of the plan.
    expect(data.days[DAY]!.tasks.slice(4)).toMatchObject([{ text: '▶ 특강', mark: 1, row: 4 }])
    expect([painted(data), painted(data, '2026-03-03')]).toEqual([['107=0'], ['108=0', '109=0']])
  })
})

test('a merged planner loses no word and doubles nothing, and its events can still be taken back', () => {
  // One task is deleted here, to show that the merge does not bring it back.
  const kept = edited(built(), (draft) => {
    draft.days[DAY]!.comment = 'A'
    draft.days[DAY]!.tasks.pop()
  })
  const longer = {
    ...plan,
    days: [...plan.days, { date: '2026-03-05', items: [{ id: 'new', type: 'quiz', title: '새 문제' }] }],
  }
  // The planner to be given up holds what must survive: a ticked task with painted time, its own
  // wording, a comment, a memo, a motto and a corrected log memo, besides an item that the other
  // has never had.
  const dropped = edited(told(built(longer, B), { key: 'k', itemId: 'l0', ...span('09:00', '09:20') }), (draft) => {
    const day = draft.days[DAY]!
    Object.assign(day, { comment: 'B', memos: ['메모', '', ''] })
    day.tasks[0]!.text = '내 말로'
    draft.prefs.mottoText = '합격'
    setTimeLogMemo(draft, DAY, '고친 메모')
  })
  const merge = (data: PlannerData) =>
    edited(data, (draft) =>
      mergePartnerDuplicate(draft, dropped, { keepBook: partnerBookId(A), dropBook: partnerBookId(B) }),
    )
  const data = merge(kept)
  const { id, mark, dt } = taskOf(data, 'l0')!
  expect([mark, dt, data.prefs.mottoText, timeLogEntryOf(data, DAY, id)]).toEqual([
    1,
    '내 말로',
    '합격',
    { s: 540, e: 560 },
  ])
  expect(data.days[DAY]).toMatchObject({ comment: 'A\nB', memos: ['메모', '', ''], ddays: kept.days[DAY]!.ddays })
  expect(timeLogMemo(data, DAY)).toBe('선사·초기 국가\n고친 메모')
  // The record of the new item has to point to the task in the kept planner; with the old task id,
  // later events for it would miss their target.
  expect([taskOf(data, 'r0'), taskOf(data, 'new')?.text, extRecord(data, 'partner-items', 'new')?.t]).toEqual([
    undefined,
    '✎ 새 문제',
    taskOf(data, 'new')!.id,
  ])
  // Leaves out whatever names another day of March, since the new item may change the 5th. Records
  // that name no day stay in the comparison.
  const onFirstDay = (of: PlannerData) =>
    extList(of, /^(pad-|deco-|layout|cover)/).filter(({ item }) => !JSON.stringify(item).match(/d:2026-03-(?!02)/))
  expect(onFirstDay(data)).toEqual(onFirstDay(kept))
  expect(merge(data)).toBe(data)
  // The key alone is enough, so the record of what the event did must have moved along with the
  // task.
  const back = told(data, { key: 'k', status: 'reverted' })
  expect([taskOf(back, 'l0')!.mark, painted(back), timeLogEntryOf(back, DAY, id)]).toEqual([0, [], null])
})

// Outcomes give seconds, mayPoll takes milliseconds. While studying, an ordinary 120 is shortened
// to 30, but a longer wish of 600 is kept, and a wait of 7200 is capped at 3600.
test.each([
  ['an answer', { pollAfter: 120 }, 30],
  ['a wish for quiet', { pollAfter: 600 }, 600],
  ['no answer', { status: 0 }, 30],
  ['a failure', { status: 503 }, 300],
  ['too many requests', { status: 429, retryAfter: 7200 }, 3600],
])('while the person studies, %s is followed by a poll in time', (_, outcome, seconds) => {
  const schedule = afterPoll(whileStudying({}, 0), 0, 0, outcome)
  expect([seconds - 20, seconds].map((at) => mayPoll(schedule, at * 1000, 'due'))).toEqual([false, true])
})
