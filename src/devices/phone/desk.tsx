// The desk under the phone's paper, and its colour over the paper's edges, so that the bars stand on calm ground.
import { useMemo } from 'react'
import { DeskLightLayer, DeskSceneHost } from '../../book/desk/desk-scene.tsx'
import { phoneDeskLayout } from '../../core/touch/desk-layouts.ts'
import { DeskStripCanvas } from '../../book/desk/desk-strip.tsx'
import { useDeskSceneState } from '../../book/desk/scene-store.ts'
import { ForwardHint } from '../../book/desk/touch-layer.tsx'
import { DeskLight, DeskWorld } from '../../book/desk/world-layers.tsx'
import type { PaperGeometry } from '../../core/touch/camera-aims.ts'
import { barAtBottom, barAtTop } from '../../core/touch/bar-placement.ts'
import {
  belowTopBar,
  edgeScrimSizes,
  phoneTopBarRect,
  type PhoneScreen,
  phoneWeekStripRect,
  shownBars,
} from '../../core/touch/phone-bars.ts'
import { rectBottom } from '../../core/base/rect.ts'
import { usePhoneUi } from '../../ui/state/phone-ui.ts'
import { phoneDeskCamera } from '../touch/desk/phone-camera.ts'
import { ZoomPill } from '../touch/zoom-pill.tsx'
import { activePaperCamera, followCamera } from './camera/paper-camera.ts'

export function PhoneDesk({ geometry: { kind, front, screen } }: { geometry: PaperGeometry }) {
  const layout = useMemo(() => phoneDeskLayout(screen), [screen])
  return (
    <>
      <DeskSceneHost className="ph-desk" layout={layout} follow={followCamera} />
      <DeskWorld camera={phoneDeskCamera} frameKey={JSON.stringify([kind, front, screen])} />
    </>
  )
}

export const PhoneDeskLight = () => (
  <>
    <DeskLightLayer form="phone" follow={followCamera} />
    <DeskLight camera={phoneDeskCamera} />
  </>
)

const desk = (percent: number) => `color-mix(in srgb, var(--qm-desk) ${percent}%, transparent)`
const at = (share: number) => `${(share * 100).toFixed(1)}%`

export function PhoneEdgeScrims({ geometry }: { geometry: PaperGeometry }) {
  // Small on its desk the paper leaves the bars clear, and a strip of the desk at rest would not match the small one.
  const small = usePhoneUi(({ view, rest }) => view === 'free' && rest !== null && rest.u < 0.995 * rest.fitU)
  if (small) return null
  const { top, solid, bottom } = edgeScrimSizes(geometry.screen, shownBars(geometry).topBar)
  const above = `linear-gradient(${desk(100)} ${at(solid)}, ${desk(92)} ${at(solid + (1 - solid) * 0.45)}, transparent)`
  const below = `linear-gradient(transparent, ${desk(90)} 60%, ${desk(100)})`
  return (
    <>
      <EdgeScrim y={0} height={top} fade={above} />
      {!geometry.keyboardUp && <EdgeScrim y={geometry.screen.height - bottom} height={bottom} fade={below} />}
    </>
  )
}

/** A painted desk is repeated in place of its colour. */
function EdgeScrim({ y, height, fade }: { y: number; height: number; fade: string }) {
  const painted = useDeskSceneState(({ canvas }) => canvas !== null)
  return (
    <div className="ph-scrim-edge" aria-hidden style={{ top: y, height, background: painted ? undefined : fade }}>
      <DeskStripCanvas y={y} height={height} mask={fade} />
    </div>
  )
}

/** Shows while the paper lies small on its desk. */
export function PhoneZoomPill({ screen }: { screen: PhoneScreen }) {
  const zoom = usePhoneUi(({ view, rest }) => (view === 'free' && rest ? Math.min(1, rest.u / rest.fitU) : 1))
  const { place, insets, width } = screen
  const top = barAtTop(place)
    ? rectBottom(phoneWeekStripRect(screen)) + 34
    : barAtBottom(place)
      ? insets.top + 10
      : belowTopBar(insets.top) + 4
  return (
    <>
      <ZoomPill zoom={zoom} centreX={width / 2} top={top} onFit={() => activePaperCamera()?.go('page')} />
      <ForwardHint centreX={width / 2} top={top + 52} />
    </>
  )
}

/** What the head bar covers of a month, which scrolls under it. */
export function underHeadBar(screen: PhoneScreen): { top: number; bottom: number } {
  const { insets, height, place } = screen
  if (barAtBottom(place)) return { top: insets.top, bottom: height - phoneTopBarRect(screen).y }
  return { top: belowTopBar(insets.top), bottom: insets.bottom }
}
