// One layer of the ink of a page or pad of the planner.
import type { PageKey } from '../../core/records/types.ts'
import { useInkGroups } from './shown-groups.ts'
import { GroupsCanvas, type LayerProps } from './static-canvas.tsx'

export function InkCanvas({ at, ...props }: LayerProps & { readonly at: PageKey }) {
  return <GroupsCanvas {...props} groups={useInkGroups(at)} />
}
