// The switches of the planner menus that say what fingers may do, and what is left to a stylus.
import { inkText } from '../../core/ink/texts.ts'
import { translate } from '../../core/texts/translate.ts'
import type { IconName } from '../../ui/icons/icon.tsx'
import { setPenMode, usePenInput } from '../../ui/input/pen-mode.ts'
import { paperInk, penOnlyInEffect, toggleInk, usePaperInk } from '../../ui/state/paper-tools.ts'

/**
 * `set` gets the wanted value and not a bare signal: a row drawn as checked calls `set(false)`
 * when it is chosen.
 */
const switchRow = (label: string, glyph: IconName, checked: boolean, set: (on: boolean) => void) => ({
  label,
  glyph,
  checked,
  toggle: true,
  onSelect: () => set(!checked),
})

/**
 * Reads its states through hooks, so it may be called only where React allows them, and in the
 * same order on each render.
 */
export function useHandAndPen() {
  const painting = usePenInput(({ penActive }) => penActive)
  const writing = usePaperInk(({ on }) => on)
  // Shown is what `penOnlyInEffect` makes of the whole state; the row writes the plain `penOnly`
  // field.
  const onlyPen = usePaperInk(penOnlyInEffect)
  return {
    penOnly: switchRow(translate('펜으로만 칠하기'), 'stylus', painting, (on) => setPenMode(on ? 'on' : 'off')),
    inkPen: switchRow(inkText('tool.pen'), 'stylus', writing, toggleInk),
    inkPenOnly: switchRow(inkText('set.penOnly'), 'hand', onlyPen, (penOnly) => paperInk.setState({ penOnly })),
  }
}
