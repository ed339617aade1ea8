// The rows of the menu of a pad or sticker on the paper. Each is one undo step.
import { basePadList } from '../../../core/art/base-pack.ts'
import { padLookColors } from '../../../core/art/look-facts.ts'
import { packItemName, packRefOf } from '../../../core/art/lookup.ts'
import { inkText } from '../../../core/ink/texts.ts'
import { alignOf } from '../../../core/lettering/ruled-text.ts'
import { PAD_SIZES } from '../../../core/pads/geometry.ts'
import { backZ, frontZ, type PadPageItem } from '../../../core/pads/page-items.ts'
import type { PaperPage } from '../../../core/pads/paper-page.ts'
import { paperPadText } from '../../../core/pads/paper-texts.ts'
import type { DecoView, PadView } from '../../../core/pads/records.ts'
import { sideText } from '../../../core/pads/side-texts.ts'
import { TEXT_SIZES } from '../../../core/pads/text-region.ts'
import { padText } from '../../../core/pads/texts.ts'
import { taskLineCount } from '../../../core/pads/to-tasks.ts'
import type { MenuItem } from '../../../ui/overlays/menus.tsx'
import { submenu } from '../../../ui/overlays/submenu.ts'
import { isTouchForm } from '../../../ui/state/device.ts'
import {
  copyPadText,
  removeItem,
  setDecoAngle,
  setDecoScale,
  setPadAlign,
  setPadFold,
  setPadLook,
  setPadSize,
  setPadTextSize,
} from '../changing.ts'
import { deskLink, touchDesk } from '../desk-link.ts'
import { bringToFront, detachToDesk, sendToBack } from '../moving.ts'
import type { PaperItemRef } from '../selection.ts'
import { drawnOf, duplicateDeco, stackOn } from '../sticking.ts'
import { askToTasks } from '../to-tasks.ts'

/**
 * Per cent of the usual size, each with the name of its row. A sticker scaled by its handle to,
 * say, 120 matches none of them, so no row is checked.
 */
export const STICKER_SIZES = [
  [75, 'stickerSize.s'],
  [100, 'stickerSize.m'],
  [150, 'stickerSize.l'],
] as const
/**
 * Degrees for one choice of a turn row, added to the angle that the menu was built with.
 */
const TURN_STEP = 15

const separator: MenuItem = { kind: 'separator' }
/** Empty when the item is gone. */
export function PaperItemMenu(page: PaperPage, ref: PaperItemRef): MenuItem[] {
  // Read once, when the menu is built: the rows show this item's values, while their actions go by
  // `ref`.
  const item = drawnOf(page, ref)
  if (!item) return []
  const stack = stackOn(page)
  // A row is disabled when `frontZ` or `backZ` gives null, that is, when there is no new z to
  // give.
  const order: MenuItem[] = [
    { label: padText('menu.front'), disabled: frontZ(stack, ref.id) === null, onSelect: () => bringToFront(page, ref) },
    { label: padText('menu.back'), disabled: backZ(stack, ref.id) === null, onSelect: () => sendToBack(page, ref) },
  ]
  const remove: MenuItem = { label: padText('menu.delete'), danger: true, onSelect: () => removeItem(ref) }
  if (item.kind === 'deco') return [...stickerRows(page, ref, item.read), separator, ...order, separator, remove]

  // From here on it is a pad, as stickers have returned. One with `box` set gets the rows for its
  // words but none for colour, size or fold.
  const { read } = item
  return [
    { label: padText('menu.toTasks'), disabled: taskLineCount(read.text) === 0, onSelect: () => askToTasks(ref) },
    separator,
    ...(item.box ? wordRows(ref, read) : [...paperRows(ref, read), ...wordRows(ref, read), foldRow(ref, read)]),
    separator,
    ...takeOffRows(page, ref, item),
    ...order,
    separator,
    { label: padText('menu.copyText'), disabled: !read.text, onSelect: () => void copyPadText(ref) },
    remove,
  ]
}

function stickerRows(page: PaperPage, ref: PaperItemRef, { s, r }: DecoView): MenuItem[] {
  const sizes = STICKER_SIZES.map(([percent, name]) => ({
    label: padText(name),
    checked: s === percent,
    onSelect: () => setDecoScale(ref, percent),
  }))
  // Left and right start from `r` as it was when the menu opened: 30 becomes 15 or 45. At 0 the
  // left row passes -15 to `setDecoAngle`.
  return [
    submenu(padText('menu.size'), sizes),
    submenu(padText('menu.rotate'), [
      { label: padText('rotate.zero'), checked: r === 0, onSelect: () => setDecoAngle(ref, 0) },
      { label: padText('rotate.left'), onSelect: () => setDecoAngle(ref, r - TURN_STEP) },
      { label: padText('rotate.right'), onSelect: () => setDecoAngle(ref, r + TURN_STEP) },
    ]),
    { label: padText('menu.duplicate'), onSelect: () => duplicateDeco(page, ref) },
  ]
}

/**
 * Each look is compared by its pack reference, the same form that is stored, so a look from
 * outside the base pack leaves every colour unchecked.
 */
function paperRows(ref: PaperItemRef, read: PadView): MenuItem[] {
  const looks = basePadList.map((item) => {
    const look = packRefOf(item)
    const onSelect = () => setPadLook(ref, look)
    return { label: packItemName(item), swatch: padLookColors(look).bg, checked: read.look === look, onSelect }
  })
  const sizes = PAD_SIZES.map((sz) => ({
    label: padText(`size.${sz}`),
    checked: read.sz === sz,
    onSelect: () => setPadSize(ref, sz),
  }))
  return [submenu(padText('menu.color'), looks), submenu(padText('menu.size'), sizes)]
}

function wordRows(ref: PaperItemRef, { al, tsz }: PadView): MenuItem[] {
  // The const assertion keeps the three letters as literal types, which the text key built from
  // them needs.
  const aligns = (['l', 'c', 'r'] as const).map((align) => ({
    label: inkText(`align.${align}`),
    checked: alignOf(al) === align,
    onSelect: () => setPadAlign(ref, align),
  }))
  // `tsz` may be unset and then counts as 'm', so that row is checked on a pad whose text size was
  // never chosen.
  const sizes = TEXT_SIZES.map((size) => ({
    label: inkText(`textSize.${size}`),
    checked: (tsz ?? 'm') === size,
    onSelect: () => setPadTextSize(ref, size),
  }))
  return [submenu(inkText('align'), aligns), submenu(inkText('textSize'), sizes)]
}

/**
 * The label names the change, not the state: a folded pad offers to unfold.
 */
const foldRow = (ref: PaperItemRef, { fold }: PadView): MenuItem => ({
  label: padText(fold ? 'menu.unfold' : 'menu.fold'),
  onSelect: () => setPadFold(ref, !fold),
})

/** Only where something beside the paper would show the pad. */
function takeOffRows(page: PaperPage, ref: PaperItemRef, { box, day }: PadPageItem): MenuItem[] {
  const { tablet } = touchDesk()
  // No row for a pad with `box` set, nor where there is neither a desk link nor a touch form, nor
  // on the weekly page of a tablet.
  if (box || !(deskLink() || isTouchForm()) || (tablet && page.kind === 'weekly')) return []
  const label = tablet ? paperPadText('detach.menuMemo') : sideText('menu.toSide')
  // A pad that belongs to no day keeps the row, but it cannot be chosen.
  return [{ label, disabled: day === null, onSelect: () => void detachToDesk(ref) }]
}
