// The catalog and its pictures as this device keeps them. What is read from here is proved again, like what is fetched.
import { base64Of, bytesOfBase64 } from '../../core/base/base64.ts'
import { mayBeDrawn } from '../../core/images/limits.ts'
import type { CatalogAsset } from '../../core/stickers/catalog.ts'
import type { CatalogSource } from '../../core/stickers/source.ts'
import type { CatalogFetcher } from './fetcher.ts'
import type { KvStore } from './kv-store.ts'
import { type Bytes, type Catalog, type CatalogRefusal, digestOf, parsedRecord, verifyCatalog } from './verify.ts'

const ENVELOPE = 'stickers.catalog.v1'
/**
 * Holds the tag, number and digest of the last accepted catalog, apart from the envelope, so that
 * an older one is refused even when the envelope is damaged.
 */
const STATE = 'stickers.catalog.state'
const stickerAssetKey = ({ path }: CatalogAsset) => `stickers.a.${path}`

export type RefreshAnswer = 'updated' | 'not-modified' | 'none' | 'failed' | `rejected:${CatalogRefusal}`

export class StickerCatalogCache {
  readonly #store: KvStore
  readonly #source: CatalogSource

  constructor(store: KvStore, source: CatalogSource) {
    this.#store = store
    this.#source = source
  }

  async catalog(): Promise<Catalog | null> {
    // No earlier catalog is passed, so age is not judged here. Missing text fails the proof like
    // damaged text, and both give null.
    const proved = await verifyCatalog((await this.#store.get(ENVELOPE)) ?? '', this.#source)
    return typeof proved === 'string' ? null : proved
  }

  async asset(asset: CatalogAsset): Promise<Bytes | null> {
    const bytes = bytesOfBase64((await this.#store.get(stickerAssetKey(asset))) ?? '')
    // A stored picture that no longer matches its entry counts as missing, which makes
    // `fetchAssets` fetch it again.
    return bytes && (await assetBytesMatch(asset, bytes)) ? bytes : null
  }

  async refresh(fetcher: CatalogFetcher): Promise<RefreshAnswer> {
    const { etag, seq, sha } = parsedRecord((await this.#store.get(STATE)) ?? '')
    const held = await this.catalog()
    // Asked with the tag of a catalog that is lost, the server would say for ever that nothing has changed.
    const answer = await fetcher.fetchCatalog(held && typeof etag === 'string' ? etag : null).catch(() => null)
    if (answer?.status === 304) return 'not-modified'
    if (answer?.status === 403 || answer?.status === 404) return 'none'
    if (answer?.status !== 200) return 'failed'
    const noted = typeof seq === 'number' && typeof sha === 'string' ? { seq, sha } : undefined
    // The higher number decides. With 7 held and 5 noted, a 6 is refused as old; with nothing held
    // and 5 noted, a 4 is.
    const proved = await verifyCatalog(answer.body, this.#source, held && held.seq > (noted?.seq ?? -1) ? held : noted)
    if (typeof proved === 'string') return `rejected:${proved}`
    // The envelope goes first. If only this write succeeds, the old tag brings the catalog once
    // more; the other way round, the new tag beside the old catalog would be answered with "not
    // modified" from then on.
    await this.#store.set(ENVELOPE, answer.body)
    await this.#store.set(STATE, JSON.stringify({ etag: answer.etag, seq: proved.seq, sha: proved.sha }))
    return 'updated'
  }

  /** Fetches those that are missing, one after the other, and answers how many came. */
  async fetchAssets(assets: readonly CatalogAsset[], fetcher: CatalogFetcher): Promise<number> {
    let stored = 0
    for (const asset of assets) {
      // A failed fetch skips this one picture, and the next round tries it again.
      const bytes = (await this.asset(asset)) ? null : await fetcher.fetchAsset(asset).catch(() => null)
      if (!bytes || !(await assetBytesMatch(asset, bytes))) continue
      await this.#store.set(stickerAssetKey(asset), base64Of(bytes))
      stored++
    }
    return stored
  }
}

async function assetBytesMatch({ bytes: length, sha256, path }: CatalogAsset, bytes: Bytes): Promise<boolean> {
  // The size in pixels is asked of PNG files only. The digest comes last, after the cheaper
  // checks.
  const isTooLarge = path.endsWith('.png') && !mayBeDrawn(bytes)
  return bytes.length === length && !isTooLarge && (await digestOf(bytes)) === sha256
}
