// A record as the server keeps it: packed, then sealed. The window and its worker both do this.
import { gunzipSync, gzipSync } from 'fflate'
import { canonicalJson, isRecord } from '../../core/base/json.ts'
import { fromBase64Url, toBase64Url } from '../../core/sync/base64url.ts'
import type { HlcStamp } from '../../core/sync/clock.ts'
import { parseKey, type RecordKey, recordKinds } from '../../core/sync/keys.ts'
import type { Part } from '../../core/sync/planner-parts.ts'
import { type RecordState, validateState } from '../../core/sync/state.ts'
import { CryptoError, RecordVersionError } from './errors.ts'
import { bytesOf, hmac, openSealed, seal, textOf } from './sealing.ts'

const MOST_UNPACKED_BYTES = 32 * 2 ** 20
const LEAST_GZIP_BYTES = 18

export interface RecordBody {
  readonly v: number
  readonly k: RecordKey
  readonly s: RecordState
  /** What a worker found out for a device that has no such record yet: the latest stamp, and the part that its planner shows. */
  readonly made?: { readonly latest: HlcStamp; readonly part: Part }
}

export interface RecordKeys {
  readonly bodies: Uint8Array
  readonly ids: Uint8Array
}

export const bodyVersion = (key: RecordKey): number => recordKinds[parseKey(key)?.kind ?? 'lib'].bodyVersion

/** The only name under which the server knows a record. */
export const ridOf = (ids: Uint8Array, key: RecordKey): string => toBase64Url(hmac(ids, key))

/** Bound to its id: moved to another record, it does not open. */
export function sealBody(key: Uint8Array, rid: string, body: unknown, nonce?: Uint8Array): string {
  return sealPacked(key, rid, pack(canonicalJson(body)), nonce)
}

export function sealPacked(key: Uint8Array, rid: string, packed: Uint8Array, nonce?: Uint8Array): string {
  return toBase64Url(seal(key, packed, rid, nonce))
}

export const pack = (text: string): Uint8Array => gzipSync(bytesOf(text), { level: 6, mtime: 0 })

/** Whether it is JSON is not known yet. */
export function openText(key: Uint8Array, rid: string, text: string): string {
  return utf8Of(unpack(openSealed(key, fromBase64Url(text), rid)))
}

export function utf8Of(bytes: Uint8Array): string {
  try {
    return textOf(bytes)
  } catch {
    throw new CryptoError('not UTF-8')
  }
}

/** No more than the declared size is ever unpacked; what is cut short by that is no JSON. */
export function unpack(packed: Uint8Array): Uint8Array {
  if (packed.length < LEAST_GZIP_BYTES) throw new CryptoError('the packed record is too short')
  const declared = new DataView(packed.buffer, packed.byteOffset).getUint32(packed.length - 4, true)
  if (declared > MOST_UNPACKED_BYTES) throw new CryptoError('the record would be too large')
  try {
    const bytes = gunzipSync(packed, { out: new Uint8Array(declared) })
    if (bytes.length === declared) return bytes
  } catch (error) {
    throw new CryptoError('the record cannot be unpacked', { cause: error })
  }
  throw new CryptoError('the record has another size than it declares')
}

/** The parser's own message is left out: it quotes what was written. */
export function parsed(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    throw new CryptoError('not JSON')
  }
}

/** Fails on what is no record that this version reads. Its id and its state are still to be looked at. */
export function readBody(text: string) {
  const body = parsed(text)
  if (!isRecord(body) || typeof body.k !== 'string') throw new CryptoError('not a record')
  // Preferences of the first version are still read.
  if (body.v !== 1 && body.v !== bodyVersion(body.k)) throw new RecordVersionError(`record version ${String(body.v)}`)
  return { v: body.v, k: body.k, s: body.s }
}

export function bodyOfText(text: string): RecordBody {
  const { v, k, s } = readBody(text)
  return { v, k, s: validateState(s) }
}
