// The window of the palette.
import { between, flag, maybe, oneOf, record } from '../checks.ts'
import type { Edge } from '../records.ts'
import { send, value, type RulesOf } from '../rule.ts'

export interface PaletteService {
  /**
   * Whether the palette has a window beside that of the planner: one that the desktop shines through round its card, or
   * one that is cut to it. Without, the planner's view draws it beside the page.
   */
  readonly window: 'clear' | 'cut' | 'none'
  show(): void
  hide(): void
  /**
   * `spare` is the end of the window that the card leaves free. While the card is still being `drawn`, which false tells, the window
   * takes the size unseen: shown right after it, it would be seen as it was before.
   */
  setSize(
    width: number,
    height: number,
    options?: { edge?: Edge; shrunk?: boolean; spare?: number; drawn?: boolean },
  ): void
  setFocusable(on: boolean): void
}

export const paletteRules: RulesOf<PaletteService> = {
  window: value(),
  show: send(['main', 'palette']),
  hide: send(['main', 'palette']),
  setSize: send(
    ['palette'],
    [
      between(20, 4000),
      between(20, 4000),
      maybe(
        record({
          edge: maybe(oneOf('left', 'right', 'top', 'bottom')),
          shrunk: maybe(flag),
          spare: maybe(between(0, 1000)),
          drawn: maybe(flag),
        }),
      ),
    ],
  ),
  setFocusable: send(['palette'], [flag]),
}
