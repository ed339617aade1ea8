// Everything that is there once in the planner window, whatever page is open: overlays and services.
import { type ComponentType, useEffect } from 'react'
import { afterStart } from '../../ui/after-start.ts'
import { Boundary } from '../../ui/boundary.tsx'
import { overlayPlace } from '../../ui/overlays/floating.tsx'
import { startServices } from './services.ts'

const AllOverlays = afterStart(async () => (await import('./all-overlays.tsx')).AllOverlays)

interface AppShellProps {
  /** While the window is locked: what is open stays as it is behind the cover. */
  hidden?: boolean
  /** Something else lies over it, such as the strip of a folded planner. */
  inert?: boolean
  /** Overlays of the device's form; one with the name of another takes its place. */
  further?: Readonly<Record<string, ComponentType>> | undefined
}

export function AppShell({ hidden = false, inert = hidden, further }: AppShellProps) {
  useEffect(startServices, [])
  useEffect(() => void (overlayPlace().inert = inert), [inert])
  return (
    <div style={{ display: hidden ? 'none' : 'contents' }} inert={inert}>
      <Boundary name="overlays">
        <AllOverlays further={further} />
      </Boundary>
    </div>
  )
}
