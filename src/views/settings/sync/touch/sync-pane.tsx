// The sync pane of the touch forms: the state of the device, and over it a sheet for each form and flow.
import { useEffect, useRef, useState } from 'react'
import type { JoinWay } from '../../../../core/first-run/steps.ts'
import { flowCloseLabel, type SyncPick, syncPaneMode } from '../../../../core/sync/pane/modes.ts'
import { touchPaneText as text } from '../../../../core/sync/pane/touch-texts.ts'
import { canBeginSync, type SyncFlow, type SyncView } from '../../../../core/sync/view.ts'
import { translate } from '../../../../core/texts/translate.ts'
import { currentSyncController } from '../../../../sync/hooks.ts'
import { GlassButton } from '../../../../ui/controls/buttons.tsx'
import type { IconName } from '../../../../ui/icons/icon.tsx'
import { hapticFeedback } from '../../../../ui/input/haptics.ts'
import { ActionRow, Row, RowText, Section } from '../../../../ui/lists/grouped.tsx'
import { AlertDialog, NavBar, Sheet } from '../../../../ui/overlays/sheet.tsx'
import { firstRunIsUp, signalJoined } from '../../../../ui/state/first-run.ts'
import { overlayStore } from '../../../../ui/state/overlay-requests.ts'
import { closeSyncFlow } from '../asking.ts'
import { BusyLine, SyncStack, Tile } from '../blocks.tsx'
import { SyncFlowPanel } from '../flows/flow-panel.tsx'
import { RestoreByRecoveryForm, Restoring } from '../flows/restore.tsx'
import { CreateGroupForm, SyncFeatures, SyncGonePanel } from '../outside.tsx'
import { usePaneState } from '../pane-state.ts'
import { StepHoldContext, SyncLookContext } from '../surroundings.ts'
import { SYNC_SHEET_LAYER, VersionHistorySheet } from './history-sheet.tsx'
import { JoinByCodeForm } from './join-form.tsx'
import { touchLook } from './look.tsx'
import { TouchStatus } from './status-view.tsx'

/**
 * Shows the page that fits the device's sync state, with sheets over it for a form or flow and for
 * the history. usePaneState brings the view together with the person's pick: a pick opens a form,
 * and a running flow shows its panel in the same sheet. Steps inside report through
 * StepHoldContext what they are holding, and that decides whether closing is free, needs a
 * question or isn't offered. When a join or restore is finished and closed, a first run that is up
 * gets its turn back.
 */
export function MaterialSyncPane() {
  const pane = usePaneState()
  const { view, history } = pane
  // Leads to the scrolling body around the pane. Entering or leaving a group swaps the whole page,
  // so the old scroll position would land somewhere in the middle.
  const top = useRef<HTMLDivElement>(null)
  useEffect(() => currentSyncController()?.publishNow(), [])
  // oxlint-disable-next-line react/exhaustive-effect-dependencies
  useEffect(() => void top.current?.closest('.qm-sheet-body')?.scrollTo(0, 0), [view.inGroup])
  useFirstRunHandOver(view.flow)
  // Asked as if there were no flow and no pick, because those are drawn in the sheet; the page
  // beneath then stays in place while a flow runs.
  const under = syncPaneMode({ ...view, flow: null }, null)
  return (
    <SyncLookContext value={touchLook}>
      <div ref={top}>
        <SyncStack wide>
          {(under === 'waiting' || under === 'loading') && <BusyLine>{text('preparing')}</BusyLine>}
          {under === 'restoring' && <Restoring />}
          {under === 'off' && <OffView view={view} onPick={pane.setPick} />}
          {under === 'gone' && <SyncGonePanel view={view} />}
          {under === 'status' && <TouchStatus view={view} onHistory={pane.openHistory} />}
        </SyncStack>
      </div>
      {(view.flow || pane.pick) && <SyncFlowSheet pane={pane} />}
      {history && <VersionHistorySheet key={history.id} initial={history.page} onClose={pane.closeHistory} />}
    </SyncLookContext>
  )
}

/** Whoever came here from the first run is led back to it once the join or the restore has been closed. */
function useFirstRunHandOver(flow: SyncFlow | null): void {
  // Remembers the finished way across renders, since a flow that has become null no longer tells
  // what it was.
  const finished = useRef<JoinWay | null>(null)
  useEffect(() => {
    // A join at "done" is noted here while still on screen; the hand-over waits for the later run
    // in which the flow is null. A flow closed before "done" leaves no note.
    if ((flow?.kind === 'restore' || flow?.kind === 'join') && flow.stage === 'done') finished.current = flow.kind
    const how = finished.current
    if (flow || !how) return
    // Cleared before the check below, so a join made outside the first run isn't handed over at
    // some later change.
    finished.current = null
    if (!firstRunIsUp()) return
    // The settings go first, so that they don't cover the first run when it continues.
    overlayStore.getState().closeSettings()
    signalJoined(how)
  }, [flow])
}

function OffView({ view, onPick }: { view: SyncView; onPick: (pick: SyncPick) => void }) {
  // One answer for all three ways in: starting, joining and restoring.
  const disabled = !canBeginSync(view)
  const { icon: ownIcon, start, startHow } = touchLook.device()
  // A row only records the pick; the pane then opens the sheet with the matching form.
  const choice = (pick: SyncPick, icon: IconName, title: string, detail: string) => (
    <Row chevron disabled={disabled} onClick={() => onPick(pick)}>
      <Tile icon={icon} />
      <RowText title={title} detail={detail} />
    </Row>
  )
  return (
    <>
      <SyncFeatures view={view} />
      <Section title={text('off.begin')}>
        {choice('start', ownIcon, start, startHow)}
        {choice('join', 'qrViewfinder', text('join.title'), text('off.joinHow'))}
      </Section>
      <Section title={text('off.lost')} footer={text('off.promise')}>
        <ActionRow label={text('restore.title')} disabled={disabled} onClick={() => onPick('restore')} />
      </Section>
    </>
  )
}

/**
 * Holds the kinds of flow and the picks together, so one lookup serves both. A running flow names
 * the sheet before the pick does.
 */
const titles = {
  recovery: 'code.title',
  pair: 'pair.title',
  join: 'join.title',
  restore: 'restore.title',
  start: 'create.go',
} as const

/**
 * Pairing counts as connected at "approved", joining at "done"; a restore, or no flow at all,
 * never does.
 */
const hasConnected = (flow: SyncFlow | null): boolean =>
  flow?.kind === 'pair' ? flow.stage === 'approved' : flow?.kind === 'join' && flow.stage === 'done'

function SyncFlowSheet({ pane: { view, pick, setPick, hold, setHold } }: { pane: ReturnType<typeof usePaneState> }) {
  const { flow, suggestedName } = view
  const [asking, setAsking] = useState(false)
  // Set during the render, so that when the secret is no longer held the question goes before it
  // can be drawn once more.
  if (asking && hold !== 'secret') setAsking(false)
  const connected = hasConnected(flow)
  // Depends on the boolean and not on the flow, so further updates of a connected flow don't
  // repeat the tap.
  useEffect(() => void (connected && hapticFeedback.success()), [connected])

  const title = text(titles[flow?.kind ?? pick ?? 'start'])
  // A restore that is running can't be left: without a label there is neither a button nor a
  // `confirmClose`.
  const closeLabel = hold === 'running' && pick === 'restore' ? null : flowCloseLabel(flow)
  // A flow is ended through closeSyncFlow; a form that hasn't become one only needs its pick
  // cleared.
  const close = () => (flow ? closeSyncFlow() : setPick(null))
  // The bar's button and the sheet's own closing gesture take the same path, so neither can skip
  // the question about an unwritten recovery code.
  const askToClose = hold === 'secret' ? () => setAsking(true) : close
  // The question's own close button calls `close` directly; `askToClose` would only raise the same
  // question again. Each step gets `setHold` through the context, which is how "secret" and
  // "running" reach this sheet.
  return (
    // It goes when its flow does, so it has no `onClose` that would send it away by itself.
    <Sheet
      label={title}
      sheetHeight="tall"
      stacked
      zIndex={SYNC_SHEET_LAYER}
      {...(closeLabel && { confirmClose: askToClose })}
    >
      <NavBar
        title={title}
        leading={closeLabel && <GlassButton onClick={askToClose}>{text(closeLabel)}</GlassButton>}
      />
      <StepHoldContext value={setHold}>
        {flow && <SyncFlowPanel view={view} />}
        {pick === 'start' && <CreateGroupForm view={view} onCancel={close} />}
        {pick === 'join' && <JoinByCodeForm suggestedName={suggestedName} onRestore={() => setPick('restore')} />}
        {pick === 'restore' && (
          <RestoreByRecoveryForm suggestedName={suggestedName} localBooks={view.localBooks} onCancel={close} />
        )}
      </StepHoldContext>
      {asking && (
        <AlertDialog
          title={translate('복구 코드를 적지 않고 닫을까요?')}
          message={translate(
            '이 코드는 다시 볼 수 없어요. 복구 코드가 없으면 기기를 모두 잃었을 때 되살릴 수 없어요. 나중에 설정 → 동기화에서 새로 만들어 적어 둘 수 있어요.',
          )}
          actions={[
            { label: text('goBack'), kind: 'tinted', onClick: () => setAsking(false) },
            { label: text('close'), kind: 'danger', onClick: close },
          ]}
          onCancel={() => setAsking(false)}
        />
      )}
    </Sheet>
  )
}
