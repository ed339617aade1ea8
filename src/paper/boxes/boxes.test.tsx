/*
 * Presses, types and drags on an inserted page in a real browser, then compares the text boxes
 * that the planner has stored. `openNote` fills the planner with one note page and its boxes and
 * shows it, `press` clicks at a point given in page units, and `boxes` reads the outcome back from
 * the data. Most expectations are therefore about records, and a few about focus, the frame or a
 * notice. Typing goes to whatever the last press has focused, so the order of presses matters in
 * each test.
 */
import { expect, test } from 'vitest'
import { cdp, userEvent } from 'vitest/browser'
import { listTextBoxes } from '../../core/inserts/text-boxes.ts'
import type { ExtBag } from '../../core/records/types.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { onScreen } from '../ink/testing.ts'
import { choose, editedKey, find, openPlanner, plannerData, showInsert, withPlannerPage } from '../inserts/testing.tsx'
import { sampleDay } from '../sample-planner.ts'

withPlannerPage()

/**
 * The insert is always `P`, and the boxes go into the bag of the same month. `look` decides the
 * paper: squares for `grid`, rows for `line`, free for `blank`.
 */
async function openNote(look: string, boxes: ExtBag[string] = {}): Promise<void> {
  openPlanner({ 'ins-2026-03': { P: { k: 'note', look, at: `d:${sampleDay}`, pos: 'after' } }, 'wbox-2026-03': boxes })
  await showInsert(1)
}

const boxes = () => listTextBoxes(plannerData(), 'P').map(({ read: { x, y, w, ln, text } }) => ({ x, y, w, ln, text }))
const box = (y: number, text: string) => ({ loc: { at: 'i:P', pg: 'i', x: 200, y }, w: 400, ln: 1, text })

/**
 * The click wants a position relative to the page element, so the corner of the page is taken off
 * the point on screen.
 */
function onPage(x: number, y: number) {
  const { left, top } = find('[data-insert-page]').getBoundingClientRect()
  const { clientX, clientY } = onScreen([x, y])
  return { x: clientX - left, y: clientY - top }
}
const press = (x: number, y: number, button: 'left' | 'right' = 'left') =>
  userEvent.click(find('[data-insert-page]'), { position: onPage(x, y), button })

test('a press on a grid starts a box, which keeps its field when the first letter stores it, and goes without one', async () => {
  await openNote('grid')
  await press(600, 1200)
  await press(190, 420)
  // The element is held on to, as an equal field that was mounted anew would lose the focus and a
  // half typed syllable.
  const field = document.activeElement
  await userEvent.keyboard('ab{Enter}c')
  expect([document.activeElement === field, document.querySelectorAll('[data-text-box]').length]).toEqual([true, 1])
  // The press at 190, 420 was snapped to 163, 369, and Enter made the second line. The press at
  // 600, 1200 left nothing, since no letter followed it.
  expect(boxes()).toEqual([{ x: 163, y: 369, w: 1056, ln: 2, text: 'ab\nc' }])
})

test('words that are written side by side stand where they were pressed, and a press on one goes on with it', async () => {
  await openNote('grid')
  // The rightmost word is written first, so the later ones begin with a neighbour already standing
  // to their right.
  const row = [
    [900, 'D6'],
    [200, 'D1'],
    [420, 'D2'],
    [640, 'D3'],
  ] as const
  for (const [x, words] of row) {
    await press(x, 700)
    await userEvent.keyboard(words)
  }
  // On the word, and just behind it.
  for (const x of [430, 940]) {
    await press(x, 700)
    await userEvent.keyboard('{End} blank')
  }
  // D1 starts near 200 and D2 near 420, which leaves about 220 units, too few for the sentence on
  // one row.
  await press(200, 700)
  await userEvent.keyboard('{End} of salt and of water{Escape}')
  const written = boxes().map(({ text }) => text)
  expect(written.toSorted()).toEqual(['D1 of salt and of water', 'D2 blank', 'D3', 'D6 blank'])
  // It wraps before its neighbour.
  const lines = find('[data-text-box][aria-label*="D1"]').innerText.split('\n')
  expect(lines.filter(Boolean).length).toBeGreaterThan(1)
})

test('the frame of a picked text ends before its neighbour, and is widened from there', async () => {
  await openNote('grid')
  for (const [x, words] of [
    [200, 'A1'],
    [900, 'A3'],
    [500, 'A2'],
  ] as const) {
    await press(x, 700)
    await userEvent.keyboard(words)
  }
  await userEvent.keyboard('{Escape}')
  const handle = find('.picked [data-text-box-handle="width"]')
  const x = () => handle.getBoundingClientRect().x - find('[data-insert-page]').getBoundingClientRect().x
  // A3 was pressed at 900, so the handle of A2 has to stand short of that, yet well to the right
  // of its own word.
  const [from, to] = [onPage(760, 700).x, onPage(900, 700).x]
  expect([x() > from, x() < to]).toEqual([true, true])
  // A2 starts near 500, so an edge let go at 700 makes it about 200 wide. The limit of 260 leaves
  // room for snapping.
  await userEvent.dragAndDrop(handle, find('[data-insert-page]'), { targetPosition: onPage(700, 700) })
  expect(boxes().find(({ text }) => text === 'A2')!.w).toBeLessThan(260)
})

test('syllables of an input method run over no neighbour either', async () => {
  await openNote('grid')
  for (const [x, y, words] of [
    [420, 700, '설탕'],
    [200, 800, '아래'],
    [200, 700, '소금'],
  ] as const) {
    await press(x, y)
    await userEvent.keyboard(words)
  }
  // The DevTools protocol can hold a syllable in composition and then commit it, which plain key
  // presses do not do.
  const input = cdp() as unknown as { send(method: string, params: object): Promise<void> }
  for (const text of '가나다라마바사아자차') {
    await input.send('Input.imeSetComposition', { text, selectionStart: 1, selectionEnd: 1 })
    await input.send('Input.insertText', { text })
  }
  await userEvent.keyboard('{Escape}')
  // Six of the ten syllables are kept. The rest would have run into the text that was pressed at
  // 420, and that text is unchanged.
  expect(boxes().map(({ text }) => text)).toEqual(['설탕', '아래', '소금가나다라마바'])
})

test('beside a text on blank paper another begins where it is pressed, also from the page’s own text', async () => {
  // This box has a letter size `fs` and no line count `ln`, as it stands on free paper.
  await openNote('blank', { A: { ...box(700, '소금'), ln: undefined, fs: 40 } })
  await press(300, 1200)
  await userEvent.keyboard('본문')
  await press(450, 735)
  await userEvent.keyboard('설탕')
  await press(300, 1200)
  await press(220, 735)
  await userEvent.keyboard('{End}물{Escape}')
  // Rounded to the nearest 50, so that a small shift between the press and the stored place does
  // not fail the test.
  expect(boxes().map(({ x, text }) => [Math.round(x / 50) * 50, text])).toEqual([
    [200, '소금물'],
    [450, '설탕'],
  ])
})

test('a box from the menu takes no more rows than are left below it', async () => {
  await openNote('line')
  await press(300, 1760, 'right')
  await choose('여기에 글 상자')
  await userEvent.keyboard('a{Enter}b{Enter}c{Escape}')
  // Only two rows are left from 1714 down, so the second Enter ends up as a space.
  expect(boxes()).toMatchObject([{ y: 1714, text: 'a\nb c' }])
})

test('a picked box is moved, grown, widened and deleted, and Tab goes round', async () => {
  await openNote('line', { A: box(344, '위'), B: box(649, '아래') })
  await press(300, 690)
  // Escape leaves the lower box picked, and Tab goes past the end to the upper one. The arrows
  // then take it from 344 to 420 and from 200 to 250, and the bracket gives it a second line.
  await userEvent.keyboard('{Escape}{Tab}{ArrowDown}{Shift>}{ArrowRight}{/Shift}]')
  expect([editedKey(), boxes()[0]]).toEqual([null, { x: 250, y: 420, w: 400, ln: 2, text: '위' }])
  await userEvent.dragAndDrop(find('[data-text-box="A"] [data-text-box-handle="width"]'), find('[data-insert-page]'), {
    targetPosition: onPage(1270, 500),
  })
  // 250 + 969 is 1219, the same right edge as 163 + 1056 in the first test, although the drag went
  // on to 1270.
  expect(boxes()[0]).toMatchObject({ x: 250, w: 969 })
  await userEvent.keyboard('{Delete}')
  expect(boxes()).toMatchObject([{ text: '아래' }])
})

test('whoever moves the box that they write in goes on writing', async () => {
  await openNote('grid')
  await press(190, 420)
  await userEvent.keyboard('sleeve 58')
  const [before] = boxes()
  await userEvent.dragAndDrop(find('[data-text-box-handle="move"]'), find('[data-insert-page]'), {
    targetPosition: onPage(400, 700),
  })
  await userEvent.keyboard(', hem 104{Escape}')
  expect(boxes()).toMatchObject([{ text: 'sleeve 58, hem 104' }])
  expect(boxes()[0]!.y).toBeGreaterThan(before!.y)
})

test('a page with forty boxes says so and starts no other', async () => {
  // All forty lie on the same spot, far from the press, so it is their number that counts and not
  // the room.
  await openNote('grid', Object.fromEntries(Array.from({ length: 40 }, (_, index) => [`B${index}`, box(369, '글')])))
  await press(600, 1200)
  await expect.poll(() => plannerStore.getState().notices.at(-1)?.message).toBe('글 상자는 한 장에 40개까지예요.')
  expect(editedKey()).toBe(null)
})
