// What a person does in a planner of every kind of record, one row for each action, for tests of undo.
import { encodeStrokes } from '../../core/ink/codec.ts'
import { listInsertPages } from '../../core/inserts/pages.ts'
import type { ExtRecord } from '../../core/records/types.ts'
import { standardClock } from '../../core/timetable/clock.ts'
import { startStroke } from '../../core/timetable/strokes.ts'
import { everyKindPlanner } from '../../../tests/every-kind.ts'
import type { PlannerStore } from '../planner-store.ts'

/**
 * The planner is built around this day, and the other days follow it within the same week, except
 * later. Some rows write their dates by hand, such as the month in runMonthPlanOp and the target
 * of redate, so moving this day means moving those too.
 */
const monday = '2026-03-02'
/**
 * Names and dates pair up by position alone, so inserting a day in one list without the other
 * shifts all that follow. The last one falls exactly a week after thursday, which lets a row name
 * two days a weekly rhythm apart.
 */
const [tuesday, wednesday, thursday, friday, saturday, later] = [
  '2026-03-03',
  '2026-03-04',
  '2026-03-05',
  '2026-03-06',
  '2026-03-07',
  '2026-03-12',
]
/**
 * Built once when the module loads and exported, because the rows look up pages, tasks and records
 * that this planner holds. A store filled with something else makes the lookups fail.
 */
export const everyKind = everyKindPlanner(monday)
/**
 * The grouped actions, such as those of inserts, diary and pads, take this id as their first
 * argument. Nearly all of the actions directly on the store do without it; setDayLink is an
 * exception.
 */
const book = everyKind.entry.id

/** The planner of every kind is open in the store. */
export function openedIn(store: PlannerStore) {
  // A function and not a value: an edit puts a new planner in the store, and a row that edits
  // twice has to read what its first edit left behind.
  const data = () => store.getState().data
  // Finds a task by its place in the day's array, not by the line it stands on. With at = 1 it
  // gives the id of the second task; a day with fewer tasks throws here, before the action runs.
  const task = (day: string, at = 0) => store.getState().day(day).tasks[at]!.id
  // The first page of the kind, in the order in which the pages are listed. The assertion hides a
  // missing kind from the compiler, so it shows up as a TypeError in whoever reads the id.
  const page = (kind: string) => listInsertPages(data()).find(({ item }) => item.k === kind)!
  // Describes a page that is already there: its id, its kind and the day it hangs on. The position
  // is fixed to "after" and not read from the item, so a planner with pages placed otherwise would
  // not be described truly.
  const target = (kind: string) => {
    const { id, item } = page(kind)
    return { k: kind, at: item.at as string, pos: 'after' as const, page: id }
  }
  // Looks through the extension records by namespace and then by id, and gives the first match.
  // The pattern tests the namespace, while wanted tests the record itself. A record with the id
  // "keep" is passed over whatever its namespace.
  const record = (ns: RegExp, wanted: (item: ExtRecord) => boolean = () => true) => {
    // The search reads the present planner on each call, so records that an earlier edit in the
    // same row has added can be found as well. When several match, their order in the object
    // decides.
    for (const [name, records] of Object.entries(data().ext))
      for (const [id, item] of Object.entries(records))
        if (ns.test(name) && id !== 'keep' && wanted(item)) return { ns: name, id, item }
    // Fails loudly so that a row cannot pass by doing nothing. The message names the pattern only:
    // if a namespace matched but no record satisfied wanted, the text looks the same.
    throw new Error(`no record of ${ns}`)
  }
  // The helpers are closures that do not use "this", so a row can destructure just the ones it
  // needs.
  return { store, data, task, page, target, record }
}
type Opened = ReturnType<typeof openedIn>

/**
 * What the caller passes is spread last and wins over the defaults: { word: 'meal' } replaces the
 * word but keeps pen 1. The cast switches off type checking, so a misspelt field goes unnoticed.
 * Each call fills a fresh array, so strokes share none.
 */
const stroke = (tool: object) =>
  startStroke({ word: 'pen', pen: 1, marker: 'meal', ...tool } as never, standardClock, Array(144).fill(-1), 100)
/**
 * A single point is enough, since the rows for ink move, order and erase whole strokes and do not
 * look at their shape. It is encoded once and shared by each ink record.
 */
const dot = encodeStrokes([{ tool: 'pen', color: '34333A', w: 16, points: [[0, 0]] }])
/**
 * Starts on the day after monday, although createRepeat applies it to a task of monday; the two
 * dates are meant to differ when the row is read.
 */
const rule = { freq: 'weekly', on: [2], start: tuesday } as const
/**
 * The "d:" prefix marks the day in a place, so a bare date would not do here. The const assertion
 * keeps "page" and "d" as literal types, which the location needs to be accepted.
 */
const onPage = (at: string) => ({ at: `d:${at}`, on: 'page', pg: 'd', x: 300, y: 900 }) as const
/**
 * Picks by where the pad lies, "page" unless told otherwise. Pinned pads are left out even if the
 * rest fits, so that pads.pin gets one that pinning can still change.
 */
const pad = ({ record }: Opened, on = 'page') =>
  record(/^pad-/, ({ loc }) => (loc as { on?: string; at: string }).on === on && (loc as { at: string }).at !== 'pin')
const sticker = ({ record }: Opened) => record(/^deco-/)
const photo = ({ record }: Opened) => record(/^dpic-/)
/**
 * The kind is checked as well as the namespace, so a record of another kind under the same prefix
 * is not handed to an action for tasks.
 */
const insertTask = ({ record }: Opened) => record(/^ins-/, ({ k }) => k === 'task')

const note = (store: PlannerStore) => store.getState().day(monday).notes[0]!.id
/**
 * Both strokes of withInk get the same spot and differ by id alone, so they lie on top of each
 * other and their order is a real question.
 */
const ink = (id: string) => ({ id, x: 10, y: 10, strokes: dot })

/**
 * The page id is the box's place without its two-character prefix: "x:abc" gives "abc". The
 * callback receives the page first and the box second, the order in which the box actions take
 * them.
 */
function withBox(opened: Opened, edit: (page: string, box: string) => unknown): unknown {
  const { item, id } = opened.record(/^wbox-/)
  return edit((item.loc as { at: string }).at.slice(2), id)
}

/** Two strokes on a page, the first of which is named "G". */
function withInk({ store, target, page }: Opened, edit: (place: { kind: 'page'; pageId: string }) => unknown): unknown {
  // These are edits of their own and come before the one under test. H is there so that orderInk
  // has a neighbour for G to pass; with G alone there would be nothing to reorder.
  for (const id of ['G', 'H']) store.boxesAndInk.writeInk(book, { page: target('cornell') }, ink(id))
  return edit({ kind: 'page', pageId: page('cornell').id })
}

/** What a person does, by the name of the action. */
export const steps: Readonly<Record<string, (opened: Opened) => unknown>> = {
  // A row that needs something prepared makes that edit itself, so rows do not depend on one
  // another. The void in these recipes drops the value of the assignment, so that the callback
  // returns nothing.
  editDay: ({ store }) => store.editDay(monday, (day) => void (day.comment = '새')),
  editWeek: ({ store }) => store.editWeek(monday, (week) => void (week.review = '새')),
  rateWeek: ({ store }) => store.rateWeek(monday, 2),
  editPrefs: ({ store }) => store.editPrefs((prefs) => void (prefs.defaultTheme = 3)),
  setComment: ({ store }) => store.setComment(monday, '새'),
  setMemo: ({ store }) => store.setMemo(thursday, 0, '새'),
  setMemoTag: ({ store }) => store.setMemoTag(thursday, 0, '새'),
  setDayOff: ({ store }) => store.setDayOff(monday, true),
  setTheme: ({ store }) => store.setTheme(monday, 4),
  setSlots: ({ store }) => store.setSlots(monday, Array(144).fill(2)),
  // Both ids are read before the action is called. Looking up the second one after the first was
  // deleted would find a different task, or none.
  deleteTasks: ({ store, task }) => store.deleteTasks(monday, [task(monday), task(monday, 1)]),
  addTask: ({ store }) => store.addTask(monday, 9),
  duplicateTask: ({ store, task }) => store.duplicateTask(monday, task(monday)),
  setTaskText: ({ store, task }) => store.setTaskText(monday, task(monday), '새'),
  deleteTask: ({ store, task }) => store.deleteTask(monday, task(monday)),
  setTaskFit: ({ store, task }) => store.setTaskFit(monday, task(monday), 'shrink'),
  setReminder: ({ store, task }) => store.setReminder(monday, task(monday), `${monday}T08:00`),
  setCategory: ({ store, task }) => store.setCategory(monday, task(monday), 2),
  setMark: ({ store, task }) => store.setMark(monday, task(monday), 3),
  cycleMark: ({ store, task }) => store.cycleMark(monday, task(monday)),
  postpone: ({ store, task }) => store.postpone(monday, task(monday, 1)),
  carryTo: ({ store, task }) => store.carryTo(monday, task(monday, 1), wednesday),
  setStrike: ({ store, task }) => store.setStrike(monday, task(monday), true),
  setProgress: ({ store, task }) => store.setProgress(monday, task(monday), 30),
  clearProgress: ({ store, task }) => store.clearProgress(monday, task(monday, 1)),
  setDetail: ({ store, task }) => store.setDetail(monday, task(monday), '새'),
  setCarry: ({ store }) => store.setCarry('missed', true),
  setGroupPens: ({ store }) => store.setGroupPens(false),
  moveTasksToDay: ({ store, task }) => store.moveTasksToDay(monday, [task(monday, 1)], friday),
  stepTask: ({ store, task }) => store.stepTask(monday, task(monday), true, 'wrap'),
  moveTasks: ({ store, task }) => {
    // The plan only works out the possible places and changes nothing. The same "wrap" must go to
    // the plan and to the move, or the places would be worked out for one layout and used in
    // another.
    const plan = store.taskReorderPlan(monday, { kind: 'task', id: task(monday) }, 'wrap')!
    // Takes the last place of the plan: with three slots that is index 2. An empty plan would give
    // -1.
    return store.moveTasks(monday, plan, plan.slots.length - 1, 'wrap')
  },
  removeEmptyTaskRow: (opened) => {
    // The line has to be empty before it can be removed, so its task goes first. The first 1 is a
    // place in the array, the next one a line of the day; the row holds only while the second task
    // stands on that line.
    opened.store.deleteTask(monday, opened.task(monday, 1))
    return opened.store.removeEmptyTaskRow(monday, 1, 'wrap')
  },
  paintStroke: ({ store }) => store.paintStroke(monday, stroke({})),
  placeMarker: ({ store }) => store.placeMarker(monday, stroke({ word: 'meal' })),
  addNote: ({ store }) => store.addNote(monday, [90, 95]),
  updateNoteText: ({ store }) => store.updateNoteText(monday, note(store), '새'),
  moveNote: ({ store }) => store.moveNote(monday, note(store), [90, 95]),
  cutNote: ({ store }) => store.cutNote(monday, note(store)),
  pasteNote: ({ store }) => store.pasteNote(monday, [90, 95], '새'),
  removeNote: ({ store }) => store.removeNote(monday, note(store)),
  setSleepNight: ({ store }) => store.setSleepNight(true),
  setStatsHeadline: ({ store }) => store.setStatsHeadline('tasks'),
  setTaskTime: ({ store, task }) => store.setTaskTime(tuesday, task(tuesday), '8:00-9:00'),
  setTlogMemo: ({ store }) => store.setTlogMemo(tuesday, '새'),
  repaintTask: ({ store, task }) => {
    // Changing the category first gives the repaint something to do. The block returns nothing, so
    // a caller that looks at the result sees undefined here.
    store.setCategory(tuesday, task(tuesday), 2)
    store.repaintTask(tuesday, task(tuesday))
  },
  addDDay: ({ store }) => store.addDDay(friday, { title: '시험', date: later }),
  // Takes its id from the library in the preferences. The rows that remove or edit one on a day
  // take theirs from that day's own list, and the two kinds of id should not be mixed up.
  applyDDay: ({ store, data }) => store.applyDDay(data().prefs.ddays[0]!.id, friday),
  removeDDay: ({ store }) => store.removeDDay(store.getState().day(monday).ddays[0]!.id, monday),
  editDDay: ({ store }) => store.editDDay(store.getState().day(monday).ddays[0]!.id, monday, { title: '새' }),
  copyPreviousDDays: ({ store }) => store.copyPreviousDDays(tuesday),
  setDDayWorkdays: ({ store }) => store.setDDayWorkdays(store.getState().day(monday).ddays[0]!.id, monday, true),
  addLibraryDDay: ({ store }) => store.addLibraryDDay('시험', later),
  editLibraryDDay: ({ store, data }) => store.editLibraryDDay(data().prefs.ddays[0]!.id, { title: '새' }),
  removeLibraryDDay: ({ store, data }) => store.removeLibraryDDay(data().prefs.ddays[0]!.id),
  addCategory: ({ store }) => store.addCategory('새', 'AABBCC'),
  updateCategory: ({ store }) => store.updateCategory(1, { name: '새' }),
  editPen: ({ store }) => store.editPen(1, { hex: 'AABBCC' }, 'all'),
  removeCategory: ({ store }) => store.removeCategory(2),
  moveCategories: ({ store }) => store.moveCategories([3], 0),
  setMottoText: ({ store }) => store.setMottoText('새'),
  setDefaultTheme: ({ store }) => store.setDefaultTheme(5),
  createRepeat: ({ store, task }) => store.createRepeat(monday, task(monday), rule, [], monday),
  // Anchored at both ends, so only the namespace of exactly this name matches. Patterns such as
  // /^pad-/ are open at the end, because there the rest of the name varies.
  updateRepeat: ({ store, record }) => store.updateRepeat(record(/^rtask$/).id, { text: '새' }, monday, [thursday]),
  stopRepeat: ({ store, record }) => store.stopRepeat(record(/^rtask$/).id, monday),
  deleteOccurrence: ({ store, task }) => store.deleteOccurrence(thursday, task(thursday), true, monday),
  strikeOccurrence: ({ store, task }) => store.strikeOccurrence(thursday, task(thursday), 'all', monday),
  answerOccurrenceEdit: ({ store, task }) => {
    // There has to be an edit before it can be answered. The second lookup still finds the same
    // task, since changing its words leaves its place in the day alone.
    store.setTaskText(thursday, task(thursday), '새')
    return store.answerOccurrenceEdit(thursday, task(thursday), 'all', monday, [later])
  },
  redate: ({ store }) => store.redate(monday, '2026-03-01'),
  swapPage: ({ store }) => store.swapPage(monday, 'cornell'),
  restoreDay: ({ store }) => store.restoreDay(saturday),
  setDayShown: ({ store }) => store.setDayShown(later, true),
  skipDay: ({ store }) => store.skipDay(monday),
  // The month is spelled out and must be the one that monday lies in. The row after it ticks the
  // goal with the same index.
  runMonthPlanOp: ({ store }) => store.runMonthPlanOp('2026-03', { k: 'goal', i: 1, text: '새' }),
  tickMonthPlan: ({ store }) => store.tickMonthPlan('2026-03', { k: 'goalDone', i: 1 }),
  setHabitRowShown: ({ store }) => store.setHabitRowShown(false),
  addTaskToDay: ({ store }) => store.addTaskToDay(friday, '새'),
  setDayLink: ({ store }) => store.setDayLink(book, monday, 'daily', 0, '새'),

  'inserts.writeField': ({ store, target }) => store.inserts.writeField(book, target('cornell'), 'text', '새'),
  'inserts.writeAlign': ({ store, target }) => store.inserts.writeAlign(book, target('diary'), 'text', 'c'),
  'inserts.writeTask': ({ store, target }) => store.inserts.writeTask(book, target('todo'), 3, '새'),
  'inserts.cycleTaskMark': (opened) =>
    opened.store.inserts.cycleTaskMark(book, insertTask(opened).ns, insertTask(opened).id),
  'inserts.setTaskMark': (opened) =>
    opened.store.inserts.setTaskMark(book, insertTask(opened).ns, insertTask(opened).id, 1),
  'inserts.taskProgress': (opened) =>
    opened.store.inserts.taskProgress(book, insertTask(opened).ns, insertTask(opened).id, 40),
  'inserts.setInsertTaskDue': (opened) =>
    opened.store.inserts.setInsertTaskDue(book, insertTask(opened).ns, insertTask(opened).id, later),
  'inserts.clearLedgerRow': ({ store, page }) => store.inserts.clearLedgerRow(book, page('ledger').id, 0),
  'inserts.setLedgerKind': ({ store, target }) => store.inserts.setLedgerKind(book, target('ledger'), 0, 'i'),
  'inserts.paintLedgerRows': ({ store, target }) =>
    store.inserts.paintLedgerRows(book, target('ledger'), [0, 1], 'pen', '2'),
  'inserts.setLedgerNoSpend': ({ store, target }) => store.inserts.setLedgerNoSpend(book, target('ledger'), true),
  'inserts.clearLedgerNoSpend': ({ store, target, page }) => {
    // Sets the mark first, so that there is one to clear.
    store.inserts.setLedgerNoSpend(book, target('ledger'), true)
    // An edit of another subject in between makes its step the newest. Steps join only with the
    // newest one, so the clearing cannot fold straight into the step that set the mark and cancel
    // it out.
    store.setComment(monday, '새')
    // Clearing takes a list of page ids, where setting took a whole target.
    store.inserts.clearLedgerNoSpend(book, [page('ledger').id])
  },
  'inserts.quickLedgerRow': ({ store, target }) =>
    store.inserts.quickLedgerRow(book, target('ledger'), { li4: '새', la4: '10' }),
  'inserts.moveLedgerRow': ({ store, page }) =>
    store.inserts.moveLedgerRow(book, page('ledger').id, { li0: null, li5: '새' }),
  'inserts.saveLedgerOrder': ({ store }) => store.inserts.saveLedgerOrder(book, { k: 'so', ids: ['a'] }),
  'inserts.saveLedgerSub': ({ store }) => store.inserts.saveLedgerSub(book, 'NEW', { k: 'sub', name: '새', amt: 100 }),
  'inserts.saveLedgerRec': ({ store }) => store.inserts.saveLedgerRec(book, 'm-2026-03', { k: 'lm', next: '새' }),
  'inserts.deleteLedgerSub': ({ store, record }) =>
    store.inserts.deleteLedgerSub(book, record(/^lgr$/, ({ k }) => k === 'sub').id),
  'inserts.saveLedgerCfg': ({ store }) => store.inserts.saveLedgerCfg(book, { wb: 1 }),
  'inserts.sendToDay': ({ store }) => store.inserts.sendToDay(book, friday, '새'),
  'inserts.moveTask': ({ store, task }) => store.inserts.moveTask(book, monday, task(monday, 1), friday),
  'inserts.deletePage': ({ store, page }) => store.inserts.deletePage(book, page('diary').id),
  'inserts.addOne': ({ store }) => store.inserts.addOne(book, friday, 'cornell'),
  'inserts.setShown': ({ store }) => store.inserts.setShown(book, later, true),

  'diary.setMods': ({ store, target }) => store.diary.setMods(book, target('diary'), ['cm']),
  'diary.setBookMods': ({ store, target }) => store.diary.setBookMods(book, target('diary'), ['cm']),
  'diary.pickDDay': ({ store, target, data }) => store.diary.pickDDay(book, target('diary'), data().prefs.ddays[0]!.id),
  'diary.setTwoPages': ({ store, target }) => store.diary.setTwoPages(book, target('diary'), false),
  'diary.weekDiary': ({ store }) => store.diary.weekDiary(book, { day: monday, field: 'mood', value: 'calm' }),
  'diary.addPhoto': ({ store, target, record }) => {
    // The picture's own id stands in the namespace, not in the record: "dimg-abc" gives "abc" once
    // the five characters of the prefix are cut off.
    const { ns, item } = record(/^dimg-/)
    const picture = { ...item, id: ns.slice(5) } as never
    // The crop is borrowed from a photo that is already there. The cast holds only because photo
    // reads nothing but record; if it came to use another helper, this would fail at run time
    // without a type error.
    const place = { x: 500, y: 500, w: 200, h: 200, cr: photo({ record } as Opened).item.cr as never }
    return store.diary.addPhoto(book, target('diary'), picture, place)
  },
  'diary.patchPhoto': (opened) =>
    opened.store.diary.patchPhoto(book, photo(opened).ns, photo(opened).id, { x: 9 }, 'photoMove'),
  'diary.removePhoto': (opened) => opened.store.diary.removePhoto(book, photo(opened).ns, photo(opened).id),
  'diary.orderPhoto': (opened) => {
    // Found before another photo is added, so that the one to be moved is certainly an old one and
    // not the newcomer.
    const { ns, id } = photo(opened)
    // Runs the other row for its effect, to give the old photo something to come in front of.
    // Reading steps inside its own definition works because this body runs only after the table is
    // complete.
    steps['diary.addPhoto']!(opened)
    return opened.store.diary.orderPhoto(book, ns, id, 'front')
  },

  'bookmarks.toggle': ({ store }) => store.bookmarks.toggle(book, `d:${friday}`, 'NEW'),
  'bookmarks.remove': ({ store, record }) => store.bookmarks.remove(book, record(/^bmk$/).id),
  'bookmarks.rename': ({ store, record }) => store.bookmarks.rename(book, record(/^bmk$/).id, '새'),
  'bookmarks.recolor': ({ store, record }) => store.bookmarks.recolor(book, record(/^bmk$/).id, 3),
  'bookmarks.step': ({ store, record }) => {
    // Adds a second bookmark, as moving by one place needs a neighbour. Because it is a toggle,
    // this relies on friday having no bookmark yet.
    store.bookmarks.toggle(book, `d:${friday}`, 'NEW')
    return store.bookmarks.step(book, record(/^bmk$/).id, 1)
  },
  'bookmarks.reorder': ({ store }) => {
    // Here the places are plain indexes, so index 1 must exist before anything can move there.
    store.bookmarks.toggle(book, `d:${friday}`, 'NEW')
    return store.bookmarks.reorder(book, 0, 1)
  },
  'monthEvents.event': ({ store }) => store.monthEvents.event(book, { text: '새', s: friday }),

  'boxesAndInk.writeBox': ({ store, target }) =>
    store.boxesAndInk.writeBox(book, { page: target('cornell') } as never, 'BOX', '새', {
      make: { x: 90, y: 700, w: 300 } as never,
    }),
  'boxesAndInk.placeBox': (opened) =>
    withBox(opened, (id, box) =>
      opened.store.boxesAndInk.placeBox(book, id, box, { x: 9, y: 700, w: 300 } as never, 'move'),
    ),
  'boxesAndInk.alignBox': (opened) =>
    withBox(opened, (id, box) => opened.store.boxesAndInk.alignBox(book, id, box, 'c')),
  'boxesAndInk.removeBox': (opened) => withBox(opened, (id, box) => opened.store.boxesAndInk.removeBox(book, id, box)),
  'boxesAndInk.orderBox': (opened) =>
    withBox(
      opened,
      (id, box) =>
        opened.store.boxesAndInk.orderBox(book, id, box, 1) || opened.store.boxesAndInk.orderBox(book, id, box, -1),
    ),
  'boxesAndInk.writeInk': ({ store, target }) =>
    store.boxesAndInk.writeInk(book, { page: target('cornell') }, ink('G')),
  'boxesAndInk.eraseInk': (opened) =>
    withInk(opened, (place) => opened.store.boxesAndInk.eraseInk(book, place, [{ id: 'G', strokes: null }])),
  'boxesAndInk.placeInk': (opened) =>
    withInk(opened, (place) => opened.store.boxesAndInk.placeInk(book, place, 'G', { x: 90, y: 90 }, 'move')),
  'boxesAndInk.removeInk': (opened) => withInk(opened, (place) => opened.store.boxesAndInk.removeInk(book, place, 'G')),
  'boxesAndInk.orderInk': (opened) =>
    withInk(opened, (place) => opened.store.boxesAndInk.orderInk(book, place, 'G', 1)),

  'pads.create': ({ store }) => store.pads.create(book, { loc: onPage(friday), text: '새' }),
  'pads.createDeco': ({ store }) => store.pads.createDeco(book, { loc: onPage(friday), k: 'base/star' }),
  'pads.move': (opened) => opened.store.pads.move(book, pad(opened).ns, pad(opened).id, onPage(friday)),
  'pads.pin': (opened) => opened.store.pads.pin(book, pad(opened, 'desk').ns, pad(opened, 'desk').id, 'pin'),
  'pads.change': (opened) => opened.store.pads.change(book, pad(opened).ns, pad(opened).id, { sz: 'l' }),
  'pads.align': (opened) => opened.store.pads.align(book, pad(opened).ns, pad(opened).id, 'c'),
  'pads.textSize': (opened) => opened.store.pads.textSize(book, pad(opened).ns, pad(opened).id, 'l'),
  'pads.remove': (opened) => opened.store.pads.remove(book, pad(opened).ns, pad(opened).id),
  'pads.moveDeco': (opened) =>
    opened.store.pads.moveDeco(book, sticker(opened).ns, sticker(opened).id, { loc: onPage(friday) }),
  'pads.changeDeco': (opened) => opened.store.pads.changeDeco(book, sticker(opened).ns, sticker(opened).id, { r: 45 }),
  'pads.removeDeco': (opened) => opened.store.pads.removeDeco(book, sticker(opened).ns, sticker(opened).id),
  'pads.endWriting': (opened) => {
    // The record as it stands is passed as last, beside the new words, so the action can tell what
    // the writing changed. One lookup serves for all three values, which keeps them from the same
    // pad.
    const { ns, id, item } = pad(opened)
    return opened.store.pads.endWriting(book, { ns, id, last: item, text: '새' }, { scope: 'pad' })
  },
  'pads.toTasks': (opened) => opened.store.pads.toTasks(book, pad(opened).ns, pad(opened).id, friday),
  'pads.fromTask': ({ store, task }) => store.pads.fromTask(book, monday, task(monday, 1)),
}

/** These leave no step of their own, or are no edits. */
export const others =
  /^(get|asSeen$|set(BeforeSave|EditingDDay|InSyncGroup|TypingScope|LatePull)|subscribe|push|dismiss|addToNotice|load$|keepRebuilt|hold|write|before|leave|use|show|schedule|save(Now|Without)|is|activate|(create|update|delete|edit|peek)Book$|add(Sample|Demo)Book|seed|settled|with|note|last|forget|changesPlanner$|materialize|apply(Linked)|sync|edit$|step(Edit|Scoped|Cleanup|WithCross)|undo|redo|retract|newestStep|nextPlace|hasStep|atSnapshot|picked|clearHistory|in(History|Run)|begin|end(History|Run)|tellOf|on|addCross|pending|drop|cleanup|moveUp|taskReorderPlan|trimComment|takeMemos|noteLink|inserts\.(trim|compact)|diary\.clear|pads\.(applyDesk|gather))/
