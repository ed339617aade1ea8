// What lies on a page, in the order of its stack, and while the page is live all that can be done with it.
import { Fragment, memo, useEffect, useLayoutEffect, useMemo, useState } from 'react'
import { useStore } from 'zustand'
import { useShallow } from 'zustand/react/shallow'
import { remembered } from '../../../core/base/produce.ts'
import { pageHasInk } from '../../../core/inserts/attachments.ts'
import { type PageItem, pageItems } from '../../../core/pads/page-items.ts'
import { byStackOrder } from '../../../core/pads/records.ts'
import type { PlannerData } from '../../../core/records/types.ts'
import { usePlannerStore } from '../../../store/planner-store.ts'
import { useShared } from '../../../store/shared/view-state.ts'
import { PopupMenu } from '../../../ui/overlays/menus.tsx'
import { usePaperView } from '../../frame/page-context.ts'
import { useInkSurfaceMark } from '../../ink/ink-layer.tsx'
import { unwrittenPlaces, useInkSession } from '../../ink/session-store.ts'
import { useHand } from '../../text/use-hand-font.ts'
import { useDeskPadsHidden } from '../desk-prefs.ts'
import { clearPadSelection, type PaperItemRef, samePad, selectedPad, usePadSelection } from '../selection.ts'
import { recordOf } from '../writing.ts'
import { DragMarks } from './drag-marks.tsx'
import { accentOfDay, dayOfItem, type ItemProps } from './item-state.ts'
import { type ItemMenuAsk, PaperDrag } from './drag.ts'
import { PaperItemMenu } from './item-menu.ts'
import { PaperPadItem } from './pad-item.tsx'
import { WeeklyMemoMark } from './page-marks.tsx'
import type { PaperItemsProps, StackedGuest } from './paper-items-layer.tsx'
import { watchPickedKeys } from './picked-keys.ts'
import { PaperStickerItem } from './sticker-item.tsx'

/**
 * One array for all calls: a new one as the default would differ on each drawing and make the
 * memoised stack draw again for nothing.
 */
const noGuests: readonly StackedGuest[] = []

export function PaperItems({ page, guests = noGuests, live, layer }: PaperItemsProps) {
  const still = usePaperView().mode !== 'live'
  // Hiding the pads counts in the live view alone; in the other modes they are drawn in spite of
  // it.
  const hidden = useDeskPadsHidden() && !still
  // Items without a size of their own follow the size of the window.
  const padFit = useShared((shared) => shared.padFit)
  const bookId = usePlannerStore(({ dataOf }) => dataOf) ?? ''
  // React asks several times for each drawing.
  // oxlint-disable-next-line react-hooks/exhaustive-deps -- the sizes follow it
  const itemsOf = useMemo(() => remembered((data: PlannerData) => pageItems(data, page)), [page, padFit])
  // A new list with the same item objects in the same order causes no new drawing. While hidden
  // the list is empty, but guests still go through the stack.
  const items = usePlannerStore(useShallow(({ data }) => (hidden ? [] : itemsOf(data))))
  const [menu, setMenu] = useState<ItemMenuAsk | null>(null)
  // The initialiser runs once, so one drag object lasts as long as the component and keeps its
  // state between drawings. It opens the menu through the setter it is given.
  const [drag] = useState(() => new PaperDrag(setMenu))
  // The layer element arrives through a ref after the first drawing, so a live page is still
  // without handling for that moment.
  const handled = live && layer !== null
  // What attach returns serves as the cleanup, so a change of page or layer lets go of the old one
  // before the new one is attached.
  useLayoutEffect(() => (handled ? drag.attach(layer, page) : undefined), [drag, handled, layer, page])

  // The selection is shared beyond this page. It counts here only when its id is among the items,
  // so the keys and the menu do not act for something that lies elsewhere.
  const picked = usePadSelection(({ sel }) => (handled && items.some(({ id }) => id === sel?.id) ? sel : null))
  useEffect(() => (picked && layer ? watchPickedKeys(page, picked, layer) : undefined), [page, picked, layer])
  // The items are in the dependencies although they are not read: a change in them is the moment
  // when the record of the selected item may have gone. A page that is not live leaves the
  // selection alone.
  useEffect(() => {
    const selected = selectedPad()
    if (live && selected && (hidden || !recordOf(selected))) clearPadSelection()
  }, [live, hidden, items])

  // Entries that came with the request win. The others are built anew on each drawing, so they
  // follow the picked item, and a menu whose item is no longer picked closes on the next line.
  // Setting state while drawing does not loop, because the menu is null on the next pass.
  const menuItems = menu && (menu.ink ?? (picked && PaperItemMenu(page, picked)))
  if (menu && !menuItems) setMenu(null)

  return (
    <>
      {!still && !hidden && <WeeklyMemoMark page={page} live={live} />}
      <Stack items={items} guests={guests} picked={picked} page={page} bookId={bookId} drag={drag} live={handled} />
      {handled && <DragMarks page={page} drag={drag} />}
      {menu && menuItems && (
        <PopupMenu x={menu.x} y={menu.y} dim={menu.dim} items={menuItems} onClose={() => setMenu(null)} />
      )}
    </>
  )
}

interface StackProps extends Pick<ItemProps<PageItem>, 'page' | 'bookId' | 'drag' | 'live'> {
  readonly items: readonly PageItem[]
  readonly guests: readonly StackedGuest[]
  readonly picked: PaperItemRef | null
}

/** Watches the handling for all of them: a crowded page would open noticeably later if each did so for itself. */
const Stack = memo(function Stack({ items, guests, picked, ...shared }: StackProps) {
  const held = useStore(shared.drag.shown, (state) => state.held)
  const hint = usePadSelection((state) => state.hint)
  // One colour for each item at the same index, which is how the stickers below find theirs.
  const accents = usePlannerStore(
    useShallow((planner) => items.map((item) => accentOfDay(planner, dayOfItem(item, shared.page)))),
  )
  // The filter keeps the item objects themselves, so the lookup by identity further down finds
  // them.
  const withInk = usePlannerStore(
    useShallow(({ data }) => items.filter(({ kind, id }) => kind === 'pad' && pageHasInk(data, `p:${id}`))),
  )
  const unwritten = useInkSession(useShallow(unwrittenPlaces))
  const inkMark = useInkSurfaceMark()
  const hand = useHand()
  const views = items.map((item, at) => {
    const { id, ns, z, t } = item
    // What is held goes to the one item it belongs to and the others get null, so the memoised
    // stickers that lie still are not drawn again with each move.
    const own = { ...shared, held: held?.item.id === id ? held : null, picked: samePad(picked, item) }
    // The same id in another book or namespace is another element and starts with fresh state.
    const key = `${shared.bookId} ${ns} ${id}`
    if (item.kind === 'pad') {
      const hasInk = withInk.includes(item)
      // Ink that is not yet written to the data counts as inked, but not as having ink.
      const ink = { hasInk, inked: hasInk || unwritten.includes(`p:${id}`), inkMark }
      return { id, z, t, node: <PaperPadItem key={key} item={item} {...own} {...ink} hand={hand} /> }
    }
    const says = own.picked && hint?.id === id ? hint.text : null
    return { id, z, t, node: <PaperStickerItem key={key} item={item} {...own} accent={accents[at]!} hint={says} /> }
  })
  const others = guests.map((guest) => ({ ...guest, node: <Fragment key={guest.id}>{guest.node}</Fragment> }))
  // Pads, stickers and guests are sorted as one list, in a new array that leaves the given ones as
  // they were. The keys let React move an element that changes its place instead of building it
  // again.
  return [...views, ...others].sort(byStackOrder).map(({ node }) => node)
})
