// "페이지 모아보기": all pages of the open planner over the whole window, to look through, to search and to go to.

import { useCallback, useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react'
import { createPortal } from 'react-dom'
import { clamp } from '../../core/base/numbers.ts'
import {
  filterGallery,
  type GalleryEntry,
  galleryEntryIndex,
  type GalleryFilter,
  isDiaryEntry,
} from '../../core/gallery/entries.ts'
import type { SearchHit } from '../../core/gallery/search.ts'
import { galleryText } from '../../core/gallery/texts.ts'
import { weeklyHasPage } from '../../core/page-plan/looks.ts'
import { usageCount, usageStage } from '../../core/usage/usage.ts'
import { useWindowRoom } from '../../paper/frame/page-frame.tsx'
import { showFoundPad } from '../../paper/pads/desk/requests.ts'
import { activePlanner, currentPos, withoutTurning } from '../../store/nav/nav-store.ts'
import { openGalleryTarget } from '../../store/nav/open.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { setSharedStore } from '../../store/shared/view-state.ts'
import { useBackButton } from '../../ui/input/back-button.ts'
import { backStep } from '../../ui/input/back-step.ts'
import { blurTextField, TYPED_AHEAD } from '../../ui/input/focus.ts'
import { keepFromPage } from '../../ui/input/still-writing.ts'
import { isNobodys } from '../../ui/input/type-ahead.ts'
import { LAYERS } from '../../ui/look/layers.ts'
import { safePadding } from '../../ui/look/safe-area.ts'
import { overlayPlace, pressAway, useLatest, usePassedUntilSeen } from '../../ui/overlays/floating.tsx'
import { isTouchForm, useDevice } from '../../ui/state/device.ts'
import { writing } from '../../ui/state/editing.ts'
import { closeGalleryList, goBackFromGallery, openedToSearch, useGalleryOpen } from '../../ui/state/gallery.ts'
import { flashSearchHit } from '../../ui/state/search-flash.ts'
import { closePicker } from '../shelf/planner-picker.ts'
import { GalleryContents, positionOfTarget } from './contents.ts'
import { fadeOut, flyIn, flyOut, pageIsThere } from './flight.ts'
import { GalleryGrid, type GridKeys } from './grid.tsx'
import { GalleryHeader } from './header.tsx'
import { entryOfHit, foundText, searchHitRect } from './hit-place.ts'
import { handleGalleryKey } from './keys.ts'
import { DiaryContents, Nothing, SearchResults } from './lists.tsx'
import { GalleryThumbQueue } from './thumb-queue.ts'
import { ThumbHost } from './thumbs.tsx'
import { type ShownSearch, WrittenSearch } from './written-search.ts'
import './gallery.css'

/**
 * The gallery is mounted for as long as it is open and a planner is active. Each opening is thus a
 * new mount with fresh contents, selection and search, and nothing in `PageGallery` has to be
 * reset.
 */
export function PageGalleryHost() {
  return useGalleryOpen() && activePlanner() && createPortal(<PageGallery />, overlayPlace())
}

/**
 * Whoever has opened something over the gallery, as from the palette, has the keys there: also before it has come, and where Enter has ended its
 * field.
 */
function isElsewhere(target: EventTarget | null, gallery: HTMLElement): boolean {
  // When the focus rests on nothing in particular, the field that is being written in decides
  // instead of the target. With neither, or with a holder inside the gallery, the key is the
  // gallery's.
  const holder = (isNobodys(target as Element) ? writing.field : target) as Element | null
  if (!holder || gallery.contains(holder)) return false
  return overlayPlace().contains(holder) || holder.hasAttribute(TYPED_AHEAD)
}

/** The head has one, two or three rows, by the width of the window. */
const headHeight = (width: number) => (width >= 900 ? 56 : width >= 520 ? 96 : 142)

/**
 * Holds the state that header, grid, lists and keys share. While `result` is set the hits are
 * shown, otherwise the pages that pass the filter. Every way out goes through `leaveBy`, so the
 * gallery can leave only once.
 */
function PageGallery() {
  // Built once from the planner as it is at the opening. Entries can therefore be compared by
  // identity for as long as the gallery stands.
  const [contents] = useState(() => new GalleryContents(plannerStore.getState().data, activePlanner()!, currentPos()))
  const [queue] = useState(() => new GalleryThumbQueue())
  const { data, entries, current } = contents
  const filters = useMemo(() => filtersOf(contents), [contents])
  const root = useRef<HTMLDivElement>(null)
  const field = useRef<HTMLElement>(null)
  // Null while the hits or the diary list stand in place of the grid, so each use has to allow for
  // that.
  const grid = useRef<GridKeys>(null)

  // The filter and the pages it leaves are set together, so no render can pair a new filter with
  // the old pages.
  const [view, setView] = useState({ filter: 'all' as GalleryFilter, writtenOnly: false, shown: entries })
  const [selected, setSelected] = useState(() => entries.indexOf(current))
  const [zoom, setZoom] = useState<number | null>(null)
  // A `hit` of -1 means that none has been picked. While `waiting` is true, keys may still be
  // meant for the grid and need not begin a search; opening straight to the search turns that off.
  const [search, setSearch] = useState(() => ({ query: '', hit: -1, waiting: !openedToSearch() }))
  const { filter, writtenOnly, shown } = view
  const { query } = search
  // Null means that no search is shown, which differs from a result with no hits.
  const [result, showResult] = useState<ShownSearch | null>(null)
  const [written] = useState(() => new WrittenSearch(contents, showResult))
  const isSearching = query.trim() !== ''
  // A new query drops the picked hit, since its index belongs to the old list. An emptied field
  // goes back to waiting, while one that holds just spaces does not.
  function setQuery(next: string, composing = false): void {
    setSearch({ query: next, hit: -1, waiting: next === '' })
    // Small pages that are still to be drawn give way to the hits.
    queue.release(next.trim() ? 400 : 0)
    written.find(next, filter, composing)
  }

  function changeView(nextFilter: GalleryFilter, nextWritten: boolean): void {
    usageStage('gallery', 'filter')
    // One change counts once: a new filter goes first, and turning on the written pages counts
    // only when the filter stays. Turning them off is not counted.
    if (nextFilter !== filter) usageCount(`gallery.filter/${nextFilter === 'diary' ? 'other' : nextFilter}`)
    else if (nextWritten && !writtenOnly) usageCount('gallery.filter/written')
    // Filters the full list and not the pages shown now, so that a wider filter brings pages back.
    const next = filterGallery(data, entries, nextFilter, nextWritten)
    setView({ filter: nextFilter, writtenOnly: nextWritten, shown: next })
    // The selection starts again from the page the planner stands on, as the old index means
    // nothing in the new list.
    setSelected(galleryEntryIndex(next, current.id, current.day))
    setSearch({ ...search, hit: -1 })
    // The new filter is passed on directly, because `filter` still holds the old one until the
    // next render.
    written.find(query, nextFilter)
  }

  // A ref and not state, so that a key or a second click in the same moment already sees it.
  const leaving = useRef(false)
  // Runs one way of leaving and then closes the gallery, even when the animation fails. The way is
  // compared with `fadeOut` by identity, so going back needs that very function and not a wrapper
  // around it.
  const leaveBy = useCallback(
    (way: (gallery: HTMLElement) => Promise<void>) => {
      const gallery = root.current
      if (leaving.current || !gallery) return
      leaving.current = true
      // What is typed from now on is no search.
      blurTextField()
      gallery.classList.add('leaving')
      // Keeps small pages from being drawn during the flight, with no end set because this gallery
      // does not come back.
      queue.quiet(Infinity)
      // The lock may have closed it meanwhile, and another one be open by now.
      void way(gallery).finally(
        () => gallery.isConnected && (way === fadeOut ? goBackFromGallery() : closeGalleryList()),
      )
    },
    [queue],
  )
  // Changes the page beneath while the gallery still covers it, and flies out only when the new
  // page is there. The flash for a hit needs that order too, since its rectangle is worked out
  // from the planner at the new position.
  const open = useCallback(
    (entry: GalleryEntry, hit?: SearchHit) => {
      const target = contents.targetOf(entry)
      // An entry that leads nowhere does nothing, and the gallery stays open.
      if (!target) return
      leaveBy(async (gallery) => {
        usageStage('gallery', 'jump')
        // A window that changes its shape keeps the selected page in view.
        if (!hit) setSelected(shown.indexOf(entry))
        closePicker()
        // The flight takes the place of the turning of the page, so the jump itself is made
        // without it.
        withoutTurning(() => openGalleryTarget(target))
        await pageIsThere()
        if (hit)
          flashSearchHit(target, searchHitRect(plannerStore.getState(), hit, positionOfTarget(target)), foundText(hit))
        if (hit?.field === 'pad') showFoundPad(hit.ref)
        await flyOut(gallery, paperOf(gallery, entry))
      })
    },
    [contents, shown, leaveBy],
  )
  const firstHit = result?.hits.length ? 'first' : null
  // What the header names as active: with hits and none picked it is 'first', with one picked its
  // index, and with no hits null. Without a search it is the selected page, or null when the
  // filter leaves none.
  const active = result ? (search.hit < 0 ? firstHit : search.hit) : shown.length ? selected : null
  const openHit = (hit: SearchHit) => open(entryOfHit(contents, hit), hit)

  // Kept in a ref that is renewed with each render, so the listener below is added once and still
  // sees the present query, selection and view.
  const onKey = useLatest((event: KeyboardEvent) =>
    handleGalleryKey(event, {
      gallery: root.current!,
      field: field.current!,
      searching: !search.waiting,
      hasQuery: isSearching,
      // Returns the way back to the zoom before this step. A key such as - or 0 zooms at once, and
      // is taken back when the next one shows that it began a number.
      zoom(step) {
        grid.current?.zoom(step)
        return () => setZoom(zoom)
      },
      // Empties the query first, and leaves the gallery only when there is none.
      escape: () => (query ? setQuery('') : leaveBy(fadeOut)),
      move(dx, dy) {
        const last = (result?.hits.length ?? 0) - 1
        // The hits form a single list, so both directions simply add up. From -1 one step down
        // gives 0, the first hit.
        if (isSearching) return setSearch({ ...search, hit: clamp(search.hit + dx + dy, 0, last) })
        // After a move among the pages the keys are meant for the grid again.
        setSearch({ ...search, waiting: true })
        if (grid.current) grid.current.move(dx, dy)
        else setSelected(clamp(selected + dx + dy, 0, shown.length - 1))
      },
      open() {
        // Asks the search itself and not the rows on the screen, so Enter also works before the
        // hits are drawn. With none picked, -1 becomes 0 and means the first.
        const [hit, entry] = [written.hitAt(Math.max(0, search.hit)), shown[selected]]
        if (hit) openHit(hit)
        else if (entry && !isSearching) open(entry)
      },
    }),
  )

  usePassedUntilSeen(root)
  // Set up before the browser paints, so the gallery is not seen in its final place before it
  // flies in from the current page.
  useLayoutEffect(() => flyIn(root.current!, paperOf(root.current!, current)), [current])
  useLayoutEffect(() => {
    const stop = new AbortController()
    const { signal } = stop
    // Listens on the window in the capture phase, ahead of handlers further down, and stops the
    // event there. The page beneath thus gets no key while the gallery has them.
    const takeKey = (event: KeyboardEvent) => {
      if (isElsewhere(event.target, root.current!)) return
      // The first letters of a word that goes on over the page.
      if (leaving.current) return keepFromPage(event)
      event.stopImmediatePropagation()
      onKey.current(event)
    }
    // The page beneath must not scroll or zoom along. With Ctrl or Cmd held the browser would zoom
    // the whole window, and preventing that is possible only because the listener is not passive.
    const keepWheel = (event: WheelEvent) => {
      event.stopPropagation()
      if (event.ctrlKey || event.metaKey) event.preventDefault()
    }
    addEventListener('keydown', takeKey, { capture: true, signal })
    root.current!.addEventListener('wheel', keepWheel, { passive: false, signal })
    // On touch forms the gallery itself takes the focus, since focusing the field would bring up
    // the keyboard on the screen.
    const takeKeys = () => (isTouchForm() ? root : field).current!.focus({ preventScroll: true })
    takeKeys()
    // What lay over it has gone.
    const panels = new MutationObserver(() => {
      const { activeElement: holder } = document
      // The focus is taken back only when nothing else holds it, so a panel that has just opened
      // keeps its own.
      if (!leaving.current && isNobodys(holder) && !isElsewhere(holder, root.current!)) takeKeys()
    })
    panels.observe(overlayPlace(), { childList: true })
    return () => {
      // One signal removes both listeners, the one on the window and the one on the gallery.
      stop.abort()
      panels.disconnect()
    }
  }, [onKey])
  // Returns true in either case, so the press goes no further. When `backStep` has taken it, as
  // for a field that loses the focus, the gallery stays.
  useBackButton(() => {
    if (!backStep()) leaveBy(fadeOut)
    return true
  })
  // Reading ahead fills the pauses while the gallery is open; the function it returns ends that
  // when the gallery goes.
  useEffect(() => contents.readAhead(), [contents])
  // The effect does nothing at the start and hands over the stop for the end, so no result arrives
  // after the gallery has gone.
  useEffect(() => () => written.stop(), [written])
  useEffect(() => {
    setSharedStore({ galleryOpen: true })
    return () => setSharedStore({ galleryOpen: false })
  }, [])

  const window = useWindowRoom()
  const { top, left, right, bottom } = useDevice(({ insets }) => insets)
  const head = headHeight(window.width)
  // A window of 1000 by 700 without insets has a head of 56 and leaves 1000 by 644. The lower
  // limits keep the grid from reckoning with a width or height of zero or less.
  const room = {
    width: Math.max(120, window.width - left - right),
    height: Math.max(100, window.height - top - bottom - head),
  }
  return (
    <>
      {/* For a press that was on its way before the gallery could be seen. */}
      <div
        className="qm-catch"
        style={{ zIndex: LAYERS.sheet }}
        aria-hidden
        onPointerDown={(event) => pressAway(event, closeGalleryList)}
      />
      <div
        ref={root}
        className={isTouchForm() ? 'pg-gallery touch' : 'pg-gallery'}
        role="dialog"
        aria-modal="true"
        aria-label={galleryText('title')}
        tabIndex={-1}
        style={{ zIndex: LAYERS.sheet }}
        // The search field keeps the focus all along. On the touch forms a tap beside it puts the keyboard away.
        onMouseDown={(event) => isTouchForm() || event.target === field.current || event.preventDefault()}
      >
        <div className="pg-backdrop" />
        <div className="pg-face" style={{ gridTemplateRows: `${head}px minmax(0, 1fr)`, padding: safePadding(0) }}>
          <GalleryHeader
            count={result ? null : shown.length}
            field={field}
            active={active}
            query={query}
            onQuery={setQuery}
            waiting={search.waiting}
            onWaiting={(waiting) => setSearch({ ...search, waiting })}
            filters={filters}
            filter={filter}
            onFilter={(next) => changeView(next, writtenOnly)}
            writtenOnly={writtenOnly}
            onWrittenOnly={(on) => changeView(filter, on)}
            onClose={() => leaveBy(fadeOut)}
          />
          {result ? (
            <SearchResults result={result} selected={search.hit} onOpen={openHit} />
          ) : !shown.length ? (
            <Nothing>{galleryText('empty')}</Nothing>
          ) : filter === 'diary' ? (
            <DiaryContents contents={contents} shown={shown} selected={selected} onOpen={open} />
          ) : (
            <GalleryGrid
              {...{ contents, shown, queue, room, zoom, selected }}
              ref={grid}
              onZoom={setZoom}
              onSelect={setSelected}
              onOpen={open}
            />
          )}
        </div>
        <ThumbHost queue={queue} />
      </div>
    </>
  )
}

function filtersOf({ data, entries }: GalleryContents): GalleryFilter[] {
  // An entry is either the name of a missing kind or false. The false ones do no harm, as no
  // filter bears that value.
  const lacking = [!weeklyHasPage(data.ext) && 'weekly', !entries.some(isDiaryEntry) && 'diary']
  return (['all', 'daily', 'weekly', 'monthly', 'inserts', 'diary'] as const).filter((one) => !lacking.includes(one))
}

/**
 * Ids hold colons, as in `d:2026-03-12:0`, and so stand in quotes in the selector. Null when that
 * page has no cell at the moment, as while hits are shown or when it is scrolled far out of view.
 */
const paperOf = (gallery: HTMLElement, { id }: GalleryEntry) =>
  gallery.querySelector<HTMLElement>(`[data-entry="${id}"] .pg-paper`)
