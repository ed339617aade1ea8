// Reading QR codes. The camera's picture lies behind the web view, so the page is see-through for as long as a scan runs.
import { BarcodeFormat, LensFacing } from '@capacitor-mlkit/barcode-scanning'
import type { PluginListenerHandle } from '@capacitor/core'
import type { CameraPermission, QrService } from '../../bridge/members/qr.ts'
import { Queues } from '../../services/data/pending.ts'
import { answerOf, send } from './calls.ts'
import { BarcodeScanner, QuillmoorChrome } from './plugins.ts'

const LIVE_CLASS = 'qm-camera'
const formats = [BarcodeFormat.QrCode]

/** The stops of scans that run or are starting. */
const running = new Set<() => void>()
/** There is one camera: a start waits until the scan before has let go of it. */
const camera = new Queues()

export const stopAllScans = (): void => Array.from(running).forEach((stop) => stop())

export function phoneQrScanner(debug: boolean): QrService {
  const readImage = async (path: string) => textsOf(await BarcodeScanner.readBarcodesFromImage({ path, formats }))
  return {
    available: async () => (await answerOf(BarcodeScanner.isSupported())).supported === true,
    permission: () => permissionOf(BarcodeScanner.checkPermissions()),
    requestPermission: () => permissionOf(BarcodeScanner.requestPermissions()),
    openAppSettings: () => BarcodeScanner.openSettings().catch(() => {}),
    start,
    ...(debug && { debug: { readImage } }),
  }
}

const start: QrService['start'] = async (onText, onWarning) => {
  const { classList } = document.documentElement
  const listening: PluginListenerHandle[] = []
  const runs = () => running.has(stop)

  function stop(): void {
    if (!running.delete(stop)) return
    // At once: the lock must not wait for a camera that is slow to close.
    classList.remove(LIVE_CLASS)
    void camera.run('camera', async () => {
      await Promise.allSettled([...listening.map((handle) => handle.remove()), BarcodeScanner.stopScan()])
      send(QuillmoorChrome.repaint())
    })
  }

  running.add(stop)
  try {
    await camera.run('camera', async () => {
      if (!runs()) return
      classList.add(LIVE_CLASS)
      listening.push(
        await BarcodeScanner.addListener('barcodesScanned', (found) => {
          for (const text of textsOf(found)) if (runs()) onText(text)
        }),
      )
      listening.push(await BarcodeScanner.addListener('scanError', ({ message }) => onWarning(message)))
      await BarcodeScanner.startScan({ formats, lensFacing: LensFacing.Back })
    })
  } catch (error) {
    stop()
    throw error
  }
  send(QuillmoorChrome.relayout())
  const { available } = await answerOf(BarcodeScanner.isTorchAvailable())
  return available ? { stop, torch } : { stop }
}

async function torch(): Promise<boolean> {
  await BarcodeScanner.toggleTorch().catch(() => {})
  return (await answerOf(BarcodeScanner.isTorchEnabled())).enabled === true
}

const textsOf = ({ barcodes }: { barcodes: readonly { rawValue?: string }[] }) =>
  barcodes.flatMap(({ rawValue }) => rawValue || [])

async function permissionOf(asked: Promise<{ camera: string }>): Promise<CameraPermission> {
  const { camera: word } = await answerOf(asked)
  return word === 'granted' || word === 'limited' ? 'granted' : word === 'denied' ? 'denied' : 'prompt'
}
