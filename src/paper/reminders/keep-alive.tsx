// A reminder rings only while the program runs: once, it offers to stay on when its window is closed.
import { useState } from 'react'
import { getBridge } from '../../bridge/current.ts'
import { quickMemoText } from '../../core/pads/shortcut/texts.ts'
import { KitButton } from '../../ui/controls/buttons.tsx'

/**
 * Asks only where the program can stay in the tray, is not already kept alive and has not asked
 * before. Settings that cannot be read count as a no, so a failure never brings up the question.
 */
export async function shouldAskReminderKeepAlive(): Promise<boolean> {
  const { deskpads } = getBridge()
  const settings = deskpads?.can.tray && (await deskpads.settingsGet().catch(() => null))
  return !!settings && !settings.keepAlive && !settings.askedReminderKeepAlive
}

export function ReminderKeepAliveAsk({ onDone }: { readonly onDone: () => void }) {
  const [busy, setBusy] = useState(false)
  const answer = (keepAlive: boolean) => () => {
    setBusy(true)
    // Either answer marks the question as asked. A refusal leaves keepAlive out of the patch
    // instead of writing false.
    const patch = { askedReminderKeepAlive: true, ...(keepAlive && { keepAlive }) }
    // A failed write also counts as done, so the question cannot hold up the picker.
    void getBridge().deskpads?.settingsSet(patch).then(onDone, onDone)
  }
  return (
    <div className="rm-permission" role="note" data-reminder-keep-alive="">
      <strong>{quickMemoText('reminderAsk')}</strong>
      <footer>
        <KitButton disabled={busy} onClick={answer(false)}>
          {quickMemoText('reminderNo')}
        </KitButton>
        <KitButton kind="primary" disabled={busy} onClick={answer(true)}>
          {quickMemoText('reminderYes')}
        </KitButton>
      </footer>
    </div>
  )
}
