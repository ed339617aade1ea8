// The proof that a catalog comes from the publisher. Nothing in it is looked at before its signature holds.
import { bytesOfBase64 } from '../../core/base/base64.ts'
import { hex } from '../../core/base/digest.ts'
import { isRecord, type PlainRecord, utf8Length } from '../../core/base/json.ts'
import { type CatalogItem, isDigest, validateCatalogItem } from '../../core/stickers/catalog.ts'
import { type CatalogSource, isTestKey, pictureBase } from '../../core/stickers/source.ts'

export type Bytes = Uint8Array<ArrayBuffer>

/**
 * `sha` is the digest of the signed body, not of the envelope, and so tells apart two catalogs of
 * one number.
 */
export interface Catalog {
  readonly seq: number
  readonly sha: string
  readonly items: readonly CatalogItem[]
}

export type CatalogRefusal =
  | 'bad-shape'
  | 'unknown-key'
  | 'test-key'
  | 'bad-sha'
  | 'bad-sig'
  | 'bad-body'
  | 'old'
  | 'same-seq-other'

export const MOST_CATALOG_BYTES = 1_048_576
/**
 * Signed in front of the body, so a signature that the same key made for another purpose does not
 * hold here. It must match the signer's text to the byte, line break included.
 */
const SIGNED_LABEL = 'quillmoor-sticker-catalog/v1\n'

/** `last` is the catalog that was accepted before: an older one, played again, is refused. */
export async function verifyCatalog(
  text: string,
  source: CatalogSource,
  last?: Partial<Pick<Catalog, 'seq' | 'sha'>>,
): Promise<Catalog | CatalogRefusal> {
  // Text above the limit is not even parsed: it becomes the empty record and leaves as
  // 'bad-shape'.
  const { format, v, alg, keyId, sig, body, sha256, seq } =
    utf8Length(text) > MOST_CATALOG_BYTES ? NOTHING : parsedRecord(text)
  if (format !== 'quillmoor-sticker-catalog-signed' || v !== 1 || alg !== 'Ed25519') return 'bad-shape'
  if (typeof keyId !== 'string' || typeof sig !== 'string' || typeof body !== 'string') return 'bad-shape'
  if (!isDigest(sha256) || typeof seq !== 'number' || !Number.isInteger(seq)) return 'bad-shape'

  // Looked up as an own key, since "constructor" would otherwise find something inherited.
  const key = Object.hasOwn(source.keys, keyId) ? bytesOfBase64(source.keys[keyId]!) : null
  if (key?.length !== 32) return 'unknown-key'
  if (source.release && isTestKey(keyId)) return 'test-key'
  if ((await digestOf(utf8(body))) !== sha256) return 'bad-sha'
  const signature = bytesOfBase64(sig)
  if (signature?.length !== 64 || !(await verifyEd25519(key, signature, utf8(SIGNED_LABEL + body)))) return 'bad-sig'

  const content = parsedRecord(body)
  // The outer number is not signed, so it must equal the one inside: 6 outside and 4 inside is
  // refused.
  if (content.format !== 'quillmoor-sticker-catalog' || content.v !== 1 || content.seq !== seq) return 'bad-body'
  if (content.assetBase !== pictureBase(source) || !Array.isArray(content.items)) return 'bad-body'
  // Equal numbers pass on to the next line, where the same digest is welcome. That lets a damaged
  // catalog be fetched again.
  if (seq < (last?.seq ?? 0)) return 'old'
  if (seq === last?.seq && last.sha && last.sha !== sha256) return 'same-seq-other'
  // An item that does not validate is left out alone; the rest of the catalog stands.
  return { seq, sha: sha256, items: content.items.flatMap((item) => validateCatalogItem(item) ?? []) }
}

export async function verifyEd25519(key: Bytes, signature: Bytes, message: Bytes): Promise<boolean> {
  try {
    const known = await crypto.subtle.importKey('raw', key, 'Ed25519', false, ['verify'])
    // The `await` keeps a rejection inside this `try`. A plain false is returned as it is and does
    // not go to the library.
    return await crypto.subtle.verify('Ed25519', known, signature, message)
  } catch {
    // This platform lacks the algorithm.
    return verifyByLibrary(key, signature, message).catch(() => false)
  }
}

export const digestOf = async (bytes: Bytes): Promise<string> =>
  hex(new Uint8Array(await crypto.subtle.digest('SHA-256', bytes)))

/** Empty for whatever is no record. */
export function parsedRecord(text: string): PlainRecord {
  try {
    const value: unknown = JSON.parse(text)
    return isRecord(value) ? value : NOTHING
  } catch {
    return NOTHING
  }
}

/**
 * One object shared by all failures, so nobody may write to it. Its fields read as undefined,
 * which the type checks then refuse.
 */
const NOTHING: PlainRecord = {}
const utf8 = (text: string) => new TextEncoder().encode(text)

async function verifyByLibrary(key: Bytes, signature: Bytes, message: Bytes): Promise<boolean> {
  const { default: sodium } = await import('libsodium-wrappers-sumo')
  // The functions of sodium work only once its WebAssembly has loaded.
  await sodium.ready
  return sodium.crypto_sign_verify_detached(signature, message, key)
}
