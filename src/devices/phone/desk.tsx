// The desk under the phone's paper, and its colour over the paper's edges, so that the bars stand on calm ground.
import { useMemo } from 'react'
import { DeskLightLayer, DeskSceneHost } from '../../book/desk/desk-scene.tsx'
import { phoneDeskLayout } from '../../core/touch/desk-layouts.ts'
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
import { ZoomPill } from '../touch/zoom-pill.tsx'
import { activePaperCamera, followCamera } from './camera/paper-camera.ts'

export function PhoneDesk({ screen }: { screen: PhoneScreen }) {
  const layout = useMemo(() => phoneDeskLayout(screen), [screen])
  return <DeskSceneHost className="ph-desk" layout={layout} follow={followCamera} />
}

export const PhoneDeskLight = () => <DeskLightLayer form="phone" follow={followCamera} />

const desk = (percent: number) => `color-mix(in srgb, var(--qm-desk) ${percent}%, transparent)`
const at = (share: number) => `${(share * 100).toFixed(1)}%`

export function PhoneEdgeScrims({ geometry }: { geometry: PaperGeometry }) {
  const { top, solid, bottom } = edgeScrimSizes(geometry.screen, shownBars(geometry).topBar)
  const above = `linear-gradient(${desk(100)} ${at(solid)}, ${desk(92)} ${at(solid + (1 - solid) * 0.45)}, transparent)`
  const below = `linear-gradient(transparent, ${desk(90)} 60%, ${desk(100)})`
  return (
    <>
      <div className="ph-scrim-edge" aria-hidden style={{ top: 0, height: top, background: above }} />
      {!geometry.keyboardUp && (
        <div className="ph-scrim-edge" aria-hidden style={{ bottom: 0, height: bottom, background: below }} />
      )}
    </>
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
  return <ZoomPill zoom={zoom} centreX={width / 2} top={top} onFit={() => activePaperCamera()?.go('page')} />
}

/** What the head bar covers of a month, which scrolls under it. */
export function underHeadBar(screen: PhoneScreen): { top: number; bottom: number } {
  const { insets, height, place } = screen
  if (barAtBottom(place)) return { top: insets.top, bottom: height - phoneTopBarRect(screen).y }
  return { top: belowTopBar(insets.top), bottom: insets.bottom }
}
