// The two requests for a catalog. Both reject when no whole answer comes.
import type { Question } from '../../bridge/web/ask-publisher.ts'
import type { CatalogAsset } from '../../core/stickers/catalog.ts'
import { catalogAddress, type CatalogSource, pictureBase } from '../../core/stickers/source.ts'
import { askFromWindow } from '../shared/web-request.ts'
import { type Bytes, MOST_CATALOG_BYTES } from './verify.ts'

/**
 * `fetchCatalog` hands on any status, with an empty body unless it is 200. `fetchAsset` rejects on
 * everything but 200, as a picture has no other useful answer.
 */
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
      const { status, header, bytes } = await ask(catalogAddress(source), {
        headers: { Accept: 'application/json', ...(etag && { 'If-None-Match': etag }) },
        mostBytes: MOST_CATALOG_BYTES,
        patienceMs: patienceMs.catalog,
      })
      return { status, etag: header('etag') ?? null, body: bytes ? new TextDecoder().decode(bytes) : '' }
    },
    async fetchAsset({ path, bytes }) {
      // The length named in the catalog is also the limit, so a longer answer need not be read to
      // its end.
      const { status, bytes: body } = await ask(pictureBase(source) + path, {
        headers: {},
        mostBytes: bytes,
        patienceMs: patienceMs.picture,
      })
      if (!body) throw new Error(String(status))
      return body
    },
  }
}

async function ask(address: string, question: Omit<Question, 'readsBody'>) {
  // For a 304 or an error the status is enough, so no body is read.
  const answer = await askFromWindow(address, { ...question, readsBody: (status) => status === 200 })
  // Status 0 stands for no whole answer. Thrown here, it becomes 'failed' in the cache's `refresh`
  // and a skipped picture in `fetchAssets`.
  if (answer.status === 0) throw new Error('No whole answer came.')
  return answer
}
