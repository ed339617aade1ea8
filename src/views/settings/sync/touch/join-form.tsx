// The touch forms' way of joining: scan the QR code, or type the eight symbols.
import { useEffect, useState } from 'react'
import { getBridge } from '../../../../bridge/current.ts'
import { touchPaneText as text, touchText } from '../../../../core/sync/pane/touch-texts.ts'
import { Button } from '../../../../ui/controls/buttons.tsx'
import { KitIcon, Spinner } from '../../../../ui/icons/icon.tsx'
import { ActionRow, Row, Section } from '../../../../ui/lists/grouped.tsx'
import { Step, SyncToneLine } from '../blocks.tsx'
import { useJoinRequest } from '../flows/join-request.ts'
import { CameraPermissionSteps } from './camera-steps.tsx'
import { ActionBar, CodeInputField } from './look.tsx'

/** The dialog that goes gives the focus back first. */
const FOCUS_AFTER_MS = 80

/**
 * Both ways in end in one request from useJoinRequest: a scan is held and sent straight away,
 * while a typed code goes out through the action at the bottom.
 */
export function JoinByCodeForm({
  suggestedName,
  onRestore,
}: {
  readonly suggestedName: string
  readonly onRestore: () => void
}) {
  // A link that isn't null means a scan is being held. The camera prompt then gives way to a line
  // about the scan, and the code field is locked so the two can't compete; `hold(null)` frees both
  // again.
  const { link, hold, send, busy, error, codeField, nameField, action } = useJoinRequest(suggestedName)
  const [scanning, setScanning] = useState(false)
  // A platform may have no scanner at all, and then the camera steps are never drawn.
  const { qr } = getBridge()
  return (
    <Step icon="qrViewfinder" title={text('join.title')} how={text('join.how')}>
      <Section title={touchText('scan.title')}>
        {link ? (
          <Row>
            <SyncToneLine tone="ok">{touchText(busy ? 'scan.checking' : 'scan.read')}</SyncToneLine>
            <Button small disabled={busy} onClick={() => hold(null)}>
              {touchText('scan.again')}
            </Button>
          </Row>
        ) : (
          <QrCameraPrompt busy={busy} onScan={() => setScanning(true)} />
        )}
      </Section>
      <CodeInputField {...codeField} title={touchText('orCode')} note={touchText('anyCase')} disabled={link !== null} />
      <CodeInputField {...nameField} />
      <Section title={text('off.lost')}>
        <ActionRow label={text('restore.title')} disabled={busy} onClick={onRestore} />
      </Section>
      <div className="sy-bar">
        <SyncToneLine tone="error">{error}</SyncToneLine>
        <ActionBar actions={[action]} />
      </div>
      {scanning && qr && (
        <CameraPermissionSteps
          qr={qr}
          explained
          onLink={(scanned) => {
            // Taking the camera steps down first ends the scan. `send` gets the link itself, so it
            // needn't wait for a render to find the held one.
            setScanning(false)
            hold(scanned)
            send(scanned)
          }}
          onClose={(typeInstead) => {
            // Only a wish to type moves the focus; a plain close leaves it where the dialog put
            // it. The form may be gone when the timer fires, hence the `?.`.
            setScanning(false)
            if (typeInstead) setTimeout(() => document.getElementById(codeField.id)?.focus(), FOCUS_AFTER_MS)
          }}
        />
      )}
    </Step>
  )
}

function QrCameraPrompt({ busy, onScan }: { busy: boolean; onScan: () => void }) {
  const { qr } = getBridge()
  // Null means still looking, which shows the spinner. Without a scanner the answer is false from
  // the start.
  const [camera, setCamera] = useState(qr ? null : false)
  // A failed look counts as no camera, so the spinner can't stay for good. `void` keeps the
  // promise from being returned as the effect's cleanup.
  useEffect(() => void qr?.available().then(setCamera, () => setCamera(false)), [qr])
  return (
    <div className="sy-camera">
      {camera === null ? (
        <Spinner />
      ) : (
        <>
          <KitIcon name={camera ? 'camera' : 'qrQuestion'} size={36} />
          <p>{touchText(camera ? 'scan.offer' : 'scan.noCamera')}</p>
        </>
      )}
      {camera && (
        <Button variant="filled" small disabled={busy} onClick={onScan}>
          {touchText('scan.open')}
        </Button>
      )}
    </div>
  )
}
