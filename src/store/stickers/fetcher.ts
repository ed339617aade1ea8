// The two requests for a catalog. Both reject when no whole answer comes.
import type { CatalogAsset } from '../../core/stickers/catalog.ts'
import { catalogAddress, type CatalogSource, pictureBase } from '../../core/stickers/source.ts'
import { requestCapped } from '../shared/web-request.ts'
import { type Bytes, MOST_CATALOG_BYTES } from './verify.ts'

export interface CatalogFetcher {
  fetchCatalog(etag: string | null): Promise<{ status: number; etag: string | null; body: string }>
  fetchAsset(asset: CatalogAsset): Promise<Bytes>
}

export function catalogFetcher(
  source: CatalogSource,
  patienceMs = { catalog: 10_000, picture: 30_000 },
): CatalogFetcher {
  return {
    async fetchCatalog(etag) {
      const { status, headers, body } = await requestCapped(catalogAddress(source), {
        headers: { Accept: 'application/json', ...(etag && { 'If-None-Match': etag }) },
        mostBytes: MOST_CATALOG_BYTES,
        patienceMs: patienceMs.catalog,
      })
      return { status, etag: headers.get('ETag'), body: new TextDecoder().decode(body) }
    },
    async fetchAsset({ path, bytes }) {
      const { status, body } = await requestCapped(pictureBase(source) + path, {
        mostBytes: bytes,
        patienceMs: patienceMs.picture,
      })
      if (status !== 200) throw new Error(String(status))
      return body
    },
  }
}
