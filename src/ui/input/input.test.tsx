/*
 * Drives presses, keys, focus and input-method composition in a real browser, through userEvent
 * and CDP where genuine input matters and through hand-made events where time or coordinates must
 * be exact. Each test but the first and the one on shared presses begins by writing its markup
 * into document.body or, for second presses, through a small helper. The press listeners installed
 * once at module level stay for the whole run, so state can carry over from one press to the next.
 * That is why pauses, a Shift key and onTestFinished stand between cases: without them a press
 * could be taken for the second of an earlier one.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { cdp, userEvent } from 'vitest/browser'
import { ignoreUnseen } from '../../bridge/first-input.ts'
import type { BusMessage } from '../../bridge/records.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { awaitWindow, throughWindow } from './coming-window.ts'
import { afterPresses, bringPages, DOUBLE_PRESS, followPresses, inOrder, inputArrives, sharePresses } from './gate.ts'
import { keepFocusPress, releasePressedButton } from './press.ts'
import { standAtOrigin } from './testing.ts'
import { installTitleTooltips, mouseRests, moveTitlesToData, restoreTitles } from './titles.ts'
import { nextFrame, pause } from '../state/waiting.ts'
import { beginEdit, editStore, endEdit, onEditKeyChange, setEditGate } from '../state/editing.ts'

/** What another window says right before a press, however busy the computer is. */
let beforePress: () => void = () => {}
// Window listeners of one phase run in the order they were added, so this one precedes any that
// followPresses() adds. The arrow looks the variable up at each press, which lets a test swap in
// another function later.
addEventListener('pointerdown', () => beforePress(), true)
followPresses()

test('a press counts from the first frame on, also while the page is too busy to begin another', async () => {
  const heard: string[] = []
  const listening = new AbortController()
  onTestFinished(() => listening.abort())
  ignoreUnseen()
  // The detail of the event picks its name: 0 gives 'blank', 1 gives 'seen'.
  addEventListener('mousedown', ({ detail }) => heard.push(['blank', 'seen'][detail]!), { signal: listening.signal })
  const press = (detail: number) => new MouseEvent('mousedown', { detail, cancelable: true })
  const onBlank = press(0)
  // An event keeps the time at which it was made. Spinning for over a millisecond puts the coming
  // frame clearly after onBlank, even if the clock is coarse.
  while (performance.now() < onBlank.timeStamp + 1);
  await new Promise<void>((drawn) =>
    requestAnimationFrame(() => {
      // Both are dispatched in the same frame, but only press(1) is also made in it. So the result
      // hangs on when a press was made, not on when it is delivered.
      for (const each of [onBlank, press(1)]) dispatchEvent(each)
      drawn()
    }),
  )
  expect(heard).toEqual(['seen'])
})

test('titles moved for a pen speak through the accessible name and come back as they were', () => {
  // The four buttons cover a title alone, beside text, beside a label, and beside both label and
  // description. Title stands last in each, because an attribute that is removed and set again
  // goes to the end and the markup is compared as a string below.
  const before = `
    <button title="Gear"></button>
    <button title="More">Text</button>
    <button aria-label="Name" title="Own"></button>
    <button aria-label="Name" aria-description="Own words" title="Described"></button>`
  document.body.innerHTML = before
  const [bare, text, named, described] = document.querySelectorAll('button')
  moveTitlesToData(document)
  expect(document.querySelector('[title]')).toBeNull()
  expect(bare!.getAttribute('aria-label')).toBe('Gear')
  expect(text!.getAttribute('aria-description')).toBe('More')
  expect(named!.getAttribute('aria-description')).toBe('Own')
  expect(described!.getAttribute('aria-description')).toBe('Own words')

  // A title that the page has set since the move is newer than the stored one, so restoring must
  // leave it alone.
  text!.title = 'Changed meanwhile'
  restoreTitles(document)
  expect(text!.title).toBe('Changed meanwhile')
  // With the old word back, equal markup also proves that no aria attribute or stored copy has
  // stayed behind.
  text!.title = 'More'
  expect(document.body.innerHTML).toBe(before)
})

test('the title of what comes under a mouse that rests waits until that moves', () => {
  document.body.innerHTML = '<div title="Day"><button title="More">…</button></div><button title="Next">›</button>'
  onTestFinished(installTitleTooltips())
  const [more, next] = document.querySelectorAll('button')
  const shown = () => [...document.querySelectorAll<HTMLElement>('[title]')].map(({ title }) => title)
  // Only screenX varies between the events, so it alone tells a mouse that moved from an element
  // that came under it.
  const point = (type: string, at: Element, screenX: number) =>
    at.dispatchEvent(new PointerEvent(type, { bubbles: true, pointerType: 'mouse', screenX }))
  // The window has grown.
  point('pointerover', more!, 500)
  // A pointermove at the same 500 is no movement. The titles of the button and of the div around
  // it stay away, since either could show as a tooltip there.
  point('pointermove', more!, 500)
  expect(shown()).toEqual(['Next'])
  point('pointermove', more!, 504)
  expect(shown()).toEqual(['Day', 'More', 'Next'])
  // A page was turned by key.
  point('pointerover', next!, 504)
  expect(shown()).toEqual(['Day', 'More'])
  // From 504 to 520 the mouse itself has travelled, so the titles are there at once, without
  // waiting for a pointermove.
  point('pointerover', more!, 520)
  expect(shown()).toEqual(['Day', 'More', 'Next'])
  // To another window.
  point('pointerout', more!, 520)
  // After the pointerout the jump from 520 to 900 does not count as movement: the mouse came back
  // in at a new place and rests until it moves there.
  point('pointerover', more!, 900)
  expect([shown(), mouseRests()]).toEqual([['Next'], true])
  more!.dispatchEvent(new PointerEvent('pointerover', { bubbles: true, pointerType: 'pen' }))
  expect(mouseRests()).toBe(false)
})

test('a button that the mouse has pressed gives up the focus, also for its menu', async () => {
  document.body.innerHTML = '<main><button>date</button></main>'
  const page = document.querySelector('main')!
  const button = document.querySelector('button')!
  const release = ({ target, detail, button: pressed }: MouseEvent) =>
    releasePressedButton({ target: target!, currentTarget: page, detail, button: pressed })
  page.addEventListener('click', release)
  // A right press fires contextmenu and no click, so both events need the listener.
  page.addEventListener('contextmenu', release)
  for (const pressed of ['left', 'right'] as const) {
    await userEvent.click(button, { button: pressed })
    expect(document.activeElement).toBe(document.body)
  }
  button.focus()
  // Enter also fires a click on the focused button, but with detail 0 where the mouse gives 1. Of
  // the four values handed on, that is the only one that differs, and whoever uses the keys must
  // keep the focus.
  await userEvent.keyboard('{Enter}')
  expect(document.activeElement).toBe(button)
})

test('whoever has looked at another window goes on with the same word, without what was typed until it came', async () => {
  document.body.innerHTML = '<div data-keep-focus><textarea>run</textarea></div>'
  const field = document.querySelector('textarea')!
  field.focus()
  field.setSelectionRange(3, 3)
  awaitWindow()
  await userEvent.keyboard('order')
  // Blur and focus stand for the other window coming and going. 'order' was typed before it came
  // and is dropped; 'ning' comes after and makes 'running'.
  for (const type of ['blur', 'focus']) dispatchEvent(new FocusEvent(type))
  await userEvent.keyboard('ning')
  expect(field.value).toBe('running')
  // The code that asks for a file comes later, and its window not at all.
  awaitWindow()
  await userEvent.keyboard('or')
  // No blur or focus happens here, so the end of throughWindow has to close the wait. 'or' and
  // 'der' are both lost, and the 's' typed afterwards arrives.
  await throughWindow(() => userEvent.keyboard('der'))
  await userEvent.keyboard('s')
  expect(field.value).toBe('runnings')
  const turnAway = vi.fn()
  awaitWindow(turnAway)
  // The first Escape ends the wait and calls turnAway, so '!' already reaches the field. The
  // second Escape finds nothing awaited, hence one call.
  await userEvent.keyboard('{Escape}!{Escape}')
  expect([field.value, turnAway.mock.calls.length]).toEqual(['runnings!', 1])
})

test('a window that is closed in haste stays until the input method has put in the last letters', async () => {
  document.body.innerHTML = '<textarea></textarea>'
  // Without a focused field there is nothing to wait for, and null lets the caller go on at once.
  expect(inputArrives()).toBeNull()
  document.querySelector('textarea')!.focus()
  let isOver = false
  const arrives = inputArrives()!.then(() => (isOver = true))
  await pause(100)
  document.execCommand('insertText', false, '봄')
  // The letter came 100 ms into the wait, and 200 ms after it the promise must still be open, as
  // more letters may follow. The last await shows that it does end by itself.
  await pause(200)
  expect(isOver).toBe(false)
  await arrives
})

test.each([
  ['leads nowhere', 0, ['write to anna', '']],
  ['leads to another field', 1, ['write', ' to anna']],
])('words keep their order that are typed behind a command and while it runs, if it %s', async (_, to, written) => {
  document.body.innerHTML = '<textarea></textarea><textarea></textarea>'
  const fields = [...document.querySelectorAll('textarea')]
  fields[0]!.focus()
  await userEvent.keyboard('write')
  await pause(20)
  // The pauses on both sides keep the command's time clearly apart from the keys: 'write' belongs
  // before it, ' to' behind it.
  const at = Date.now()
  await pause(20)
  await userEvent.keyboard(' to')
  await inOrder(at, async () => {
    // The field is chosen only while the command runs. With index 1, ' to' has to follow into the
    // second field although it was typed while the first had the focus, and ' anna' must come
    // after it.
    fields[to]!.focus()
    await userEvent.keyboard(' anna')
  })
  await expect.poll(() => fields.map(({ value }) => value)).toEqual(written)
})

test('pages that a busy window hears of late open once each, in their order, and before a press that came after them', async () => {
  standAtOrigin()
  let isLeaving = true
  onTestFinished(bringPages({ isComing: () => isLeaving, givesWay: true }))
  const done: string[] = []
  document.body.innerHTML = '<button>mark</button>'
  const button = document.querySelector('button')!
  button.addEventListener('click', () => done.push('the press'))
  // Taken before the click, so the three pages count as older than the press although they are
  // handed in after it.
  const asked = Date.now()
  await pause(20)
  await userEvent.click(button)
  for (const page of ['a week', 'the next', 'the third'])
    await inOrder(asked, async () => afterPresses(() => void done.push(page)))
  // Until now the press has been held back. Letting go here must play it once, behind all three
  // pages.
  isLeaving = false
  await expect.poll(() => done).toContain('the press')
  expect(done).toEqual(['a week', 'the next', 'the third', 'the press'])
})

test('one field is edited at a time; a press beside it gives the focus back unless the edit changed', () => {
  document.body.innerHTML = '<input>'
  const field = document.querySelector('input')!
  const press = new MouseEvent('mousedown')
  const changes: unknown[] = []
  const stop = onEditKeyChange((...keys) => changes.push(keys))

  beginEdit('a')
  field.focus()
  // The callback stands for what the press does. Here it changes no edit, so the field keeps the
  // focus; the next one begins 'b', and the focus must not return to a field whose edit is over.
  keepFocusPress(press, () => {})
  expect(document.activeElement).toBe(field)
  keepFocusPress(press, () => beginEdit('b'))
  expect(document.activeElement).not.toBe(field)

  setEditGate((key) => key !== 'c')
  beginEdit('c')
  expect(editStore.getState().key).toBe('b')
  // The gate is shared by the whole module and would go on refusing 'c' in later tests.
  setEditGate(null)
  endEdit()
  // Each entry is the key before and the key after. The refused 'c' leaves none.
  expect(changes).toEqual([
    [null, 'a'],
    ['a', 'b'],
    ['b', null],
  ])
  stop()
})

test('a press where one writes gives an input method a field before the page answers, and takes it back if nothing is begun', async () => {
  document.body.innerHTML = '<button>date</button><p data-writing-place="a">line</p><b data-begins-writing>hour</b>'
  const focused: (string | undefined)[] = []
  const hear = () => void focused.push(document.activeElement?.tagName)
  // It listens on the window in the capture phase, before a handler on the pressed element could
  // run. The field must therefore have the focus by then, not just once the page has answered.
  addEventListener('pointerdown', hear, true)
  onTestFinished(() => removeEventListener('pointerdown', hear, true))
  for (const pressed of ['p', 'b', 'button']) await userEvent.click(document.querySelector(pressed)!)
  expect(focused).toEqual(['TEXTAREA', 'TEXTAREA', 'BODY'])
  await expect.poll(() => document.querySelector('textarea')).toBeNull()
})

test('a second press reaches nothing that has come under it, nor undoes an opening; what stays takes each', async () => {
  const done: string[] = []
  const show = (markup: string) => (document.body.innerHTML = `<div style="height: 90px">${markup}</div>`)
  // The fixed size puts 'Delete' exactly where 'Star' was, so the second press would really hit
  // it.
  const named = (name: string) => `<button style="width: 90px; height: 30px">${name}</button>`
  let next = ''
  const answer = ({ target }: Event) => {
    // The listener on the body runs after the button's own onclick, so it notes the text as
    // already changed: 'Remove' is heard as 'Add', and 1 as 2 and then 3.
    done.push((target as Element).textContent)
    if (next) show(next)
  }
  document.body.addEventListener('click', answer)
  onTestFinished(() => document.body.removeEventListener('click', answer))
  // An empty second entry leaves the page as it is. Then the button itself decides: '+' takes both
  // presses, '+ Add' or one with aria-expanded just the first. For lines the position decides: the
  // same data-page-pos takes both, another one does not.
  const cases: [shown: string, next: string, answered: string[]][] = [
    [named('Star'), named('Delete'), ['Star']],
    // Each step of a wizard has one of its own.
    [named('Next'), named('Next'), ['Next']],
    [named('Close'), '<p data-page-kind="daily">line</p>', ['Close']],
    [named('+'), '', ['+', '+']],
    [named('+ Add'), '', ['+ Add']],
    // What removes is also what adds again.
    [`<button onclick="this.textContent = 'Add'">Remove</button>`, '', ['Add']],
    ['<button onclick="this.textContent++">1</button>', '', ['2', '3']],
    [named('More').replace('<button', '<button aria-expanded="false"'), '', ['More']],
    [named('Pen').replace('<button', '<button aria-pressed="false"'), '', ['Pen']],
    // Both together open its editor.
    [named('Pen').replace('<button', '<button aria-pressed="false" data-twice'), '', ['Pen', 'Pen']],
    [
      '<p data-page-kind="daily" data-page-pos="1">line</p>',
      '<p data-page-kind="daily" data-page-pos="1">field</p>',
      ['line', 'field'],
    ],
    [
      '<p data-page-kind="daily" data-page-pos="1">Monday</p>',
      '<p data-page-kind="daily" data-page-pos="2">line</p>',
      ['Monday'],
    ],
  ]
  for (const [shown, then, answered] of cases) {
    show(shown)
    next = then
    await userEvent.dblClick(document.querySelector('button, p')!)
    expect(done.splice(0)).toEqual(answered)
    // Whoever has used the keys since begins anew.
    await userEvent.keyboard('{Shift}')
  }

  // Whoever presses steadily on through a wizard means each press.
  show(`<div data-step="1">${named('Next')}</div>`)
  next = ''
  const [panel, goOn] = [document.querySelector<HTMLElement>('[data-step]')!, document.querySelector('button')!]
  // Dataset values are strings, so += appends a digit: '1', '11', '111'.
  goOn.onclick = () => void (panel.dataset.step += '1')
  for (const step of ['11', '111', '1111']) {
    await userEvent.click(goOn)
    expect(panel.dataset.step).toBe(step)
    await pause(300)
  }
  done.length = 0

  // What was turned on is turned off a moment later.
  show('<input type="checkbox">')
  next = ''
  const box = document.querySelector('input')!
  // Two native clicks would turn the box on and off again. That it stays checked shows that the
  // second was dropped.
  await userEvent.dblClick(box)
  expect(box.checked).toBe(true)
  await pause(700)
  await userEvent.click(box)
  expect(box.checked).toBe(false)
  done.length = 0

  // Whoever goes from one to the next is quick on purpose.
  show(named('1') + named('2') + named('3'))
  next = ''
  for (const button of document.querySelectorAll('button')) await userEvent.click(button)
  expect(done).toEqual(['1', '2', '3'])
})

test('a double press chooses the word under it up to its last letter, and behind a line neither its end nor a word', async () => {
  const look = 'all:unset;position:fixed;left:0;top:0;width:400px;height:90px;font:20px/30px monospace;white-space:pre'
  document.body.innerHTML = `<textarea style="${look}">ox elk yak\nant</textarea>`
  const field = document.querySelector('textarea')!
  const letter = document.createRange()
  document.body.insertAdjacentHTML('beforeend', '<span style="font:20px monospace">elk</span>')
  letter.selectNodeContents(document.querySelector('span')!)
  // The width of one letter comes from three measured ones, so the positions below fit whichever
  // monospace font the system has.
  const width = letter.getBoundingClientRect().width / 3
  const chosen: string[] = []
  // Places are counted in letters from the left. In 'ox elk yak' the k of 'elk' spans 5 to 6, so
  // 5.8 lies nearer to the caret place behind the word and must still choose it. The line ends at
  // 10, so 14 is behind it and chooses nothing.
  for (const [letters, line] of [
    [3.2, 0],
    [5.8, 0],
    [9.8, 0],
    [14, 0],
    [2.8, 1],
    [14, 1],
  ] as const) {
    await userEvent.dblClick(field, { position: { x: letters * width, y: 15 + 30 * line } })
    chosen.push(field.value.slice(field.selectionStart, field.selectionEnd))
    // Otherwise the next double press could be joined to this one.
    await pause(DOUBLE_PRESS.ms)
  }
  expect(chosen).toEqual(['elk', 'elk', 'yak', '', 'ant', ''])
})

test.each([
  ['a day of the month', 'a window that takes another shape', '<p data-page-pos="2">line</p>', ['1']],
  ['a day of a small calendar', 'a turn', '<p data-page-pos="2">line</p>', ['1']],
  ['an arrow', 'a turn', null, ['1', '1']],
])('a second press on %s is none for the page that comes by %s', async (_pressed, by, page, expected) => {
  document.body.innerHTML = '<button>1</button>'
  const done: string[] = []
  let comes = false
  // Both the timer and the gate may call this. The flag makes the later call do nothing, so a page
  // is put in once for each press that was answered.
  const land = () => {
    if (comes && page) document.body.innerHTML = page
    comes = false
  }
  // Only a turn hands over land, so that the page can be brought in before its timer. Spreading
  // false adds no property.
  const stop = bringPages({ isComing: () => comes, ...(by === 'a turn' && { land }) })
  const answer = ({ target }: Event) => {
    done.push((target as Element).textContent)
    comes = true
    setTimeout(land, 300)
  }
  document.body.addEventListener('click', answer)
  onTestFinished(() => (stop(), document.body.removeEventListener('click', answer)))
  await userEvent.dblClick(document.querySelector('button')!)
  await pause(500)
  expect(done).toEqual(expected)
  await userEvent.keyboard('{Shift}')
})

test('whoever has pressed and written where the window is no more hears that the words found no place', async () => {
  document.body.innerHTML = '<button>line</button>'
  let comes = true
  const at = Object.getOwnPropertyDescriptor(window, 'screenX')!
  onTestFinished(bringPages({ isComing: () => comes }))
  onTestFinished(() => void Object.defineProperty(window, 'screenX', at))
  await userEvent.click(document.querySelector('button')!)
  await userEvent.keyboard('tea')
  // The window seems to have gone 5000 pixels away while the press and 'tea' still wait. This must
  // happen before comes turns false, which lets them go on.
  Object.defineProperty(window, 'screenX', { configurable: true, value: screenX + 5000 })
  comes = false
  await expect.poll(() => document.querySelector('textarea')).toBeNull()
  await expect.poll(() => plannerStore.getState().notices.length).toBe(1)
})

test('a second press reaches nothing that another window has left under it', async () => {
  const told: BusMessage[] = []
  let hear: (message: BusMessage) => void = () => {}
  // Messages are only collected here. The test decides when the listener hears them, as if they
  // came from elsewhere.
  const bus = {
    post: (message: BusMessage) => void told.push(message),
    on: (listener: typeof hear) => ((hear = listener), () => {}),
  }
  sharePresses(bus, 'pdf')
  let answered = 0
  document.body.innerHTML = '<button>+</button>'
  const button = document.querySelector('button')!
  button.addEventListener('click', () => answered++)
  await userEvent.click(button)
  expect(answered).toBe(1)
  await pause(700)
  // As from a window that lay over this one.
  beforePress = () => told.splice(0).forEach((message) => hear(message))
  await userEvent.click(button)
  expect(answered).toBe(1)
  // It has gone by itself, and the hand was on its way to another part of it.
  const payload = { x: -9999, y: -9999, width: 99_999, height: 99_999 }
  beforePress = () => hear({ type: 'input.uncovered', from: 'host', payload })
  await pause(700)
  await userEvent.click(button)
  expect(answered).toBe(1)
  // Once nothing is said before a press, the same button answers again, which shows that the block
  // was not lasting.
  beforePress = () => {}
  await pause(700)
  await userEvent.click(button)
  expect(answered).toBe(2)
})

test('a panel that is scrolled in mid-syllable stays there when the next press ends it', async () => {
  document.body.innerHTML = '<div style="height: 100px; overflow: auto"><input><p style="height: 900px"></p></div>'
  const panel = document.querySelector('div')!
  const compose = (type: string) =>
    document.querySelector('input')!.dispatchEvent(new CompositionEvent(type, { data: '한', bubbles: true }))
  compose('compositionstart')
  panel.scrollTop = 400
  // Scroll events are sent with a frame, so the new position needs one to become known.
  await nextFrame()
  await nextFrame()
  // The browser brings the syllable into sight before it says that it is whole.
  panel.scrollTop = 0
  // This follows the jump to 0 in the same task, before a scroll event can tell of it. The
  // position must be back as soon as the dispatch returns.
  compose('compositionend')
  expect(panel.scrollTop).toBe(400)
})

test.each(['forgets', 'puts in', 'is too late with'])(
  'a syllable that ends with Alt or the like is there once where an input method %s it',
  async (how) => {
    document.body.innerHTML = '<textarea></textarea>'
    const field = document.querySelector('textarea')!
    field.focus()
    const input = cdp() as unknown as { send(method: string, params: object): Promise<void> }
    const press = (code: string, keyCode: number) =>
      field.dispatchEvent(new KeyboardEvent('keydown', { code, keyCode, bubbles: true }))
    for (const [text, code] of [
      ['약', 'KeyR'],
      ['', 'MetaLeft'],
    ] as const) {
      // Key code 229 is what browsers report for a key that the input method is handling. The Alt
      // and Meta presses below carry their own codes, the sign that it has let go.
      press(code, 229)
      // The second round empties the composition, so the syllable vanishes without having been put
      // in, as the empty field then shows.
      await input.send('Input.imeSetComposition', { text, selectionStart: text.length, selectionEnd: text.length })
    }
    expect(field.value).toBe('')
    if (how === 'puts in') await input.send('Input.insertText', { text: '약' })
    const goToBack = () => dispatchEvent(new FocusEvent('blur'))
    if (how === 'is too late with') goToBack()
    press('AltLeft', 18)
    press('MetaLeft', 91)
    // The repeated key and the blur are further chances to put the syllable in, and it must still
    // be there just once.
    press('MetaLeft', 91)
    goToBack()
    expect(field.value).toBe('약')
  },
)
