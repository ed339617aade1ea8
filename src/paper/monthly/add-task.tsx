// The line in a cell of the month in which a task is added to its day.

import { useEffect, useRef, useState } from 'react'
import type { Rect } from '../../core/base/rect.ts'
import { withoutBreaks } from '../../core/base/text.ts'
import { taskLineOf } from '../../core/edits/tasks.ts'
import { handFontSize } from '../../core/lettering/current-font.ts'
import { monthText } from '../../core/monthly/texts.ts'
import { hexWithAlpha } from '../../core/page/colours.ts'
import type { DayKey } from '../../core/records/types.ts'
import { addTaskEditKey } from '../../store/edit-keys.ts'
import { isEditable } from '../../store/kernel.ts'
import { todayKey } from '../../store/nav/moves.ts'
import { type PlannerStore, usePlanner } from '../../store/planner-store.ts'
import { checkCaughtUp } from '../../store/shared/catch-up-gate.ts'
import { isEnterKey, isEscapeKey } from '../../ui/input/composition.ts'
import { keepWritingKeys } from '../../ui/input/focus.ts'
import { tellWhoTypesOn } from '../../ui/input/still-writing.ts'
import { showInfo } from '../../ui/overlays/toast.ts'
import { endEditIf, goOnWith, writing } from '../../ui/state/editing.ts'
import { useFieldFocus } from '../fields/field-focus.ts'
import { setPlace, writingPlace } from '../fields/reading-order.ts'
import { PaperField } from '../../ui/controls/paper-field.tsx'
import { rectStyle } from '../frame/page-drawing.tsx'
import { useHand } from '../text/use-hand-font.ts'

const MAX_CHARACTERS = 300
const BORDER = 1.5

interface AddTaskFieldProps {
  readonly month: string
  readonly day: DayKey
  readonly box: Rect
  readonly size: number
  readonly accent: string
}

interface Adding {
  readonly task: ReturnType<typeof typedTask>
  readonly place: Rect
}

let latest: Adding | null = null

export function AddTaskField({ month, day, box, size, accent }: AddTaskFieldProps) {
  const planner = usePlanner()
  const hand = useHand()
  // Its own words stand in the cell below it, and leave it in its place.
  const begin = (): Adding => (latest = { task: typedTask(planner, day), place: box })
  const key = addTaskEditKey(month, day)
  // A tablet that is turned draws its page anew in mid-word.
  const [goesOn] = useState(() => latest !== null && writing.key === key && writing.start !== null)
  const [{ task, place }, setAdding] = useState(() => (goesOn ? latest! : begin()))
  const field = useRef<HTMLTextAreaElement>(null)
  const [text, setText] = useState(() => (goesOn && writing.typed) || '')
  const leave = useFieldFocus(field, key)
  const finish = () => task.write() && endEditIf(key)
  /** Whoever types on after Enter adds another one. */
  const next = () => {
    if (!task.write()) return
    planner.endRun()
    goOnWith(null)
    setAdding(begin)
    setText('')
  }

  useEffect(() => {
    // The undo keys change it, too.
    const stop = planner.subscribe(() => {
      const changed = task.changed()
      if (changed !== null) setText(changed)
    })
    return () => {
      stop()
      task.write()
    }
  }, [planner, task])

  // Tab leads to the next line of the day, as Enter does.
  useEffect(() =>
    setPlace(field.current!, {
      open: () => field.current!.focus(),
      step(down) {
        const goesOn = down && text.trim() !== ''
        if (goesOn) next()
        return goesOn
      },
    }),
  )

  return (
    <PaperField
      field={field}
      className="mp-add"
      attributes={{
        ...writingPlace(''),
        'aria-label': monthText('addTask'),
        placeholder: monthText('addTask'),
        rows: '1',
        enterkeyhint: 'next',
        'data-limit': `${MAX_CHARACTERS}`,
      }}
      value={text}
      breaks={false}
      style={{
        ...rectStyle(place),
        fontFamily: hand.stack,
        fontSize: handFontSize(size, hand),
        lineHeight: `${place.height - 2 * BORDER}px`,
        borderColor: hexWithAlpha(accent, 0.6),
      }}
      onChange={(value) => {
        const typed = withoutBreaks(value)
        task.type(typed)
        setText(typed)
      }}
      onPointerDown={(event) => event.stopPropagation()}
      onKeyDown={(event) => {
        keepWritingKeys(event)
        if (isEnterKey(event) && text.trim()) next()
        else if (isEscapeKey(event) || isEnterKey(event)) finish()
        // The day has room for more, only no line is open.
        if (isEnterKey(event) && !text.trim()) tellWhoTypesOn()
      }}
      onBlur={() => (text.trim() ? finish() : leave())}
    />
  )
}

/** It is added with its first letter, and from then on that task follows. What the planner refuses meanwhile is tried again at the end. */
function typedTask(planner: PlannerStore, day: DayKey) {
  const book = planner.getState().dataOf
  const tasks = () => planner.getState().day(day).tasks
  const isOpen = () => planner.getState().dataOf === book && isEditable(planner.getState())
  let [typed, written] = ['', '']
  let id: string | undefined
  return {
    type(text: string): void {
      typed = taskLineOf(text)
      if (isOpen()) write()
    },
    write,
    /** What stands there now, if that was not typed here. */
    changed(): string | null {
      if (!id || !isOpen()) return null
      const text = tasks().find((task) => task.id === id)?.text ?? ''
      return text === written ? null : (typed = written = text)
    },
  }

  /** False when the planner took nothing. */
  function write(): boolean {
    if (typed === written) return true
    if (!isOpen()) {
      if (typed) showInfo(monthText('notSaved'))
      return !typed
    }
    // It comes below what repeats there, as the cell shows it, though nobody has opened the day yet.
    if (!id && checkCaughtUp()) planner.materialize([day], todayKey())
    const before = tasks()
    written = typed
    if (id && before.some((task) => task.id === id)) {
      if (typed) planner.setTaskText(day, id, typed)
      else planner.deleteTask(day, id)
    } else if (planner.addTaskToDay(day, typed))
      id = tasks().find((task) => !before.some((old) => old.id === task.id))?.id
    return true
  }
}
