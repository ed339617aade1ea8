// From the wish to scan to a running camera. Every step offers the typed code in its place.
import { useEffect, useState } from 'react'
import type { QrService } from '../../../../bridge/members/qr.ts'
import { messageOf } from '../../../../core/base/errors.ts'
import { touchPaneText as text, touchText } from '../../../../core/sync/pane/touch-texts.ts'
import { type AlertAction, AlertDialog } from '../../../../ui/overlays/sheet.tsx'
import { QrScannerSheet, type ScannerProps } from './scanner.tsx'

/** "blocked" is a refusal that the system will not ask about again. */
type CameraStep = 'waiting' | 'explain' | 'denied' | 'blocked' | 'failed' | 'scanning'

/** `explained`: the person has been told already what the camera is for. */
export function CameraPermissionSteps({ explained, ...scanner }: ScannerProps & { readonly explained: boolean }) {
  const { qr, onClose } = scanner
  const [step, setStep] = useState<CameraStep>('waiting')
  useEffect(() => {
    let open = true
    qr.permission().then(
      async (answer) => {
        // The sheet may have gone while the system was answering; then nothing more may be asked.
        if (!open) return
        // Only "prompt" leaves room for a question. A person who has had the explanation is asked
        // at once, others see it first.
        if (answer !== 'prompt') setStep(answer === 'granted' ? 'scanning' : 'blocked')
        else setStep(explained ? await request(qr) : 'explain')
      },
      () => setStep('explain'),
    )
    return () => void (open = false)
  }, [qr, explained])

  const typeInstead = () => onClose(true)
  const typeCode: AlertAction = { label: touchText('camera.typeCode'), kind: 'primary', onClick: typeInstead }
  // Going back to "waiting" takes the dialog away while the system shows its own question. No
  // catch is needed, since `request` turns a rejection into "failed".
  function ask(): void {
    setStep('waiting')
    void request(qr).then(setStep)
  }
  switch (step) {
    case 'waiting':
      return null
    case 'scanning':
      return <QrScannerSheet {...scanner} onFail={(error) => setStep(failed(error))} />
    case 'explain':
      return (
        <AlertDialog
          title={touchText('camera.needed')}
          message={touchText('camera.neededWhy')}
          actions={[
            { label: touchText('camera.useCode'), kind: 'cancel', onClick: typeInstead },
            { label: text('wipe.continue'), kind: 'primary', onClick: ask },
          ]}
          onCancel={() => onClose(false)}
        />
      )
    // Serves "denied", "blocked" and "failed". The step's name is part of the text key, so a new
    // step here needs its own `camera.…Why` text.
    default: {
      const settings: AlertAction = {
        label: touchText('camera.settings'),
        kind: 'cancel',
        // Only the log line of `failed` matters here; its result is dropped and the dialog stays
        // as it is.
        onClick: () => void qr.openAppSettings().catch(failed),
      }
      return (
        <AlertDialog
          title={touchText(step === 'failed' ? 'camera.failed' : 'camera.denied')}
          message={touchText(`camera.${step}Why`)}
          actions={step === 'blocked' ? [settings, typeCode] : [typeCode]}
          onCancel={typeInstead}
        />
      )
    }
  }
}

/**
 * "granted" leads to scanning and "denied" to blocked. Any other answer, such as "prompt", becomes
 * "denied", which offers no way to the settings.
 */
const request = (qr: QrService): Promise<CameraStep> =>
  qr
    .requestPermission()
    .then((answer) => (answer === 'granted' ? 'scanning' : answer === 'denied' ? 'blocked' : 'denied'), failed)

/**
 * The literal return type lets it serve both as a rejection handler and as the next step.
 */
function failed(error: unknown): 'failed' {
  console.warn(`[qr] ${messageOf(error)}`)
  return 'failed'
}
