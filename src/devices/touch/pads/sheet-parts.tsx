// What the two sheets of pads share.
import { padLookColors } from '../../../core/art/look-facts.ts'
import { GlassButton } from '../../../ui/controls/buttons.tsx'
import { useSheetContext } from '../../../ui/overlays/sheet.tsx'

/**
 * Gives the sheets of pads a closing button and a colour swatch. The button takes its close action
 * from the sheet context, so it must be drawn inside a sheet.
 */
export const SheetEndButton = ({ label }: { label: string }) => (
  <GlassButton strong onClick={useSheetContext().close}>
    {label}
  </GlassButton>
)

export const PadSwatch = ({ look }: { look: string | null }) => (
  <i className="tp-swatch" style={{ backgroundColor: padLookColors(look).bg }} />
)
