/*
 * Checks which changes the watch of a walk counts for a step, and which of the walk's own words it
 * counts as lost. Each test loads a store with a small planner, starts the watch on it and changes
 * the store directly, with the globals of a page stubbed beforehand. What look() tells is measured
 * from the last next(), so a test calls next() once its starting state is in place and then makes
 * the change in question.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { placeRepeatsOnDay } from '../src/core/edits/repeats.ts'
import { LAYOUT } from '../src/core/page-plan/rules.ts'
import { extSet } from '../src/core/records/ext-bag.ts'
import { REPEATING_TASKS } from '../src/core/repeats/repeating-tasks.ts'
import { bookEntry, bookId, loadedStore, plannerWith } from '../src/store/testing.ts'
import { ownWord, startWatch } from './walk-watch.ts'

/**
 * The later day is a Saturday, the 6 of the weekly rule below, so the repeat falls on it.
 */
const [today, later, created] = ['2026-03-02', '2026-03-07', '2026-03-01T00:00:00Z']
const emptyPage = {
  activeElement: null,
  elementsFromPoint: () => [],
  querySelector: () => null,
  querySelectorAll: () => [],
}

test('a repeating task that leaves a day without a daily page is no step of the person, and Ctrl+Z moves only theirs', async () => {
  vi.stubGlobal('addEventListener', () => {})
  vi.stubGlobal('document', emptyPage)
  onTestFinished(() => void vi.unstubAllGlobals())
  const planner = plannerWith('', (data) => {
    const rule = { freq: 'weekly', on: [6], start: today }
    extSet(data, REPEATING_TASKS, bookId(2), { text: '화분에 물 주기', rule, created })
    placeRepeatsOnDay(data, bookEntry(1), later, today)
    extSet(data, LAYOUT, 'base', { k: 'ledger', place: { every: 'day', at: 'base' }, on: true, o: 0, t: created })
  })
  const { store } = await loadedStore([planner])
  const watch = startWatch(store)
  const tasks = () => store.getState().day(later).tasks.length
  expect(tasks()).toBe(1)

  // This is the person's own step, and next() closes it. The task that materialize then takes away
  // must not show as a change.
  store.inserts.setLedgerKind(bookId(1), { k: 'ledger', at: `d:${today}`, pos: 'before' }, 2, 'i')
  expect(watch.look().changes).toContainEqual(expect.stringMatching(/lk2: nothing → "i"$/))
  await watch.next()
  store.materialize([later], today)
  expect([tasks(), watch.look().changes]).toEqual([0, []])

  // An older step that is taken back shows, and the task neither comes back nor counts with it.
  store.undo()
  // The undo takes back the ledger entry; with that left out, no other change may remain.
  expect([tasks(), watch.look().changes.filter((change) => !change.startsWith('ext.ins-'))]).toEqual([0, []])
  expect(watch.look().changes).toContainEqual(expect.stringMatching(/lk2: "i" → nothing$/))
})

test('a blank line that goes late, after its field was left, belongs to the step that left it', async () => {
  let leave = () => {}
  vi.stubGlobal(
    'addEventListener',
    (type: string, listen: () => void) => void (type === 'focusout' && (leave = listen)),
  )
  vi.stubGlobal('document', emptyPage)
  onTestFinished(() => void vi.unstubAllGlobals())
  const { store } = await loadedStore([plannerWith('')])
  const watch = startWatch(store)
  store.addTask(today, 0)
  leave()
  // The timer runs only once this code gives way, so next() has to wait for it. A state taken at
  // once would still hold the blank task, and its going would count for the step after.
  setTimeout(() => store.cleanupTasks(today))
  await watch.next()
  expect([store.getState().day(today).tasks, watch.look().changes]).toEqual([[], []])
})

test('a word that goes is lost, unless a press has met the button that takes its step back', async () => {
  let hear: (event: object) => void = () => {}
  class Button {
    readonly ariaLabel = 'Undo — Stick Memo Pad'
    readonly closest = (what: string) => (what.startsWith('button') ? this : null)
  }
  vi.stubGlobal('addEventListener', (type: string, listen: typeof hear) => void (type === 'click' && (hear = listen)))
  vi.stubGlobal('document', emptyPage)
  vi.stubGlobal('Element', Button)
  onTestFinished(() => void vi.unstubAllGlobals())
  const { store } = await loadedStore([plannerWith('')])
  const watch = startWatch(store)
  store.addTaskToDay(today, ownWord(1).trim())
  await watch.next()

  store.undo()
  expect(watch.look().lost).toEqual(['q1z'])
  // Nothing in the store changes between the two looks; the press on a button labelled as an undo
  // is what excuses the word.
  hear({ type: 'click', target: new Button() })
  expect(watch.look().lost).toEqual([])

  // The word comes back and next() ends the step, so the earlier press no longer excuses a second
  // undo.
  store.redo()
  await watch.next()
  store.undo()
  expect(watch.look().lost).toEqual(['q1z'])
})

test('a category that is picked takes the place of a typed one; a word that goes from any other field of the row is lost', async () => {
  vi.stubGlobal('addEventListener', () => {})
  vi.stubGlobal('document', emptyPage)
  onTestFinished(() => void vi.unstubAllGlobals())
  const { store } = await loadedStore([plannerWith('')])
  const watch = startWatch(store)
  const sheet = { page: bookId(3), k: 'ledger', at: `d:${today}`, pos: 'before' } as const
  const write = (field: string, text: string, typing = true) =>
    store.inserts.writeField(bookId(1), sheet, field, text, { id: sheet.page, typing })
  // Each call writes q0z, q1z and q2z into the three fields anew, since the change before may have
  // taken some away.
  const lostBy = (change: () => unknown) => {
    for (const [at, field] of ['li2', 'lc2', 'la2'].entries()) write(field, ownWord(at))
    void watch.next()
    change()
    return watch.look().lost
  }

  expect(lostBy(() => write('lc2', '구독', false))).toEqual([])
  expect(lostBy(() => store.inserts.paintLedgerRows(bookId(1), sheet, [2], 'cat', '식비'))).toEqual([])
  // Emptying the category puts nothing in its place, so the typed word counts as lost.
  expect(lostBy(() => write('lc2', '', false))).toEqual(['q1z'])
  expect(lostBy(() => write('li2', '구독', false))).toEqual(['q0z'])
  expect(lostBy(() => store.inserts.clearLedgerRow(bookId(1), sheet.page, 2)).sort()).toEqual(['q0z', 'q1z', 'q2z'])
})
