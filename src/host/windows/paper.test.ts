// The planner's window as a sheet of paper, with its rings and its palette, as a person moves and changes it.
import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test } from 'vitest'
import type { BusMessage } from '../../bridge/records.ts'
import type { Rect } from '../../core/base/rect.ts'
import { padFitOf } from '../../core/window/page-frames.ts'
import { EDGE_HANDLE } from '../../core/window/palette-edge.ts'
import type { RecordedWindow } from '../desktop/recorded.ts'
import { heard, settled, startTestHost, type TestHost } from '../start/test-host.ts'

/**
 * Both are set anew before each test. A test that starts a host of its own must read host.planner,
 * because planner still points to the window of the host from beforeEach.
 */
let host: TestHost
let planner: RecordedWindow
/**
 * Looks the window up at the moment of the call, so it works only once the host has started. The
 * exclamation mark hides a miss: an unknown view gives undefined and fails at its first use.
 */
const find = (view: string) => host.desktop.windows.all().find((window) => window.view() === view)!
// For needsOnboarding a missing flag is reason enough to ask for the first run where a library
// exists and the settings can be written.
beforeEach(async () => {
  host = await startTestHost({ settings: { onboardingDone: true } })
  planner = host.planner
})
afterEach(() => host.end())

/** Lets a change of the window run to its end. */
async function pass(ms: number): Promise<void> {
  // One large leap would not do: a change awaits one timer before it sets the next, as underVeil
  // does with its pause and then its glide. Small steps let each part start in its turn. The time
  // is rounded up to whole steps, so 50 runs as 60.
  for (let left = ms; left > 0; left -= 20) {
    host.clock.pass(20)
    // Promise callbacks that are ready run before this resolves, so the code under test can set
    // its next timer before the clock goes on.
    await new Promise((done) => setImmediate(done))
  }
}
const press = async (keys: string) => {
  planner.emit('keyPressed', { keys })
  await pass(600)
}
const shared = async () => (await planner.call('shared.get')) as Record<string, unknown>
const awayFrom = (window: RecordedWindow) => {
  const [at, paper] = [window.bounds(), planner.bounds()]
  return [at.x - paper.x, at.y - paper.y]
}
/** As the desktop tells a drag: before each step, and after it. */
function drag(to: Partial<Rect>, ended = true): void {
  // Fields that are not given stay as they are. The order below counts: willMove is told while the
  // window still has its old bounds, moved once it has the new ones. With ended false the drag
  // stays open for a further step.
  const bounds = { ...planner.bounds(), ...to }
  planner.emit('willMove', { to: bounds })
  planner.setBounds(bounds)
  planner.emit('moved', { bounds, ended })
}

test('rings and palette show with the page and go along while it is dragged', () => {
  const [rings, palette] = [find('rings'), find('palette')]
  expect([planner, rings, palette].map((window) => window.state().visible)).toEqual([true, true, true])
  const before = [awayFrom(rings), awayFrom(palette)]
  drag({ x: 500, y: 60 }, false)
  drag({ x: 420, y: 90 })
  expect([awayFrom(rings), awayFrom(palette)]).toEqual(before)
  // Where the palette would leave the screen it stands on the other side.
  drag({ x: 1300 }, false)
  // On the right of the page the palette would begin beyond 1300, the page's own left edge, so a
  // smaller x proves the change of side.
  expect(palette.bounds().x).toBeLessThan(1300)
})

test('a palette that still draws itself has its size before it is seen', async () => {
  const palette = find('palette')
  // With drawn false, setSize returns early: it neither records the size as the full one nor lays
  // anything out, and it touches the bounds only of a hidden window. The palette is visible here,
  // so its height stays 560.
  palette.send('palette.setSize', 90, 700, { edge: 'right', drawn: false })
  // A card that shows is not pulled from under its own drawing.
  expect(palette.bounds().height).toBe(560)
  planner.send('palette.hide')
  palette.send('palette.setSize', 90, 700, { edge: 'right', drawn: false })
  // Now that it is hidden, the same message reaches the window at once, yet does not bring it into
  // sight.
  expect([palette.bounds().height, palette.state().visible]).toEqual([700, false])
  planner.send('palette.show')
  expect(palette.state().visible).toBe(true)
})

test('the planner gets the keys back from the palette’s list of colours', () => {
  const palette = find('palette')
  const focused = () => [palette, planner].map((window) => window.state().focused)
  // The palette's focused handler passes the keys on to the planner unless focusable is set, so
  // setFocusable has to set that before it asks for the focus.
  palette.send('palette.setFocusable', true)
  expect(focused()).toEqual([true, false])
  // The planner is given the focus only if the palette had it until now, so this half of the test
  // builds on the half before.
  palette.send('palette.setFocusable', false)
  expect(focused()).toEqual([false, true])
})

test('day and week have windows of their own shape; straight back leads to the very frame', async () => {
  const daily = planner.bounds()
  const done = planner.call('window.setKind', 'weekly')
  // This comes while the paper is still daily. Run at once, morph would find the kind unchanged
  // and return, and the page would end up weekly. It has to wait for the first change, which the
  // two full rounds of out and in below confirm.
  const again = planner.call('window.setKind', 'daily')
  await pass(700)
  expect(planner.bounds().width).toBeGreaterThan(1200)
  await pass(900)
  await Promise.all([done, again])
  // The frame is the same because frameIn works from the paper's spot and the width chosen for the
  // kind, not from the weekly frame that is being left.
  expect([planner.bounds(), (await shared()).kind]).toEqual([daily, 'daily'])
  const phases = heard(planner, 'bus.on').map((message) => (message as { payload: { phase?: string } }).payload?.phase)
  expect(phases.filter(Boolean)).toEqual(['out', 'in', 'out', 'in'])
})

test.for([
  ['leaves it', { x: 0, y: 0 }, 400],
  ['rests', null, 1000],
] as const)('a palette that is pressed as the page changes stays under the hand until that %s', async ([, to, ms]) => {
  const palette = find('palette')
  const lay = palette.bounds()
  // A press counts as a hand on the palette only while the pointer overlaps its bounds, so the
  // pointer is put just inside the corner.
  host.desktop.answer('pointer', { x: lay.x + 9, y: lay.y + 9 })
  const press = () => palette.send('bus.post', { type: 'input.pressed' })
  press()
  void planner.call('window.setKind', 'weekly')
  await pass(900)
  // The second press renews the hold of 1500 ms. After the next 1000 ms it still counts, while the
  // first would be 1900 ms old. A hand that leaves frees the palette at once, so 400 ms are
  // enough; one that rests needs another 500 ms before the glide even starts, hence 1000.
  press()
  await pass(1000)
  expect([planner.bounds().width > 1200, palette.bounds()]).toEqual([true, lay])
  if (to) host.desktop.answer('pointer', to)
  await pass(ms)
  const { x, width } = planner.bounds()
  expect(palette.bounds().x).toBe(x + width + EDGE_HANDLE.gap)
  // The page hears what has only come under the hand.
  const { height } = lay
  // The message is sent only when the hand no longer presses but lies over the place the palette
  // is leaving. A pointer at 0,0 is not there, so the first case expects none.
  const told = heard(planner, 'bus.on').filter((message) => (message as BusMessage).type === 'input.uncovered')
  if (to) expect(told).toEqual([])
  else expect(told.at(-1)).toMatchObject({ payload: { x: lay.x, y: lay.y, height } })
})

test('a slow computer keeps the window in the shape of its page until the veil lies there, and takes no steps to the next one', async () => {
  const daily = planner.bounds()
  host.veil.slow = true
  void planner.call('window.setKind', 'weekly')
  // The wait for the veil lasts up to 4000 ms, so after 2000 the window must still have its daily
  // frame.
  await pass(2000)
  expect(planner.bounds()).toEqual(daily)
  host.veil.drawn()
  // A single step is enough: underVeil noted that the veil was late and gives the glide a length
  // of 0.
  await pass(20)
  expect(planner.bounds().width).toBeGreaterThan(1200)
})

test('a way round through week and month leads back to the very frame, until a person moves the window', async () => {
  // So far to the right, a page more than 1200 wide has to be shifted to fit. That shift must not
  // become the place the daily page returns to.
  drag({ x: 1100 })
  const daily = planner.bounds()
  const round = async () => {
    for (const kind of ['monthly', 'weekly', 'monthly', 'daily'] as const) {
      void planner.call('window.setKind', kind)
      await pass(900)
    }
    return planner.bounds()
  }
  // The second round would show a small drift that adds up from one change to the next.
  expect([await round(), await round()]).toEqual([daily, daily])
  void planner.call('window.setKind', 'weekly')
  await pass(900)
  // A finished drag is the person's own choice of place, so the old spot at 1100 no longer holds.
  drag({ x: 40 })
  void planner.call('window.setKind', 'daily')
  await pass(900)
  expect(planner.bounds().x).toBeLessThan(daily.x)
})

test('as large as fits, and back to where it was', async () => {
  const before = planner.bounds()
  planner.emit('captionPressed', null)
  await pass(300)
  expect([planner.bounds().height, await planner.call('window.isMaximized')]).toEqual([1040, true])
  // A second press while the window moves is no press.
  planner.emit('captionPressed', null)
  // Were this press taken too, it would undo the one before and the window would end up large
  // again instead of at its earlier frame.
  planner.emit('captionPressed', null)
  await pass(300)
  expect([planner.bounds(), await planner.call('window.isMaximized')]).toEqual([before, false])
})

test('a day that was as large as fits is so again after month and week, and still knows where it was', async () => {
  const before = planner.bounds()
  planner.emit('captionPressed', null)
  await pass(300)
  const largest = planner.bounds()
  for (const kind of ['monthly', 'weekly', 'daily'] as const) {
    void planner.call('window.setKind', kind)
    await pass(900)
    // Being as large as fits belongs to the daily page alone: month and week do not inherit it,
    // and it is there again on the return.
    expect(await planner.call('window.isMaximized')).toBe(kind === 'daily')
  }
  expect(planner.bounds()).toEqual(largest)
  planner.emit('captionPressed', null)
  await pass(300)
  // The frame from before the fit has to outlast three changes of kind; underVeil clears
  // fittedFrom at the start and sets it again from what changeFitted returns.
  expect(planner.bounds()).toEqual(before)
})

test('memo pads are scaled for the page as it is after a fit and after a change of kind', async () => {
  planner.emit('captionPressed', null)
  await pass(300)
  const daily = padFitOf('daily', planner.bounds())
  expect((await shared()).padFit).toEqual({ daily })
  void planner.call('window.setKind', 'weekly')
  await pass(900)
  // The weekly entry joins the daily one, which keeps the value it had when that page was last
  // shown.
  expect((await shared()).padFit).toEqual({ daily, weekly: padFitOf('weekly', planner.bounds()) })
})

test.for([
  ['its top, by which it is moved, above the screen', 'daily', 400, -300],
  ['its buttons left of the screen', 'weekly', -300, 60],
  ['half of its rings cut off', 'daily', 6, 20],
])('a window that was left with %s opens whole', async ([, kind, x, y]) => {
  // The host from beforeEach has to end first, since afterEach ends only the one that the variable
  // holds by then.
  await host.end()
  host = await startTestHost({ windowState: { kind, x, y } })
  expect(host.planner.bounds().x).toBeGreaterThan(6)
  expect(host.planner.bounds().y).toBeGreaterThanOrEqual(0)
})

test('folded it is a strip without companions, which stays on the screen and unfolds where it was taken', async () => {
  const before = planner.bounds()
  await press('Ctrl+Alt+F')
  expect([planner.bounds(), (await shared()).folded]).toEqual([{ ...before, width: 300, height: 40 }, true])
  expect([find('rings'), find('palette')].map((window) => window.state().visible)).toEqual([false, false])
  planner.send('window.setFoldHeight', 1000)
  // The strip does not grow to whatever is asked for: 1000 is cut to 352.
  expect(planner.bounds().height).toBe(352)
  planner.send('window.setFoldHeight', 40)
  planner.setBounds({ x: before.x - 100, y: before.y + 30 })
  planner.send('window.setFoldHeight', 100)
  await press('Ctrl+Alt+F')
  // Unfolding takes the place from the strip and the size from the page before the fold.
  const taken = { ...before, x: before.x - 100, y: before.y + 30 }
  expect(planner.bounds()).toEqual(taken)
  expect([find('rings'), find('palette')].map((window) => window.state().visible)).toEqual([true, true])
  for (const kind of ['weekly', 'daily']) {
    void planner.call('window.setKind', kind)
    await pass(1400)
  }
  expect(planner.bounds()).toEqual(taken)
})

test('a palette without room on its new side moves the page', async () => {
  drag({ y: 0 })
  const palette = find('palette')
  // The palette was drawn for another edge, so setSize first lets makeRoom glide the page down,
  // then lays out and tells palette.placed. At y 0 there is no room above the page for a height of
  // 90.
  palette.send('palette.setSize', 900, 90, { edge: 'top', shrunk: false })
  await pass(500)
  await settled()
  expect(planner.bounds().y).toBeGreaterThan(90)
  expect(palette.bounds().y + palette.bounds().height).toBeLessThan(planner.bounds().y)
  expect(heard(palette, 'bus.on')).toContainEqual(expect.objectContaining({ type: 'palette.placed' }))
})

test('place, size and pin last beyond the run', async () => {
  await press('Ctrl+Alt+T')
  expect(host.desktop.asked('setLayer')).toContainEqual([{ onTop: true }])
  planner.setBounds({ width: 500, height: 783 })
  drag({ x: 300, y: 40 })
  const stored = async () => JSON.parse(await readFile(join(host.root, 'window-state.json'), 'utf8'))
  host.clock.pass(500)
  // The clock only sets off the delayed write; the file itself is written in real time, so the
  // check is repeated until it can be read and matches.
  await expect.poll(stored).toEqual({
    x: 300,
    y: 40,
    kind: 'daily',
    sizes: { daily: { width: 500, height: 783 } },
    pinned: true,
  })
})

test('a smaller screen lends its size only: what the person chose comes back with the large one, and lasts', async () => {
  const screen = (width: number, height: number) => [
    { id: 'one', bounds: { x: 0, y: 0, width, height }, workArea: { x: 0, y: 0, width, height }, scale: 1 },
  ]
  const changeScreen = async (width: number, height: number) => {
    const screens = screen(width, height)
    // The answer is changed before the event, so that code asking for the screens while it handles
    // the event gets the new ones.
    host.desktop.answer('screens', screens)
    host.desktop.emit('screensChanged', screens)
    await pass(400)
    // As X11 tells every end of a move.
    planner.emit('resized', { bounds: planner.bounds(), ended: true })
    return planner.bounds().height
  }
  const chosen = { ...planner.bounds(), width: 575, height: 901 }
  planner.setBounds(chosen)
  expect(await changeScreen(1280, 700)).toBeLessThanOrEqual(700)
  // Had the end of the move on the small screen been stored as a choice, the height would stay at
  // 700 or less here.
  expect(await changeScreen(1920, 1040)).toBe(901)
})

test('a page that has crashed leaves nothing hidden, comes back with less, and at last without a planner', async () => {
  planner.send('shared.set', { galleryOpen: true, ext: { paletteHold: true, other: 1 } })
  for (let count = 0; count < 6; count++) {
    planner.emit('gone', { reason: 'crashed' })
    host.clock.pass(300)
    await settled()
  }
  expect(await shared()).toMatchObject({ galleryOpen: false, ext: { other: 1 } })
  // Each load carries in its query what the page has to do without: first nothing, then previews,
  // then pictures as well. The row with failed is the last, although six crashes were told.
  const queries = host.desktop.asked('load').map(([view]) => (view as { query: Record<string, string> }).query)
  expect(queries.map(({ nocurl, without, failed }) => [nocurl, without, failed])).toEqual([
    [undefined, undefined, undefined],
    ['1', 'previews', undefined],
    ['1', 'previews pictures', undefined],
    ['1', 'previews pictures', undefined],
    ['1', 'previews pictures', '1'],
  ])
})
