// What every inserted page shares. The host knows no kind by its name: it asks the table of kinds, and stacks the list of layers.

import { type DragEvent, memo, type MouseEvent, type RefObject, useEffect, useMemo, useRef, useState } from 'react'
import { useShallow } from 'zustand/react/shallow'
import { weekStartNumber } from '../../core/calendar/weeks.ts'
import type { InsertDays } from '../../core/inserts/day-boxes.ts'
import { partPageKey } from '../../core/inserts/attachments.ts'
import { isInsertKind } from '../../core/inserts/kinds.ts'
import { findInsertPage, requestInsertPage } from '../../core/inserts/pages.ts'
import { dayOfInsertAnchor, insertA11yName, insertLookOf } from '../../core/inserts/shown.ts'
import { insertPageForm } from '../../core/inserts/forms.ts'
import { paletteColour } from '../../core/page/colours.ts'
import { PAGE_DESIGN_SIZE } from '../../core/page/sizes.ts'
import type { PlanPage } from '../../core/page-plan/sequence.ts'
import type { DayKey } from '../../core/records/types.ts'
import { usePlanner, usePlannerStore } from '../../store/planner-store.ts'
import { useWeekStart } from '../../store/device/week-start.ts'
import { isEditableTarget } from '../../ui/input/focus.ts'
import { type MenuItem, PopupMenu } from '../../ui/overlays/menus.tsx'
import { isTouchForm } from '../../ui/state/device.ts'
import { editStore, endEdit } from '../../ui/state/editing.ts'
import { Boundary } from '../../ui/boundary.tsx'
import { daysOnInsert } from '../pads/page-in-front.ts'
import { usePaperView } from '../frame/page-context.ts'
import { insertKindRow } from './kinds/table.ts'
import { INSERT_LAYERS } from './layers.tsx'
import { forgetInsertId, useInsertPageId } from './lookup.ts'
import { openInsertMenu } from './menu.ts'
import type { InsertPaper, InsertProps, ShownInsert } from './shown-insert.ts'
import { insertEditKey } from '../../store/edit-keys.ts'

/**
 * Being `interactive` is not enough to make a page live: `useShownInsert` also asks that the
 * surrounding paper view is in its live mode.
 */
export interface InsertPageHostProps {
  readonly entry: PlanPage
  /** The day that the page stands by. */
  readonly day: DayKey
  readonly interactive: boolean
}

/**
 * Page id and book id are read out here, one component above `Host`, because they must be known
 * before its key can be built. A change of book, page or part therefore drops the open menu, the
 * sheet's ref and the memory of having been stored.
 */
export function InsertPageHost(props: InsertPageHostProps) {
  const pageId = useInsertPageId(props.entry)
  const bookId = usePlannerStore((planner) => planner.dataOf) ?? ''
  // The first letter mounts nothing anew; another page in this place shares nothing with this one.
  return <Host key={`${bookId} ${pageId} ${props.entry.part}`} {...props} pageId={pageId} bookId={bookId} />
}

interface HostProps extends InsertPageHostProps {
  readonly pageId: string
  readonly bookId: string
}

interface OpenMenu {
  readonly x: number
  readonly y: number
  readonly items: readonly MenuItem[]
}

/**
 * One `page` object goes from here to the effects, the event handlers, the kind and the layers. It
 * keeps its identity while nothing it is built from changes, so opening or closing the menu draws
 * this component again without drawing the layers.
 */
function Host(props: HostProps) {
  const sheet = useRef<HTMLDivElement>(null)
  const [menu, setMenu] = useState<OpenMenu | null>(null)
  const page = useShownInsert(props, sheet, setMenu)
  const { entry, pageId, live } = page

  useStoredPage(page)
  // A live page calls `hold` of its kind first and then of the layers that are on, and keeps their
  // answers for the cleanup. Both a hold and its release may be absent. The effect depends on the
  // whole `page`, so a new object, for instance after a changed setting, releases everything and
  // holds it again with the new values.
  useEffect(() => {
    if (!page.live) return
    const releases = [page.kind, ...layersOf(page)].map(({ hold }) => hold?.(page))
    return () => releases.forEach((release) => release?.())
  }, [page])

  /** Menus and sheets that a layer opens lie elsewhere in the document, but their events pass by here. */
  const isOnPage = (event: MouseEvent) => live && event.currentTarget.contains(event.target as Node)
  // While files are still being dragged the browser tells just their types, not the files, so the
  // test is for the entry 'Files'. A kind without `drop` leaves the event alone.
  const takesFiles = (event: DragEvent) =>
    isOnPage(event) && page.kind.drop && event.dataTransfer.types.includes('Files')
  return (
    <>
      <div
        ref={sheet}
        role="group"
        aria-label={page.kind.spokenName?.(page) ?? insertA11yName(entry, page.weekStart)}
        data-insert-page={pageId}
        data-insert-kind={entry.kind}
        data-insert-at={entry.at}
        data-insert-part={page.part}
        data-insert-look={page.form.look}
        style={{ position: 'absolute', inset: 0 }}
        onContextMenu={(event) => {
          // A press that a layer has already answered arrives with its default prevented, as
          // `openMenu` does it, and gets no second menu. Text fields keep the menu of the browser.
          if (isOnPage(event) && !event.defaultPrevented && !isEditableTarget(event.target)) openInsertMenu(page, event)
        }}
        onDragOver={(event) => {
          if (!takesFiles(event)) return
          // A browser fires `drop` just where `dragover` was prevented.
          event.preventDefault()
          event.dataTransfer.dropEffect = 'copy'
        }}
        onDrop={(event) => {
          if (!takesFiles(event)) return
          // Otherwise the browser would open the dropped file in place of the planner; stopping
          // the event keeps handlers further out from taking the same files.
          event.preventDefault()
          event.stopPropagation()
          const { x, y } = page.pointOf(event)
          // `takesFiles` has already found `drop` on the kind, which is what the `!` relies on.
          // The point is in design units, rounded to whole ones.
          page.kind.drop!(page, [...event.dataTransfer.files], { x: Math.round(x), y: Math.round(y) })
        }}
      >
        <Layers page={page} />
      </div>
      {menu && live && <PopupMenu {...menu} dim={isTouchForm()} onClose={() => setMenu(null)} />}
    </>
  )
}

/**
 * A layer without `on` counts as on; one that has it is left out when it answers false.
 */
const layersOf = (page: ShownInsert) => INSERT_LAYERS.filter(({ on }) => on?.(page) ?? true)

/**
 * Each layer has a boundary of its own, so one that throws while drawing does not take the others
 * with it.
 */
const Layers = memo(function Layers({ page }: InsertProps) {
  return layersOf(page).map(({ name, Layer }) => (
    <Boundary key={name} name={name}>
      <Layer page={page} />
    </Boundary>
  ))
})

/**
 * Gathers everything that kinds and layers may ask of a page into one memoised object. The text of
 * the page is left out on purpose of its dependencies: were it among them, each letter would make
 * a new object and draw all layers again.
 */
function useShownInsert(
  { entry, day, interactive, pageId, bookId }: HostProps,
  sheet: RefObject<HTMLElement | null>,
  setMenu: (menu: OpenMenu) => void,
): ShownInsert {
  const planner = usePlanner()
  const live = usePaperView().mode === 'live' && interactive
  const paper = useInsertPaper(entry, day, pageId)
  const accent = useInsertAccent(entry)
  // The selector answers with a string because the store compares answers by identity: equal days
  // give an equal string and cause no drawing. `null` stands in for undefined, which JSON cannot
  // write, and is turned back below.
  const described = usePlannerStore((planner) => JSON.stringify(daysOnInsert(planner, entry) ?? null))
  const days = useMemo(() => (JSON.parse(described) as InsertDays | null) ?? undefined, [described])

  return useMemo((): ShownInsert => {
    const { entry, part, look } = paper
    const kind = insertKindRow(entry.kind)
    return {
      ...paper,
      planner,
      bookId,
      kind,
      known: isInsertKind(entry.kind),
      pageId,
      pageKey: partPageKey(`i:${pageId}`, part),
      stored: entry.page !== undefined,
      days,
      form: kind.form?.(paper) ?? insertPageForm(entry.kind, look),
      accent,
      live,
      // Asked at the moment of writing, so it reads the store afresh instead of closing over its
      // data. The part is named just for the second one.
      where() {
        const { data } = planner.getState()
        // The page may have been stored since this entry was read.
        const now = findInsertPage(data, pageId) ? { ...entry, page: pageId } : entry
        return { kind: 'page', ref: requestInsertPage(data, now), pageId, days, ...(part === 2 && { part }) }
      },
      // Turns a point of the window into design units, with the scale of the width used for both
      // directions. On a sheet drawn at 1.5 times its design width, a press 150 pixels from the
      // left edge gives x = 100. A sheet of width 0 would give a scale of 0, so 1 is taken.
      pointOf({ clientX, clientY }) {
        const { left, top, width } = sheet.current!.getBoundingClientRect()
        const scale = width / PAGE_DESIGN_SIZE.daily.width || 1
        return { x: (clientX - left) / scale, y: (clientY - top) / scale }
      },
      openMenu(event, items) {
        event.preventDefault()
        event.stopPropagation()
        // The menu of a button hangs below it.
        const { left, bottom } = event.currentTarget.getBoundingClientRect()
        const below = event.type === 'click'
        // With no items no menu opens, yet the event has been stopped by then, so the menu of the
        // browser stays away too.
        if (items.length) setMenu({ x: below ? left : event.clientX, y: below ? bottom : event.clientY, items })
      },
    }
  }, [paper, planner, bookId, pageId, days, accent, live, sheet, setMenu])
}

/**
 * The day that the page is anchored to lends its theme. An anchor that names no day, or a day
 * without a theme, falls back to the default theme of the planner.
 */
export const useInsertAccent = ({ at }: PlanPage): string =>
  usePlannerStore((state) => {
    const own = dayOfInsertAnchor(at)
    return paletteColour((own ? state.day(own).theme : undefined) ?? state.data.prefs.defaultTheme).accent
  })

function useInsertPaper(entry: PlanPage, day: DayKey, pageId: string): InsertPaper {
  const weekStart = weekStartNumber(useWeekStart())
  const look = usePlannerStore((planner) => insertLookOf(planner.data, entry))
  // The selector builds a new object at each call; `useShallow` hands back the former one while
  // the values are equal, and so keeps the memo below intact. A kind must list a member in
  // `settings` to find it here, and a member that is not stored is present as undefined.
  const settings = usePlannerStore(
    useShallow((planner) => {
      const item = findInsertPage(planner.data, pageId)?.item
      return Object.fromEntries((insertKindRow(entry.kind).settings ?? []).map((name) => [name, item?.[name]]))
    }),
  )
  return useMemo(
    () => ({ entry, day, weekStart, part: entry.part ?? 1, look, settings }),
    [entry, day, weekStart, look, settings],
  )
}

/** A rule promises a deleted page again under the same id: writing must not go on there as if nothing had happened. */
function useStoredPage({ pageId, stored, live }: ShownInsert): void {
  // Remembers the state before the present one, so that a page that was stored and now is not can
  // be told from one that was merely promised. It may be updated after the comparison alone.
  // Ending the edit takes a key that begins with this page's id, so writing elsewhere goes on.
  const wasStored = useRef(stored)
  useEffect(() => {
    if (stored) forgetInsertId(pageId)
    else if (wasStored.current && live && editStore.getState().key?.startsWith(insertEditKey(pageId, ''))) endEdit()
    wasStored.current = stored
  }, [pageId, stored, live])
}
