// The tasks of a day as they stand on their lines.

import { memo } from 'react'
import { DailyPageGeometry as P, entryTop } from '../../core/page/daily.ts'
import { handBaselineFactor, handInkFactor } from '../../core/page/fonts.ts'
import {
  highlightStroke,
  STRIKE_OPACITY,
  strikeStroke,
  strikeWidth,
  taskMarkPath,
} from '../../core/page/hand-shapes.ts'
import { hexWithAlpha, PAPER_INK } from '../../core/page/ink.ts'
import type { Rect } from '../../core/page/rect.ts'
import type { Category, Task } from '../../core/records/types.ts'
import { currentHandFont } from '../../core/text/current-font.ts'
import { TextFit, type RowLayout } from '../../core/text/text-fit.ts'
import { handStyle, PageDrawing } from '../frame/page-drawing.tsx'

export interface DailyTaskLinesProps {
  readonly tasks: readonly Task[]
  readonly layout: RowLayout
  readonly pens: readonly Category[]
  readonly accent: string
  /** How far right of the daily face the check boxes stand. */
  readonly boxShift?: number
  readonly wrapWidth?: number
}

export const DailyTaskLines = memo(function DailyTaskLines(props: DailyTaskLinesProps) {
  const { tasks, layout, pens, accent, boxShift = 0, wrapWidth = P.taskWrapWidth } = props
  return tasks.map((task, index) => {
    const item = layout.items[index]
    if (!item) return null
    const pen = pens.find(({ id }) => id === task.cat)
    const above = tasks[layout.owners[item.row - 1] ?? -1]
    return (
      <DailyTaskRow
        key={task.id}
        task={task}
        row={item.row}
        lines={item.lines}
        fit={item.fit}
        scale={layout.scale}
        rows={layout.rows}
        pen={pen}
        named={!!pen && above?.cat !== task.cat}
        accent={accent}
        boxShift={boxShift}
        wrapWidth={wrapWidth}
      />
    )
  })
})

interface DailyTaskRowProps {
  readonly task: Task
  readonly row: number
  readonly lines: readonly string[]
  readonly fit: number
  readonly scale: number
  readonly rows: number
  readonly pen: Category | undefined
  /** Whether the name of the highlighter stands beside the task: once for each group. */
  readonly named: boolean
  readonly accent: string
  readonly boxShift: number
  readonly wrapWidth: number
}

const DailyTaskRow = memo(
  function DailyTaskRow(props: DailyTaskRowProps) {
    const { task, row, lines, fit, scale, rows, pen, named, accent, boxShift, wrapWidth } = props
    const pitch = P.taskPitch(rows)
    const top = P.gridTop + row * pitch
    const font = currentHandFont()
    const size = P.taskFont * scale * fit
    const box = P.box(row, rows)
    const written = lines.map((line, index) => {
      // Lines are broken for the classic handwriting; a wider one is drawn a little smaller.
      const shrink = font.id === 'classic' || !line ? 1 : TextFit.oneLineScale(line, size, wrapWidth, 0.6)
      const px = size * font.scale * shrink
      // The ink stands this far above the line box; shrunk letters keep their baseline's place.
      const rise = (font.ascender - handBaselineFactor(font)) * size * font.scale
      const y = top + index * pitch + entryTop(pitch, size) - rise * (1 - shrink)
      const ink = handInkFactor(font) * px
      const inkTop = top + index * pitch + entryTop(pitch, size) - rise
      return { line, px, y, ink, inkTop, width: TextFit.width(line, size) * shrink }
    })
    const filled = written.filter(({ line }) => line)
    const number = task.pr !== undefined && task.pr >= 0 && (task.mark === 0 || task.mark === 2) ? task.pr : null

    return (
      <>
        {task.mark === 1 && pen && (
          <PageDrawing style={{ mixBlendMode: 'multiply' }}>
            {filled.map(({ inkTop, ink, width }, index) => (
              <path
                key={index}
                d={highlightStroke(
                  { x: P.taskTextX - 4, y: inkTop + 3, width: width + 8, height: ink - 4 },
                  false,
                  false,
                )}
                fill={hexWithAlpha(pen.hex, 0.78)}
              />
            ))}
          </PageDrawing>
        )}
        {pen && named && <CategoryTag name={pen.name} top={top + 3 * scale} height={pitch - 6 * scale} scale={scale} />}
        {filled.map(({ line, px, y }, index) => (
          <div
            key={index}
            style={{ position: 'absolute', left: P.taskTextX, top: y, ...handStyle(px), pointerEvents: 'none' }}
          >
            {line}
          </div>
        ))}
        <PageDrawing>
          {task.cx &&
            filled.map(({ inkTop, ink, width }, index) => (
              <path
                key={index}
                data-strike=""
                d={strikeStroke(P.taskTextX, inkTop, width, ink)}
                fill="none"
                stroke={PAPER_INK.text}
                strokeOpacity={STRIKE_OPACITY}
                strokeWidth={strikeWidth(ink)}
                strokeLinecap="round"
              />
            ))}
          {number === null && task.mark !== 0 && (
            <path
              d={taskMarkPath(task.mark, { ...box, x: box.x + boxShift })}
              fill="none"
              stroke={accent}
              strokeWidth={5.6 * scale}
              strokeLinecap="round"
              strokeLinejoin="round"
            />
          )}
        </PageDrawing>
        {number !== null && <ProgressNumber percent={number} box={{ ...box, x: box.x + boxShift }} accent={accent} />}
      </>
    )
  },
  (a, b) =>
    a.lines.join('\n') === b.lines.join('\n') &&
    (Object.keys(a) as (keyof DailyTaskRowProps)[]).every((key) => key === 'lines' || a[key] === b[key]),
)

/** How far a task got, in place of its mark. */
function ProgressNumber({ percent, box, accent }: { percent: number; box: Rect; accent: string }) {
  const font = currentHandFont()
  const [whole, part] = font.id === 'clean' ? [0.49, 0.62] : [0.55, 0.7]
  const px = box.width * (percent >= 100 ? whole : part) * font.scale
  return (
    <PageDrawing>
      <text
        data-progress-number={percent}
        x={box.x + box.width / 2}
        y={box.y + box.height / 2 + ((font.ascender + font.descender) / 2) * px}
        textAnchor="middle"
        fontFamily={font.stack}
        fontSize={px}
        fill={percent === 0 ? PAPER_INK.faint : accent}
      >
        {percent}
        <tspan fontSize={0.74 * px}>%</tspan>
      </text>
    </PageDrawing>
  )
}

function CategoryTag({ name, top, height, scale }: { name: string; top: number; height: number; scale: number }) {
  const width = P.categoryX - P.left - 12
  const size = 37 * scale
  const px = size * TextFit.oneLineScale(name, size, width, 0.6) * currentHandFont().scale
  return (
    <div
      style={{
        position: 'absolute',
        left: P.left + 6,
        top,
        width,
        ...handStyle(px),
        lineHeight: `${height}px`,
        textAlign: 'center',
        pointerEvents: 'none',
      }}
    >
      {name}
    </div>
  )
}
