// The gallery of controls, in the look of the desktop or of the touch forms.
import { setSingleWindow } from '../../bridge/single-window.ts'
import type { SnapScene } from '../../core/snap/scenes.ts'
import { ControlGallery } from '../../ui/gallery/gallery.tsx'
import { useSnapReady } from './ready.ts'
import { drawnBy } from './scenes.ts'

export const scenes = drawnBy(ControlsScene, [
  { name: 'controls', width: 1180, height: 1330 },
  { name: 'controls_touch', width: 1180, height: 1400, variant: 'touch' },
])

function ControlsScene({ scene }: { scene: SnapScene }) {
  setSingleWindow(scene.variant === 'touch')
  useSnapReady(true)
  return <ControlGallery open={new URLSearchParams(location.search).get('open')} />
}
