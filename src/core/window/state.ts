// Where the planner's window was left: its place, the size of each kind of page, and whether it stays above other windows.
import { isRecord } from '../base/json.ts'
import type { Size } from '../base/rect.ts'
import type { PageKind } from '../records/types.ts'

export interface WindowMemory {
  /** The corner of one page of that kind where a person has put the planner. The screen may have no room for it there. */
  readonly x?: number
  readonly y?: number
  readonly kind?: PageKind
  readonly sizes?: Readonly<Partial<Record<PageKind, Size>>>
  /** Of two daily pages side by side. */
  readonly spreadSize?: Size
  readonly pinned?: boolean
}

const kinds = ['daily', 'weekly', 'monthly'] as const satisfies readonly PageKind[]
/** Earlier versions called the monthly pages "home". */
const kindOf = (value: unknown): PageKind | undefined =>
  value === 'home' ? 'monthly' : kinds.find((kind) => kind === value)

const sizeOf = (value: unknown): Size | null =>
  isRecord(value) && typeof value.width === 'number' && value.width > 100 && typeof value.height === 'number'
    ? { width: value.width, height: value.height }
    : null

/** Reads what was stored; anything that makes no sense counts as not remembered. */
export function readWindowMemory(stored: unknown): WindowMemory {
  if (!isRecord(stored)) return {}
  const { x, y, pinned } = stored
  const kind = kindOf(stored.kind)
  const spreadSize = sizeOf(stored.spreadSize)
  const sizes: Partial<Record<PageKind, Size>> = {}
  if (isRecord(stored.sizes))
    for (const [name, value] of Object.entries(stored.sizes)) {
      const [of, size] = [kindOf(name), sizeOf(value)]
      if (of && size && !(name === 'home' && stored.sizes.monthly)) sizes[of] = size
    }
  return {
    // A place needs both.
    ...(Number.isFinite(x) && Number.isFinite(y) && { x: x as number, y: y as number }),
    ...(kind && { kind }),
    sizes,
    ...(spreadSize && { spreadSize }),
    ...(pinned === true && { pinned }),
  }
}

/** With the size that a person has chosen for that kind of page, or for two. */
export function rememberSize(memory: WindowMemory, kind: PageKind, spread: boolean, size: Size): WindowMemory {
  return spread ? { ...memory, spreadSize: size } : { ...memory, sizes: { ...memory.sizes, [kind]: size } }
}
