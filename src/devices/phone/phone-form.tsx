// The planner on a phone: the paper under its camera, and the bars that float over it.
import { useCallback, useEffect } from 'react'
import { DeskTouchLayer } from '../../book/desk/touch-layer.tsx'
import { getBridge } from '../../bridge/current.ts'
import { translate } from '../../core/texts/translate.ts'
import { barAtTop } from '../../core/touch/bar-placement.ts'
import type { PaperGeometry } from '../../core/touch/camera-aims.ts'
import {
  isLying,
  keyboardBarRect,
  phoneSideRail,
  type PhoneScreen,
  phoneWeekBarLayout,
  phoneWeekStripRect,
  shownBars,
} from '../../core/touch/phone-bars.ts'
import { registerZoomGetter } from '../../paper/bookmarks/tabs.tsx'
import { useMultiSelect } from '../../paper/tasks/select/selection.ts'
import { usePlannerStore } from '../../store/planner-store.ts'
import { Boundary } from '../../ui/boundary.tsx'
import { onFirstNeed } from '../../ui/first-need.tsx'
import { Icon } from '../../ui/icons/icon.tsx'
import { useEditKey } from '../../ui/state/editing.ts'
import { phoneUiStore, usePhoneUi } from '../../ui/state/phone-ui.ts'
import { TouchPaintFeedback } from '../touch/paint/phone-feedback.tsx'
import '../touch/look.css'
import { PhoneHeadBar } from './bars/head-bar.tsx'
import { PhonePens } from './bars/pen-case.tsx'
import { PhoneWeekModeBar, PhoneWeekStrip } from './bars/week-bars.tsx'
import { PhoneDesk, PhoneDeskLight, PhoneEdgeScrims, PhoneZoomPill, underHeadBar } from './desk.tsx'
import { useLingering } from './lingering.ts'
import { PhoneZoom } from './paper/phone-zoom.tsx'
import { usePaperGeometry } from './screen.ts'
import { PhoneSheets } from './sheets/phone-sheets.tsx'
import { SkippedDayCard } from './sheets/skipped-day-card.tsx'
import { installPhoneBack } from './back.ts'
import { activePaperCamera } from './camera/paper-camera.ts'
import { followScreenReader } from '../touch/screen-reader.ts'
import { PhoneToasts } from './toasts.tsx'
import { PhoneKeyboardBar } from './writing/keyboard-bar.tsx'
import { revealFocusedField } from './writing/reveal.ts'
import './phone.css'

/**
 * The import sits inside the function, so the month's code is fetched when it is first needed and
 * not together with the form.
 */
const TouchMonthlyPage = onFirstNeed(async () => (await import('../touch/month/touch-month.tsx')).TouchMonthlyPage)

/**
 * The paper is mounted at once, while the bars wait for ready. They come last in the tree and have
 * a boundary to themselves, apart from the paper.
 */
export function PhoneForm() {
  const geometry = usePaperGeometry()
  // False until the planner's data is there, and also while the planner is blocked.
  const ready = usePlannerStore((planner) => planner.dataOf !== null && !planner.blocked)
  // These effects run once per mount, and what each function returns is its clean-up. Anything
  // they need later has to be looked up at that time, not captured here.
  useEffect(installPhoneBack, [])
  // The camera is looked up at each report; with none active, the report has no effect.
  useEffect(() => followScreenReader((runs) => activePaperCamera()?.setDeskOff(runs)), [])
  useEffect(revealFocusedField, [])
  useEffect(() => registerZoomGetter(freeZoom), [])
  return (
    <>
      <PhoneDesk geometry={geometry} />
      <PhoneZoom geometry={geometry} />
      <PhoneDeskLight />
      <DeskTouchLayer />
      <Boundary name="phone's bars">{ready && <PhoneChrome geometry={geometry} />}</Boundary>
    </>
  )
}

/**
 * The zoom as a multiple of the scale at which the page fits: u 3 with fitU 2 gives 1.5. Outside
 * the free view, or with no resting place known, it is 1. It reads the store directly because it
 * is registered once and has to answer for the moment of the call.
 */
function freeZoom(): number {
  const { view, rest } = phoneUiStore.getState()
  return view === 'free' && rest ? rest.u / rest.fitU : 1
}

function PhoneChrome({ geometry }: { geometry: PaperGeometry }) {
  const { kind, front, screen, keyboardUp } = geometry
  // The week's mode bar makes way for the keyboard, but the strip stays. PenCase is rendered
  // without a condition, since it has to stay mounted to play its leaving.
  const { topBar, weekStrip } = shownBars(geometry)
  return (
    <>
      {kind === 'monthly' && <Month screen={screen} />}
      {kind !== 'weekly' && <PhoneEdgeScrims geometry={geometry} />}
      {topBar && <PhoneHeadBar geometry={geometry} />}
      <PenCase geometry={geometry} inWeek={weekStrip} />
      {weekStrip && <PhoneWeekStrip screen={screen} />}
      {weekStrip && !keyboardUp && <PhoneWeekModeBar screen={screen} />}
      {kind === 'weekly' && !front && isLying(screen) && <WholeWeekHint screen={screen} />}
      {kind !== 'monthly' && <PhoneZoomPill screen={screen} />}
      <TouchPaintFeedback />
      <PhoneKeyboardBar screen={screen} />
      <PhoneToasts geometry={geometry} />
      <SkippedDayCard />
      <PhoneSheets />
    </>
  )
}

function Month({ screen }: { screen: PhoneScreen }) {
  // Tells the month where room for writing ends: at the upper edge of the keyboard bar. The
  // function stays the same one until the screen changes, so the month is not handed a new prop at
  // every render.
  const writingEnd = useCallback((keyboardTop: number | null) => keyboardBarRect(screen, keyboardTop).y, [screen])
  return <TouchMonthlyPage under={underHeadBar(screen)} writingEnd={writingEnd} />
}

function PenCase({ geometry: { kind, front, screen }, inWeek }: { geometry: PaperGeometry; inWeek: boolean }) {
  const painting = usePhoneUi((ui) => ui.view === 'time')
  const picking = useMultiSelect(({ picked }) => picked !== null)
  // useEditKey has to stand first: it is a hook, and behind another condition some renders would
  // skip it. The case is wanted on a day, or in a week whose strip is shown and whose view is
  // 'time', but not during text editing or while tasks are picked.
  const wanted = useEditKey() === null && !picking && (kind === 'daily' || (inWeek && painting))
  // Still names the former kind for a while after the case is no longer wanted, and is null once
  // that has passed.
  const shownFor = useLingering(wanted ? kind : null, 180)
  if (!shownFor) return null
  const side = isLying(screen)
  // Placed by shownFor and not by kind. On the way from week to month the case thus leaves from
  // its spot in the week's bar instead of jumping first.
  const at = side
    ? phoneSideRail(screen)
    : shownFor === 'weekly'
      ? phoneWeekBarLayout(screen, true).pencilCase
      : phoneWeekStripRect(screen)
  return <PhonePens at={at} side={side} up={barAtTop(screen.place)} off={front} leaving={!wanted} />
}

/** A lying phone gives the week all of its screen. */
function WholeWeekHint({ screen: { insets } }: { screen: PhoneScreen }) {
  // A host without system or statusBar is passed over. The clean-up speaks to the same system that
  // hid the bar, and brings it back when the phone is turned upright or the week is left.
  useEffect(() => {
    const { system } = getBridge()
    system?.statusBar?.(false)
    return () => system?.statusBar?.(true)
  }, [])
  // The hint keeps at least 10 from the lower edge: an inset of 0 gives 10, one of 21 gives 21.
  return (
    <div
      className="ph-week-hint"
      role="status"
      style={{ left: insets.left, right: insets.right, bottom: Math.max(insets.bottom, 10) }}
    >
      <span className="touch-glass">
        <Icon name="rotate" font={12} />
        {translate('한 주 전체 보기 · 세로로 돌리면 쓸 수 있어요')}
      </span>
    </div>
  )
}
