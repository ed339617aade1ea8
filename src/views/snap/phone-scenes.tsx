// The phone form: a day whole, written on and painted, curling and on its desk; the week, the month, and the places of its bars.
import { useState } from 'react'
import { mobileCurlSession } from '../../book/turn/raster-curl.ts'
import type { MonthlyLook } from '../../core/page-plan/looks.ts'
import { extSet } from '../../core/records/ext-bag.ts'
import type { PageKind } from '../../core/records/types.ts'
import type { SnapScene } from '../../core/snap/scenes.ts'
import { currentLanguage } from '../../core/texts/translate.ts'
import { standardClock } from '../../core/timetable/clock.ts'
import { slotRangeText } from '../../core/timetable/slots.ts'
import { startStroke } from '../../core/timetable/strokes.ts'
import type { PhoneBarPlacement } from '../../core/touch/bar-placement.ts'
import { activePaperCamera } from '../../devices/phone/camera/paper-camera.ts'
import { PhoneForm } from '../../devices/phone/phone-form.tsx'
import { toolBarPlace } from '../../devices/touch/bar-place.ts'
import { offerUndo } from '../../devices/touch/paint/undo-snack.tsx'
import { PaperViewContext, plainPaper } from '../../paper/frame/page-context.ts'
import { sampleDay, samplePlanner } from '../../paper/sample-planner.ts'
import { editTaskRow } from '../../paper/tasks/row-editing.ts'
import { strokeDraftStore, tellStroke } from '../../paper/timetable/stroke-draft.ts'
import { navStore } from '../../store/nav/nav-store.ts'
import { weekOf } from '../../store/nav/position.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { publishMirror } from '../../store/shared/publish-mirror.ts'
import { sharedStore } from '../../store/shared/view-state.ts'
import type { Edges } from '../../ui/state/device.ts'
import { FixedToday } from '../../ui/state/today.ts'
import { timetableTool } from '../../ui/state/tool.ts'
import { writeEvents } from './sample-months.ts'
import { drawnBy, inBothLanguages } from './scenes.ts'
import { press, useSceneSteps } from './steps.ts'
import { showAsDevice, showKeyboard } from './touch-device.ts'

/**
 * Draws the whole phone form in the states listed in `shown`, each described by its window, insets
 * and the steps that lead to it. The scenes are made from that table, and `Phone` finds the entry
 * again by the scene's variant. The planner, the device and the place of the bars are set up
 * during the first render, before the form is drawn. The steps then act on the live form through
 * its camera, its stores and its elements, and a state may add its own test of when it is drawn.
 */
interface Shown {
  readonly width: number
  readonly height: number
  readonly insets: Partial<Edges>
  readonly kind?: PageKind
  readonly place?: PhoneBarPlacement
  readonly month?: MonthlyLook
  /** The most pens, a long name and the largest letters. */
  readonly crowded?: true
  readonly steps?: readonly (() => void)[]
  readonly isDrawn?: () => boolean
}

const upright = { width: 390, height: 844, insets: { top: 47, bottom: 34 } }
/**
 * Turned on its side, the phone has its large insets at the left and right instead of at the top.
 */
const lying = { width: 844, height: 390, insets: { left: 47, right: 47, bottom: 21 } }
const small = { width: 320, height: 568, insets: { top: 20 }, crowded: true } as const

/**
 * Gives back a step. The camera is looked up when the step runs, as there may be none while the
 * table is built. Without animation the view is in place at once.
 */
const go = (view: 'write' | 'time') => () => activePaperCamera()?.go(view, { animate: false })
/**
 * An empty step that follows `write`, so that the row and the keyboard get one more turn before
 * the steps end.
 */
const wait = () => {}

function write(): void {
  editTaskRow(plannerStore, sampleDay, 4)
  // Four tenths of the window: 338 of 844 upright, 227 of 568 on the small phone.
  showKeyboard(Math.round(0.4 * innerHeight))
}

function paint(): void {
  // Measures anew at each call, and the draft keeps the function itself, so later readers get the
  // current place of the timetable.
  const layer = () => document.querySelector('[data-timetable]')!.getBoundingClientRect()
  const { data, day } = plannerStore.getState()
  // Starts the stroke at slot 102, and the draft below carries it on to slot 110.
  const begun = startStroke(timetableTool(data.prefs.categories), standardClock, day(sampleDay).slots, 102)
  const { x, y, width, height } = layer()
  const draft = {
    press: { pointerId: 1, pointerType: 'touch', x, y, surface: 'daily', day: sampleDay, layer },
    stroke: { ...begun, current: 110, moved: true },
  } as const
  strokeDraftStore.setState({ draft })
  // Points at the middle of the slot where the stroke stands. With six slots to a row, 110 is 18
  // rows and 2 slots, hence 2.5 of 6 across and 18.5 of 24 down. The point and the slot have to be
  // changed together.
  tellStroke('move', draft, { clientX: x + (width * 2.5) / 6, clientY: y + (height * 18.5) / 24 })
}

/** Holds the page half turned as soon as it can be curled. */
function isCurled(): boolean {
  const curl = mobileCurlSession()
  // The test is asked repeatedly, but the swipe begins only while the session is idle. Later calls
  // just read how far the page has turned, and without a session the answer is no.
  if (curl?.isIdle && curl.touchSwipe('began', -1)) curl.touchSwipe('changed', -720)
  return (curl?.status.progress ?? 0) > 0.3
}

/**
 * Stands in for a long press on the third highlighter. The event has to bubble, as React listens
 * at the root and not on the pen, and at least three pens must be there.
 */
const holdPen = () =>
  document.querySelectorAll('.ph-pen.hl')[2]!.dispatchEvent(new MouseEvent('contextmenu', { bubbles: true }))

function lieOnDesk(): void {
  // Scales the page to 0.62 of `fitU`, which leaves the desk in view around it.
  const camera = activePaperCamera()!
  camera.drive(camera.aims.centredCam(0.62 * camera.aims.fitU), 'free')
}

const shown: Readonly<Record<string, Shown>> = {
  day: upright,
  day_wide: lying,
  write: { ...upright, steps: [go('write'), write, wait] },
  time: { ...upright, steps: [go('time'), paint] },
  painted: { ...upright, steps: [go('time'), () => offerUndo('paint', slotRangeText(18, 29))] },
  curl: { ...upright, isDrawn: isCurled },
  desk: { ...upright, steps: [lieOnDesk] },
  week: { ...upright, kind: 'weekly' },
  week_time: { ...upright, kind: 'weekly', steps: [go('time')] },
  week_wide: { ...lying, kind: 'weekly' },
  month: { ...upright, kind: 'monthly' },
  month_events: { ...upright, kind: 'monthly', month: 'events' },
  month_ledger: { ...upright, kind: 'monthly', month: 'ledger' },
  pen_held: { ...upright, steps: [holdPen] },
  bars: { ...upright, place: 'bottom', steps: [press('.ph-concept-btn')] },
  bars_default: { ...upright, steps: [press('.ph-concept-btn')] },
  bars_top: { ...upright, place: 'top' },
  bars_swap: { ...upright, place: 'swap' },
  small,
  small_write: { ...small, steps: [go('write'), write, wait] },
}

/**
 * Only the name, variant and size go into the scene. Kind, insets and steps stay in `shown`, so
 * the variant must remain its key.
 */
const all = Object.entries(shown).map(([variant, { width, height }]): SnapScene => ({
  name: `phone_${variant}`,
  variant,
  width,
  height,
}))

/**
 * The dark scenes change only the name. Their variant still finds the same entry, and `Phone`
 * reads the ending `_dark`.
 */
export const scenes = drawnBy(Phone, [
  ...inBothLanguages(all),
  ...all
    .filter(({ variant }) => variant === 'day' || variant === 'week')
    .map((scene) => ({ ...scene, name: `${scene.name}_dark` })),
])

function openSample({ kind = 'daily', insets, place = 'default', month, crowded }: Shown, dark: boolean): void {
  showAsDevice({ device: 'phone', insets, dark })
  toolBarPlace.set(place)
  const { entry, data } = samplePlanner(currentLanguage())
  const own = data.prefs.categories
  // A crowded phone gets twelve pens by repeating its own. Repeated ones take an id of 100 plus
  // their place, so that two pens do not share one: with five of its own, the sixth copies the
  // first and gets 105.
  const categories = Array.from(
    { length: crowded ? 12 : own.length },
    (_, at) => own[at] ?? { ...own[at % own.length]!, id: 100 + at },
  )
  if (crowded) document.documentElement.style.setProperty('--qm-font-scale', '2')
  const name = crowded ? `${entry.name} `.repeat(4) : entry.name
  plannerStore.useMemoryBook({ ...entry, name }, { ...data, prefs: { ...data.prefs, categories } })
  // The look and the events are written into the open book, so they come after it has been opened.
  if (month) plannerStore.stepCleanup((draft) => extSet(draft, 'looks', 'pages', { m: month }))
  if (month === 'events') writeEvents(plannerStore, sampleDay.slice(0, 7))
  sharedStore.setState({ kind, category: own[1]!.id })
  navStore.getState().set({ day: sampleDay, week: weekOf(sampleDay) })
  // Comes last, so that the mirror carries the book, the kind, the pen and the day set above.
  publishMirror()
}

function Phone({ scene }: { scene: SnapScene }) {
  const state = shown[scene.variant!]!
  // `useState` serves to run this once, and before `PhoneForm` renders. An effect would come too
  // late for the form's first render.
  useState(() => openSample(state, scene.name.endsWith('_dark')))
  useSceneSteps(() => state.steps ?? [], state.isDrawn)
  return (
    <FixedToday value={sampleDay}>
      <PaperViewContext value={plainPaper}>
        <PhoneForm />
      </PaperViewContext>
    </FixedToday>
  )
}
