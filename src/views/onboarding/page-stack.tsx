// The welcome as a sheet on rings: its page, the one that is leaving, and the buttons and dots at its foot.
import { type ComponentType, useEffect, useState } from 'react'
import {
  FIRST_RUN_STEP_INFO,
  FIRST_RUN_STEPS,
  firstRunBackLabel,
  firstRunCanGo,
  firstRunHasBack,
  firstRunJoining,
  firstRunMerging,
  firstRunNextEnabled,
  firstRunNextLabel,
  firstRunShowsNext,
  firstRunShowsSkip,
  type FirstRunState,
  type FirstRunStep,
  firstRunStepIndex,
  firstRunStepTitle,
} from '../../core/first-run/steps.ts'
import { welcomeText as text } from '../../core/first-run/texts.ts'
import { translate } from '../../core/texts/translate.ts'
import { useHandFontId } from '../../paper/text/use-hand-font.ts'
import { useSyncView } from '../../store/shared/sync-view.ts'
import { onFirstNeed } from '../../ui/first-need.tsx'
import { KitIcon } from '../../ui/icons/icon.tsx'
import { Binding, SheetGrain } from './kit/bound-sheet.tsx'
import { SectionLabel } from './kit/lettering.tsx'
import {
  HighlightLessonPage,
  OnboardingWelcomePage,
  TasksLessonPage,
  TurnLessonPage,
  ViewsLessonPage,
} from './pages/lessons.tsx'
import type { PageProps } from './pages/parts.tsx'
import { OnboardingPlannerPage } from './pages/planner.tsx'
import { OnboardingReadyPage } from './pages/ready.tsx'
import './onboarding.css'

/**
 * Lays the welcome out as one sheet of fixed size with leaves, a footer and a binding. When the
 * step changes, useLeaves keeps the old state beside the new one for a moment, and both are drawn
 * by StepPage so that one can slide out as the other comes in. What the footer offers is worked
 * out from the state, the shelf, the time and the sync view by the first-run functions; its
 * buttons only call actions.
 */
const SHEET = { width: 760, height: 560 }
/**
 * The outgoing page is removed after this time, finished or not, so a longer leaving animation
 * would be cut short.
 */
const LEAF_MS = 500

/**
 * Fetched apart from the other pages, as only somebody who joins from another device needs it.
 */
const JoinPage = onFirstNeed(async () => (await import('./pages/join.tsx')).OnboardingJoinPage)

const pages: Readonly<Record<FirstRunStep, ComponentType<PageProps>>> = {
  welcome: OnboardingWelcomePage,
  planner: OnboardingPlannerPage,
  turn: TurnLessonPage,
  highlight: HighlightLessonPage,
  tasks: TasksLessonPage,
  views: ViewsLessonPage,
  ready: OnboardingReadyPage,
}

export function OnboardingPageStack(props: PageProps) {
  useHandFontId()
  const { state, actions } = props
  // The leaving leaf is drawn with `key - 1`, the key it had while it was current: a page shown
  // under 3 keeps 3 when the next one gets 4. React then moves on with the same element, and the
  // page's local state and scroll survive. Both leaves must stay in one keyed array for this.
  const { leaving, key } = useLeaves(state)
  // Taken from the new state, so both leaves move the same way: going back gives `ob-out-back` and
  // `ob-in-back`.
  const way = state.forward ? '' : '-back'
  return (
    <div className="ob-card on-paper" style={SHEET} data-step={state.step}>
      <SheetGrain />
      <div className="ob-drag" />
      <div className="ob-leaves">
        {[
          leaving && (
            <div key={key - 1} className={`ob-leaf ob-out${way}`} inert>
              <StepPage {...props} state={leaving} active={false} />
            </div>
          ),
          <div key={key} className={`ob-leaf ${leaving ? `ob-in${way}` : ''}`}>
            <StepPage {...props} />
          </div>,
        ]}
      </div>
      <Footer {...props} />
      <Binding kind="weekly" width={SHEET.width} />
      <button
        type="button"
        className="qm-ui paper-quiet ob-close"
        aria-label={translate('닫기')}
        title={text('closeHelp')}
        onClick={actions.close}
      >
        <KitIcon name="xmark" size={10} />
      </button>
    </div>
  )
}

/** The page that is leaving keeps the state in which it was last seen. */
function useLeaves(state: FirstRunState) {
  // `shown` is the state last rendered, `leaving` the page on its way out or null, and `key`
  // counts the step changes.
  const [leaves, setLeaves] = useState({ shown: state, leaving: null as FirstRunState | null, key: 0 })
  const { shown, leaving, key } = leaves
  // Set during render, so React renders again before anything is painted and no frame shows the
  // new page without the old one. States are compared by identity. A change within a step only
  // refreshes `shown`, so the page leaves with its latest state; going from planner to turn puts
  // the planner state in `leaving` and raises the key from 0 to 1.
  if (shown !== state)
    setLeaves(shown.step === state.step ? { ...leaves, shown: state } : { shown: state, leaving: shown, key: key + 1 })
  // Another step change within the half second replaces `leaving`, which clears the old timer and
  // starts a full new one. The update works on the latest leaves, so it cannot bring back an older
  // `shown`.
  useEffect(() => {
    if (!leaving) return
    const timer = setTimeout(() => setLeaves((before) => ({ ...before, leaving: null })), LEAF_MS)
    return () => clearTimeout(timer)
  }, [leaving])
  return leaves
}

function StepPage(props: PageProps) {
  const { step } = props.state
  // Joining swaps the body and label but not the step, so the counter stays put. It is read from
  // the state passed in, so a leaf that was joining still shows the join page while it slides out.
  const joining = firstRunJoining(props.state)
  const Page = pages[step]
  return (
    <>
      <SectionLabel text={joining ? 'SYNC' : FIRST_RUN_STEP_INFO[step].label} size={10}>
        {firstRunStepIndex(step) + 1} / {FIRST_RUN_STEPS.length}
      </SectionLabel>
      {joining ? (
        <div className="ob-sync">
          <JoinPage onCancel={props.actions.leaveJoin} />
        </div>
      ) : (
        <Page {...props} />
      )}
    </>
  )
}

function Footer({ state, shelf, actions, now }: PageProps) {
  const merging = useSyncView(firstRunMerging)
  // Depends on the time as well as the state, so it can change while the page waits. It is also
  // the key of its span, which makes a fresh element for each new wording.
  const label = firstRunNextLabel(state, now)
  return (
    <footer className="ob-foot">
      <button
        type="button"
        className="qm-ui paper-quiet ob-quiet"
        title="Esc"
        disabled={!firstRunHasBack(state, shelf, merging)}
        onClick={actions.back}
      >
        <KitIcon name="chevronLeft" size={12} />
        {firstRunBackLabel(state, shelf)}
      </button>
      <div className="ob-dots" role="tablist" aria-label={text('pages')}>
        {FIRST_RUN_STEPS.map((step, at) => {
          // A shut dot is not disabled: it gets another hint and a data attribute, and its click
          // still goes to `actions.go`.
          const open = firstRunCanGo(state, shelf, step)
          return (
            <button
              key={step}
              type="button"
              role="tab"
              className="qm-ui"
              tabIndex={-1}
              aria-selected={step === state.step}
              aria-label={text('page', { n: at + 1, title: firstRunStepTitle(step) })}
              title={open ? firstRunStepTitle(step) : text('plannerFirst')}
              data-shut={!open || undefined}
              onClick={() => actions.go(step)}
            />
          )
        })}
      </div>
      <button
        type="button"
        className="qm-ui paper-quiet ob-quiet"
        title={text('skipHelp')}
        disabled={!firstRunShowsSkip(state, shelf)}
        onClick={actions.skip}
      >
        {text('skip')}
      </button>
      {firstRunShowsNext(state) && (
        <button
          type="button"
          className="qm-ui paper-primary ob-primary"
          title="Enter"
          disabled={!firstRunNextEnabled(state, now)}
          onClick={actions.primary}
        >
          <span key={label}>{label}</span>
          <KitIcon name="arrowRight" size={13} />
        </button>
      )}
    </footer>
  )
}
