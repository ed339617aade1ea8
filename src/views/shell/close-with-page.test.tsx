// What can lie over a page closes when that page gives way, however it does.
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { expect, onTestFinished, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { closePicker, openPlannerPicker } from '../../book/shelf/planner-picker.ts'
import { addDaysToKey } from '../../core/calendar/day-key.ts'
import { openBookmarkList } from '../../paper/bookmarks/state.ts'
import { rearrange } from '../../paper/inserts/testing.tsx'
import { newMonthEvent } from '../../paper/monthly/events/open.ts'
import { deskSpreadView, type OpenBookView } from '../../paper/pads/desk/spread-state.ts'
import { toTasksQuestionStore } from '../../paper/pads/to-tasks.ts'
import { PageFace } from '../../paper/page-face.tsx'
import { reminderStore } from '../../paper/reminders/state.ts'
import { repeatFlowStore } from '../../paper/repeats/flow.ts'
import { sampleDay, samplePlanner } from '../../paper/sample-planner.ts'
import { openTaskDetails } from '../../paper/tasks/details.ts'
import { askMove } from '../../paper/tasks/move/requests.ts'
import { startMultiSelect } from '../../paper/tasks/select/selection.ts'
import { askSharedDelete, openShareTask } from '../../paper/tasks/sharing/requests.ts'
import { navStore } from '../../store/nav/nav-store.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { sharedStore } from '../../store/shared/view-state.ts'
import { codeLoaded, isCodeLoading } from '../../ui/first-need.tsx'
import { isNobodys } from '../../ui/input/type-ahead.ts'
import { closeFloating, useClosedWithPage } from '../../ui/overlays/floating.tsx'
import { askQuestion } from '../../ui/overlays/question.tsx'
import { overlayStore } from '../../ui/state/overlay-requests.ts'
import { nextFrame } from '../../ui/state/waiting.ts'
import { runCommand } from '../commands/run.ts'
import { AllOverlays } from './all-overlays.tsx'
import { closeWithPage } from './close-with-page.ts'
import { overlays } from './overlays.ts'

/**
 * Looks the task up at each call, as openSample may have put fresh data in the store since. It
 * takes the second task, so the sample day must hold at least two.
 */
const task = () => plannerStore.getState().day(sampleDay).tasks[1]!.id
const anchor = { x: 60, y: 60, width: 10, height: 10 }

/** How each of the window's overlays comes to lie over a page; null for what belongs to none. A new one needs a row. */
const opened: Readonly<Record<string, (() => unknown) | null>> = {
  PageToolHosts: () => overlayStore.getState().openPage(sampleDay, { where: 'page' }),
  BookmarkOverlay: () => openBookmarkList(),
  MoveTaskHost: () => askMove({ planner: plannerStore, day: sampleDay, ids: [task()], kind: 'move' }),
  MonthEventEditorLayer: () => newMonthEvent(plannerStore, sampleDay),
  TaskDetailLayer: () => openTaskDetails(plannerStore, sampleDay, task()),
  ReminderPickerLayer: () => reminderStore.setState({ available: true, ask: { day: sampleDay, id: task() } }),
  RepeatFlowHost() {
    const book = plannerStore.getState().dataOf!
    // Set straight into the store, so the flow needs its own copy of what is open: the book as it
    // is now, the day and the task.
    repeatFlowStore.setState({ open: { kind: 'create', book, day: sampleDay, taskId: task(), anchor } })
  },
  DDayOverlayHost: () => overlayStore.getState().openDDay(sampleDay),
  PenPopoverHost: () => overlayStore.getState().openPen(plannerStore.getState().data.prefs.categories[0]!.id),
  ShareTaskHost: () => openShareTask(sampleDay, task()),
  QuestionDialogHost: () => askQuestion({ body: 'Delete what is written here?', ok: 'Delete', onOk() {} }),
  ToTasksQuestionHost: () =>
    toTasksQuestionStore.setState({
      question: { pad: { kind: 'pad', bookId: '', ns: '', id: '' }, lines: 3, hasInk: false },
    }),
  MultiSelectBar: () => startMultiSelect(plannerStore, sampleDay, task()),
  FirstRunGate: null,
  PlannerWizardPortal: null,
  PlannerTourOverlay: null,
  Notices: null,
  UpdateReadyToast: null,
  HostQuestions: null,
  // It turns the pages itself.
  PageGalleryHost: null,
  NewsCardView: null,
  PartnerFlowHost: null,
  UsageOptInPrompt: null,
  RemoteTypingHint: null,
  CoverEditorHost: null,
  // A payment that is half written is the planner's.
  LedgerDialogHost: null,
  // Whoever crops a photo keeps at it.
  PhotoJobLayer: null,
  DrawerHost: null,
  CarryOverlayHost: null,
  DeskPadWriting: null,
  AllPadsHost: null,
  CalendarAskHost: null,
}

/**
 * This and the menu below have no row of their own in the overlays, so the table above cannot hold
 * them; the second test adds them by hand.
 */
const deletion = () => askSharedDelete(sampleDay, task())
/**
 * Right-clicks the first task line on the page, so the page must be drawn by then. The click is a
 * promise, which the caller has to await.
 */
const menu = () => userEvent.click(document.querySelector('[data-task-line]')!, { button: 'right' })

/**
 * With an id, the same pages come up as another planner: nothing but the id differs, so whatever
 * closes then closes for the planner and not for its content.
 */
function openSample(id?: string): void {
  const { entry, data } = samplePlanner('en')
  plannerStore.useMemoryBook(id ? { ...entry, id } : entry, data)
}

/**
 * True while a dialog, a menu or the bar for selected tasks is in the layer of the overlays. The
 * same roles elsewhere in the document do not count.
 */
const lies = () =>
  document.querySelector(
    '#qm-overlays :is([role="dialog"], [role="alertdialog"], [role="menu"], [data-task-select-bar])',
  ) !== null

// First, as the code of each comes only once.
test('Esc right behind what asks for something over the page is for that: it stays away, and takes no letters', async () => {
  // Page and overlays share one root, as some of the openers start from what the page has drawn.
  const root = createRoot(document.body.appendChild(document.createElement('div')))
  onTestFinished(() => root.unmount())
  openSample()
  root.render([
    <PageFace key="page" kind="daily" day={sampleDay} week={sampleDay} front={null} />,
    <AllOverlays key="overlays" further={undefined} />,
  ])
  await vi.waitUntil(() => document.querySelector('[data-task-line]'))
  // Names of the overlays whose code was still on its way when Esc came.
  const late: string[] = []
  // Its rows come late, and not its code.
  const dateMenu = () =>
    document.querySelector('[data-page-date]')!.dispatchEvent(new MouseEvent('contextmenu', { bubbles: true }))
  // The menu of the date goes first, then the rows in their order. Those with null are skipped,
  // since they belong to no page.
  for (const [name, open] of Object.entries({ dateMenu, ...opened })) {
    if (!open) continue
    // Draws the request at once, so that the need for its code is known on the next line. An
    // ordinary render could come only after the key.
    flushSync(open)
    if (isCodeLoading()) late.push(name)
    // No await lies between the opening and this key, so it arrives before code that still has to
    // load. It starts at the focused element and bubbles, as a real key does.
    document.activeElement!.dispatchEvent(
      new KeyboardEvent('keydown', { key: 'Escape', bubbles: true, cancelable: true }),
    )
    // Everything that could still bring the overlay up gets its time, and a frame to be drawn in.
    // Without this wait, an empty layer would prove nothing.
    await Promise.all([codeLoaded(), import('../../paper/tools/date-menu-items.ts')])
    await nextFrame()
    // Two things at once: nothing lies over the page, and no overlay that never came still claims
    // the keys.
    await expect.poll(() => [lies(), isNobodys()], { message: name }).toEqual([false, true])
  }
  // Guards the test itself: had all the code been there already, no key would have come early and
  // the loop would pass without trying the case.
  expect(late).toContain('MoveTaskHost')
})

// Each row is one way for a page to give way. Its words complete the title of the test, and its
// function runs while an overlay is open.
test.each<[way: string, change: () => unknown]>([
  ['the next one, by the palette', () => runCommand('nav.flip', { delta: 1 })],
  ['one of another kind', () => sharedStore.setState({ kind: 'monthly' })],
  ['one that a key or another device has opened', () => navStore.setState({ day: addDaysToKey(sampleDay, 2) })],
  ['itself in another look', () => rearrange({ m: 'events' })],
  ['one of another planner', () => openSample('0B0E7C1A-0000-4000-8000-0000000000B2')],
  ['the shelf', openPlannerPicker],
  ['none, because the window closes', () => plannerStore.leave()],
])('what lies over a page closes as that gives way to %s', async (_, change) => {
  // Both lists of names must match, so an overlay without a row fails here, as does a row whose
  // overlay is gone.
  expect(Object.keys(opened).toSorted()).toEqual(Object.keys(overlays).toSorted())
  const root = createRoot(document.body.appendChild(document.createElement('div')))
  const stop = closeWithPage()
  onTestFinished(() => (stop(), root.unmount()))
  openSample()
  root.render([
    <PageFace key="page" kind="daily" day={sampleDay} week={sampleDay} front={null} />,
    <AllOverlays key="overlays" further={undefined} />,
  ])
  await vi.waitUntil(() => document.querySelector('[data-task-line]'))
  // Collects the names of what did not close instead of stopping at the first, so one run shows
  // all of them.
  const stay: string[] = []
  for (const [name, open] of Object.entries({ ...opened, 'a menu': menu, 'a deletion': deletion })) {
    if (!open) continue
    // Undoes whatever the last round changed: the planner or its look, the kind of page, the shelf
    // and the day. Each round thus opens its overlay over the same page.
    openSample()
    sharedStore.setState({ kind: 'daily' })
    closePicker()
    navStore.setState({ day: sampleDay })
    // What that closes is closed by now.
    await Promise.resolve()
    await open()
    // The overlay has to be seen before the page changes; otherwise one that never opened would
    // count as closed.
    await expect.poll(lies, { message: name }).toBe(true)
    await change()
    // The wait rejects after five seconds, which the catch turns into false. Only then is the name
    // noted below.
    if (await vi.waitUntil(() => !lies(), 5000).catch(() => false)) continue
    stay.push(name)
    // Closed by hand, so that what stayed is not taken for the overlay of the next round.
    closeFloating()
    await vi.waitUntil(() => !lies())
  }
  expect(stay).toEqual([])
})

test('a book that opens round the page, as on a tablet that is turned, closes nothing until it turns', async () => {
  openSample()
  const stop = closeWithPage()
  const root = createRoot(document.body.appendChild(document.createElement('div')))
  // The view of the open book is shared by the whole module, so it is put back to none for the
  // tests that follow.
  onTestFinished(() => (stop(), root.unmount(), deskSpreadView.setState({ view: null })))
  const onGone = vi.fn()
  // Stays mounted when it is told to close, so the spy counts every closing and not just the
  // first.
  const Panel = () => (useClosedWithPage(onGone), 'open')
  flushSync(() => root.render(<Panel />))
  const calls: number[] = []
  const show = async (spread: number | null) => {
    // Null stands for no open book. The cast is enough because closeWithPage reads only the kind
    // and the spread.
    deskSpreadView.setState({ view: spread === null ? null : ({ kind: 'daily', spread } as OpenBookView) })
    // The closing is queued as a microtask, so the count is taken one turn later.
    await Promise.resolve()
    calls.push(onGone.mock.calls.length)
  }
  for (const spread of [3, null, 3, 4]) await show(spread)
  // From none to 3, to none and to 3 again, one side has no spread, so the unchanged pages are
  // compared and nothing closes. From 3 to 4 both have one and they differ: one call.
  expect(calls).toEqual([0, 0, 0, 1])
})

test('what opens on a page that has just come stays', async () => {
  openSample()
  const stop = closeWithPage()
  // Two roots, so that the second panel can mount without drawing the first again.
  const roots = [createRoot(document.createElement('div')), createRoot(document.createElement('div'))]
  onTestFinished(() => (stop(), roots.forEach((root) => root.unmount())))
  const gone: string[] = []
  const Panel = ({ name }: { name: string }) => (useClosedWithPage(() => gone.push(name)), name)
  flushSync(() => roots[0]!.render(<Panel name="before" />))
  // The list of what lies over the page is taken during this change, and the closing itself waits
  // for a microtask. At this point only the first panel is on the list.
  navStore.setState({ day: addDaysToKey(sampleDay, 2) })
  // Has to be drawn synchronously: it must mount after the list was taken and before the closing
  // runs.
  flushSync(() => roots[1]!.render(<Panel name="since" />))
  await Promise.resolve()
  expect(gone).toEqual(['before'])
})
