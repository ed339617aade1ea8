// The sheet on rings that the first run of the touch forms is written on, lying on the desk over the whole window.
import type { ReactNode } from 'react'
import { LAYERS } from '../../../ui/look/layers.ts'
import { useDevice, useDeviceKind } from '../../../ui/state/device.ts'
import { Binding, SheetGrain } from '../../onboarding/kit/bound-sheet.tsx'
import '../../onboarding/kit/paper.css'
import './flow.css'

const SIDE = 10
const WIDE_SIDE_ROOM = 76

const useRoom = () => useDevice(({ stable, insets }) => stable.width - insets.left - insets.right - 2 * SIDE)

export function useFirstRunWide(): boolean {
  const room = useRoom()
  return useDeviceKind() === 'tablet' && room - WIDE_SIDE_ROOM >= 600
}

interface SheetProps {
  readonly label: string
  readonly wide: boolean
  readonly step: string
  /** The wizard or the settings lie over it. */
  readonly covered: boolean
  /** The system's back gesture has something to do here. */
  readonly holdsBack: boolean
  readonly children: ReactNode
}

export function FirstRunSheet({ label, wide, step, covered, holdsBack, children }: SheetProps) {
  const room = useRoom()
  const { top, right, bottom, left } = useDevice((device) => device.insets)
  const width = wide ? Math.min(room - WIDE_SIDE_ROOM, 700) : Math.min(room, 560)
  const padding = `${top + 22}px ${right + SIDE}px ${bottom + 10}px ${left + SIDE}px`
  return (
    <div
      className="qm-fr-layer on-paper"
      role="dialog"
      aria-modal={!covered}
      aria-label={label}
      inert={covered}
      data-layout={wide ? 'wide' : 'narrow'}
      data-back-none={holdsBack ? undefined : ''}
      style={{ zIndex: LAYERS.wizard - 1, padding }}
    >
      <div className="qm-fr-sheet" data-step={step} style={{ width }}>
        <SheetGrain />
        {children}
        <Binding kind="weekly" width={width} />
      </div>
    </div>
  )
}
