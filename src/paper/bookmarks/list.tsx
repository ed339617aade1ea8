// All bookmarks of the open planner, to go to them and to put them in order.

import { type PointerEvent, useState } from 'react'
import { clamp } from '../../core/base/numbers.ts'
import { BOOKMARK_COLOURS, BOOKMARK_LIMITS } from '../../core/bookmarks/bookmarks.ts'
import { bookmarkTargetLine, type ShownBookmark } from '../../core/bookmarks/shown.ts'
import { bookmarkText as text } from '../../core/bookmarks/texts.ts'
import { useNav } from '../../store/nav/nav-store.ts'
import { plannerStore, usePlannerStore } from '../../store/planner-store.ts'
import { useShared } from '../../store/shared/view-state.ts'
import { CutWords } from '../../ui/controls/cut-words.tsx'
import { KitIcon } from '../../ui/icons/icon.tsx'
import { isTouchForm } from '../../ui/state/device.ts'
import { useToday } from '../../ui/state/today.ts'
import { rowReorderOffset } from '../gestures/row-reorder.ts'
import { currentBookmarkKey, jumpToBookmark, toggleBookmarkHere } from './operations.ts'
import { openBookmarkMenu } from './state.ts'

/**
 * Shows the rows in their stored order and lets them be dragged by their handles. A drag lives
 * only in this component: the planner is written once, when the row is dropped.
 */
export function BookmarkList({ book, bookmarks }: { book: string; bookmarks: readonly ShownBookmark[] }) {
  // The page in view decides what the button does.
  useNav((nav) => nav)
  useShared(({ kind }) => kind)
  const data = usePlannerStore((planner) => planner.data)
  const period = usePlannerStore((planner) => planner.activeBook() ?? null)
  const today = useToday()
  // The row's place when it was taken, the pointer's height at that moment, and how far the row
  // has been moved since. Null while nothing is dragged.
  const [drag, setDrag] = useState<{ row: number; startY: number; dy: number } | null>(null)
  const touch = isTouchForm()
  // Height of a row in pixels. The rows are drawn with it and the drag counts places by it, so
  // both must use this one value.
  const pitch = touch ? 52 : 40
  const count = bookmarks.length
  // Read straight from the stores, which does not redraw anything by itself. The two subscriptions
  // at the top keep it current.
  const here = currentBookmarkKey()
  // A page that is only promised has no key, so it counts as unmarked and the button offers to add
  // it. A marked page keeps the button usable even when the list is full, so that its bookmark can
  // be taken out.
  const marked = here !== null && bookmarks.some(({ at }) => at === here)

  // Keeps the row within the list. With 5 rows of 40 pixels, row 1 can move from -40, which is the
  // top, to 120, which is the bottom.
  const travelOf = (from: number, distance: number) => clamp(distance, -from * pitch, (count - 1 - from) * pitch)
  // A row changes place once it is moved by half a height: from row 1, 15 pixels stay at 1, while
  // 50 pixels give 1 + 1 = 2.
  const placeOf = (from: number, dy: number) => from + Math.round(dy / pitch)
  // The empty page and part match the ones given for each row below, as the list is a single
  // group.
  const lifted = drag && { ...drag, page: '', part: '', count, pitch, to: placeOf(drag.row, drag.dy) }
  const drop = ({ clientY }: PointerEvent) => {
    if (!drag) return
    setDrag(null)
    // Worked out from the release itself, since the last drawn move may lag behind it. The limit
    // in travelOf keeps the place between 0 and count - 1.
    const to = placeOf(drag.row, travelOf(drag.row, clientY - drag.startY))
    // A row let go at its old place writes nothing.
    if (to !== drag.row) plannerStore.bookmarks.reorder(book, drag.row, to)
  }

  return (
    <div className={touch ? 'bm-panel touch' : 'bm-panel'}>
      <header>
        <h2>{text('title')}</h2>
        <span>
          {count} / {BOOKMARK_LIMITS.perBook}
        </span>
      </header>
      <button
        type="button"
        className={marked ? 'qm-ui bm-button wide removes' : 'qm-ui bm-button wide'}
        disabled={!marked && count >= BOOKMARK_LIMITS.perBook}
        onClick={() => toggleBookmarkHere({ askName: true })}
      >
        {!marked && <KitIcon name="plus" size={12} />}
        {text(marked ? 'remove' : 'add')}
      </button>
      {count === 0 && <p className="bm-empty">{text(touch ? 'bookmarkNoneTouch' : 'bookmarkNone')}</p>}
      <ul className={drag ? 'dragging' : undefined}>
        {bookmarks.map(({ id, at, name, c, faint }, row) => {
          const offset = rowReorderOffset(lifted, '', '', row)
          const { face, edge } = BOOKMARK_COLOURS[c]!
          return (
            <li
              key={id}
              className={offset.lifted ? 'lifted' : undefined}
              style={{ height: pitch, translate: `0 ${offset.dy}px` }}
              onContextMenu={(event) => {
                // Keeps the browser's own menu from opening over this one.
                event.preventDefault()
                openBookmarkMenu(id, event.clientX, event.clientY)
              }}
            >
              <span
                className="bm-handle"
                title={text('drag')}
                onPointerDown={(event) => {
                  // Other buttons must not start a drag, as the secondary one asks for the menu.
                  if (event.button !== 0) return
                  // With the pointer captured, moves and the release still reach the handle after
                  // the pointer has left it. Otherwise a release elsewhere would leave the row
                  // lifted.
                  event.currentTarget.setPointerCapture(event.pointerId)
                  setDrag({ row, startY: event.clientY, dy: 0 })
                }}
                onPointerMove={({ clientY }) => drag && setDrag({ ...drag, dy: travelOf(row, clientY - drag.startY) })}
                onPointerUp={drop}
                onPointerCancel={() => setDrag(null)}
              >
                <KitIcon name="grip" size={14} />
              </span>
              <button
                type="button"
                className={faint ? 'qm-ui bm-jump faint' : 'qm-ui bm-jump'}
                // Enter right after opening must not take the page's bookmark out.
                data-autofocus={row === 0 ? '' : undefined}
                aria-current={at !== null && at === here ? 'page' : undefined}
                onClick={() => jumpToBookmark(id)}
              >
                <i style={{ background: face, borderColor: edge }} />
                <b>
                  <CutWords text={name} />
                </b>
                <small>{bookmarkTargetLine(data, at, period, today)}</small>
              </button>
              <button
                type="button"
                className="qm-ui bm-more"
                aria-label={text('menuOf', { name })}
                aria-haspopup="menu"
                title={text('menuHint')}
                onClick={({ currentTarget }) => {
                  // Placed by the button and not by the pointer, so the menu opens at the same
                  // spot for a click made from the keyboard.
                  const { left, bottom } = currentTarget.getBoundingClientRect()
                  openBookmarkMenu(id, left, bottom)
                }}
              >
                <KitIcon name="ellipsis" size={15} />
              </button>
            </li>
          )
        })}
      </ul>
      {!touch && <footer>{text('keys')}</footer>}
    </div>
  )
}
