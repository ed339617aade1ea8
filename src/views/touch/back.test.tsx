// Whatever lies on top of the page of a phone is closed by its back button, and only then does the button leave the app.
import { createRoot } from 'react-dom/client'
import { expect, onTestFinished, test, vi } from 'vitest'
import { createBrowserBridge } from '../../bridge/browser.ts'
import { useBridge } from '../../bridge/current.ts'
import { watchBackTarget } from '../../devices/touch/back-watch.ts'
import { openQuickPad } from '../../devices/touch/pads/sheet-state.ts'
import { openBookmarkList } from '../../paper/bookmarks/state.ts'
import { usePicked } from '../../paper/gestures/picked.ts'
import { openLedgerDialog } from '../../paper/ledger/dialog-store.ts'
import { newMonthEvent } from '../../paper/monthly/events/open.ts'
import { toTasksQuestionStore } from '../../paper/pads/to-tasks.ts'
import { reminderStore } from '../../paper/reminders/state.ts'
import { repeatFlowStore } from '../../paper/repeats/flow.ts'
import { sampleDay as day, samplePlanner } from '../../paper/sample-planner.ts'
import { taskDetailAskStore } from '../../paper/tasks/details.ts'
import { askMove } from '../../paper/tasks/move/requests.ts'
import { startMultiSelect } from '../../paper/tasks/select/selection.ts'
import { askSharedDelete, openShareTask } from '../../paper/tasks/sharing/requests.ts'
import { skipAskStore } from '../../paper/tools/skip-request.ts'
import { plannerStore as planner } from '../../store/planner-store.ts'
import { askQuestion } from '../../ui/overlays/question.tsx'
import { pretendDevice } from '../../ui/state/device.ts'
import { openGalleryList } from '../../ui/state/gallery.ts'
import { overlayStore } from '../../ui/state/overlay-requests.ts'
import { openAllPadsSheet } from '../../paper/pads/desk/all-pads-store.ts'
import { overlays } from '../shell/overlays.ts'
import { touchOverlays } from './overlays.ts'

/**
 * Runs one press-by-press check for each thing that can lie over a phone's page. `openPhone` must
 * come first, because it sets the bridge, the device form and the sample planner that the openers
 * and overlays then read. An opener puts a request in a store, an overlay answers it by drawing a
 * panel, and `back()` is pressed until that panel has left the document. One more press must then
 * find no taker. The last test does the same for something picked on the page, which has no panel.
 */
function openPhone() {
  const handlers: (() => boolean)[] = []
  const onBack = (handler: () => boolean) => {
    handlers.push(handler)
    return () => void handlers.splice(handlers.indexOf(handler), 1)
  }
  const never = () => () => {}
  // The spread comes first, so this `app` replaces any that the browser bridge brings. Its
  // `onBack` collects handlers in the array above, which is how the test can press back itself.
  useBridge({ ...createBrowserBridge(), app: { onBack, onPause: never, onResume: never } })
  pretendDevice('phone')
  const { entry, data } = samplePlanner('ko')
  planner.useMemoryBook(entry, data)
  let wantsBack = false
  const stop = watchBackTarget((wanted) => void (wantsBack = wanted))
  const root = createRoot(document.body.appendChild(document.createElement('div')))
  // Registered with the test runner, so it also runs when an expectation fails. Otherwise a root
  // or a bridge would stay behind for the next test.
  onTestFinished(() => {
    root.unmount()
    stop()
    useBridge(null)
  })
  // Asks the newest handler first and stops at the first that returns true, so one press closes
  // one thing. Without handlers `some` gives false: nobody wanted the press. `wantsBack` is a
  // function because the variable changes after this return.
  return { root, back: () => handlers.toReversed().some((handler) => handler()), wantsBack: () => wantsBack }
}

/**
 * The `!` holds only after `openPhone` has put the sample book in the store, so this and the two
 * helpers below are functions called from within an opener.
 */
const book = () => planner.getState().dataOf!
const pad = () => ({ kind: 'pad', bookId: book(), ns: 'pad-2026-03', id: 'none' }) as const
const anchor = { x: 100, y: 200, width: 1, height: 1 }
const task = () => planner.getState().day(day).tasks[0]!.id
const PANELS = '[role="dialog"], [role="alertdialog"], [role="menu"], [role="toolbar"], [data-keep-focus]'

/**
 * Each entry is a function, not a finished request: the table is built when the module loads,
 * before a planner is there to take ids from.
 */
const openers: [name: string, open: () => void][] = [
  ['a reminder', () => reminderStore.setState({ ask: { day, id: task() } })],
  ['a task that moves', () => askMove({ planner, day, ids: [task()], kind: 'move' })],
  ['a task that is carried on', () => askMove({ planner, day, ids: [task()], kind: 'carry' })],
  ['the details of a task', () => taskDetailAskStore.setState({ ask: { planner, day, id: task() } })],
  ['tasks that are picked together', () => startMultiSelect(planner, day, task())],
  ['a question', () => askQuestion({ body: 'Sure?', ok: 'Yes', onOk() {} })],
  ['a day that is skipped', () => skipAskStore.setState({ ask: { day, follow: false } })],
  ['the menu of a page', () => overlayStore.getState().openPage(day, { where: 'page' })],
  ['a D-day', () => overlayStore.getState().openDDay(day)],
  ['a pen', () => overlayStore.getState().openPen(planner.getState().data.prefs.categories[0]!.id)],
  ['the bookmarks', () => openBookmarkList()],
  ['all pages', openGalleryList],
  ['all memo pads', openAllPadsSheet],
  ['the settings', () => overlayStore.getState().openSettings('about')],
  ['a new event', () => newMonthEvent(planner, day)],
  [
    'a task that is to repeat',
    () => repeatFlowStore.setState({ open: { kind: 'create', book: book(), day, taskId: task(), anchor } }),
  ],
  ['a task that others are to have', () => openShareTask(day, task())],
  ['a shared task that is deleted', () => askSharedDelete(day, task())],
  [
    'a pad whose lines become tasks',
    () => toTasksQuestionStore.setState({ question: { pad: pad(), lines: 2, hasInk: false } }),
  ],
  ['a quick pad', openQuickPad],
  ['the fixed payments', () => openLedgerDialog(planner, { mode: 'fixed', month: day.slice(0, 7) })],
]
for (const [name, open] of openers)
  test(`back closes ${name}`, async () => {
    const { root, back, wantsBack } = openPhone()
    // Touch overlays are spread last, so under a shared key they replace the one of the shell,
    // such as `DrawerHost`.
    root.render(Object.entries({ ...overlays, ...touchOverlays }).map(([key, Overlay]) => <Overlay key={key} />))
    open()
    // Overlays are imported on first need, so the panel comes some time after the request. Waiting
    // for `wantsBack` too keeps the first press from coming before a handler is ready.
    await vi.waitUntil(() => document.querySelector(PANELS) && wantsBack())
    // A field in it is left first.
    for (let press = 0; press < 3 && document.querySelector(PANELS); press++) {
      expect(back()).toBe(true)
      // A panel may leave the document later than the press that closes it. Three presses are the
      // limit, so a panel that never closes fails below and does not loop forever.
      await new Promise((passed) => setTimeout(passed, 500))
    }
    // The document is searched before the extra press, so that press cannot hide a panel that was
    // still open.
    expect([document.querySelector(PANELS), back()]).toEqual([null, false])
  })

test('back lets go of what is picked on the page', async () => {
  const { root, back, wantsBack } = openPhone()
  // Rendering null unmounts `Photo`, and with it the hook that held the pick; that is what the
  // wait for `wantsBack` to turn false relies on.
  const letGo = vi.fn<() => void>(() => root.render(null))
  const Photo = () => (usePicked({ own: 'img', onKey: () => false, letGo }), null)
  root.render(<Photo />)
  await vi.waitUntil(wantsBack)
  expect(back()).toBe(true)
  await vi.waitUntil(() => !wantsBack())
  // One call in total, and the second press returns false: the pick was let go once and takes no
  // further press.
  expect([letGo.mock.calls.length, back()]).toEqual([1, false])
})
