// The first run and the tour of the touch forms.
import { useState } from 'react'
import type { Size } from '../../core/base/rect.ts'
import type { SnapScene } from '../../core/snap/scenes.ts'
import { currentLanguage } from '../../core/texts/translate.ts'
import type { GuideStepId } from '../../core/tours/touch/ids.ts'
import { guideTourSteps } from '../../core/tours/touch/steps.ts'
import { PhoneForm } from '../../devices/phone/phone-form.tsx'
import { TabletForm } from '../../devices/tablet/tablet-form.tsx'
import { PaperViewContext, plainPaper } from '../../paper/frame/page-context.ts'
import { sampleDay, samplePlanner } from '../../paper/sample-planner.ts'
import { navStore } from '../../store/nav/nav-store.ts'
import { weekOf } from '../../store/nav/position.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { publishMirror } from '../../store/shared/publish-mirror.ts'
import type { GuidePhase } from '../../store/tours/presence.ts'
import { firstRunSignals } from '../../ui/state/first-run.ts'
import { FixedToday } from '../../ui/state/today.ts'
import { FirstRunFlow } from '../first-run/touch/flow.tsx'
import { GuideTourLayer } from '../tours/touch/layer.tsx'
import { guideIdle, guideTourContext, guideTourStore } from '../tours/touch/state.ts'
import { drawnBy, inBothLanguages } from './scenes.ts'
import { press, useSceneSteps } from './steps.ts'
import { showAsDevice, showKeyboard } from './touch-device.ts'

const phone = { width: 390, height: 844 }
const tablet = { width: 1180, height: 820 }

/**
 * Builds a step that puts the tour into a phase without walking there. The list of steps is worked
 * out from a wish with the sample planner switched on, and the index is looked up in that same
 * list by id. For 'intro' and 'resume' no id is given, so findIndex answers -1 and no step is
 * current.
 */
const guide = (phase: GuidePhase, id?: GuideStepId) => () => {
  const wish = { ...guideIdle.wish, sample: true }
  const steps = guideTourSteps(guideTourContext(wish))
  guideTourStore.setState({ phase, wish, steps, index: steps.findIndex((step) => step.id === id) })
}

const onward = press('.qm-fr-ink')

/**
 * The size comes first and the steps after it follow in order. The key doubles as the scene's
 * variant, so its spelling matters: prepare and Guide test it for 'guide_dark', the start
 * 'first_run' and the ending 'planner'.
 */
const shown: Readonly<Record<string, readonly [Size, ...(() => void)[]]>> = {
  guide_intro: [phone, guide('intro')],
  guide_resume: [phone, guide('resume')],
  guide_floating: [phone, guide('running', 'daily.dday')],
  guide_docked: [phone, guide('running', 'daily.turn')],
  guide_keyboard: [phone, guide('running', 'daily.write'), () => showKeyboard(330)],
  guide_dark: [phone, guide('running', 'desk.theme')],
  guide_tablet: [tablet, guide('running', 'tools.case')],
  ...Object.fromEntries(
    Object.entries({ narrow: phone, wide: tablet }).flatMap(([name, size]) => [
      [`first_run_${name}_welcome`, [size]],
      [`first_run_${name}_planner`, [size, onward, press('[role="switch"]')]],
      [`first_run_${name}_ready`, [size, onward, onward]],
    ]),
  ),
}

export const scenes = drawnBy(
  Guide,
  inBothLanguages(Object.entries(shown).map(([name, [size]]): SnapScene => ({ name, variant: name, ...size }))),
)

/**
 * Fills the shared stores that the forms read. The width decides the device, with the border at
 * 600: 390 gives a phone, 1180 a tablet.
 */
function prepare({ variant, width }: SnapScene): void {
  showAsDevice({
    device: width > 600 ? 'tablet' : 'phone',
    insets: { top: 24, bottom: 20 },
    dark: variant === 'guide_dark',
  })
  const { entry, data } = samplePlanner(currentLanguage())
  // The planner page of the first run gets an entry marked as the sample; the other variants get
  // the same data under an unmarked entry.
  plannerStore.useMemoryBook(variant!.endsWith('planner') ? { ...entry, isSample: true } : entry, data)
  navStore.getState().set({ day: sampleDay, week: weekOf(sampleDay) })
  firstRunSignals.setState({ replay: true })
  publishMirror()
}

function Guide({ scene }: { scene: SnapScene }) {
  // The initialiser of useState serves as a hook that runs during the first render, so the stores
  // are filled before the forms below are rendered. An effect would come after that first drawing.
  useState(() => prepare(scene))
  // The first element is the size, not a step, and is cut off. The empty step at the end means
  // that even a welcome scene, which has no steps of its own, hands over one.
  useSceneSteps(() => [...(shown[scene.variant!]!.slice(1) as (() => void)[]), () => {}])
  if (scene.variant!.startsWith('first_run')) return <FirstRunFlow firstRun={scene.variant!.endsWith('planner')} />
  return (
    <FixedToday value={sampleDay}>
      <PaperViewContext value={plainPaper}>{scene.width > 600 ? <TabletForm /> : <PhoneForm />}</PaperViewContext>
      <GuideTourLayer />
    </FixedToday>
  )
}
