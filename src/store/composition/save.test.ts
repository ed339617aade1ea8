/*
 * Checks how an arrangement of the planner is written to a loaded store and taken back, in two
 * ways. `saveComposition` writes plan, book fields and cover together as one step, which the tests
 * follow through undo and redo. `applyCompositionEdits` leaves no undo step; it answers the
 * inverse edits instead, and the tests feed these back in to restore the start. Null means that
 * the whole list was refused. State is compared before and after, so a refused edit also has to
 * leave everything as it was.
 */
import { expect, test } from 'vitest'
import { bookFieldsOf } from '../../core/page-plan/draft.ts'
import { planInsertFromCard } from '../../core/page-plan/placements.ts'
import { planFromLayout } from '../../core/page-plan/read-plan.ts'
import { defaultPagePlan, templatePlan } from '../../core/page-plan/templates.ts'
import type { ExtBag } from '../../core/records/types.ts'
import { bookId, loadedStore, plannerWith, settle } from '../testing.ts'
import { applyCompositionEdits, checkCompositionEdit, saveComposition } from './save.ts'

const today = '2026-03-02'
const change = { bookId: bookId(1), from: defaultPagePlan, plan: templatePlan('work'), today }
/**
 * Untidy on purpose: the name has spaces around it and the end lies before the start. The first
 * test expects `일` and an end moved up to the start, 2026-03-10.
 */
const book = { name: ' 일 ', start: '2026-03-10', end: '2026-03-01', cover: 5 }
const quote = { k: 'quote', place: { every: 'year', at: 'before' } }
/**
 * Twelve rules, `Q0` to `Q11`, fill the layout to its limit, so a plan that needs one more cannot
 * be written in full.
 */
const twelve = { layout: Object.fromEntries(Array.from({ length: 12 }, (_, o) => [`Q${o}`, { ...quote, o }])) }

async function opened(ext: ExtBag = {}) {
  const { store } = await loadedStore([{ ...plannerWith('하나'), ext }])
  // Reads the store anew on each call, so the same function serves for before and after. `off` is
  // worked out from the stored layout and not taken from the plan that was passed in.
  const seen = () => ({
    ...bookFieldsOf(store.getState().activeBook()!),
    off: planFromLayout(store.getState().data, today).plan.off,
  })
  return { store, seen }
}

test('plan, name, dates and colour are one step, which leaves a later name and the cover’s design alone', async () => {
  const { store, seen } = await opened()
  const before = seen()
  const title = { ns: 'cover', id: 'title', after: { size: 120 } }
  // Only the first entry may get through. The second belongs to `layout`, not the cover, and the
  // third has a list where a design is expected; the check of `ext` after the undo shows that
  // neither was written.
  const coverDiff = [title, { ns: 'layout', id: 'X', after: quote }, { ...title, id: 'bg', after: [] }]
  expect(await saveComposition(store, { ...change, book, coverDiff })).toEqual({ ok: true })
  const after = { name: '일', start: '2026-03-10', end: '2026-03-10', cover: 5, off: [6, 7] }
  expect(seen()).toEqual(after)

  store.undo()
  await settle()
  // Undo brings back name, dates, colour and plan, while the cover's title design stays.
  expect([seen(), store.getState().data.ext]).toEqual([before, { cover: { title: title.after } }])
  store.redo()
  await settle()
  expect(seen()).toEqual(after)
  // The name no longer is what the step wrote, so the undo below restores the other fields and
  // keeps this one.
  store.updateBook(bookId(1), (entry) => void (entry.name = '새 이름'))
  store.undo()
  await settle()
  expect(seen()).toEqual({ ...before, name: '새 이름' })
})

test('what was written after an arrangement is taken back before it', async () => {
  const { store, seen } = await opened()
  const { off } = seen()
  await saveComposition(store, change)
  const arranged = seen().off
  store.setComment(today, '구성한 뒤에 쓴 것')
  store.undo()
  // The first undo takes only the comment; the days off still are those of the arrangement until
  // the second.
  expect([store.getState().day(today).comment, seen().off]).toEqual(['', arranged])
  store.undo()
  expect(seen().off).toEqual(off)
})

test('a save that can write nothing fails, and one that met a limit says so', async () => {
  const { store, seen } = await opened(twelve)
  const plan = { ...defaultPagePlan, inserts: [planInsertFromCard('wplan')] }
  // Compared after both failed saves, to show that neither touched the state.
  const { version } = store.getState()
  expect(await saveComposition(store, { ...change, bookId: bookId(2) })).toMatchObject({ ok: false, code: 'notOpen' })
  expect(await saveComposition(store, { ...change, plan })).toEqual({
    ok: false,
    message: '저장하지 못했어요. 한 번 더 눌러 주세요.',
  })
  expect(store.getState().version).toBe(version)

  // The same plan over the limit, but now the book's fields can be written. That makes the save a
  // success, with a notice about the limit.
  expect(await saveComposition(store, { ...change, plan, book })).toEqual({ ok: true })
  expect([seen().name, store.getState().notices.map(({ message }) => message)]).toEqual(['일', ['규칙은 12개까지예요']])
})

test('edits of single rules are taken back by their answer, and leave no undo step', async () => {
  const ext = { layout: { A: { ...quote, from: today }, B: quote } }
  const { store } = await opened(ext)
  // A null field in a patch removes that field, and a null item removes the rule. Leaving out the
  // weekend is stored as `hide: [6, 7]`, and the empty item under `links` leaves nothing in `ext`.
  const inverse = applyCompositionEdits(store, [
    { rule: 'A', patch: { from: null, on: false } },
    { rule: 'B', item: null },
    { rule: 'C', item: quote },
    { weekendIncluded: false },
    { put: { ns: 'links', id: 'X', item: {} } },
  ])!
  const { data, canUndo } = store.getState()
  expect([data.ext, canUndo]).toEqual([
    { layout: { A: { ...quote, on: false }, C: quote, weekend: { hide: [6, 7] } } },
    false,
  ])
  applyCompositionEdits(store, inverse)
  expect(store.getState().data.ext).toEqual(ext)

  // A patch for a rule that does not exist is not refused: the answer is an empty list, as there
  // is nothing to take back.
  expect(applyCompositionEdits(store, [{ rule: 'gone', patch: { on: false } }])).toEqual([])
  // Removing `A` would be fine alone, but the list in place of an item for `B` makes the whole
  // call fail. The last check of this test shows that `A` is still there.
  expect(
    applyCompositionEdits(store, [
      { rule: 'A', item: null },
      { rule: 'B', item: [] },
    ]),
  ).toBeNull()
  expect(applyCompositionEdits(store, [{ rule: 'A', item: null }], bookId(2))).toBeNull()
  // Only tells what the edit would do; `ext` is unchanged on the next line.
  expect(checkCompositionEdit(store, { base: { face: 'diary' } })).toBe('done')
  expect(store.getState().data.ext).toEqual(ext)
})

test('the cover’s design, the name and the colour are edited the same way, and what does not fit changes nothing', async () => {
  const ext = { cover: { title: { pos: 'top' } } }
  const { store } = await opened(ext)
  const shown = () => {
    const { name, cover } = store.getState().activeBook()!
    return { name, cover, ext: store.getState().data.ext }
  }
  const before = shown()
  // Order matters: the reset clears `pos` first, so only `size: 80` is left in the title. The name
  // loses its leading space and is cut from 70 characters to 60.
  const inverse = applyCompositionEdits(store, [
    { coverReset: true },
    { cover: { size: 80 } },
    { book: { name: ` ${'봄'.repeat(70)}`, cover: 8 } },
  ])!
  expect(shown()).toEqual({ name: '봄'.repeat(60), cover: 8, ext: { cover: { title: { size: 80 } } } })
  applyCompositionEdits(store, inverse)
  // Each bad edit follows a valid reset, so null proves that the reset was dropped too. Colour 8
  // was taken above, 9 is not.
  for (const edit of [{ cover: { pos: 'left' } }, { cover: { art: 'pattern' } }, { book: { cover: 9 } }])
    expect(applyCompositionEdits(store, [{ coverReset: true }, edit])).toBeNull()
  // `same` because the title already stands at `top` once the inverse has been applied.
  expect([shown(), checkCompositionEdit(store, { cover: { pos: 'top' } })]).toEqual([before, 'same'])
})
