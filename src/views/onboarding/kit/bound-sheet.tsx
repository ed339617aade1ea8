// What makes a box a sheet of the planner: the grain, the shade along the bound edge, the holes and the rings.
import { PAGE_DESIGN_SIZE } from '../../../core/page/sizes.ts'
import { PaperGrain, PaperHoles } from '../../../paper/frame/paper-sheet.tsx'
import { PagePictureRings } from '../../../paper/frame/ring-strip.tsx'

const SHADE = 'linear-gradient(rgba(0, 0, 0, 0.05), transparent 5%)'

export const SheetGrain = () => (
  <>
    <PaperGrain opacity={0.5} style={{ borderRadius: 'inherit' }} />
    <div
      style={{ position: 'absolute', inset: 0, borderRadius: 'inherit', background: SHADE, pointerEvents: 'none' }}
    />
  </>
)

/** Over a box of that width. A real page brings its own holes. */
export function Binding({ kind, width, holes = true }: { kind: 'daily' | 'weekly'; width: number; holes?: boolean }) {
  const scale = width / PAGE_DESIGN_SIZE[kind].width
  // Wires thinner than a pixel blend with their own shine into a pale grey.
  const filter = scale < 0.25 ? 'brightness(0.62) contrast(1.3)' : undefined
  return (
    <div aria-hidden style={{ position: 'absolute', left: 0, top: 0, scale, filter, transformOrigin: '0 0' }}>
      {holes && <PaperHoles kind={kind} />}
      <PagePictureRings kind={kind} />
    </div>
  )
}
