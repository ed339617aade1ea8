// The phone's page on the stage that its camera moves.
import { memo, type RefObject, useEffect, useLayoutEffect, useMemo, useRef } from 'react'
import { PaperDepth } from '../../../book/open/paper-depth.tsx'
import { PAGE_DESIGN_SIZE } from '../../../core/page/sizes.ts'
import type { PageKind } from '../../../core/records/types.ts'
import { translate } from '../../../core/texts/translate.ts'
import type { PaperGeometry } from '../../../core/touch/camera-aims.ts'
import { PageFrameContext } from '../../../paper/frame/page-context.ts'
import { acquirePageLongPress } from '../../../paper/gestures/long-press.ts'
import { setKindMorph, useNav } from '../../../store/nav/nav-store.ts'
import { Boundary } from '../../../ui/boundary.tsx'
import { onFirstNeed } from '../../../ui/first-need.tsx'
import { prefersReducedMotion } from '../../../ui/input/motion.ts'
import { usePhoneUi } from '../../../ui/state/phone-ui.ts'
import { installScrollGuard } from '../../touch/scroll-guard.ts'
import { TouchPage } from '../../touch/touch-page.tsx'
import { installCameraGestures } from '../camera/gestures.ts'
import { activePaperCamera, PaperCamera } from '../camera/paper-camera.ts'
import { useShownFace, useShowsHours } from '../camera/shown-paper.ts'
import { springTiming } from '../camera/stage.ts'
import { PhoneCorners } from './corners.tsx'
import { TapZones } from './tap-zones.tsx'

/**
 * The pads' code comes by a dynamic import, so it is not part of what the page itself loads.
 */
const PhoneDeskPads = onFirstNeed(async () => (await import('./desk-pads.tsx')).PhoneDeskPads)

/**
 * Three nested boxes each carry one kind of motion: the viewport fades between kinds, the tilt box
 * takes the desk's tilt, the stage takes the camera's pose. On a single element these transforms
 * would overwrite each other.
 */
export function PhoneZoom({ geometry }: { geometry: PaperGeometry }) {
  const { kind, front } = geometry
  const viewport = useRef<HTMLDivElement>(null)
  const tiltBox = useRef<HTMLDivElement>(null)
  const stage = useRef<HTMLDivElement>(null)
  const view = usePhoneUi((ui) => ui.view)
  const week = useNav((nav) => (kind === 'weekly' && !front ? nav.week : null))

  // The camera is built once, with the geometry of the first render. Later geometries reach it
  // through setGeometry, so a rotated screen does not cost it its state.
  const first = useRef(geometry)
  // A layout effect finds the elements in place and runs before the first paint. On the way out
  // the gestures stop before the camera that they move is disposed of.
  useLayoutEffect(() => {
    const camera = new PaperCamera(stage.current!, tiltBox.current!, first.current)
    const stop = installCameraGestures(camera, viewport.current!)
    return () => {
      stop()
      camera.dispose()
    }
  }, [])
  // Stands after the effect that builds the camera, since React runs the effects of a component in
  // their order.
  useLayoutEffect(() => activePaperCamera()?.setGeometry(geometry), [geometry])
  useEffect(() => installScrollGuard('.ph-viewport'), [])
  useEffect(acquirePageLongPress, [])
  useKindFade(viewport)

  // Number drops the leading zero: '2026-03-09' is read as month 3, day 9. On other kinds week is
  // null, and spreading it adds no attributes.
  const spoken = week && {
    role: 'group',
    'aria-roledescription': translate('주간 장'),
    'aria-label': translate('{m}월 {d}일부터 한 주', { m: Number(week.slice(5, 7)), d: Number(week.slice(8)) }),
    'aria-description': translate('아래 띠의 ‘지난주’ · ‘다음 주’ 로 주를 넘겨요'),
  }
  // For a month the viewport is hidden, not taken out, so the stage element and the camera bound
  // to it live on.
  return (
    <div ref={viewport} className="ph-viewport" data-view={view} hidden={kind === 'monthly'} {...spoken}>
      <div ref={tiltBox} className="ph-tilt">
        <div ref={stage} className="ph-stage" style={PAGE_DESIGN_SIZE[kind]}>
          {kind !== 'monthly' && <StagedPage kind={kind} />}
          {kind === 'daily' && (view === 'page' || front) && <PhoneCorners />}
          <Boundary name="desk pads">
            <PhoneDeskPads geometry={geometry} />
          </Boundary>
        </div>
      </div>
      <FollowFace />
    </div>
  )
}

/**
 * One constant element: StagedPage hands on the same child at each render.
 */
const tapZones = <TapZones />

/** Laid out at its design size; only its hairlines follow the zoom, once the camera rests. */
const StagedPage = memo(function StagedPage({ kind }: { kind: PageKind }) {
  const screenU = usePhoneUi((ui) => ui.restU)
  // Memoised because it is a context value: a new object at each render would draw all its readers
  // again.
  const room = useMemo(() => ({ x: 0, y: 0, ...PAGE_DESIGN_SIZE[kind], u: 1, screenU }), [kind, screenU])
  const edge = kind === 'daily' ? 'left' : 'top'
  return (
    <PageFrameContext value={room}>
      <div className="ph-paper-shadow" />
      <PaperDepth rect={room} layer="under" edge={edge} />
      <TouchPage kind={kind}>{tapZones}</TouchPage>
      <PaperDepth rect={room} layer="over" edge={edge} />
    </PageFrameContext>
  )
})

/** A page that is turned to while zoomed in may be laid out otherwise, or have no timetable. */
function FollowFace() {
  // A component of its own that draws nothing, so that a change of face or hours renders this one
  // and not the whole stage.
  const face = useShownFace()
  const hours = useShowsHours()
  const slot = useNav((nav) => nav.slot)
  useEffect(() => {
    const camera = activePaperCamera()
    // Only the two zoomed views aim at a part of the page. The whole page and a freely moved one
    // stay as they are.
    if (camera?.view === 'write' || camera?.view === 'time') camera.settle()
  }, [face, hours, slot])
  return null
}

const AWAY = { opacity: 0, scale: 0.985 }
const THERE = { opacity: 1, scale: 1 }

/**
 * Fades the viewport out before the kind changes and in afterwards. The promise of out settles
 * when the page has gone, so whoever waits for it can change the kind unseen.
 */
function useKindFade(viewport: RefObject<HTMLElement | null>): void {
  useEffect(() => {
    let leaving: Animation | undefined
    const stop = setKindMorph({
      async out() {
        leaving?.cancel()
        const duration = prefersReducedMotion() ? 50 : 120
        // The forwards fill keeps the page invisible after the fade has ended, until in takes
        // over.
        leaving = viewport.current?.animate([THERE, AWAY], { duration, easing: 'ease-in', fill: 'forwards' })
        // One that is cancelled has left all the same.
        await leaving?.finished.catch(() => {})
      },
      in() {
        // Kept apart, since another out may replace leaving before the frame comes.
        const left = leaving
        requestAnimationFrame(() => {
          const timing = prefersReducedMotion() ? { duration: 100, easing: 'ease-out' } : springTiming(340, 0.9, 420)
          viewport.current?.animate([AWAY, THERE], timing)
          // The old fade must go: the entry has no fill of its own, so once it ended the forwards
          // fill would hide the page again.
          left?.cancel()
        })
      },
    })
    return () => {
      stop()
      leaving?.cancel()
    }
  }, [viewport])
}
