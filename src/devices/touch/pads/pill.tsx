// A pill that counts the pads beyond an edge. Over the paper it says so once, and then shrinks to a tab that hides no words.
import { useEffect, useState } from 'react'
import type { Point } from '../../../core/base/rect.ts'
import type { PadPill } from '../../../core/touch/pads/pills.ts'
import { Icon } from '../../../ui/icons/icon.tsx'

const READ_MS = 3000
const arrows = { left: 'chevronLeft', right: 'chevronRight', top: 'chevronUp', bottom: 'chevronDown' } as const

interface PillProps {
  readonly pill: PadPill
  readonly tuck: Point | null
  readonly hidden: boolean
  readonly onPress: () => void
}

export function OffScreenPill({ pill, tuck, hidden, onPress }: PillProps) {
  const [read, setRead] = useState(false)
  useEffect(() => {
    const timer = setTimeout(() => setRead(true), READ_MS)
    return () => clearTimeout(timer)
  }, [])
  if (hidden) return null
  const tab = read ? tuck : null
  const { x, y } = tab ?? pill
  return (
    <button
      type="button"
      className="qm-ui touch-zoom-pill tp-off"
      aria-label={pill.spoken}
      data-off-pill={pill.key}
      data-tucked={tab ? pill.edge : undefined}
      style={{ left: x, top: y }}
      onClick={onPress}
    >
      {tab ? (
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
