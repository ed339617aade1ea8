// Says how far the paper is zoomed, and leads back to the whole page.
import { fitLabel, zoomLabel } from '../../core/touch/zoom.ts'
import { Icon } from '../../ui/icons/icon.tsx'
import './look.css'

interface ZoomPillProps {
  /** 1 is the whole page, at which nothing shows. */
  readonly zoom: number
  readonly centreX: number
  readonly top: number
  readonly onFit: () => void
}

export function ZoomPill({ zoom, centreX, top, onFit }: ZoomPillProps) {
  const label = zoomLabel(zoom)
  if (!label) return null
  return (
    <button
      type="button"
      className="qm-ui touch-zoom-pill"
      data-zoom-pill
      aria-label={fitLabel()}
      style={{ left: centreX, top }}
      onClick={onFit}
    >
      <span className="touch-glass">
        <Icon name={zoom > 1 ? 'collapse' : 'expand'} font={13} weight="semibold" />
        {label}
      </span>
    </button>
  )
}
