// What only the host of a tablet can tell: its back button and its screen reader. And what a keyboard and a trackpad do there.
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { expect, onTestFinished, test, vi } from 'vitest'
import { cdp, page } from 'vitest/browser'
import { openSample, showSampleDay } from '../../book/open/testing.ts'
import type { Bridge } from '../../bridge/contract.ts'
import { getBridge, useBridge as installBridge } from '../../bridge/current.ts'
import { closePadDrawer, openPadDrawer } from '../../paper/pads/drawer/drawer-store.ts'
import { syncViewStore } from '../../store/shared/sync-view.ts'
import { sharedStore } from '../../store/shared/view-state.ts'
import { isBackBlocked } from '../../ui/input/back-step.ts'
import { Sheet } from '../../ui/overlays/sheet.tsx'
import { emitToolbarToast, showToast } from '../../ui/overlays/toast.ts'
import '../../ui/look/base.css'
import { deviceStore } from '../../ui/state/device.ts'
import { TabletForm } from './tablet-form.tsx'
import { zoomController } from './zoom.ts'

/**
 * Mounts the tablet form on a bridge made for the test and hands back three things: `host` to
 * change what the device reports, `render` to lay something over the form, and `back` to press the
 * back button. Bridge and device state are kept here and put back when the test ends.
 */
function showTablet() {
  const [bridge, device] = [getBridge(), deviceStore.getState()]
  const host = { handlers: [] as (() => boolean)[], screenReader: false }
  const onBack = (handler: () => boolean) => {
    // The newest handler goes to the front. `back` below asks them in that order and stops at the
    // first that answers true, so what was opened last is closed first.
    host.handlers.unshift(handler)
    return () => void host.handlers.splice(host.handlers.indexOf(handler), 1)
  }
  // `setKind` writes straight into the shared store, so a change of kind that the form asks of its
  // window shows up in the state the tests read.
  installBridge({
    ...bridge,
    app: { onBack } as NonNullable<Bridge['app']>,
    accessibility: { screenReader: async () => host.screenReader },
    window: { ...bridge.window, setKind: async (kind) => sharedStore.setState({ kind }) },
  })
  const size = { width: 820, height: 1180 }
  deviceStore.setState({ layout: { device: 'tablet' }, viewport: size, stable: size, allowSpread: false })
  openSample()
  showSampleDay()
  const root = createRoot(document.body.appendChild(document.createElement('div')))
  // Every call renders into the same root, so the form stays mounted while `over` comes and goes.
  // `flushSync` puts the result in the document before the call returns.
  const render = (over?: React.ReactNode) =>
    flushSync(() =>
      root.render(
        <>
          <TabletForm />
          {over}
        </>,
      ),
    )
  render()
  // The root is unmounted first, so the cleanups of the form still run against the bridge they
  // were set up with. The `true` replaces the whole device state instead of merging into it.
  onTestFinished(() => {
    root.unmount()
    installBridge(bridge)
    deviceStore.setState(device, true)
  })
  return { host, render, back: () => host.handlers.some((handler) => handler()) }
}

const zoom = () => zoomController.ui.getState().rest.z
/**
 * `dispatchEvent` returns false once a listener has called `preventDefault`, so the negation means
 * that the form took the event. This works only because `key` and `wheel` make their events
 * cancelable.
 */
const isTaken = (event: Event) => !document.querySelector('.tb-desk')!.dispatchEvent(event)
const key = (init: KeyboardEventInit) => new KeyboardEvent('keydown', { bubbles: true, cancelable: true, ...init })
const wheel = (init: WheelEventInit) => new WheelEvent('wheel', { bubbles: true, cancelable: true, ...init })

test('back closes a sheet, then fits the page, then goes to the days, and only then leaves', async () => {
  const { back, render } = showTablet()
  flushSync(() => sharedStore.setState({ kind: 'weekly' }))
  zoomController.zoomTo(2, undefined, false)
  // Closing renders the form again with nothing over it, and that is what removes the sheet.
  render(
    <Sheet label="A sheet" onClose={() => render()}>
      words
    </Sheet>,
  )
  // The three things that back undoes, read together, so each step also shows that the other two
  // were left as they were.
  const state = () => [document.querySelectorAll('.qm-sheet').length, zoom(), sharedStore.getState().kind]
  for (const after of [
    [0, 2, 'weekly'],
    [0, 1, 'weekly'],
    [0, 1, 'daily'],
  ]) {
    // The array is evaluated from left to right: first whether back is blocked, then the press
    // itself. The results arrive later, hence the poll.
    expect([isBackBlocked(), back()]).toEqual([true, true])
    await expect.poll(state).toEqual(after)
  }
  // Nothing is left to undo. No handler takes the press, which leaves it to the host.
  expect([isBackBlocked(), back()]).toEqual([false, false])
})

test('keys and a trackpad zoom, until a screen reader is switched on', async () => {
  const { host } = showTablet()
  // At rest the page is not zoomed in, so a plain wheel has nothing to move and passes by. Ctrl
  // with Alt is refused too, although Ctrl or Meta alone with the same key is a zoom command.
  expect([isTaken(wheel({ deltaY: 60 })), isTaken(key({ code: 'Equal', ctrlKey: true, altKey: true }))]).toEqual([
    false,
    false,
  ])
  // Browsers report a pinch on a trackpad as a wheel event with `ctrlKey`. A delta of -5 takes the
  // zoom to about 1.05, and the next poll shows that so small a zoom falls back to 1 by itself.
  isTaken(wheel({ deltaY: -5, ctrlKey: true }))
  expect(zoom()).toBeCloseTo(1.05)
  await expect.poll(zoom).toBe(1)
  isTaken(key({ code: 'Equal', metaKey: true }))
  await expect.poll(zoom).toBe(1.5)
  // The same wheel that was passed by at zoom 1 is taken at 1.5, where there is more page than the
  // screen shows.
  expect(isTaken(wheel({ deltaY: 60 }))).toBe(true)

  host.screenReader = true
  // The form is not told of the screen reader; it asks again when the visibility changes. The
  // event prompts that question, and the zoom goes back to 1 as the answer arrives.
  document.dispatchEvent(new Event('visibilitychange'))
  await expect.poll(zoom).toBe(1)
  expect(isTaken(key({ code: 'Equal', ctrlKey: true }))).toBe(false)
  host.screenReader = false
  document.dispatchEvent(new Event('visibilitychange'))
  // The controller is one object for all tests in the file, so this one waits until it is enabled
  // again.
  await expect.poll(() => zoomController.enabled).toBe(true)
})

test('the toast that an action raises outlasts the one that was pressed', async () => {
  showTablet()
  // A pill on its way out is still in the document, so it is left out by its class.
  const shown = () => document.querySelector('.tb-toast:not(.leaving) > span')?.textContent
  const action = { label: 'Undo', run: () => showToast('Moved back', { ms: 60_000 }) }
  flushSync(() => void emitToolbarToast({ glyph: 'calendar', text: 'Moved', action, ms: 60_000 }))
  document.querySelector<HTMLElement>('.tb-toast > button')!.click()
  // Longer than the 260 ms a leaving pill has. If the end of the old toast cleared the row
  // whatever it showed, the new one would be gone by now.
  await new Promise((left) => setTimeout(left, 600))
  expect(shown()).toBe('Moved back')
})

test('a toast stands above the open drawer', async () => {
  showTablet()
  onTestFinished(closePadDrawer)
  openPadDrawer('pad')
  showToast('Deleted', { ms: 60_000 })
  const edgeOf = (selector: string, edge: 'top' | 'bottom') =>
    document.querySelector(selector)?.getBoundingClientRect()[edge]
  await expect.poll(() => edgeOf('.tb-dmenu', 'top')).toBeDefined()
  // Drawer and toast move into place, and their edges mean nothing until every animation has
  // ended.
  await vi.waitFor(() => expect(document.getAnimations()).toEqual([]))
  expect(edgeOf('.tb-toast', 'bottom')).toBeLessThan(edgeOf('.tb-dmenu', 'top')!)
})

test('the sign that sync is at work stands still for those who want less motion', async () => {
  // This local `page` is the session of the browser's debugging protocol and hides the imported
  // `page` within the test.
  const page = cdp() as unknown as { send(method: string, parameters: object): Promise<void> }
  const wish = (value: string) =>
    page.send('Emulation.setEmulatedMedia', { features: [{ name: 'prefers-reduced-motion', value }] })
  const view = syncViewStore.getState()
  // The wish is returned so that the runner waits until the emulated setting has been cleared.
  onTestFinished(() => {
    syncViewStore.setState(view, true)
    return wish('')
  })
  showTablet()
  flushSync(() => syncViewStore.setState({ ready: true, available: true, inGroup: true, state: 'syncing' }))
  const moves = () => document.querySelector('.tb-sync')!.getAnimations({ subtree: true }).length
  await wish('no-preference')
  expect(moves()).toBe(1)
  await wish('reduce')
  expect(moves()).toBe(0)
})

test('a finger between two buttons of the rail presses one of them, and none takes the edge of its neighbour', async () => {
  // The real window gets the size that `showTablet` writes into the store. `elementFromPoint`
  // finds nothing outside the window, so a smaller one would lose the lower buttons.
  await page.viewport(820, 1180)
  showTablet()
  const buttons = [...document.querySelectorAll<HTMLButtonElement>('.tb-rail .tb-rb')]
  // `inward` counts from the edge into the button, and below zero out of it. For a button from 100
  // to 144, 1 at the top is 101 and -2 at the bottom is 146.
  const pressedAt = (button: Element, edge: 'top' | 'bottom', inward: number) => {
    const { left, width, [edge]: y } = button.getBoundingClientRect()
    return document.elementFromPoint(left + width / 2, y + (edge === 'top' ? inward : -inward))?.closest('button')
  }
  // Makes sure that the sample has a disabled button, since the loop treats those differently.
  expect(buttons.filter((button) => button.disabled).length).toBeGreaterThan(0)
  for (const button of buttons)
    for (const edge of ['top', 'bottom'] as const) {
      expect(pressedAt(button, edge, 1)).toBe(button)
      // Two pixels outside an enabled button a press must still land on some button; which of the
      // two neighbours gets it is left open.
      if (!button.disabled) expect(pressedAt(button, edge, -2)).toBeTruthy()
    }
})
