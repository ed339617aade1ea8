/*
 * Drives menus, dialogs, sheets and popovers with keys and presses in a real browser, and checks
 * what they leave behind: rows, focus, typed words, sizes. A test renders into a React root of its
 * own, waits until the overlay is in the document, acts, and unmounts the root. The waiting is
 * needed because a root renders some time after it is told to. All tests share one document, and
 * the helpers search the whole of it, so an overlay left open would be counted by the next test.
 * The switch for touch and the size of the window are shared as well, and are put back by the
 * tests that change them.
 */
import { useState } from 'react'
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { expect, onTestFinished, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { setSingleWindow } from '../../bridge/single-window.ts'
import { rectXYWH } from '../../core/base/rect.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { LIVE_COMMIT_MS } from '../controls/field-rules.ts'
import { TextField } from '../controls/fields.tsx'
import { restingField } from '../input/type-ahead.ts'
import { DeskModal, KitSheet } from './dialogs.tsx'
import { DesktopMenu, type MenuItem, MenuSheet, PopupMenu } from './menus.tsx'
import { AnchoredPopover } from './popovers.tsx'
import { say } from './say.ts'
import { Sheet } from './sheet.tsx'
import '../look/base.css'

/**
 * The root goes back to the caller, who has to unmount it or render null into it. The element is
 * not in the document yet when this returns, so callers wait for what they look for.
 */
function show(element: React.ReactNode) {
  const place = document.body.appendChild(document.createElement('div'))
  const root = createRoot(place)
  root.render(element)
  return { root, place }
}

/**
 * Rows of all open menus together, in document order, so an open submenu adds its rows to those of
 * its parent. The prefix also takes in roles such as `menuitemradio`. A header is not among them.
 */
const labels = () => [...document.querySelectorAll('[role^="menuitem"]')].map((row) => row.textContent)

test('a menu is used with the keyboard alone, and its keys reach nothing else', async () => {
  const chosen: string[] = []
  const outside = vi.fn()
  // Listens on the window, where a key arrives last as it bubbles up. It stays uncalled only if
  // the menu stops each key on its way.
  addEventListener('keydown', outside)
  const choose = (label: string, more = {}): MenuItem => ({ label, onSelect: () => chosen.push(label), ...more })
  function Host() {
    const [open, setOpen] = useState(true)
    const items: MenuItem[] = [
      { kind: 'header', label: 'Pens' },
      choose('Off', { disabled: true }),
      choose('Study'),
      { kind: 'submenu', label: 'Progress', nest: true, items: [choose('0%'), choose('50%')] },
    ]
    return open && <PopupMenu x={10} y={10} items={items} onClose={() => setOpen(false)} />
  }
  const { root } = show(<Host />)
  await vi.waitFor(() => expect(labels()).toEqual(['Off', 'Study', 'Progress']))
  // The header is no row but the name of the group around the three rows.
  expect(page.getByRole('group', { name: 'Pens' }).getByRole('menuitem').all()).toHaveLength(3)
  // Two steps down have to end on Progress, the third row, as Off is disabled. On Study the arrow
  // to the right would open nothing, and the wait for five rows, 3 + 2, would fail.
  await userEvent.keyboard('{ArrowDown}{ArrowDown}{ArrowRight}')
  await vi.waitFor(() => expect(labels()).toHaveLength(5))
  await userEvent.keyboard('{Escape}')
  await vi.waitFor(() => expect(labels()).toHaveLength(3))
  // No arrow down comes first: after Escape has closed the submenu, its row must still be the
  // active one.
  await userEvent.keyboard('{ArrowRight}')
  await vi.waitFor(() => expect(labels()).toHaveLength(5))
  // Opened by key, the submenu starts on its first row, 0%, so one step down is 50%.
  await userEvent.keyboard('{ArrowDown}{Enter}')
  expect(chosen).toEqual(['50%'])
  await vi.waitFor(() => expect(labels()).toEqual([]))
  expect(outside).not.toHaveBeenCalled()
  removeEventListener('keydown', outside)
  root.unmount()
})

// The columns are the name, the keys, the labels chosen, how many notices are added, and whether a
// resting field has the focus before the menu opens. The last is left out where it is false.
test.each([
  ['letters that name a row lead to it', 'st{Enter}', ['Study'], 0],
  ['a word that names none chooses nothing, and is told', 'see sam {Enter}', [], 1],
  [
    'that was opened while nothing was written letters and arrows lead to a row',
    'e{ArrowDown}{Enter}',
    ['Study'],
    0,
    true,
  ],
])('in a menu %s', async (_, typed, wanted, told, rests = false) => {
  // `false` in the rows without a resting field, which the clean-up below has to allow for. It is
  // registered before anything can fail, so the field does not stay behind for later tests.
  const field = rests && restingField()
  if (field) field.focus()
  onTestFinished(() => void (field && field.remove()))
  const chosen: string[] = []
  const items = ['Meeting', 'Email', 'Study'].map((label) => ({ label, onSelect: () => chosen.push(label) }))
  const notices = () => plannerStore.getState().notices.length
  // The store outlives a single test, so only the difference counts.
  const before = notices()
  const { root } = show(<PopupMenu x={10} y={10} items={items} keepFocus={!rests} onClose={() => {}} />)
  await vi.waitFor(() => expect(labels()).toHaveLength(3))
  // In the last case `e` leads to Email and the arrow goes on from there to Study. If the letter
  // were lost, the arrow would start from no row and end elsewhere.
  await userEvent.keyboard(typed)
  await expect.poll(notices).toBe(before + told)
  expect(chosen).toEqual(wanted)
  // A screen reader tells of the row.
  if (field) expect([document.activeElement?.textContent, field.value]).toEqual(['Study', ''])
  root.unmount()
})

test('a panel closes without a mistake where the field that had the keys before has come along into it only after it opened', async () => {
  // React reports here what is thrown while it renders or takes down and no error boundary
  // catches. `show` passes no such option, hence the root made by hand.
  const onUncaughtError = vi.fn()
  const root = createRoot(document.body.appendChild(document.createElement('div')), { onUncaughtError })
  const field = restingField()
  field.focus()
  root.render(
    <KitSheet label="Name" onClose={() => {}}>
      <p />
    </KitSheet>,
  )
  const sheet = page.getByRole('dialog')
  await vi.waitFor(() => expect(sheet.element().contains(document.activeElement)).toBe(true))
  // Moves the field into the panel without React knowing. The field that would get the focus back
  // now goes away together with the panel.
  sheet.element().append(field)
  root.unmount()
  await vi.waitFor(() => expect(document.querySelector('[role="dialog"]')).toBeNull())
  // Lets timers that were set during the closing run first. An error thrown in one of them would
  // otherwise come after the check.
  await new Promise((done) => setTimeout(done))
  expect(onUncaughtError).not.toHaveBeenCalled()
})

test('in a menu for fingers a submenu takes the place of the menu, and leads back', async () => {
  const set = vi.fn()
  const items: MenuItem[] = [
    { kind: 'submenu', label: 'Progress', nest: true, items: [{ label: '50%', checked: true, onSelect: set }] },
    { label: 'Delete', onSelect() {} },
  ]
  const { root } = show(<MenuSheet x={10} y={10} items={items} onClose={() => root.render(null)} />)
  // Looks the rows up anew at each press, because the submenu replaces them.
  const press = (at: number) => document.querySelectorAll<HTMLElement>('[role^="menuitem"]')[at]!.click()
  // The row of a closed submenu also shows which of its choices is checked, so its text is
  // `Progress` and `50%` in one.
  await vi.waitFor(() => expect(labels()).toEqual(['Progress50%', 'Delete']))
  press(0)
  // The first row is now the way back, under the name of the submenu. That is why the same
  // `press(0)` opens it and then leaves it.
  await vi.waitFor(() => expect(labels()).toEqual(['Progress', '50%']))
  press(0)
  await vi.waitFor(() => expect(labels()).toEqual(['Progress50%', 'Delete']))
  await userEvent.keyboard('{ArrowDown}{ArrowRight}')
  await vi.waitFor(() => expect(labels()).toEqual(['Progress', '50%']))
  await userEvent.keyboard('{ArrowDown}{Enter}')
  await vi.waitFor(() => expect(labels()).toEqual([]))
  expect(set).toHaveBeenCalledOnce()
  root.unmount()
})

test('where a list has no room beside its row, it takes the place of the menu and never the press on that row', async () => {
  const set = vi.fn()
  const field = document.body.appendChild(document.createElement('button'))
  // Has the focus before the menu opens, so that the end of the test can tell whether it was given
  // back.
  field.focus()
  // The long label and the hint make the list too wide to fit beside a menu that starts at 120.
  const kind = (label: string): MenuItem => ({ label: `${label} with a long name`, hint: 'for months', onSelect: set })
  const items: MenuItem[] = [
    { label: 'Move', onSelect() {} },
    { kind: 'submenu', label: 'Add', nest: true, items: ['Notes', 'Tasks', 'Quotes'].map(kind) },
  ]
  const { root } = show(<DesktopMenu x={120} y={10} items={items} onClose={() => root.render(null)} />)
  await vi.waitFor(() => expect(labels()).toEqual(['Move', 'Add']))
  const row = document.querySelector<HTMLElement>('[aria-haspopup]')!
  await userEvent.hover(row)
  await vi.waitFor(() => expect(row.className).toContain('active'))
  // Hovering makes the row active but must not swap the list in. The list would then lie under the
  // pointer, and the press meant for the row would choose from it.
  expect(labels()).toEqual(['Move', 'Add'])
  await userEvent.click(row)
  // Four rows are the way back and the three kinds. Beside the menu there would be five, 2 + 3.
  await vi.waitFor(() => expect(labels()).toHaveLength(4))
  await userEvent.keyboard('{ArrowLeft}')
  await vi.waitFor(() => expect(labels()).toEqual(['Move', 'Add']))
  await userEvent.keyboard('{ArrowRight}')
  await vi.waitFor(() => expect(labels()).toHaveLength(4))
  // Pressed right after the list has opened, so the active row is already one that chooses, and
  // not the one that leads back.
  await userEvent.keyboard('{Enter}')
  await vi.waitFor(() => expect([labels(), document.activeElement]).toEqual([[], field]))
  expect(set).toHaveBeenCalledOnce()
  root.unmount()
})

test('a press on what takes none leaves a panel’s field its letters', async () => {
  const { root } = show(
    <DeskModal label="dialog" onClose={() => {}}>
      <p>words</p>
      <input aria-label="name" />
      <label>
        tick <input type="checkbox" />
      </label>
    </DeskModal>,
  )
  const field = () => document.querySelector<HTMLInputElement>('[aria-label="name"]')!
  await vi.waitFor(() => expect(document.activeElement).toBe(field()))
  await userEvent.keyboard('milk')
  // A paragraph takes no focus, so by default a press on it would take the focus from the field,
  // and the letters that follow would be lost.
  await userEvent.click(document.querySelector('.kit-modal p')!)
  await userEvent.keyboard(' and tea')
  expect(field().value).toBe('milk and tea')
  // The counterpart: a label passes the press on to its checkbox, so here the field has to give up
  // the focus.
  await userEvent.click(document.querySelector('.kit-modal label')!)
  expect(document.activeElement).not.toBe(field())
  root.unmount()
})

test('in a dialog Tab leads on from a name that Enter has ended, and round from the last one', async () => {
  const { root } = show(
    <DeskModal label="dialog" onClose={() => {}}>
      {['one', 'two', 'three'].map((name) => (
        <input key={name} aria-label={name} />
      ))}
    </DeskModal>,
  )
  const names: unknown[] = []
  await vi.waitFor(() => expect(document.activeElement!.ariaLabel).toBe('one'))
  // Three rounds for three fields: the third Tab starts from the last one and has to come out at
  // `one`. Enter comes before each Tab, as a field that gave up the focus on Enter would lose the
  // place to go on from.
  for (let field = 0; field < 3; field++) {
    await userEvent.keyboard('a{Enter}{Tab}')
    names.push(document.activeElement!.ariaLabel)
  }
  // Only names were gathered, so the dialog can go before the check and is not left open if that
  // fails.
  root.unmount()
  expect(names).toEqual(['two', 'three', 'one'])
})

test('whoever writes on in a panel closes the menu that lies over it, and not the panel', async () => {
  function Host() {
    const [panel, setPanel] = useState(true)
    const [menu, setMenu] = useState(false)
    return (
      panel && (
        <AnchoredPopover anchor={rectXYWH(0, 0, 10, 10)} width={200} label="form" onClose={() => setPanel(false)}>
          <input aria-label="name" onContextMenu={(event) => (event.preventDefault(), setMenu(true))} />
          {menu && <PopupMenu x={10} y={99} items={[{ label: 'row', onSelect() {} }]} onClose={() => setMenu(false)} />}
        </AnchoredPopover>
      )
    )
  }
  const { root } = show(<Host />)
  const field = await vi.waitUntil(() => document.querySelector<HTMLInputElement>('[aria-label="name"]'))
  await userEvent.keyboard('milk')
  await userEvent.click(field, { button: 'right' })
  await vi.waitFor(() => expect(labels()).toEqual(['row']))
  await userEvent.keyboard(' and tea')
  // Read at once, without waiting. The value shows that the key that closed the menu, the space
  // before `and`, was also written.
  expect([labels(), field.isConnected, field.value]).toEqual([[], true, 'milk and tea'])
  root.unmount()
})

test('a press beside a menu, on a field beneath it, closes it and puts the caret there', async () => {
  function Host() {
    const [open, setOpen] = useState(true)
    return (
      <>
        <input defaultValue="사과 배" style={{ position: 'fixed', left: 0, top: 300, width: 200 }} />
        {open && <PopupMenu x={10} y={10} items={[{ label: 'row', onSelect() {} }]} onClose={() => setOpen(false)} />}
      </>
    )
  }
  const { root } = show(<Host />)
  await vi.waitFor(() => expect(labels()).toEqual(['row']))
  const field = document.querySelector('input')!
  // The layer behind the menu takes the press, not the field. 308 is within the line of the field
  // that starts at 300, and 4 is left of its first letter, so the caret belongs at 0.
  await userEvent.click(document.querySelector('.qm-catch')!, { position: { x: 4, y: 308 } })
  expect([labels(), document.activeElement, field.selectionStart]).toEqual([[], field, 0])
  root.unmount()
})

test('a press beside a menu opens another that lies beneath, and never the same again', async () => {
  function Opener({ name, left, starts }: { name: string; left: number; starts: boolean }) {
    const [open, setOpen] = useState(starts)
    // These attributes are how the document shows that a button opens a menu, and whether that
    // menu is open now.
    const opens = { 'aria-haspopup': 'menu', 'aria-expanded': open } as const
    return (
      <>
        <button
          {...opens}
          style={{ position: 'fixed', left, top: 300, width: 80, height: 20 }}
          onClick={() => setOpen(true)}
        />
        {open && <PopupMenu x={10} y={10} items={[{ label: name, onSelect() {} }]} onClose={() => setOpen(false)} />}
      </>
    )
  }
  const { root } = show([
    <Opener key="one" name="one" left={0} starts />,
    <Opener key="other" name="other" left={100} starts={false} />,
  ])
  await vi.waitFor(() => expect(labels()).toEqual(['one']))
  // The buttons reach from 0 to 80 and from 100 to 180, and from 300 to 320 down the window. So
  // 110 at 308 hits the second one through the layer.
  const press = (x: number) => userEvent.click(document.querySelector('.qm-catch')!, { position: { x, y: 308 } })
  await press(110)
  await vi.waitFor(() => expect(labels()).toEqual(['other']))
  // The same point as before, but now it is the button of the open menu. The press only closes it;
  // passed on as a click, it would open the menu again at once.
  await press(110)
  expect(labels()).toEqual([])
  root.unmount()
})

test('a panel in use leaves each part where it is when it grows or shrinks', async () => {
  // Only 190 pixels are left under this anchor, too few for a part 250 high. The popover lies
  // above it, and so its lower edge is the one to hold still.
  const below = rectXYWH(innerWidth / 2, innerHeight - 200, 10, 10)
  const panels = {
    dialog: (inside: React.ReactNode) => <DeskModal onClose={() => {}}>{inside}</DeskModal>,
    popover: (inside: React.ReactNode) => (
      <AnchoredPopover anchor={below} width={200} onClose={() => {}}>
        {inside}
      </AnchoredPopover>
    ),
  }
  function Changing({ height }: { height: number }) {
    // Takes the first height only as a start. The press sets 100, so the dialog’s part grows from
    // 40 and the popover’s shrinks from 250.
    const [now, set] = useState(height)
    return <button className="changing" style={{ display: 'block', height: now }} onClick={() => set(100)} />
  }
  const edge = (side: 'top' | 'bottom') => document.querySelector('.changing')!.getBoundingClientRect()[side]
  for (const [kind, height, side] of [
    ['dialog', 40, 'top'],
    ['popover', 250, 'bottom'],
  ] as const) {
    const { root } = show(panels[kind](<Changing height={height} />))
    await vi.waitFor(() => expect(document.querySelector('.changing')).not.toBeNull())
    // While a panel is still moving in, the edge measured below would be one on its way.
    await vi.waitFor(() => expect(document.getAnimations()).toEqual([]))
    const before = edge(side)
    await userEvent.click(document.querySelector('.changing')!)
    // A precision of -1 allows a difference of less than 5. `clientHeight` leaves out the borders
    // of the button, so it need not be exactly 100.
    await vi.waitFor(() => expect(document.querySelector('.changing')!.clientHeight).toBeCloseTo(100, -1))
    // Gives the panel a frame to settle after the change of size before the edge is measured
    // again.
    await new Promise(requestAnimationFrame)
    expect(Math.abs(edge(side) - before), kind).toBeLessThan(1)
    root.unmount()
  }
})

/**
 * Takes the last layer in the document, which is that of the newest overlay. The press lands near
 * its corner, away from the overlay itself.
 */
const pressBeside = () =>
  userEvent.click([...document.querySelectorAll('.kit-backdrop, .qm-catch')].at(-1)!, { position: { x: 2, y: 2 } })
test.each([
  ['Escape', () => userEvent.keyboard('{Escape}')],
  ['a press beside it', pressBeside],
])('%s closes the newest overlay alone and gives the focus back', async (_, leave) => {
  const closed: string[] = []
  function Host() {
    const [open, setOpen] = useState(0)
    // Going back by one level leaves the overlays below open: the menu returns to 1, where the
    // dialog still shows, and the dialog to 0.
    const close = (name: string, level: number) => () => {
      closed.push(name)
      setOpen(level)
    }
    return (
      <>
        <button onClick={() => setOpen(1)}>start</button>
        {open > 0 && (
          <DeskModal label="dialog" onClose={close('dialog', 0)}>
            <button onClick={() => setOpen(2)}>more</button>
          </DeskModal>
        )}
        {open > 1 && <PopupMenu x={10} y={10} items={[{ label: 'row', onSelect() {} }]} onClose={close('menu', 1)} />}
      </>
    )
  }
  const { root } = show(<Host />)
  // No check is needed here: as long as there is no button the call throws, and `waitFor` tries
  // again.
  await vi.waitFor(() => document.querySelector('button')!.focus())
  await userEvent.keyboard('{Enter}')
  const focused = () => document.activeElement?.textContent
  await vi.waitFor(() => expect(focused()).toBe('more'))
  await userEvent.keyboard('{Enter}')
  await vi.waitFor(() => expect(labels()).toEqual(['row']))
  await leave()
  await vi.waitFor(() => expect(focused()).toBe('more'))
  await leave()
  // The order shows that the first way out closed the menu alone. Had it reached both, `dialog`
  // would have been noted before the second.
  await vi.waitFor(() => expect([closed, focused()]).toEqual([['menu', 'dialog'], 'start']))
  root.unmount()
})

test('what opens from a row of a menu gives the focus back to the task that the menu was of, which may have moved', async () => {
  function Host() {
    const [shown, show] = useState<'menu' | 'dialog' | null>(null)
    const [day, setDay] = useState('today')
    // Closes the dialog and moves the task in one render, so the button that had the focus is gone
    // by the time the focus is to be given back.
    const move = () => {
      show(null)
      setDay('tomorrow')
    }
    const items: MenuItem[] = [
      { kind: 'submenu', label: 'More', nest: true, items: [{ label: 'Move', onSelect: () => show('dialog') }] },
    ]
    return (
      <>
        <button key={day} data-task-mark="1" onClick={() => show('menu')}>
          task
        </button>
        {shown === 'menu' && <PopupMenu x={10} y={10} items={items} onClose={() => show(null)} />}
        {shown === 'dialog' && (
          <DeskModal label="move" onClose={move}>
            <button>today</button>
          </DeskModal>
        )}
      </>
    )
  }
  const { root } = show(<Host />)
  const focused = () => document.querySelector('button:focus')?.textContent
  await vi.waitFor(() => expect(document.querySelector('button')).not.toBeNull())
  document.querySelector('button')!.focus()
  await userEvent.keyboard('{Enter}')
  await vi.waitFor(() => expect(labels()).toEqual(['More']))
  // The menu takes its name from the very element it was opened on, not from a copy of its words.
  expect(document.querySelector('[role="menu"]')!.ariaLabelledByElements).toEqual([document.querySelector('button')])
  await userEvent.keyboard('{ArrowDown}{ArrowRight}')
  await vi.waitFor(() => expect(labels()).toEqual(['More', 'Move']))
  await userEvent.keyboard('{Enter}')
  await vi.waitFor(() => expect(focused()).toBe('today'))
  await userEvent.keyboard('{Escape}')
  await vi.waitFor(() => expect(focused()).toBe('task'))
  root.unmount()
})

test.each([
  ['a tablet that is turned keeps a form with what is begun in it, and closes a menu', true, ['form']],
  ['a window that gets narrower closes both', false, []],
])('%s', async (_, touch, stay) => {
  setSingleWindow(touch)
  onTestFinished(() => setSingleWindow(false))
  const before = [innerWidth, innerHeight] as const
  onTestFinished(() => page.viewport(...before))
  // `onClose` only takes the name out and renders nothing anew. What is left in the set was never
  // asked to close.
  const open = new Set(['form', 'menu'])
  const { root } = show(
    <>
      <AnchoredPopover anchor={rectXYWH(0, 0, 10, 10)} width={200} onClose={() => open.delete('form')}>
        <input />
      </AnchoredPopover>
      <PopupMenu x={10} y={99} items={[{ label: 'row', onSelect() {} }]} onClose={() => open.delete('menu')} />
    </>,
  )
  onTestFinished(() => root.unmount())
  await vi.waitFor(() => expect(labels()).toEqual(['row']))
  // Narrower and higher at once, like a screen that is turned. Both cases get the same change and
  // differ only in the touch switch.
  await page.viewport(before[0] - 100, before[1] + 100)
  await vi.waitFor(() => expect([...open]).toEqual(stay))
})

test('Tab goes round in a popover, and not on to the page behind it', async () => {
  const { root } = show(
    <>
      <AnchoredPopover anchor={rectXYWH(10, 10, 20, 20)} width={200} onClose={() => {}}>
        <input aria-label="name" />
        <button>add</button>
      </AnchoredPopover>
      <button>minimise</button>
    </>,
  )
  // `ariaLabel` is null on the button, which is then known by its words.
  const focused = () => document.activeElement?.ariaLabel ?? document.activeElement?.textContent
  await vi.waitFor(() => expect(focused()).toBe('name'))
  for (const next of ['add', 'name']) {
    await userEvent.keyboard('{Tab}')
    expect(focused()).toBe(next)
  }
  root.unmount()
})

test('a field keeps what was typed when its sheet is closed over it, and when the phone is put away', async () => {
  setSingleWindow(true)
  for (const [leave, live] of [
    ['close', true],
    ['put away', true],
    ['close', false],
    ['put away', false],
  ] as const) {
    // A new one for each of the four runs, as the count of calls is checked.
    const commit = vi.fn()
    const { root } = show(
      <Sheet label="sheet" onClose={() => root.render(null)}>
        <TextField maxLength={40} value="" label="name" autoFocus live={live} onCommit={commit} />
      </Sheet>,
    )
    await vi.waitFor(() => expect(document.activeElement?.getAttribute('aria-label')).toBe('name'))
    await userEvent.keyboard('한글')
    if (leave === 'close') root.render(null)
    else {
      // A test cannot really hide the page, so `hidden` is made to say so just while the event is
      // handled. It is restored before the sheet is closed.
      const hidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true)
      document.dispatchEvent(new Event('visibilitychange'))
      hidden.mockRestore()
      // At once: the program may be ended next.
      expect(commit.mock.lastCall).toEqual(['한글'])
    }
    // Exactly once: a live field must not hand over the same words again after it has done so on
    // closing or hiding.
    await vi.waitFor(() => expect(commit).toHaveBeenCalledExactlyOnceWith('한글'))
    root.unmount()
  }
  setSingleWindow(false)
})

test('a field hands over what is typed also while its person makes no pause', async () => {
  const commit = vi.fn()
  const { root } = show(<TextField maxLength={40} value="" label="name" autoFocus onCommit={commit} />)
  await vi.waitFor(() => expect(document.activeElement?.getAttribute('aria-label')).toBe('name'))
  // Only now, since the wait above needs real timers. From here on time moves only by
  // `advanceTimersByTime`.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  for (const letter of 'abcd') {
    // Writes as typing would, with an input event, and has React handle it before the clock moves
    // on.
    flushSync(() => void document.execCommand('insertText', false, letter))
    vi.advanceTimersByTime(LIVE_COMMIT_MS / 2)
  }
  vi.useRealTimers()
  // Each letter takes half the delay. The wait that starts with `a` ends after `b`, and the one
  // that starts with `c` ends after `d`. A wait begun again at each letter would never have ended
  // here.
  expect(commit.mock.calls).toEqual([['ab'], ['abcd']])
  root.unmount()
})

test('what a dialog holds has its whole width, also in a sheet', async () => {
  for (const isTouch of [false, true]) {
    setSingleWindow(isTouch)
    const { root } = show(
      <KitSheet label="dialog" onClose={() => {}}>
        <p data-held="">words</p>
      </KitSheet>,
    )
    await vi.waitFor(() => {
      const held = document.querySelector<HTMLElement>('[data-held]')!
      // `clientWidth` counts the dialog’s own padding, so the two are equal only if neither
      // padding nor a margin narrows what is inside.
      expect(held.offsetWidth).toBe(held.closest('[role="dialog"]')!.clientWidth)
    })
    root.unmount()
  }
  setSingleWindow(false)
})

/**
 * `rowPx` is the height for which the number of rows is worked out, not one that is set on them:
 * the smaller it is, the more rows there are.
 */
const longMenus: [name: string, rowPx: number, shown: { folded: boolean; scrolls: boolean }][] = [
  ['a little too high shows whole with lower rows', 28, { folded: false, scrolls: false }],
  ['higher still folds its submenus', 20, { folded: true, scrolls: false }],
  ['far too high shows that it scrolls', 10, { folded: true, scrolls: true }],
]
for (const [name, rowPx, shown] of longMenus)
  test(`a menu that is ${name}`, async () => {
    const rows = (count: number) => Array.from({ length: count }, (_, at) => ({ label: `Row ${at}`, onSelect() {} }))
    // In a window 880 high this gives 28 rows for 28, 40 for 20 and 80 for 10.
    const count = Math.floor((innerHeight - 80) / rowPx)
    const items: MenuItem[] = [
      { kind: 'submenu', label: 'More', items: rows(count >> 1) },
      ...rows(count - (count >> 1)),
    ]
    const { root } = show(<PopupMenu x={10} y={10} items={items} onClose={() => {}} />)
    await expect.poll(labels).not.toEqual([])
    const arrow = (side: string) => document.querySelector<HTMLElement>(`.qm-menu-more.${side} span`)
    // Folded, the submenu is a single row named More, which comes first. Unfolded, the first label
    // is that of a row inside it.
    await expect.poll(() => ({ folded: labels()[0] === 'More', scrolls: arrow('below') !== null })).toEqual(shown)
    const menu = document.querySelector('[role="menu"]')!
    expect([menu.scrollHeight > menu.clientHeight, arrow('above')]).toEqual([shown.scrolls, null])
    // In the cases that do not scroll there is no arrow and nothing is pressed, so none may appear
    // above either.
    arrow('below')?.click()
    await expect.poll(() => arrow('above') !== null).toBe(shown.scrolls)
    root.unmount()
  })

test.each([
  ['desktop', DesktopMenu],
  ['touch', MenuSheet],
])('a long hint leaves the label of a %s menu its line, and stays inside the menu', async (_, Menu) => {
  const hint = 'Month totals · flow · month budget · regular payments'
  const { root } = show(
    <Menu x={10} y={10} items={[{ label: 'Monthly Budget', hint, onSelect() {} }]} onClose={() => {}} />,
  )
  const menu = await vi.waitUntil(() => document.querySelector('.qm-menu'))
  // Under 30 pixels is room for one line only, so a label broken by the hint would fail.
  expect(menu.querySelector('.qm-menu-label')!.clientHeight).toBeLessThan(30)
  expect(menu.scrollWidth).toBe(menu.clientWidth)
  root.unmount()
})

test('what is only heard brings no scroll bars', async () => {
  const view = document.body.appendChild(document.createElement('div'))
  view.style.height = '100%'
  // Puts the overlays behind a view that fills the window, where anything that took up room would
  // add to the height of the page. The empty text stands in if they are not there yet.
  document.body.append(document.querySelector('#qm-overlays') ?? '')
  say('Saved')
  await expect.poll(() => document.querySelector('#qm-overlays > [role="status"]')?.textContent).toBe('Saved')
  const { scrollHeight, clientHeight } = document.documentElement
  expect(scrollHeight).toBe(clientHeight)
  view.remove()
})
