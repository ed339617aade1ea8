// The planners as books on their ledges, and behind them the one that is still to be made.
import { type CSSProperties, useEffect, useLayoutEffect, useRef, useState } from 'react'
import { distinctBookName } from '../../../book/shelf/planners.ts'
import { clamp } from '../../../core/base/numbers.ts'
import type { Point, Rect } from '../../../core/base/rect.ts'
import { paletteColour } from '../../../core/page/colours.ts'
import type { BookEntry } from '../../../core/records/types.ts'
import { DESK_HOME } from '../../../core/shelf/desk-home.ts'
import { shelfText } from '../../../core/shelf/texts.ts'
import { scrollRowFor, type TouchShelfLayout } from '../../../core/shelf/touch-layout.ts'
import { plannerPeriodLabel } from '../../../core/texts/planner-period.ts'
import { translate } from '../../../core/texts/translate.ts'
import { PlannerMiniature } from '../../../paper/cover/planner-miniature.tsx'
import { useLongPress } from '../../../paper/gestures/long-press.ts'
import { Icon } from '../../../ui/icons/icon.tsx'
import { hapticFeedback } from '../../../ui/input/haptics.ts'
import { openComposerCreate } from '../../../ui/state/composer.ts'
import type { SolidShelf } from './actions.ts'

/**
 * Arranges the planners in a grid that scrolls sideways as one row or downwards by whole rows,
 * with a button for a new one in the last place. The layout and the number of books decide
 * columns, rows and how many rows show at once. From these come the scroll position, the ledges
 * and the paging buttons, so they have to agree on the same row height. Picking and the menu are
 * reported upwards; the picked id comes back as a prop and scrolls its book into view.
 */
interface RowsProps {
  readonly rect: Rect
  readonly layout: TouchShelfLayout
  readonly books: readonly BookEntry[]
  readonly openId: string | undefined
  readonly pickedId: string | undefined
  readonly solid: SolidShelf | undefined
  readonly onPick: (id: string) => void
  readonly onMenu: (id: string, at: Point) => void
}

/**
 * Derives the grid afresh on each render and leaves the scroll position to the DOM element. State
 * holds only which end the shelf has reached, for disabling the paging buttons.
 */
export function TouchShelfRows(props: RowsProps) {
  const { rect, layout, books, openId, pickedId, solid } = props
  const { book, gap, rowH, scroll } = layout
  // One more than the books, for the button that makes a new planner. It may open a row by itself:
  // 6 books at 3 to a row need 3 rows.
  const places = books.length + 1
  const inOneRow = scroll === 'x' || layout.rows === 1
  // In a single row the columns grow with the places, which brings the rows below to 1 and leaves
  // no paging buttons.
  const columns = inOneRow ? places : layout.perRow
  const rows = Math.ceil(places / columns)
  // Whole rows only, so no book is cut off: a height of 500 with rows of 200 shows 2. At least one
  // row shows even where the height is too small for it, and never more than exist.
  const visible = clamp(Math.floor(rect.height / rowH), 1, rows)
  const shelf = useRef<HTMLDivElement>(null)
  const [ends, setEnds] = useState<'top' | 'between' | 'end'>('top')

  // Without a picked book findIndex gives -1, which becomes 0, so the shelf turns to its first
  // place.
  const at = Math.max(
    0,
    books.findIndex(({ id }) => id === pickedId),
  )
  // The keys may pick a book that is out of sight.
  useLayoutEffect(() => {
    // A layout effect, so that the jump happens before the browser paints and the old position is
    // not seen.
    const element = shelf.current!
    // The place in the grid turned into pixels: index 7 in 3 columns is column 1, row 2. The left
    // edge counts the gap between columns; rows have none beyond rowH.
    const [left, top] = [(at % columns) * (book.width + gap), Math.trunc(at / columns) * rowH]
    // Scrolls only when the book is partly out of view, and then centres it. With books of 100, a
    // gap of 20 and a window of 300, index 4 starts at 480, so scrollLeft becomes 380 and the book
    // stands 100 from the left.
    if (left < element.scrollLeft || left + book.width > element.scrollLeft + rect.width)
      element.scrollLeft = left + (book.width - rect.width) / 2
    // Downwards the target is counted in rows and multiplied back, so the shelf comes to rest on a
    // row's edge.
    if (top < element.scrollTop || top + rowH > element.scrollTop + visible * rowH)
      element.scrollTop = scrollRowFor(top / rowH, visible, rows) * rowH
  }, [at, columns, rows, visible, rowH, gap, book.width, rect.width])
  // Attaches again whenever the books, their layout or their marks change. Detaching is left to
  // the effect below, so the solid books are not taken away between two such updates.
  useEffect(() => solid?.attach(shelf.current!, books), [solid, books, layout, openId, pickedId])
  useEffect(() => {
    // Held in a variable because React has already cleared the ref when the cleanup runs on
    // unmount.
    const element = shelf.current!
    return () => solid?.detach(element)
  }, [solid])

  function scrollPage(way: 1 | -1): void {
    hapticFeedback.tap()
    // Rounding finds the nearest row if the shelf rests a little off. At 390 with rows of 200 and
    // 2 visible, a step down aims at row 4; of 5 rows the clamp allows 3, so it scrolls to 600.
    const row = Math.round(shelf.current!.scrollTop / rowH) + way * visible
    shelf.current!.scrollTo({ top: clamp(row, 0, rows - visible) * rowH, behavior: 'smooth' })
  }
  const sizes = { '--fw-book-h': `${book.height}px`, left: rect.x, top: rect.y, width: rect.width }
  return (
    <div className="fw-rows" style={{ ...sizes, height: visible * rowH } as CSSProperties}>
      <div
        ref={shelf}
        className="fw-shelf"
        role="group"
        aria-label={shelfText('a11y.shelf', { n: books.length })}
        data-scroll={inOneRow ? 'x' : scroll}
        onScroll={({ currentTarget: { scrollTop } }) =>
          setEnds(scrollTop < 2 ? 'top' : scrollTop > (rows - visible) * rowH - 2 ? 'end' : 'between')
        }
      >
        <div
          className="fw-grid"
          style={{ gridTemplateColumns: `repeat(${columns}, ${book.width}px)`, gridAutoRows: rowH, columnGap: gap }}
        >
          {Array.from({ length: rows }, (_, row) => (
            <i key={row} className="fw-row-ledge" style={{ top: row * rowH + DESK_HOME.raise + book.height }} />
          ))}
          {books.map((entry) => (
            <TouchShelfBook key={entry.id} entry={entry} {...props} />
          ))}
          <button
            type="button"
            className="qm-ui fw-book"
            aria-label={shelfText('shelf.new')}
            onClick={() => openComposerCreate()}
          >
            <span className="fw-book-new">
              <Icon name="plus" font={18} />
            </span>
            <span className="fw-book-name">{shelfText('shelf.new.short')}</span>
          </button>
        </div>
      </div>
      {rows > visible && (
        <div className="fw-pages">
          <button
            type="button"
            className="qm-ui fw-icon"
            aria-label={translate('책장 위로')}
            disabled={ends === 'top'}
            onClick={() => scrollPage(-1)}
          >
            <Icon name="chevronUp" font={12} weight="bold" />
          </button>
          <button
            type="button"
            className="qm-ui fw-icon"
            aria-label={translate('책장 아래로')}
            disabled={ends === 'end'}
            onClick={() => scrollPage(1)}
          >
            <Icon name="chevronDown" font={12} weight="bold" />
          </button>
        </div>
      )}
    </div>
  )
}

/**
 * The click handler is set after the spread of the long-press props, so it would replace one of
 * theirs. Open and picked are separate marks: the picked book need not be the open one.
 */
function TouchShelfBook({ entry, books, layout, openId, pickedId, onPick, onMenu }: RowsProps & { entry: BookEntry }) {
  const [open, picked] = [entry.id === openId, entry.id === pickedId]
  const name = distinctBookName(entry, books)
  const spoken = shelfText(open ? 'a11y.bookOpen' : 'a11y.book', { name, period: plannerPeriodLabel(entry) })
  const hold = useLongPress(({ clientX: x, clientY: y }) => onMenu(entry.id, { x, y }), { rightClick: true })
  return (
    <button
      type="button"
      className="qm-ui fw-book"
      data-book-id={entry.id}
      data-open={open || undefined}
      data-picked={picked || undefined}
      aria-label={picked ? spoken + translate(', 선택됨') : spoken}
      style={{ '--dh-accent': paletteColour(entry.cover).accent } as CSSProperties}
      {...hold}
      onClick={() => onPick(entry.id)}
    >
      <span className="fw-book-cover">
        <PlannerMiniature book={entry} width={layout.book.width} ribbon={open} />
        {entry.isSample && <span className="fw-book-sample">{shelfText('shelf.sample')}</span>}
      </span>
      {open && <span className="fw-book-open">{shelfText('shelf.open.short')}</span>}
      <BookName name={name} />
    </button>
  )
}

/** Planners often differ in their number alone: a long name is cut before it. */
function BookName({ name }: { name: string }) {
  // Takes a closing number with the blanks and brackets before it: "Maths (2)" splits into "Maths"
  // and " (2)". A name without such a number leaves the end empty and stays whole in the first
  // span.
  const [end = ''] = /[\s(]*\d[\d.)]{0,6}$/.exec(name) ?? []
  return (
    <span className="fw-book-name">
      <span>{name.slice(0, name.length - end.length)}</span>
      {end}
    </span>
  )
}
