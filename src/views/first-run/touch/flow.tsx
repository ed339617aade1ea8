// The first run of a phone or a tablet: welcome, a planner, ready. It is also seen again from the settings.
import { useEffect, useLayoutEffect, useRef, useState } from 'react'
import { messageOf } from '../../../core/base/errors.ts'
import { periodEndFor } from '../../../core/calendar/period-choices.ts'
import { draftFields, draftValid, type FirstRunDraft } from '../../../core/first-run/draft.ts'
import {
  type FirstRunState,
  joinOutcome,
  type JoinWay,
  PLANNER_ARRIVAL_WAIT_MS,
} from '../../../core/first-run/steps.ts'
import { welcomeText as text } from '../../../core/first-run/texts.ts'
import type { BookEntry } from '../../../core/records/types.ts'
import { translate } from '../../../core/texts/translate.ts'
import { firstRunCloseFlags } from '../../../core/tours/touch/flags.ts'
import { useHandFontId } from '../../../paper/text/use-hand-font.ts'
import { freeCoverId, newPlannerName } from '../../../store/library/new-planner.ts'
import { createPlanner } from '../../../store/library/planner-requests.ts'
import { todayKey } from '../../../store/nav/moves.ts'
import { plannerStore, usePlannerStore } from '../../../store/planner-store.ts'
import { isSyncOffered, useSyncView } from '../../../store/shared/sync-view.ts'
import { deviceFlagsStore, setDeviceFlags, useDeviceFlags } from '../../../store/tours/device-flags.ts'
import { guideTourDisabled, tourQaParams } from '../../../store/tours/qa.ts'
import { signalFirstRunDone } from '../../../store/tours/tutorial-flags.ts'
import { Icon, Spinner } from '../../../ui/icons/icon.tsx'
import { blurTextField } from '../../../ui/input/focus.ts'
import { hapticFeedback } from '../../../ui/input/haptics.ts'
import { useEscape, useLatest } from '../../../ui/overlays/floating.tsx'
import { openComposerSheet, type PlannerOrder, useComposerSheet } from '../../../ui/state/composer.ts'
import { firstRunSignals } from '../../../ui/state/first-run.ts'
import { overlayStore, useOverlay } from '../../../ui/state/overlay-requests.ts'
import { useWaited } from '../use-waited.ts'
import { FirstRunSheet, useFirstRunWide } from './sheet.tsx'
import { ExistingPlannerStep, PlannerFormStep, ReadyStep, WelcomeStep } from './steps.tsx'

/**
 * The order carries meaning: `go` compares positions to tell forward from back, `back` takes the
 * entry before the current one, and the dots count along it.
 */
const STEPS = ['welcome', 'planner', 'ready'] as const
type Step = (typeof STEPS)[number]
type Variant = FirstRunState['ready']

/** A new owner's sample takes neither the first name nor the first colour. */
function newPlannerDraft(books: readonly BookEntry[]): FirstRunDraft {
  const start = todayKey()
  // Also true for an empty shelf, where there is no name or colour to keep clear of.
  const first = books.every((book) => book.isSample)
  return {
    name: '',
    placeholder: first ? translate('내 플래너') : newPlannerName(books.map((book) => book.name)),
    start,
    hasEnd: false,
    end: periodEndFor(start, 'year1'),
    cover: first ? 0 : freeCoverId(books.map((book) => book.cover)),
  }
}

/**
 * Gives the step to open on and the outcome that the ready step would show. A step named in the QA
 * parameters wins over the real state. Otherwise a device in a group goes straight to 'ready' with
 * the outcome of the join, one with its own planner to 'ready' as 'created', and one without to
 * 'welcome'.
 */
function firstRunStartStep(userBook: boolean, inGroup: boolean, qa = tourQaParams().firstRunStep): [Step, Variant] {
  if (qa === 'welcome' || qa === 'planner') return [qa, 'created']
  // Any other value lands on the last step and, apart from 'ready' itself, serves as the outcome:
  // 'joined' gives ['ready', 'joined'].
  if (qa) return ['ready', qa === 'ready' ? 'created' : qa]
  return inGroup ? ['ready', joinOutcome('join', userBook)] : [userBook ? 'ready' : 'welcome', 'created']
}

export function FirstRunFlow({ firstRun }: { firstRun: boolean }) {
  useHandFontId()
  const { books, activeID = null } = usePlannerStore(({ library }) => library)
  const shelf = { books, activeId: activeID }
  const userBook = books.some((book) => !book.isSample)
  // A merge under way already counts as being in the group, so the flow does not offer a fresh
  // start in the middle of it.
  const inGroup = useSyncView((view) => view.ready && (view.inGroup || view.merging))
  const inSettings = useOverlay(({ settings }) => settings !== null)
  const underWizard = useComposerSheet(({ open }) => open !== null)
  const status = useDeviceFlags((flags) => flags.status)
  // Fixed at mount. Making a planner changes what the gate passes as firstRun, and the flow must
  // not turn into another one halfway through.
  const [mode] = useState(() => (firstRun ? 'first' : firstRunSignals.getState().replay ? 'replay' : 'new'))
  const [{ step, reached, forward }, setPlace] = useState(() => {
    const [at, variant] =
      mode === 'first'
        ? firstRunStartStep(userBook, inGroup)
        : ([mode === 'new' ? 'planner' : 'welcome', 'created'] as const)
    return { step: at, reached: variant, forward: true }
  })
  const [draft, setDraft] = useState(() => newPlannerDraft(books))
  // Set from the start only when a further planner was asked for; elsewhere a person who has one
  // sees it first and must choose to add another.
  const [composing, setComposing] = useState(mode === 'new')
  // Counts the presses on the keep-waiting button. It is handed to useWaited as the third argument
  // and is the only thing such a press changes.
  const [waits, setWaits] = useState(0)
  // Worked out on each render instead of stored, so 'waiting' turns into 'joined' as soon as a
  // planner that is no sample stands on the shelf, without any event.
  const variant = reached === 'waiting' && userBook ? 'joined' : reached
  const waiting = step === 'ready' && variant === 'waiting'
  const waitedOut = useWaited(waiting, PLANNER_ARRIVAL_WAIT_MS, waits)
  const showsForm = step === 'planner' && (!userBook || composing)
  // A first run cannot be left before there is a planner of one's own; a replay or a further
  // planner can be left at any time.
  const mayClose = mode !== 'first' || userBook
  const covered = inSettings || underWizard

  // Each move to the planner step starts a new draft, made from the shelf as it is now, so what
  // was typed before is dropped. Without an outcome the stored one is kept. A move to the same
  // step counts as backward, since its position is not greater.
  function go(to: Step, outcome: Variant = reached): void {
    blurTextField()
    if (to === 'planner') setDraft(newPlannerDraft(books))
    setPlace({ step: to, reached: outcome, forward: STEPS.indexOf(to) > STEPS.indexOf(step) })
  }
  const lastJoin = (): JoinWay => firstRunSignals.getState().joined?.how ?? 'join'

  // Taking back `replay` matters for the next opening, which would otherwise start as a replay
  // instead of a new planner. The flags are written without waiting for the result, so the sheet
  // goes away at once.
  function close(withFlags: boolean): void {
    if (withFlags) void setDeviceFlags(firstRunCloseFlags(deviceFlagsStore.getState().status))
    if (mode === 'first') signalFirstRunDone()
    firstRunSignals.setState({ replay: false })
    overlayStore.getState().setOnboarding(false)
  }

  // A failure becomes a notice and null, so the caller sees the same answer as for a planner that
  // was not made, and the flow stays on its step.
  async function make(order: PlannerOrder): Promise<string | null> {
    // The gate would take the sheet away as soon as there is a planner.
    overlayStore.getState().setOnboarding(true)
    try {
      const id = await createPlanner(order, order)
      if (id === null) return null
      hapticFeedback.success()
      // If the person steps back from 'ready', the planner step now shows the finished planner and
      // not the form again.
      setComposing(false)
      if (mode === 'new') close(false)
      else go('ready', 'created')
      return id
    } catch (error) {
      plannerStore.pushNotice({ level: 'error', message: text('flow.failed', { reason: messageOf(error) }) })
      return null
    }
  }

  // The order of the cases matters. A wait that has run out happens on the ready step, so it has
  // to be caught before the case that closes; there the button leads to making a planner. On the
  // planner step the button moves on if a planner is shown and opens the composer sheet if the
  // form is.
  function primary(): void {
    if (step === 'welcome' || waitedOut) go('planner', 'created')
    else if (step === 'ready') close(true)
    else if (!showsForm) go('ready', mode === 'first' && inGroup ? joinOutcome(lastJoin(), true) : 'created')
    else if (draftValid(draft))
      openComposerSheet({ mode: 'create', firstRun: mode !== 'new', draft: draftFields(draft), make })
  }

  // Composing beside an existing planner is left by dropping the form, not by going a step back;
  // the button's label follows the same value.
  const cancels = mode === 'new' || (step === 'planner' && composing && userBook)
  // Answers whether the press was used. It is false only on the welcome step of a first run
  // without a planner of one's own, the same case in which holdsBack is false on the sheet. From
  // 'ready', at position 2, it goes to position 1, the planner step.
  function back(): boolean {
    if (mode === 'new') close(false)
    else if (cancels) setComposing(false)
    else if (step !== 'welcome') go(STEPS[STEPS.indexOf(step) - 1]!)
    else if (mayClose) close(mode === 'first')
    else return false
    return true
  }

  // The effects below run rarely and would otherwise hold on to the `go`, userBook and step of an
  // older render.
  const latest = useLatest({ back, covered, joined: () => go('ready', joinOutcome(lastJoin(), userBook)), step })
  useEscape(back, !covered)
  // Only a first run announces itself as up and listens for a join. Leaving takes back both, so
  // nothing calls into a flow that is gone.
  useEffect(() => {
    if (mode !== 'first') return
    firstRunSignals.setState({ up: true })
    // The signals store holds other fields too; comparing `joined` keeps changes of `up` or
    // `replay` from moving the flow.
    const stop = firstRunSignals.subscribe((now, before) => now.joined !== before.joined && latest.current.joined())
    return () => {
      stop()
      firstRunSignals.setState({ up: false })
    }
  }, [mode, latest])
  // Waits for the settings to close, so a group joined from there does not turn the page
  // underneath them.
  const arrived = mode === 'first' && inGroup && !inSettings
  // Runs when `arrived` changes and not on each step, so a person may still walk back from
  // 'ready'. The void keeps React from taking the result for a cleanup function.
  useEffect(() => void (arrived && latest.current.step !== 'ready' && latest.current.joined()), [arrived, latest])

  const wide = useFirstRunWide()
  // Names what is on show, for example 'planner true' for the form and 'planner false' for the
  // existing planner. As a key it remounts the content when either part changes, even within one
  // step.
  const face = `${step} ${showsForm}`
  const scroller = useRef<HTMLDivElement>(null)
  // A layout effect runs before the browser paints, so the new face is not first seen scrolled
  // down.
  useLayoutEffect(() => void (face && scroller.current!.scrollTo(0, 0)), [face])
  // Decides only which closing line the ready step shows; the flow does not start a tour here.
  const tourNext = (status === null || status === 'due') && !guideTourDisabled() && !tourQaParams().firstRunStep
  const labels = {
    welcome: text('flow.begin'),
    planner: !showsForm ? text('flow.next') : mode === 'new' ? translate('만들고 펼치기') : translate('플래너 만들기'),
    ready: waitedOut ? translate('새 플래너 만들기') : text('flow.open'),
  }
  return (
    <FirstRunSheet
      label={mode === 'new' ? translate('새 플래너 만들기') : text('flow.title')}
      wide={wide}
      step={step}
      covered={covered}
      holdsBack={mayClose || step !== 'welcome'}
    >
      <div ref={scroller} className="qm-fr-scroll">
        <div key={face} className={`qm-fr-step ${forward ? '' : 'back'}`}>
          {step === 'welcome' && <WelcomeStep wide={wide} />}
          {showsForm && (
            <PlannerFormStep {...{ draft, setDraft, wide }} onSubmit={primary}>
              {mode === 'first' && !userBook && isSyncOffered() && (
                <button
                  type="button"
                  className="qm-ui paper-quiet qm-fr-quiet qm-fr-link"
                  onClick={() => overlayStore.getState().openSettings('sync')}
                >
                  <Icon name="sync" font={13} weight="semibold" />
                  {text('join.touch')}
                </button>
              )}
            </PlannerFormStep>
          )}
          {step === 'planner' && !showsForm && (
            <ExistingPlannerStep shelf={shelf} onCompose={() => setComposing(true)} />
          )}
          {step === 'ready' && (
            <ReadyStep
              {...{ shelf, tourNext }}
              variant={waitedOut ? 'waitedOut' : variant}
              onKeepWaiting={() => setWaits(waits + 1)}
            />
          )}
        </div>
      </div>
      <footer className="qm-fr-foot">
        <span>
          {(step !== 'welcome' || mode === 'replay') && (
            <button type="button" className="qm-ui paper-quiet qm-fr-quiet" onClick={back}>
              {cancels ? translate('취소') : step === 'welcome' ? translate('닫기') : text('flow.back')}
            </button>
          )}
        </span>
        {mode !== 'new' && (
          <span className="qm-fr-dots" role="img" aria-label={`${STEPS.indexOf(step) + 1} / ${STEPS.length}`}>
            {STEPS.map((each) => (
              <i key={each} className={each === step ? 'on' : undefined} />
            ))}
          </span>
        )}
        <button
          type="button"
          className="qm-ui paper-primary qm-fr-ink"
          data-testid="first-run-primary"
          disabled={(showsForm && !draftValid(draft)) || (waiting && !waitedOut)}
          onClick={primary}
        >
          {waiting && !waitedOut && <Spinner size={16} />}
          {labels[step]}
        </button>
      </footer>
    </FirstRunSheet>
  )
}
