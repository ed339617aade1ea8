// The cell to the left of a task: the name of its highlighter, and where that is chosen.
import { memo, type MouseEvent, type PointerEvent } from 'react'
import { DailyPageGeometry as P } from '../../core/daily/layout.ts'
import { PAPER_INK } from '../../core/page/colours.ts'
import type { Rect } from '../../core/base/rect.ts'
import { taskText } from '../../core/tasks/menu-texts.ts'
import { handFontSize } from '../../core/lettering/current-font.ts'
import { TextFit } from '../../core/lettering/text-fit.ts'
import { handStyleOf, rectStyle } from '../frame/page-drawing.tsx'
import { useFontsVersion } from '../text/canvas-measurers.ts'
import { useHand } from '../text/use-hand-font.ts'
import './tasks.css'

/**
 * Gives the space left of a task two independent layers: an area that takes presses, and the
 * written name of the highlighter. `CategoryCell` covers the rectangle worked out by
 * `categoryHitRect` and hands presses to its callbacks, showing a faint hint while nothing is
 * named. `CategoryTag` draws the name and lets pointer events through, so it can lie over the cell
 * without blocking it.
 */
export function categoryHitRect(row: number, span: number, pitch: number): Rect {
  // A span of 0 still gives one row to press. Row 2 with span 3 and pitch 30 starts 60 below the
  // top of the grid and is 90 high.
  return { x: P.left, y: P.gridTop + row * pitch, width: P.taskTextX - P.left, height: Math.max(1, span) * pitch }
}

interface CategoryCellProps {
  readonly row: number
  readonly span: number
  readonly pitch: number
  readonly scale: number
  readonly named: boolean
  readonly title: string
  readonly onChoose: (event: MouseEvent) => void
  readonly onPointerDown: (event: PointerEvent<HTMLElement>) => void
}

/**
 * A click and a context menu both end in `onChoose`. Preventing the default of mousedown keeps the
 * focus where it was, and `touchAction: 'none'` stops the browser from turning a drag that starts
 * here into scrolling.
 */
export function CategoryCell(props: CategoryCellProps) {
  const hand = useHand()
  const { row, span, pitch, scale, named, title, onChoose, onPointerDown } = props
  const hit = categoryHitRect(row, span, pitch)
  return (
    <div
      className="tk-pen"
      data-category-cell=""
      title={title}
      onMouseDown={(event) => event.preventDefault()}
      onPointerDown={onPointerDown}
      onClick={onChoose}
      onContextMenu={onChoose}
      style={{ ...rectStyle(hit), touchAction: 'none' }}
    >
      <div style={{ left: 3, top: 3 * scale, width: P.categoryX - P.left - 7, height: hit.height - 6 * scale }}>
        {!named && (
          <span className="tk-hint" style={handStyleOf(hand, handFontSize(30 * scale, hand), PAPER_INK.faint)}>
            {taskText('penHint')}
          </span>
        )}
      </div>
    </div>
  )
}

export const CategoryTag = memo(function CategoryTag({
  name,
  top,
  height,
  scale,
}: {
  name: string
  top: number
  height: number
  scale: number
}) {
  const hand = useHand()
  // Nothing reads the result, but as a hook it can still render the tag again, which `memo` holds
  // back while the props stay the same.
  useFontsVersion()
  const width = P.categoryX - P.left - 12
  const size = 37 * scale
  // The fit multiplies the size before the hand font is applied: at scale 1, a fit of 0.8 turns 37
  // into 29.6.
  const { line, scale: fit } = TextFit.oneLineFit(name, size, width, 0.6, hand.id)
  const px = handFontSize(size * fit, hand)
  return (
    <div
      style={{
        position: 'absolute',
        left: P.left + 6,
        top,
        width,
        ...handStyleOf(hand, px),
        lineHeight: `${height}px`,
        textAlign: 'center',
        pointerEvents: 'none',
      }}
    >
      {line}
    </div>
  )
})
