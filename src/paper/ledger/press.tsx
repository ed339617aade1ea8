// An unseen button over something that is drawn on the page.
import type { ComponentProps } from 'react'
import type { Rect } from '../../core/base/rect.ts'
import { isTouchForm } from '../../ui/state/device.ts'
import { rectStyle } from '../frame/page-drawing.tsx'
import './pages.css'

interface PressProps extends ComponentProps<'button'> {
  readonly box: Rect
  /** What it lies on; the hint follows it in the spoken name. */
  readonly name?: string | undefined
  readonly hint?: string
}

export function Press({ box, name, hint, ...passed }: PressProps) {
  return (
    <button
      type="button"
      className="ld-press"
      aria-label={[name, hint].filter(Boolean).join(' — ')}
      title={isTouchForm() ? undefined : hint}
      style={rectStyle(box)}
      {...passed}
    />
  )
}
