// The planner's window with two pages.
import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { afterEach, expect, test } from 'vitest'
import type { Rect } from '../../core/base/rect.ts'
import { startTestHost, type TestHost, type TestHostOptions } from '../start/test-host.ts'

/**
 * Each start replaces it, so a test that starts a second host has to end the first itself;
 * `afterEach` ends only the latest.
 */
let host: TestHost
afterEach(() => host.end())

/**
 * Time moves in steps of 20 ms, 40 of them by default, with a turn of the event loop after each.
 * Work that awaits something between two timers can so set its next timer before the clock goes
 * on; one big jump would not give it that chance.
 */
async function pass(ms = 800): Promise<void> {
  for (let left = ms; left > 0; left -= 20) {
    host.clock.pass(20)
    await new Promise((done) => setImmediate(done))
  }
}
/**
 * `send` brings no answer to wait for, so the clock is moved on until the window has followed.
 */
async function wish(patch: object): Promise<void> {
  host.planner.send('shared.set', patch)
  await pass()
}
/**
 * `single` is measured before the second page is wished for, so tests can compare with the frame
 * of one page. An option given by the caller replaces the default of the same name, settings as a
 * whole included.
 */
async function openTwoPages(options: TestHostOptions = {}) {
  host = await startTestHost({ settings: { onboardingDone: true }, ...options })
  const single = host.planner.bounds()
  await wish({ spreadOn: true })
  return { planner: host.planner, single }
}
const shared = async () => (await host.planner.call('shared.get')) as Record<string, unknown>
/**
 * The file is written in its own time, so tests poll this instead of reading it once.
 */
const stored = async () => JSON.parse(await readFile(join(host.root, 'window-state.json'), 'utf8'))
const find = (view: string) => host.desktop.windows.all().find((window) => window.view() === view)!
/**
 * It takes the bounds at the moment of the call, so the reported size fits the window unless a
 * test overrides it.
 */
const shape = () => ({ ...host.planner.bounds(), left: true, right: true, covered: [], spans: [], coilOnEmpty: true })
/**
 * The argument of the latest recorded call; null means that the window is not cut. There must have
 * been at least one call.
 */
const cut = () => host.desktop.asked('setShape').at(-1)![0] as Rect[] | null

test('two pages give way to a week and to a hold, and come back by themselves at the size that was chosen', async () => {
  const { planner, single } = await openTwoPages()
  expect([planner.bounds().width > 2 * single.width, find('rings').state().visible]).toEqual([true, false])
  planner.setBounds({ width: 1033, height: 800 })
  for (const kind of ['weekly', 'daily']) {
    // Not awaited: the clock has to move on while the call may still be pending.
    void planner.call('window.setKind', kind)
    await pass()
    expect((await shared()).spread).toBe(kind === 'daily')
  }
  // A hold leaves `spreadOn` as it is, which is why the pages return below without a new wish.
  await wish({ spreadHold: true })
  expect([planner.bounds().width, find('rings').state().visible]).toEqual([single.width, true])
  await wish({ spreadHold: false })
  expect(planner.bounds()).toMatchObject({ width: 1033, height: 800 })
})

test('one page comes back to where it lay, also in the next run, unless the two were moved', async () => {
  const { planner } = await openTwoPages()
  await wish({ spreadOn: false })
  planner.setBounds({ x: 900 })
  const lay = planner.bounds()
  await wish({ spreadOn: true })
  expect(planner.bounds().x).toBeLessThan(lay.x)
  // While two pages are shown, the stored place is still that of the single page.
  await expect.poll(stored).toMatchObject({ x: lay.x, y: lay.y })
  for (const kind of ['weekly', 'daily']) {
    void planner.call('window.setKind', kind)
    await pass()
  }
  await wish({ spreadOn: false })
  expect(planner.bounds()).toEqual(lay)

  await wish({ spreadOn: true })
  // Moving the two pages gives up the remembered place: the single page now stays at 40 instead of
  // returning to `lay`.
  planner.setBounds({ x: 40 })
  await wish({ spreadOn: false })
  expect(planner.bounds().x).toBe(40)
})

test('the next run knows where the page lay, whichever kind it begins with', async () => {
  const { planner } = await openTwoPages()
  await wish({ spreadOn: false })
  planner.setBounds({ x: 1100 })
  const lay = planner.bounds()
  await wish({ spreadOn: true })
  const two = planner.bounds()
  // The second round goes on from the host that the first one started, hence `host.planner` here;
  // `planner` belongs to the first host only.
  for (const kind of ['monthly', 'weekly'] as const) {
    void host.planner.call('window.setKind', kind)
    await pass(1400)
    await expect.poll(stored).toMatchObject({ kind })
    // Read before the host ends, then handed to the next one as its starting state.
    const windowState: unknown = await stored()
    await host.end()
    host = await startTestHost({ settings: { onboardingDone: true }, windowState })
    await wish({ spreadOn: true })
    void host.planner.call('window.setKind', 'daily')
    await pass()
    expect(host.planner.bounds()).toEqual(two)
  }
  await wish({ spreadOn: false })
  expect(host.planner.bounds()).toEqual(lay)
})

test('a wish that is taken back while the window glides ends with one page', async () => {
  const { planner, single } = await openTwoPages()
  // The window starts with two pages. Each wish gets only 60 ms, three steps of the clock, before
  // the next one contradicts it.
  for (const spreadOn of [false, true, false]) {
    planner.send('shared.set', { spreadOn })
    await pass(60)
  }
  // Long enough for whatever glide is left to finish, so the end state is measured and not a frame
  // on the way.
  await pass(2400)
  expect([planner.bounds().width, (await shared()).spread]).toEqual([single.width, false])
})

test('the window is cut to its shape, but not while it is folded or after its view has crashed', async () => {
  const { planner } = await openTwoPages()
  // A size that does not match the window is refused, and the answer says so.
  expect(await planner.call('window.setSpreadShape', { ...shape(), width: 19_999, height: 1 })).toBe(false)
  expect(await planner.call('window.setSpreadShape', shape())).toBe(true)
  const whole = cut()
  planner.send('window.toggleFold')
  await pass()
  // While it is folded the cut is taken away and closing the book to one half is refused.
  expect([cut(), await planner.call('window.setSpreadSolo', 'recto')]).toEqual([null, false])
  planner.send('window.toggleFold')
  await pass()
  expect(cut()).toEqual(whole)
  // One half is left on purpose before the crash, so that the null below shows that the crash
  // resets it.
  await planner.call('window.setSpreadSolo', 'recto')
  planner.emit('gone', { reason: 'crashed' })
  await pass()
  expect([cut(), (await shared()).spreadSolo]).toEqual([null, null])
})

test('the palette stands beside a closed book, which slides back onto the screen before it opens', async () => {
  const { planner } = await openTwoPages()
  await planner.call('window.setSpreadSolo', 'verso')
  const { x, width } = planner.bounds()
  // With only the left half showing, the palette belongs at the middle of the frame, not at its
  // right edge.
  expect(Math.abs(find('palette').bounds().x - (x + width / 2))).toBeLessThan(20)
  planner.setBounds({ x: 1100 })
  // Awaited only after the clock has moved, since the answer may wait for the slide.
  const opened = planner.call('window.setSpreadSolo', null)
  await pass()
  expect([await opened, find('palette').bounds().x > planner.bounds().x + width]).toEqual([true, true])
  expect(planner.bounds().x + width).toBeLessThan(1920)
})

test('where the window is no paper, its own size decides', async () => {
  // Without companions there is no window manager, so the reported viewport decides about two
  // pages. The change is made within the report itself, which is why no time has to pass.
  const { planner } = await openTwoPages({ cannot: ['companions'] })
  planner.send('window.reportViewport', 1400, 900)
  expect(await shared()).toMatchObject({ spread: true, spreadNarrow: false })
  planner.send('window.reportViewport', 700, 900)
  expect(await shared()).toMatchObject({ spread: false, spreadNarrow: true })
})
