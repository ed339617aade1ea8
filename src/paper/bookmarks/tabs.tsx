// Bookmarks as paper tabs along the right edge of a page.

import { type CSSProperties, memo, type MouseEvent, useRef } from 'react'
import { remembered } from '../../core/base/produce.ts'
import { BOOKMARK_COLOURS } from '../../core/bookmarks/bookmarks.ts'
import { cellFontSize, fitTabLabel, type TabLabel } from '../../core/bookmarks/labels.ts'
import { type ShownBookmark, shownBookmarks } from '../../core/bookmarks/shown.ts'
import {
  type BookmarkTab as TabPlace,
  bookmarkTabLayout,
  bookmarkTabTooSmall,
  type TabPaper,
} from '../../core/bookmarks/tabs.ts'
import { bookmarkText } from '../../core/bookmarks/texts.ts'
import { FONT_STACKS } from '../../core/lettering/fonts.ts'
import { weeklyHasPage } from '../../core/page-plan/looks.ts'
import type { PageKey } from '../../core/records/types.ts'
import { usePlannerStore } from '../../store/planner-store.ts'
import { isTouchForm } from '../../ui/state/device.ts'
import type { FaceProps } from '../faces.tsx'
import { usePaperView } from '../frame/page-context.ts'
import { bookmarkKeyOf, jumpToBookmark } from './operations.ts'
import { openBookmarkList, openBookmarkMenu } from './state.ts'
import './tabs.css'

/** A press that moves further is a drag, in pixels. */
const PRESS_SLOP = 8
/**
 * Index into BOOKMARK_COLOURS for a tab without a bookmark of its own, which is the one that
 * stands for the rest. A bookmark's `c` picks from the same list.
 */
const PAPER_COLOUR = 5

/**
 * Every kind of page but the daily one is laid out as weekly paper. Tabs gets only plain values
 * here, not the page itself, so its memo can skip the turns that change none of them.
 */
export function BookmarkTabs(page: FaceProps) {
  const { side } = usePaperView()
  if (!page.tabs || side === 'verso') return null
  const paper = page.kind === 'daily' ? 'daily' : 'weekly'
  return <Tabs paper={paper} currentAt={bookmarkKeyOf(page, page.insert)} live={page.interactive} />
}

/** Each turn draws the tabs of several pages. */
const labelOf = {
  daily: remembered(({ name }: ShownBookmark) => fitTabLabel(name, 'daily')),
  weekly: remembered(({ name }: ShownBookmark) => fitTabLabel(name, 'weekly')),
}

const Tabs = memo(function Tabs({
  paper,
  currentAt,
  live,
}: {
  paper: TabPaper
  currentAt: PageKey | null
  live: boolean
}) {
  // `bookmarks`, `labels` and `heights` run in parallel: the `i` of a laid out tab is an index
  // into all of them, so a filter has to come before the labels are made.
  const all = usePlannerStore((planner) => shownBookmarks(planner.data, planner.activeBook() ?? null))
  const hasWeeks = usePlannerStore(({ data }) => weeklyHasPage(data.ext))
  // While weeklyHasPage says no, bookmarks whose place starts with `w:` are left out. One without
  // a place (`at` is null) stays.
  const bookmarks = all.filter(({ at }) => hasWeeks || !at?.startsWith('w:'))
  const labels = bookmarks.map(labelOf[paper])
  // Collects indexes, not bookmarks: if the second and the fourth stand on the open page this is
  // [1, 3]. A null place is tested first, since it would otherwise equal a null `currentAt`.
  const current = bookmarks.flatMap(({ at }, index) => (at !== null && at === currentAt ? index : []))
  const heights = labels.map(({ h }) => h)
  const { tabs, more } = bookmarkTabLayout(paper, bookmarks.length, current, heights)
  if (!bookmarks.length) return null
  return (
    <div className="bm-tabs" inert={!live} style={{ fontFamily: FONT_STACKS.ui }}>
      {tabs.map((tab) => {
        const bookmark = bookmarks[tab.i]!
        return <BookmarkTab key={bookmark.id} paper={paper} place={tab} label={labels[tab.i]!} bookmark={bookmark} />
      })}
      {more && (
        <BookmarkTab
          paper={paper}
          place={more}
          label={fitTabLabel(bookmarkText('more', { n: more.n }), paper)}
          more={more.n}
        />
      )}
    </div>
  )
})

interface BookmarkTabProps {
  readonly paper: TabPaper
  readonly place: TabPlace
  readonly label: TabLabel
  readonly bookmark?: ShownBookmark
  /** How many bookmarks the last tab stands for. */
  readonly more?: number
}

/**
 * Draws both sorts of tab. Without a `bookmark` it is the last one, which names how many more
 * there are and opens the list instead of a page.
 */
function BookmarkTab({ paper, place: { x, y, w, h, current }, label, bookmark, more = 0 }: BookmarkTabProps) {
  const { face, paste, edge } = BOOKMARK_COLOURS[bookmark?.c ?? PAPER_COLOUR]!
  const press = useRef({ x: 0, y: 0, touch: false })
  const name = bookmark?.name ?? bookmarkText('moreTabs', { n: more })

  function onClick(event: MouseEvent): void {
    event.stopPropagation()
    const { x, y, touch } = press.current
    // A click from the keyboard has `detail` 0 and no press to measure from, so it passes. From
    // 100, 100 to 106, 106 is about 8.5 pixels and counts as a drag, to 105, 105 is about 7.1 and
    // still a press.
    if (event.detail && Math.hypot(event.clientX - x, event.clientY - y) > PRESS_SLOP) return
    const shown = event.currentTarget.getBoundingClientRect()
    // The height on screen over the height in the layout is the scale: a tab of 40 shown 20 high
    // gives 0.5. Only a touch is turned away for size, and then gets the list, anchored at this
    // tab.
    if (bookmark && !(touch && bookmarkTabTooSmall(paper, shown.height / h, zoomOfPaper(), 'android')))
      jumpToBookmark(bookmark.id)
    else openBookmarkList(shown)
  }
  return (
    <button
      type="button"
      className={bookmark?.faint ? 'bm-tab faint' : 'bm-tab'}
      data-bookmark-tab={bookmark?.id ?? ''}
      tabIndex={isTouchForm() ? 0 : -1}
      aria-label={bookmark ? bookmarkText('a11yTab', { name }) : name}
      aria-current={current ? 'page' : undefined}
      title={name}
      style={
        { left: x, top: y, width: w, height: h, '--face': face, '--paste': paste, '--edge': edge } as CSSProperties
      }
      onPointerDown={(event) => {
        // Keeps the press from what lies around the tab. A pen counts as touch here, as everything
        // but a mouse does.
        event.stopPropagation()
        press.current = { x: event.clientX, y: event.clientY, touch: event.pointerType !== 'mouse' }
      }}
      onClick={onClick}
      onContextMenu={(event) => {
        // The browser's own menu is held back on the last tab too, although that one has no menu
        // to offer.
        event.preventDefault()
        event.stopPropagation()
        if (bookmark) openBookmarkMenu(bookmark.id, event.clientX, event.clientY)
      }}
    >
      {label.cells.map((cell, at) => (
        <span
          key={at}
          className={cell.k}
          style={{ height: cell.len * label.em, fontSize: cellFontSize(cell, label.em) }}
        >
          {cell.t}
        </span>
      ))}
    </button>
  )
}

/**
 * Shared by all tabs, and read at the moment of a click. It is 1 as long as no view has
 * registered.
 */
let zoomOfPaper = () => 1

/** A view that zooms its paper tells how far, so that tabs too small for a finger open the list. The answer ends it. */
export function registerZoomGetter(getter: () => number): () => void {
  zoomOfPaper = getter
  return () => {
    // Clears only its own getter. When a new view registers before the old one is taken down, the
    // late call leaves the new getter in place.
    if (zoomOfPaper === getter) zoomOfPaper = () => 1
  }
}
