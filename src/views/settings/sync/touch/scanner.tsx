// The viewfinder. It takes nothing but a pairing link; any other QR code is refused, and never opened or logged.
import { useEffect, useRef, useState } from 'react'
import { createPortal } from 'react-dom'
import type { QrScan, QrService } from '../../../../bridge/members/qr.ts'
import { findPairingLink, QR_PREFIX } from '../../../../core/sync/codes.ts'
import { touchPaneText as text, touchText } from '../../../../core/sync/pane/touch-texts.ts'
import { useLockState } from '../../../../store/shared/lock.ts'
import { Button } from '../../../../ui/controls/buttons.tsx'
import { Icon } from '../../../../ui/icons/icon.tsx'
import { hapticFeedback } from '../../../../ui/input/haptics.ts'
import { LAYERS } from '../../../../ui/look/layers.ts'
import { useEscape, useLatest } from '../../../../ui/overlays/floating.tsx'
import { deviceStore } from '../../../../ui/state/device.ts'
import { hideSoftKeyboard } from '../asking.ts'
import { CodeInput } from '../code-input.tsx'

/**
 * Shows the camera's picture and turns what it reads into at most one pairing link. The sheet
 * waits for the soft keyboard to go, starts the scan, and sends each text through `take`, which
 * accepts the first link and counts other codes as refusals. The effects reach the callbacks
 * through `latest`, so a render of the parent doesn't restart the camera. Taking the sheet down
 * stops the scan, even one that is still starting. In debug builds a trial field and a window hook
 * feed the same `take`.
 */
const REFUSAL_MS = 3000
/**
 * At most 20 looks 50 ms apart, so a second, and then 150 ms more for the layout to settle.
 */
const KEYBOARD = { looks: 20, everyMs: 50, settleMs: 150 }

export interface ScannerProps {
  readonly qr: QrService
  readonly onLink: (link: string) => void
  /**
   * True asks for the typed code instead, false just closes.
   */
  readonly onClose: (typeInstead: boolean) => void
}

export function QrScannerSheet({
  qr,
  onLink,
  onClose,
  onFail,
}: ScannerProps & { readonly onFail: (error: unknown) => void }) {
  const [scan, setScan] = useState<QrScan | null>(null)
  const [torchOn, setTorchOn] = useState(false)
  // A count and not a flag, so that each further refusal changes the state and starts the
  // message's time anew.
  const [refusals, setRefusals] = useState(0)
  // A ref, because the camera may deliver the same code again before the next render.
  const accepted = useRef(false)
  useEscape(() => onClose(false))

  function take(scanned: string): boolean {
    // Once a link is taken, later scans are neither handed on nor shown as refused.
    if (accepted.current) return true
    const link = findPairingLink(scanned)
    if (!link) {
      setRefusals((count) => count + 1)
      return false
    }
    // Set before `onLink`, so a scan that arrives during that call finds the door closed.
    accepted.current = true
    hapticFeedback.success()
    onLink(link)
    return true
  }
  const latest = useLatest({ take, onFail, onClose })
  // The lock has taken the camera away, and this sheet would lie over its cover.
  const locked = useLockState((lock) => lock.locked)
  useEffect(() => void (locked && latest.current.onClose(false)), [locked, latest])

  useEffect(() => {
    let open = true
    // Belongs to this run of the effect; the cleanup can only stop a scan that has already been
    // stored here.
    let running: QrScan | undefined
    async function start(): Promise<void> {
      await keyboardGone()
      // Closed while the keyboard was going down: the camera needn't start at all.
      if (!open) return
      running = await qr.start(
        (scanned) => void (open && latest.current.take(scanned)),
        (warning) => console.warn(`[qr] ${warning}`),
      )
      // If the sheet closed during the start, the cleanup found nothing to stop, so the late scan
      // is stopped here. Without this the camera would run on.
      if (open) setScan(running)
      else running.stop()
    }
    // A failure after closing has nobody left to tell.
    start().catch((error: unknown) => open && latest.current.onFail(error))
    return () => {
      open = false
      running?.stop()
    }
  }, [qr, latest])

  useEffect(() => {
    if (refusals === 0) return
    // A second refusal after two seconds clears this timer and begins another, so the message
    // stays five seconds in all.
    const timer = setTimeout(() => setRefusals(0), REFUSAL_MS)
    return () => clearTimeout(timer)
  }, [refusals])

  // Drawn into the body, outside the settings' own layers. The torch button appears once the
  // running scan offers one, and its pressed state is what the torch call resolves to, not a guess
  // made here.
  return createPortal(
    <div
      className={`sy-scanner qm-camera-ui ${scan ? 'live' : ''}`}
      role="dialog"
      aria-modal="true"
      aria-label={touchText('scan.title')}
      style={{ zIndex: LAYERS.menu + 100 }}
    >
      <div className="sy-finder" />
      <header>
        <button type="button" className="qm-ui" aria-label={text('close')} onClick={() => onClose(false)}>
          <Icon name="xmark" />
        </button>
        <h2>{touchText('scan.title')}</h2>
        {scan?.torch && (
          <button
            type="button"
            className="qm-ui"
            aria-label={touchText(torchOn ? 'scan.torchOff' : 'scan.torchOn')}
            aria-pressed={torchOn}
            onClick={() => void scan.torch?.().then(setTorchOn)}
          >
            <Icon name="torch" />
          </button>
        )}
      </header>
      <footer>
        <p role="status" className={refusals ? 'refused' : ''}>
          {touchText(refusals ? 'scan.foreign' : 'scan.aim')}
        </p>
        <Button onClick={() => onClose(true)}>{touchText('scan.typeInstead')}</Button>
        {qr.debug && <ScannerTrial debug={qr.debug} take={take} />}
      </footer>
    </div>,
    document.body,
  )
}

/** The camera's picture would be laid out for the room above the keyboard. */
async function keyboardGone(): Promise<void> {
  const pause = (ms: number) => new Promise((done) => setTimeout(done, ms))
  // Reads the store afresh at each look; a value kept from the start would never change.
  const isUp = () => deviceStore.getState().keyboard.visible
  hideSoftKeyboard()
  if (!isUp()) return
  // Gives up after the last look, so a keyboard that stays up delays the camera but doesn't
  // prevent it.
  for (let looks = 0; looks < KEYBOARD.looks && isUp(); looks++) await pause(KEYBOARD.everyMs)
  await pause(KEYBOARD.settleMs)
}

/** In debug builds a text or a picture may stand in for the camera. */
function ScannerTrial({ debug, take }: { debug: NonNullable<QrService['debug']>; take: (text: string) => boolean }) {
  const [typed, setTyped] = useState<string | null>(null)
  const latest = useLatest(take)
  useEffect(() => {
    // Goes through `latest`, since `take` is a new function at each render and the hook on the
    // window outlives them.
    const scanText = (scanned: string) => latest.current(scanned)
    async function readImage(path: string) {
      const texts = await debug.readImage(path)
      // `some` stops at the first accepted text. Null means that the picture held no code; a list
      // may also consist of refused ones.
      return texts.some(scanText) || texts.length > 0 ? texts : null
    }
    Reflect.set(window, '__quillmoorSyncQa', { scanText, readImage })
    return () => void Reflect.deleteProperty(window, '__quillmoorSyncQa')
  }, [debug, latest])
  // Null keeps the field closed, while an empty string is an open field with nothing typed.
  if (typed === null) return <Button onClick={() => setTyped('')}>{touchText('scan.debugOpen')}</Button>
  return (
    <>
      <CodeInput
        id="sync-scan-trial"
        className="qm-field"
        label={touchText('scan.debugField')}
        placeholder={`${QR_PREFIX}…`}
        value={typed}
        onChange={setTyped}
      />
      <Button onClick={() => take(typed)}>{touchText('scan.debugRead')}</Button>
    </>
  )
}
