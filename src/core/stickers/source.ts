// Where further stickers are published, and whose signature counts.
import { addresses } from '../program/addresses.ts'

export interface CatalogSource {
  readonly catalogHost: string
  readonly pictureHost: string
  /** Public keys in base64, by their ids. */
  readonly keys: Readonly<Record<string, string>>
  /** Refuses what is signed with a key for tests. */
  readonly release: boolean
}

export const catalogAddress = ({ catalogHost }: CatalogSource): string => `${catalogHost}/stickers/catalog.v1.json`
export const pictureBase = ({ pictureHost }: CatalogSource): string => `${pictureHost}/stickers/a/`
export const isTestKey = (id: string): boolean => id.startsWith('test')

const LOOPBACK = /^http:\/\/(?:127\.0\.0\.1|localhost):\d{1,5}(?=\/?$)/
const TEST_KEY = /^(test[\w.-]*):([A-Za-z0-9+/]{43}=)$/

/** Null without a host or without a key. `overrides` is the environment of a run from the sources, never of a packaged one. */
export function catalogSource(overrides: Readonly<Record<string, string | undefined>> = {}): CatalogSource | null {
  const local = LOOPBACK.exec(overrides.QUILLMOOR_STICKER_URL ?? '')?.[0]
  const testKey = local && TEST_KEY.exec(overrides.QUILLMOOR_STICKER_KEY ?? '')
  const keys = Object.entries(addresses.stickerKeys).filter(([id]) => !isTestKey(id))
  if (testKey) keys.push([testKey[1]!, testKey[2]!])
  const [catalogHost, pictureHost] = [local ?? addresses.stickerCatalog, local ?? addresses.stickerPictures]
  if (!catalogHost || !pictureHost || !keys.length) return null
  return { catalogHost, pictureHost, keys: Object.fromEntries(keys), release: !local }
}

/** What the planner window must be let through to. */
export function catalogReach(source: CatalogSource | null): string[] {
  return source ? [catalogAddress(source), pictureBase(source)] : []
}
