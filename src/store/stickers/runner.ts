// Keeps a window's catalog as the device has it, and renews that from time to time.
import { CatalogStore } from '../../core/art/catalog-store.ts'
import { assetsOf, catalogAssetsToKeep, type CatalogItem, catalogStateOf } from '../../core/stickers/catalog.ts'
import type { CatalogSource } from '../../core/stickers/source.ts'
import { busListen, busPost } from '../shared/bus.ts'
import { StickerCatalogCache } from './cache.ts'
import { catalogFetcher } from './fetcher.ts'
import { stickerKvStore } from './kv-store.ts'

export interface RefreshAsk {
  /** The sticker book has just been opened: that asks more often than the start of the program. */
  readonly book?: boolean
  /** The references of the open planner, whose pictures are fetched although they are no longer offered. */
  readonly inUse: () => readonly string[]
}

export interface CatalogRunner {
  refresh(ask: RefreshAsk): Promise<void>
}

const PAUSE_MS = { book: 600_000, other: 21_600_000 }
const CHANGED = 'stickers.changed'

export async function runCatalog(
  source: CatalogSource,
  show: (items: readonly CatalogItem[]) => void,
): Promise<CatalogRunner> {
  const cache = new StickerCatalogCache(stickerKvStore(), source)
  /** By the picture's path. An address is made once, and is only ever the source of an image. */
  const urls = new Map<string, string>()

  async function apply(): Promise<void> {
    const items = (await cache.catalog())?.items ?? []
    for (const asset of assetsOf(items)) {
      const bytes = urls.has(asset.path) ? null : await cache.asset(asset)
      const type = asset.path.endsWith('.svg') ? 'image/svg+xml' : 'image/png'
      if (bytes) urls.set(asset.path, URL.createObjectURL(new Blob([bytes], { type })))
    }
    CatalogStore.setState(catalogStateOf(items, ({ path }) => urls.get(path) ?? null))
    show(items)
  }

  async function run({ inUse }: RefreshAsk): Promise<void> {
    const fetcher = catalogFetcher(source)
    const answer = await cache.refresh(fetcher)
    const fetched = await cache.fetchAssets(catalogAssetsToKeep((await cache.catalog())?.items ?? [], inUse()), fetcher)
    // Every page that is pictured would be pictured again.
    if (answer !== 'updated' && !fetched) return
    await applyInTurn()
    busPost(CHANGED)
  }

  let applying = Promise.resolve()
  const applyInTurn = () => (applying = applying.then(apply, apply))
  busListen(({ type }) => void (type === CHANGED && applyInTurn()))
  await applyInTurn()

  let running: Promise<void> | null = null
  let lastStart = -Infinity
  return {
    async refresh(ask) {
      const since = Date.now() - lastStart
      if (!running && (since < 0 || since >= PAUSE_MS[ask.book ? 'book' : 'other'])) {
        lastStart = Date.now()
        running = run(ask).finally(() => (running = null))
      }
      await running
    },
  }
}
