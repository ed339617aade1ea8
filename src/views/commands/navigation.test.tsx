/*
 * Runs commands through the real runner and checks what ends up in view or in hand: pages, shelf,
 * drawer, editors and paper tools. The states live in stores shared by the whole file, so a test
 * sets the ones it depends on, and several put them back when they finish. Most tests first build
 * an awkward starting point, such as a covered page, a change of page still under way or an open
 * menu, then run the command and read the stores.
 */
import { createRoot } from 'react-dom/client'
import { flushSync } from 'react-dom'
import { expect, onTestFinished, test, vi } from 'vitest'
import { setSingleWindow } from '../../bridge/single-window.ts'
import { openPlannerPicker, pickerOpen, plannerPickerStore } from '../../book/shelf/planner-picker.ts'
import { closePadDrawer, padDrawerStore, togglePadDrawer } from '../../paper/pads/drawer/drawer-store.ts'
import { startCoverEditing } from '../../store/cover-editor/run.ts'
import { coverEditor } from '../../store/cover-editor/state.ts'
import { isMorphing, setKindMorph } from '../../store/nav/nav-store.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { bookEntry, plannerWith } from '../../store/testing.ts'
import { PopupMenu } from '../../ui/overlays/menus.tsx'
import { galleryListOpen, galleryOpenStore, openGalleryList } from '../../ui/state/gallery.ts'
import { overlayStore } from '../../ui/state/overlay-requests.ts'
import { chooseInkTool, holdPaperTools, paperInk, toggleInk } from '../../ui/state/paper-tools.ts'
import { addPhotoTarget } from '../../ui/state/photo-targets.ts'
import { pause } from '../../ui/state/waiting.ts'
import { runCommand } from './run.ts'

test.each([
  ['nav.flip', { delta: 1 }],
  ['nav.today', {}],
  ['nav.kind', { kind: 'daily' }],
  ['book.activate', { id: bookEntry(1).id }],
] as const)('the page that %s asks for is seen, also below the list of all pages or the shelf', async (name, args) => {
  plannerStore.useMemoryBook(bookEntry(1), plannerWith('하나'))
  galleryOpenStore.setState({ open: true })
  plannerPickerStore.setState({ open: true })
  await runCommand(name, args as never)
  expect([galleryListOpen(), pickerOpen()]).toEqual([false, false])
})

/**
 * Ways to hide the desk. The second leaves the shelf open below the list, so that both have to be
 * dealt with.
 */
const covers = {
  'the list of all pages': () => openGalleryList(),
  'the list of all pages over the shelf': () => {
    openPlannerPicker()
    openGalleryList()
  },
  'the cover editor': () => void startCoverEditing(bookEntry(1).id),
}
for (const [name, cover] of Object.entries(covers))
  test(`the shelf and the drawer are seen, also when they are asked for below ${name}`, async () => {
    plannerStore.useMemoryBook(bookEntry(1), plannerWith('하나'))
    // The shelf is no cover here; `shown` reports it apart, so that one lying open below can be
    // seen.
    const isCovered = () => galleryListOpen() || coverEditor().open !== null
    const shown = () => ({ covered: isCovered(), shelf: pickerOpen(), drawer: padDrawerStore.getState().open !== null })
    // Opened first to show that each cover puts the drawer away, which the next expectation
    // checks.
    togglePadDrawer()
    cover()
    expect(shown()).toMatchObject({ covered: true, drawer: false })
    await runCommand('ui.deskHome', {})
    await expect.poll(shown).toEqual({ covered: false, shelf: true, drawer: false })
    // Covered again, now with the shelf asked for before, which has to give way to the drawer.
    cover()
    await runCommand('ui.decorate', {})
    await expect.poll(shown).toEqual({ covered: false, shelf: false, drawer: true })
    // The drawer's store outlives the test, and the toggle at the start of the next one would
    // close a drawer left open.
    closePadDrawer()
  })

test.each([
  ['ui.penEditor', { id: 1 }, () => overlayStore.getState().pen !== null],
  ['ui.ddayEditor', {}, () => overlayStore.getState().dday !== null],
  ['ui.deskHome', {}, pickerOpen],
] as const)('%s right after other pages opens over the last one, which would close it', async (name, args, isOpen) => {
  plannerStore.useMemoryBook(bookEntry(1), plannerWith('하나'))
  overlayStore.getState().close()
  // Makes the old page take 50 ms to leave, so that the last command comes while pages may still
  // be changing.
  const shapes = vi.fn(() => pause(50))
  onTestFinished(setKindMorph({ out: shapes, in() {} }))
  // Two changes of kind in a row, each of which has to call `shapes` once.
  for (const kind of ['weekly', 'monthly']) await runCommand('nav.kind', { kind })
  await runCommand(name, args)
  // Looks every millisecond, to catch the state just as the editor or shelf opens. `isMorphing`
  // must be false by then, or the end of the change could still close what was opened.
  await vi.waitUntil(isOpen, { interval: 1 })
  expect([shapes.mock.calls.length, isMorphing()]).toEqual([2, false])
})

/**
 * Registers a target that claims to be a diary in front, without drawing one. Returns the function
 * that takes it away again.
 */
function showDiary(): () => void {
  const where = () => ({ ref: { k: 'diary', at: 'd:2026-03-11', pos: 'after' } as const, pageId: 'A' })
  return addPhotoTarget({ pageKey: 'A', part: 1, day: null, isInFront: () => true, where })
}

test.each([false, true])('whoever changes a pen over a diary holds what was held before (%s)', async (on) => {
  plannerStore.useMemoryBook(bookEntry(1), plannerWith('하나'))
  onTestFinished(showDiary())
  toggleInk(on)
  // Takes the pen whatever was held, so `on` is true in both cases.
  await runCommand('ink.paint', { pen: 1 })
  expect(paperInk.getState().on).toBe(true)
  // Opening the editor for the pen undoes that first press: with nothing in hand before, the hand
  // is empty again, and with a tool in hand it stays on.
  await runCommand('ui.penEditor', { id: 1 })
  expect(paperInk.getState().on).toBe(on)
})

test('on a touch screen the eraser also goes over handwriting where the page has some', async () => {
  setSingleWindow(true)
  onTestFinished(() => setSingleWindow(false))
  onTestFinished(() => toggleInk(false))
  // Gives false for an empty hand and otherwise the name of the tool, so one value tells both.
  const held = () => (({ on, tool }) => on && tool)(paperInk.getState())
  chooseInkTool('pen')
  // No page with handwriting is there yet, so erasing just lets go of the pen.
  await runCommand('ink.erase')
  expect(held()).toBe(false)
  // Stands for a page that is written on by hand. From here the same command has to take the
  // eraser.
  onTestFinished(holdPaperTools())
  await runCommand('ink.erase')
  expect(held()).toBe('eraser')
})

test.each([
  ['that only a stylus paints needs no tools for handwriting over that page', true, false],
  ['that fingers paint, too, is taken for both', false, true],
])('on a touch screen a highlighter for the timetable beside a diary %s', async (_, penOnly, on) => {
  setSingleWindow(true)
  onTestFinished(() => setSingleWindow(false))
  plannerStore.useMemoryBook(bookEntry(1), plannerWith('하나'))
  onTestFinished(showDiary())
  // Starts from another tool and an empty hand, so that the change of tool and paint shows even
  // where `on` stays false.
  paperInk.setState({ penOnly, tool: 'pen', on: false })
  onTestFinished(() => paperInk.setState({ penOnly: null, on: false }))
  await runCommand('ink.paint', { pen: 1 })
  // A stylus goes on in that colour.
  expect(paperInk.getState()).toMatchObject({ tool: 'paint', paint: 1, on })
})

test.each([
  ['ink.paint', { pen: 1 }],
  ['ink.off', {}],
  ['ink.erase', {}],
  ['ink.tool', { tool: 'pen' }],
] as const)(
  '%s takes a tool for the paper: a menu that lies over it would take the first stroke',
  async (name, args) => {
    plannerStore.useMemoryBook(bookEntry(1), plannerWith('하나'))
    const root = createRoot(document.body.appendChild(document.createElement('div')))
    onTestFinished(() => root.unmount())
    const close = vi.fn()
    // Rendered at once, so that the menu is already there when the command runs.
    flushSync(() => root.render(<PopupMenu x={10} y={10} items={[{ label: '회의', onSelect() {} }]} onClose={close} />))
    await runCommand(name, args as never)
    // The menu is asked to close exactly once. It stays rendered, as `close` is only a spy, until
    // the test unmounts it.
    expect(close).toHaveBeenCalledOnce()
  },
)
