// The open planner as a book: two pages with the coil between them, whose leaves turn one at a time. It fills a box that lies
// at the corner of the window, and `geo` says where in it the pages are.

import { startTransition, useContext, useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react'
import { useStore } from 'zustand'
import { paletteColour } from '../../core/page/colours.ts'
import {
  type BookPage,
  type LeafLayout,
  leafKey,
  leafSides,
  pagesOf,
  pagesOfTurn,
} from '../../core/page-plan/book-layout.ts'
import { clampSpread, lastSpread, spreadRoom, stackDepth } from '../../core/page-plan/leaves.ts'
import type { PageKind } from '../../core/records/types.ts'
import { rectStyle } from '../../paper/frame/page-drawing.tsx'
import { usePixelRatio } from '../../paper/frame/rings.tsx'
import { useHasDeskLink } from '../../paper/pads/desk-link.ts'
import { useMemoView } from '../../paper/pads/desk/memo-view.ts'
import type { SpreadMemoFrame } from '../../paper/pads/desk/spread-state.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { useIsVeiled, usePartByPart } from '../../ui/part-by-part.ts'
import { BookShadow, StackEdges } from './book-edges.tsx'
import { bookGeometry, onDevicePixels } from './book-geometry.ts'
import { shownLayout } from './book-input.ts'
import { BookPageLayer } from './book-page.tsx'
import { BookPlace, type BookState } from './book-place.ts'
import { useBookReports, usePagesJson, useSame } from './book-reports.ts'
import { openBookContext } from './book-stage.ts'
import { bookLabel, pageLabel } from './book-view.ts'
import { CoilOverlay, CoilUnder } from './coil.tsx'
import type { OpenBookGeometry } from './leaf-turn.ts'
import { leafLayoutOf, nextMemoLeaf } from './memo-layouts.ts'
import { MemoPage, MemoPicture } from './memo-page.tsx'
import { pageSet } from './page-set.ts'
import { TurnDirector } from './turn-director.ts'
import { usePressFocus, useTurns } from './use-turns.ts'
import './open-book.css'

export interface OpenBookProps {
  readonly kind: PageKind
  readonly geo: OpenBookGeometry
  /** Pixels for each unit of a page. */
  readonly u: number
  /** Whether the desktop shows its memo page. Without it the book follows the memo view of the tablet. */
  readonly deskMemo?: boolean
  /** Another window draws the pads of the memo page. */
  readonly memoPlain?: boolean
  /**
   * Reports the frame of the memo page, or null when there is none.
   */
  readonly onMemoView?: (frame: SpreadMemoFrame | null) => void
  readonly onDeskMemoClose?: () => void
  readonly onDeskMemoCount?: (count: number) => void
}

export function OpenBook(props: OpenBookProps) {
  // The key makes a new Book for another kind of page. Its director is created once per mount for
  // one kind, and would otherwise go on with the old one.
  return <Book key={props.kind} {...props} />
}

const SIDES = ['verso', 'recto'] as const
const NO_SIDES = { left: null, right: null }

/**
 * Draws from the state of the director's place: the layout gives the two sides, these give the
 * open pages, and pageSet joins them with the pages of a turn and those kept ready. The turns
 * themselves run in useTurns, which gets the geometry and the root element from here.
 */
function Book(props: OpenBookProps) {
  const { kind, u, deskMemo, memoPlain = false } = props
  // The initializer runs once, so the director and its place last as long as this Book.
  const [director] = useState(() => new TurnDirector(new BookPlace(kind)))
  const state = useStore(director.place.store)
  const { planner, book, spread, turn, lifted, curled, glow, pictured } = state
  const host = useContext(openBookContext)
  const root = useRef<HTMLDivElement>(null)

  const pixelRatio = usePixelRatio()
  // From here on this geometry is used and not the one in props, so that pages, shadows, coil and
  // turns agree on their edges.
  const geo = useSame(onDevicePixels(props.geo, pixelRatio))
  const overlay = useMemo(
    () => bookGeometry(geo, u, pixelRatio, host ? geo.recto.y : Infinity),
    [geo, u, pixelRatio, host],
  )

  // An undefined deskMemo is not the same as false: false is a desktop with its memo page closed,
  // which must not follow the tablet's view. The hook stands first so that it is called on every
  // render.
  const memoSteps = useMemoView() && deskMemo === undefined && kind === 'daily'
  // During a turn there is no memo mode. At rest, stepping goes before the memo page of the
  // desktop.
  const memoMode = turn ? null : memoSteps ? 'steps' : deskMemo ? 'desk' : null
  const layout = usePagesJson((data) => shownLayout({ ...state, data }, memoMode))
  // Without a book both sides are null. The render goes on with empty lists, so the hooks below
  // still run.
  const sides = book ? leafSides(book, layout) : NO_SIDES
  const open = pagesOf(sides)
  // Open pages are mounted a few at a time. Whether a side is bare is decided by the whole list,
  // so a page still to be drawn doesn't make its side look empty.
  const drawn = usePartByPart(open.length)
  const warm = useWarmPages(state, memoSteps)
  const pages = pageSet({
    live: open.slice(0, drawn),
    turn: turn ? pagesOfTurn(turn.pages) : [],
    warm: [...warm, ...pictured],
  })

  const closeDeskMemo = deskMemo ? props.onDeskMemoClose : undefined
  // A string, so that it compares by value: it changes with the planner or the layout, not with a
  // new object of the same content.
  const shown = `${planner?.id} ${JSON.stringify(layout)}`
  useTurns(director, { root, geo, u, overlay, pixelRatio, host, memoSteps, memoPlain, closeDeskMemo, turn, shown })
  useBookReports({ ...props, geo }, state, sides, memoSteps)
  // Has no dependency list, so the host hears after each render at rest which sides hold a page.
  // The void matters because React takes what an effect returns for its cleanup.
  useLayoutEffect(() => void (book && !turn && host?.rest(sides.left !== null, sides.right !== null)))

  // A side is bare from the moment its last page is lifted until a page has landed there.
  const turning = turn?.pages ?? (lifted && director.curlPages)
  // The page in front of a turn leaves its side bare until the turn is marked as revealed. For a
  // leaf lifted without a turn, the pages come from the director.
  const isBare = (side: (typeof SIDES)[number]) =>
    !open.some((page) => page.side === side) || (turning?.front.side === side && !turning.revealed)
  const room = book && spreadRoom(spread, book)
  // A bare side gets no pile, and so neither shadow, stack edges nor cast strip.
  const piles = SIDES.flatMap((side) =>
    room && !isBare(side) ? { side, depth: stackDepth(side === 'verso' ? room.left : room.right) } : [],
  )
  const last = book && lastSpread(book)
  // If the last spread is 10, spreads 1 to 9 have a rim on both sides, while 0 and 10 have none.
  const hasRim = { verso: spread > 0 && spread !== last, recto: spread > 0 && last !== null && spread < last }
  const coil = { kind, geo, u, leftEmpty: isBare('verso'), rightEmpty: isBare('recto'), centers: host?.centers }
  // The side has to match as well as P, since a layout with a memo page names one P for both of
  // its sides.
  const isLifted = (page: BookPage) => lifted?.P === page.P && lifted.side === page.side
  const memo = sides.left?.memo
  const padsAbove = useHasDeskLink() && deskMemo === true
  // While a leaf is lifted in the memo view, the real memo page is hidden and its picture is shown
  // in its place. Both depend on this one value, so they change over in the same render.
  const memoTurns = memoSteps && lifted !== null

  // The call of usePressFocus among the attributes is a hook too, so nothing above may return
  // early. Pages are keyed by planner and page key: while that key stays the same, a page made
  // ready beforehand keeps its elements when it opens.
  return (
    <div
      ref={root}
      className={turn || lifted ? 'tb-openbook turning' : 'tb-openbook'}
      role="group"
      aria-label={bookLabel(open, planner)}
      data-axis={geo.axis}
      data-spread={spread}
      data-memo-view={memo ? '' : undefined}
      data-memo-pair={'left' in layout ? `${layout.left}|${layout.right ?? ''}` : undefined}
      {...usePressFocus(director)}
    >
      {piles.map((pile) => (
        <BookShadow key={pile.side} geo={geo} {...pile} />
      ))}
      {piles.map((pile) => (
        <StackEdges
          key={pile.side}
          geo={geo}
          {...pile}
          rim={kind !== 'monthly' && hasRim[pile.side] ? paletteColour(planner?.cover ?? 0).accent : null}
        />
      ))}
      {memo && (
        <MemoPage
          page={memo}
          rect={geo.verso}
          binding={host}
          spoken={pageLabel(sides.left, planner)}
          fadeIn={!curled || !memoSteps}
          hidden={memoTurns}
        />
      )}
      {pages.map((page) =>
        page.memo ? (
          <MemoPicture
            key={`${planner?.id} ${page.key}`}
            page={page.memo}
            rect={geo.verso}
            binding={host}
            plain={memoPlain}
            deskSized={padsAbove}
            shown={page.role === 'live' && !isLifted(page) && (memoTurns || (deskMemo === true && !memoPlain))}
          />
        ) : (
          <BookPageLayer
            key={`${planner?.id} ${page.key}`}
            page={page}
            planner={planner}
            rect={geo[page.side]}
            u={u}
            binding={host}
            lifted={isLifted(page)}
            fadeIn={memoSteps && !curled}
            glow={glow?.leaf === leafKey(page.leaf) ? glow.serial : 0}
          />
        ),
      )}
      {turn &&
        piles.map(({ side }) => (
          <div key={side} className="tb-cast" data-side={side} style={rectStyle(geo[side])}>
            <div className="strip" />
          </div>
        ))}
      <div className="tb-curl" style={rectStyle({ ...overlay.origin, ...overlay.spread.overlaySize })} />
      {book && <CoilUnder {...coil} />}
      {book && <CoilOverlay {...coil} />}
    </div>
  )
}

const SETTLED_MS = 140

/** The pages one turn away. They are laid out once the book has come to rest, and in slices, so that nothing waits for them. */
function useWarmPages({ planner, book, focus, spread }: BookState, memoSteps: boolean): readonly BookPage[] {
  // The memo view moves by leaves, the plain book by spreads, so this number means one or the
  // other.
  const at = memoSteps ? focus : spread
  // Keeps the planner along with the place, because the same number in another planner is a
  // different page.
  const [settled, setSettled] = useState<{ readonly id: string | undefined; readonly at: number } | null>(null)
  const id = planner?.id
  const veiled = useIsVeiled()
  // Each move clears the timer and starts it anew: after moves at 0 and 100 ms the pages follow at
  // 240. While veiled no timer starts, and what was settled before stays.
  useEffect(() => {
    if (veiled) return
    const timer = setTimeout(() => startTransition(() => setSettled({ id, at })), SETTLED_MS)
    return () => clearTimeout(timer)
  }, [id, at, veiled])
  // A place from another planner is dropped at once. Within the same one, the pages around the old
  // place stay until the new one has settled.
  if (!book || !settled || settled.id !== id) return []
  // The data is read without subscribing, so an edit by itself doesn't lay these pages out again;
  // the next render picks it up.
  const open = { planner, book, focus: settled.at, spread, data: plannerStore.getState().data }
  // Clamping at an end of the book can give the same spread twice, so the result may repeat pages.
  // In the memo view a step that leads nowhere is null and adds nothing.
  const layouts = [-1, 0, 1].flatMap((dir): LeafLayout | [] => {
    if (!memoSteps) return { spread: clampSpread(settled.at + dir, book) }
    const leaf = dir === 0 ? settled.at : nextMemoLeaf(open, dir)
    return leaf === null ? [] : leafLayoutOf(open, leaf)
  })
  return layouts.flatMap((layout) => pagesOf(leafSides(book, layout)))
}
