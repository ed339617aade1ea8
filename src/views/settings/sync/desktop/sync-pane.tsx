// The sync pane of the settings window. It keeps no state of sync: it shows the planner window's, and gives commands.
import { useEffect, useRef, useState } from 'react'
import type { SyncPick } from '../../../../core/sync/pane/modes.ts'
import { paneText as text } from '../../../../core/sync/pane/texts.ts'
import { canBeginSync, type SyncView } from '../../../../core/sync/view.ts'
import type { IconName } from '../../../../ui/icons/icon.tsx'
import { SettingsSection } from '../../../../ui/lists/setting-rows.tsx'
import { combinationOf } from '../../../keys/key-rules.ts'
import { BusyLine, SyncStack, Tile } from '../blocks.tsx'
import { SyncFlowPanel } from '../flows/flow-panel.tsx'
import { RestoreByRecoveryForm, Restoring } from '../flows/restore.tsx'
import { CreateGroupForm, SyncFeatures, SyncGonePanel } from '../outside.tsx'
import { usePaneState } from '../pane-state.ts'
import { StepHoldContext } from '../surroundings.ts'
import { VersionHistoryPanel } from './history-panel.tsx'
import { JoinByCodeForm } from './join-form.tsx'
import { SyncServerOverride } from './server-override.tsx'
import { SyncStatusPanel } from './status-panel.tsx'

/**
 * Picks one screen by the mode from usePaneState and draws it, with the developer panel and the
 * version history below it when they are open. The choice between starting, joining and restoring
 * goes through setPick: SyncIntro sets it, and the cancel button of each form puts it back to
 * null. Only the developer panel's open state is kept here.
 */
export function SyncPane() {
  const { view, mode, setPick, setHold, history, openHistory, closeHistory } = usePaneState()
  const [developing, setDeveloping] = useState(false)
  const top = useRef<HTMLDivElement>(null)
  // Listens on the window, so the keys work wherever the focus is within it. The listener is added
  // once and taken away on unmount, which is why the toggle uses the updater form: a plain value
  // would stay the one from the first render.
  useEffect(() => {
    function onKey(event: KeyboardEvent): void {
      if (combinationOf(event) !== 'Ctrl+Alt+Shift+KeyD') return
      event.preventDefault()
      setDeveloping((open) => !open)
    }
    addEventListener('keydown', onKey)
    return () => removeEventListener('keydown', onKey)
  }, [])
  // The button that led here may have been far down.
  useEffect(() => void (mode && top.current?.closest('main')?.scrollTo(0, 0)), [mode])

  const onCancel = () => setPick(null)
  // Every element is created on each render, but React mounts only the one under the current mode.
  // The hooks of the other screens don't run, and what was typed in a form is gone once the mode
  // changes.
  const screens = {
    waiting: <p className="sy-note">{text('connecting')}</p>,
    loading: <BusyLine>{text('preparing')}</BusyLine>,
    off: <SyncIntro view={view} onPick={setPick} />,
    start: <CreateGroupForm view={view} onCancel={onCancel} />,
    join: <JoinByCodeForm suggestedName={view.suggestedName} onCancel={onCancel} />,
    restore: (
      <RestoreByRecoveryForm suggestedName={view.suggestedName} localBooks={view.localBooks} onCancel={onCancel} />
    ),
    restoring: <Restoring />,
    flow: <SyncFlowPanel view={view} />,
    gone: <SyncGonePanel view={view} />,
    status: <SyncStatusPanel view={view} onHistory={openHistory} />,
  }
  // The ref on the outer div is how the scroll effect finds the surrounding main element. The
  // history panel is keyed by history.id, so opening another history mounts a new panel that
  // starts from its own page instead of keeping the state of the last one.
  return (
    <div ref={top}>
      <SyncStack wide>
        <StepHoldContext value={setHold}>{screens[mode]}</StepHoldContext>
        {developing && <SyncServerOverride view={view} onClose={() => setDeveloping(false)} />}
        {history && <VersionHistoryPanel key={history.id} initial={history.page} onClose={closeHistory} />}
      </SyncStack>
    </div>
  )
}

function SyncIntro({ view, onPick }: { view: SyncView; onPick: (pick: SyncPick) => void }) {
  // One check for all three ways in: the two cards and the restore link in the footnote are
  // enabled and disabled together.
  const disabled = !canBeginSync(view)
  // A card reports only its pick. The pane's mode then decides which form replaces this intro.
  const card = (pick: SyncPick, icon: IconName, title: string, detail: string) => (
    <button type="button" className="qm-ui sy-choice" disabled={disabled} onClick={() => onPick(pick)}>
      <Tile icon={icon} />
      <span>
        <b>{title}</b>
        <small>{detail}</small>
      </span>
    </button>
  )
  const footnote = (
    <>
      {text('off.lost')}{' '}
      <button type="button" className="qm-ui sy-link" disabled={disabled} onClick={() => onPick('restore')}>
        {text('restore.title')}
      </button>
      {` · ${text('off.promise')}`}
    </>
  )
  return (
    <>
      <SyncFeatures view={view} />
      <SettingsSection title={text('off.begin')} footer={footnote} bare>
        <div className="sy-choices">
          {card('start', 'laptop', text('create.title'), text('off.startHow'))}
          {card('join', 'link', text('join.title'), text('off.joinHow'))}
        </div>
      </SettingsSection>
    </>
  )
}
