// Mounts the overlays of the planner window, each by itself.
import type { ComponentType } from 'react'
import { Boundary } from '../../ui/boundary.tsx'
import { overlays } from './overlays.ts'

export function AllOverlays({ further }: { further: Readonly<Record<string, ComponentType>> | undefined }) {
  return Object.entries({ ...overlays, ...further }).map(([name, Overlay]) => (
    <Boundary key={name} name={name}>
      <Overlay />
    </Boundary>
  ))
}
