// The D-day sheet of a day in its states, and the list of saved D-days.
import { setSingleWindow } from '../../bridge/single-window.ts'
import { addDaysToKey } from '../../core/calendar/day-key.ts'
import { ddayText } from '../../core/ddays/texts.ts'
import { REPEAT_KINDS } from '../../core/ddays/repeat-draft.ts'
import type { SnapScene } from '../../core/snap/scenes.ts'
import { DDayOverlayHost } from '../../paper/ddays/host.tsx'
import { PageFace } from '../../paper/page-face.tsx'
import { sampleDay } from '../../paper/sample-planner.ts'
import { todayKey } from '../../store/nav/moves.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { mirrorStore } from '../../store/shared/mirror.ts'
import { isTouchForm } from '../../ui/state/device.ts'
import { DdayPane } from '../settings/panes/ddays/dday-pane.tsx'
import { mirrorPlanner, openWithoutDDays, saveSampleDDays } from './repeat-samples.ts'
import { drawnBy, inBothLooks } from './scenes.ts'
import { press, useSceneSteps } from './steps.ts'

type Steps = (() => void)[]

/**
 * The desktop form shows the kinds as radio buttons, taken by their position in REPEAT_KINDS. The
 * touch form has a menu instead, whose rows are found by their text. The row is looked up inside
 * the second step, because the menu exists only after the first press. Call this after the window
 * mode is set, as the form is decided right here.
 */
function chooseKind(kind: (typeof REPEAT_KINDS)[number]): Steps {
  if (!isTouchForm()) return [press('.dd-form [role="radio"]', REPEAT_KINDS.indexOf(kind))]
  const rows = () => [...document.querySelectorAll<HTMLElement>('[role^="menuitem"]')]
  const row = () => rows().find(({ textContent }) => textContent === ddayText(kind))
  return [press('[data-repeat-kind]'), () => row()?.click()]
}

/** Each prepares the planner and answers what is pressed in the open sheet. */
const sheets: Readonly<Record<string, () => Steps>> = {
  empty: () => [],
  // Puts two saved D-days on the same day, so the sheet opens with more than one entry.
  full() {
    const { trip, pay } = saveSampleDDays(sampleDay)
    for (const id of [trip, pay]) plannerStore.applyDDay(id, sampleDay)
    return []
  },
  // The exam is set on the day before, which makes it past when seen from the sample day. The
  // press then opens that part of the sheet.
  past() {
    plannerStore.applyDDay(saveSampleDDays(sampleDay).exam, addDaysToKey(sampleDay, -1))
    return [press('.dd-past')]
  },
  calendar: () => [press('.dd-form .kit-date-chip input')],
  weekly: () => chooseKind('weekly'),
  biweekly: () => chooseKind('biweekly'),
  monthly: () => chooseKind('monthly'),
  yearly: () => chooseKind('yearly'),
  // The saved D-day has to be on the day first, as otherwise there would be nothing whose repeat
  // could be edited.
  edit() {
    plannerStore.applyDDay(saveSampleDDays(sampleDay).club, sampleDay)
    return [press('[data-repeat-edit]')]
  },
}

export const scenes = [
  ...drawnBy(
    SheetScene,
    inBothLooks(Object.keys(sheets).map((variant) => ({ name: `dday_${variant}`, width: 639, height: 1000, variant }))),
  ),
  ...drawnBy(
    PaneScene,
    inBothLooks(
      ['empty', 'filled'].map((variant) => ({ name: `ddays_${variant}`, width: 660, height: 1000, variant })),
    ),
  ),
]

function SheetScene({ scene: { name, variant = '' } }: { scene: SnapScene }) {
  // The window mode comes first because the kinds of repeat ask for it, and the planner comes next
  // because the sheets save D-days into it.
  useSceneSteps(() => {
    setSingleWindow(name.endsWith('_touch'))
    openWithoutDDays()
    // The sheet's function is called while this list is being built. Its D-days are therefore
    // saved before the first press opens the sheet, although it stands second.
    return [press('.daily-dday'), ...sheets[variant]!()]
  })
  return (
    <>
      <PageFace kind="daily" day={sampleDay} week={sampleDay} front={null} interactive />
      <DDayOverlayHost />
    </>
  )
}

function PaneScene({ scene: { name, variant } }: { scene: SnapScene }) {
  useSceneSteps(() => {
    setSingleWindow(name.endsWith('_touch'))
    openWithoutDDays()
    // The pane is filled relative to today, not to the sample day as the sheets are.
    if (variant === 'filled') saveSampleDDays(todayKey())
    // Runs as a step, after the setup. The mirror is refreshed first, since today's D-days are
    // then taken from its library: the first two, or none when it is empty.
    const showInPane = () => {
      mirrorPlanner()
      mirrorStore.setState(({ ddayLibrary }) => ({ todayDDays: ddayLibrary.slice(0, 2) }))
    }
    // The repeat button is pressed only in the desktop look; the touch form is pictured with the
    // list as it stands.
    return [showInPane, ...(isTouchForm() ? [] : [press('[data-dday-repeat]', 3)])]
  })
  return (
    <div style={{ display: 'grid', gap: 24, padding: 24, background: 'var(--kit-bg)' }}>
      <DdayPane />
    </div>
  )
}
