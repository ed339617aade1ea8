// The key that all devices of a group share, and what is sealed under it: records, drafts and the names of devices.
import { hex } from '../../core/base/digest.ts'
import { canonicalJson, isRecord, utf8Length } from '../../core/base/json.ts'
import { fromBase64Url, toBase64Url } from '../../core/sync/base64url.ts'
import { isSyncPlatform, platformOfName } from '../../core/sync/device-names.ts'
import { isPartKey, parseKey, type RecordKey } from '../../core/sync/keys.ts'
import { type RecordState, validateState, wireState } from '../../core/sync/state.ts'
import type { DeviceLabel } from '../../core/sync/view.ts'
import { translate } from '../../core/texts/translate.ts'
import { inWorker } from './beside.ts'
import { CryptoError } from './errors.ts'
import { bodyOfTexts } from './new-records.ts'
import {
  bodyOfText,
  bodyVersion,
  openText,
  parsed,
  type RecordBody,
  type RecordKeys,
  ridOf,
  sealBody,
  utf8Of,
} from './records.ts'
import { bytesOf, deriveSubkey, KEY_BYTES, labels, newKey, openSealed, seal, textOf } from './sealing.ts'
import type { RecordText } from './tasks.ts'

export const RECORD_MAX_BYTES = 2 ** 20
/** Drafts are filled up to a multiple of this, so that their length says little about what was typed. */
const DRAFT_PAD = 256
const DRAFT_MAX_PLAIN = 23_552
const DRAFT_TEXT = /^[\w-]{396,32000}$/
const NAME_BYTES = 120
const SEALED_NAME = 'e1.'

/** Who sends a draft, and its stamp. A draft opens for no other, so the server can neither forge nor repeat one. */
export interface DraftOrigin {
  readonly gid: string
  readonly from: string
  readonly q: string
}

export const bodyOf = (key: RecordKey, state: RecordState): RecordBody => ({
  v: bodyVersion(key),
  k: key,
  s: wireState(state),
})

export class GroupKeys {
  readonly #key: Uint8Array
  readonly #recordKeys: RecordKeys
  readonly #names: Uint8Array
  readonly #drafts: Uint8Array
  readonly #rids = new Map<RecordKey, string>()

  static generate = (): GroupKeys => new GroupKeys(newKey())
  static fromBase64 = (text: string): GroupKeys => new GroupKeys(fromBase64Url(text))

  constructor(key: Uint8Array) {
    if (key.length !== KEY_BYTES) throw new CryptoError(translate('그룹 키는 32바이트'))
    this.#key = key
    this.#recordKeys = { bodies: deriveSubkey(key, 1, 'QuSync01'), ids: deriveSubkey(key, 2, 'QuSync01') }
    this.#names = deriveSubkey(key, 4, 'QuSync01')
    this.#drafts = deriveSubkey(key, 5, 'QuSync01')
  }

  toBase64(): string {
    return toBase64Url(this.#key)
  }

  rid(key: RecordKey): string {
    let rid = this.#rids.get(key)
    if (rid === undefined) this.#rids.set(key, (rid = ridOf(this.#recordKeys.ids, key)))
    return rid
  }

  encryptRecord = (rid: string, body: unknown, nonce?: Uint8Array): string =>
    sealBody(this.#recordKeys.bodies, rid, body, nonce)

  decryptRecord(rid: string, text: string): RecordBody {
    const body = bodyOfText(openText(this.#recordKeys.bodies, rid, text))
    if (this.rid(body.k) !== rid) throw new CryptoError('the record has another id')
    return body
  }

  /** Beside the window's thread. The bodies are JSON. */
  encryptRecords = (bodies: readonly RecordText[]): Promise<string[]> => inWorker('seal', this.#recordKeys, bodies)

  /** Beside the window's thread. Each opener gives its record, or fails as `decryptRecord` does. */
  async decryptRecords(sealed: readonly RecordText[], { areNew = false } = {}): Promise<(() => RecordBody)[]> {
    const opened = await inWorker(areNew ? 'openNew' : 'open', this.#recordKeys, sealed)
    return opened.map((record) => () => {
      if (typeof record === 'string') return bodyOfText(record)
      if ('fault' in record) throw new CryptoError(record.fault)
      return bodyOfTexts(record)
    })
  }

  /** Null when it is too large: the change then travels only as a record. */
  sealDraft(body: unknown, origin: DraftOrigin, nonce?: Uint8Array): string | null {
    const text = bytesOf(canonicalJson(body))
    const length = Math.ceil(text.length / DRAFT_PAD) * DRAFT_PAD
    if (length > DRAFT_MAX_PLAIN) return null
    const plain = new Uint8Array(length).fill(0x20)
    plain.set(text)
    return toBase64Url(seal(this.#drafts, plain, draftBinding(origin), nonce))
  }

  openDraft(text: string, origin: DraftOrigin): RecordBody {
    if (!DRAFT_TEXT.test(text)) throw new CryptoError('not a draft')
    const plain = openSealed(this.#drafts, fromBase64Url(text), draftBinding(origin))
    if (plain.length > DRAFT_MAX_PLAIN) throw new CryptoError('the draft is too large')
    const body = parsed(utf8Of(plain))
    if (!isRecord(body) || typeof body.k !== 'string' || !isPartKey(parseKey(body.k)))
      throw new CryptoError('no record that takes drafts')
    if (body.v !== bodyVersion(body.k)) throw new CryptoError('a draft of another version')
    const state = validateState(body.s)
    if (state.x) throw new CryptoError('a draft cannot delete a record')
    return { v: body.v, k: body.k, s: state }
  }

  encryptName(name: string, deviceId: string, nonce?: Uint8Array): string {
    let cut = ''
    for (const character of name.trim()) {
      if (utf8Length(cut + character) > NAME_BYTES) break
      cut += character
    }
    return SEALED_NAME + toBase64Url(seal(this.#names, bytesOf(cut), `${labels.deviceName}:${deviceId}`, nonce))
  }

  decryptName(text: string, deviceId: string): string | null {
    if (!text.startsWith(SEALED_NAME)) return null
    try {
      const sealed = fromBase64Url(text.slice(SEALED_NAME.length))
      return textOf(openSealed(this.#names, sealed, `${labels.deviceName}:${deviceId}`))
    } catch {
      return null
    }
  }

  deviceNameOf({ id, name, platform }: { id: string; name: string; platform?: unknown }): DeviceLabel {
    return {
      name: this.decryptName(name, id),
      platform: platformOfName(name) ?? (isSyncPlatform(platform) ? platform : null),
    }
  }

  /** The same on all devices of the group, and unrelated from one epoch to the next. */
  statsUserId(epoch: number): string {
    return hex(deriveSubkey(this.#key, epoch + 1, 'QuStat01').subarray(0, 16))
  }

  /** The group key for a device that knows a pairing's secret or the recovery code. */
  wrap(wrapKey: Uint8Array, label: string, gid: string, nonce?: Uint8Array): string {
    return toBase64Url(seal(wrapKey, this.#key, `${label}:${gid}`, nonce))
  }

  static unwrap(wrapped: string, wrapKey: Uint8Array, label: string, gid: string): GroupKeys {
    return new GroupKeys(openSealed(wrapKey, fromBase64Url(wrapped), `${label}:${gid}`))
  }
}

const draftBinding = ({ gid, from, q }: DraftOrigin): string => `${labels.draft}:${gid}:${from}:${q}`
