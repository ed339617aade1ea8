// The row that shows the memo board's keys and records others.
import { useEffect, useState } from 'react'
import type { DeskPadsService } from '../../../../bridge/members/deskpads.ts'
import {
  DEFAULT_QUICK_MEMO_SHORTCUT,
  recorderStep,
  sameShortcut,
  SHORTCUT_RECORDER_TEXT,
  shortcutKeyCaps,
} from '../../../../core/pads/shortcut/keys.ts'
import type { QuickMemoSettingsView } from '../../../../core/pads/shortcut/settings.ts'
import { quickMemoText } from '../../../../core/pads/shortcut/texts.ts'
import { padText } from '../../../../core/pads/texts.ts'
import { usageSettingChanged } from '../../../../core/usage/usage.ts'
import { KitKeyCap, KitRowText } from '../../../../ui/adaptive.tsx'
import { SmallButton } from '../../../../ui/controls/small-button.tsx'
import { keyCodeOf } from '../../../../ui/input/key-code.ts'
import { SettingsRowLine } from '../../../../ui/lists/setting-rows.tsx'
import { useLatest } from '../../../../ui/overlays/floating.tsx'
import './pads.css'

/**
 * Shows the current shortcut and lets a person record, clear or reset it. While recording is on,
 * an effect takes all key presses of the window and gives each to recorderStep, which waits,
 * refuses or yields keys to try. New keys, clearing and the default all go through tryKeys to the
 * host, whose answer decides the message. The keys on display come from the settings, not from the
 * recording.
 */
interface ShortcutRecorderProps {
  readonly host: Pick<DeskPadsService, 'shortcutTry' | 'shortcutPause'>
  readonly settings: QuickMemoSettingsView
  readonly recording: boolean
  readonly setRecording: (on: boolean) => void
}

export function ShortcutRecorder({
  host,
  settings: { shortcut, shortcutBusy },
  recording,
  setRecording,
}: ShortcutRecorderProps) {
  const [message, setMessage] = useState<string | null>(null)
  // Null clears the shortcut. A warning is shown only if the keys were accepted; of the refusals,
  // only 'taken' has a message. The listener calls this through current, so it need not be set up
  // again for each render.
  const tryKeys = useLatest(async (keys: string | null, warning: string | null = null) => {
    setMessage(null)
    const answer = await host.shortcutTry(keys)
    if (answer.ok) usageSettingChanged('quickpad_hotkey')
    setMessage(answer.ok ? warning : answer.why === 'taken' ? padText(SHORTCUT_RECORDER_TEXT.taken) : null)
  })

  useEffect(() => {
    if (!recording) return
    const listening = new AbortController()
    // Listening in the capture phase on the window, together with stopping the event, keeps a
    // recorded press from also working the page's own controls.
    const first = { capture: true, signal: listening.signal }
    // An event's altKey does not tell left from right, so the right Alt key is followed by its own
    // presses and releases.
    let altRight = false
    const onPress = (event: KeyboardEvent) => {
      event.preventDefault()
      event.stopImmediatePropagation()
      const { ctrlKey: ctrl, altKey: alt, shiftKey: shift, metaKey: win } = event
      altRight ||= event.code === 'AltRight'
      const step = recorderStep({ code: keyCodeOf(event), ctrl, alt, shift, win, altRight })
      // Waiting leaves the listeners in place for the next press, while both other steps end the
      // recording.
      if (step.t === 'wait') return
      setRecording(false)
      if (step.t === 'refuse') setMessage(step.message)
      if (step.t === 'try') void tryKeys.current(step.accel, step.warn)
    }
    addEventListener('keydown', onPress, first)
    // Only the release of the right Alt key resets the flag; letting go of another key leaves it
    // as it was.
    addEventListener('keyup', ({ code }) => void (altRight &&= code !== 'AltRight'), first)
    // Left like this, the stored keys would stay switched off in every other program.
    addEventListener('blur', () => setRecording(false), { signal: listening.signal })
    // Paired with the call in the cleanup, which runs when recording ends and also when the row
    // goes away, so a pause never outlives the recording.
    host.shortcutPause(true)
    return () => {
      listening.abort()
      host.shortcutPause(false)
    }
  }, [recording, host, setRecording, tryKeys])

  const record = () => {
    setMessage(null)
    setRecording(true)
  }
  const caps = shortcutKeyCaps(shortcut).map((key) => <KitKeyCap key={key} label={key} />)
  return (
    <SettingsRowLine wrap>
      <KitRowText
        title={padText('settings.shortcut')}
        detail={padText(shortcutBusy && shortcut ? 'recorder.busy' : 'recorder.inApps')}
      />
      <div className="qk-line">
        <span className={recording ? 'qk-keys recording' : 'qk-keys'}>
          {recording ? quickMemoText('waiting') : shortcut ? caps : quickMemoText('none')}
        </span>
        <SmallButton disabled={recording} onClick={record}>
          {padText('settings.change')}
        </SmallButton>
        <SmallButton plain disabled={!shortcut} onClick={() => void tryKeys.current(null)}>
          {padText('settings.clear')}
        </SmallButton>
        <SmallButton
          plain
          disabled={sameShortcut(shortcut, DEFAULT_QUICK_MEMO_SHORTCUT)}
          onClick={() => void tryKeys.current(DEFAULT_QUICK_MEMO_SHORTCUT)}
        >
          {padText('settings.default')}
        </SmallButton>
      </div>
      {message && (
        <p className="qk-message" role="status">
          {message}
        </p>
      )}
    </SettingsRowLine>
  )
}
