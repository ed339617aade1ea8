// What the touch forms show of their tour, by its phase.
import { useHandFontId } from '../../../paper/text/use-hand-font.ts'
import { Boundary, FailureListener } from '../../../ui/boundary.tsx'
import { LAYERS } from '../../../ui/look/layers.ts'
import { GuideCard, GuideResumeCard } from './cards.tsx'
import { giveUp } from './run.ts'
import { useGuideTour } from './state.ts'
import { GuideStepLayer } from './step-layer.tsx'
import './guide.css'

/**
 * The hooks stand before the early return so that their order holds when the phase changes. `step`
 * is undefined while the list has nothing at `index`, and a running tour then shows the waiting
 * sheet. The key on the card makes the outro a fresh mount instead of a reused intro, so its title
 * takes the focus.
 */
export function GuideTourLayer() {
  useHandFontId()
  const phase = useGuideTour((tour) => tour.phase)
  const step = useGuideTour(({ steps, index }) => steps[index])
  if (phase === 'idle') return null
  return (
    <div data-tour-layer className="tour-layer mt-layer on-paper" style={{ zIndex: LAYERS.tour }}>
      <FailureListener value={giveUp}>
        <Boundary name="GuideTour" retryOn={phase}>
          {(phase === 'intro' || phase === 'outro') && <GuideCard key={phase} kind={phase} />}
          {phase === 'resume' && <GuideResumeCard />}
          {phase === 'running' && (step ? <GuideStepLayer step={step} /> : <div className="tour-fill mt-wait" />)}
        </Boundary>
      </FailureListener>
    </div>
  )
}
