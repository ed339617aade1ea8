// Reading QR codes with the camera. Only a phone or a tablet has it; its host lives in the view, so functions may be handed over.
import { call, mayBeAbsent, type RulesOf, value } from '../rule.ts'

/** "prompt": the system would ask. */
export type CameraPermission = 'granted' | 'denied' | 'prompt'

/** While it runs, the camera's picture lies behind the view. */
export interface QrScan {
  stop(): void
  /** Switches the torch, and answers whether it is on now. */
  torch?(): Promise<boolean>
}

export interface QrService {
  available(): Promise<boolean>
  permission(): Promise<CameraPermission>
  requestPermission(): Promise<CameraPermission>
  openAppSettings(): Promise<void>
  start(onText: (text: string) => void, onWarning: (warning: string) => void): Promise<QrScan>
  /** In debug builds: the texts of the QR codes in a picture. */
  readonly debug?: { readImage(path: string): Promise<readonly string[]> }
}

const listener = (given: unknown) => typeof given === 'function'

export const qrRules: RulesOf<QrService> = {
  available: call(['main'], [], false),
  permission: call(['main'], [], 'denied'),
  requestPermission: call(['main'], [], 'denied'),
  openAppSettings: call(['main'], [], undefined),
  start: call(['main'], [listener, listener], undefined, { fails: true }),
  debug: mayBeAbsent(value()),
}
