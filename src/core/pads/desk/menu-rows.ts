// The menu of a pad on the desktop.
import { basePadList } from '../../art/base-pack.ts'
import { packItemName, packRefOf } from '../../art/lookup.ts'
import { inkText } from '../../ink/texts.ts'
import { alignOf } from '../../lettering/ruled-text.ts'
import { PAD_SIZES, type PadSize } from '../geometry.ts'
import type { PadView } from '../records.ts'
import { sideText } from '../side-texts.ts'
import { TEXT_SIZES, type TextSize } from '../text-region.ts'
import { padText } from '../texts.ts'
import { taskLineCount } from '../to-tasks.ts'

/** What the planner window does to a pad. */
export type PadChange =
  | { readonly a: 'look'; readonly look: string }
  | { readonly a: 'size'; readonly sz: PadSize }
  | { readonly a: 'align'; readonly al: 'l' | 'c' | 'r' }
  | { readonly a: 'textSize'; readonly ts: TextSize }
  | { readonly a: 'fold'; readonly on: boolean }
  | { readonly a: 'toPaper' | 'delete' }

/**
 * Adds to the changes of the pad those commands that are not a `PadChange`, so code that takes
 * only changes can't be handed a `collapse` or `copyText`.
 */
export type PadMenuAct =
  | PadChange
  | { readonly a: 'collapse' }
  | { readonly a: 'toTasks' | 'copyText' | 'toTop' | 'toBottom' }

/**
 * A row is a separator, a submenu with `rows`, or a command with `act`. No row has both `rows` and
 * `act`, which is how the last two are told apart.
 */
export type PadMenuRow =
  | 'separator'
  | { readonly label: string; readonly rows: readonly PadMenuRow[] }
  | { readonly label: string; readonly act: PadMenuAct; readonly disabled?: boolean; readonly checked?: boolean }

/**
 * What the menu must know but can't read from the pad itself; the caller supplies it.
 */
export interface PadMenuFacts {
  readonly paperShown: boolean
  readonly noTasks: boolean
  readonly hasBottom: boolean
  readonly collapsed: boolean
}

export const collapseRow = (collapsed: boolean): PadMenuRow => ({
  label: sideText(collapsed ? 'menu.expand' : 'menu.collapse'),
  act: { a: 'collapse' },
})

/**
 * Builds the whole menu as plain data from the pad's present state. Choosing a row yields its
 * `act` and changes nothing here, so the rows must be built anew once the pad or the facts change.
 */
export function sidePadMenuRows(pad: PadView, facts: PadMenuFacts): PadMenuRow[] {
  const choice = (label: string, checked: boolean, act: PadChange): PadMenuRow => ({ label, checked, act })
  const looks = basePadList.map((item) => {
    const look = packRefOf(item)
    // Compared by pack reference, so a pad whose look is not in the base list has no checked row.
    return choice(packItemName(item), pad.look === look, { a: 'look', look })
  })
  // The label key is put together from the size, so each entry of `PAD_SIZES` needs a matching
  // `size.` text.
  const sizes = PAD_SIZES.map((sz) => choice(padText(`size.${sz}`), pad.sz === sz, { a: 'size', sz }))
  const aligns = (['l', 'c', 'r'] as const).map((al) =>
    choice(inkText(`align.${al}`), alignOf(pad.al) === al, { a: 'align', al }),
  )
  // A pad that stores no text size counts as `m`; without this fallback none of the rows would be
  // checked.
  const letters = TEXT_SIZES.map((ts) =>
    choice(inkText(`textSize.${ts}`), (pad.tsz ?? 'm') === ts, { a: 'textSize', ts }),
  )
  // `fold` carries the state to reach, not a toggle: a folded pad offers unfolding with `on:
  // false`. Only one of `toBottom` and `toTop` appears, depending on whether the pad is pinned.
  // Commands that can't work now stay in place but disabled, such as copying from a pad without
  // text.
  return [
    { label: padText('menu.toTasks'), act: { a: 'toTasks' }, disabled: facts.noTasks || taskLineCount(pad.text) === 0 },
    'separator',
    { label: padText('menu.color'), rows: looks },
    { label: padText('menu.size'), rows: sizes },
    { label: inkText('align'), rows: aligns },
    { label: inkText('textSize'), rows: letters },
    { label: padText(pad.fold ? 'menu.unfold' : 'menu.fold'), act: { a: 'fold', on: !pad.fold } },
    'separator',
    pad.at === 'pin'
      ? { label: sideText('menu.toBottom'), act: { a: 'toBottom' }, disabled: !facts.hasBottom }
      : { label: sideText('menu.toTop'), act: { a: 'toTop' } },
    { label: sideText('menu.toPaper'), act: { a: 'toPaper' }, disabled: !facts.paperShown },
    'separator',
    { label: padText('menu.copyText'), act: { a: 'copyText' }, disabled: !pad.text },
    { label: padText('menu.delete'), act: { a: 'delete' } },
    'separator',
    collapseRow(facts.collapsed),
  ]
}
