/*
 * Page work is recorded as a journal entry, then undone or redone on planner data that was often
 * edited in between. Most tests follow one path: `written` builds the data, `step` makes an edit
 * and sends its entry through the journal's JSON text, a `since` edit plays later work, and
 * `applyEntry` goes back or forth. Their expectations name both what returns and what stays, with
 * `kept` telling whether later writing was left in place. Others check the order, limits and
 * reading of the journal itself, and the sentences that are shown before a move or skip. The fixed
 * book, days and time are shared, so dates in the expected texts depend on them.
 */
import { expect, test } from 'vitest'
import { ddayCopyId, occurrenceTaskId } from '../base/ids.ts'
import { produce } from '../base/produce.ts'
import { readBookmarks } from '../bookmarks/bookmarks.ts'
import { stampOfDay } from '../calendar/local-dates.ts'
import { deleteTaskIn, editDayRecord } from '../edits/day.ts'
import { redateDay } from '../edits/redate.ts'
import { makeRepeatFromTask, placeRepeatsOnDay } from '../edits/repeats.ts'
import { daySummary, restoreDayIn, skipDayIn } from '../edits/skip.ts'
import { swapDayPage } from '../edits/swap.ts'
import { inkNamespaceOf } from '../inserts/attachments.ts'
import { deleteInsertPage, insertPagesAt } from '../inserts/pages.ts'
import { recordsOnPage } from '../inserts/things.ts'
import { explainRedateCell, redateCellActions, redateCells } from '../page-work/calendar.ts'
import { daySummaryText, moveConfirmLines, recentRowText, swapQuestion } from '../page-work/sentences.ts'
import { isDayHidden } from '../page-plan/hidden-days.ts'
import { extPatch, extRecord, extRemove, extSet } from '../records/ext-bag.ts'
import { emptyPlannerData } from '../records/planner.ts'
import type { PlannerData, PlannerDraft } from '../records/types.ts'
import { timeLogEntryOf } from '../time-log/time-log.ts'
import { applyEntry } from './apply.ts'
import { diffBookData, type JournalOp, makeEntry, type RedateJournalEntry } from './entry.ts'
import { addEntry, emptyJournal, journalRows, readJournal, setEntryState, withoutLarge } from './journal.ts'

/**
 * The id is in upper case already, as `emptyJournal` makes it, and the days used for page work all
 * lie within start and end.
 */
const book = { start: '2026-03-02', end: '2026-03-31', id: '0F8FAD5B-D9CB-469F-A165-70867728950E' }
const UUID = '11111111-D9CB-469F-A165-70867728950E'
/**
 * 4 March 2026 is a Wednesday and 7 March a Saturday, which matters to the weekly rules below.
 */
const [FROM, TO, LATER] = ['2026-03-04', '2026-03-07', '2026-03-20']
const NOW = '2026-03-04T09:00:00Z'

/**
 * The result is unknown so that an arrow may end in a push or an assignment; what counts is the
 * change to the draft.
 */
type Edit = (data: PlannerDraft) => unknown
/**
 * The row is taken from the count before the push: a first task stands on row 0, a second on 2, a
 * third on 4. The expected lines such as `B0@2` rest on this.
 */
const add = (data: PlannerDraft, day: string, id: string) =>
  editDayRecord(data, day, ({ tasks }) => tasks.push({ id, text: id, mark: 0, row: tasks.length * 2 }))
/**
 * `more` runs last, so a test can change or remove what the common fixture has just set.
 */
const written = (more: Edit = () => {}) =>
  produce(emptyPlannerData() as PlannerData, (data) => {
    for (const id of ['A', 'B']) add(data, FROM, id)
    data.days[FROM]!.comment = '맑음'
    extSet(data, 'links', FROM, { links: [{ u: 'example.com' }] })
    extSet(data, 'ins-2026-03', 'PAGE', { k: 'note', at: `d:${FROM}`, pos: 'after', t: NOW, text: '노트' })
    // The pad hangs on the inserted page through `i:PAGE` and not on the day, so it has to follow
    // whatever happens to that page.
    extSet(data, 'pad-2026-03', 'PAD', { loc: { at: 'i:PAGE', on: 'page', pg: 'i', x: 9, y: 9 }, text: '', t: NOW })
    more(data)
  })
const move: Edit = (data) => redateDay(data, book, FROM, TO, () => 'made')

/** The entry goes through its file, as it does between two starts. */
function step(op: JournalOp, before: PlannerData, edit: Edit) {
  // `before` has to stay as it was, as `makeEntry` finds the changed records by comparing the two
  // states.
  const after = produce(before, edit)
  // `makeEntry` gives null when nothing differs, so the edit must change something. The op is only
  // what the caller says, and has to fit the edit.
  const made = makeEntry({ op, from: FROM, to: TO }, before, after, 'E', NOW)!
  const text = JSON.stringify({ ...emptyJournal(book.id), entries: [made] })
  // `readJournal` answers any flaw with an empty journal, so an entry that fails its checks would
  // be undefined here.
  return { after, entry: readJournal(text, book.id).entries[0]! }
}
/**
 * With `undo` true the step is taken back, with false it is done again. A refusal throws its
 * outcome as the message, so a failing test names the reason.
 */
function applied(data: PlannerData, entry: RedateJournalEntry, undo: boolean) {
  const result = applyEntry(data, entry, undo)
  if (result.outcome !== 'changed') throw new Error(result.outcome)
  return result
}
/**
 * One text for each of the three days, in the order FROM, TO, LATER: `B1@2` is task B with mark 1
 * on row 2. A day without a record and one without tasks both give an empty text.
 */
const lines = (data: PlannerData) =>
  [FROM, TO, LATER].map(
    (day) => data.days[day]?.tasks.map(({ text, mark, row }) => `${text}${mark}@${row}`).join() ?? '',
  )

// `diffBookData` compares days by their text and other records by value, so two empty lists mean
// that the round trip lost and added nothing.
test('a move is undone and redone whole, and once', () => {
  const before = written()
  const { after, entry } = step('redate', before, move)
  const undone = applied(after, entry, true)
  expect([diffBookData(before, undone.data), undone.kept]).toEqual([{ days: [], ext: [] }, false])
  expect(diffBookData(after, applied(undone.data, entry, false).data)).toEqual({ days: [], ext: [] })
  expect(applyEntry(undone.data, entry, true).outcome).toBe('already')
})

// The three texts are the days after the undo. In the second case C was added as the third task of
// the new day, so it gets row 4, and it still has that row when A and B have left.
test.each<[string, Edit, string[], kept: boolean]>([
  [
    'a ticked task keeps its mark and line',
    (data) => (data.days[TO]!.tasks[1]!.mark = 1),
    ['A0@0,B1@2', '', ''],
    false,
  ],
  ['a new task stays on the new day', (data) => add(data, TO, 'C'), ['A0@0,B0@2', 'C0@4', ''], true],
  ['a deleted task stays deleted', (data) => deleteTaskIn(data, TO, 'B'), ['A0@0', '', ''], false],
  [
    'a task that moved on stands once',
    (data) => [deleteTaskIn(data, TO, 'B'), add(data, LATER, 'B')],
    ['A0@0', '', 'B0@0'],
    false,
  ],
])('when a move is undone, %s', (_, since, ...expected) => {
  // `since` works on the moved state. The rest parameter holds the lines and `kept` together, in
  // the same shape as the result.
  const { after, entry } = step('redate', written(), move)
  const { data, kept } = applied(produce(after, since), entry, true)
  expect([lines(data), kept]).toEqual(expected)
})

test('when a move is undone, a repeated task that was ticked goes back once, as it is by now', () => {
  // The rule names all seven weekdays, so both FROM and TO are days of the repeat and a second
  // copy could appear on either. The mark was 1 at the move and 2 afterwards; the one A that
  // returns has the 2.
  const before = written((data) => {
    makeRepeatFromTask(data, FROM, 'A', { freq: 'weekly', on: [1, 2, 3, 4, 5, 6, 7], start: FROM }, 'now', UUID)
    data.days[FROM]!.tasks[0]!.mark = 1
  })
  const { after, entry } = step('redate', before, move)
  const since = produce(after, (data) => void (data.days[TO]!.tasks[0]!.mark = 2))
  expect(lines(applied(since, entry, true).data)).toEqual(['A2@0,B0@2', '', ''])
})

test('an empty page that comes back from a written day tells of no writing since', () => {
  // FROM has no writing here and C stood on TO before the step, so C must not count as something
  // written since.
  const { after, entry } = step(
    'redate',
    produce(emptyPlannerData() as PlannerData, (data) => add(data, TO, 'C')),
    move,
  )
  expect(applied(after, entry, true).kept).toBe(false)
})

/** What stands on the inserted pages of a day, with the words that hang on them. */
const pagesOn = (data: PlannerData, day: string) =>
  insertPagesAt(data, `d:${day}`).map(({ id, item: { k: _k, at: _at, pos: _pos, t: _t, r: _r, ...fields } }) => [
    fields,
    ...recordsOnPage(data, id).map((thing) => thing.id),
  ])
const ledger = { k: 'ledger', pos: 'after', r: UUID, t: NOW, li0: '점심', la0: '9,000' }
/**
 * The box and its ink share one place, by default the ledger page. The ink's namespace is worked
 * out from that place, and its id is the box's id with ` ink` added.
 */
const onLedger = (data: PlannerDraft, id: string, at = 'i:LEDGER') => {
  extSet(data, 'wbox-2026-03', id, { loc: { at, pg: 'i', x: 0, y: 0 }, text: id })
  extSet(data, inkNamespaceOf(at), `${id} ink`, { loc: { at, pg: 'i', x: 0, y: 0 }, st: 'x' })
}
/**
 * The page is reached by its id, which the move leaves as it is, so the same edit works wherever
 * the page lies.
 */
const write =
  (fields: object): Edit =>
  (data) =>
    Object.assign(data.ext['ins-2026-03']!.LEDGER!, fields)
const first = { li0: '점심', la0: '9,000' }

// `back` is what FROM shows after the undo and `stays` what TO still shows. New fields `li1` and
// `la1` form a line of their own and stay, while a changed `la0` belongs to a line that was moved
// and goes back with its new value.
test.each<[string, Edit, back: unknown[], stays: unknown[]]>([
  ['nothing', () => {}, [[first, 'old', 'old ink']], []],
  [
    'a new line',
    write({ li1: '저녁', la1: '18,000' }),
    [[first, 'old', 'old ink']],
    [[{ li1: '저녁', la1: '18,000' }]],
  ],
  [
    'another amount',
    write({ la0: '9,500', lc0: '식비' }),
    [[{ li0: '점심', la0: '9,500', lc0: '식비' }, 'old', 'old ink']],
    [],
  ],
  ['a box and ink', (data) => onLedger(data, 'new'), [[first, 'old', 'old ink']], [[{}, 'new', 'new ink']]],
  ['its first box and ink', (data) => onLedger(data, 'new'), [[first]], [[{}, 'new', 'new ink']]],
])('an inserted page that goes back with its day leaves behind what it got since: %s', (_, since, back, stays) => {
  const before = written((data) => {
    // Without the note page the ledger is the only inserted page, so `pagesOn` lists nothing else.
    extRemove(data, 'ins-2026-03', 'PAGE')
    extSet(data, 'ins-2026-03', 'LEDGER', { ...ledger, at: `d:${FROM}` })
    // The expected result decides the fixture: joined to a text, `back` contains `old` only in the
    // cases where a box and ink hung on the ledger before the move. In the last case the new box
    // is the first one.
    if (String(back).includes('old')) onLedger(data, 'old')
  })
  const { after, entry } = step('redate', before, move)
  const { data, kept } = applied(produce(after, since), entry, true)
  // Something is reported as kept exactly when `stays` is not empty.
  expect([pagesOn(data, FROM), pagesOn(data, TO), kept]).toEqual([back, stays, stays.length > 0])
  // Where the page would lie beside what stayed, it is not moved again.
  expect(applyEntry(data, entry, false).outcome).toBe(stays.length ? 'occupied' : 'changed')
})

test('texts that were written on since are parted at their lines, and a pad that was pushed aside goes back', () => {
  const pad = { loc: { at: `d:${FROM}`, on: 'page', pg: 'd', x: 1, y: 1 }, text: '', t: NOW }
  const before = written((data) => {
    data.ext['ins-2026-03']!.PAGE!.text = '세수\n아침\n점심'
    extSet(data, 'pad-2026-03', 'MOVED', pad)
  })
  const { after, entry } = step('redate', before, move)
  const since: Edit = (data) => {
    // Against the old text, 세수 was struck out, 아침 and 점심 remain, and 간식, the blank line and 저녁 are
    // new. So 아침 and 점심 go back, the new lines stay on TO, and 세수 is not brought back by the undo.
    data.ext['ins-2026-03']!.PAGE!.text = '아침\n간식\n점심\n\n저녁'
    data.days[TO]!.comment = '맑음\n바람'
    extSet(data, 'links', TO, { links: [{ u: 'example.com' }, { u: 'example.org' }] })
    // This pad hangs on the day itself. Its place and its x both differ by now: the undo restores
    // the day but leaves x at 5.
    extSet(data, 'pad-2026-03', 'MOVED', { ...pad, loc: { ...pad.loc, at: `d:${TO}`, x: 5 } })
  }
  const { data } = applied(produce(after, since), entry, true)
  const on = (day: string) => [
    data.days[day]?.comment,
    pagesOn(data, day).map(([fields]) => (fields as { text: string }).text),
    data.ext.links?.[day]?.links,
  ]
  expect(on(FROM)).toEqual(['맑음', ['아침\n점심'], [{ u: 'example.com' }]])
  expect(on(TO)).toEqual(['바람', ['간식\n\n저녁'], [{ u: 'example.org' }]])
  expect(data.ext['pad-2026-03']!.MOVED!.loc).toEqual({ ...pad.loc, x: 5 })
})

// The old line is 맑음 in each case. One that was extended or corrected goes back as it reads now,
// without a second copy of the old wording; one that was replaced stays, and 맑음 returns to its day
// beside it.
test.each([
  ['went on with', '맑음, 바람', '맑음, 바람', ''],
  ['corrected, with a line below', '맑은 날\n바람', '맑은 날', '바람'],
  ['wrote in its place', '흐림', '맑음', '흐림'],
])('a line of a moved page that somebody %s stands on one day when the page goes back', (_, text, goes, stays) => {
  const { after, entry } = step('redate', written(), move)
  const since: Edit = (data) => (data.days[TO]!.comment = text)
  const { data, kept } = applied(produce(after, since), entry, true)
  expect([data.days[FROM]!.comment, data.days[TO]?.comment ?? '', kept]).toEqual([goes, stays, stays !== ''])
})

test('a move goes back and forth over days that were only opened, and tells of no writing there', () => {
  const dday = (id: string) => ({ id, title: id, date: stampOfDay(LATER) })
  const before = written((data) => {
    data.prefs.ddays.push({ ...dday(UUID), att: true })
    data.days[FROM]!.ddays.push(dday('mine'), dday('more'))
    // Days 3 and 6 are Wednesday and Saturday, so the rule falls on both FROM and TO and opening
    // either page can place a task there.
    const rule = { freq: 'weekly', on: [3, 6], start: FROM } as const
    extSet(data, 'rtask', UUID, { text: '물 주기', rule, created: NOW })
  })
  // Opening is run before the undo and again before the redo, so what it places must neither count
  // as writing nor block the way.
  const opened: Edit = (data) => [FROM, TO].map((day) => placeRepeatsOnDay(data, book, day, FROM))
  const { after, entry } = step('redate', before, move)
  const back = applied(produce(after, opened), entry, true)
  expect([back.kept, back.data.days[FROM]!.comment]).toEqual([false, '맑음'])
  const forth = applied(produce(back.data, opened), entry, false)
  // The planner's own D-day from the preferences must not turn up among the two that were made by
  // hand.
  expect(forth.data.days[TO]!.ddays.map(({ id }) => id)).toEqual(['mine', 'more'])
})

test('a time that was set after the move goes back with its task', () => {
  const { after, entry } = step('redate', written(), move)
  // The key joins the day and the task id, so the undo has to move the record to a key that begins
  // with FROM. The entry could not name it, as it did not exist at the time of the move.
  const timed = produce(after, (data) => extSet(data, 'tlog-2026-03', `${TO}/A`, { s: 600, e: 660 }))
  const { data } = applied(timed, entry, true)
  expect([timeLogEntryOf(data, FROM, 'A'), timeLogEntryOf(data, TO, 'A')]).toEqual([{ s: 600, e: 660 }, null])
})

test.each<[string, Edit, string]>([
  ['a comment', (data) => editDayRecord(data, TO, (day) => (day.comment = '흐림')), 'occupied'],
  ['links', (data) => extSet(data, 'links', TO, { links: [{ u: 'example.org' }] }), 'occupied'],
  ['the same cell painted', (data) => editDayRecord(data, TO, (day) => (day.slots[5] = 2)), 'occupied'],
  ['another cell painted', (data) => editDayRecord(data, TO, (day) => (day.slots[6] = 2)), 'changed'],
  ['a task', (data) => add(data, TO, 'C'), 'changed'],
])('a move redone onto a day that has got %s', (_, since, outcome) => {
  // Cell 5 is painted on the day that moves. A 2 in cell 5 of TO collides with it, while one in
  // cell 6 leaves room for both.
  const before = written((data) => (data.days[FROM]!.slots[5] = 1))
  // The edit is made on `before`, the state that an undo would leave, so applying with false is a
  // redo.
  expect(applyEntry(produce(before, since), step('redate', before, move).entry, false).outcome).toBe(outcome)
})

test.each<[string, Edit, unknown]>([
  ['one word of its comment', (data) => editDayRecord(data, FROM, (day) => (day.comment = '새')), ['맑음\n새', '노트']],
  [
    'words on its page',
    (data) => extSet(data, 'ins-2026-03', 'PAGE', { k: 'note', at: `d:${FROM}`, pos: 'after', t: NOW, text: '새' }),
    ['맑음', '노트\n새'],
  ],
  ['a link', (data) => extSet(data, 'links', FROM, { links: [{ u: 'example.org' }] }), 'occupied'],
  [
    'nothing but what cleared writing leaves',
    (data) => {
      // An empty list of links, even with another field beside it, does not hold the place against
      // the old links.
      extSet(data, 'links', FROM, { links: [], linksMigrated: 1 })
      // A page without text counts as blank although its time is newer, so the old note returns
      // unmixed.
      extSet(data, 'ins-2026-03', 'PAGE', { k: 'note', at: `d:${FROM}`, pos: 'after', t: '2026-03-05T09:00:00Z' })
    },
    ['맑음', '노트'],
  ],
])('a skipped day that was restored and has got %s keeps both when the skip is undone', (_, since, expected) => {
  const { after, entry } = step('skip', written(), (data) => skipDayIn(data, book, FROM))
  const result = applyEntry(produce(after, since), entry, true)
  // A text as the expected value stands for a refusal, and a pair for the comment and the page
  // text after the undo.
  if (result.outcome !== 'changed') return expect(result.outcome).toBe(expected)
  const { days, ext } = result.data
  expect([days[FROM]?.comment, ext['ins-2026-03']?.PAGE?.text]).toEqual(expected)
  expect(ext.links?.[FROM]?.links).toEqual([{ u: 'example.com' }])
})

test.each([
  ['nothing', () => {}, false],
  ['a task', (data: PlannerDraft) => add(data, FROM, 'C'), true],
])('a restored day that has got %s since and is skipped again tells whether it stays', (_, since, kept) => {
  // The step here is the restoring, so undoing it skips the day again. With a new task on it the
  // day stays visible, and `kept` is true.
  const skipped = produce(emptyPlannerData() as PlannerData, (data) => skipDayIn(data, book, FROM))
  const { after, entry } = step('restore', skipped, (data) => restoreDayIn(data, FROM, { book }))
  const result = applied(produce(after, since), entry, true)
  expect([result.kept, isDayHidden(result.data, FROM, book)]).toEqual([kept, !kept])
})

test('a skip that is redone spares what was worked on since, with all that it hangs on', () => {
  // The namespace carries the same 27 letters as the photo's `img`, which ties the picture's data
  // to the record that shows it.
  const picture = `dimg-${'a'.repeat(27)}`
  const before = written((data) => {
    extSet(data, 'dpic-2026-03', 'PHOTO', {
      loc: { at: 'i:PAGE', pg: 'i', x: 0, y: 0 },
      w: 300,
      h: 300,
      img: 'a'.repeat(27),
    })
    extSet(data, picture, 'i', { b64: 'AA' })
  })
  // Only the entry is used. The redo runs on `before` with the later edit, as if the skip had been
  // undone first.
  const { entry } = step('skip', before, (data) => skipDayIn(data, book, FROM))
  const left = (since: Edit) => {
    const { data } = applied(produce(before, since), entry, false)
    const records = [extRecord(data, 'ins-2026-03', 'PAGE'), extRecord(data, 'pad-2026-03', 'PAD')]
    // The result reads: tasks of FROM, then whether the page, the pad and the picture's data are
    // still there.
    return [lines(data)[0], ...[...records, extRecord(data, picture, 'i')].map(Boolean)]
  }
  const ink = { loc: { at: 'p:PAD', x: 0, y: 0 }, st: 'x' }
  expect(left(() => {})).toEqual(['', false, false, false])
  // Ink on the pad saves the pad and the page under it, but not the photo beside it. A new caption
  // saves the photo's data and the page, but not the pad.
  expect(left((data) => extSet(data, inkNamespaceOf('p:PAD'), 'INK', ink))).toEqual(['', true, true, false])
  expect(left((data) => (data.ext['dpic-2026-03']!.PHOTO!.cap = '봄'))).toEqual(['', true, false, true])
  // Tasks are judged one by one: B was reworded and stays on its row 2, while the untouched A
  // goes.
  expect(left((data) => (data.days[FROM]!.tasks[1]!.text = '새'))).toEqual(['새0@2', false, false, false])
})

// Texts are joined within the same field, the old one first. Words in `cue` do not touch `text`,
// so the note comes back as it was.
test.each<[string, Edit, text: string]>([
  ['nothing', () => {}, '노트'],
  [
    'new words',
    (data) => extSet(data, 'ins-2026-03', 'PAGE', { k: 'note', at: `d:${FROM}`, pos: 'after', t: NOW, text: '새' }),
    '노트\n새',
  ],
  [
    'words in another field',
    (data) => extSet(data, 'ins-2026-03', 'PAGE', { k: 'note', at: `d:${FROM}`, pos: 'after', t: NOW, cue: '새' }),
    '노트',
  ],
])('a deleted page whose place has got %s since comes back with all that hung on it', (_, since, text) => {
  const before = written()
  const { after, entry } = step('delete', before, (data) => deleteInsertPage(data, 'PAGE'))
  expect(recentRowText(entry, FROM)).toMatch(/^3월 4일 줄 페이지 지움 · 오늘/)
  const { data } = applied(produce(after, since), entry, true)
  expect([extRecord(data, 'ins-2026-03', 'PAGE')?.text, recordsOnPage(data, 'PAGE').map(({ id }) => id)]).toEqual([
    text,
    ['PAD'],
  ])
})

test.each<[string, fields: object, expected: unknown]>([
  ['another line', { li3: '간식', la3: '3,000' }, { ...first, li3: '간식', la3: '3,000' }],
  ['only an amount, where an item without one stood', { la1: '3,000' }, 'occupied'],
])('a deleted ledger whose place has got %s since mixes no lines', (_, since, expected) => {
  const sheet = { ...ledger, at: `d:${FROM}` }
  const before = written((data) => extSet(data, 'ins-2026-03', 'LEDGER', { ...sheet, li1: '저녁' }))
  const { after, entry } = step('delete', before, (data) => deleteInsertPage(data, 'LEDGER'))
  // The new sheet starts without the first line, so that line can only come from the entry.
  const { li0: _li, la0: _la, ...blank } = sheet
  const result = applyEntry(
    produce(after, (data) => extSet(data, 'ins-2026-03', 'LEDGER', { ...blank, ...since })),
    entry,
    true,
  )
  if (result.outcome !== 'changed') return expect(result.outcome).toBe(expected)
  expect(extRecord(result.data, 'ins-2026-03', 'LEDGER')).toEqual({ ...sheet, li1: '저녁', ...(expected as object) })
})

test.each<[string, Edit, outcome: string]>([
  ['was written on', (data) => extPatch(data, 'ins-2026-03', 'PAGE', { text: '더 쓴 노트' }), 'changedMeanwhile'],
  ['is gone', (data) => deleteInsertPage(data, 'PAGE'), 'already'],
  ['was cleared', (data) => extPatch(data, 'ins-2026-03', 'PAGE', { text: undefined }), 'changed'],
])('a deletion that is redone on a page that %s since takes no writing along', (_, since, outcome) => {
  // The pad is taken away first, so the outcome depends on the page's own words alone.
  const before = written((data) => extRemove(data, 'pad-2026-03', 'PAD'))
  const { entry } = step('delete', before, (data) => deleteInsertPage(data, 'PAGE'))
  expect(applyEntry(produce(before, since), entry, false).outcome).toBe(outcome)
})

test('a journal offers its steps in order, forgets old ones, and is empty when its file has a flaw', () => {
  const { entry } = step('redate', written(), move)
  const now = Date.parse(NOW)
  let journal = ['1', '2', '3', '4'].reduce((all, id) => addEntry(all, { ...entry, id }, now), emptyJournal(book.id))
  // The entries stand as 4, 3, 2, 1, with 4 and 3 undone. Only 3, next to the newest done step,
  // can be redone; 2 can be undone, and 1 has to wait for it.
  journal = setEntryState(setEntryState(journal, '4', 'undone'), '3', 'undone')
  expect(journalRows(journal).map(({ action, older }) => action ?? older)).toEqual([false, 'redo', 'undo', true])
  // As a deletion, 3 no longer counts in the order, so 4 becomes the neighbour of 2 and can be
  // redone as well.
  const deleted = { ...journal, entries: journal.entries.with(1, { ...journal.entries[1]!, op: 'delete' }) }
  expect(journalRows(deleted).map(({ action, older }) => action ?? older)).toEqual(['redo', 'redo', 'undo', true])
  // With all steps done, only the newest and the deletion can be undone; the others are older
  // steps.
  const long = { ...deleted, entries: [entry, ...deleted.entries.map((each) => ({ ...each, state: 'done' as const }))] }
  expect(journalRows(long).map(({ action, older }) => action ?? older)).toEqual(['undo', true, 'undo', true, true])
  // Adding a step drops the undone 4 and 3, as they could no longer be redone on top of it.
  expect(addEntry(journal, entry, now).entries.map(({ id }) => id)).toEqual(['E', '2', '1'])
  // Fifteen days are past the limit of fourteen, which applies to the added entry too.
  expect(addEntry(journal, entry, now + 15 * 86_400_000).entries).toEqual([])
  // Pages full of photos are kept apart, and a new one takes the place of one that was forgotten.
  const many = Array.from({ length: 23 }, (_, id) => ({ ...entry, id: `${id}`, things: ['x'.repeat(id % 2 && 1e5)] }))
  // The 11 odd ids are large. They take files 0 to 9 up to id 19; by the time 21 is added, id 1
  // has fallen out and its file 0 is free again. Of the 20 entries kept, ids 3 to 22, ten are
  // large, so the highest number is 9.
  const kept = many.reduce((all, each) => addEntry(all, each, now), emptyJournal(book.id))
  const files = kept.entries.flatMap(({ file }) => file ?? [])
  expect([kept.entries.length, new Set(files).size, Math.max(...files)]).toEqual([20, 10, 9])
  expect(JSON.stringify(withoutLarge(kept)).length).toBeLessThan(50_000)

  // The day is one that the entry already names, so the places of both sides still agree and only
  // the unreadable record is at fault.
  const badDay = { ...entry, before: { ...entry.before, days: { ...entry.before.days, [FROM]: { tasks: 3 } } } }
  // In order: another planner, another format, an id used twice, sides that name different places,
  // and a day that cannot be decoded.
  const flawed = [
    { book: 'other' },
    { v: 2 },
    { entries: [entry, entry] },
    { entries: [{ ...entry, after: { days: {}, ext: {} } }] },
    { entries: [badDay] },
  ].map((flaw) => JSON.stringify({ ...journal, ...flaw }))
  // The lone brace makes `JSON.parse` throw, which has to end in an empty journal too.
  for (const text of ['{', ...flawed]) expect(readJournal(text, book.id).entries).toEqual([])

  // `JSON.parse` makes `__proto__` an ordinary key of the object, which a literal would not.
  // Written through carelessly, the record `x` would then appear on all plain objects, which the
  // `in` check rules out.
  const slice = (record: string) => JSON.parse(`{"days":{},"ext":{"__proto__":{"x":${record}}}}`) as typeof entry.after
  const hostile = { ...entry, before: slice('{"a":1}'), after: slice('null') }
  expect([applyEntry(written(), hostile, true).outcome, 'x' in {}]).toEqual(['already', false])
})

test('whoever skips a day is told of the pages and the money that go with it', () => {
  const entries = { li0: '두부', la0: '3,800', li2: '식용유', la2: '6,480' }
  const data = written((more) =>
    extSet(more, 'ins-2026-03', 'LEDGER', { k: 'ledger', at: `d:${FROM}`, pos: 'after', t: NOW, ...entries }),
  )
  expect(daySummaryText(daySummary(data, book, FROM))).toBe(
    '할 일 2개 (A, B) · COMMENT · LINKS · 속지 2장 (일간 가계부 2건, 줄 페이지)',
  )
})

test('a day of the time log is not erased unasked, and moves with its times', () => {
  const id = occurrenceTaskId(UUID, FROM)
  const before = produce(emptyPlannerData() as PlannerData, (data) => {
    add(data, FROM, '물')
    makeRepeatFromTask(data, FROM, '물', { freq: 'weekly', on: [3], start: FROM }, 'now', UUID)
    extSet(data, 'tlog-2026-03', `${FROM}/${id}`, { s: 600, e: 660 })
    extSet(data, 'tlog-2026-03', FROM, { memo: '메모' })
    // This time belongs to no task on TO. The exact comparison after the move shows that it is
    // gone and does not mix with the times that arrive.
    extSet(data, 'tlog-2026-03', `${TO}/GONE`, { s: 60, e: 120 })
    // The name 3/4 is just the date of its day and becomes 3/7 with the move, while a name that
    // somebody chose stays.
    extSet(data, 'bmk', 'plain', { at: `d:${FROM}`, name: '3/4' })
    extSet(data, 'bmk', 'named', { at: `d:${FROM}`, name: '시험', o: 1 })
    swapDayPage(data, book.id, FROM, 'tlog', new Date(NOW))
  })
  expect(daySummaryText(daySummary(before, book, FROM))).toBe('할 일 1개 (물) · MEMO')
  expect(swapQuestion(before, FROM, 'daily').body).toContain('타임로그 플래너에서만 보이고, 다시 타임로그 플래너로')
  const after = produce(before, move)
  expect(lines(after)).toEqual(['', '물0@0', ''])
  // The moved task's id is read from the result, as the time has to be filed under the id it has
  // on the new day.
  const [moved] = after.days[TO]!.tasks
  expect(after.ext['tlog-2026-03']).toEqual({ [`${TO}/${moved!.id}`]: { s: 600, e: 660 }, [TO]: { memo: '메모' } })
  expect(readBookmarks(after).map(({ name }) => name)).toEqual(['3/7', '시험'])
})

test('hand-made D-days come first on the new day, and a day that cannot take them is no target', () => {
  const dday = (id: string) => ({ id, title: id, date: stampOfDay(LATER) })
  const before = written((data) => {
    data.prefs.ddays.push({ ...dday(UUID), att: true })
    data.days[FROM]!.ddays.push(dday('mine'))
    // TO holds a copy of the planner's D-day, marked by `source`, and one made by hand. After the
    // move the copy is gone and the hand-made one follows the one that arrived.
    editDayRecord(data, TO, (day) => day.ddays.push({ ...dday(ddayCopyId(UUID, TO)), source: UUID }, dday('theirs')))
  })
  expect(produce(before, move).days[TO]!.ddays.map(({ id }) => id)).toEqual(['mine', 'theirs'])

  // One D-day from FROM fits beside the one on TO; with a second there is no room, so the cell
  // offers no action and gives the D-days as the reason.
  const full = produce(before, (data) => data.days[FROM]!.ddays.push(dday('more')))
  const cell = redateCells(full, book, FROM, FROM)(TO)
  expect([redateCellActions(cell, 'move'), explainRedateCell(cell, 'move')]).toEqual([
    [],
    expect.stringContaining('D-day'),
  ])
  const skipped = produce(before, (data) => {
    skipDayIn(data, book, '2026-03-06')
    for (const task of data.days[FROM]!.tasks) task.st = task.text
  })
  // No other planner holds the second one any more.
  const shared = { others: { [`${FROM}|A`]: [3] }, names: {} }
  // Between 4 and 9 March lie four days, and the 6th is skipped already, so three are named. Both
  // tasks carry `st`, but `others` lists only A, so the next sentence speaks of one task.
  expect(moveConfirmLines(skipped, book, FROM, '2026-03-09', null, shared).slice(1, 3)).toEqual([
    '사이의 날 3일도 생략돼요.',
    expect.stringContaining('할 일 1개는'),
  ])
})
