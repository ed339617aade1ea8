// The colour of the day, or of all days, and the popover in which it is chosen.
import { useState } from 'react'
import type { Rect } from '../../../core/base/rect.ts'
import { paletteColourName } from '../../../core/page/colours.ts'
import { translate } from '../../../core/texts/translate.ts'
import { barAtBottom } from '../../../core/touch/bar-placement.ts'
import { DayColourPicker } from '../../../paper/tools/day-colour-picker.tsx'
import { useDayColor } from '../../../paper/tools/day-colour.ts'
import { rectOf } from '../../../paper/tools/open-date-menu.ts'
import { hapticFeedback } from '../../../ui/input/haptics.ts'
import { PopoverMenu } from '../../../ui/overlays/popover-menu.tsx'
import { useToolBarPlace } from '../../touch/bar-place.ts'
import { ConceptDot } from '../../touch/tool-art.tsx'

/**
 * One state drives both the button and its popover: the rectangle measured at the tap places the
 * popover, and null means closed. The rectangle is not measured again while the popover is open.
 */
export function ColourConceptButton() {
  const { title, current, disabled } = useDayColor()
  // The popover opens away from the bar's edge of the screen: upwards from a bar at the bottom,
  // otherwise downwards.
  const placement = barAtBottom(useToolBarPlace()) ? 'above' : 'below'
  const [anchor, setAnchor] = useState<Rect | null>(null)
  // Closes the popover as soon as the colour can no longer be chosen. React allows setting state
  // while drawing only under a condition that then stops holding, which the test of `anchor`
  // ensures. Clearing it, rather than just hiding the popover, also keeps it from springing open
  // again once the button is enabled.
  if (disabled && anchor) setAnchor(null)
  return (
    <>
      <button
        type="button"
        className="qm-ui ph-ib ph-concept-btn ph-press"
        data-concept={current}
        aria-label={`${title}: ${paletteColourName(current)}`}
        aria-haspopup="dialog"
        aria-expanded={anchor !== null}
        disabled={disabled}
        onClick={({ currentTarget }) => {
          // Felt at the tap itself, before the popover is drawn.
          hapticFeedback.tap()
          setAnchor(rectOf(currentTarget))
        }}
      >
        <ConceptDot concept={current} size={17} />
      </button>
      {anchor && (
        <PopoverMenu
          kind="popover"
          tail
          gap={2}
          anchor={anchor}
          placement={placement}
          label={translate('컬러')}
          onClose={() => setAnchor(null)}
        >
          <DayColourPicker />
        </PopoverMenu>
      )}
    </>
  )
}
