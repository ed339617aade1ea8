// What the planner window shows of a tour: its stage, or the question about the pads that were stuck on meanwhile.
import { useEffect, useRef } from 'react'
import { useStore } from 'zustand'
import { getBridge } from '../../../bridge/current.ts'
import { padText } from '../../../core/pads/texts.ts'
import { tourText as text } from '../../../core/tours/desktop/texts.ts'
import { useTourPresence } from '../../../store/tours/presence.ts'
import { Boundary, FailureListener } from '../../../ui/boundary.tsx'
import { cycleTab } from '../../../ui/input/focus.ts'
import { LAYERS } from '../../../ui/look/layers.ts'
import { answerPracticeAsk, backTourStep, endPlannerTour, nextTourStep, plannerTourStore } from './run.ts'
import { type TourActions, TourStage } from './stage.tsx'

/**
 * One object for the life of the module, so the stage gets the same actions at every render.
 */
const actions: TourActions = {
  next: nextTourStep,
  back: backTourStep,
  // Wrapped because the stage hands it to onClick as it is: the click event would otherwise arrive
  // as `counted` and be reported as the usage stage in place of 'skip'.
  end: () => endPlannerTour(),
  padSettings: () => getBridge().shell.openSettings('pads'),
}

export function PlannerTourOverlay() {
  const up = useTourPresence(({ plannerTour }) => plannerTour)
  const { topic, steps, index, arrived, practiceAsk } = useStore(plannerTourStore)
  const step = steps[index]
  // Asked before the step, because the question comes after the tour has ended and `steps` is
  // empty by then. With the order reversed, the waiting layer would take the place of the
  // question.
  if (practiceAsk) return <PracticeAsk count={practiceAsk.length} />
  // Between the planners nothing may be written into the wrong one.
  if (!step) return up && <div data-tour-layer className="tour-layer tour-wait" style={{ zIndex: LAYERS.tour }} />
  // `index` counts from 0 and the card from 1: index 0 of 5 steps reads 1 / 5.
  return (
    <FailureListener value={actions.end}>
      <Boundary name="TourStage">
        <TourStage {...{ topic, step, actions }} number={index + 1} count={steps.length} visible={arrived} />
      </Boundary>
    </FailureListener>
  )
}

/**
 * Answers through `answerPracticeAsk`, which resolves the promise that `askAboutPractice` waits
 * for. The planner of the tour is still open meanwhile, since the return begins after the answer.
 */
function PracticeAsk({ count }: { count: number }) {
  const box = useRef<HTMLDivElement>(null)
  useEffect(() => {
    // The focus lands on the button that deletes, so a fresh Enter deletes the pads, while Escape
    // keeps them.
    box.current!.querySelector<HTMLElement>('.paper-primary')!.focus({ preventScroll: true })
    function onKey(event: KeyboardEvent) {
      // Caught on the window before it reaches anything on the page. A first press keeps its
      // default action, so that Enter can still click the focused button.
      event.stopImmediatePropagation()
      // The Enter that ended the tour may still be held.
      if (event.repeat) event.preventDefault()
      else if (event.key === 'Escape') answerPracticeAsk(true)
      else cycleTab(event, box.current!)
    }
    addEventListener('keydown', onKey, true)
    // The capture flag has to match the one above, or the listener would stay.
    return () => removeEventListener('keydown', onKey, true)
  }, [])
  return (
    <div data-tour-layer className="tour-layer tour-ask on-paper" style={{ zIndex: LAYERS.question }}>
      <div
        ref={box}
        className="tour-card"
        role="alertdialog"
        aria-modal
        aria-label={padText('tour.keepAsk')}
        aria-describedby="tour-ask"
      >
        <h2>{padText('tour.keepAsk')}</h2>
        <p id="tour-ask">{text('keepAskInfo', { n: count })}</p>
        <footer>
          <button type="button" className="qm-ui paper-quiet" onClick={() => answerPracticeAsk(true)}>
            {padText('tour.keep')}
          </button>
          <button type="button" className="qm-ui paper-primary" onClick={() => answerPracticeAsk(false)}>
            {padText('tour.delete')}
          </button>
        </footer>
      </div>
    </div>
  )
}
