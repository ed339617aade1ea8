// What the touch tour says before and after its steps.
import { useEffect, useRef } from 'react'
import { GUIDE_SECTION_TINTS, introWords, outroWords } from '../../../core/tours/touch/steps.ts'
import { guideText as text } from '../../../core/tours/touch/texts.ts'
import { PaperGrain } from '../../../paper/frame/paper-sheet.tsx'
import { Icon } from '../../../ui/icons/icon.tsx'
import { anyDialogOpen } from '../../../ui/state/dialog-open.ts'
import { SectionLabel } from '../../onboarding/kit/lettering.tsx'
import { isSyncOffered } from '../../../store/shared/sync-view.ts'
import { useMeasured } from '../anchors.ts'
import { InkButton, MarkedTitle, QuietButton } from './bubble.tsx'
import {
  continueGuideTour,
  declineGuideIntro,
  dismissResume,
  nextGuideStep,
  startGuideTour,
  stopGuideTour,
} from './run.ts'
import { useGuideTour } from './state.ts'

/**
 * Used as a ref, and kept outside the component so that it stays the same function. React would
 * call an inline one again after each render, and the title would take the focus back each time.
 * The null is what React passes on unmounting.
 */
const takeFocus = (title: HTMLElement | null) => title?.focus({ preventScroll: true })

/**
 * Both cards share one frame, and `kind` chooses the words, the tint and the buttons. The last
 * card has only one button, which goes through `nextGuideStep` like the steps themselves.
 */
export function GuideCard({ kind }: { kind: 'intro' | 'outro' }) {
  const wish = useGuideTour((tour) => tour.wish)
  const { title, body } = kind === 'intro' ? introWords({ ...wish, hasSync: isSyncOffered() }) : outroWords(wish)
  // Another open dialog hides the card without ending its phase. When the card comes back its
  // title is mounted anew, and so takes the focus again. This return must stay below the other
  // hooks, whose order may not change between renders.
  if (useMeasured(anyDialogOpen, 200)) return null
  return (
    <div className="tour-fill mt-card-layer">
      <div
        className="mt-card mt-content"
        role="dialog"
        aria-modal
        aria-label={title}
        data-tour-step={kind === 'intro' ? 'intro' : 'end'}
      >
        <PaperGrain opacity={0.45} style={{ borderRadius: 'inherit' }} />
        <SectionLabel text="QUILLMOOR" size={9.5} />
        <h2 ref={takeFocus} tabIndex={-1}>
          <MarkedTitle words={title} tint={GUIDE_SECTION_TINTS[kind === 'intro' ? 'PLANNER' : 'QUILLMOOR']} size={28} />
        </h2>
        <p>{body}</p>
        <footer>
          {kind === 'intro' ? (
            <>
              <QuietButton title={text('later')} onClick={declineGuideIntro} />
              <InkButton title={text('start')} onClick={() => void startGuideTour({ news: wish.news })} />
            </>
          ) : (
            <InkButton title={text('finish')} onClick={nextGuideStep} />
          )}
        </footer>
      </div>
    </div>
  )
}

/**
 * Unlike the intro this does not cover the planner: a press anywhere outside the card dismisses
 * it, and that press still reaches what lies under it.
 */
export function GuideResumeCard() {
  const card = useRef<HTMLDivElement>(null)
  useEffect(() => {
    const onDown = ({ target }: Event) => card.current?.contains(target as Node) || dismissResume()
    // Capturing on the window hears a press even where an element further in stops it. The removal
    // needs the same `true`, or the listener would stay.
    addEventListener('pointerdown', onDown, true)
    return () => removeEventListener('pointerdown', onDown, true)
  }, [])
  return (
    <div ref={card} className="mt-resume" role="dialog" aria-label={text('resumeTitle')}>
      <b>
        <Icon name="mapFill" font={16} style={{ color: '#E5A13A' }} />
        {text('resumeTitle')}
      </b>
      <span>
        <QuietButton title={text('resumeStop')} onClick={stopGuideTour} />
        <InkButton title={text('resumeContinue')} onClick={() => void continueGuideTour()} />
      </span>
    </div>
  )
}
