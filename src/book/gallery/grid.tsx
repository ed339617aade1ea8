// The pages of the gallery in rows under their months. Only the rows in and near the view are in the document.

import {
  type CSSProperties,
  memo,
  type Ref,
  useEffect,
  useImperativeHandle,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react'
import { flushSync } from 'react-dom'
import { clamp } from '../../core/base/numbers.ts'
import type { Point, Size } from '../../core/base/rect.ts'
import { type GalleryEntry, galleryEntryLabel, isWeekOrMonthPage, sectionTitle } from '../../core/gallery/entries.ts'
import {
  anchorAt,
  GALLERY_GRID,
  galleryCellRect,
  galleryColumns,
  galleryGridMove,
  galleryLayout,
  gallerySectionRuns,
  galleryStartColumns,
  nearestColumns,
  stepColumns,
  visibleCells,
} from '../../core/gallery/grid.ts'
import { galleryText } from '../../core/gallery/texts.ts'
import { nowMs } from '../../ui/input/motion.ts'
import { useLatest } from '../../ui/overlays/floating.tsx'
import { useDeviceKind } from '../../ui/state/device.ts'
import { choiceAt, choiceList } from './choices.ts'
import { type GalleryContents, positionOfTarget } from './contents.ts'
import { type GalleryThumbQueue, THUMB_WIDTH } from './thumb-queue.ts'
import { installZoomGestures } from './zoom-gestures.ts'

export interface GridKeys {
  /**
   * With a `dy`, `dx` plays no part and just the sign of `dy` counts: the selection goes a row up
   * or down. Without one, `dx` walks through the list and stops at either end.
   */
  move(dx: number, dy: number): void
  /** 0 goes back to the first size. */
  zoom(step: number): void
}

interface GalleryGridProps {
  readonly contents: GalleryContents
  /** At least one. */
  readonly shown: readonly GalleryEntry[]
  readonly queue: GalleryThumbQueue
  readonly room: Size
  /** The width of a column that zooming asked for; a window that changes its shape keeps it. */
  readonly zoom: number | null
  /**
   * Gets the width of a column, not their number: 8 columns in 1200 px give 150. A window that
   * grows to 1500 px then asks for 10 columns, or the nearest choice to that.
   */
  readonly onZoom: (width: number) => void
  readonly selected: number
  readonly onSelect: (index: number) => void
  readonly onOpen: (entry: GalleryEntry) => void
  readonly ref: Ref<GridKeys>
}

/** Rows this near to the view are there already when they are scrolled to. */
const AHEAD = 240
const MARGIN = 8
const FAST_PX_PER_MS = 1.5

export function GalleryGrid({ contents, shown, queue, room, selected, ref, ...on }: GalleryGridProps) {
  const device = useDeviceKind()
  const area = useRef<HTMLDivElement>(null)
  const { width, height } = room
  const choices = galleryColumns(width, device)
  const columns = on.zoom ? nearestColumns(choices, width / on.zoom) : galleryStartColumns(width, device)
  const runs = useMemo(() => gallerySectionRuns(shown), [shown])
  // `every` is true of an empty list, hence the test of the length.
  const layout = useMemo(
    () => galleryLayout(width, columns, device, runs, shown.length > 0 && shown.every(isWeekOrMonthPage)),
    [width, columns, device, runs, shown],
  )

  // The spot that the next layout keeps in place; without one the selected page comes into the middle.
  const held = useRef<{ index: number; fy: number; y: number } | null>(null)
  // The middle of the selected cell goes to the middle of the view: a cell 200 high at y 1000, in
  // a view of 600, gives 800. The layout effect corrects a value that lies beyond either end of
  // the content.
  const [top, setTop] = useState(() => galleryCellRect(layout, selected).y + (layout.cellH - height) / 2)
  // The layout effect reads these without depending on them, so that selecting another page does
  // not bring the view back to the middle.
  const latest = useLatest({ layout, selected, height })
  useLayoutEffect(() => {
    const { index, fy, y } = held.current ?? { index: latest.current.selected, fy: 0.5, y: latest.current.height / 2 }
    // Used up at once, so that a later layout, such as that of another list, goes by the selected
    // page again.
    held.current = null
    // The point `fy` of the way down the cell lands `y` below the top of the view. A cell 200 high
    // at 1000, with `fy` 0.25 and `y` 300, gives 1000 + 50 - 300 = 750.
    area.current!.scrollTop = galleryCellRect(layout, index).y + fy * layout.cellH - y
    // Read back, because the browser keeps the scroll position within the content, and the rows
    // are chosen by `top`.
    setTop(area.current!.scrollTop)
  }, [layout, latest])

  // `at` is a point in the view; the scroll position is added to find the cell under it, and taken
  // off again by the layout effect.
  function setColumns(next: number, at: Point): void {
    if (next === columns) return
    // Has to be set before the flush below, in which the new layout's effect takes it.
    held.current = { ...anchorAt(layout, { x: at.x, y: at.y + area.current!.scrollTop }), y: at.y }
    queue.quiet(120)
    flushSync(() => on.onZoom(width / next))
  }
  // The gestures are installed once and read the columns through this ref; a plain closure would
  // keep those of the first render.
  const zoomable = useLatest({ columns, choices, setColumns })
  useEffect(() => installZoomGestures(area.current!, () => zoomable.current, queue), [zoomable, queue])

  // Without a list of dependencies the handle is made anew after each render, so its methods see
  // the current layout and selection.
  useImperativeHandle(ref, () => ({
    move(dx, dy) {
      const next = dy ? galleryGridMove(layout, selected, dy > 0 ? 1 : -1) : clamp(selected + dx, 0, shown.length - 1)
      const { y } = galleryCellRect(layout, next)
      const view = area.current!
      // Scrolls no further than needed. In a view of 600 at 0, a cell 200 high at 900 gives 900 +
      // 200 + 8 - 600 = 508; a cell that already has its margins leaves the view alone. If the
      // cell is higher than the view, its top wins.
      view.scrollTop = Math.min(y - MARGIN, Math.max(view.scrollTop, y + layout.cellH + MARGIN - height))
      // Rendered at once, so that a key that follows directly starts from the new selection.
      flushSync(() => on.onSelect(next))
    },
    zoom(step) {
      const cell = galleryCellRect(layout, selected)
      const centre = { x: cell.x + cell.width / 2, y: cell.y + cell.height / 2 - area.current!.scrollTop }
      // The selected page stays in place while its middle is in view; otherwise the middle of the
      // view does.
      const at = centre.y >= 0 && centre.y <= height ? centre : { x: width / 2, y: height / 2 }
      setColumns(step ? stepColumns(choices, columns, step) : galleryStartColumns(width, device), at)
    },
  }))

  const { from, to } = visibleCells(layout, top - AHEAD, top + height + AHEAD)
  // Runs after each render. The cells have asked for their thumbs by then, but the queue draws in
  // a later frame and so knows this view in time. `centre` reads the live position, since many
  // scrolls cause no render.
  useLayoutEffect(() => {
    queue.follow({ centre: () => (area.current?.scrollTop ?? 0) + height / 2, columns, cells: to - from })
  })
  const lastScroll = useRef({ top, at: 0 })
  function onScroll(): void {
    const now = { top: area.current!.scrollTop, at: nowMs() }
    const before = lastScroll.current
    lastScroll.current = now
    queue.scrolled()
    // 60 px in 16 ms is fast, as the limit is then 24 px. Each fast event puts drawing off for
    // another 90 ms.
    if (Math.abs(now.top - before.top) > FAST_PX_PER_MS * (now.at - before.at)) queue.quiet(90)
    const next = visibleCells(layout, now.top - AHEAD, now.top + height + AHEAD)
    // `top` changes just when other rows are needed, so it may lag behind the real scroll
    // position.
    if (next.from !== from || next.to !== to) setTop(now.top)
  }

  const sizes = {
    height: layout.height,
    '--cell': `${layout.cell}px`,
    '--paper-room': `${layout.cellH - layout.label}px`,
    '--thumb-scale': layout.cell / THUMB_WIDTH,
  } as CSSProperties
  return (
    <div ref={area} className="pg-area" tabIndex={-1} onScroll={onScroll}>
      <div
        {...choiceList}
        aria-label={galleryText('title')}
        className={columns >= GALLERY_GRID.compactFrom ? 'pg-grid compact' : 'pg-grid'}
        style={sizes}
      >
        {layout.sections
          .filter(({ start, count }) => start < to && start + count > from)
          .map(({ id, y }) => (
            <h3 key={id} role="presentation" style={{ top: y, height: layout.header }}>
              {sectionTitle(id)}
            </h3>
          ))}
        {shown.slice(from, to).map((entry, at) => {
          const { x, y } = galleryCellRect(layout, from + at)
          // Flat values rather than one object, so that `memo` can pass over the cells that stay
          // when the view scrolls.
          const cell = { contents, entry, queue, x, y, middle: y + layout.cellH / 2, labelled: layout.label > 0 }
          const place = { at: from + at, count: shown.length, selected: from + at === selected }
          return <Cell key={entry.id} {...cell} {...place} onOpen={on.onOpen} />
        })}
      </div>
    </div>
  )
}

interface CellProps extends Pick<GalleryGridProps, 'contents' | 'queue' | 'onOpen'>, Point {
  readonly entry: GalleryEntry
  readonly middle: number
  readonly labelled: boolean
  readonly at: number
  /** Of all pages: only those in view are in the document. */
  readonly count: number
  readonly selected: boolean
}

const Cell = memo(function Cell(props: CellProps) {
  const { contents, entry, queue, x, y, middle, labelled, at, count, selected, onOpen } = props
  // The queue puts the drawn page in here and takes it out by itself, so React must not render
  // children into it.
  const holder = useRef<HTMLSpanElement>(null)
  const current = entry === contents.current
  useLayoutEffect(() => {
    const target = contents.targetOf(entry)
    if (target)
      queue.want(entry.id, { position: positionOfTarget(target), holder: holder.current!, y: middle, current })
  }, [contents, entry, queue, middle, current])
  // Apart from the effect above, so that a new `middle` does not take the thumb out of the
  // document. The holder is kept in `own` because the ref may be empty by the time of the cleanup.
  useLayoutEffect(() => {
    const own = holder.current!
    return () => queue.unwant(entry.id, own)
  }, [entry, queue])

  const label = galleryEntryLabel(entry)
  return (
    <button
      type="button"
      {...choiceAt(at, selected ? at : null)}
      aria-posinset={at + 1}
      aria-setsize={count}
      className={selected ? 'qm-ui pg-cell selected' : 'qm-ui pg-cell'}
      data-entry={entry.id}
      tabIndex={-1}
      title={labelled ? undefined : label}
      aria-label={current ? `${label}, ${galleryText('current')}` : label}
      aria-current={current ? 'page' : undefined}
      style={{ left: x, top: y }}
      onClick={() => onOpen(entry)}
    >
      <span className="pg-room">
        <span className={isWeekOrMonthPage(entry) ? 'pg-paper wide' : 'pg-paper'}>
          {label}
          <span ref={holder} className="pg-holder" inert />
          {current && <b>{galleryText('now')}</b>}
        </span>
      </span>
      {labelled && <span className="pg-label">{label}</span>}
    </button>
  )
})
