// The editors of repeats and D-days wear the colour of their day or planner, in the flat look or in that of the touch forms.
import type { CSSProperties } from 'react'
import { isTouchForm } from '../../ui/state/device.ts'
import '../../ui/controls/fields.css'
import './repeats.css'

/** For the element that holds such an editor. */
export const inAccent = (accent: string, className: string) => ({
  className: `rp-look ${isTouchForm() ? 'touch' : ''} ${className}`,
  style: { '--accent': accent } as CSSProperties,
})

export const fieldLook = (): string => `qm-ui ${isTouchForm() ? 'qm-field' : 'kit-field'}`
