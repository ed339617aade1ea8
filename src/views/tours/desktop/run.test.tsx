/*
 * Runs whole tours in a browser, with a page and the tour's overlay rendered over the real stores,
 * and checks what is left behind: the open planner, the noted way back, the pads and the tutorial
 * flags. A test usually starts a tour without awaiting it, waits until the store says `arrived`,
 * ends the tour by key, call or outside event, and then awaits the promise, which settles after
 * the return. The stores are shared by all tests, so the setup loads them anew from a fresh
 * `Folder` and makes a planner whose id is kept in `own`.
 */
import { createRoot } from 'react-dom/client'
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { getBridge, useBridge as installBridge } from '../../../bridge/current.ts'
import type { BusMessage } from '../../../bridge/records.ts'
import { listPads } from '../../../core/pads/records.ts'
import { extSet } from '../../../core/records/ext-bag.ts'
import { startNavSync } from '../../../store/nav/sync.ts'
import { plannerStore } from '../../../store/planner-store.ts'
import { loadSharedStore, sharedStore } from '../../../store/shared/view-state.ts'
import { Folder } from '../../../store/testing.ts'
import { tourPresence } from '../../../store/tours/presence.ts'
import { readTutorialFlags, writeTutorialFlags } from '../../../store/tours/tutorial-flags.ts'
import { todayKey } from '../../../store/nav/moves.ts'
import { currentPos } from '../../../store/nav/nav-store.ts'
import { PageFace } from '../../../paper/page-face.tsx'
import { followPresses } from '../../../ui/input/gate.ts'
import { followWriting } from '../../../ui/input/still-writing.ts'
import { beginEdit, endEdit } from '../../../ui/state/editing.ts'
import { pause } from '../../../ui/state/waiting.ts'
import { runCommand } from '../../commands/run.ts'
import { installShortcuts } from '../../keys/shortcuts.ts'
import { PlannerTourOverlay } from './overlay.tsx'
import { installPlannerTour } from './install.ts'
import { endPlannerTour, nextTourStep, plannerTourStore, startPlannerTour } from './run.ts'

// Installed once for the module and not per test, as nothing here takes them off again.
followWriting()
followPresses()

let folder: Folder
let own: string
let stops: (() => void)[]

// The sample is seeded before the own planner is made, and the tests rely on `own` being the open
// one when they start.
beforeEach(async () => {
  // Notices outlive a test, such as the error that the failed save below leaves.
  for (const { id } of plannerStore.getState().notices) plannerStore.dismissNotice(id)
  await loadSharedStore()
  await plannerStore.load((folder = new Folder()))
  await plannerStore.seedSampleBookIfNeeded()
  own = await plannerStore.createBook({ name: '봄', start: new Date() })
  const root = createRoot(document.body.appendChild(document.createElement('div')))
  const day = todayKey()
  root.render(
    <>
      <PageFace kind="daily" day={day} week={day} front={null} interactive />
      <PlannerTourOverlay />
    </>,
  )
  stops = [startNavSync(), () => root.unmount()]
  // Whoever was at work in the test before is done.
  await userEvent.keyboard('{Escape}')
})
afterEach(() => stops.forEach((stop) => stop()))

/**
 * The id of the planner that is open. Comparing it with `own` tells whether the sample has taken
 * its place.
 */
const open = () => plannerStore.getState().dataOf
/**
 * Resolves when the current step's page is up and at rest, or when the step has waited its
 * longest.
 */
const shows = () => vi.waitUntil(() => plannerTourStore.getState().arrived)
const padIds = () => listPads(plannerStore.getState().data).map(({ id }) => id)

// `stepCleanup` counts as an edit of this device and `applyLinked` does not, so of three new pads
// the question names two.
test('only pads that were made here during the tour are offered for deletion, and a held Enter answers nothing', async () => {
  const stick = (id: string) => (data: Parameters<typeof extSet>[0]) =>
    extSet(data, 'pad-2026-09', id, { text: id, loc: { at: 'desk' }, t: new Date().toISOString() })
  const tour = startPlannerTour('pads')
  await shows()
  for (const id of ['A', 'B']) plannerStore.stepCleanup(stick(id))
  plannerStore.applyLinked(stick('FROM-ELSEWHERE'))
  await userEvent.keyboard('{Escape}')
  await expect.element(page.getByRole('alertdialog')).toHaveTextContent('2장')
  // A synthetic event, because `repeat` has to be true. `dispatchEvent` answers false when a
  // listener has prevented the default, which shows that the held key did not click the focused
  // button.
  const held = new KeyboardEvent('keydown', { key: 'Enter', repeat: true, bubbles: true, cancelable: true })
  expect(document.activeElement!.dispatchEvent(held)).toBe(false)
  // A fresh press clicks the focused button, the one that deletes.
  await userEvent.keyboard('{Enter}')
  await tour
  expect(padIds()).toEqual(['FROM-ELSEWHERE'])
  // One undo brings both pads back, because they are removed in one history group.
  plannerStore.undo()
  expect(padIds().toSorted()).toEqual(['A', 'B', 'FROM-ELSEWHERE'])
})

// The first end clears the request at once, so the second tour is accepted while the first is
// still on its way back, and waits its turn. It has to note `own` again as the place to return to,
// and not the sample.
test('a tour that is asked for during the return from another goes back to the same planner', async () => {
  const first = startPlannerTour('daily')
  await shows()
  // The way back is noted before the sample opens, so it can be read while the tour is shown.
  expect((await readTutorialFlags()).returnBook).toBe(own)
  endPlannerTour()
  const second = startPlannerTour('daily')
  await first
  await shows()
  endPlannerTour()
  await second
  expect([open(), (await readTutorialFlags()).returnBook]).toEqual([own, null])
})

test('Escape ends a tour that is still being prepared, and the planner is the own one', async () => {
  const tour = startPlannerTour('daily')
  // The sample is open by now, but Escape may still come before there are steps. Then ending the
  // tour merely withdraws the request, and the return has to follow all the same.
  await vi.waitUntil(() => open() !== own)
  await userEvent.keyboard('{Escape}')
  await tour
  expect([open(), plannerTourStore.getState().steps, (await readTutorialFlags()).returnBook]).toEqual([own, [], null])
})

// The letters are typed with the shortcuts installed and no field focused. Neither the open
// planner nor the kind of page may change through them.
test('a word that is begun after Escape has ended a tour is no command', async () => {
  onTestFinished(installShortcuts())
  const tour = startPlannerTour('daily')
  await shows()
  await userEvent.keyboard('{Escape}')
  await tour
  await userEvent.keyboard('we')
  expect([open(), sharedStore.getState().kind]).toEqual([own, 'daily'])
})

test('the key for the memo board that the last step asks for ends the tour and opens the board', async () => {
  const bridge = getBridge()
  const openBoard = vi.fn<() => void>()
  // Collects the bus listeners, so that the test can play the sender of the hot key's message.
  const hears: ((message: BusMessage) => void)[] = []
  // The tour asks for the settings while it is prepared, and the shortcut becomes the `padKey` of
  // its context.
  const deskpads = { openBoard, settingsGet: async () => ({ shortcut: 'Super+Alt+N' }) }
  const bus = { ...bridge.bus, on: (hear: (message: BusMessage) => void) => (hears.push(hear), () => {}) }
  installBridge({ ...bridge, bus, deskpads: deskpads as unknown as NonNullable<typeof bridge.deskpads> })
  onTestFinished(() => installBridge(bridge))
  const tour = startPlannerTour('pads')
  await shows()
  // Steps on until the one that waits for the key. If there were none, the tour would end, `steps`
  // would be empty, and the lookup would throw instead of looping forever.
  while (!plannerTourStore.getState().steps[plannerTourStore.getState().index]!.waitsForHotKey) nextTourStep()
  for (const hear of hears) hear({ type: 'tour.hotkey' })
  await tour
  expect(openBoard).toHaveBeenCalledOnce()
})

// This end counts as 'stayed': no return is made, yet the noted way back, the palette and the hold
// on a single page are all let go.
test('a planner that something else opens ends the tour and stays open', async () => {
  const other = await plannerStore.createBook({ name: '여름', start: new Date() })
  // The tour has to start from `own`, so that `other` is opened by somebody else while it runs.
  await plannerStore.activate(own)
  const tour = startPlannerTour('daily')
  await shows()
  await plannerStore.activate(other)
  await tour
  const { ext, spreadHold } = sharedStore.getState()
  expect([open(), (await readTutorialFlags()).returnBook, ext.tour, ext.paletteForceOpen, spreadHold]).toEqual([
    other,
    null,
    null,
    false,
    false,
  ])
})

// With a change that cannot be written, the sample does not replace the planner. The tour goes on
// over the own pages and the unsaved comment stays in memory.
test('a planner that cannot be saved stays open through the tour', async () => {
  vi.spyOn(folder, 'writeBook').mockRejectedValue(new Error('disk full'))
  plannerStore.setComment('2026-09-29', '쓰던 글')
  const tour = startPlannerTour('daily')
  await shows()
  expect([open(), plannerStore.getState().day('2026-09-29').comment]).toEqual([own, '쓰던 글'])
  endPlannerTour()
  await tour
  expect(plannerStore.getState().notices.map(({ level }) => level)).toContain('error')
  // Writing works again from here, so the pending comment is saved before the next test loads its
  // own folder.
  vi.restoreAllMocks()
  await plannerStore.saveNow()
})

test('the first tour does not take the page away from somebody who writes', async () => {
  let writes = true
  beginEdit('a field')
  installPlannerTour()
  // Resolves with the value that `writes` has when the tour begins: true would mean that it came
  // during the edit.
  const begunWhileWriting = new Promise<boolean>((answer) => {
    const stop = tourPresence.subscribe(({ plannerTour }) => {
      if (!plannerTour) return
      stop()
      answer(writes)
    })
  })
  // Long enough for it to have come.
  await Promise.race([begunWhileWriting, pause(2500)])
  // If the tour had come during the pause, the promise would already hold true, and this change
  // could not hide it.
  writes = false
  endEdit()
  expect(await begunWhileWriting).toBe(false)
  await shows()
  endPlannerTour()
})

// The words may come at three moments: before the sample opens, while it is open without a step,
// and with the first step shown. The outcome is the same each time.
test.each(['own planner still', 'sample already', 'first step already'])(
  'words that are written with the %s shown, though nobody has answered the first tour, go into the own planner, and it comes no more',
  async (shown) => {
    writeTutorialFlags({ tourDone: false })
    /** The tour waits for what moves, as it does for a slow computer. */
    const slow = () => document.body.animate({ opacity: [1, 1] }, 3500)
    // Starts the animation as soon as the sample opens, so that the first step cannot arrive
    // before the click. It runs from opacity 1 to 1, which changes nothing to look at.
    if (shown === 'sample already') onTestFinished(plannerStore.subscribe(() => open() !== own && slow()))
    installPlannerTour()
    const isOnTheWay = () => tourPresence.getState().plannerTour
    await vi.waitUntil(isOnTheWay)
    if (shown === 'own planner still') slow()
    else await vi.waitUntil(() => open() !== own)
    if (shown === 'first step already') await shows()
    // Forced, because the layer of the tour lies over the row and an ordinary click would wait for
    // it to go.
    await userEvent.click(document.querySelector('[data-free-row="11"]')!, { force: true })
    await userEvent.keyboard('milk{Enter}rice')
    await vi.waitUntil(() => !isOnTheWay())
    const tasks = () => plannerStore.getState().day(todayKey()).tasks
    // Polled, since the words are held until the own planner is back. Both rows must be there, in
    // the order they were typed.
    await expect.poll(() => tasks().map(({ text }) => text)).toEqual(['milk', 'rice'])
    expect([open(), (await readTutorialFlags()).tourDone]).toEqual([own, true])
  },
)

// The command is given while the sample is open, yet the monthly page has to appear in `own`.
test('a page that is asked for on the way to the first tour opens in the own planner', async () => {
  writeTutorialFlags({ tourDone: false })
  installPlannerTour()
  await vi.waitUntil(() => open() !== own, 30_000)
  await runCommand('nav.kind', { kind: 'monthly' })
  await expect.poll(() => [open(), currentPos().kind]).toEqual([own, 'monthly'])
  await vi.waitUntil(() => !tourPresence.getState().plannerTour)
})

test('whoever has written right after the welcome finds their day at the next start, and no tour', async () => {
  writeTutorialFlags({ tourDone: false })
  plannerStore.setTaskText(todayKey(), plannerStore.addTask(todayKey(), 0), 'milk')
  // Notes the open planner at each change of the store, so that even a brief visit to the sample
  // would show. The set below folds repeats into one entry.
  const opened: unknown[] = []
  onTestFinished(plannerStore.subscribe(({ dataOf }) => void opened.push(dataOf)))
  installPlannerTour()
  await expect.poll(async () => (await readTutorialFlags()).tourDone).toBe(true)
  // Leaves time for a tour that would come late, after the flag has been written.
  await pause(500)
  expect([tourPresence.getState().plannerTour, ...new Set(opened)]).toEqual([false, own])
})
