// The card over the paper that leads from a plan's link to its planner.
import { type ReactNode, useEffect, useRef } from 'react'
import { createPortal } from 'react-dom'
import { useLockState } from '../../store/shared/lock.ts'
import { usePlannerStore } from '../../store/planner-store.ts'
import { cycleTab } from '../../ui/input/focus.ts'
import { LAYERS } from '../../ui/look/layers.ts'
import { safePadding } from '../../ui/look/safe-area.ts'
import { keepFocusOnClose, overlayPlace, useEscape, useFocusReturn } from '../../ui/overlays/floating.tsx'
import { useUnasked } from '../../ui/overlays/unasked.ts'
import { useDeviceKind } from '../../ui/state/device.ts'
import { type PartnerFlow, useFlowState } from './flow-store.ts'
import { flowBack, flowClose } from './flow.ts'
import { ConsentStep, IntroStep, StartStep } from './flow-steps.tsx'
import './flow.css'

/**
 * The keys are the values of `flow.step`; a new step needs its screen here.
 */
const steps = { intro: IntroStep, consent: ConsentStep, start: StartStep }

/**
 * Shows the flow only over a ready, unblocked and unlocked planner, and once `useUnasked` agrees.
 * The flow itself stays in its store meanwhile, so it can appear later.
 */
export function PartnerFlowHost() {
  const { flow, serial } = useFlowState((state) => state)
  const ready = usePlannerStore(({ status, blocked }) => status === 'ready' && blocked === null)
  const locked = useLockState((lock) => lock.locked)
  const opens = useUnasked(flow !== null && ready && !locked)
  if (!flow || !opens) return null
  // `serial` is the key of the step below: a new number mounts the screen afresh and drops its
  // local state, such as the opened calendar.
  const Step = steps[flow.step]
  return (
    <FlowCard flow={flow}>
      <Step key={serial} flow={flow} />
    </FlowCard>
  )
}

function FlowCard({ flow: { step, info, busy }, children }: { flow: PartnerFlow; children: ReactNode }) {
  const phone = useDeviceKind() === 'phone'
  const card = useRef<HTMLDivElement>(null)
  // The card itself takes the focus, which its `tabIndex` of -1 allows without making it a stop of
  // Tab.
  useFocusReturn(card, () => card.current)
  useEscape(() => void flowBack())
  // The button that was pressed has gone with its step, or cannot hold the focus while it waits.
  // oxlint-disable-next-line react/exhaustive-effect-dependencies
  useEffect(() => card.current?.focus(), [step, busy])
  useEffect(() => {
    // The card is read from the ref at each key, so the listener can be added once and needs no
    // dependencies.
    function onKey(event: KeyboardEvent) {
      if (card.current) cycleTab(event, card.current)
    }
    addEventListener('keydown', onKey, true)
    return () => removeEventListener('keydown', onKey, true)
  }, [])
  return createPortal(
    <div
      className={`pf-layer no-drag ${phone ? 'phone' : ''}`}
      data-partner-flow={step}
      lang="ko"
      style={{ zIndex: LAYERS.partnerFlow, padding: safePadding(phone ? 0 : 16) }}
      onPointerDown={(event) => {
        // A press beside the card closes the flow only on the first screen and not on a phone, so
        // a stray one cannot end it at the consent or the start. Presses inside the card bubble up
        // here too, and the comparison with `currentTarget` sorts them out.
        if (event.target !== event.currentTarget || step !== 'intro' || phone) return
        keepFocusOnClose(event)
        flowClose()
      }}
    >
      <div ref={card} className="pf-card" role="dialog" aria-modal="true" aria-label={info.title} tabIndex={-1}>
        {children}
      </div>
    </div>,
    overlayPlace(),
  )
}
