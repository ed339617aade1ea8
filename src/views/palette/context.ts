// What every control of the palette knows about the card it lies on.
import { createContext, useContext, useEffect } from 'react'
import { isSideEdge, type PaletteSide } from '../../core/window/palette-edge.ts'

export interface PaletteCard {
  /** The side of the page that the palette stands on. */
  readonly side: PaletteSide
  /** Keeps the palette open for as long as something of it is in use. */
  hold(key: string, on: boolean): void
}

export const PaletteCardContext = createContext<PaletteCard>({ side: 'right', hold() {} })

export function usePaletteCard(): PaletteCard & { readonly isRow: boolean } {
  const card = useContext(PaletteCardContext)
  return { ...card, isRow: !isSideEdge(card.side) }
}

/** Holds the palette while `on`. */
export function useHold(key: string, on: boolean): void {
  const { hold } = useContext(PaletteCardContext)
  useEffect(() => {
    if (!on) return
    hold(key, true)
    return () => hold(key, false)
  }, [hold, key, on])
}
