// The way to the catalog of further stickers. In a build that names none, nothing behind it is even loaded.
import { createStore } from 'zustand/vanilla'
import { getBridge } from '../../bridge/current.ts'
import type { CatalogItem } from '../../core/stickers/catalog.ts'
import { catalogSource } from '../../core/stickers/source.ts'
import type { CatalogRunner, RefreshAsk } from './runner.ts'

/** The items of the proved catalog; what the pages draw from them is in `CatalogStore`. */
export const stickerLayerStore = createStore<{ readonly items: readonly CatalogItem[] }>(() => ({ items: [] }))

let started: Promise<CatalogRunner | null> | undefined

/** Shows what was fetched before, and from then on what the planner window fetches. It never fails. */
export function startStickerCatalog(): Promise<CatalogRunner | null> {
  started ??= start().catch((error: unknown) => {
    console.warn('[stickers] the catalog did not start', error)
    return null
  })
  return started
}

/** For the planner window alone. Nobody is told of a failure: the last good catalog stays. */
export async function refreshStickerCatalog(ask: RefreshAsk): Promise<void> {
  const runner = await startStickerCatalog()
  await runner?.refresh(ask).catch((error: unknown) => console.warn('[stickers] the catalog was not renewed', error))
}

async function start(): Promise<CatalogRunner | null> {
  const { shell } = getBridge()
  const source = shell.stickerSource ? await shell.stickerSource() : catalogSource()
  return source && (await import('./runner.ts')).runCatalog(source, (items) => stickerLayerStore.setState({ items }))
}
