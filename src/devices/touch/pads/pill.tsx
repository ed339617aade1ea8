// A pill that counts the pads beyond an edge. Over the paper it is a tab at the edge, which hides no words and takes no press from them.
import type { Point } from '../../../core/base/rect.ts'
import type { PadPill } from '../../../core/touch/pads/pills.ts'
import { Icon } from '../../../ui/icons/icon.tsx'

const arrows = { left: 'chevronLeft', right: 'chevronRight', top: 'chevronUp', bottom: 'chevronDown' } as const

interface PillProps {
  readonly pill: PadPill
  readonly tuck: Point | null
  readonly hidden: boolean
  readonly onPress: () => void
}

export function OffScreenPill({ pill, tuck, hidden, onPress }: PillProps) {
  if (hidden) return null
  const { x, y } = tuck ?? pill
  return (
    <button
      type="button"
      className="qm-ui touch-zoom-pill tp-off"
      aria-label={pill.spoken}
      data-off-pill={pill.key}
      data-tucked={tuck ? pill.edge : undefined}
      style={{ left: x, top: y }}
      onClick={onPress}
    >
      {tuck ? (
        <span key="tab" className="tp-off-tab">
          <Icon name={arrows[pill.edge]} font={9} weight="bold" />
          {pill.n > 0 && pill.n}
        </span>
      ) : (
        <span className="touch-glass">{pill.label}</span>
      )}
    </button>
  )
}
