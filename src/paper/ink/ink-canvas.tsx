// One layer of the ink of a page or pad of the planner.
import type { InkHome } from './session-store.ts'
import { useInkGroups } from './shown-groups.ts'
import { GroupsCanvas, type LayerProps } from './static-canvas.tsx'

export function InkCanvas({ at, days, ...props }: LayerProps & Pick<InkHome, 'at' | 'days'>) {
  return <GroupsCanvas {...props} groups={useInkGroups(at, days)} />
}
