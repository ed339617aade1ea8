// The shelf of the planner window: a sheet of paper with every planner as a book, and the card of the picked one.
import { type CSSProperties, useContext, useEffect, useMemo, useRef, useState } from 'react'
import { DESK_HOME, deskHomeLayout, SHELF_ROW_HEIGHT } from '../../core/shelf/desk-home.ts'
import { shelfText } from '../../core/shelf/texts.ts'
import type { Rect } from '../../core/base/rect.ts'
import { fitPage } from '../../core/page/sizes.ts'
import type { BookEntry, PageKind } from '../../core/records/types.ts'
import { translate } from '../../core/texts/translate.ts'
import { PageFrameContext } from '../../paper/frame/page-context.ts'
import { PageFrame, useWindowRoom } from '../../paper/frame/page-frame.tsx'
import type { StatsPress } from '../../paper/stats/hits.tsx'
import { usePlannerStore } from '../../store/planner-store.ts'
import { Boundary } from '../../ui/boundary.tsx'
import { onFirstNeed } from '../../ui/first-need.tsx'
import { KitIcon } from '../../ui/icons/icon.tsx'
import { BookCard } from './book-card.tsx'
import { ShelfEditor } from './editing.tsx'
import { closePicker, closePickerStats, plannerPickerStore, usePlannerPicker } from './planner-picker.ts'
import { distinctBookName, sameBookId, withActiveBook } from './planners.ts'
import { ShelfBook } from './shelf-book.tsx'
import { DeskSettingsChip } from './sync-signs.tsx'
import './shelf.css'

/**
 * Shows either the shelf or, when the picker names a planner for statistics, the dialog for that
 * planner. The shelf fits a page into the room, asks deskHomeLayout where everything goes, and
 * draws the books, the tile for a new one and the card of the shown planner. Which book is picked
 * lives in the picker's store and which is active in the planner store, while the book being
 * edited is the shelf's own state. The number of books per row goes back into the picker's store.
 */
interface DeskHomeProps {
  readonly kind: PageKind
  readonly onNewPlanner: () => void
}

const StatsDialog = onFirstNeed(async () => (await import('./stats/dialog.tsx')).StatsDialog)

/**
 * The dialog replaces the shelf and does not lie over it. Closing it mounts a new Shelf, which
 * takes the focus again and has forgotten its edited book.
 */
export function DeskHome(props: DeskHomeProps) {
  const books = usePlannerStore((planner) => planner.library.books)
  const stats = usePlannerPicker((picker) => picker.stats)
  // An id that is no longer in the library finds nothing, and the shelf is shown instead.
  const book = books.find(({ id }) => id === stats)
  const shelf = <Shelf {...props} />
  if (!book) return shelf
  // `run` waits until the dialog's planner is the active one, since a press in the statistics
  // belongs to that planner and another may be open.
  const press = ({ run, leaves }: StatsPress) =>
    withActiveBook(book.id, () => {
      // Also when the page is the one that lies open under the shelf, and nothing would move.
      if (leaves) closePicker()
      run()
    })
  // If the dialog fails to draw, the shelf takes its place.
  return (
    <Boundary name="statistics" fallback={shelf}>
      <StatsDialog
        book={book}
        name={distinctBookName(book, books)}
        onClose={closePickerStats}
        onPress={(meant) => void press(meant)}
      />
    </Boundary>
  )
}

function Shelf({ kind, onNewPlanner }: DeskHomeProps) {
  const { books, activeID } = usePlannerStore((planner) => planner.library)
  const picked = usePlannerPicker((picker) => picker.picked)
  // Hides the global `window` within this component.
  const window = useWindowRoom()
  // A frame given by the context goes before the size of the window.
  const paper = fitPage(kind, useContext(PageFrameContext) ?? window)
  // The layout is asked for with its corner at 0, 0 because its results are used inside the paper,
  // which is itself moved to paper.x and paper.y. Passing the real corner would shift everything
  // twice.
  const { perRow, rules, scrolls, shelf, card } = deskHomeLayout({ ...paper, x: 0, y: 0 }, books.length)
  useEffect(() => plannerPickerStore.setState({ perRow }), [perRow])

  // The picked book, else the active one, else the first. It is undefined only for an empty
  // library, and then no card is drawn.
  const shown = books.find((book) => book.id === picked) ?? books.find((book) => book.id === activeID) ?? books[0]
  const shelfRef = useScrollToBook(shown, books, perRow)
  // The keys belong to the shelf now, not to the button that opened it.
  const home = useRef<HTMLElement>(null)
  // Runs once, on mounting. The section can take the focus because of its tabIndex of -1, and
  // preventScroll keeps the page from jumping.
  useEffect(() => home.current?.focus({ preventScroll: true }), [])
  const [editedId, edit] = useState<string | null>(null)
  // Only the id is kept, so the editor gets the newest entry after a save and disappears if the
  // book leaves the library.
  const edited = books.find((book) => book.id === editedId)
  const count = books.length
  // The tile for a new planner takes a place too. With 4 per row, 7 books need ceil(8 / 4) = 2
  // boards and 8 books need ceil(9 / 4) = 3.
  const boards = Math.ceil((count + 1) / perRow)
  return (
    <section ref={home} className="dh-root" tabIndex={-1} aria-label={shelfText('home.title')}>
      <PageFrame kind={kind} />
      <div className="dh-paper" style={{ left: paper.x, top: paper.y, width: paper.width, height: paper.height }}>
        <RuleLines {...rules} />
        <header className="dh-head" style={headPlace}>
          <h1>
            {shelfText('home.title')}
            <small aria-label={shelfText('a11y.shelf', { n: count })}>{translate('{n}권', { n: count })}</small>
          </h1>
          <DeskSettingsChip />
          <button
            type="button"
            className="qm-ui dh-chip"
            title={translate('시작일을 정해 새 플래너를 만들어요')}
            onClick={onNewPlanner}
          >
            <KitIcon name="plus" size={12} />
            {shelfText('shelf.new')}
          </button>
        </header>
        <div
          ref={shelfRef}
          className={`dh-shelf ${scrolls ? 'scrolls' : ''}`}
          role="group"
          aria-label={shelfText('a11y.shelf', { n: count })}
          style={{ left: shelf.x, top: shelf.y, width: shelf.width, height: shelf.height, ...shelfSizes(perRow) }}
        >
          {Array.from({ length: boards }, (_, row) => (
            <i key={row} className="dh-board" style={{ top: row * SHELF_ROW_HEIGHT + BOARD_TOP }} />
          ))}
          {books.map((book) => (
            <ShelfBook
              key={book.id}
              entry={book}
              books={books}
              open={sameBookId(book.id, activeID)}
              picked={book === shown}
              onEdit={() => edit(book.id)}
            />
          ))}
          <button type="button" className="qm-ui dh-book dh-new" onClick={onNewPlanner}>
            <span className="dh-new-cover">
              <KitIcon name="plus" size={18} />
            </span>
            <span className="dh-name">{shelfText('shelf.new')}</span>
          </button>
        </div>
        {shown && (
          <div
            className={`dh-card ${cardForm(card)}`}
            style={{ left: card.x, top: card.y, width: card.width, maxHeight: paper.height - card.y - 8 }}
          >
            <BookCard
              key={shown.id}
              entry={shown}
              books={books}
              open={sameBookId(shown.id, activeID)}
              onEdit={() => edit(shown.id)}
            />
          </div>
        )}
      </div>
      {edited && <ShelfEditor book={edited} onClose={() => edit(null)} />}
    </section>
  )
}

/**
 * `book` is the size of a book here. Inside the components above the same name stands for an
 * entry.
 */
const { margin, top, raise, book, gap, ledge } = DESK_HOME
/** From here on the card has room for the title beside the cover. */
const ROOMY = 760
/** Below this height there is no room for the cover, which stands on the shelf anyway. */
const LOW = 220
/** Below this width its buttons take most of the height. */
const NARROW = 340

/**
 * The forms are class names and may hold together: 800 by 200 is both roomy and low. The limits
 * themselves count as large enough, so a width of 760 is roomy, a height of 220 is not low and a
 * width of 340 is not narrow.
 */
function cardForm({ width, height }: Rect): string {
  const forms = {
    wide: width >= DESK_HOME.card.wide,
    roomy: width >= ROOMY,
    low: height < LOW,
    narrow: width < NARROW,
  }
  return Object.entries(forms)
    .flatMap(([form, fits]) => (fits ? [form] : []))
    .join(' ')
}

/**
 * The foot of a book within its row. Each board adds this to the top of its own row.
 */
const BOARD_TOP = raise + book.height
/**
 * Starts 4 above the margin and is top - margin high, so it ends 4 pixels above `top`.
 */
const headPlace: CSSProperties = { left: margin, right: margin, top: margin - 4, height: top - margin }

const shelfSizes = (perRow: number) =>
  ({
    '--dh-raise': `${raise}px`,
    '--dh-ledge': `${ledge}px`,
    '--dh-book-h': `${book.height}px`,
    gridTemplateColumns: `repeat(${perRow}, ${book.width}px)`,
    gridAutoRows: SHELF_ROW_HEIGHT,
    columnGap: gap,
  }) as CSSProperties

/**
 * `first` is the height of the first line on the paper, or null when no lines are to be drawn.
 */
function RuleLines({ first, count }: { first: number | null; count: number }) {
  if (first === null) return null
  return (
    <div className="dh-rules" style={{ top: first, height: count * DESK_HOME.ruleGap, backgroundSize: ruleSize }} />
  )
}

/**
 * One tile of the background is as high as one gap, so a block of count gaps shows the pattern
 * count times.
 */
const ruleSize = `100% ${DESK_HOME.ruleGap}px`

/** Keeps the picked book in view on a shelf that scrolls. */
function useScrollToBook(shown: BookEntry | undefined, books: readonly BookEntry[], perRow: number) {
  const ref = useRef<HTMLDivElement>(null)
  // With 4 per row, the book at index 9 is in row trunc(9 / 4) = 2. A missing book has index -1,
  // which ends at the top of the shelf.
  const row = useMemo(
    () => Math.trunc(books.findIndex((each) => each.id === shown?.id) / perRow),
    [books, shown, perRow],
  )
  // Follows the row alone, so picking a neighbour in the same row or redrawing does not undo the
  // reader's own scrolling.
  useEffect(() => {
    const shelf = ref.current
    if (!shelf) return
    const start = row * SHELF_ROW_HEIGHT
    // A row wholly in view is left where it is. Otherwise its middle goes to the middle of the
    // shelf: were rows 100 high and the shelf 300, row 5 would give 500 + 50 - 150 = 400. Rows
    // near the top stop at 0.
    if (start < shelf.scrollTop || start + SHELF_ROW_HEIGHT > shelf.scrollTop + shelf.clientHeight)
      shelf.scrollTop = Math.max(0, start + SHELF_ROW_HEIGHT / 2 - shelf.clientHeight / 2)
  }, [row])
  return ref
}
