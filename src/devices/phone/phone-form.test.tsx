/*
 * Mounts the whole phone form in a browser page on a pretended host and checks what passes between
 * the two and what the user gets to see. Tests begin with openOnHost, which puts the bridge in
 * place, fills the planner with sample data, starts the watchers and renders. The host it returns
 * carries the log of calls and the handlers that were subscribed, so a test can play the system's
 * part. The stores outlive a test, so settings such as the week's start or the ink are put back by
 * onTestFinished. Effects come late, which is why most checks poll.
 */
import { createRoot } from 'react-dom/client'
import { expect, onTestFinished, test, vi } from 'vitest'
import { createBrowserBridge } from '../../bridge/browser.ts'
import { useBridge } from '../../bridge/current.ts'
import type { KeyboardChange } from '../../bridge/members/device.ts'
import { setSingleWindow } from '../../bridge/single-window.ts'
import type { PageKind } from '../../core/records/types.ts'
import { sampleDay, samplePlanner } from '../../paper/sample-planner.ts'
import { editTaskRow } from '../../paper/tasks/row-editing.ts'
import { setWeekStart } from '../../store/device/week-start.ts'
import { navStore, setTurnHook } from '../../store/nav/nav-store.ts'
import { switchKind } from '../../store/nav/open.ts'
import { startNavSync } from '../../store/nav/sync.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { sharedStore } from '../../store/shared/view-state.ts'
import { paintSlotEvents } from '../../ui/input/events.ts'
import { installDesignTokens } from '../../ui/look/tokens.ts'
import { PopupMenu } from '../../ui/overlays/menus.tsx'
import { showToast } from '../../ui/overlays/toast.ts'
import { pretendDevice, watchKeyboard, watchViewport } from '../../ui/state/device.ts'
import { toggleInk } from '../../ui/state/paper-tools.ts'
import { phoneUiStore, showSnack } from '../../ui/state/phone-ui.ts'
import { applyAppearance } from '../touch/apply-appearance.ts'
import { watchBackTarget } from '../touch/back-watch.ts'
import { installInputHaptics } from '../touch/input-haptics.ts'
import { activePaperCamera } from './camera/paper-camera.ts'
import { PhoneForm } from './phone-form.tsx'

/** The form on a host that has everything a phone's has, and writes down what it is told. */
async function openOnHost({ screenReader = false } = {}) {
  const told: string[] = []
  // Makes a recorder for one kind of call. A list is logged by its length and a missing argument
  // by the bare name: two rectangles given to tell('excluded') become 'excluded 2', and true given
  // to tell('wants back') becomes 'wants back true'.
  const tell =
    (name: string) =>
    (what: unknown = '') =>
      void told.push(`${name} ${Array.isArray(what) ? what.length : String(what)}`.trim())
  // Both handlers are placeholders until something subscribes and the services below overwrite
  // them. A test may take keyboard out of the host only after openOnHost has resolved, or it would
  // hold the placeholder.
  const host = { told, back: () => false, keyboard: (_change: KeyboardChange) => {} }
  const never = () => () => {}
  const services = {
    window: { ...createBrowserBridge().window, setKind: async (kind: PageKind) => sharedStore.setState({ kind }) },
    haptics: { impact: tell('impact'), selection: tell('tick') },
    app: { onBack: (handler: () => boolean) => ((host.back = handler), () => {}), onPause: never, onResume: never },
    keyboard: { onChange: (hear: typeof host.keyboard) => ((host.keyboard = hear), () => {}), show() {}, hide() {} },
    accessibility: { screenReader: async () => screenReader },
    system: {
      // A scale of 3 is more than the form grants: the first test finds 2 in the style, so this
      // also tries the upper limit.
      appearance: async () => ({ dark: true, fontScale: 3 }),
      onAppearanceChange: never,
      setAppearance() {},
      setBarStyle: tell('bars'),
      gestureExclusion: tell('excluded'),
    },
  }
  // The services lie over the browser's bridge, so members they do not name keep the browser's
  // behaviour. The bridge has to be in place before the watchers start and the form mounts, as
  // effects ask for it then.
  useBridge({ ...createBrowserBridge(), ...services })
  setSingleWindow(true)
  installDesignTokens()
  pretendDevice('phone')
  const { entry, data } = samplePlanner('ko')
  plannerStore.useMemoryBook(entry, data)
  sharedStore.setState({ kind: 'daily' })
  // Each call starts a watcher and returns what ends it; the clean-up runs through this list.
  const stops = [
    watchViewport(),
    startNavSync(),
    watchKeyboard(services.keyboard),
    applyAppearance(services.system),
    installInputHaptics(),
    watchBackTarget(tell('wants back')),
  ]
  // Set before the render, so the form opens on the sample day at once.
  navStore.getState().set({ day: sampleDay })
  const root = createRoot(document.body.appendChild(document.createElement('div')))
  root.render(<PhoneForm />)
  // Undone in reverse: the form goes while its watchers and bridge still stand, and the bridge
  // goes last.
  onTestFinished(() => {
    root.unmount()
    for (const stop of stops) stop()
    useBridge(null)
  })
  // render only schedules the work, and the bars wait for the planner's data. A head bar in the
  // document means that both are through.
  await vi.waitUntil(() => document.querySelector('.ph-head'))
  return host
}

const view = () => phoneUiStore.getState().view
/**
 * Undefined when no toast is up, which is how a test sees that one was withdrawn.
 */
const snack = () => document.querySelector('.ph-toast-text')?.textContent

test('a host gives its look and its keyboard, and hears of bars, corners and painted hours', async () => {
  const { told, keyboard } = await openOnHost()
  const { dataset, style } = document.documentElement
  // The log may hold other entries too, and in any order.
  await expect.poll(() => told).toEqual(expect.arrayContaining(['bars light', 'excluded 2']))
  expect([dataset.theme, style.getPropertyValue('--qm-font-scale')]).toEqual(['dark', '2'])

  const cell = { source: 'daily', day: sampleDay, slot: 6, prev: 5, hour: true } as const
  // Emptied in place, because the recorders push to this very array.
  told.length = 0
  // The same hour is painted once by mouse and once by finger, and just one of the two is felt.
  for (const pointerType of ['mouse', 'touch']) paintSlotEvents.emit({ ...cell, pointerType })
  expect(told).toEqual(['impact medium'])

  editTaskRow(plannerStore, sampleDay, 14)
  keyboard({ visible: true, height: 400 })
  // The keyboard's upper edge is at innerHeight - 400. The bar has to end 6 above it, and the
  // field being edited more than 50 above the end of the bar.
  await expect.poll(() => document.querySelector('.ph-kbar')?.getBoundingClientRect().bottom).toBe(innerHeight - 406)
  await expect.poll(() => document.activeElement!.getBoundingClientRect().bottom).toBeLessThan(innerHeight - 456)
  keyboard({ visible: false, height: 0 })
})

// Each host.back() is one press of the system's back. True means that the form used it for a step
// of its own, false that nothing was left to leave and the system may act.
test('going back leaves the zoom, then the week, and then is the system’s', async () => {
  const host = await openOnHost()
  switchKind('weekly')
  // The camera takes up the new kind after a render; sent to 'time' earlier, it would still aim at
  // the day.
  await expect.poll(() => activePaperCamera()!.aims.kind).toBe('weekly')
  activePaperCamera()!.go('time', { animate: false })
  // The host is told beforehand whether back is wanted, so the report has to come before the first
  // press.
  await expect.poll(() => host.told).toContain('wants back true')
  expect(host.back()).toBe(true)
  await expect.poll(view).toBe('page')
  expect(host.back()).toBe(true)
  await expect.poll(() => sharedStore.getState().kind).toBe('daily')
  expect(host.back()).toBe(false)
  // Older reports stay in the log, so only the latest one counts.
  await expect.poll(() => host.told.findLast((each) => each.startsWith('wants'))).toBe('wants back false')
})

test('in a week from Sunday a press on a column opens the day that stands there', async () => {
  setWeekStart('sunday')
  onTestFinished(() => setWeekStart('monday'))
  await openOnHost()
  switchKind('weekly')
  const zones = () => [...document.querySelectorAll<HTMLElement>('[data-tap]')]
  await expect.poll(() => zones().length).toBe(7)
  const columns = [...document.querySelectorAll<HTMLElement>('[data-page] [data-week-day]')]
  // The zones that take the press are elements apart from the columns drawn on the page, so both
  // have to list the days in the same order.
  expect(zones().map((zone) => zone.dataset.tap)).toEqual(columns.map((column) => column.dataset.weekDay))
  // With Sunday first the week runs from 8 to 14 March 2026, and index 1 is Monday the 9th.
  // Counted from Monday, the same index would open the 10th.
  zones()[1]!.click()
  await expect.poll(() => navStore.getState().day).toBe('2026-03-09')
})

test('a screen reader keeps the desk away', async () => {
  await openOnHost({ screenReader: true })
  const camera = activePaperCamera()!
  // The host answers by a promise, so the camera hears of the screen reader some time after the
  // mount.
  await expect.poll(() => camera.aims.deskOff).toBe(true)
  // At 0.6 of the fitting scale the page is smaller than the screen. Once the pinch settles, the
  // camera has to be back on the page at exactly fitU instead of resting farther out.
  camera.drive(camera.aims.centredCam(0.6 * camera.aims.fitU))
  camera.settlePinched()
  expect([camera.view, camera.stage.pose.u]).toEqual(['page', camera.aims.fitU])
})

test('a toast about the next page outlasts the turn to it, and an action keeps the toast that it raises', async () => {
  await openOnHost()
  // However slow the machine, this turn does not count as an endless one.
  const clock = vi.spyOn(performance, 'now').mockReturnValue(performance.now())
  onTestFinished(() => clock.mockRestore())
  // Says that a turn is still going on. Waiting for four calls shows that the toast is held back
  // by asking again and again, not by a single look.
  const turning = vi.fn(() => true)
  setTurnHook(null, turning)
  // Nothing was done yet, which the action says.
  showToast('turned', { ms: 600_000, undo: plannerStore })
  await vi.waitUntil(() => turning.mock.calls.length >= 4)
  // The day changes while the turn still counts as running; only then is the hook taken away. The
  // toast has to appear after both.
  navStore.getState().set({ day: '2026-03-12' })
  setTurnHook(null, null)
  await expect.poll(snack).toBe('turned')
  // With nothing to undo, the action raises a toast of its own to say so. Closing the pressed
  // toast must not take the new one with it.
  document.querySelector<HTMLElement>('.ph-toast-action')!.click()
  await expect.poll(snack).toMatch(/되돌릴 수는 없어요/)
})

test('with a pen for handwriting in the hand strokes go through a toast, but not through its button', async () => {
  await openOnHost()
  toggleInk(true)
  onTestFinished(() => toggleInk(false))
  // Ten minutes, so the toast cannot run out during the checks.
  showSnack({ text: 'said', ms: 600_000, action: { label: 'Undo', run() {} } })
  // Asks what a press at the middle of the part would hit. elementFromPoint passes over elements
  // without pointer events, so false means that a stroke there goes to whatever lies beneath the
  // toast.
  const takesPress = (part: string) => {
    const { x, y, width, height } = document.querySelector(part)!.getBoundingClientRect()
    return document.elementFromPoint(x + width / 2, y + height / 2)?.closest('.ph-toast') != null
  }
  await vi.waitUntil(() => document.querySelector('.ph-toast-action'))
  await expect.poll(() => takesPress('.ph-toast-action')).toBe(true)
  expect(takesPress('.ph-toast-text')).toBe(false)
})

// A finger that goes sideways turns the page.
test.each([
  ['touch', 150, 400],
  ['pen', 250, 300],
])('a stroke over a whole page, where nobody can write by hand yet, is told so: %s', async (pointerType, x, y) => {
  await openOnHost()
  toggleInk(true)
  onTestFinished(() => toggleInk(false))
  const zone = await vi.waitUntil(() => document.querySelector('[data-tap]'))
  // Without bubbling, the events would end at the zone and miss handlers higher up. The shared
  // pointerId makes one stroke of the two.
  const pointer = { bubbles: true, isPrimary: true, pointerId: 3, pointerType }
  // Both strokes start at 150, 300 and cover 100 pixels: the finger straight down to y 400, the
  // pen sideways to x 250.
  zone.dispatchEvent(new PointerEvent('pointerdown', { ...pointer, clientX: 150, clientY: 300 }))
  zone.dispatchEvent(new PointerEvent('pointermove', { ...pointer, clientX: x, clientY: y }))
  await expect.poll(snack).toBe('필기는 속지와 메모지 위에 할 수 있어요.')
})

test('what a menu deletes comes back by the toast’s button; a deletion that tells of itself gets no second toast', async () => {
  await openOnHost()
  // A root of its own, so the menu stands outside the form's tree and the toast still has to reach
  // the form.
  const menu = createRoot(document.body.appendChild(document.createElement('div')))
  onTestFinished(() => menu.unmount())
  const tasks = () => plannerStore.getState().day(sampleDay).tasks
  const before = tasks()
  // Shows a menu with one row, waits until the row is there and presses it. onClose empties the
  // root, so the next round does not find the old row.
  async function choose(onSelect: () => void): Promise<void> {
    const close = () => menu.render(null)
    menu.render(<PopupMenu x={10} y={10} items={[{ label: 'Delete', danger: true, onSelect }]} onClose={close} />)
    const row = await vi.waitUntil(() => document.querySelector<HTMLElement>('[role="menuitem"]'))
    row.click()
  }
  await choose(() => plannerStore.deleteTask(sampleDay, before[0]!.id))
  await expect.poll(snack).toBe('지웠어요')
  expect(tasks()).toHaveLength(before.length - 1)
  // Written after the deletion, so a plain step back would take this away first. The toast's
  // button has to bring back the task and leave the comment alone.
  plannerStore.setComment(sampleDay, '그 뒤에 쓴 것')
  document.querySelector<HTMLElement>('.ph-toast-action')!.click()
  expect([tasks(), plannerStore.getState().day(sampleDay).comment]).toEqual([before, '그 뒤에 쓴 것'])

  await choose(() => plannerStore.deleteTask(sampleDay, before[0]!.id))
  await expect.poll(snack).toBe('지웠어요')
  // Undone by another way than the button, the deletion leaves the toast nothing to offer, so it
  // has to go.
  plannerStore.undo()
  await expect.poll(snack).toBeUndefined()

  // The row's own toast comes up during onSelect, and the menu's general one must not replace it.
  await choose(() => {
    plannerStore.deleteTask(sampleDay, before[0]!.id)
    showToast('told')
  })
  await expect.poll(snack).toBe('told')
})
