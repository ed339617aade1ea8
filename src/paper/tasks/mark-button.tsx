// The mark of a task in its check box: drawn by hand, and pressed to go on to the next one.
import { type MouseEvent } from 'react'
import { taskMarkPath } from '../../core/lettering/hand-shapes.ts'
import { PAPER_INK } from '../../core/page/colours.ts'
import { insetRect, type Rect } from '../../core/base/rect.ts'
import type { Task } from '../../core/records/types.ts'
import { isStruck } from '../../core/tasks/carry.ts'
import { markLabels, MARK, nextMark, progressBadge, progressOf } from '../../core/tasks/marks.ts'
import { progressText, taskText } from '../../core/tasks/menu-texts.ts'
import { markHelpText } from '../../core/tasks/texts.ts'
import { usePlannerStore } from '../../store/planner-store.ts'
import { touchMayDraw } from '../../ui/input/pen-mode.ts'
import { isTouchForm } from '../../ui/state/device.ts'
import { rectStyle } from '../frame/page-drawing.tsx'
import { longPressOf } from '../gestures/long-press.ts'
import { useHand } from '../text/use-hand-font.ts'
import './tasks.css'

/**
 * Draws the mark of a task, or its progress in per cent, and turns presses, keys and context menus
 * into callbacks. `MarkButton` spreads a pressable area around the printed box and sets `MarkSign`
 * back inside it by the same margins, so the sign stays on the box however wide the area is.
 * `MarkSign` draws a path or leaves the place to `ProgressNumber`. No task is changed here: that
 * is left to `onCycle` and `onMenu`.
 */
interface MarkSignProps {
  readonly task: Task
  readonly box: Rect
  readonly accent: string
  readonly lineWidth: number
}

/** The sign alone, or how far the task got in its place. */
export function MarkSign({ task, box, accent, lineWidth }: MarkSignProps) {
  const badge = progressBadge(task)
  // The svg itself is already placed at the box, so its content starts at 0, 0; using the box's
  // own x and y would shift the sign twice.
  const inside = { x: 0, y: 0, width: box.width, height: box.height }
  const pen = { fill: 'none', stroke: accent, strokeLinecap: 'round', strokeLinejoin: 'round' } as const
  return (
    <svg
      width={box.width}
      height={box.height}
      viewBox={`0 0 ${box.width} ${box.height}`}
      style={{ ...rectStyle(box), overflow: 'visible', pointerEvents: 'none' }}
    >
      {'number' in badge ? (
        <ProgressNumber percent={badge.number} box={inside} accent={accent} />
      ) : badge.mark === MARK.none ? (
        <path
          className="tk-hint"
          d={taskMarkPath(MARK.done, inside)}
          {...pen}
          strokeWidth={Math.max(1, lineWidth * 0.5)}
          strokeDasharray="2 2.2"
          opacity={0}
        />
      ) : (
        <path d={taskMarkPath(badge.mark, inside)} {...pen} strokeWidth={lineWidth} />
      )}
    </svg>
  )
}

export function ProgressNumber({ percent, box, accent }: { percent: number; box: Rect; accent: string }) {
  const hand = useHand()
  // Three digits need a smaller size than two. In a box 20 wide, with the clean hand at scale 1,
  // 100 is set at 9.8 and anything below it at 12.4.
  const [whole, part] = hand.id === 'clean' ? [0.49, 0.62] : [0.55, 0.7]
  // The y below is a baseline, so it is moved down from the middle by half of ascender plus
  // descender: with 0.8, -0.2 and a size of 10 that is 3.
  const px = box.width * (percent >= 100 ? whole : part) * hand.scale
  return (
    <text
      data-progress-number={percent}
      x={box.x + box.width / 2}
      y={box.y + box.height / 2 + ((hand.ascender + hand.descender) / 2) * px}
      textAnchor="middle"
      fontFamily={hand.stack}
      fontSize={px}
      fill={percent === 0 ? PAPER_INK.faint : accent}
    >
      {percent}
      <tspan fontSize={0.74 * px}>%</tspan>
    </text>
  )
}

interface MarkButtonProps extends MarkSignProps {
  /** Height of the row. */
  readonly pitch: number
  /** Each row of a long task has a printed box: a press on any of them is for its mark. */
  readonly rows?: number
  /**
   * Called only for a task without progress; one with progress opens its list instead.
   */
  readonly onCycle: () => void
  /** Where the progress of the task, or its mark, is chosen from a list; the keys open all of its menu. */
  readonly onMenu: (kind: 'progress' | 'marks' | 'task', x: number, y: number, from: Element) => void
}

/**
 * With 3 rows and a pitch of 30, the extra span gets a bottom inset of -60px and so reaches over
 * the two rows below. It is a child of the button, so its clicks bubble to the same handlers.
 */
export function MarkButton({ task, box, accent, lineWidth, pitch, rows = 1, onCycle, onMenu }: MarkButtonProps) {
  const help = usePlannerStore((planner) => markHelpText(planner.data.prefs))
  const touch = isTouchForm()
  const progress = progressOf(task)
  // Margins around the box. For a 20 by 20 box and a pitch of 40, touch gets 12 at the sides and
  // 10 above and below: an area 44 by 40 that fills the row. A mouse gets 5 on each side, so 30 by
  // 30.
  const side = touch ? 0.6 * box.width : 0.25 * box.width
  const above = touch ? Math.max(0.25 * box.height, (pitch - box.height) / 2) : 0.25 * box.height
  const press = ({ currentTarget }: { currentTarget: Element }) =>
    progress === null ? onCycle() : openMenu('progress', currentTarget)
  const openMenu = (kind: 'progress' | 'task', currentTarget: Element) => {
    const area = currentTarget.getBoundingClientRect()
    // Finds the lower left corner of the printed box on the screen. The measured area may be
    // zoomed, so the margin is scaled by measured over laid-out size: an area at 100, 88 wide for
    // 44 units with a margin of 12, gives 124.
    const x = area.left + (area.width * side) / (box.width + 2 * side)
    onMenu(kind, x, area.top + (area.height * (above + box.height)) / (box.height + 2 * above), currentTarget)
  }
  const chooseMark = (event: MouseEvent) => {
    // A context menu that fails either check is left alone, with its default and its bubbling. One
    // that passes is consumed, though the list of marks opens only outside the touch form.
    const press = longPressOf(event)
    if (!press || !touchMayDraw(press.pointerType, 'mark')) return
    event.preventDefault()
    event.stopPropagation()
    if (!touch) onMenu('marks', event.clientX, event.clientY, event.currentTarget)
  }
  return (
    <div
      className="tk-mark"
      role="button"
      tabIndex={0}
      data-task-mark={task.id}
      title={touch ? undefined : progress === null ? help : progressText('help', { p: progress })}
      aria-label={markName(task, progress)}
      onMouseDown={(event) => event.preventDefault()}
      onClick={(event) => {
        // Some browsers send a click as a plain mouse event without `pointerType`; it then counts
        // as a mouse.
        const { pointerType = 'mouse' } = event.nativeEvent as Partial<PointerEvent>
        if (touchMayDraw(pointerType, 'mark')) press(event)
      }}
      onKeyDown={(event) => {
        // The context menu key and Shift+F10 ask for the whole task menu, while Enter and space
        // act like a press. Preventing the default keeps space from scrolling the page; other keys
        // pass through untouched.
        const asksForMenu = event.key === 'ContextMenu' || (event.key === 'F10' && event.shiftKey)
        if (!asksForMenu && event.key !== 'Enter' && event.key !== ' ') return
        event.preventDefault()
        if (asksForMenu) openMenu('task', event.currentTarget)
        else press(event)
      }}
      onContextMenu={chooseMark}
      style={{ ...rectStyle(insetRect(box, -above, -side, -above, -side)), color: accent }}
    >
      <MarkSign task={task} box={{ ...box, x: side, y: above }} accent={accent} lineWidth={lineWidth} />
      {rows > 1 && <span style={{ position: 'absolute', inset: `0 0 ${(1 - rows) * pitch}px` }} />}
    </div>
  )
}

/**
 * Gives screen readers what the sign shows: the text or a word for an empty task, then whether it
 * is struck. Progress takes precedence over the mark; without it, both the present mark and the
 * one a press leads to are named.
 */
function markName(task: Task, progress: number | null): string {
  const text = task.text.trim() || taskText('emptyTask')
  const name = isStruck(task) ? `${text} ${taskText('struckLabel')}` : text
  if (progress !== null) return `${name} ${progressText('a11y', { p: progress })}, ${progressText('a11yHint')}`
  const labels = markLabels()
  return taskText('markName', { name, mark: labels[task.mark]!, next: labels[nextMark(task.mark)]! })
}
