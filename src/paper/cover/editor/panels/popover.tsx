// A small panel beside a button of the cover editor.
import type { ReactNode } from 'react'
import type { Rect } from '../../../../core/base/rect.ts'
import { cycleTab } from '../../../../ui/input/focus.ts'
import { LAYERS } from '../../../../ui/look/layers.ts'
import {
  Catcher,
  safeInsets,
  useEscape,
  useFocusReturn,
  usePlacement,
  windowRoom,
} from '../../../../ui/overlays/floating.tsx'
import { type Placement, placeBeside } from '../../../../ui/overlays/place.ts'

/**
 * Shows its children in a floating dialog beside an anchor rectangle, centred along it with a gap
 * of 8. The placement is worked out from the panel's measured size, the window's room and the safe
 * insets. Escape and the Catcher's away event both call onClose, so the parent owns whether the
 * panel is open and has to stop rendering it.
 */
interface EditorPopoverProps {
  readonly label: string
  readonly anchor: Rect
  readonly placement: Placement
  readonly className: string
  readonly onClose: () => void
  readonly children: ReactNode
}

export function EditorPopover({ label, anchor, placement, className, onClose, children }: EditorPopoverProps) {
  const { ref, style } = usePlacement((size) =>
    placeBeside(anchor, size, { placement, align: 'center', gap: 8 }, windowRoom(), safeInsets()),
  )
  useEscape(onClose)
  // Focus goes to the first descendant that carries a tabindex, or else to the panel itself, which
  // can take it because of its tabIndex of -1.
  useFocusReturn(ref, () => ref.current?.querySelector<HTMLElement>('[tabindex]') ?? ref.current)
  return (
    <Catcher onAway={onClose}>
      <div
        ref={ref}
        className={`qm-float ce-pop ${className}`}
        role="dialog"
        aria-label={label}
        tabIndex={-1}
        data-ce-pop=""
        style={{ ...style, zIndex: LAYERS.menu + 1 }}
        onKeyDown={(event) => cycleTab(event.nativeEvent, event.currentTarget)}
      >
        {children}
      </div>
    </Catcher>
  )
}
