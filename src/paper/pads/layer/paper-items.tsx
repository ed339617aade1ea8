// What lies on a page, in the order of its stack, and while the page is live all that can be done with it.
import { Fragment, useEffect, useLayoutEffect, useState } from 'react'
import { useShallow } from 'zustand/react/shallow'
import { pageItems } from '../../../core/pads/page-items.ts'
import { byStackOrder } from '../../../core/pads/records.ts'
import { usePlannerStore } from '../../../store/planner-store.ts'
import { useShared } from '../../../store/shared/view-state.ts'
import { PopupMenu } from '../../../ui/overlays/menus.tsx'
import { usePaperView } from '../../frame/page-context.ts'
import { useDeskPadsHidden } from '../desk-prefs.ts'
import { clearPadSelection, selectedPad, usePadSelection } from '../selection.ts'
import { recordOf } from '../writing.ts'
import { DragMarks } from './drag-marks.tsx'
import { type ItemMenuAsk, PaperDrag } from './drag.ts'
import { PaperItemMenu } from './item-menu.ts'
import { PaperPadItem } from './pad-item.tsx'
import { WeeklyMemoMark } from './page-marks.tsx'
import type { PaperItemsProps } from './paper-items-layer.tsx'
import { watchPickedKeys } from './picked-keys.ts'
import { PaperStickerItem } from './sticker-item.tsx'

export function PaperItems({ page, guests = [], live, layer }: PaperItemsProps) {
  const still = usePaperView().mode !== 'live'
  const hidden = useDeskPadsHidden() && !still
  // Items without a size of their own follow the size of the window.
  useShared(({ padFit }) => padFit)
  const bookId = usePlannerStore(({ dataOf }) => dataOf) ?? ''
  const items = usePlannerStore(useShallow(({ data }) => (hidden ? [] : pageItems(data, page))))
  const [menu, setMenu] = useState<ItemMenuAsk | null>(null)
  const [drag] = useState(() => new PaperDrag(setMenu))
  const handled = live && layer !== null
  useLayoutEffect(() => (handled ? drag.attach(layer, page) : undefined), [drag, handled, layer, page])

  const picked = usePadSelection(({ sel }) => (handled && items.some(({ id }) => id === sel?.id) ? sel : null))
  useEffect(() => (picked && layer ? watchPickedKeys(page, picked, layer) : undefined), [page, picked, layer])
  useEffect(() => {
    const selected = selectedPad()
    if (live && selected && (hidden || !recordOf(selected))) clearPadSelection()
  }, [live, hidden, items])

  if (menu && !picked) setMenu(null)

  const shared = { page, bookId, drag, live: handled }
  return (
    <>
      {!still && !hidden && <WeeklyMemoMark page={page} live={live} />}
      {[...items, ...guests].sort(byStackOrder).map((item) => {
        if ('node' in item) return <Fragment key={item.id}>{item.node}</Fragment>
        const key = `${bookId} ${item.ns} ${item.id}`
        return item.kind === 'pad' ? (
          <PaperPadItem key={key} item={item} {...shared} />
        ) : (
          <PaperStickerItem key={key} item={item} {...shared} />
        )
      })}
      {handled && <DragMarks page={page} drag={drag} />}
      {menu && picked && (
        <PopupMenu
          x={menu.x}
          y={menu.y}
          dim={menu.dim}
          items={PaperItemMenu(page, picked)}
          onClose={() => setMenu(null)}
        />
      )}
    </>
  )
}
