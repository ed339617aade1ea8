// Panels that open beside what was pressed.
import type { ReactNode } from 'react'
import { LAYERS } from '../look/layers.ts'
import { useDeviceKind } from '../state/device.ts'
import {
  Catcher,
  keepKeysInside,
  safeInsets,
  useClosedByResize,
  useClosedWithPage,
  useEscape,
  useFocusReturn,
  usePlacement,
  windowRoom,
  isWriting,
} from './floating.tsx'
import { placeBeside, type Placement } from './place.ts'
import type { Rect } from '../../core/base/rect.ts'
import { firstField, Sheet } from './sheet.tsx'

interface PopoverProps {
  /** What the popover belongs to, in window pixels. */
  anchor: Rect
  width: number
  label?: string
  placement?: Placement
  /** A press beside it, and Escape. */
  onClose: () => void
  /** A form takes what it holds before it is closed by a press beside it, a pull or the way back. False keeps it open. */
  onLeave?: () => boolean
  /** Asked first at Escape; true when the panel went one step back and stays open. */
  backStep?: () => boolean
  /** When the window changes its size or is locked; a press beside it means the same without it. */
  onAway?: () => void
  /** Shown while something is hovered: it takes no focus, and the window beside it stays in use. */
  passing?: boolean
  children: ReactNode
}

const leaving =
  ({ onLeave, onClose }: PopoverProps) =>
  () =>
    void ((onLeave?.() ?? true) && onClose())

export function AnchoredPopover(props: PopoverProps) {
  const { anchor, width, label, placement = 'below', onClose, onAway, passing, children } = props
  const { ref, style } = usePlacement<ReturnType<typeof placeBeside>>((size, before) =>
    placeBeside(anchor, size, { placement: before?.placement ?? placement, gap: 8 }, windowRoom(), safeInsets()),
  )
  const leave = leaving(props)
  const stepOr = (end: () => void) => () => void (props.backStep?.() || end())
  useEscape(stepOr(onClose), true, stepOr(leave))
  useFocusReturn(ref, () => (passing || isWriting() ? null : firstField(ref.current)))
  useClosedByResize(onAway ?? leave, ref)
  return (
    <Catcher onAway={leave} onLock={onAway} layer={LAYERS.modal} className={passing ? 'passing' : ''}>
      <div
        ref={ref}
        className="qm-float qm-popover"
        role="dialog"
        aria-label={label}
        data-keep-focus=""
        style={{ ...style, width, zIndex: LAYERS.modal }}
        onKeyDown={keepKeysInside}
      >
        {children}
      </div>
    </Catcher>
  )
}

/** The same as a bottom sheet on phones. */
export function PopoverOrSheet(props: PopoverProps) {
  const phone = useDeviceKind() === 'phone'
  useClosedWithPage(() => phone && (props.onAway ?? leaving(props))())
  if (!phone) return <AnchoredPopover {...props} />
  const { label = '', onClose, onLeave, backStep, children } = props
  return (
    <Sheet label={label} onClose={onClose} {...(onLeave && { onLeave })} {...(backStep && { backStep })}>
      {children}
    </Sheet>
  )
}
