// The phone's snack bar: one short message at a time, just above the lowest bar. The tools for handwriting share its place.
import { type CSSProperties, type PointerEvent, useEffect, useRef, useState } from 'react'
import { getBridge } from '../../bridge/current.ts'
import type { Point } from '../../core/base/rect.ts'
import type { PaperGeometry } from '../../core/touch/camera-aims.ts'
import { barAtTop } from '../../core/touch/bar-placement.ts'
import {
  keyboardBarRect,
  phoneBarEdges,
  phoneNoticeFloor,
  phoneSideRail,
  phoneWeekBarLayout,
  shownBars,
} from '../../core/touch/phone-bars.ts'
import { InkToolbar } from '../../paper/ink/ink-toolbar.tsx'
import { navStore } from '../../store/nav/nav-store.ts'
import { sharedStore } from '../../store/shared/view-state.ts'
import { Icon, type IconName } from '../../ui/icons/icon.tsx'
import { hapticFeedback } from '../../ui/input/haptics.ts'
import { keyboardTopOf, useDevice } from '../../ui/state/device.ts'
import { useEditKey } from '../../ui/state/editing.ts'
import { LAYERS } from '../../ui/look/layers.ts'
import { useClearPlace } from '../../ui/overlays/clear-place.ts'
import { useGoesSlowly } from '../../ui/overlays/going.ts'
import { hideSnack, showSnack, type Snack, snackHoldMs, usePhoneUi } from '../../ui/state/phone-ui.ts'
import { hintAtStylus } from '../touch/stylus-hint.ts'
import { useDailyHeadTop } from './sheets/skipped-day-card.tsx'

export function PhoneToasts({ geometry }: { geometry: PaperGeometry }) {
  const snack = usePhoneUi((ui) => ui.snack)
  const writing = useEditKey() !== null
  const floor = useFloor(geometry, writing)
  const painting = usePhoneUi((ui) => ui.view === 'time')
  // Null while writing, and then --lower is 0px. Otherwise --lower is the way from the common
  // floor down to the notice's own: a floor of 640 and a notice floor of 700 give 60px.
  const noticeFloor = writing ? null : phoneNoticeFloor(geometry, painting)
  const column = useRef<HTMLDivElement>(null)
  useClearPlace(column, snack !== null)
  // It subscribes once on mounting, and the function it returns unsubscribes on unmounting.
  useEffect(hideWithPage, [])
  useEffect(() => hintAtStylus(({ glyph, ...hint }) => showSnack({ ...hint, icon: glyph, stack: true })), [])
  const { screen } = geometry
  // With the pen case at the side, the place ends where the rail begins: a screen 844 wide with
  // its rail at x 780 gives a right of 64.
  const right = shownBars(geometry).pencilCase === 'side' ? screen.width - phoneSideRail(screen).x : screen.insets.right
  return (
    <div
      className="ph-toast-place"
      style={{ left: screen.insets.left, right, top: floor, ...(snack && { zIndex: LAYERS.notice }) }}
    >
      <div
        ref={column}
        className="ph-toast-column"
        style={{ '--lower': `${(noticeFloor ?? floor) - floor}px` } as CSSProperties}
      >
        {snack && <Toast key={snack.id} snack={snack} />}
      </div>
      {!writing && <InkToolbar />}
    </div>
  )
}

/**
 * A message belongs to the page it was raised on, so another day, week, front page or kind of view
 * takes it down. Other changes in the two stores leave it up.
 */
function hideWithPage(): () => void {
  const stops = [
    navStore.subscribe(
      (now, before) => (['day', 'week', 'front'] as const).some((part) => now[part] !== before[part]) && hideSnack(),
    ),
    sharedStore.subscribe((now, before) => now.kind !== before.kind && hideSnack()),
  ]
  return () => stops.forEach((stop) => stop())
}

/**
 * More than this many pixels dismiss the toast: 25 do, while at exactly 24 it goes back to its
 * place.
 */
const DISMISS_PX = 24

/**
 * The toast follows the finger downwards only, as an upward drag is clamped to 0. Its parent gives
 * it the snack's id as key, so each new message begins with no drag and a lifetime of its own.
 */
function Toast({ snack }: { snack: Snack }) {
  const { id, text, icon, tint, action, stack } = snack
  const [drag, setDrag] = useState(0)
  const press = useRef<Point | null>(null)
  const toast = useRef<HTMLDivElement>(null)
  useGoesSlowly(toast)
  useLifetime(snack)

  // It ends both a lifted and a cancelled press, but only a lifted one can dismiss. The downward
  // way comes from the drag state, the sideways way is measured here from where the press began.
  const release = (event: PointerEvent) => {
    const from = press.current
    // Whoever wipes it away sideways has not meant the hours beneath.
    if (from && event.type === 'pointerup' && (drag > DISMISS_PX || Math.abs(event.clientX - from.x) > DISMISS_PX))
      hideSnack(id)
    // Without a press, later moves of the pointer no longer drag the toast.
    press.current = null
    setDrag(0)
  }
  return (
    <div
      ref={toast}
      className={`ph-toast ${stack ? 'stack' : ''}`}
      role="status"
      style={{ translate: `0 ${drag}px` }}
      // Its button must not take the keyboard from a field.
      onMouseDown={(event) => event.preventDefault()}
      onPointerDown={(event) => {
        press.current = { x: event.clientX, y: event.clientY }
        // Capture keeps the drag going when the finger leaves the toast. A press on the button is
        // left out, since capture would send its click to the toast instead.
        if (!(event.target as Element).closest('button')) event.currentTarget.setPointerCapture(event.pointerId)
      }}
      onPointerMove={({ clientY }) => press.current && setDrag(Math.max(0, clientY - press.current.y))}
      onPointerUp={release}
      onPointerCancel={release}
    >
      {icon && (
        <span className="ph-toast-icon" style={{ color: tint }}>
          {typeof icon === 'string' ? <Icon name={icon as IconName} font={15} /> : icon}
        </span>
      )}
      <span className="ph-toast-text">{text}</span>
      {action && (
        <button
          type="button"
          className="qm-ui ph-toast-action ph-press"
          onClick={() => {
            hapticFeedback.tap()
            action.run()
            // The action may have raised a toast of its own.
            hideSnack(id)
          }}
        >
          {action.label}
        </button>
      )}
    </div>
  )
}

/**
 * Two things end the message here: the action's own word that it is gone, and a timer.
 */
function useLifetime({ id, ms, action }: Snack): void {
  const [spoken, setSpoken] = useState(false)
  // What onGone returns becomes the effect's cleanup, so the listener goes with the toast or with
  // a change of action.
  useEffect(() => action?.onGone?.(() => hideSnack(id)), [id, action])
  useEffect(() => {
    // Without an answer the usual time holds.
    if (action)
      getBridge()
        .accessibility?.screenReader()
        .then(setSpoken, () => {})
  }, [action])
  // When the screen reader turns out to be on, the first timer is cleared and the hold for spoken
  // messages counts from that moment.
  useEffect(() => {
    const timer = setTimeout(() => hideSnack(id), snackHoldMs(ms, spoken))
    return () => clearTimeout(timer)
  }, [id, ms, spoken])
}

/** The y of the toast's bottom edge. */
function useFloor(geometry: PaperGeometry, writing: boolean): number {
  // The first case that holds wins: writing, the card of a skipped day, the week strip unless the
  // bars are at the top, then the edge of the other bars. The hooks stand before the first return
  // because they must run on each render.
  const { screen } = geometry
  const keyboardTop = useDevice(keyboardTopOf)
  const painting = usePhoneUi((ui) => ui.view === 'time')
  const skippedCard = useDailyHeadTop(({ top }) => top)
  if (writing) return keyboardBarRect(screen, keyboardTop).y - 14
  if (skippedCard !== null) return skippedCard - 8
  const bars = shownBars(geometry)
  if (bars.weekStrip && !barAtTop(screen.place)) return phoneWeekBarLayout(screen, painting).mode.y - 10
  const edge = phoneBarEdges(screen, bars)
  // With no bar at all, a screen 800 high with a bottom inset of 34 and no keyboard gives 800 - 34
  // - 6 = 760. An inset below 12 counts as 12.
  return edge === null ? (keyboardTop ?? screen.height) - Math.max(screen.insets.bottom, 12) - 6 : edge - 9
}
