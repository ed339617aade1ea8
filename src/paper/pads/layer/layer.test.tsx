/*
 * Drives pads and stickers in a browser as a user would, with presses and keys, and compares what
 * the store holds with what the page shows. Each test opens the paper with its own records through
 * `openPaper` and reads the outcome from the store, the elements or the notices. Points are given
 * in units of the page, which `onScreen` turns into pixels of the window. `undoAll` takes the
 * changes back and tells how many steps that took, which is how one act is shown to be one step.
 */
import { componentsDrawnBy } from '../../../../tests/drawn-components.ts'
import { flushSync } from 'react-dom'
import { describe, expect, onTestFinished, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { listInsertPages } from '../../../core/inserts/pages.ts'
import { STICKER_SIDE } from '../../../core/pads/geometry.ts'
import { NAMESPACE_BYTES } from '../../../core/records/ext-bag.ts'
import { currentPos, navStore } from '../../../store/nav/nav-store.ts'
import { plannerStore } from '../../../store/planner-store.ts'
import { compose } from '../../../ui/input/testing.ts'
import { endTypedAhead } from '../../../ui/input/type-ahead.ts'
import { endEdit, endEditForForm, endEditForTurn } from '../../../ui/state/editing.ts'
import { followTab } from '../../fields/reading-order.ts'
import { choose, menuLabels } from '../../inserts/testing.tsx'
import { bookRenderKey } from '../../picture/content-key.ts'
import { cleanPageCopy } from '../../picture/page-markup.ts'
import { sampleDay, sampleEmptyDay } from '../../sample-planner.ts'
import { type CarryRequest, type DeskLink, setDeskLink, setDeskSpreadFocus } from '../desk-link.ts'
import { setDeskPadsHidden } from '../desk-prefs.ts'
import { padPaperNow } from '../page-in-front.ts'
import { clearPadSelection, selectedPad } from '../selection.ts'
import { duplicateDeco, itemsOn, newPadOnPaper, stickDeco, stickMemoBox } from '../sticking.ts'
import {
  allPads,
  allStickers,
  found,
  itemElement,
  noticeTexts,
  onDay,
  onScreen,
  openPaper,
  padAt,
  pressAt,
  showPaper,
  stickerAt,
  stored,
  undoAll,
  withPaper,
} from '../testing.tsx'
import { liveLayers } from './live-layers.ts'

withPaper()

const book = () => plannerStore.getState().dataOf!
/**
 * Null when no pad is being written, in spite of the `!`; some tests check for just that.
 */
const field = () => document.querySelector<HTMLTextAreaElement>('[data-paper-pad-text]')!
const tap = (x: number, y: number) => pressAt(onScreen(x, y)).up()
/** Row n of a plain pad of the usual size at (100, 400). */
const rowY = (row: number) => 400 + 85 + 60 * row + 30

/**
 * A desk that answers only to carrying; the rest of the link does nothing.
 */
const deskThat = (carry: DeskLink['carry']): DeskLink => ({
  carry,
  placeFor: async () => null,
  newPad() {},
  setHidden() {},
  unfold() {},
})

describe('writing', () => {
  test('begins at the pressed row, is one step, and leaves no empty lines behind', async () => {
    await openPaper({ pads: { a: padAt(100, 400, { text: 'one' }) } })
    // A press far below the text opens up empty rows, which are gone again when nothing was typed,
    // without a step to undo.
    tap(300, rowY(3))
    await userEvent.keyboard('{Escape}')
    expect([stored('a')?.text, plannerStore.getState().canUndo]).toEqual(['one', false])

    // Row 2 lies two below 'one', so one empty line is kept between them, and the two after
    // 'three' are dropped.
    tap(300, rowY(2))
    await userEvent.keyboard('three{Enter}{Enter}{Escape}')
    expect(stored('a')?.text).toBe('one\n\nthree')
    expect(undoAll()).toBe(1)
  })

  test('takes the place of a picked pad’s text after Ctrl+A', async () => {
    await openPaper({ pads: { a: padAt(100, 400, { text: 'one' }) } })
    tap(300, rowY(0))
    // Escape ends the writing and leaves the pad picked, which is the state that Ctrl+A is tried
    // in.
    await userEvent.keyboard('{Escape}{Control>}a{/Control}two{Escape}')
    expect(stored('a')?.text).toBe('two')
  })

  test('goes on in the next row after Down, where one is free', async () => {
    await openPaper({ pads: { a: padAt(100, 400, { text: 'one' }) } })
    tap(300, rowY(0))
    // The second Down opens a row that stays empty, so it is not in the stored text.
    await userEvent.keyboard('{ArrowDown}two{ArrowDown}{Escape}')
    expect(stored('a')?.text).toBe('one\ntwo')
  })

  test('goes on in a line of its own below a text that is longer than the pad, after a press there as after Down', async () => {
    // Nine lines, while a pad 600 high has room for eight whole rows: 85 + 8 × 60 = 565. Pressing
    // row 7, the last one, still leads to a new line at the end.
    const text = 'one\ntwo\nthree\nfour\nfive\nsix\nseven\neight\nnine'
    await openPaper({ pads: { a: padAt(100, 400, { text }) } })
    tap(200, rowY(7))
    await userEvent.keyboard('ten{ArrowDown}eleven')
    tap(200, rowY(7))
    await userEvent.keyboard('twelve{ArrowDown}{ArrowDown}{Escape}')
    expect(stored('a')?.text).toBe(`${text}\nten\neleven\ntwelve`)
  })

  test('begins a line of its own with the first letter where the head of the pad was pressed, unless it goes on with the text', async () => {
    await openPaper({ pads: { a: padAt(100, 400, { text: 'one' }) } })
    tap(400, 430)
    // The press alone changes nothing; the line break comes with the first letter, and only if
    // that does not go on with the text, as the comma below does.
    expect([field().value, field().selectionEnd]).toEqual(['one', 3])
    await userEvent.keyboard('two{Escape}')
    expect(stored('a')?.text).toBe('one\ntwo')
    plannerStore.undo()
    expect(stored('a')?.text).toBe('one')
    tap(400, 430)
    await userEvent.keyboard(', two{Escape}')
    expect(stored('a')?.text).toBe('one, two')
    // So do those that are typed while it is only picked.
    tap(400, 430)
    // After the first Escape the pad is only picked, and 'four' begins a line by itself. After the
    // second, Enter opens the pad and 'five' begins one too.
    await userEvent.keyboard('three{Escape}four{Escape}{Enter}five{Escape}')
    expect(stored('a')?.text).toBe('one, two\nthree\nfour\nfive')
  })

  test('begins a line of its own also where the head of the pad that is being written was pressed', async () => {
    await openPaper({ pads: { a: padAt(100, 400, { text: 'one' }) } })
    tap(300, rowY(0))
    // Home puts the caret in front of 'two', so the new line at the end shows that the press on
    // the head counted, not the caret.
    await userEvent.keyboard('{End}{ArrowDown}two{Home}')
    tap(400, 430)
    await userEvent.keyboard('three{Escape}')
    expect(stored('a')?.text).toBe('one\ntwo\nthree')
  })

  test('puts the caret at the pressed word of a Korean line that was broken between words', async () => {
    const text = '가나다라마바사아 자차카타파하가나다라 끝'
    await openPaper({ pads: { a: padAt(100, 400, { text }) } })
    // One line of text fills two rows here, and the second begins with the word pressed; the caret
    // must be in front of it, not at the space before.
    tap(152, rowY(1))
    expect(field().selectionStart).toBe(text.indexOf('자'))
  })

  test('goes on behind the last word of the pressed line, and no line ends within a phone number', async () => {
    const call = '민원실 강은희 주무관 055-212-9087 휴대폰 010-8876-1209 오후 3시 전까지 꼭 회신 부탁'
    const text = `${call}\n자료는 메일로\n이현주 면담\n끝`
    await openPaper({ pads: { a: padAt(100, 400, { text }) } })
    const lastWords = [0, 1, 2, 3, 4, 5].map((row) => {
      // 640 lies to the right of the words, so the caret goes to the end of the row. Rows 0 to 3
      // are the first line broken into four, rows 4 and 5 the two short lines after it.
      tap(640, rowY(row))
      const before = text.slice(0, field().selectionStart)
      // Ends the writing and the picking, so that the next press starts anew.
      flushSync(() => (endEdit(), clearPadSelection()))
      return before.split(/\s/).at(-1)
    })
    expect(lastWords).toEqual(['주무관', '휴대폰', '3시', '부탁', '메일로', '면담'])
    const shown = document.querySelector('[data-paper-pads]')!
    const numbers = [...shown.querySelectorAll('span')].filter(({ textContent }) => /^\d+-\d+-\d+$/.test(textContent))
    // One box for each number means that it was not broken across rows.
    expect(numbers.map((number) => number.getClientRects().length)).toEqual([1, 1])
  })

  test('goes on beside the letters that show where the pad has no room for more, and below them where one sees it', async () => {
    const seen = '1\n2\n3\n4\n5\n6\n소방서 06:30'
    const text = `${seen}\n이지은 주무관 010-7781-2204`
    await openPaper({ pads: { a: padAt(100, 400, { text }) } })
    // Row 6 holds the last short line; a press beside it stops at its end, though the text goes on
    // below.
    tap(640, rowY(6))
    expect(text.slice(0, field().selectionStart)).toBe(seen)
    flushSync(() => (endEdit(), clearPadSelection()))
    tap(300, rowY(7))
    expect(field().selectionStart).toBe(field().value.length)
    // The caret at the very end lies below what fits, so the field scrolls down to it.
    await expect.poll(() => field().scrollTop).toBeGreaterThan(0)
  })

  test('goes up over the empty rows in front of it as it needs their room, and stays there at rest', async () => {
    await openPaper({ pads: { a: padAt(100, 400) } })
    tap(300, rowY(4))
    await userEvent.keyboard('1{Enter}2{Enter}3{Enter}4{Enter}5{Enter}6{Escape}{Escape}')
    expect(stored('a')?.text).toBe('\n\n\n\n1\n2\n3\n4\n5\n6')
    const { x, y } = onScreen(300, rowY(6))
    const { startContainer, startOffset } = document.caretRangeFromPoint(x, y)!
    expect(startContainer.textContent!.slice(0, startOffset)).toBe('1\n2\n3\n4\n5\n6')
    tap(600, rowY(1))
    await userEvent.keyboard('!')
    expect([field().value.trim(), field().scrollTop]).toEqual(['1!\n2\n3\n4\n5\n6', 3 * 60])
  })

  test('is over as the page begins to turn: what is typed from then on is for the next one', async () => {
    await openPaper({ pads: { a: padAt(100, 400, { text: 'one' }) } })
    tap(600, rowY(0))
    await userEvent.keyboard('!')
    // The words after this call must not reach the pad, though its page is still in front.
    endEditForTurn()
    await userEvent.keyboard('two')
    expect(stored('a')?.text).toBe('one!')
  })

  test('on a new pad takes the letters that were typed before it was drawn', async () => {
    await openPaper()
    newPadOnPaper()
    // Inserted at once, before the field of the new pad is waited for; both halves have to end up
    // in one word.
    document.execCommand('insertText', false, 'ear')
    await found('[data-paper-pad-text]:focus')
    await userEvent.keyboard('ly')
    expect(allPads()).toMatchObject([{ item: { text: 'early' } }])
  })

  test('goes on where a form has taken the keys meanwhile', async () => {
    await openPaper({ pads: { a: padAt(100, 400, { text: 'one' }) } })
    tap(600, rowY(0))
    await userEvent.keyboard(' two')
    endEditForForm()
    await found('[data-paper-pad]:not(:has(textarea))')
    endTypedAhead()
    tap(600, rowY(0))
    await userEvent.keyboard(' three')
    expect(stored('a')?.text).toBe('one two three')
  })

  test('keeps of a long paste what fits', async () => {
    await openPaper({ pads: { a: padAt(100, 400, { text: 'one' }) } })
    tap(600, rowY(0))
    document.execCommand('insertText', false, '😀'.repeat(1998))
    await expect.poll(() => stored('a')?.text).toBe(field().value)
    // Each emoji takes two units of a string: 3 + 2 × 1998 would be 3999, and 3997 are kept. One
    // whole emoji is dropped, not half of one.
    expect(stored('a')?.text).toHaveLength(3 + 2 * 1997)
  })

  test('takes over words from elsewhere, and makes one new pad of one that is deleted meanwhile', async () => {
    await openPaper({ pads: { a: padAt(100, 400, { look: 'base/cat' }) } })
    tap(300, rowY(0))
    await userEvent.keyboard('mine{Enter}')
    // The stored words are replaced, while the empty line begun after them stays in the field.
    flushSync(() => plannerStore.pads.change(book(), 'pad-2026-03', 'a', { text: 'theirs' }))
    expect(field().value).toBe('theirs\n')
    await userEvent.keyboard('!')
    flushSync(() => plannerStore.pads.remove(book(), 'pad-2026-03', 'a'))
    // The new pad keeps the words, the look and the place of the deleted one.
    await expect.poll(allPads).toMatchObject([{ item: { text: 'theirs\n!', look: 'base/cat', loc: onDay(100, 400) } }])
    expect(noticeTexts()).toEqual(['다른 기기에서 지운 메모지라, 쓰던 글을 새 메모지로 남겼어요.'])
  })

  test('does not bring a deleted pad back in which only the caret stood', async () => {
    await openPaper({ pads: { a: padAt(100, 400, { text: 'theirs' }) } })
    tap(300, rowY(0))
    expect(field().value).toBe('theirs')
    flushSync(() => plannerStore.pads.remove(book(), 'pad-2026-03', 'a'))
    await expect.poll(field).toBeNull()
    // Nothing was typed, so there are no words to save: no new pad and no notice.
    expect([allPads(), noticeTexts()]).toEqual([[], []])
  })

  test('ends when the page is turned, without a second pad', async () => {
    await openPaper({ pads: { a: padAt(100, 400) } })
    tap(300, rowY(0))
    await userEvent.keyboard('kept')
    // Turning away and back shows that the words were stored once, and that neither the field nor
    // the pick outlasts the page.
    await showPaper({ day: sampleEmptyDay })
    await showPaper()
    expect([allPads().map(({ item }) => item.text), field(), selectedPad()]).toEqual([['kept'], null, null])
  })

  test('two presses on the glue strip fold the pad, which opens while it is written', async () => {
    await openPaper({ pads: { a: padAt(100, 400, { text: 'one\ntwo' }) } })
    tap(400, 430)
    tap(400, 430)
    // Folded, 170 of the 600 units of height are left; Enter opens it in full.
    expect([stored('a')?.fold, itemElement('a').offsetHeight]).toEqual([true, 170])
    await userEvent.keyboard('{Enter}')
    expect(itemElement('a').offsetHeight).toBe(600)
  })
})

describe('dragging', () => {
  test('moves a pad to another weekday in one step, and draws no other item again', async () => {
    // The odd field `later` has to come through both moves unchanged.
    const onWeek = { loc: { at: 'd:2026-03-09', on: 'page', pg: 'w', x: 0, y: 300, later: 1 }, sz: 's' }
    const others = [1, 2, 3].map((n) => [`b${n}`, padAt(0, 0, { loc: { ...onWeek.loc, y: 700 + n } })] as const)
    await openPaper({ pads: { a: padAt(0, 0, onWeek), ...Object.fromEntries(others) } }, { kind: 'weekly' })
    const pointer = pressAt(onScreen(150, 400))
    const drawn = await componentsDrawnBy(() => pointer.move(onScreen(500, 400)))
    // Once for its new place, and once as its peeling begins, unless that has to wait. The other pads would make three more.
    expect([1, 2]).toContain(drawn.filter((name) => name === 'PaperPadItem').length)
    expect(stored('a')).toMatchObject({ loc: { at: 'd:2026-03-10' } })
    // Columns are 276 apart: 4 × 276 = 1104 takes Monday's pad to Friday, and undoing it flies
    // back over the same 1104.
    pointer.move(onScreen(150 + 4 * 276, 400)).up()
    expect(stored('a')?.loc).toMatchObject({ ...onWeek.loc, at: 'd:2026-03-13' })
    expect(flushSync(undoAll)).toBe(1)
    const flight = itemElement('a').getAnimations().at(-1)?.effect as KeyframeEffect
    expect(flight.getKeyframes()[0]!.transform).toContain('translate(1104px, 0px)')
  })

  const calledOff: [string, (pointer: ReturnType<typeof pressAt>) => unknown][] = [
    ['Escape', () => userEvent.keyboard('{Escape}')],
    ['letting go beside the page', (pointer) => pointer.move(onScreen(-40, 900)).up()],
    ['a turn of the page', () => showPaper({ day: sampleEmptyDay })],
    ['a second finger', () => document.body.dispatchEvent(new PointerEvent('pointerdown', { pointerId: 99 }))],
    ['hiding the window', () => document.dispatchEvent(new Event('visibilitychange'))],
  ]
  for (const [name, callOff] of calledOff)
    test(`${name} sends a sticker back and leaves no step`, async () => {
      await openPaper({ stickers: { s: stickerAt(600, 900) } })
      const pointer = pressAt(onScreen(600, 900)).move(onScreen(300, 700))
      // The store already has the new place during the drag, so calling it off has something to
      // take back.
      expect(stored('s')).toMatchObject({ loc: { x: 300 } })
      await callOff(pointer)
      await expect.poll(() => stored('s')).toEqual(stickerAt(600, 900))
      expect(undoAll()).toBe(0)
    })

  test('the handles scale within bounds and turn, upright when nearly so', async () => {
    await openPaper({ stickers: { s: stickerAt(600, 900) } })
    tap(600, 900)
    // The handle goes from 141 to 849 units off the centre, six times as far, but the size stops
    // at 200.
    pressAt(onScreen(700, 1000), await found('[data-pad-handle="scale"]'))
      .move(onScreen(1200, 1500))
      .up()
    expect(stored('s')?.s).toBe(200)
    const turn = async (x: number, y: number, shiftKey = false) => {
      pressAt(onScreen(600, 500), await found('[data-pad-handle="turn"]'))
        .move(onScreen(x, y), { shiftKey })
        .up()
      return stored('s')?.r
    }
    // 300 to the right and 400 up is 36.9 degrees, stored as 37; with Shift it snaps to 30. 10 to
    // the right and 300 up is 1.9 degrees, near enough to upright that no angle is stored.
    expect([await turn(900, 500), await turn(900, 500, true), await turn(610, 600)]).toEqual([37, 30, undefined])
  })

  test('a copy of a sticker lies on the paper beside it, also at the edge', async () => {
    await openPaper({ stickers: { s: stickerAt(1270, 1500) } })
    const copy = duplicateDeco(padPaperNow()!, { kind: 'deco', bookId: book(), ns: 'deco-2026-03', id: 's' })!
    // The copy lies 40 lower. Its x is held back so that it ends at the page's right edge, at
    // 1277.
    expect(stored(copy.id)).toMatchObject({ loc: { x: 1277 - STICKER_SIDE / 2, y: 1540 } })
  })

  test('over the other of two pages an item lands there, on top', async () => {
    const there = { ...padAt(0, 0, { z: 4 }), loc: { ...onDay(0, 0), on: 'page', at: `d:${sampleEmptyDay}` } }
    await openPaper({ pads: { b: there }, stickers: { s: stickerAt(600, 900) } })
    const other = document.body.appendChild(document.createElement('div'))
    const { x, y } = onScreen(1300, 0)
    // Half size, so 100 and 200 pixels into it are 200 and 400 in its own units, the place
    // expected below.
    other.style.cssText = `position:fixed;left:${x}px;top:${y}px;width:1277px;height:2000px;transform-origin:0 0;scale:0.5`
    liveLayers.set(other, { kind: 'daily', day: sampleEmptyDay })
    setDeskSpreadFocus(() => true)
    onTestFinished(() => {
      liveLayers.delete(other)
      setDeskSpreadFocus(null)
    })
    setDeskLink(deskThat(async ({ t }) => (t === 'end' ? { end: 'paper' } : {})))
    const pointer = pressAt(onScreen(600, 900)).move({ x: x + 100, y: y + 200 })
    await found('[data-carry-ghost="deco"] [data-paper-landing]')
    pointer.up()
    await expect.poll(() => stored('s')).toMatchObject({ loc: { at: `d:${sampleEmptyDay}`, x: 200, y: 400 }, z: 5 })
  })

  test('a pad that leaves the page goes where the desk takes it, and flies back when carrying fails', async () => {
    await openPaper({ pads: { a: padAt(100, 400) } })
    const loc = { at: 'pin', on: 'desk', side: 'l', dx: 30, dy: 0 } as const
    const carryOut = async (carry: (request: CarryRequest) => Promise<{ end?: 'stick'; loc?: typeof loc } | null>) => {
      setDeskLink(deskThat(carry))
      // The first move starts the drag within the page; the second takes the pad out of it and
      // hands it to the desk.
      pressAt(onScreen(400, 700), itemElement('a')).move(onScreen(500, 700)).move(onScreen(-300, 700)).up()
      // The desk answers later, so the item stays held until then.
      await expect.poll(() => document.querySelector('[data-held]')).toBeNull()
    }
    await carryOut(async () => null)
    expect([stored('a'), plannerStore.getState().canUndo]).toEqual([padAt(100, 400), false])
    await carryOut(async ({ t }) => (t === 'end' ? { end: 'stick', loc } : {}))
    expect([stored('a')?.loc, undoAll()]).toEqual([loc, 1])
  })
})

test('keys move, copy, pick and delete; a held arrow is one step, and a letter writes', async () => {
  await openPaper({ pads: { a: padAt(100, 400, { text: 'x', z: -1 }) }, stickers: { s: stickerAt(900, 300) } })
  tap(900, 300)
  // Three repeats of 10 go right by 30 in one step, and Shift moves 50 at once as a second.
  await userEvent.keyboard('{ArrowRight>3/}{Shift>}{ArrowDown}{/Shift}')
  expect(stored('s')?.loc).toEqual(onDay(930, 350))
  expect(undoAll()).toBe(2)
  await userEvent.keyboard('{Control>}d{/Control}')
  expect(allStickers()).toHaveLength(2)
  await userEvent.keyboard('{Delete}')
  // Delete took the copy, so it was the copy that was picked after Ctrl+D.
  expect(allStickers().map(({ id }) => id)).toEqual(['s'])

  tap(900, 300)
  await userEvent.keyboard('{Tab}wd{Escape}')
  expect(stored('a')?.text).toBe('x\nwd')
  await userEvent.keyboard('{Backspace}')
  await expect.poll(noticeTexts).toEqual(['메모지를 지웠어요 · Ctrl+Z 로 되돌려요'])
  expect(allPads()).toEqual([])
})

test('a picked pad gives its words to the clipboard, and what is pasted is for it alone', async () => {
  await openPaper({ pads: { a: padAt(100, 400, { text: 'one' }) } })
  // As the timetable listens.
  const heard: string[] = []
  const listen = ({ key }: KeyboardEvent) => void heard.push(key)
  addEventListener('keydown', listen)
  onTestFinished(() => removeEventListener('keydown', listen))
  tap(300, rowY(0))
  await userEvent.keyboard('{Escape}{Control>}c{/Control}')
  await userEvent.keyboard('{Control>}v{/Control}{Escape}')
  expect(stored('a')?.text).toBe('one\none')
  // The window hears no 'v', so the paste has no second effect elsewhere.
  expect(heard).not.toContain('v')
})

test('a picked pad begins a line with a syllable whose press the input method has kept from the page', async () => {
  await openPaper({ pads: { a: padAt(100, 400, { text: 'one' }) } })
  tap(300, rowY(0))
  await userEvent.keyboard('{Escape}')
  // The input method needs a field to write into before the first key, and this one waits for it.
  await found('[data-waiting-field]')
  await compose('ㅎ 하 한')
  expect(stored('a')?.text).toBe('one\n한')
})

test('Tab leaves a pad that is being written, and the next words are none of its own', async () => {
  onTestFinished(followTab())
  await openPaper({ pads: { a: padAt(100, 400, { text: 'x' }) } })
  tap(100, 400)
  // 'two' must not reach the pad, and no field may be left waiting for it.
  await userEvent.keyboard('one{Tab}two')
  expect([stored('a')?.text, document.querySelector('[data-waiting-field]')]).toEqual(['x\none', null])
})

test('the menu changes a pad and turns its lines into one task; without a desk it offers no way there', async () => {
  await openPaper({ pads: { a: padAt(100, 400, { text: '- milk\n- eggs' }) } }, { day: sampleDay })
  await userEvent.click(itemElement('a'), { button: 'right' })
  expect(menuLabels().join()).not.toContain('왼쪽으로 떼기')
  await choose('색', '고양이')
  expect(stored('a')?.look).toBe('base/cat')
  await userEvent.click(itemElement('a'), { button: 'right' })
  await choose('할 일로 바꾸기')
  // The second button confirms. The marks at the line starts are dropped and the two lines become
  // one task, in place of the pad.
  await userEvent.click([...(await found('[role="alertdialog"]')).querySelectorAll('button')][1]!)
  expect(plannerStore.getState().day(sampleDay).tasks.at(-1)?.text).toBe('milk · eggs')
  expect(allPads()).toEqual([])
})

test('a page or a month that is full says so once and writes nothing', async () => {
  const stickers = Object.fromEntries(Array.from({ length: 30 }, (_, n) => [`s${n}`, stickerAt(100 + n, 100)]))
  // A new pad is filed by the month of today, not by that of the page in front, so it is today's
  // month that is filled up.
  const month = `pad-${new Date().getFullYear()}-${String(new Date().getMonth() + 1).padStart(2, '0')}`
  await openPaper({ stickers, ext: { [month]: { big: { text: 'x'.repeat(NAMESPACE_BYTES) } } } })
  for (const _ of [1, 2]) expect([stickDeco(padPaperNow()!, 'base/star'), newPadOnPaper()]).toEqual([null, null])
  expect(noticeTexts()).toEqual([
    '이 장에는 스티커를 더 붙일 수 없어요',
    '이 달 메모지가 너무 많아요. 몇 장 지운 뒤 다시 붙여 주세요.',
  ])
  expect(undoAll()).toBe(0)
  navStore.setState({ day: sampleEmptyDay })
  // Another day takes away the notice about its page, but the one about the month stays true and
  // stays shown.
  expect(noticeTexts()).toEqual(['이 달 메모지가 너무 많아요. 몇 장 지운 뒤 다시 붙여 주세요.'])
})

test('the first pad on a blank inserted page makes the page, in the same step', async () => {
  const rule = { k: 'note', place: { every: 'day', at: 'after' }, on: true, o: 0, t: '2026-01-01T00:00:00Z' }
  await openPaper({ ext: { layout: { '5A3B1E00-0000-4000-8000-00000000AAAA': rule } } }, { slot: 1 })
  newPadOnPaper()
  await found('[data-insert-page] [data-paper-pad-text]:focus')
  const [page] = listInsertPages(plannerStore.getState().data)
  expect(allPads()).toMatchObject([{ item: { loc: { at: `i:${page?.id}`, pg: 'i' } } }])
  // One step undoes both: with the pad the page goes too.
  expect([undoAll(), listInsertPages(plannerStore.getState().data)]).toEqual([1, []])
})

test('a turning sheet and a picture show the items, without frames and without taking presses', async () => {
  await openPaper({ pads: { a: padAt(100, 400, { text: 'words' }) }, stickers: { s: stickerAt(900, 300) } })
  tap(900, 300)
  await found('[data-pad-handle]')
  const copy = await cleanPageCopy(await found('[data-page-kind]'))
  // Stickers bear the same attribute as pads, hence two.
  expect([copy.querySelectorAll('[data-paper-pad]').length, copy.querySelector('[data-pad-mark]')]).toEqual([2, null])

  const pictureKey = () => bookRenderKey(undefined, plannerStore.getState().data, currentPos())
  const shown = pictureKey()
  setDeskPadsHidden(true)
  // Hiding changes the picture, so its key has to change or an old one would be shown.
  expect(pictureKey()).not.toBe(shown)
  setDeskPadsHidden(false)

  await showPaper({ interactive: false })
  tap(300, rowY(0))
  expect([itemElement('a').textContent, field()]).toEqual(['words', null])
})

test('a pad that leaves a day off takes its column along, and belongs to the day that it is let go on', async () => {
  const pad = padAt(0, 0, { sz: 'xs', loc: { at: 'd:2026-03-15', pg: 'w', on: 'page', x: 20, y: 400 } })
  // Sunday is hidden, but the pad on the 15th keeps its column until the first move takes it off.
  await openPaper({ pads: { a: pad }, ext: { layout: { weekend: { hide: [7] } } } }, { kind: 'weekly' })
  await found('[data-paper-pad="a"]')
  // The sixth of seven columns is Saturday; of six it is Friday that lies there.
  pressAt(onScreen(1808, 490)).move(onScreen(1000, 490)).move(onScreen(1500, 490)).up()
  expect(stored('a')?.loc).toMatchObject({ at: 'd:2026-03-13' })
})

test('on the weekly diary an item belongs to the day of its cell, and lies where it was put', async () => {
  await openPaper({ ext: { looks: { pages: { w: 'diary' } } } }, { kind: 'weekly' })
  const page = padPaperNow()!
  const cells: [x: number, y: number][] = [
    [1900, 300],
    [100, 900],
    [700, 900],
    [1700, 900],
  ]
  const ids = cells.map(([x, y]) => stickDeco(page, 'base/star', { x, y })!.id)
  // Looked up by id, as the order of `itemsOn` need not be that of the cells.
  expect(ids.map((id) => itemsOn(page).find((item) => item.id === id))).toMatchObject(
    ['12', '13', '14', '15'].map((day, at) => ({ day: `2026-03-${day}`, cx: cells[at]![0], cy: cells[at]![1] })),
  )
})

test('an unknown look shows its stand-in; hidden pads come back with a new one; the week marks the day', async () => {
  await openPaper({ pads: { a: padAt(100, 400, { look: 'later/look', text: 'words' }) } })
  expect(itemElement('a').querySelector('[data-pack-look="missing"]')).not.toBeNull()
  flushSync(() => setDeskPadsHidden(true))
  expect(itemElement('a')).toBeNull()
  stickMemoBox(padPaperNow()!)
  // The second call adds no box: with the pad there are two in the store, not three.
  stickMemoBox(padPaperNow()!)
  await found('[data-memo-box]')
  expect([allPads().length, itemElement('a').textContent]).toEqual([2, 'words'])
  await showPaper({ kind: 'weekly' })
  expect((await found('[data-week-memo-mark]')).dataset.weekMemoMark).toBe(sampleDay)
})

test('a new memo box says what it covers', async () => {
  for (const [ext, told] of [
    [{}, []],
    [{ links: { [sampleDay]: { links: [{ u: '서점', at: 1 }] } } }, ['이 칸에 적은 것은 메모지 아래에 그대로 있어요']],
  ] as const) {
    // The day is empty first and has a link the second time; only then is there something under
    // the box to tell of.
    await openPaper({ ext })
    stickMemoBox(padPaperNow()!)
    expect(noticeTexts()).toEqual(told)
  }
})
