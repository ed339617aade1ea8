// The layout of the tablet for its screen, its rail and the kind of page.
import { useMemo } from 'react'
import type { PageKind } from '../../core/records/types.ts'
import type { RailSide } from '../../core/touch/rail-layout.ts'
import { type TabletPlan, tabletPlan, type TabletScreen } from '../../core/touch/tablet-layout.ts'
import { isEditable } from '../../store/kernel.ts'
import { usePlannerStore } from '../../store/planner-store.ts'
import { useShared } from '../../store/shared/view-state.ts'
import { useDevice } from '../../ui/state/device.ts'

/**
 * The computed plan together with the inputs it was made from, so that the rail can take screen,
 * side and collapsed from the same object as its layout and never mixes two states.
 */
export interface ShownPlan extends TabletPlan {
  readonly screen: TabletScreen
  readonly kind: PageKind
  readonly side: RailSide
  readonly collapsed: boolean
}

/**
 * Whatever is not 'left', an unset edge included, counts as right.
 */
export const useRailSide = (): RailSide => useShared(({ paletteEdge }) => (paletteEdge === 'left' ? 'left' : 'right'))

export function useTabletPlan(kind: PageKind): ShownPlan {
  const width = useDevice(({ stable }) => stable.width)
  const height = useDevice(({ stable }) => stable.height)
  const insets = useDevice((device) => device.insets)
  const allowSpread = useDevice((device) => device.allowSpread)
  const side = useRailSide()
  const collapsed = useShared((shared) => shared.paletteCollapsed)
  const pens = usePlannerStore(({ data }) => data.prefs.categories.length)
  const book = usePlannerStore(isEditable)
  // The same object comes back while no input changes, which lets the memoized TabletRail skip a
  // render. Insets are compared by identity, so a new but equal object makes a new plan.
  return useMemo(() => {
    const screen = { width, height, insets }
    const wish = { kind, side, collapsed }
    // The wish is spread after the result, so its side, kind and collapsed win over fields of the
    // same name.
    return { ...tabletPlan({ ...screen, ...wish, allowSpread, pens, book }), ...wish, screen }
  }, [width, height, insets, allowSpread, kind, side, collapsed, pens, book])
}
