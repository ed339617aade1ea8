/*
 * Mounts the whole shell over a sample planner in memory, drives it with keys, clicks, commands
 * and calls on the stores, and then reads the stores and the document. Each test begins with a
 * shell that is up and stands at the sample day. The tests of early typing first take that shell
 * away, begin to keep the keys, type, and then mount a new one, and that order is what they are
 * about. The stores outlive each shell, so tests that change the kind of page or the tour put them
 * back. Parts of the shell start late, and many results are therefore polled for.
 */
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { addDaysToKey } from '../../core/calendar/day-key.ts'
import { monthEventsOf } from '../../core/monthly/events.ts'
import { shareTaskIn } from '../../core/tasks/shared-settle.ts'
import { sampleDay, samplePlanner } from '../../paper/sample-planner.ts'
import { closePlannerWindow } from '../../store/files/closing.ts'
import { isMorphing, navStore } from '../../store/nav/nav-store.ts'
import { openDay, switchKind } from '../../store/nav/open.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { loadSharedStore, sharedStore } from '../../store/shared/view-state.ts'
import { tourPresence } from '../../store/tours/presence.ts'
import { requestCommand } from '../../ui/commands.ts'
import '../../ui/look/base.css'
import { keepEarlyKeys } from '../../ui/input/early-keys.ts'
import { bringPages, isPageComing } from '../../ui/input/gate.ts'
import { endTypedAhead, typeAhead, typesAhead } from '../../ui/input/type-ahead.ts'
import { showInfo } from '../../ui/overlays/toast.ts'
import { closeGalleryList } from '../../ui/state/gallery.ts'
import { overlayStore } from '../../ui/state/overlay-requests.ts'
import { runCommand } from '../commands/run.ts'
import { AppShell } from './app-shell.tsx'
import { hostDrawings } from './host-questions.tsx'

/**
 * Some tests unmount the shell and put a new root here. The clean-up takes whichever was set last.
 */
let root: ReturnType<typeof createRoot>

beforeEach(async () => {
  const { entry, data } = samplePlanner('en')
  // One that is over tells that by itself.
  plannerStore.useMemoryBook({ ...entry, end: new Date(new Date().getFullYear() + 1, 0).toISOString() }, data)
  root = createRoot(document.body.appendChild(document.createElement('div')))
  // Whoever gives a command before the planner listens waits for an answer in vain.
  flushSync(() => root.render(<AppShell />))
  // The notices are one of the overlays that the shell draws, so once they are in the document the
  // shell itself is up.
  await vi.waitFor(() => expect(document.querySelector('.sh-notices')).not.toBeNull())
  navStore.getState().set({ day: sampleDay })
})
afterEach(() => {
  // Notices belong to the store and not to the root. Left there, they would show up in the next
  // test and be counted.
  for (const { id } of plannerStore.getState().notices) plannerStore.dismissNotice(id)
  root.unmount()
  // Pictures of notices that have just gone.
  for (const picture of document.querySelectorAll('#qm-overlays > :has(> [inert])')) picture.remove()
})

test('the undo keys take the newest back first, and open the page on which it is seen', async () => {
  const { tasks } = plannerStore.getState().day(sampleDay)
  // A task without a mark is needed, so that setting mark 1 is a real change with something to
  // take back.
  const task = tasks.find((one) => one.mark === 0)!
  const later = addDaysToKey(sampleDay, 3)
  // Gives the three things that undo may touch: the open day, the mark on the sample day and the
  // comment three days later.
  const seen = () => {
    const { day } = plannerStore.getState()
    const mark = day(sampleDay).tasks.find((one) => one.id === task.id)!.mark
    return [navStore.getState().day, mark, day(later).comment]
  }
  // What shows the pages starts behind the first one.
  await import('../../paper/tools/show-restored.ts')
  // The import makes sure that the code is there, and one turn of the timer lets the promises run
  // that start the service. Pressed sooner, the undo keys would change the planner without opening
  // the page.
  await new Promise((started) => setTimeout(started))
  openDay(later)
  // The mark is set on a day that is not open, and the comment on the one that is. The two steps
  // thus belong to different pages, and undo has to travel between them.
  plannerStore.setMark(sampleDay, task.id, 1)
  plannerStore.setComment(later, 'typed later')
  await userEvent.keyboard('{Control>}z{/Control}')
  // The first undo takes back the comment, which was written last, and stays on its page with the
  // mark still 1. The second takes back the mark and has to turn to the sample day to show it.
  await expect.poll(seen).toEqual([later, 1, ''])
  await userEvent.keyboard('{Control>}z{/Control}')
  await expect.poll(seen).toEqual([sampleDay, 0, ''])
  // Ctrl stays down for both presses, so two steps are done again. The mark comes first and the
  // comment second, which ends on the later page.
  await userEvent.keyboard('{Control>}yy{/Control}')
  await expect.poll(seen).toEqual([later, 1, 'typed later'])

  // Its tab shows on every page, which is no place to see where the page itself has gone.
  const [from, to] = [sampleDay, addDaysToKey(sampleDay, 1)]
  plannerStore.bookmarks.toggle(plannerStore.getState().dataOf!, `d:${from}`, 'TAB')
  plannerStore.redate(from, to)
  // Twenty days on is neither the old place of the page nor the new one, so arriving at the old
  // day can only come from the undo.
  openDay(addDaysToKey(sampleDay, 20))
  await userEvent.keyboard('{Control>}z{/Control}')
  await expect.poll(() => navStore.getState().day).toBe(from)

  // It stands on no page.
  plannerStore.updateCategory(1, { name: 'new' })
  await userEvent.keyboard('{Control>}z{/Control}')
  const told = () => document.querySelector('.sh-notices')?.textContent
  await expect.poll(told).toMatch('형광펜')

  // The copy may have left the other planner since.
  plannerStore.stepEdit({ text: 'Share' }, (data) => shareTaskIn(data, from, task.id, 1))
  await userEvent.keyboard('{Control>}z{/Control}')
  await expect.poll(told).toMatch('Share')
})

test('undo stays in a month that shows what repeats, wherever it began', async () => {
  const { entry, data } = samplePlanner('en')
  // This look makes the monthly page show events, which is the page that the test is about.
  plannerStore.useMemoryBook(entry, { ...data, ext: { looks: { pages: { m: 'events' } } } })
  await import('../../paper/tools/show-restored.ts')
  await new Promise((started) => setTimeout(started))
  sharedStore.setState({ kind: 'monthly' })
  onTestFinished(() => sharedStore.setState({ kind: 'daily' }))
  const book = plannerStore.getState().dataOf!
  // No month has more than 31 days, so 40 days later lies in another month whatever the sample day
  // is.
  const later = addDaysToKey(sampleDay, 40)
  // The first seven characters of a day are its year and month, as in 2026-03, which is all that a
  // monthly page tells apart.
  const seen = () => [monthEventsOf(plannerStore.getState().data).length, navStore.getState().day.slice(0, 7)]
  // The event begins on the sample day in both rounds. Repeating weekly it is also seen in the
  // later month, so undo stays there. Without repeats it is seen only in the month of the sample
  // day, and undo has to go back to that one.
  for (const rp of [{ freq: 'weekly', on: [1] } as const, null]) {
    navStore.getState().set({ day: later })
    plannerStore.monthEvents.event(book, { text: 'run', s: sampleDay, rp })
    await userEvent.keyboard('{Control>}z{/Control}')
    await expect.poll(seen).toEqual([0, (rp ? later : sampleDay).slice(0, 7)])
    // The next round sets a day of its own, so a page that is still on its way has to land first.
    await expect.poll(isPageComing).toBe(false)
  }
})

test('keys that are pressed before the planner listens, or while it takes another shape, are all done in their order', async () => {
  // With the shell gone, nobody listens to shortcuts, which is the state of a window that is still
  // starting.
  root.unmount()
  await loadSharedStore()
  keepEarlyKeys()
  const kinds: string[] = []
  // The store also changes for other reasons. Only a new kind is noted, so the list holds the
  // views in the order in which they opened.
  const stop = sharedStore.subscribe(({ kind }, before) => void (kind !== before.kind && kinds.push(kind)))
  // Ctrl+1 asks for the weekly view and Ctrl+0 for the monthly one. Both must be done after the
  // mount, so the weekly view may not be skipped although the monthly one follows at once.
  await userEvent.keyboard('{Control>}10{/Control}')
  root = createRoot(document.body.appendChild(document.createElement('div')))
  root.render(<AppShell />)
  await expect.poll(() => kinds).toEqual(['weekly', 'monthly'])
  // The second press comes while the window may still be changing for the first. Ctrl+1 and Ctrl+2
  // add weekly and daily to the list.
  await userEvent.keyboard('{Control>}12{/Control}')
  await expect.poll(() => kinds).toEqual(['weekly', 'monthly', 'weekly', 'daily'])
  stop()
})

test('a view that is asked for opens also where that lands a page of another kind', async () => {
  onTestFinished(() => sharedStore.setState({ kind: 'daily' }))
  sharedStore.setState({ kind: 'monthly' })
  // A page is said to be coming for as long as this is registered, so the wait can end only
  // through land. That first takes its own registration away and then switches to the daily view,
  // against the weekly one that the key asks for.
  const landing = bringPages({
    isComing: () => true,
    land() {
      landing()
      switchKind('daily')
    },
  })
  await userEvent.keyboard('{Control>}1{/Control}')
  await expect.poll(isPageComing).toBe(false)
  // The daily page did land, but the view that was asked for has the last word.
  expect(sharedStore.getState().kind).toBe('weekly')
})

// Each row gives the two keys, a day that is pressed in between or null, and the day that must be
// open at the end. From 10 March two turns back and one on give 9 March. With 12 March pressed
// after the turns back, only the last turn counts from there, which gives 13 March.
test.each([
  ['turn the page that comes', ['BracketLeft', 'BracketRight'], null, '2026-03-09'],
  ['leave a page alone that is pressed after them', ['BracketLeft', 'BracketRight'], '2026-03-12', '2026-03-13'],
  ['turn it also without Ctrl', ['ArrowLeft', 'ArrowRight'], null, '2026-03-09'],
] as const)('turning keys while the window takes another shape %s', async (_, [back, on], pressed, shown) => {
  await userEvent.keyboard('{Control>}1{/Control}')
  // The change to the weekly view has to be over, so that the next one is the change that the keys
  // fall into.
  await expect.poll(isMorphing).toBe(false)
  // The events are sent straight to the document without waiting in between, so all the turns fall
  // into the same change of shape. Ctrl is held for the brackets and not for the arrows.
  const turn = (code: string) =>
    document.body.dispatchEvent(
      new KeyboardEvent('keydown', { key: code, code, ctrlKey: code.startsWith('Bracket'), bubbles: true }),
    )
  // Opening a day from the weekly view takes the window to another shape, and the keys below come
  // before that has ended.
  openDay('2026-03-10')
  turn(back)
  turn(back)
  if (pressed) openDay(pressed)
  turn(on)
  await expect.poll(() => navStore.getState().day).toBe(shown)
})

test('letters that are typed before the planner listens go on the pad they were typed for, and nothing goes behind a dialog', async () => {
  root.unmount()
  await loadSharedStore()
  const { kind } = sharedStore.getState()
  // Plays one start of the window: keys are typed with no shell there, then the shell is drawn and
  // what waits in the typing field is read. It answers null if no typing is being kept. Each run
  // unmounts its own root, so that the next one starts bare.
  const start = async (keys: string, covered = false) => {
    keepEarlyKeys()
    await userEvent.keyboard(keys)
    const cover = document.createElement('div')
    // The dialog has to be in the document while the shell mounts, since that is when the kept
    // keys are dealt with. It goes right after the first drawing.
    if (covered) cover.role = 'dialog'
    document.body.append(cover)
    root = createRoot(document.body.appendChild(document.createElement('div')))
    // Drawn at once, so that the active element read below is the one that this very start has
    // left.
    flushSync(() => root.render(<AppShell />))
    cover.remove()
    const typed = document.activeElement
    const words = typesAhead() ? (typed as HTMLTextAreaElement).value : null
    endTypedAhead()
    root.unmount()
    return words
  }
  // Ctrl+N asks for a pad. Of "wmx" the Backspace takes the x, the arrow at the end of the text
  // moves nothing, Enter breaks the line and d follows, which leaves "wm" and "d" on two lines.
  expect(await start('{Control>}n{/Control}wmx{Backspace}{ArrowRight}{Enter}d')).toBe('wm\nd')
  for (const keys of ['{Control>}0n{/Control}w', 'wmd']) expect(await start(keys, true)).toBe(null)
  // The first of the covered runs also pressed Ctrl+0. The kind is as it was, so shortcuts are
  // held off by a dialog just as letters are.
  expect(sharedStore.getState().kind).toBe(kind)
  // The clean-up after the test unmounts what root holds, and start has already unmounted the last
  // one.
  root = createRoot(document.body.appendChild(document.createElement('div')))
})

test('what is typed behind Ctrl+F before the planner listens is what the search looks for', async () => {
  root.unmount()
  await loadSharedStore()
  keepEarlyKeys()
  // The browser would open a search of its own.
  const kept: string[] = []
  const listening = new AbortController()
  // Notes the keys whose own action in the browser was prevented. Only the f may be among them, so
  // the plain m before it is left to the browser.
  const hear = ({ key, defaultPrevented }: KeyboardEvent) => void (defaultPrevented && kept.push(key))
  addEventListener('keydown', hear, { signal: listening.signal })
  await userEvent.keyboard('m{Control>}f{/Control}염소')
  listening.abort()
  expect(kept).toEqual(['f'])
  root = createRoot(document.body.appendChild(document.createElement('div')))
  root.render(<AppShell />)
  const search = () => document.querySelector<HTMLTextAreaElement>('.pg-search [type=search]')
  // The m was typed before the search was asked for and must not be in it. Only what came after
  // Ctrl+F is looked for.
  await expect.poll(() => search()?.value).toBe('염소')
  expect(document.activeElement).toBe(search())
  closeGalleryList()
})

test('each thing that is asked for before the planner listens gets the words typed behind it', async () => {
  root.unmount()
  await loadSharedStore()
  keepEarlyKeys()
  // Two pads are asked for before there is a shell, with a word behind each. The second request
  // may not swallow the first, nor the words run together.
  await userEvent.keyboard('{Control>}n{/Control}one{Control>}n{/Control}two')
  root = createRoot(document.body.appendChild(document.createElement('div')))
  root.render(<AppShell />)
  // The words are looked for anywhere in the ext data of the planner. The quotes in the patterns
  // make sure that a word stands alone, as "onetwo" would match neither.
  const written = () => JSON.stringify(plannerStore.getState().data.ext)
  await expect.poll(written).toMatch(/"one"/)
  // Escape ends the writing on the first pad, and only then is it the turn of the second.
  await userEvent.keyboard('{Escape}')
  await expect.poll(written).toMatch(/"two"/)
})

test('a window that closes waits for the letters whose field has not come yet', async () => {
  let written = ''
  // No field ever comes in this test, so the words end up in this fallback once typing ahead is
  // over.
  typeAhead().orElse((words) => (written = words))
  await userEvent.keyboard('late')
  // Gives what is written at the moment when the window asks whether it may leave. The mock keeps
  // each answer, and thereby shows whether that was before or after the letters arrived.
  const left = vi.fn(() => written)
  onTestFinished(plannerStore.beforeLeaving(left))
  const closes = closePlannerWindow()
  // Gives the closing a turn to run on too early, if it were not waiting.
  await new Promise((waits) => setTimeout(waits))
  endTypedAhead()
  await closes
  // There must be exactly one answer, and it must already hold the word. A closing that did not
  // wait would have asked before the letters were handed over.
  expect(left.mock.results).toMatchObject([{ value: 'late' }])
})

test('in a warning the answer that loses something is red, and not the one that cancels', async () => {
  // "Back" is both the main answer and the one that cancels. The red has to go to "Close", so it
  // cannot simply follow the main button.
  const question = { kind: 'warning', text: 'Close?', buttons: ['Back', 'Close'], main: 0, cancel: 0 } as const
  const answer = hostDrawings.question({ ...question, buttons: [...question.buttons] }, new AbortController().signal)
  await vi.waitFor(() => expect(document.activeElement?.textContent).toBe('Back'))
  expect([...document.querySelectorAll('.kit-btn.danger')].map((button) => button.textContent)).toEqual(['Close'])
  // Enter presses the button that has the focus, which is "Back", and the answer is its place in
  // the list, 0.
  await userEvent.keyboard('{Enter}')
  expect(await answer).toBe(0)
})

test('the arrow keys turn pages, but not in a field or behind a question', async () => {
  const day = () => navStore.getState().day
  // The field lies outside the shell on purpose. Whether an arrow turns the page depends on where
  // the focus is and not on who has drawn the field.
  const field = document.body.appendChild(document.createElement('input'))
  field.value = 'text'
  field.focus()
  await userEvent.keyboard('{ArrowRight}')
  expect(day()).toBe(sampleDay)
  field.remove()

  const closing = new AbortController()
  // No cancel answer is named here, unlike in the warning above. Escape then has to give 1, the
  // place of "Stay", and not the main answer 0.
  const answer = hostDrawings.question({ text: 'Quit?', buttons: ['Quit', 'Stay'], main: 0 }, closing.signal)
  await vi.waitFor(() => expect(document.activeElement?.textContent).toBe('Quit'))
  await userEvent.keyboard('{ArrowRight}')
  expect(day()).toBe(sampleDay)
  await userEvent.keyboard('{Escape}')
  expect(await answer).toBe(1)

  // The answer may be there before the dialog has left the document. An arrow pressed in between
  // would still count as pressed behind a question.
  await vi.waitFor(() => expect(document.querySelector('[role="alertdialog"]')).toBeNull())
  await userEvent.keyboard('{ArrowRight}')
  // A page that is seen turning arrives when it has come to rest.
  await expect.poll(day).not.toBe(sampleDay)
})

test('a command answers whatever happens', async () => {
  expect(await requestCommand('theme.day', { day: sampleDay, theme: 3 })).toEqual({ ok: true })
  expect(plannerStore.getState().day(sampleDay).theme).toBe(3)
  // A day that is none must not throw or leave the caller waiting. It gets the same plain refusal
  // as the unknown command below, which goes straight to the runner.
  expect(await requestCommand('theme.day', { day: 'yesterday', theme: 3 })).toEqual({ ok: false })
  expect(await runCommand('no.such.command')).toEqual({ ok: false })
})

test('pens are changed from another window', async () => {
  const pens = () => plannerStore.getState().data.prefs.categories
  const [first, second] = pens()
  await requestCommand('cat.move', { id: first!.id, delta: 1 })
  expect(pens().slice(0, 2)).toEqual([second, first])
  // The second pen already stands first after the move above, so moving it up once more has
  // nowhere to go and must leave it there.
  await requestCommand('cat.move', { id: second!.id, delta: -1 })
  expect(pens()[0]).toBe(second)

  // The patch comes from another window and is not taken as it stands. The colour loses its # and
  // is stored in capitals, and "yes" is dropped because it is no boolean, so counts keeps its old
  // value.
  await requestCommand('cat.update', { id: first!.id, patch: { name: 'Reading', hex: '#aabbcc', counts: 'yes' } })
  expect(pens()[1]).toEqual({ ...first, name: 'Reading', hex: 'AABBCC' })
  // Adding works until there are 12 pens. The next one is refused with a message that can be
  // shown.
  while (pens().length < 12) expect((await requestCommand('cat.add')).ok).toBe(true)
  expect(await requestCommand('cat.add')).toMatchObject({ ok: false, message: expect.any(String) })
})

test('a menu of the host is drawn here; the last three notices are shown and stay when they report an error', async () => {
  const answer = hostDrawings.menu([{ id: 'copy', label: 'Copy' }], { x: 5, y: 5 }, new AbortController().signal)
  await vi.waitFor(() => document.querySelector<HTMLElement>('[role="menuitem"]')!.click())
  expect(await answer).toBe('copy')

  const left = hostDrawings.menu([{ id: 'copy', label: 'Copy' }], { x: 5, y: 5 }, new AbortController().signal)
  const glass = () => document.querySelector('.qm-catch')
  // The glass lies over the page while the menu is open and catches a press beside it. Such a
  // press closes the menu, which then answers null.
  await vi.waitUntil(glass)
  glass()!.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true }))
  // At once: the press goes on to a line beneath it.
  expect(glass()).toBeNull()
  expect(await left).toBeNull()

  for (const message of ['one', 'two', 'three', 'four']) plannerStore.pushNotice({ level: 'error', message })
  const shown = () => [...document.querySelectorAll('.sh-notice p')].map((line) => line.textContent)
  // All four are kept in the store and the last three are drawn. The first button closes "two",
  // and "one" comes back into view in its old place before the others.
  await vi.waitFor(() => expect(shown()).toEqual(['two', 'three', 'four']))
  document.querySelector<HTMLElement>('.sh-notice button')!.click()
  await vi.waitFor(() => expect(shown()).toEqual(['one', 'three', 'four']))
})

test('an explanation that is given again stays as long after the last time', async () => {
  // Only the timers are faked, so frames still come from the browser and the shell goes on
  // drawing.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  onTestFinished(() => void vi.useRealTimers())
  const isTold = () => document.querySelector('.sh-notices')!.textContent.includes('No line left')
  // The same words are given twelve times, one second apart. That is longer than one explanation
  // stays, so it is still there afterwards only if each repeat begins its time anew.
  for (let second = 0; second < 12; second++) {
    showInfo('No line left')
    await new Promise(requestAnimationFrame)
    vi.advanceTimersByTime(1000)
  }
  await expect.poll(isTold).toBe(true)
  // With the second from the last round, six have gone by since it was last given, and now it has
  // to be gone.
  vi.advanceTimersByTime(5000)
  await expect.poll(isTold).toBe(false)
})

test('an explanation that a tour tells in its own place ends there, too', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const { plannerTour } = tourPresence.getState()
  onTestFinished(() => {
    vi.useRealTimers()
    tourPresence.setState({ plannerTour })
  })
  tourPresence.setState({ plannerTour: true })
  showInfo('End the tour to write')
  await new Promise(requestAnimationFrame)
  // The tour has its own place for the words, so the store is asked here and not the notices on
  // the screen.
  const isTold = () => plannerStore.getState().notices.some(({ message }) => message === 'End the tour to write')
  expect(isTold()).toBe(true)
  await new Promise(requestAnimationFrame)
  // Its time has to run out although the shell does not draw it as an ordinary notice.
  vi.advanceTimersByTime(5000)
  expect(isTold()).toBe(false)
})

test('a press that was on its way as a notice came goes to what lies beneath', async () => {
  plannerStore.pushNotice({ level: 'error', message: 'one' })
  await vi.waitUntil(() => document.querySelector('.sh-notice'))
  const notice = document.querySelector('.sh-notice')!
  // Asks the browser what lies at the middle of the notice, which also heeds whether an element
  // lets presses through.
  const takesPress = () => {
    const { x, y, width, height } = notice.getBoundingClientRect()
    return notice.contains(document.elementFromPoint(x + width / 2, y + height / 2))
  }
  const coming = notice.getAnimations()
  // Setting the animations to their first moment and later to their end makes both states certain,
  // with no race against the clock.
  for (const each of coming) each.currentTime = 0
  expect(takesPress()).toBe(false)
  for (const each of coming) each.finish()
  expect(takesPress()).toBe(true)
})

test('a press that was on its way as a notice went by itself goes nowhere, and what was closed is gone at once', async () => {
  const held = vi.spyOn(Element.prototype, 'animate').mockReturnValue({} as Animation)
  // Closes a notice in the given way and tells whether something of the overlays still lies where
  // its middle was. True means that a late press is caught there, false that it reaches the page.
  const goneBy = async (close: (notice: Element, id: string) => void) => {
    const id = plannerStore.pushNotice({ level: 'info', message: 'one' })
    const notice = await vi.waitUntil(() => document.querySelector('.sh-notices > .sh-notice'))
    for (const coming of notice.getAnimations()) coming.finish()
    // Measured before closing, since an element that has left the document has no place any more.
    const { x, y, width, height } = notice.getBoundingClientRect()
    close(notice, id)
    await vi.waitUntil(() => !notice.isConnected)
    return document.elementFromPoint(x + width / 2, y + height / 2)!.closest('#qm-overlays') !== null
  }
  expect(await goneBy((notice) => notice.querySelector('button')!.click())).toBe(false)
  let y = 0
  // Moves the notice up by 20 pixels as a hand would, and notes where it then stands for the
  // comparison below.
  const drag = (notice: Element) => {
    ;(notice as HTMLElement).style.translate = '0 -20px'
    y = notice.getBoundingClientRect().y
  }
  expect(await goneBy((notice, id) => (drag(notice), plannerStore.dismissNotice(id)))).toBe(true)
  // It fades where a hand has drawn it.
  expect(document.querySelector('.sh-notice[inert]')!.getBoundingClientRect().y).toBe(y)
  // Ends the fading of the picture left by the notice that went by itself. It would otherwise
  // still catch the press at that place, and the last check could not come out false.
  held.mock.results.at(-1)!.value.onfinish()
  expect(await goneBy((notice) => notice.querySelector('button')!.click())).toBe(false)
  held.mockRestore()
})

test('the palette is held open while the editor of a pen or of the D-days is', () => {
  const { openPen, openDDay, close } = overlayStore.getState()
  // The value is read right after the step with no waiting, so the hold has to follow the overlay
  // store at once.
  const heldAfter = (step: () => void) => (step(), sharedStore.getState().ext.paletteHold)
  // The steps run one after the other on the same store. Going from the pen to the D-days must not
  // let go in between, and only the close ends it.
  expect([() => openPen(0), () => openDDay(sampleDay), close].map(heldAfter)).toEqual([true, true, false])
})

test.each([{ guidePhase: 'running' }, { plannerTour: true }] as const)(
  'while a tour points at things, only what went wrong lies over them: %o',
  async (tour) => {
    // The whole state is kept, since each of the two rows changes another part of it. It serves to
    // end the tour within the test and again as clean-up if the test fails before that.
    const before = tourPresence.getState()
    onTestFinished(() => tourPresence.setState(before))
    tourPresence.setState(tour)
    plannerStore.pushNotice({ level: 'info', message: 'Put back on the shelf' })
    plannerStore.pushNotice({ level: 'error', message: 'Not saved' })
    const shown = () => [...document.querySelectorAll('.sh-notices > .sh-notice p')].map((line) => line.textContent)
    await expect.poll(shown).toEqual(['Not saved'])
    tourPresence.setState(before)
    // The plain notice was held back and not lost. It appears once the tour is over, ahead of the
    // error, in the order in which they were given.
    await expect.poll(shown).toEqual(['Put back on the shelf', 'Not saved'])
  },
)
