// The widgets that lie on the home screen, as the shell tells them.
import { isRecord } from '../base/json.ts'
import { type WidgetLook, widgetPageKind } from './looks.ts'

export interface WidgetConfig {
  readonly kind: 'planner' | 'time' | 'memo'
  /** An id; "current" and the empty text mean the open planner. */
  readonly planner: string
  readonly choice: WidgetLook
  /** The page shows its pads and stickers. */
  readonly pads: boolean
  readonly padSource: 'pinned' | 'today' | 'one'
  /** The pad of the source "one". */
  readonly pad: string
}

/** What has the wrong form is left out. */
export function readWidgetConfigs(list: unknown): WidgetConfig[] {
  return (Array.isArray(list) ? list : []).filter(isRecord).flatMap((config): WidgetConfig[] => {
    const kind = config.kind ?? 'planner'
    const planner = config.planner ?? ''
    const { choice, pads, padSource, pad } = config
    if ((kind !== 'planner' && kind !== 'time' && kind !== 'memo') || typeof planner !== 'string') return []
    return [
      {
        kind,
        planner,
        choice: kind === 'time' ? 'base' : widgetPageKind(choice),
        pads: kind === 'time' || pads === true,
        padSource: padSource === 'today' || padSource === 'one' ? padSource : 'pinned',
        pad: typeof pad === 'string' ? pad : '',
      },
    ]
  })
}

/** The planner that a widget shows, in upper case. One whose own is gone shows the open one. */
export function widgetBookChoice(books: readonly string[], active: string, wanted: string): string | null {
  const known = books.map((id) => id.toUpperCase())
  return [wanted, active, ...books].map((id) => id.toUpperCase()).find((id) => known.includes(id)) ?? null
}
