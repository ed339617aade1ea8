// The pads and stickers that were published after release. Empty until a window has applied the signed catalog; the host's
// stays empty.

export interface CatalogName {
  readonly ko: string
  readonly en: string
}

export interface CatalogPad {
  readonly id: string
  readonly ref: string
  readonly name: CatalogName
  readonly paper: string
  /** How much taller than wide its picture is, as a share of the width. */
  readonly rise: number
  /** Null while the picture is not on this device. */
  readonly url: string | null
}

export interface CatalogSticker {
  readonly ref: string
  readonly name: CatalogName
  readonly w: number
  readonly h: number
  readonly url: string | null
}

export interface CatalogSheet {
  readonly id: string
  readonly title: CatalogName
  readonly finish: 'glossy' | 'matte' | 'holo'
  readonly paper: string
  readonly ink: string
  readonly stickers: readonly Readonly<{ ref: string; x: number; y: number; s: number; rot: number }>[]
}

export interface CatalogState {
  readonly sheets: ReadonlyMap<string, CatalogSheet>
  readonly stickers: ReadonlyMap<string, CatalogSticker>
  readonly pads: ReadonlyMap<string, CatalogPad>
  /** The references of the pads that are on offer, in order. */
  readonly shelfPads: readonly string[]
}

export const EMPTY_CATALOG: CatalogState = { sheets: new Map(), stickers: new Map(), pads: new Map(), shelfPads: [] }

let state = EMPTY_CATALOG
const listeners = new Set<() => void>()

export const CatalogStore = {
  getState: () => state,
  setState: (change: Partial<CatalogState>): void => {
    state = { ...state, ...change }
    for (const listener of listeners) listener()
  },
  subscribe: (listener: () => void): (() => void) => {
    listeners.add(listener)
    return () => void listeners.delete(listener)
  },
}

export function catalogPad(ref: unknown): CatalogPad | null {
  return (typeof ref === 'string' && state.pads.get(ref)) || null
}

export function catalogSticker(ref: unknown): CatalogSticker | null {
  return (typeof ref === 'string' && state.stickers.get(ref)) || null
}
