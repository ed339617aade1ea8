// The keys that follow from a pairing's secret and from a recovery code. With them a new device gets the group key past the server.
import { fromBase64Url, toBase64Url } from '../../core/sync/base64url.ts'
import {
  canonicalPairingCode,
  findPairingLink,
  formatPairingCode,
  newPairingCode,
  QR_PREFIX,
} from '../../core/sync/codes.ts'
import { hasWorkers, sealingWorker, type WorkerBeside } from './beside.ts'
import { deriveSubkey, digest, hmac, KEY_BYTES, labels, randomBytes, stretchNow } from './sealing.ts'

export type PairingMode = 'qr' | 'code'

export interface PairingKeys {
  /** By this the server finds the offer. */
  readonly codeHash: string
  readonly wrapKey: Uint8Array
  readonly confirmKey: Uint8Array
}

export interface RecoveryKeys {
  readonly recoveryId: string
  /** Proves to the server, which keeps only its digest, that the code is known. */
  readonly auth: string
  readonly authHash: string
  readonly wrapKey: Uint8Array
}

export type PairingInput =
  | { readonly kind: 'qr'; readonly secret: Uint8Array }
  | { readonly kind: 'code'; readonly code: string }

/** What a new offer shows, and the same as the other device will read it. */
export function newPairingSecret(mode: PairingMode): { text: string; input: PairingInput } {
  const text =
    mode === 'qr' ? QR_PREFIX + toBase64Url(randomBytes(KEY_BYTES)) : formatPairingCode(newPairingCode(randomBytes))
  return { text, input: parsePairingInput(text)! }
}

export function parsePairingInput(text: string): PairingInput | null {
  const link = findPairingLink(text)
  const code = canonicalPairingCode(text.trim())
  if (!link) return code === null ? null : { kind: 'code', code }
  try {
    return { kind: 'qr', secret: fromBase64Url(link.slice(QR_PREFIX.length)) }
  } catch {
    return null
  }
}

export async function pairingKeysOf(input: PairingInput): Promise<PairingKeys> {
  const secret = input.kind === 'qr' ? input.secret : await stretch(input.code, labels.pair)
  const subkey = (number: number) => deriveSubkey(secret, number, 'QuPair01')
  return { codeHash: toBase64Url(subkey(1)), wrapKey: subkey(2), confirmKey: subkey(3) }
}

export const newPairingNonce = (): string => toBase64Url(randomBytes(16))

/** Both devices work them out; they differ when somebody else claimed the offer. */
export function confirmDigits(
  keys: PairingKeys,
  claim: Record<'gid' | 'pairingId' | 'deviceId' | 'nonce', string>,
): string {
  const tag = hmac(
    keys.confirmKey,
    [labels.pairConfirm, claim.gid, claim.pairingId, claim.deviceId, claim.nonce].join(':'),
  )
  return String(new DataView(tag.buffer, tag.byteOffset).getUint32(0) % 10_000).padStart(4, '0')
}

/** Takes the canonical text of the code. */
export async function recoveryKeysOf(code: string): Promise<RecoveryKeys> {
  const secret = await stretch(code, labels.recovery)
  const subkey = (number: number) => deriveSubkey(secret, number, 'QuRecv01')
  return {
    recoveryId: toBase64Url(hmac(subkey(1), 'rid')),
    wrapKey: subkey(2),
    auth: toBase64Url(subkey(3)),
    authHash: toBase64Url(digest(subkey(3))),
  }
}

/** The worker ends afterwards, since the library never gives its memory back. */
async function stretch(code: string, label: string): Promise<Uint8Array> {
  if (!hasWorkers) return stretchNow(code, label)
  let worker: WorkerBeside | undefined
  try {
    worker = sealingWorker()
    return await worker.ask('stretch', code, label)
  } catch {
    // The window stands still for a moment, but the code is good.
    return stretchNow(code, label)
  } finally {
    worker?.end()
  }
}
