/*
 * Drags the second of four rows with a mouse and reads from the rendered text where each row
 * stands. Each case looks twice: at the offsets after the move, then, once the press has ended, at
 * the rows back in place and the calls of onMove.
 */
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { afterEach, expect, test, vi } from 'vitest'
import { rowReorderOffset, startRowReorder, useRowReorder } from './row-reorder.ts'

afterEach(() => vi.useRealTimers())

/** Four rows of 100 units, shown at half their size. Each shows how far it is from its place. */
function Rows({ onMove }: { onMove: (from: number, to: number) => void }) {
  const active = useRowReorder()
  // The list is part 1; the rows also add their offset for part 2, so a drag that reached another
  // list would show.
  const list = { page: 'page', part: 1, count: 4, pitch: 100, designHeight: 400, onMove }
  return (
    <div style={{ height: 200 }}>
      {[0, 1, 2, 3].map((row) => (
        <p
          key={row}
          onPointerDown={(press) =>
            startRowReorder(press, { ...list, row, element: press.currentTarget.parentElement! })
          }
        >
          {rowReorderOffset(active, 'page', 1, row).dy + rowReorderOffset(active, 'page', 2, row).dy}
        </p>
      ))}
    </div>
  )
}

// Moves are in pixels, offsets in units: 25 pixels are 50 units, and row 1.5 rounds to place 2.
// Past the end, 1800 units are cut to 2.35 rows, 235.
test.each([
  ['held too briefly stays', 349, 60, 'drop', [0, 0, 0, 0], []],
  ['moved by less than half a row goes back', 350, 20, 'drop', [0, 40, 0, 0], []],
  ['moved by half a row takes the next place', 350, 25, 'drop', [0, 50, -100, 0], [[1, 2]]],
  ['pulled past the end stops a little below it', 350, 900, 'drop', [0, 235, -100, -100], [[1, 3]]],
  ['pulled up pushes the first one down', 350, -900, 'drop', [100, -135, 0, 0], [[1, 0]]],
  ['stays when Escape is pressed', 350, 60, 'escape', [0, 120, -100, 0], []],
])('the second row, %s', (_, heldMs, pixels, end, offsets, moves) => {
  const onMove = vi.fn()
  const place = document.body.appendChild(document.createElement('div'))
  const root = createRoot(place)
  flushSync(() => root.render(<Rows onMove={onMove} />))
  const rows = [...place.querySelectorAll('p')]
  const shown = () => rows.map((row) => Number(row.textContent))
  const send = (type: string, clientY: number) =>
    flushSync(() => rows[1]!.dispatchEvent(new PointerEvent(type, { bubbles: true, pointerType: 'mouse', clientY })))

  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  send('pointerdown', 0)
  vi.advanceTimersByTime(heldMs)
  send('pointermove', pixels)
  expect(shown()).toEqual(offsets)
  if (end === 'escape') dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape' }))
  send('pointerup', pixels)
  // A drop leaves a timer that removes its click listener; run here, it keeps that listener out of
  // the next case.
  vi.runAllTimers()
  expect([shown(), onMove.mock.calls]).toEqual([[0, 0, 0, 0], moves])
  root.unmount()
})
