// How the program's updates stand, and looking for one or installing it.
import { useEffect, useState } from 'react'
import { getBridge } from '../../../../bridge/current.ts'
import type { UpdateStatus } from '../../../../bridge/records.ts'
import { translate } from '../../../../core/texts/translate.ts'
import { KitRow, KitRowText } from '../../../../ui/adaptive.tsx'
import { requestCommand } from '../../../../ui/commands.ts'
import { KitButton } from '../../../../ui/controls/buttons.tsx'
import { ErrorLine, SettingsSection } from '../../../../ui/lists/setting-rows.tsx'
import { updateStatusText } from '../../../shell/update-status.ts'

/** A check that fails says so through the status. */
const check = () =>
  void getBridge()
    .updates.check()
    .catch(() => {})

export function Updates() {
  // Stands only until the bridge reports its first status.
  const [status, setStatus] = useState<UpdateStatus>({ state: 'idle' })
  // Holds the message of an install request alone; what goes wrong with a check arrives in the
  // status instead.
  const [error, setError] = useState('')
  useEffect(() => {
    const { updates, snap } = getBridge()
    // Listening starts before the check is asked for, so that no status the check sends is missed.
    const stop = updates.onStatus(setStatus)
    // With snap.active set, opening the pane starts no check; the button below can still ask for
    // one.
    if (!snap.active) check()
    // Given to React as the cleanup, so the listener ends with the pane and does not set state
    // after it is gone.
    return stop
  }, [])
  // A result without a message becomes an empty string, which also wipes the error of an earlier
  // try.
  const install = () => void requestCommand('app.installUpdate').then(({ message }) => setError(message ?? ''))
  return (
    <>
      <SettingsSection title={translate('업데이트')}>
        <KitRow>
          <KitRowText
            title={updateStatusText(status)}
            detail={translate('새 버전은 저절로 받아 두고, 다 받으면 재시작해서 바로 쓸 수 있어요. 기록은 그대로예요.')}
          />
          {status.state === 'ready' ? (
            <KitButton kind="primary" onClick={install}>
              {translate('재시작해서 업데이트')}
            </KitButton>
          ) : (
            <KitButton
              icon="refresh"
              disabled={['disabled', 'checking', 'downloading'].includes(status.state)}
              onClick={check}
            >
              {translate('업데이트 확인')}
            </KitButton>
          )}
        </KitRow>
      </SettingsSection>
      <ErrorLine>{error}</ErrorLine>
    </>
  )
}
