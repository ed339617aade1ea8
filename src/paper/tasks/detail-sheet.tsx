// The details of a task on a slip of paper that unfolds over the page.
import { type CSSProperties, useEffect, useId, useRef, useState } from 'react'
import { createPortal } from 'react-dom'
import { FONT_STACKS } from '../../core/lettering/fonts.ts'
import { setDetailIn, tidyDetails } from '../../core/edits/tasks.ts'
import { apartFrom, type ApartTexts, handedOver } from '../../core/joint-text/merge-texts.ts'
import { paletteColour, PAPER_INK } from '../../core/page/colours.ts'
import type { DayKey, PlannerData } from '../../core/records/types.ts'
import { TASK_DETAIL_MAX } from '../../core/tasks/marks.ts'
import { detailText } from '../../core/tasks/menu-texts.ts'
import { currentHandFont, handFontSize } from '../../core/lettering/current-font.ts'
import { taskDayLabel } from '../../core/texts/dates.ts'
import { PlannerStoreContext, usePlannerStore } from '../../store/planner-store.ts'
import { afterPause } from '../../store/pause.ts'
import { followBelow } from '../../ui/input/below-words.ts'
import { blurTextField } from '../../ui/input/focus.ts'
import { prefersReducedMotion } from '../../ui/input/motion.ts'
import { LAYERS } from '../../ui/look/layers.ts'
import {
  keepKeysInside,
  overlayPlace,
  pressAway,
  useClosedWithPage,
  useEscape,
  useFocusReturn,
  useLatest,
  useLeftForTool,
} from '../../ui/overlays/floating.tsx'
import { useDevice } from '../../ui/state/device.ts'
import { useHandOver } from '../../ui/state/hand-over.ts'
import { PaperField } from '../../ui/controls/paper-field.tsx'
import { type TaskDetailAsk, taskDetailAskStore, useTaskDetailAsk } from './details.ts'
import './detail-sheet.css'

/**
 * Shows the details of one task in a modal sheet and writes what is typed into the book the sheet
 * was opened on. `TaskDetailLayer` renders the sheet for as long as the store holds an ask, and
 * closing clears that ask. `useDetails` keeps the stored, the typed and the not yet saved text
 * apart, and merges them on each save. Closing by hand saves first, then folds the sheet away, and
 * only then removes it. The fold starts from the height of the last press, measured against the
 * top that `usePlace` works out.
 */
const SAVE_MS = 1000
const FOLD_MS = 220

/**
 * Listening in the capture phase records the press before handlers further down run, even if one
 * of them stops the event. It is null until the first press. The `typeof` check lets the module
 * load where there is no global `addEventListener`.
 */
let lastPressY: number | null = null
if (typeof addEventListener === 'function')
  addEventListener('pointerdown', (event) => void (lastPressY = event.clientY), true)

/**
 * The key changes with the day and the task, so asking for another task mounts a fresh sheet and
 * no typed text or saved base is carried over. The sheet reads from the planner named in the ask,
 * whichever one surrounds the layer.
 */
export function TaskDetailLayer() {
  const ask = useTaskDetailAsk((state) => state.ask)
  if (!ask) return null
  const close = () => taskDetailAskStore.setState({ ask: null })
  return createPortal(
    <PlannerStoreContext value={ask.planner}>
      <TaskDetailSheet key={`${ask.day} ${ask.id}`} {...ask} onClose={close} />
    </PlannerStoreContext>,
    overlayPlace(),
  )
}

/**
 * A missing day, a missing task and a task without details all read as an empty string.
 */
const detailsOf = ({ days }: PlannerData, day: DayKey, id: string): string =>
  days[day]?.tasks.find((task) => task.id === id)?.dt ?? ''

/**
 * What is typed is handed to the planner after a pause, when the field is left and when the sheet goes. Until the first key the
 * sheet follows what is stored: nothing old is ever written over what came from elsewhere.
 */
function useDetails({ planner, day, id }: TaskDetailAsk) {
  const stored = usePlannerStore(({ data }) => detailsOf(data, day, id))
  // Null means no key yet. An emptied field is '' and still wins over the stored text, because
  // `??` only passes over null and undefined.
  const [typed, setTyped] = useState<string | null>(null)
  // Holds only text that still has to be written. `save` empties it before writing, so a blur
  // followed by a close writes once.
  const unsaved = useRef<string | null>(null)
  /** Since the first key. */
  const texts = useRef<ApartTexts | null>(null)
  // The book that was open when the sheet was mounted. It is never updated, since both `save` and
  // `left` compare the current book with it.
  const [book] = useState(() => planner.getState().dataOf)
  const run = useId()
  // Made once, so the pause, the hand-over and the held draft all share one function. It reads
  // refs instead of `typed`, which would stay at its first value in this closure.
  const [save] = useState(() => () => {
    const [details, before] = [unsaved.current, texts.current]
    unsaved.current = null
    if (details === null || !before) return
    // Merges the typed words with what is stored at the moment of writing, not with what was there
    // at the first key. The result becomes the base for the next save, so words already handed
    // over are not taken for new ones.
    const joined = (data: PlannerData) => {
      texts.current = handedOver(before, detailsOf(data, day, id), tidyDetails(details))
      return texts.current.stored.text
    }
    const { data, dataOf } = planner.getState()
    if (dataOf === book) planner.inRun(run, () => planner.setDetail(day, id, joined(data)))
    // Another planner was opened meanwhile, as by a reminder: the words belong into the one they were written in.
    else if (book !== null)
      void planner.editBook(book, (draft) => void setDetailIn(draft, null, day, id, joined(draft as PlannerData)))
  })
  const [pause] = useState(() => afterPause(SAVE_MS, save))
  useHandOver(save)
  useEffect(() => {
    // The cleanup below ends both the hold and the waiting save, so neither outlives the sheet.
    const release = planner.holdDraft(save)
    return () => {
      pause.cancel()
      release()
    }
  }, [planner, pause, save])
  const write = (text: string) => {
    // Set by the first key only: `stored` is then still the text the typing started from, which
    // the later merge needs as its base.
    texts.current ??= apartFrom(stored)
    setTyped(text)
    unsaved.current = text
    pause.putOff()
  }
  const left = usePlannerStore((state) => state.dataOf !== book)
  return { text: typed ?? stored, write, save, left }
}

function TaskDetailSheet({ planner, day, id, onClose }: TaskDetailAsk & { onClose: () => void }) {
  const { text, write, save, left } = useDetails({ planner, day, id })
  // Undefined once the task is gone from the day; the sheet then stays open with an empty task
  // line.
  const task = usePlannerStore((state) => state.day(day).tasks.find((other) => other.id === id))
  const theme = usePlannerStore((state) => state.day(day).theme)
  // Frozen when the sheet mounts, so that presses inside the sheet do not shift the place it folds
  // back to.
  const [pressY] = useState(lastPressY)
  /** Null until it unfolds, and false while it folds away. */
  const [open, setOpen] = useState<boolean | null>(null)
  const panel = useRef<HTMLDivElement>(null)
  const editor = useRef<HTMLTextAreaElement>(null)
  const closed = useLatest(onClose)
  const place = usePlace()
  useFocusReturn(panel, () => editor.current)
  useEffect(() => {
    // When another book is open the sheet goes at once, without the fold.
    if (left) closed.current()
  }, [left, closed])
  useEffect(() => {
    // The sheet is first rendered folded and opened in the next frame, so that there is a folded
    // state to unfold from.
    const frame = requestAnimationFrame(() => setOpen(true))
    return () => cancelAnimationFrame(frame)
  }, [])

  // Saving comes first because `onClose` removes the sheet. With reduced motion that happens at
  // once; otherwise the sheet turns inert, loses the focus and is removed after the 220 ms of the
  // fold. A second call meanwhile finds nothing unsaved.
  const close = () => {
    save()
    if (prefersReducedMotion()) return onClose()
    setOpen(false)
    // Sooner than the browser does it.
    blurTextField()
    setTimeout(() => closed.current(), FOLD_MS)
  }
  useEscape(close)
  useClosedWithPage(close)
  useLeftForTool(close)

  const colour = theme === undefined ? PAPER_INK.plum : paletteColour(theme).accent
  const hand = (size: number, line: number): CSSProperties => ({
    fontFamily: FONT_STACKS.hand,
    fontSize: handFontSize(size, currentHandFont()),
    lineHeight: line,
  })
  // The way from the top of the sheet to the press: a press at 500 with the top at 120 gives
  // 380px. Without any press the middle of the window stands in.
  const from = (pressY ?? innerHeight / 2) - place.top
  const folded = `perspective(900px) translateY(${from}px) rotateX(-78deg) scale(0.72, 0.16)`
  return (
    <div
      className={`td-back ${open ? 'open' : ''}`}
      style={{ zIndex: LAYERS.modal }}
      data-task-detail-sheet=""
      // The page takes keys and presses by then.
      inert={open === false}
      onPointerDown={(event) => event.target === event.currentTarget && pressAway(event, close)}
      onKeyDown={(event) => event.stopPropagation()}
    >
      <div
        ref={panel}
        className="td-sheet"
        {...(open !== false && { role: 'dialog', 'aria-modal': true })}
        aria-label={detailText('title')}
        data-task-detail-note=""
        style={{ ...place, transform: open || prefersReducedMotion() ? undefined : folded }}
        onKeyDown={keepKeysInside}
      >
        <header style={{ color: colour }}>
          <span>{taskDayLabel(day)}</span>
          <button type="button" className="qm-ui" onClick={close}>
            {detailText('done')}
          </button>
        </header>
        <p className="td-task" style={hand(21, 1.2)}>
          {task?.text}
        </p>
        <div className="td-crease" data-task-detail-crease="" />
        <PaperField
          field={editor}
          className="td-words"
          attributes={{
            'data-task-detail-editor': '',
            'aria-label': detailText('title'),
            'data-limit': `${TASK_DETAIL_MAX}`,
            placeholder: detailText('placeholder'),
          }}
          value={text}
          breaks
          scrolls
          stays
          onChange={write}
          onMouseDown={followBelow}
          onBlur={save}
          style={hand(18, 1.45)}
        />
        <footer>{detailText(text.length >= TASK_DETAIL_MAX ? 'limit' : 'hint')}</footer>
      </div>
    </div>
  )
}

/** In the middle of what the keyboard and the window's caption leave free. */
function usePlace() {
  // `||` and not `??`, so a reported height of 0 also falls back to the window.
  const height = useDevice((device) => device.viewport.height) || innerHeight
  const inset = useDevice((device) => device.insets.top)
  const [caption] = useState(captionBottom)
  const narrow = innerWidth < 600
  // In a window 1000 wide and 800 high, with no caption or inset, the height is min(760, 440, 760)
  // = 440 and the top (800 - 440) / 2 = 180. If the free height shrinks to 300, that becomes 260
  // and 20. Narrow windows start at 16 instead of being centred.
  const tall = Math.min(height - 40 - caption, narrow ? 420 : 440, height - 40 - inset)
  const top = Math.max(narrow ? 16 : Math.max(20, (height - tall) / 2), caption) + inset
  return { width: Math.min(innerWidth - 32, 400), height: tall, top }
}

function captionBottom(): number {
  // A lowest edge at 31.5 gives 32 + 8 = 40. The empty case is handled apart because `Math.max()`
  // without arguments is -Infinity.
  const bottoms = [...document.querySelectorAll('.wc-caption')].map((bar) => bar.getBoundingClientRect().bottom)
  return bottoms.length ? Math.ceil(Math.max(...bottoms)) + 8 : 0
}
