// Pads and stickers under the fingers: the phone's panel and desk, the tablet's menu and memo page, and the two sheets of pads.
import { useState } from 'react'
import { type Point, rectCentre } from '../../core/base/rect.ts'
import { deskLoc } from '../../core/pads/desk/squares.ts'
import type { PadSize } from '../../core/pads/geometry.ts'
import type { DayKey } from '../../core/records/types.ts'
import { type SampleText, say } from '../../core/samples/sample-text.ts'
import type { SnapScene } from '../../core/snap/scenes.ts'
import { currentLanguage } from '../../core/texts/translate.ts'
import { activePaperCamera } from '../../devices/phone/camera/paper-camera.ts'
import { PhoneForm } from '../../devices/phone/phone-form.tsx'
import { TabletForm } from '../../devices/tablet/tablet-form.tsx'
import { zoomController } from '../../devices/tablet/zoom.ts'
import { AllPadsHost } from '../../devices/touch/pads/all-pads.tsx'
import { QuickPadHost } from '../../devices/touch/pads/quick-pad.tsx'
import { openQuickPad } from '../../devices/touch/pads/sheet-state.ts'
import { deskPadHintShown } from '../../devices/touch/pads/surface.tsx'
import { PaperViewContext, plainPaper } from '../../paper/frame/page-context.ts'
import { openAllPadsSheet } from '../../paper/pads/desk/all-pads-store.ts'
import { memoViewEvent, memoViewStore } from '../../paper/pads/desk/memo-view.ts'
import { type DrawerTab, openPadDrawer } from '../../paper/pads/drawer/drawer-store.ts'
import { readyBookId } from '../../paper/pads/page-in-front.ts'
import { sampleDay, samplePlanner } from '../../paper/sample-planner.ts'
import { navStore } from '../../store/nav/nav-store.ts'
import { weekOf } from '../../store/nav/position.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { publishMirror } from '../../store/shared/publish-mirror.ts'
import { sharedStore } from '../../store/shared/view-state.ts'
import { FixedToday } from '../../ui/state/today.ts'
import { drawnBy, inBothLanguages } from './scenes.ts'
import { notYet, press, useSceneSteps } from './steps.ts'
import { showAsDevice } from './touch-device.ts'

/**
 * Draws pads and stickers in the phone and tablet forms, together with the two sheets of pads.
 * During the first render the sample planner is opened and the pads of this table are stuck beside
 * its page; the steps found under the scene's variant then open a panel, move the paper or act out
 * a finger. Device and darkness are read from the scene's name instead, so a dark copy can keep
 * the variant and with it the steps.
 */
const SAMPLES: readonly [
  pinned: boolean,
  sz: PadSize,
  look: string,
  side: 'l' | 'r',
  dx: number,
  dy: number,
  text: SampleText,
][] = [
  [
    true,
    'm',
    'base/butter',
    'l',
    40,
    20,
    ['이번 달 목표\n책 세 권 읽기\n주 3회 달리기', 'This month\nRead three books\nRun three times a week'],
  ],
  [true, 's', 'base/cat', 'r', 60, 330, ['고양이 밥 주문', 'Order cat food']],
  [
    false,
    'm',
    'base/mint',
    'l',
    60,
    540,
    ['장보기\n우유, 달걀\n사과 한 봉지', 'Groceries\nMilk, eggs\nA bag of apples'],
  ],
  [false, 's', 'base/blossom', 'l', 130, 800, ['엄마 생신 선물', 'Mom’s present']],
]

/**
 * A planner must be open already, as its id is needed for every pad. Pinned pads get the place
 * "pin", the others "d:" and the day's key, which ties them to that day.
 */
function stickSampleDeskPads(day: DayKey): void {
  for (const [pinned, sz, look, side, dx, dy, text] of SAMPLES)
    plannerStore.pads.create(readyBookId()!, {
      loc: deskLoc(pinned ? 'pin' : `d:${day}`, side, dx, dy),
      sz,
      look,
      text: say(text),
    })
}

interface Shown {
  readonly width: number
  readonly height: number
  readonly steps: readonly (() => void)[]
}

const phone = { width: 390, height: 844 }
const upright = { width: 820, height: 1180 }
const lying = { width: 1180, height: 820 }
/**
 * An empty step, placed where the page needs a turn to draw what the step before has opened.
 */
const wait = () => {}
/**
 * The drawer opens when the step runs, not when the table below is built. The wait after it lets a
 * following press or carry find the panel's contents.
 */
const panel = (tab: DrawerTab) => [() => openPadDrawer(tab), wait]

/**
 * Asks for the camera only when the step runs, since there is none before the phone's paper is
 * mounted. Half of fitU makes the paper small enough to leave desk around it.
 */
function lieOnDesk(): void {
  const camera = activePaperCamera()!
  camera.drive(camera.aims.centredCam(0.5 * camera.aims.fitU), 'free')
}

/** A finger that comes down on something once it is there, holds it, and then rests at a point. */
function carry(selector: string, to: Point): (() => void)[] {
  // Shared by all the events, because the same pointer id is what makes them one finger.
  const finger = { pointerId: 7, pointerType: 'touch', isPrimary: true, bubbles: true }
  const down = () => {
    const element = document.querySelector(selector)
    // Answering notYet instead of throwing lets the step be tried again until the element has
    // appeared.
    if (!element) return notYet
    // Measured at the moment of the press, so a panel that has moved since it opened is still hit
    // in its middle.
    const { x, y } = rectCentre(element.getBoundingClientRect())
    return element.dispatchEvent(new PointerEvent('pointerdown', { ...finger, clientX: x, clientY: y }))
  }
  // Sent to the window and not to the element, so it reaches listeners there even after the finger
  // has left what it picked up.
  const move = () => void dispatchEvent(new PointerEvent('pointermove', { ...finger, clientX: to.x, clientY: to.y }))
  // The second move goes to the same point after a pause, so whatever has begun in between also
  // gets a position. No pointerup follows: the pad is still in hand when the picture is taken.
  return [down, move, wait, move]
}

/**
 * A key is both the scene's name and its variant. Those that begin with "tablet" get the tablet
 * form, and the rest, touch_all_pads and quick_pad among them, get the phone.
 */
const shown: Readonly<Record<string, Shown>> = {
  phone_decorate: { ...phone, steps: panel('pad') },
  phone_decorate_small: { width: 320, height: 568, steps: panel('pad') },
  phone_decorate_stickers: { ...phone, steps: panel('deco') },
  phone_decorate_sheet: { ...phone, steps: [...panel('deco'), press('[data-sheet-cover]')] },
  phone_pads: { ...phone, steps: [lieOnDesk, wait] },
  phone_pads_pill: { ...phone, steps: [wait] },
  phone_pads_guides: { ...phone, steps: [lieOnDesk, wait, ...carry('[data-touch-desk-pad]', { x: 60, y: 470 })] },
  tablet_decorate: { ...upright, steps: panel('pad') },
  tablet_decorate_narrow: { width: 400, height: 860, steps: panel('pad') },
  tablet_decorate_sheet: { ...lying, steps: [...panel('deco'), press('[data-sheet-cover]')] },
  tablet_decorate_ghost: {
    ...lying,
    steps: [...panel('pad'), ...carry('[data-dec-look="base/bear"]', { x: 420, y: 240 })],
  },
  tablet_memo: { ...upright, steps: [wait, press('[data-memo-tab]'), wait] },
  tablet_memo_book: {
    ...lying,
    steps: [wait, press('[data-memo-tab]'), () => zoomController.zoomTo(0.6, undefined, false)],
  },
  touch_all_pads: { ...phone, steps: [openAllPadsSheet, wait, press('.tp-run [aria-expanded]', 2)] },
  quick_pad: { ...phone, steps: [openQuickPad, wait] },
}

const all = Object.entries(shown).map(([name, { width, height }]): SnapScene => ({
  name,
  variant: name,
  width,
  height,
}))
/**
 * These must match keys of the table exactly; a name without a match simply yields no dark scene.
 */
const darkOnes = ['phone_decorate', 'tablet_decorate_sheet', 'touch_all_pads']

/**
 * The copy phone_decorate_dark still has the variant phone_decorate, under which its steps are
 * found.
 */
export const scenes = drawnBy(TouchPads, [
  ...inBothLanguages(all),
  ...all.filter(({ name }) => darkOnes.includes(name)).map((scene) => ({ ...scene, name: `${scene.name}_dark` })),
])

function openSample({ name }: SnapScene): void {
  showAsDevice({
    device: name.startsWith('tablet') ? 'tablet' : 'phone',
    insets: { top: 24, bottom: 20 },
    dark: name.endsWith('_dark'),
  })
  const { entry, data } = samplePlanner(currentLanguage())
  // The planner has to be open and its day set before the pads are stuck further down, since they
  // are created in the open book.
  plannerStore.useMemoryBook(entry, data)
  sharedStore.setState({ kind: 'daily' })
  navStore.getState().set({ day: sampleDay, week: weekOf(sampleDay) })
  // The memo view is kept in a store outside this component and may already be on; the event is
  // sent only in that case.
  if (memoViewStore.getState().on) memoViewEvent('tab')
  // Marked as seen beforehand, so the hint does not lie over the pads in the picture.
  deskPadHintShown.set(true)
  stickSampleDeskPads(sampleDay)
  publishMirror()
}

function TouchPads({ scene }: { scene: SnapScene }) {
  // Opened in the initialiser so that the chosen form finds device, planner and pads at its first
  // render.
  useState(() => openSample(scene))
  useSceneSteps(() => shown[scene.variant!]!.steps)
  return (
    <FixedToday value={sampleDay}>
      <PaperViewContext value={plainPaper}>
        {scene.name.startsWith('tablet') ? <TabletForm /> : <PhoneForm />}
      </PaperViewContext>
      <AllPadsHost />
      <QuickPadHost />
    </FixedToday>
  )
}
