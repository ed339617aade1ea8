/*
 * Tests runs of the calendar link against a calendar in memory, without rendering anything.
 * `begin` gives each test two new planners and a link that is turned on; the test then changes
 * either side, calls `run`, and compares the tasks with the stored events. Time is the shared
 * `now`, which moves when a run reads its clock, so a test decides when something has been missing
 * long enough. The single cases cover previews, failures, leases and repeats, and the seeded ones
 * mix random edits and check that both sides agree in the end.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { MemoryCalendar } from '../../../tests/memory-calendar.ts'
import { groupBy } from '../../core/base/lists.ts'
import { DAY_MS } from '../../core/base/waits.ts'
import { calendarLog } from '../../core/calendar-link/edits.ts'
import { calendarLinkId, calendarSourceId } from '../../core/calendar-link/events.ts'
import { type CalendarLink, isCalendarOn } from '../../core/calendar-link/links.ts'
import { calendarLinks, leaseId, linkedTasks } from '../../core/calendar-link/records.ts'
import { addDaysToKey } from '../../core/calendar/day-key.ts'
import { extSet } from '../../core/records/ext-bag.ts'
import { bookToText } from '../../core/records/planner.ts'
import { libraryToText } from '../../core/records/library.ts'
import { PARTNER_ITEMS } from '../../core/tasks/partner-locks.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { bookEntry, bookId, Folder, plannerWith } from '../../store/testing.ts'
import {
  answerDeleteAsk,
  confirmCalendarPreview,
  linkTaskToCalendar,
  saveCalendarSettings,
  turnOffDeviceCalendar,
} from './actions.ts'
import { queueCalendarTurnOn, runCalendarSync } from './service.ts'
import { deviceCalendarStore } from './state.ts'

// The flag stays off, so that nothing runs but what a test asks for.
const day = '2026-03-02'
let calendar: MemoryCalendar
let now: number
/**
 * Counts on through the whole file and is not set back, so a test never meets the settings or the
 * run memory that are kept under an earlier book id.
 */
let books = 0
let book: string
let otherBook: string

const data = () => plannerStore.getState().data
/**
 * An event's time comes before the text, as in "11:00 dentist"; a task without `cl` gives its text
 * alone.
 */
const texts = (on = day) =>
  plannerStore
    .getState()
    .day(on)
    .tasks.map(({ text, cl }) => (cl ? `${cl} ${text}` : text))
const titles = () => [...calendar.stored.values()].map(({ title }) => title)
/**
 * The id that an imported event's task gets, derived from the event's uid.
 */
const idOf = (eid: string) => calendarLinkId(`u:uid-${eid}`)
const run = (laterMs = 1000) => runCalendarSync(() => (now += laterMs))
/**
 * A deletion takes two runs: the first notes that something is missing, and the one a minute later
 * believes it.
 */
async function runUntilDeleted() {
  await run()
  await run(60_000)
}
function write(text: string, on = day): string {
  const id = plannerStore.addTask(on, 0)
  plannerStore.setTaskText(on, id, text)
  return id
}

async function begin() {
  // Months count from 0 here, so this is nine o'clock on 2 March 2026, the same date as `day`.
  now = new Date(2026, 2, 2, 9).getTime()
  calendar = new MemoryCalendar().install({})
  calendar.now = () => now
  const entries = [bookEntry(++books), bookEntry(++books)]
  ;[book, otherBook] = [bookId(books - 1), bookId(books)]
  const folder = new Folder()
  for (const { id } of entries) folder.files.set(id, bookToText(plannerWith('')))
  folder.files.set('library', libraryToText({ books: entries, activeID: book, sampleSeeded: true }))
  await plannerStore.load(folder)
  // This store outlives a test, so a leftover preview or question would leak into the next.
  deviceCalendarStore.setState({ preview: null, askDelete: [] })
  calendar.access = 'notDetermined'
  queueCalendarTurnOn(book)
  await run()
  const confirmed = calendar.list.slice(0, 2).map(({ account, title }) => calendarSourceId(account, title))
  saveCalendarSettings(book, { read: ['home', 'work'], write: 'home', confirmed })
}
beforeEach(async () => {
  // Calendars that fail on purpose are reported through `console.warn`, which would clutter the
  // output.
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  await begin()
})
afterEach(() => void vi.restoreAllMocks())

test('events come in after their preview, follow the calendar, and leave with the link unless touched', async () => {
  saveCalendarSettings(book, { confirmed: [] })
  const [dentist, price] = [calendar.add('dentist', day, { time: '9:30' }), calendar.add('$&', day)]
  await run()
  // An unconfirmed source brings in no task; its two events are only counted for the preview.
  expect([texts(), deviceCalendarStore.getState().preview?.count]).toEqual([[], 2])
  confirmCalendarPreview(book)
  await run()
  calendar.edit(dentist, { day: '2026-03-05', time: '11:00' })
  await run()
  // `canUndo` stays false: what the link writes is not a step the person could undo.
  expect([texts(), texts('2026-03-05'), plannerStore.getState().canUndo]).toEqual([['$&'], ['11:00 dentist'], false])

  // The mark counts as a touch, so "dentist" survives the removal and merely loses its time, while
  // the untouched task goes. The events themselves stay in the calendar.
  plannerStore.setMark('2026-03-05', idOf(dentist), 1)
  turnOffDeviceCalendar('remove')
  expect([texts(), texts('2026-03-05'), isCalendarOn(data()), calendar.stored.has(price)]).toEqual([
    [],
    ['dentist'],
    false,
    true,
  ])
})

test('a failed update is tried again, and does not turn back on the task', async () => {
  const id = idOf(calendar.add('old', day))
  await run()
  plannerStore.setTaskText(day, id, 'new')
  // The event keeps "old" while the task says "new". The next run must send the task's text again
  // and not take the old title for a change in the calendar.
  calendar.failsOp = () => true
  await run()
  calendar.failsOp = () => false
  await run()
  expect([texts(), titles()]).toEqual([['new'], ['new']])
})

test('what is typed while the device answers is not written over', async () => {
  const eid = calendar.add('old', day)
  await run()
  calendar.edit(eid, { title: 'theirs' })
  // Gives the run something to apply, so that the edit below falls into the wait for the device.
  linkTaskToCalendar(day, write('sent'))
  // By now the run has read "theirs" and is about to write it to the task, so the newer "mine" has
  // to be noticed at the write.
  calendar.late = (call) => call === 'apply' && plannerStore.setTaskText(day, idOf(eid), 'mine')
  await run()
  await run()
  expect([texts(), titles()]).toEqual([
    ['mine', 'sent'],
    ['mine', 'sent'],
  ])
  // The title that gave way is not dropped silently but recorded in the log.
  expect(calendarLog(data())).toMatchObject([{ what: 'taskWon', lost: 'theirs' }])
})

/**
 * Each cause acts after the event has come in as a task, and must not be mistaken for the event's
 * deletion.
 */
const troubles: [name: string, cause: (eid: string) => void][] = [
  ['cannot be read', () => (calendar.failsRead = () => true)],
  ['is denied', () => (calendar.access = 'denied')],
  ['gives an event without a day', (eid) => calendar.edit(eid, { day: '2026-03-99' })],
  [
    'is leased to another device',
    (eid) => {
      const lease = leaseId(calendarSourceId('me@example.org', 'Home'))
      // The lease is two days old and still expected to count, so this device may not conclude
      // anything from the event deleted below.
      plannerStore.applyLinked((draft) => extSet(draft, 'calview', lease, { dev: 'other', at: now - 2 * DAY_MS }))
      calendar.delete(eid)
    },
  ],
]
for (const [name, cause] of troubles)
  test(`a calendar that ${name} deletes nothing`, async () => {
    const eid = calendar.add('stays', day)
    await run()
    cause(eid)
    await runUntilDeleted()
    expect([texts(), calendarLog(data())]).toEqual([['stays'], []])
  })

test('a damaged link stays as it is, and a twin is logged once', async () => {
  const id = idOf(calendar.add('damaged', day))
  // A link record in a shape that cannot be used. It has to survive the runs unchanged, and its
  // event must not come in as a new task.
  plannerStore.applyLinked((draft) => extSet(draft, 'callink', id, { st: 7 }))
  for (const source of ['home', 'work']) calendar.add('twin', day, { calendar: source })
  await run()
  const before = data()
  await run()
  expect([texts(), data().ext.callink![id], calendarLog(data()).length]).toEqual([['twin'], { st: 7 }, 1])
  // Compares identity, not content: a run with nothing new must leave the very same data object,
  // since a write would start another run.
  expect(data()).toBe(before)
})

test('a sent task and a task of a partner keep their ids when they are made to repeat', async () => {
  const [sent, partners] = [write('sent'), write('lecture')]
  linkTaskToCalendar(day, sent)
  plannerStore.applyLinked((draft) => extSet(draft, PARTNER_ITEMS, 'item', { t: partners }))
  await run()
  // A new id would make the sent task look deleted to the link, and would leave the partner's item
  // pointing at nothing.
  for (const id of [sent, partners])
    plannerStore.createRepeat(day, id, { freq: 'weekly', on: [1], start: day }, [day], day)
  await runUntilDeleted()
  expect([
    plannerStore
      .getState()
      .day(day)
      .tasks.map(({ id }) => id),
    titles(),
  ]).toEqual([[sent, partners], ['sent']])
})

for (const seed of [1, 2, 3, 4, 5, 6])
  test(`edits on both sides, failures, late answers and other planners come to rest (seed ${seed})`, async () => {
    // A multiplicative generator, so a failing seed can be replayed. Seed 1 starts at 7919; the
    // first draw makes the state 7919 * 48271 = 382258049 and returns about 0.178.
    let state = seed * 7919
    const chance = () => (state = (state * 48271) % 2147483647) / 2147483647
    // An empty collection gives undefined but still uses up one draw.
    const pick = <Item>(items: Iterable<Item>): Item | undefined => {
      const all = [...items]
      return all[Math.floor(chance() * all.length)]
    }
    // Links are gone through in the order of their ids, so those follow from the seed as well.
    vi.spyOn(crypto, 'getRandomValues').mockImplementation((bytes) => (bytes as Uint8Array).map(() => chance() * 256))
    const anyDay = () => addDaysToKey(day, Math.floor(chance() * 10))
    /** Every text is written once. It is owed until the person who sees it replaces or deletes it. */
    const owed = new Set<string>()
    let count = 0
    const word = (replaced?: string) => {
      if (replaced) owed.delete(replaced)
      owed.add(`w${++count}`)
      return `w${count}`
    }
    const lost = new Set<string | undefined>()
    const agreed = new Set<string>()
    // Collected at every change of the store, whichever planner is open, so a text counts as
    // logged even if its entry is gone at the end.
    const stop = plannerStore.subscribe((planner) => calendarLog(planner.data).forEach((entry) => lost.add(entry.lost)))

    const onTask = (edit: (id: string, on: string, text: string) => void) => () => {
      // Without linked tasks both names are undefined and the step does nothing.
      const [id, task] = pick(linkedTasks(data())) ?? []
      if (id && task) edit(id, task.day, task.text)
    }
    const onEvent = (edit: (eid: string, title: string) => void) => () => {
      const event = pick(calendar.stored.values())
      if (event) edit(event.eid, event.title)
    }
    const inPlanner = [
      () => {
        const on = anyDay()
        if (plannerStore.getState().dataOf === book) linkTaskToCalendar(on, write(word(), on))
      },
      onTask((id, on, text) => plannerStore.setTaskText(on, id, word(text))),
      onTask((id, on, text) => plannerStore.setTaskText(on, id, word(text))),
      onTask((id, on) => plannerStore.setMark(on, id, 1)),
      onTask((id, on, text) => {
        owed.delete(text)
        // Deleting a sent task is the wish to have its event gone, whatever that says by now.
        for (const { mark, title } of calendar.stored.values()) if (mark?.endsWith(id)) owed.delete(title)
        plannerStore.deleteTask(on, id)
      }),
      () => plannerStore.activate(chance() < 0.3 ? otherBook : book),
      async () => {
        const question = pick(deviceCalendarStore.getState().askDelete)
        if (!question) return
        const yes = chance() < 0.5
        // Remembers the consent, because an event that did not come from the planner may be
        // removed only after a yes.
        if (yes) agreed.add(question.eid)
        if (yes) owed.delete(calendar.stored.get(question.eid)?.title ?? '')
        await answerDeleteAsk(question.link, yes)
      },
    ]
    // Tells whether an event made from a task has lost that task in the open planner. While the
    // other planner is open this holds for the marked events of the first one as well.
    const isOrphan = (eid: string) => {
      const id = calendar.stored.get(eid)!.mark?.split(':')[1]
      return id !== undefined && !linkedTasks(data()).has(id)
    }
    const inCalendar = [
      () => calendar.add(word(), anyDay(), { calendar: pick(['home', 'work'])!, hasAlarm: chance() < 0.3 }),
      onEvent((eid, title) => isOrphan(eid) || calendar.edit(eid, { title: word(title) })),
      onEvent((eid) => calendar.edit(eid, { day: anyDay(), time: '9:00' })),
      onEvent((eid) => chance() < 0.2 && calendar.repeat(eid, [addDaysToKey(day, 20 + (++count % 100))])),
      onEvent((eid, title) => {
        owed.delete(title)
        calendar.delete(eid)
      }),
    ]
    calendar.failsRead = () => chance() < 0.1
    calendar.failsOp = () => chance() < 0.2
    // In four of ten calls a planner edit, even a switch of planner, happens while the device is
    // answering.
    calendar.late = () => chance() < 0.4 && pick(inPlanner)!()
    for (let step = 0; step < 300; step++) {
      await pick(chance() < 0.5 ? inPlanner : inCalendar)!()
      // Sometimes a second run starts while the first is under way, and sometimes the clock jumps
      // past the minute that a deletion needs.
      if (chance() < 0.5)
        await Promise.all([run(chance() < 0.2 ? 61_000 : 1000), chance() < 0.2 && Promise.resolve().then(() => run())])
    }

    // From here on nothing fails or comes late, so the following rounds can settle what is still
    // open.
    calendar.failsRead = calendar.failsOp = calendar.late = () => false
    await plannerStore.activate(book)
    for (let round = 0; round < 3; round++) await runUntilDeleted()
    stop()
    const [atRest, applied] = [data(), calendar.applied.length]
    await run(61_000)
    // At rest means that one more run neither replaces the planner's data nor applies anything to
    // the device.
    expect(data()).toBe(atRest)
    expect(calendar.applied).toHaveLength(applied)

    const tasks = linkedTasks(atRest)
    // An event made from a task is found by its mark. An imported one is found by its uid, with
    // the occurrence added after a bar if it has one.
    const eventsOf = ({ key, own }: CalendarLink) =>
      [...calendar.stored.values()].filter(({ mark, uid, occ }) =>
        own ? key === mark : key === `u:${uid}${occ ? `|${occ}` : ''}`,
      )
    const live = [...calendarLinks(atRest).values()].filter(({ st }) => st === 'on')
    // Without a live link the loop below would pass with nothing compared.
    expect(live.length).toBeGreaterThan(0)
    for (const ofCalendar of groupBy(live, ({ src }) => src).values()) {
      // One that has lost half of its events is not believed, and keeps their tasks.
      const doubtful = ofCalendar.filter((link) => !eventsOf(link).length).length * 2 >= Math.max(ofCalendar.length, 3)
      // With 4 links and 2 events gone, 2 * 2 reaches 4 and the calendar is doubtful, so links
      // without events are skipped. With 2 links and 1 gone, 2 stays below the minimum of 3 and
      // both are checked.
      for (const link of ofCalendar.filter((one) => !one.rep && (!doubtful || eventsOf(one).length))) {
        const task = tasks.get(link.id)
        expect(eventsOf(link).map(({ title, day: on }) => [title, on])).toEqual([[task?.text, task?.day]])
      }
    }
    // An owed text may end up in an event, in a task or in the log, but not nowhere.
    const kept = new Set([...titles(), ...Array.from(tasks.values(), ({ text }) => text), ...lost])
    expect([...owed].filter((text) => !kept.has(text))).toEqual([])
    // Events without a mark were made in the calendar, so each removal of one needs a recorded
    // yes.
    expect(calendar.removed.filter(({ mark, eid }) => !mark && !agreed.has(eid))).toEqual([])
    // The other planner was opened now and then while runs were under way, and nothing of the
    // first may have been written into it.
    await plannerStore.activate(otherBook)
    expect([data().days, data().ext.callink]).toEqual([{}, undefined])
  })
