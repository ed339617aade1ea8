// How large the wizard is in a window, and what is left for a step.
import type { Size } from '../../../core/base/rect.ts'
import type { DeviceKind, Edges } from '../../../ui/state/device.ts'

const SIDE_WIDTH = 300
const STEP_PADDING = 56
/** The cover editor needs this much to stand beside the side panel. */
const EDITOR_WIDTH = 760

export interface WizardPlace {
  readonly device: DeviceKind
  readonly ownWindow: boolean
  readonly window: Size
  readonly insets: Edges
  readonly onCover: boolean
}

export function wizardLayout({ device, ownWindow, window, insets, onCover }: WizardPlace) {
  const phone = device === 'phone'
  const fills = phone || ownWindow
  const margin = device === 'tablet' ? 32 : 40
  const across = window.width - insets.left - insets.right
  const down = window.height - insets.top - insets.bottom
  const width = fills ? across : Math.min(1180, across - margin)
  const height = fills ? window.height : Math.min(device === 'tablet' ? 860 : 820, down - margin)
  const editorFits = device !== 'tablet' && width - SIDE_WIDTH - STEP_PADDING >= EDITOR_WIDTH
  const side = !phone && width >= 860 && (!onCover || editorFits)
  const room = {
    phone,
    width: width - (side ? SIDE_WIDTH : 0) - (phone ? 32 : STEP_PADDING),
    height: height - (phone ? 330 : 400),
  }
  return { width, height, side, room }
}
