// Draws one scene for a picture; the address names it.
import { lazy, Suspense } from 'react'
import { findSnapScene } from '../../core/snap/scenes.ts'
import { drawings } from './drawings.tsx'

const name = new URLSearchParams(location.search).get('shot') ?? 'daily'
const scene = findSnapScene(name)
const Drawing = scene && lazy(async () => ({ default: await drawings[scene.view]() }))

export function SnapView() {
  if (!scene || !Drawing) return `unknown shot ${name}`
  return (
    <Suspense>
      <Drawing scene={scene} />
    </Suspense>
  )
}
