// The highlighter, the mark and the progress of the task that is being written. The keyboard stays up meanwhile.
import { memo, type MouseEvent, useState } from 'react'
import { type Rect, rectXYWH } from '../../../core/base/rect.ts'
import { taskMarkPath } from '../../../core/lettering/hand-shapes.ts'
import { hexWithAlpha, normaliseHex, paletteColour } from '../../../core/page/colours.ts'
import { effectivePens, usablePens } from '../../../core/pens/pens.ts'
import { taskOn } from '../../../core/edits/day.ts'
import type { DayKey, Mark, Task } from '../../../core/records/types.ts'
import { MARK, progressMenu, progressOf } from '../../../core/tasks/marks.ts'
import { taskActionText } from '../../../core/tasks/action-texts.ts'
import { progressText } from '../../../core/tasks/menu-texts.ts'
import { textTable } from '../../../core/texts/text-table.ts'
import { translate } from '../../../core/texts/translate.ts'
import { setTaskMark, setTaskProgress } from '../../../paper/tasks/task-ref.ts'
import { rectOf } from '../../../paper/tools/open-date-menu.ts'
import { plannerStore, usePlannerStore } from '../../../store/planner-store.ts'
import { Icon } from '../../../ui/icons/icon.tsx'
import { hapticFeedback } from '../../../ui/input/haptics.ts'
import { keepFocusPress } from '../../../ui/input/press.ts'
import { safeInsets } from '../../../ui/overlays/floating.tsx'
import { TouchMenu, type TouchMenuRow } from '../../../ui/overlays/touch-menu.tsx'
import { showSnack } from '../../../ui/state/phone-ui.ts'

const markLabel = textTable({
  done: ['완료로 표시', 'Mark as Done'],
  partial: ['일부로 표시', 'Mark as Partly'],
  missed: ['못함으로 표시', 'Mark as Missed'],
  moved: ['미룸으로 표시', 'Mark as Moved'],
})

interface TaskToolsProps {
  readonly day: DayKey
  readonly id: string
  /** There is room for the highlighter's name. */
  readonly wide: boolean
}

/**
 * It draws anew only when one of the parts it reads changes, and not with each letter typed. The
 * handlers and the menu work on the task as it was at the last drawing, except where they ask the
 * store again.
 */
export const TaskTools = memo(function TaskTools({ day, id, wide }: TaskToolsProps) {
  // Looked up by id on each call, so a change of place in the list does no harm. Undefined once
  // the task is gone.
  const taskNow = (): Task | undefined =>
    plannerStore
      .getState()
      .day(day)
      .tasks.find((task) => task.id === id)
  // Not the task itself: a key changes none of these.
  const usePart = <Part,>(part: (task: Task) => Part) =>
    usePlannerStore(() => {
      const task = taskNow()
      return task && part(task)
    })
  const mark = usePart((task) => task.mark)
  const cat = usePart((task) => task.cat)
  // A task that is gone gives undefined, which is folded into null so that one comparison with
  // null tells whether there is progress.
  const progress = usePart(progressOf) ?? null
  // This changes only between empty and not empty. While it is true the marks and the progress
  // can't be pressed.
  const blank = usePart((task) => task.text.trim() === '')
  const pens = usePlannerStore(({ data }) => effectivePens(data))
  const accent = usePlannerStore(
    (planner) => paletteColour(planner.day(day).theme ?? planner.data.prefs.defaultTheme).accent,
  )
  const [menu, setMenu] = useState<{ of: 'pens' | 'progress'; anchor: Rect } | null>(null)
  // The hooks have all run by here, so returning early for a task that is gone keeps their order.
  // The empty title stands in the place of the tools.
  const task = taskNow()
  if (!task) return <span className="ph-kbar-title" />

  // Searched in the whole list and not only among the pens the menu offers. The row for no pen is
  // checked only when this search finds nothing.
  const pen = pens.find((each) => each.id === cat)
  const lit = (on: boolean) => (on ? { color: accent, background: hexWithAlpha(accent, 0.16) } : undefined)
  // The button's place is measured at the press and kept with the menu, which goes on using it as
  // its anchor.
  const opens = (of: 'pens' | 'progress') => (event: MouseEvent) => setMenu({ of, anchor: rectOf(event.currentTarget) })
  // A press on the mark the task already has takes it off: done on a done task gives none, done on
  // a missed one gives done. The comparison uses the mark as seen, which is asked for at the press
  // and not taken from the last drawing.
  const press = (pressed: Mark) => {
    hapticFeedback.tap()
    const seen = plannerStore.asSeen((data) => taskOn(data, day, id)?.mark)
    // Only a truthy answer brings up the message that the task has gone on to tomorrow.
    if (setTaskMark({ planner: plannerStore, day, task }, seen === pressed ? MARK.none : pressed))
      showSnack({ text: translate('내일 할 일로 넘겼어요'), icon: 'arrowRight', ms: 2200 })
  }
  // Both menus end here. Row ids are strings, so '50' becomes 50 again, and 'none' becomes null,
  // which takes the pen or the progress away.
  const pick = (row: string) => {
    const chosen = row === 'none' ? null : Number(row)
    // The menu is the one from the drawing that made this handler, so closing it first would not
    // change which branch is taken.
    if (menu?.of === 'pens') plannerStore.setCategory(day, id, chosen)
    else setTaskProgress({ planner: plannerStore, day, task }, chosen)
    hapticFeedback.tick()
  }
  const penRows = (): TouchMenuRow<string>[] => [
    ...usablePens(pens).map((each) => ({
      kind: 'item' as const,
      id: String(each.id),
      label: each.name,
      art: <Swatch hex={each.hex} />,
      checked: each === pen,
    })),
    { kind: 'band' },
    { kind: 'item', id: 'none', label: taskActionText('penNone'), art: <Swatch />, checked: !pen },
  ]
  // The menu opens upwards and may be as high as the space over its button. A button at y 430
  // under a top inset of 47 leaves 430 - 36 - 47 = 347; at y 180 only 97 would be left, so the
  // least height of 120 holds.
  return (
    <div className="ph-kbar-tools">
      <button
        type="button"
        className="qm-ui ph-kbar-cat ph-press"
        aria-haspopup="menu"
        aria-label={translate('형광펜: {0} — 바꾸기', { 0: pen?.name ?? translate('없음') })}
        onClick={opens('pens')}
      >
        <Swatch hex={pen?.hex} />
        {wide && <span className="ph-kbar-cat-name">{pen?.name ?? translate('분류')}</span>}
        <Icon name="chevronUpDown" font={10} weight="semibold" />
      </button>
      {(['done', 'partial', 'missed', 'moved'] as const).map((name) => (
        <button
          key={name}
          type="button"
          className="qm-ui ph-mark ph-press"
          data-kbar-mark={name}
          aria-label={markLabel(name)}
          aria-pressed={mark === MARK[name]}
          disabled={blank}
          style={lit(mark === MARK[name])}
          onClick={(event) => keepFocusPress(event, () => press(MARK[name]))}
        >
          <svg width={16} height={16} aria-hidden>
            <path d={taskMarkPath(MARK[name], rectXYWH(0, 0, 16, 16))} />
          </svg>
        </button>
      ))}
      <button
        type="button"
        className="qm-ui ph-mark ph-press"
        data-kbar-progress=""
        aria-label={progressText('menu')}
        aria-haspopup="menu"
        aria-pressed={progress !== null}
        disabled={blank}
        style={lit(progress !== null)}
        onClick={opens('progress')}
      >
        %
      </button>
      {menu && (
        <TouchMenu
          anchor={{ ...menu.anchor, above: true, align: menu.of === 'pens' ? 'start' : 'end' }}
          label={menu.of === 'pens' ? taskActionText('pen') : progressText('menu')}
          rows={menu.of === 'pens' ? penRows() : progressRows(task)}
          width={menu.of === 'pens' ? 250 : 180}
          maxHeight={Math.max(120, menu.anchor.y - 36 - safeInsets().top)}
          onPick={pick}
          onClose={() => setMenu(null)}
        />
      )}
    </div>
  )
})

/**
 * Without a colour it takes the class for no pen and sets no background of its own.
 */
const Swatch = ({ hex }: { hex?: string | undefined }) => (
  <i className={hex ? 'ph-swatch' : 'ph-swatch none'} style={hex ? { background: normaliseHex(hex) } : undefined} />
)

/**
 * The ids and labels come from the same number: a step of 50 has the id '50' and the label '50%',
 * and the picking handler turns the id back into 50.
 */
function progressRows(task: Task): TouchMenuRow<string>[] {
  const { items, checked, off } = progressMenu(task)
  const steps = items.map((step) => ({
    kind: 'item' as const,
    id: String(step),
    label: `${step}%`,
    checked: step === checked,
  }))
  // The row that takes the progress away comes only when progressMenu says so, set off by a band.
  return off ? [...steps, { kind: 'band' }, { kind: 'item', id: 'none', label: progressText('off') }] : steps
}
