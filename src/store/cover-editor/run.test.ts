/*
 * Runs the cover editor against a loaded store and checks what its steps leave in the planner.
 * Each test begins with `opened()`, which gives a cover with one stored photo and an empty list of
 * steps, and then acts through the same functions as the editor's panels. Results are read from
 * the store or the cover model, so a step counts only once it has been stored. The editor's state
 * is shared by the whole module, which is why it is reset after every test.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { coverDecorations } from '../../core/cover/design.ts'
import type { CoverOperation } from '../../core/cover/edit.ts'
import { readCoverModel } from '../../core/cover/model.ts'
import { extPatch } from '../../core/records/ext-bag.ts'
import { bookId, loadedStore, plannerWith } from '../testing.ts'
import { addCoverSticker, duplicateCoverItem, moveCoverItem, removeCoverItem } from './items.ts'
import {
  beginCoverWriting,
  beginNewCoverText,
  commitCoverWriting,
  setCoverWritingText,
  showCrop,
  startPhotoCrop,
  storePendingEdits,
} from './pending.ts'
import { closeCoverEditor, pruneStaleCoverImages, revertCoverEditing, startCoverEditing } from './run.ts'
import { coverEditor, coverEditorStore, openCoverContext } from './state.ts'
import { applyCoverOp, redoCoverEdit, renameFromCover, undoCoverEdit } from './steps.ts'

const image = { id: 'a'.repeat(27), mime: 'image/jpeg', w: 40, h: 30, b64: 'AAAA' }
/**
 * The id is always 'P', so that `photo` below can name the layer. A second photo in one test needs
 * an id of its own, as 'Q' does further down.
 */
const apply = (operation: CoverOperation) => applyCoverOp('step', operation, { newId: () => 'P' })
const model = () => readCoverModel(openCoverContext()!)
const photo = { kind: 'photo', id: 'P' } as const

/** A run on a cover that has one photo already. */
async function opened() {
  // Two planners are loaded, so that a test can leave the first one and come back.
  const { store } = await loadedStore([plannerWith('a'), plannerWith('b')])
  onTestFinished(() => coverEditorStore.setState(coverEditorStore.getInitialState()))
  startCoverEditing(bookId(1), { store })
  apply({ addPhoto: { image } })
  // Starting again begins a new run. The photo thereby belongs to the state before it: it is no
  // step to undo, and reverting the run must bring it back.
  startCoverEditing(bookId(1), { store })
  const cover = () => ({ ext: store.getState().data.ext, entry: store.getState().activeBook() })
  return { store, cover, before: cover() }
}

test('steps go back and forth one by one, and the notice takes back the whole run with its pictures', async () => {
  const { cover, before } = await opened()
  // Five states for four steps. Going back from the last one must meet the fourth, third, second
  // and first, and going forward the second to the fifth. A step that fails answers false, which
  // equals none of them.
  const states = [before]
  for (const step of [
    () => apply({ classic: 5 }),
    () => renameFromCover(' New\nname '),
    () => addCoverSticker('base/star'),
    () => removeCoverItem(photo),
  ]) {
    step()
    states.push(cover())
  }
  for (const state of states.toReversed().slice(1)) expect(undoCoverEdit() && cover()).toEqual(state)
  for (const state of states.slice(1)) expect(redoCoverEdit() && cover()).toEqual(state)
  closeCoverEditor()
  // Photo and picture are both gone and only the sticker's record is left, so the revert below has
  // to restore the picture too.
  expect(Object.keys(cover().ext)).toEqual([expect.stringMatching(/^deco-/)])
  expect(cover().entry).toMatchObject({ name: 'New name', cover: 5 })
  expect(revertCoverEditing() && cover()).toEqual(before)
})

test('the undo of the planner and that of the editor leave each other alone', async () => {
  const { store } = await opened()
  store.setDayOff('2026-03-02', true)
  apply({ title: { size: 200 } })
  // The title was changed after the day off, yet the planner's undo takes back the day off and
  // leaves the size at 200.
  store.undo()
  expect([store.getState().day('2026-03-02').dayOff, model().title.size]).toEqual([false, 200])
})

test('undo overwrites nothing that another device changed, and keeps the picture of what stays', async () => {
  const { store } = await opened()
  applyCoverOp('add', { addPhoto: { image: { ...image, id: 'b'.repeat(27) } } }, { newId: () => 'Q' })
  // Written past the editor's steps, as a change arriving from elsewhere would be. Undoing the
  // adding must then leave the photo, and its picture must not be dropped either.
  store.applyLinked((data) => extPatch(data, 'cover', 'Q', { fr: 'tape' }))
  expect(undoCoverEdit()).toBe(true)
  expect(model().photos[1]).toMatchObject({ id: 'Q', fr: 'tape', missing: false })
})

test('what the planner refuses is said, and the step, the words and the notice stay', async () => {
  const { store } = await opened()
  // Only the next write is refused. It must therefore be set directly before the call under test,
  // or another write would use it up.
  const refuse = () => vi.spyOn(store, 'applyLinked').mockReturnValueOnce(false)
  apply({ title: { size: 200 } })
  refuse()
  expect([undoCoverEdit(), coverEditor().undo.length, coverEditor().line?.error]).toEqual([false, 1, true])
  // Beginning a text writes nothing yet, so the refusal set after it meets the commit.
  beginNewCoverText()
  setCoverWritingText('words')
  refuse()
  commitCoverWriting()
  expect(coverEditor().writing?.text).toBe('words')
  closeCoverEditor()
  refuse()
  // The entries run in order: the first revert is refused and keeps the notice, the second
  // succeeds and clears it.
  expect([revertCoverEditing(), revertCoverEditing(), coverEditor().closed]).toEqual([false, true, null])
})

test('pruning spares the picture that undo may bring back', async () => {
  await opened()
  removeCoverItem(photo)
  // The clock is put two days ahead, so that the picture is spared because of the undo list and
  // not because it is recent.
  expect(pruneStaleCoverImages(Date.now() + 2 * 86_400_000)).toBe(0)
  undoCoverEdit()
  expect(model().photos).toMatchObject([{ missing: false }])
})

test('a text that was saved half way is one box and one step, and closing keeps a crop and a name', async () => {
  const { store, cover } = await opened()
  beginNewCoverText()
  setCoverWritingText('하루 하')
  // Stores the half-written words while the writing goes on. The crop started below ends that
  // writing, and its last words must land in the same box and step.
  storePendingEdits()
  setCoverWritingText('하루 한 장')
  startPhotoCrop('P')
  expect([model().texts.map(({ text }) => text), coverEditor().undo.length]).toEqual([['하루 한 장'], 1])
  showCrop({ x: 500, y: 500, z: 3000 })
  // Starts a run while the crop is only shown and not yet stored; the last check expects it in the
  // planner all the same.
  startCoverEditing(bookId(1), { store })
  beginCoverWriting({ kind: 'title', id: 'title' })
  setCoverWritingText('Kept')
  closeCoverEditor({ quiet: true })
  expect(cover()).toMatchObject({ entry: { name: 'Kept' }, ext: { cover: { P: { crop: { z: 3000 } } } } })
})

test('nudges with one key are one step, and a copy beyond the limit is refused aloud', async () => {
  await opened()
  const held = {}
  const { x } = model().photos[0]!.box
  // The shared `held` object makes three moves of 2 into one step of 6. Without it there would be
  // three steps.
  for (let n = 0; n < 3; n++) moveCoverItem(photo, 2, 0, held)
  expect([model().photos[0]!.box.x, coverEditor().undo.length]).toEqual([x + 6, 1])
  // Fills the cover exactly to its limit. Each new sticker is selected, so the copy is tried on
  // the last one.
  for (let n = 0; n < 30; n++) addCoverSticker('base/star')
  duplicateCoverItem(coverEditor().sel!)
  expect([coverDecorations(openCoverContext()!).length, coverEditor().line?.text]).toEqual([
    30,
    expect.stringContaining('30'),
  ])
})

test('a crop and words that are under way stay with their planner when another is opened or made', async () => {
  const { store } = await opened()
  // Registers the editor's pending edits with the planner store, as something to be stored before
  // the planner is left.
  store.holdDraft(storePendingEdits)
  startPhotoCrop('P')
  showCrop({ x: 200, y: 500, z: 3000 })
  await store.activate(bookId(2))
  await store.activate(bookId(1))
  expect(model().photos[0]!.crop.z).toBe(3000)
  beginNewCoverText()
  setCoverWritingText('words')
  // Making a planner is the second way of leaving one, tested here with words instead of a crop.
  await store.createBook({ name: 'New', start: new Date(2026, 0, 1) })
  await store.activate(bookId(1))
  expect(model().texts).toMatchObject([{ text: 'words' }])
})
