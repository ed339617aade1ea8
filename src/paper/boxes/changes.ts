// What can be done with a picked text box, by keys and from its menu.
import { moveTextBox, resizeTextBox, textBoxRuling } from '../../core/boxes/placing.ts'
import { inkText } from '../../core/ink/texts.ts'
import type { TextBoxPlace } from '../../core/inserts/attachments.ts'
import { type TextBoxEntry, textBoxesOn } from '../../core/inserts/text-boxes.ts'
import type { MenuItem } from '../../ui/overlays/menus.tsx'
import { beginEdit, endEditIf } from '../../ui/state/editing.ts'
import { NUDGE_STEP, nudgeOf } from '../gestures/picked.ts'
import type { ShownInsert } from '../inserts/shown-insert.ts'
import { pickTextBox, wboxKey } from './state.ts'

/**
 * Asks `where()` at each call, so a write goes by the answer of that moment and not by one kept
 * from an earlier drawing.
 */
export function targetOn({ where, part }: ShownInsert) {
  const { ref, pageId, days } = where()
  return { page: ref, pageId, part, days }
}

/**
 * Nothing is written when the place comes out as it was, for example when a nudge is stopped at an
 * edge. The record is looked up under `read.page`, the page that the box itself names.
 */
export function placeBox(page: ShownInsert, { id, read }: TextBoxEntry, to: TextBoxPlace, how: 'move' | 'size'): void {
  if ((['x', 'y', 'w', 'ln', 'fs'] as const).some((name) => to[name] !== read[name]))
    page.planner.boxesAndInk.placeBox(page.bookId, read.page, id, to, how, targetOn(page))
}

const resize = (page: ShownInsert, box: TextBoxEntry, by: 1 | -1) =>
  placeBox(page, box, resizeTextBox(page.form, box.read, by), 'size')

/**
 * An edit of this very box ends before its record goes, and the pick is let go after it, so
 * neither is left pointing at a box that is gone.
 */
function remove({ planner, bookId, pageKey }: ShownInsert, { id, read }: TextBoxEntry): void {
  endEditIf(wboxKey(id))
  planner.boxesAndInk.removeBox(bookId, read.page, id)
  pickTextBox(pageKey, null)
}

export function textBoxMenu(page: ShownInsert, box: TextBoxEntry): MenuItem[] {
  const { planner, bookId } = page
  const pageId = box.read.page
  const aligns = (['l', 'c', 'r'] as const).map((align) => ({
    label: inkText(`align.${align}`),
    checked: box.read.al === align,
    onSelect: () => void planner.boxesAndInk.alignBox(bookId, pageId, box.id, align),
  }))
  // 1 brings the box forward and -1 sends it back.
  const order = (by: 1 | -1) => () => void planner.boxesAndInk.orderBox(bookId, pageId, box.id, by)
  return [
    { kind: 'submenu', nest: true, label: inkText('align'), items: aligns },
    { label: inkText('bigger'), onSelect: () => resize(page, box, 1) },
    { label: inkText('smaller'), onSelect: () => resize(page, box, -1) },
    { kind: 'separator' },
    { label: inkText('front'), onSelect: order(1) },
    { label: inkText('back'), onSelect: order(-1) },
    { kind: 'separator' },
    { label: inkText('boxDelete'), danger: true, onSelect: () => remove(page, box) },
  ]
}

/** False for a key that means nothing to a box. */
export function handleBoxKey(page: ShownInsert, box: TextBoxEntry, event: KeyboardEvent): boolean {
  const { key, shiftKey } = event
  const nudge = nudgeOf(event)
  if (nudge) {
    const { ruling, step } = textBoxRuling(page.form, box.read)
    // On squares both directions go by a whole square. On rows only up and down follow the step,
    // and sideways goes by NUDGE_STEP, which free paper uses for both.
    const [across, down] = [ruling === 'grid' ? step! : NUDGE_STEP, step ?? NUDGE_STEP]
    placeBox(page, box, moveTextBox(page.form, box.read, nudge[0] * across, nudge[1] * down), 'move')
  } else if (key === '[' || key === ']') resize(page, box, key === ']' ? 1 : -1)
  else if (key === 'Delete' || key === 'Backspace') remove(page, box)
  else if (key === 'Enter') beginEdit(wboxKey(box.id))
  else if (key === 'Tab') {
    // Reading order: from the top down, and from left to right at the same height. The filter has
    // already made a new list, so sorting it in place leaves the planner's alone.
    const drawn = textBoxesOn(page.planner.getState().data, page.pageId, page.part, page.days)
      .filter(({ read }) => read.drawn)
      .sort((a, b) => a.read.y - b.read.y || a.read.x - b.read.x)
    const next = drawn.findIndex(({ id }) => id === box.id) + (shiftKey ? -1 : 1)
    // Goes round at both ends. With three boxes, 2 + 1 gives 3 % 3 = 0, the first, and 0 - 1 stays
    // -1, which `at` reads as the last. An empty list gives undefined, and so no pick.
    pickTextBox(page.pageKey, drawn.at(next % drawn.length)?.id ?? null)
  } else return false
  return true
}
