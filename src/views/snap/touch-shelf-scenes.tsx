// The shelf of the touch forms in its four layouts, over a desk that stands still.
import { useEffect, useState } from 'react'
import { deskTiltUi } from '../../book/desk/tilt-ui.ts'
import type { SnapScene } from '../../core/snap/scenes.ts'
import type { ShelfTilt } from '../../devices/touch/shelf/actions.ts'
import { TouchShelf } from '../../devices/touch/shelf/touch-shelf.tsx'
import { plannerStore } from '../../store/planner-store.ts'
import { requestCommand } from '../../ui/commands.ts'
import { drawnBy, inBothLanguages } from './scenes.ts'
import { fillShelf } from './shelf-scenes.tsx'
import { useSceneSteps } from './steps.ts'
import { showAsDevice } from './touch-device.ts'

/**
 * The shelf is drawn for phone and tablet sizes over a plain background. An effect first sets the
 * device and the state of the desk's tilt, then fills the shelf with books, and the shelf is
 * mounted only when that has finished. The scene's steps are empty; what they wait for is an
 * element that matches .dh-heat.
 */
const phone = { width: 390, height: 844, variant: 'phone' }

/**
 * Sizes after the spread replace the phone's own, while its variant stays: touch_shelf_wide is 844
 * wide and still a phone. Scenes without a variant are drawn as tablets.
 */
export const scenes = drawnBy(ShelfScene, [
  ...inBothLanguages([
    { name: 'touch_shelf_phone', ...phone },
    { name: 'touch_shelf_small', ...phone, width: 320, height: 568 },
    { name: 'touch_shelf_wide', ...phone, width: 844, height: 390 },
    { name: 'touch_shelf_tablet', width: 820, height: 1180 },
    { name: 'touch_shelf_landscape', width: 1180, height: 820 },
  ]),
  { name: 'touch_shelf_dark', ...phone },
])

/**
 * The shelf asks for these actions, but here they do nothing, so the desk keeps the state that the
 * scene set.
 */
const stillTilt: ShelfTilt = { bindGlass() {}, exit() {}, select() {}, holdNav() {} }

/**
 * The active book is there only after the shelf is filled, so the order matters. Its name is
 * repeated and cut to 60 characters: ten letters and a space make 132 characters, of which 60
 * remain.
 */
async function crowdShelf(): Promise<void> {
  await fillShelf(29)
  const { id, name, start, cover } = plannerStore.getState().activeBook()!
  await requestCommand('book.update', { id, start, cover, name: `${name} `.repeat(12).slice(0, 60) })
}

function ShelfScene({ scene: { name, width, height, variant } }: { scene: SnapScene }) {
  const [filled, setFilled] = useState(false)
  useEffect(() => {
    const form = variant === 'phone' ? 'phone' : 'tablet'
    const dark = name.endsWith('_dark')
    showAsDevice({ device: form, dark })
    deskTiltUi.setState({ on: true, cardOpen: true, form, dark, view: { width, height }, paperTop: 0.82 * height })
    void (name.includes('small') ? crowdShelf() : fillShelf(11)).then(() => setFilled(true))
  }, [name, width, height, variant])
  useSceneSteps(
    () => [],
    () => document.querySelector('.dh-heat') !== null,
  )
  return <div style={{ height: '100%', background: 'var(--qm-desk)' }}>{filled && <TouchShelf tilt={stillTilt} />}</div>
}
