// The pane about the app lock. The lock itself is the host's: every control shows what the host holds.
import { useState } from 'react'
import type { Bridge } from '../../../bridge/contract.ts'
import { getBridge } from '../../../bridge/current.ts'
import type { LockMinutes, LockStatus } from '../../../bridge/records.ts'
import { lockCoverText } from '../../../core/lock/cover-texts.ts'
import { lockText, type LockTextForm } from '../../../core/lock/texts.ts'
import { paneText } from '../../../core/settings/pane-texts.ts'
import { usageFirstUse, usageSettingChanged } from '../../../core/usage/usage.ts'
import { lockStateStore, useLockState } from '../../../store/shared/lock.ts'
import { ConfirmDialog, KitRow, KitRowText } from '../../../ui/adaptive.tsx'
import { SmallButton } from '../../../ui/controls/small-button.tsx'
import { OptionsRow, SettingsSection, SwitchRow } from '../../../ui/lists/setting-rows.tsx'
import './panes.css'

/**
 * Shows the settings of the app lock and passes each change on to the host's lock service. The
 * pane reads the shared lock state and hands it down to the switch and the notes, so a control
 * moves only once that state has changed. Turning the lock on goes through a check for a blocking
 * reason, then a confirmation, then the host's answer, while turning it off goes straight to the
 * host. A pc form gets idle minutes and a button to lock now, and other forms get a widget switch
 * instead.
 */
type LockService = NonNullable<Bridge['lock']>

const LOCK_IDLE_MINUTES: readonly LockMinutes[] = [5, 10, 30, 60]

/**
 * Text keys know only two forms, so every form other than 'pc' takes the 'android' wording.
 */
const textFormOf = ({ form }: LockStatus): LockTextForm => (form === 'pc' ? 'win' : 'android')

/**
 * On a pc, 'unavailableNow' has its own wording, needDeviceLock.winUnavailable. Otherwise the form
 * alone decides: a pc with 'noDeviceLock' gives needDeviceLock.win.
 */
function needDeviceLockText(state: LockStatus): string {
  const unavailable = state.form === 'pc' && state.availability === 'unavailableNow'
  return lockText(unavailable ? 'needDeviceLock.winUnavailable' : `needDeviceLock.${textFormOf(state)}`)
}

/** Why a lock that is off cannot be turned on. */
function lockBlockedReason(state: LockStatus): string | null {
  const { enabled, availability, form } = state
  // A lock that is on has no blocking reason, whatever its availability, so the switch can still
  // turn it off.
  if (enabled) return null
  if (availability === 'moduleBroken') return lockCoverText('reinstall')
  // On other forms 'unavailableNow' does not block: the result is null, and the host's answer to
  // enable() decides.
  const lacksSignIn = availability === 'noDeviceLock' || (availability === 'unavailableNow' && form === 'pc')
  return lacksSignIn ? needDeviceLockText(state) : null
}

export function LockPane() {
  const { lock } = getBridge()
  // The hook has to run before the early return below, because React needs the same hooks in the
  // same order on each render.
  const state = useLockState((whole) => whole)
  if (!lock) return null
  const onPc = state.form === 'pc'
  return (
    <SettingsSection title={paneText('lock.title')} footer={<Notes state={state} />}>
      <LockSwitch lock={lock} state={state} />
      {onPc ? (
        <OptionsRow
          title={lockText('idleLabel')}
          options={LOCK_IDLE_MINUTES}
          nameOf={(n) => lockText('idleOption', { n })}
          value={state.minutes}
          disabled={!state.enabled}
          onChange={(minutes) => void lock.setMinutes(minutes)}
        />
      ) : (
        <SwitchRow
          title={lockText('widgetShow')}
          detail={lockText(state.widgets ? 'widgetShowNote.android' : 'widgetNote')}
          on={state.widgets === true}
          onChange={(on) => void lock.setWidgets(on)}
        />
      )}
      {onPc && state.enabled && (
        <KitRow>
          <KitRowText title={lockText('lockNow')} detail="Ctrl+L" />
          <SmallButton icon="lock" onClick={() => lock.lockNow()}>
            {lockText('lockNow')}
          </SmallButton>
        </KitRow>
      )}
    </SettingsSection>
  )
}

/**
 * The switch shows state.enabled and never a guess, so it stays off while the question is open and
 * after a refusal. Without a device lock it remains usable, but a press opens no question, since
 * the reason is not null; the warning and the button for the device settings stand below it. With
 * any other reason it is disabled.
 */
function LockSwitch({ lock, state }: { lock: LockService; state: LockStatus }) {
  const [asking, setAsking] = useState(false)
  const [busy, setBusy] = useState(false)
  const [refusal, setRefusal] = useState<string | null>(null)
  const reason = lockBlockedReason(state)
  // The host's last refusal goes before the reason worked out from the state.
  const message = refusal ?? reason
  // A sign-in can be set up from here; the other reasons are beyond the person.
  const lacksSignIn = state.availability === 'noDeviceLock'

  async function turn(on: boolean) {
    usageSettingChanged('lock')
    if (on) usageFirstUse('lock')
    setBusy(true)
    try {
      // Only the answer 'needDeviceLock' leaves a refusal, and another answer clears an older one.
      // The text is made from the store's state at that moment, because the state prop was
      // captured before the wait and may be out of date.
      const answer = await (on ? lock.enable() : lock.disable())
      setRefusal(answer === 'needDeviceLock' ? needDeviceLockText(lockStateStore.getState()) : null)
    } catch (error) {
      console.warn('[lock] not changed:', error)
    }
    // Reached after a failure too, since the catch swallows the error; otherwise the switch would
    // stay disabled.
    setBusy(false)
  }
  return (
    <>
      <SwitchRow
        title={lockText('toggle')}
        detail={message}
        tone="warning"
        on={state.enabled}
        disabled={busy || (reason !== null && !lacksSignIn)}
        onChange={(on) => (on ? setAsking(reason === null) : void turn(false))}
      />
      {message && lacksSignIn && (
        <KitRow>
          <SmallButton onClick={() => lock.openDeviceSettings()}>
            {lockText(`openDeviceSettings.${textFormOf(state)}`)}
          </SmallButton>
        </KitRow>
      )}
      {asking && (
        <ConfirmDialog
          title={lockText('confirmTitle')}
          message={state.form === 'pc' ? `${lockText('honest')}\n\n${lockText('honestPC')}` : lockText('honest')}
          confirmLabel={lockText('confirmOn')}
          onCancel={() => setAsking(false)}
          onConfirm={() => {
            // The question closes before the host is asked, so it cannot be confirmed a second
            // time during the wait.
            setAsking(false)
            void turn(true)
          }}
        />
      )}
    </>
  )
}

/**
 * Each note's text key is also its React key, so a list must not name a note twice. The coloured
 * line covers a pc lock that is on but unavailable now, a case for which lockBlockedReason gives
 * null.
 */
function Notes({ state: { form, enabled, availability, screenshotsBlocked } }: { state: LockStatus }) {
  const notes =
    form === 'pc'
      ? (['honest', 'honestPC', 'otherDevices', 'systemLockNote.win', 'idleNote.win'] as const)
      : (['honest', 'otherDevices', ...(screenshotsBlocked ? (['secureNote'] as const) : [])] as const)
  return (
    <span className="sp-notes">
      {form === 'pc' && enabled && availability === 'unavailableNow' && (
        <span style={{ color: '#a35d00' }}>{lockText('unavailableHere')}</span>
      )}
      {notes.map((note) => (
        <span key={note}>{lockText(note)}</span>
      ))}
    </span>
  )
}
