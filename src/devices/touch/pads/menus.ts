// The rows of a desk pad's menu, and of the menu of the bare desk.
import { createStore } from 'zustand/vanilla'
import { padLookColors, padLookName } from '../../../core/art/look-facts.ts'
import type { Point } from '../../../core/base/rect.ts'
import { inkText } from '../../../core/ink/texts.ts'
import { memoText } from '../../../core/pads/desk/memo-texts.ts'
import { PAD_SIZES } from '../../../core/pads/geometry.ts'
import { BASE_PAD_LOOKS } from '../../../core/pads/looks.ts'
import { normalizePad } from '../../../core/pads/records.ts'
import { sideText } from '../../../core/pads/side-texts.ts'
import { TEXT_SIZES } from '../../../core/pads/text-region.ts'
import { padText } from '../../../core/pads/texts.ts'
import { taskLineCount } from '../../../core/pads/to-tasks.ts'
import { fitLabel, ZOOM_FLOOR } from '../../../core/touch/zoom.ts'
import { markLongPressPointer } from '../../../paper/gestures/long-press.ts'
import {
  copyPadText,
  removeItem,
  setPadFold,
  setPadLook,
  setPadSize,
  setPadTextSize,
} from '../../../paper/pads/changing.ts'
import { touchDesk } from '../../../paper/pads/desk-link.ts'
import { openAllPadsSheet } from '../../../paper/pads/desk/all-pads-store.ts'
import { padPaperNow } from '../../../paper/pads/page-in-front.ts'
import type { PaperItemRef } from '../../../paper/pads/selection.ts'
import { askToTasks } from '../../../paper/pads/to-tasks.ts'
import { recordOf } from '../../../paper/pads/writing.ts'
import { longPressEvents } from '../../../ui/input/events.ts'
import type { MenuAction, MenuItem } from '../../../ui/overlays/menus.tsx'
import { submenu } from '../../../ui/overlays/submenu.ts'
import { onDesk, type ShownTouchDesk } from './desk.ts'
import { hasDayZone, sendToZone, stickDeskPadOnPage } from './moves.ts'
import { newTouchPadAt, takesNewPadAt } from './new-pads.ts'

/**
 * Makes the rows for two menus and keeps the one that is open in deskMenuStore. deskPadMenu reads
 * the pad's record once, when the menu is built, and each row closes over the pad's reference and
 * calls the function that changes, moves or removes it. emptyDeskMenu instead picks its rows by
 * the pressed point and the zoom. openDeskMenu puts finished rows into the store and closeDeskMenu
 * empties it, so ticks and disabled rows show the state at opening and do not follow later
 * changes.
 */
export const PLAIN_LOOKS = BASE_PAD_LOOKS.filter(({ paper }) => paper !== undefined).map(({ id }) => id)

/**
 * A pad whose record is gone is read as an empty one, so the rows can still be built from what
 * normalizePad makes of it.
 */
export function deskPadMenu(pad: PaperItemRef): MenuItem[] {
  const read = normalizePad(recordOf(pad) ?? {})
  const toDay = touchDesk().tablet ? memoText('pad.moveToMemo') : sideText('menu.toBottom')
  const looks = PLAIN_LOOKS.map((look) => ({
    label: padLookName(look),
    swatch: padLookColors(look).bg,
    checked: read.look === look,
    onSelect: () => setPadLook(pad, look),
  }))
  const sizes = PAD_SIZES.map((sz) => ({
    label: padText(`size.${sz}`),
    checked: read.sz === sz,
    onSelect: () => setPadSize(pad, sz),
  }))
  // A pad without a text size of its own counts as 'm', so that row is ticked and not none.
  const letters = TEXT_SIZES.map((size) => ({
    label: inkText(`textSize.${size}`),
    checked: (read.tsz ?? 'm') === size,
    onSelect: () => setPadTextSize(pad, size),
  }))
  // The fold row writes the opposite of the value read at opening, so its label and its effect
  // agree. A pinned pad is offered the day, and a pad of a day is offered the pin; the day row is
  // disabled while the page in front has no day zone.
  return [
    { label: padText('menu.toTasks'), disabled: taskLineCount(read.text) === 0, onSelect: () => askToTasks(pad) },
    submenu(padText('menu.color'), looks),
    submenu(padText('menu.size'), sizes),
    submenu(inkText('textSize'), letters),
    { label: padText(read.fold ? 'menu.unfold' : 'menu.fold'), onSelect: () => setPadFold(pad, !read.fold) },
    read.at === 'pin'
      ? { label: toDay, disabled: !hasDayZone(), onSelect: () => sendToZone(pad, 'bottom') }
      : { label: sideText('menu.toTop'), onSelect: () => sendToZone(pad, 'top') },
    { label: sideText('menu.toPaper'), disabled: padPaperNow() === null, onSelect: () => stickDeskPadOnPage(pad) },
    { kind: 'separator' },
    { label: padText('menu.copyText'), disabled: !read.text.trim(), onSelect: () => void copyPadText(pad) },
    { label: padText('menu.delete'), danger: true, onSelect: () => removeItem(pad) },
  ]
}

/**
 * The point is in screen pixels. On a phone only what lies left of the frame's origin counts as
 * beside the page; on a tablet the whole desk does, and takesNewPadAt alone decides. The row for a
 * new pad hands on the same point, which newTouchPadAt judges again when it is chosen.
 */
export function emptyDeskMenu({ model, surface }: ShownTouchDesk, point: Point): MenuItem[] {
  const isBeside = model.device === 'tablet' || onDesk(point).x < model.frame.origin.x
  const takesPads = isBeside && takesNewPadAt(model, point)
  const rows: (MenuAction | false)[] = [
    takesPads && { label: padText('touch.stickHereMenu'), icon: 'noteText', onSelect: () => newTouchPadAt(point) },
    { label: padText('allPads'), icon: 'squareStack', onSelect: openAllPadsSheet },
    model.z < ZOOM_FLOOR.deskBelow && { label: fitLabel(), icon: 'expand', onSelect: surface.fit },
  ]
  // Only false is dropped, so the condition before each row must be a real boolean; a 0 or an
  // empty string would stay in the list as a row.
  return rows.filter((row) => row !== false)
}

/** Either of the two; one at a time. */
export const deskMenuStore = createStore<{ readonly menu: (Point & { readonly items: MenuItem[] }) | null }>(() => ({
  menu: null,
}))

export const closeDeskMenu = (): void => deskMenuStore.setState({ menu: null })

/** For a finger that is still down: its lifting presses nothing, and the page lets go of it. */
export function openDeskMenu(down: PointerEvent, items: MenuItem[]): void {
  const { clientX, clientY, pointerType, pointerId, target } = down
  // A mouse pointer is not marked, so only touch and pen presses are treated as long presses that
  // are still held.
  if (pointerType !== 'mouse') markLongPressPointer(pointerId)
  longPressEvents.emit({ clientX, clientY, pointerType, target })
  // The menu stands at the screen point where the press began, and replaces whatever menu the
  // store held.
  deskMenuStore.setState({ menu: { x: clientX, y: clientY, items } })
}
