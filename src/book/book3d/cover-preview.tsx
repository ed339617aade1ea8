// The small closed book in the corner of the cover editor's stage, which wears the cover that is being made.
import { type PointerEvent, useEffect, useRef, useState } from 'react'
import type { Point } from '../../core/base/rect.ts'
import { PREVIEW_POSES, PREVIEW_SIZE } from '../../core/book3d/poses.ts'
import { translate } from '../../core/texts/translate.ts'
import { usePlanner } from '../../store/planner-store.ts'
import { useDeviceKind } from '../../ui/state/device.ts'
import { PreviewRun } from './preview-run.ts'
import { may3dShow } from './shelf3d.ts'
import './cover-preview.css'

export function CoverPreview3d({ bookId }: { bookId: string }) {
  // `may3dShow` is passed uncalled, so React asks it at the first render only. After that a lost
  // context sets this to false, and nothing here sets it back until the component is mounted anew.
  const [usable, setUsable] = useState(may3dShow)
  return usable && <Preview bookId={bookId} setUsable={setUsable} />
}

interface PreviewProps {
  readonly bookId: string
  readonly setUsable: (usable: boolean) => void
}

function Preview({ bookId, setUsable }: PreviewProps) {
  const store = usePlanner()
  const size = PREVIEW_SIZE[useDeviceKind() === 'phone' ? 'phone' : 'tablet']
  const [run] = useState(() => new PreviewRun())
  const [open, setOpen] = useState(true)
  const view = useRef<HTMLDivElement>(null)
  const held = useRef<(Point & { readonly id: number }) | null>(null)
  // Does not depend on `open`: the run goes on being fed while the preview is folded away. It
  // stands before `show`, so on mounting the run is fed first.
  useEffect(() => run.feed(store, bookId), [run, store, bookId])
  // Closing runs the cleanup that `show` returned, and opening calls `show` again on the same run.
  // The view is there whenever `open` is true, because refs are set before effects run.
  useEffect(
    () => (open ? run.show(view.current!, size, () => setUsable(false)) : undefined),
    [run, open, size, setUsable],
  )

  if (!open)
    return (
      <button
        type="button"
        className="fw3d-chip"
        aria-label={translate('3D 미리 보기 열기')}
        onClick={() => setOpen(true)}
      >
        3D
      </button>
    )

  // Without `from` the drag is 0, 0, so a press only takes hold. A move from (100, 50) to (112,
  // 47) drags by 12 and -3, and the new point becomes the start of the next step.
  function follow({ pointerId: id, clientX: x, clientY: y }: PointerEvent, from: Point = { x, y }) {
    held.current = { id, x, y }
    run.drag(x - from.x, y - from.y)
  }
  function press(event: PointerEvent) {
    // With the capture, moves that leave the small view still arrive. A second finger takes over
    // `held`, and from then on the first one's moves and its release no longer match the id.
    event.currentTarget.setPointerCapture(event.pointerId)
    follow(event)
  }
  const turns = [
    [translate('앞'), PREVIEW_POSES.front],
    [translate('등'), PREVIEW_POSES.spine],
    [translate('옆'), PREVIEW_POSES.side],
  ] as const
  return (
    <section className="fw3d-preview" data-preview3d="" style={{ width: size.width + 12 }}>
      <header>
        <span>{translate('3D 미리 보기')}</span>
        <button type="button" aria-label={translate('3D 미리 보기 닫기')} onClick={() => setOpen(false)}>
          ✕
        </button>
      </header>
      <div
        ref={view}
        className="fw3d-preview-view"
        role="img"
        aria-label={translate('표지를 입힌 플래너의 3D 모습. 끌어서 돌려 볼 수 있어요')}
        style={size}
        onPointerDown={press}
        onPointerMove={(event) => held.current?.id === event.pointerId && follow(event, held.current)}
        onLostPointerCapture={(event) => held.current?.id === event.pointerId && (held.current = null)}
      />
      <div role="group" aria-label={translate('3D 미리 보기 방향')}>
        {turns.map(([label, pose]) => (
          <button key={label} type="button" onClick={() => run.turnTo(pose)}>
            {label}
          </button>
        ))}
      </div>
    </section>
  )
}
