// The planner wizard: one step at a time in a frame, with its keys and its ways of closing.
import {
  type ComponentType,
  type CSSProperties,
  type KeyboardEvent,
  useContext,
  useEffect,
  useRef,
  useState,
} from 'react'
import { createPortal } from 'react-dom'
import { useLeftOutQuestion } from '../../../book/shelf/editor/left-out-question.tsx'
import { getBridge } from '../../../bridge/current.ts'
import { tidyBookFields } from '../../../core/page-plan/draft.ts'
import { composeEntryText } from '../../../core/page-plan/entry-texts.ts'
import { weekdayListText, wizardText } from '../../../core/page-plan/wizard-texts.ts'
import { usageStage, usageView } from '../../../core/usage/usage.ts'
import { CalendarWizardStep } from '../../../paper/calendar-link/wizard-step.tsx'
import { useWindowRoom } from '../../../paper/frame/page-frame.tsx'
import { coverEditor } from '../../../store/cover-editor/state.ts'
import { todayKey } from '../../../store/nav/moves.ts'
import { askBeforeWeekend } from '../../../store/device/options.ts'
import { plannerStore } from '../../../store/planner-store.ts'
import { Boundary } from '../../../ui/boundary.tsx'
import { useBackButton } from '../../../ui/input/back-button.ts'
import { pressEscape } from '../../../ui/input/back-step.ts'
import { isEnterKey, isEscapeKey } from '../../../ui/input/composition.ts'
import { cycleTab, isEditableTarget } from '../../../ui/input/focus.ts'
import { isNobodys } from '../../../ui/input/type-ahead.ts'
import { LAYERS } from '../../../ui/look/layers.ts'
import { ConfirmDialog } from '../../../ui/overlays/dialogs.tsx'
import { overlayPlace, useFocusReturn, useLatest } from '../../../ui/overlays/floating.tsx'
import {
  closeComposerSheet,
  useComposerSheet,
  type WizardOpenRequest,
  type WizardStep,
} from '../../../ui/state/composer.ts'
import { isTouchForm, useDevice, useDeviceKind } from '../../../ui/state/device.ts'
import { InComposeWindow, seedComposeStore } from '../own-window.ts'
import { AdvancedRulesDialog } from '../rules/dialog.tsx'
import { CoverStep } from '../steps/cover.tsx'
import { DaysStep } from '../steps/days.tsx'
import { InsertsStep } from '../steps/inserts.tsx'
import { MonthLookStep, WeekLookStep } from '../steps/looks.tsx'
import { PreviewStep } from '../steps/preview.tsx'
import { TemplateStep } from '../steps/templates.tsx'
import { SessionContext, type StepRoom, useSession, useWizard } from './context.ts'
import { finishWizard } from './finish.ts'
import { Footer, SidePanel, StepHead, TopBand } from './frame.tsx'
import { keepChoices, resumeChoices } from './kept-choices.ts'
import { wizardLayout } from './layout.ts'
import { startWizard, type WizardSession } from './session.ts'

export function WizardHolder() {
  const request = useComposerSheet(({ open }) => open)
  // The key joins mode, book and step, so a request that differs in one of them mounts a new Run
  // with a new session. An equal one keeps the running session.
  return request && <Run key={[request.mode, request.bookId, request.step].join('|')} request={request} />
}

/**
 * The session is made once per mount, in the state initializer. resumeChoices runs there too,
 * ahead of the first drawing. If startWizard gives nothing, nothing is drawn and the effect closes
 * the sheet.
 */
function Run({ request }: { request: WizardOpenRequest }) {
  const [session] = useState(() => {
    const begun = startWizard(request, plannerStore.getState(), todayKey())
    if (begun) resumeChoices(begun)
    return begun
  })
  useEffect(() => (session ? keepChoices(session) : closeComposerSheet()), [session])
  return session && <PlannerWizard session={session} />
}

export const PlannerWizard = ({ session }: { session: WizardSession }) =>
  createPortal(
    <SessionContext value={session}>
      <Dialog />
    </SessionContext>,
    overlayPlace(),
  )

interface StepRow {
  readonly Step: ComponentType<StepRoom & { readonly onAdvanced: () => void }>
  /** What reaching it is counted as. */
  readonly stage?: string
}

/**
 * Steps may share a stage: from week to month it stays 'looks', so the counting effect in Dialog
 * doesn't run again. Preview has none and counts nothing.
 */
const stepRows: Readonly<Record<WizardStep, StepRow>> = {
  start: { Step: TemplateStep, stage: 'start' },
  days: { Step: DaysStep, stage: 'days' },
  week: { Step: WeekLookStep, stage: 'looks' },
  month: { Step: MonthLookStep, stage: 'looks' },
  inserts: { Step: InsertsStep, stage: 'inserts' },
  cover: { Step: CoverStep, stage: 'cover' },
  calendar: { Step: CalendarStep, stage: 'cover' },
  preview: { Step: PreviewStep },
}

function CalendarStep() {
  const session = useSession()
  const on = useWizard(({ calendarOn }) => calendarOn)
  return <CalendarWizardStep on={on} onChange={(calendarOn) => session.set({ calendarOn })} />
}

function Dialog() {
  const session = useSession()
  const step = useWizard((state) => state.step)
  const ownWindow = useContext(InComposeWindow)
  const device = useDeviceKind()
  const insets = useDevice((state) => state.insets)
  const { side, room, ...size } = wizardLayout({
    device,
    ownWindow,
    window: useWindowRoom(),
    insets,
    onCover: step === 'cover',
  })
  const [over, setOver] = useState<'question' | 'weekdays' | 'looks' | 'rules' | null>(null)
  const { mayMove, question } = useLeftOutQuestion()
  const panel = useRef<HTMLDivElement>(null)
  useFocusReturn(panel, () => panel.current)

  // Stands before the stage effect because effects run in their written order: 'open' is counted
  // ahead of the first step's stage.
  useEffect(() => {
    usageView('compose')
    usageStage('compose', 'open')
  }, [])
  const { Step, stage } = stepRows[step]
  useEffect(() => void (stage && usageStage('compose', stage)), [stage])

  // The cover's drafts are written first, so that session.changed is read with them in place.
  // While the session is busy the request is dropped. With changes the question comes up, without
  // them the sheet closes at once.
  function askToClose() {
    session.cover.store.writeDrafts()
    if (session.now.busy) return
    if (session.changed) setOver('question')
    else closeComposerSheet()
  }
  // Forward on the last step there is no neighbour, and saving begins. With turnedOff.written at 3
  // and askBeforeWeekend() true, 'weekdays' opens and its confirm calls askOfLooks. With 0 and no
  // repeats, askOfLooks runs directly. Back on the first step does nothing.
  function go(way: 1 | -1) {
    const to = session.neighbour(way)
    if (to) session.set({ step: to })
    else if (way === 1 && askBeforeWeekend() && (session.turnedOff.written > 0 || session.turnedOff.repeats))
      setOver('weekdays')
    else if (way === 1) askOfLooks()
  }
  // Also the confirm of the weekdays question, so setOver replaces that dialog: by 'looks' while
  // something is unseen, otherwise by null before finish starts.
  function askOfLooks() {
    setOver(session.unseen ? 'looks' : null)
    if (!session.unseen) void finish()
  }
  // Editing with changed fields first needs a yes from mayMove. A no, or a false result of
  // finishWizard, leaves the wizard open.
  async function finish() {
    const { isEditing, fieldsChanged, book, now } = session
    if (isEditing && fieldsChanged && !(await mayMove(book, tidyBookFields(now.fields)))) return
    if (await finishWizard(session)) closeComposerSheet()
  }
  // In its own window the store is seeded again first; elsewhere fault is null at once and the
  // store is used as it stands. A fault, or a store that holds another book, is told through
  // session.say, and the session isn't rebased.
  async function leaveRules() {
    // The dialog stays until the planner is read again: nothing is chosen meanwhile against rules that are gone.
    const fault = ownWindow ? await seedComposeStore(session.request) : null
    // Read after the await: an earlier snapshot would still hold the data from before the seeding.
    const { data, dataOf } = plannerStore.getState()
    setOver(null)
    if (fault !== null || dataOf !== session.book.id) session.say(fault ?? composeEntryText('notOpen'))
    else session.rebase(data)
  }
  // While the rules are open the guard is held on, and a close request leaves just the rules. The
  // next one goes to askToClose.
  useCloseGuard(ownWindow, over === 'rules', () => (over === 'rules' ? void leaveRules() : askToClose()))

  // The panel itself is aria-modal, so the wizard alone counts 1 and a menu over it makes 2, hence
  // the test for more than 1. Otherwise the press goes one step back, and on the first step it
  // asks to close.
  useBackButton(() => {
    // A sheet or a question over the wizard goes first, as with Escape.
    if (document.querySelectorAll('[aria-modal="true"], [role="menu"], .qm-popover').length > 1) pressEscape()
    else if (session.neighbour(-1)) go(-1)
    else askToClose()
    return true
  })

  /** Popovers and dialogs are its children for React, but keep their keys. */
  const isOwn = ({ target }: KeyboardEvent) => panel.current?.contains(target as Node) === true
  // React also passes up events from portals, so isOwn goes by the place in the DOM. Propagation
  // stops for every own key, used or not, so that handlers further out don't act on it as well.
  function onKeyDown(event: KeyboardEvent) {
    if (!isOwn(event)) return
    event.stopPropagation()
    cycleTab(event.nativeEvent, panel.current!)
    // These use Enter themselves: on a button it presses the button, in a textarea it breaks the
    // line. In a one-line input it leads to the next step, but a held key doesn't run through
    // several, since repeats are left out.
    const takesEnter = (event.target as Element).matches('button, textarea, input[type="date"]')
    if (isEscapeKey(event)) askToClose()
    else if (event.altKey && event.key === 'ArrowLeft') go(-1)
    else if (isEnterKey(event) && !takesEnter && !event.repeat) go(1)
    else return
    event.preventDefault()
  }
  /** The cover editor keeps every key, also an Escape that has nothing left to end there. */
  function onEditorKey(event: KeyboardEvent) {
    // Runs in the capture phase, before the editor hears the key. With the editor's root as
    // target, nothing selected and mode 'select', the keys below go to onKeyDown. That stops the
    // event, so it reaches neither the editor nor the panel's bubbling handler afterwards.
    const { sel, mode } = coverEditor()
    if (!(event.target as Element).matches('.ce-root') || sel || mode !== 'select') return
    // Repeats of Escape aren't taken over: a key held to end a selection would otherwise go on to
    // ask about closing.
    if ((isEscapeKey(event) && !event.repeat) || event.altKey || event.key === 'Enter') onKeyDown(event)
  }

  return (
    <div
      className={`wz-root wz-${device} ${ownWindow ? 'wz-own' : 'no-drag'} ${isTouchForm() ? 'wz-touch' : ''}`}
      style={{ zIndex: LAYERS.wizard }}
      onMouseDown={(event) => {
        // Presses inside the panel and the dialogs bubble up to here with another target.
        if (event.target !== event.currentTarget) return
        // The keyboard stays with the wizard.
        event.preventDefault()
        if (!session.request.firstRun) askToClose()
      }}
    >
      <div
        ref={panel}
        className="wz-panel"
        role="dialog"
        aria-modal="true"
        aria-label={composeEntryText('name')}
        tabIndex={-1}
        data-step={step}
        style={{ ...size, '--wz-width': `${room.width}px` } as CSSProperties}
        onKeyDown={onKeyDown}
        onKeyDownCapture={onEditorKey}
      >
        <TopBand phone={room.phone} onClose={askToClose} />
        <div className="wz-middle">
          <div key={step} className="wz-main">
            <StepHead />
            <Boundary name={`wizard step ${step}`}>
              <Step {...room} onAdvanced={() => setOver('rules')} />
            </Boundary>
          </div>
          {side && <SidePanel />}
        </div>
        <Footer phone={room.phone} onGo={go} />
        <KeptKeys panel={panel} />
      </div>
      {over === 'rules' && (
        <AdvancedRulesDialog bookId={session.book.id} phone={room.phone} onClose={() => void leaveRules()} />
      )}
      {over === 'weekdays' && (
        <ConfirmDialog
          title={wizardText('offAsk', { days: weekdayListText(session.turnedOff.weekdays) })}
          message={[
            session.turnedOff.written > 0 && wizardText('offAskBody', { n: session.turnedOff.written }),
            session.turnedOff.repeats,
          ]
            .filter(Boolean)
            .join(' ')}
          confirmLabel={wizardText('save')}
          cancelLabel={wizardText('back')}
          onConfirm={askOfLooks}
          onCancel={() => setOver(null)}
        />
      )}
      {over === 'looks' && (
        <ConfirmDialog
          title={wizardText('unseenAsk')}
          message={session.unseen!}
          confirmLabel={wizardText('save')}
          cancelLabel={wizardText('back')}
          onConfirm={() => {
            // This question goes before finish starts, because mayMove can bring up another one
            // there.
            setOver(null)
            void finish()
          }}
          onCancel={() => setOver(null)}
        />
      )}
      {question}
      {over === 'question' && (
        <ConfirmDialog
          danger
          cancelIsDefault
          title={wizardText('discardAsk')}
          confirmLabel={wizardText('discard')}
          cancelLabel={wizardText('keep')}
          onConfirm={closeComposerSheet}
          onCancel={() => setOver(null)}
        />
      )}
    </div>
  )
}

/**
 * A button that goes away with its step or its pick takes the focus along, and the keys would reach the page behind. It draws
 * nothing, so that a typed letter doesn't draw the whole wizard.
 */
function KeptKeys({ panel }: { panel: { readonly current: HTMLElement | null } }) {
  // Takes the whole state, so that the effect runs after each change of it, when a button that
  // went away is already out of the DOM.
  const state = useWizard((all) => all)
  useEffect(() => {
    if (!isNobodys()) return
    // The cover's editor hears keys only while it has the focus. Without it Ctrl+Z would take letters of the planner's name back.
    const editor = panel.current?.querySelector<HTMLElement>('[data-cover-editor]')
    ;(editor ?? panel.current)?.focus({ preventScroll: true })
  }, [panel, state])
  return null
}

/** The host asks before it closes the wizard's own window, as long as something could be lost. */
function useCloseGuard(ownWindow: boolean, held: boolean, onRequest: () => void): void {
  const session = useSession()
  // onRequest is a new function on each drawing of Dialog. Through latest the effect reaches the
  // newest one without subscribing again.
  const latest = useLatest(onRequest)
  useEffect(() => {
    const compose = ownWindow ? getBridge().compose : undefined
    if (!compose) return
    // null differs from both answers, so the first guard() reports in any case. After that only a
    // change is reported: false at first, then true when a text field is entered, and nothing more
    // while it stays true.
    let guarded: boolean | null = null
    const guard = () => {
      // What is typed on the cover becomes a change only when its field is left.
      const on = held || session.changed || isEditableTarget(document.activeElement)
      if (on !== guarded) compose.guard((guarded = on))
    }
    guard()
    addEventListener('focusin', guard)
    const stops = [
      () => removeEventListener('focusin', guard),
      session.state.subscribe(guard),
      compose.onCloseRequest(() => {
        // Any answer tells the host that the page is alive.
        compose.guard((guarded = true))
        latest.current()
      }),
    ]
    return () => stops.forEach((stop) => stop())
  }, [ownWindow, held, session, latest])
}
