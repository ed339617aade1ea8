// A day's timetable as it is written on: painted cells, markers, notes, and what the pointer does to them. The daily page and the
// columns of the week give it their size.

import {
  type ComponentType,
  memo,
  type MouseEvent,
  type PointerEvent,
  useEffect,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react'
import { TextFit } from '../../core/lettering/text-fit.ts'
import { PAD_PRESS } from '../../core/pads/spacing.ts'
import { effectivePens } from '../../core/pens/pens.ts'
import type { DayKey, DayNote } from '../../core/records/types.ts'
import { timetableSummaryText } from '../../core/timetable/day-options.ts'
import { markerRemoveHint } from '../../core/timetable/marker-texts.ts'
import { markerKindOfNote, noteSpan } from '../../core/timetable/markers.ts'
import { noteHint, pickedNoteHint } from '../../core/timetable/note-texts.ts'
import { coveredCells, displayBox, noteOfCell } from '../../core/timetable/notes.ts'
import { slotAtPoint, SLOTS_PER_HOUR } from '../../core/timetable/slots.ts'
import { movedBeyond, pressSlop } from '../../core/timetable/strokes.ts'
import { usePlanner, usePlannerStore } from '../../store/planner-store.ts'
import { useMarkerCatalog } from '../../store/shared/markers.ts'
import { sharedStore } from '../../store/shared/view-state.ts'
import { isTaken, slotMenuEvents } from '../../ui/input/events.ts'
import { isEditableTarget } from '../../ui/input/focus.ts'
import { DOUBLE_PRESS } from '../../ui/input/gate.ts'
import { nowMs } from '../../ui/input/motion.ts'
import { fingerOnlyPresses, LONG_PRESS_FLAG, touchMayDraw } from '../../ui/input/pen-mode.ts'
import { BEGINS_WRITING } from '../../ui/input/press.ts'
import { PopupMenu } from '../../ui/overlays/late.ts'
import type { MenuItem } from '../../ui/overlays/menus.tsx'
import { isTouchForm } from '../../ui/state/device.ts'
import { noteEditKey } from '../../store/edit-keys.ts'
import { beginEdit, editStore, isJustWritten, useEditKey, writing } from '../../ui/state/editing.ts'
import { clearNoteSelection, selectedNote, useNoteHint, useSelectedNoteId } from '../../ui/state/selected-note.ts'
import { useToolWord } from '../../ui/state/tool.ts'
import { PaintedCells, PendingSpan } from './cells.tsx'
import type { CellLook } from './look.ts'
import { markerCenter, PlacedMarkers, type PlacedMarkersProps } from './markers.tsx'
import { hasCutNotes } from './cut-notes.ts'
import {
  forgetPointedSlot,
  refreshClipboardFlag,
  registerTimetablePage,
  rememberPointedSlot,
} from './note-clipboard.ts'
import { markerMenu, offerPasteMenu, timetableNoteMenu } from './note-menus.ts'
import { type NoteDrag, TimetableNotePointer } from './note-pointer.ts'
import {
  lettersMeasure,
  noteCaretAt,
  noteStretches,
  noteUnder,
  noteWordAt,
  PickedTimetableNote,
  TimetableNote,
  TimetableNoteHint,
  TimetableNoteText,
} from './notes.tsx'
import { cancelStroke, strokeDraft } from './stroke-draft.ts'
import { type Pointed, useTimetableStroke } from './stroke-pointer.ts'
import { takeWholePress } from '../gestures/whole-press.ts'
import { useHand } from '../text/use-hand-font.ts'
import { useFontsVersion } from '../text/canvas-measurers.ts'

export interface TimetableProps {
  readonly day: DayKey
  readonly page: 'daily' | 'weekly'
  readonly look: CellLook
  readonly interactive: boolean
  /** The nominal size of notes, and whether long ones go on below. */
  readonly noteSize: number
  readonly wrapNotes?: boolean
  /** Draws the markers, and what else stands in the cells. */
  readonly Markers?: ComponentType<PlacedMarkersProps>
}

const hasMoved = (from: Pointed, to: Pointed, slop: number) =>
  movedBeyond({ x: from.clientX, y: from.clientY }, { x: to.clientX, y: to.clientY }, slop)

export function Timetable(props: TimetableProps) {
  const { day, page, look, interactive, noteSize, wrapNotes = false, Markers = PlacedMarkers } = props
  const { cellW, rowH } = look
  const planner = usePlanner()
  const notes = usePlannerStore((state) => state.day(day).notes)
  const [surface, setSurface] = useState<HTMLDivElement | null>(null)
  const [menu, setMenu] = useState<{ x: number; y: number; items: readonly MenuItem[]; from: Element | null } | null>(
    null,
  )
  const [drag, setDrag] = useState<NoteDrag | null>(null)
  const width = SLOTS_PER_HOUR * cellW

  const hand = useHand()
  const letters = useFontsVersion()
  const words = useMemo(
    () => noteStretches({ notes, look, size: noteSize, wrap: wrapNotes }, hand),
    // oxlint-disable-next-line exhaustive-deps -- letters that arrive have other widths.
    [notes, look, noteSize, wrapNotes, hand, letters],
  )

  // On screen
  const layer = () => surface?.getBoundingClientRect() ?? null
  const scale = () => (layer()?.width ?? width) / width
  const xAt = (at: Pick<Pointed, 'clientX'>) => (at.clientX - (layer()?.left ?? 0)) / scale()
  const slotAt = (at: Pick<Pointed, 'clientX' | 'clientY'>) =>
    slotAtPoint(xAt(at), (at.clientY - (layer()?.top ?? 0)) / scale(), cellW, rowH)

  const notesNow = () => planner.getState().day(day).notes
  const letterCells = lettersMeasure({ look, size: noteSize }, hand)
  const ownerAt = (at: Pick<Pointed, 'clientX' | 'clientY'>) => noteOfCell(slotAt(at), notesNow(), look.clock)?.id

  const placeOf = (at: Pick<Pointed, 'clientX' | 'clientY'>) => ({
    x: xAt(at),
    y: (at.clientY - (layer()?.top ?? 0)) / scale(),
  })
  const drawing = { look, size: noteSize, wrap: wrapNotes }
  const drawn = (note: DayNote, others = notesNow()) => ({ ...drawing, note, notes: others })

  /** Whose time is pressed there, or whose letters. */
  const noteAt = (at: Pick<Pointed, 'clientX' | 'clientY'>) =>
    ownerAt(at) ?? noteUnder({ ...drawing, notes: notesNow() }, hand, placeOf(at))?.id
  /** A tap opens a text, and nobody sees whether it was meant for that or for the next time. */
  const tappedNoteAt = (at: Pick<Pointed, 'clientX' | 'clientY'>) => {
    const note = noteAt(at)
    return note && isJustWritten(noteEditKey(day, note)) ? ownerAt(at) : note
  }

  const stroke = useTimetableStroke({
    surface: page,
    day,
    slotAt,
    layer,
    noteAt: tappedNoteAt,
    keepsCancelled: page === 'daily',
  })
  const noteSurface = {
    cellW,
    rowH,
    day,
    planner,
    stroke,
    cellsOf: (note: DayNote) => coveredCells(note, notesNow(), look.clock, letterCells),
    weekly: page === 'weekly',
    slotAt,
    ownerAt,
    scale,
    wordAt: (note: DayNote, at: Pointed) => noteWordAt(drawn(note), hand, placeOf(at)),
    placeOf,
    capture: (pointerId: number) => surface?.setPointerCapture(pointerId),
    closeMenu: () => setMenu(null),
  }
  const [notePointer] = useState(() => new TimetableNotePointer(noteSurface, setDrag))
  useLayoutEffect(() => notePointer.follow(noteSurface))

  useEffect(() => {
    if (!interactive) return
    const remove = registerTimetablePage(page, day)
    return () => {
      remove()
      if (selectedNote()?.day === day) clearNoteSelection()
    }
  }, [interactive, page, day])

  /** A finger that writes beside a pen that paints: only its tap means the timetable. */
  const fingerTap = useRef<Pointed | null>(null)
  /** A slow hand is still on its way when the menu opens, and goes on as a stroke. */
  const underMenu = useRef<Pointed | null>(null)

  const onPointerDown = (event: PointerEvent<HTMLDivElement>) => {
    const { button, pointerType, pointerId, target } = event
    if (!interactive || button !== 0) return
    // Letters may reach over the edge of the timetable, from where a finger turns the page.
    if (pointerType === 'touch' && xAt(event) > width) return
    if (pointerType !== 'mouse') void refreshClipboardFlag()
    const at = pointOf(event)
    notePointer.pressed(at)
    const writes = sharedStore.getState().tool === 'note'
    fingerTap.current = writes && fingerOnlyPresses(pointerType) ? at : null
    if (fingerTap.current || !touchMayDraw(pointerType, 'paint')) return
    const field = pointerType === 'pen' ? writtenFieldAt(event) : null
    if (field && (writes || field.value)) {
      event.preventDefault()
      return field.focus({ preventScroll: true })
    }
    if (surface) takeWholePress(surface, pointerId)
    const letters = (target as Element).closest<HTMLElement>('[data-note]')
    const under = writes ? noteAt(event) : letters?.dataset.note
    if (!notePointer.down(at, under ?? null, writes)) stroke.down(at)
  }

  /**
   * The field of a note reaches over cells that are not its own, and does not fill those that are. Whoever corrects a text presses any letter;
   * whoever has typed at its end may mean the next time. Whoever presses the place of a text once more, and has typed nothing, writes on there,
   * or means the earlier text whose letters reach so far.
   */
  const lastPressMs = useRef(-Infinity)
  const pressedAgain = useRef<'slowly' | 'twice' | null>(null)
  const onPressWhereWritten = (event: PointerEvent<HTMLDivElement>) => {
    const isDouble = nowMs() - lastPressMs.current < DOUBLE_PRESS.ms
    lastPressMs.current = nowMs()
    pressedAgain.current = null
    if (event.button !== 0) return
    const field = event.target as HTMLTextAreaElement
    const isField = field.matches('[data-daily-field]')
    if (sharedStore.getState().tool !== 'note') {
      // Where no letter stands, a highlighter that was taken meanwhile has nothing to correct.
      if (!isField || field.value) return
      event.stopPropagation()
      return onPointerDown(event)
    }
    if (event.pointerType === 'pen') return
    const note = ownerAt(event)
    const isWritten = note !== undefined && editStore.getState().key === noteEditKey(day, note)
    if (isWritten && !(writing.field as HTMLTextAreaElement).value) {
      pressedAgain.current = isDouble ? 'twice' : 'slowly'
      if (!isField) event.stopPropagation()
    }
    if (!isField || isWritten) return
    const end = field.getBoundingClientRect().left + TextFit.width(field.value, noteSize, hand.id) * scale()
    const isAtEnd = writing.typed !== null && field.selectionEnd === field.value.length
    if (note === undefined && field.value && !isAtEnd && event.clientX <= end) return
    event.stopPropagation()
    onPointerDown(event)
  }

  /** A text without a letter goes as its field is left. */
  const keepField = (event: MouseEvent) => {
    if (pressedAgain.current && !isEditableTarget(event.target)) event.preventDefault()
  }

  /** Opens the text whose letters stood there before a press has begun another one. */
  const onClick = (event: MouseEvent) => {
    const again = pressedAgain.current
    pressedAgain.current = null
    if (!again) return
    const begun = editStore.getState().key
    const others = notesNow().filter(({ id }) => noteEditKey(day, id) !== begun)
    const note = noteUnder({ ...drawing, notes: others }, hand, placeOf(event))
    if (!note) return
    // As on the letters of its own time.
    const caretAt = again === 'twice' ? noteWordAt : noteCaretAt
    beginEdit(noteEditKey(day, note.id), 'press', caretAt(drawn(note, others), hand, placeOf(event)))
  }

  /** The field of a note that a pen writes into: its strokes may well leave the row. */
  function writtenFieldAt({ clientX, clientY }: Pick<Pointed, 'clientX' | 'clientY'>): HTMLTextAreaElement | null {
    const key = editStore.getState().key
    const field = key === null ? null : surface?.querySelector<HTMLTextAreaElement>(`[data-daily-field="${key}"]`)
    if (!field) return null
    const box = field.getBoundingClientRect()
    const [across, down] = [(cellW / 4) * scale(), (rowH / 2) * scale()]
    const inside = clientX >= box.left - across && clientX <= box.right
    return inside && clientY >= box.top - down && clientY <= box.bottom + down ? field : null
  }

  const onPointerMove = (event: PointerEvent<HTMLDivElement>) => {
    const at = pointOf(event)
    if (interactive) rememberPointedSlot(page, day, slotAt(at))
    const held = underMenu.current
    if (held?.pointerId === at.pointerId && hasMoved(held, at, PAD_PRESS.android.slop)) {
      underMenu.current = null
      setMenu(null)
      stroke.down(held)
    }
    if (!notePointer.move(at)) stroke.move(at)
  }

  const onPointerUp = (event: PointerEvent<HTMLDivElement>) => {
    const at = pointOf(event)
    const tap = fingerTap.current
    fingerTap.current = underMenu.current = null
    if (tap?.pointerId === at.pointerId) {
      if (hasMoved(tap, at, pressSlop('touch'))) return
      if (!notePointer.down(tap, noteAt(tap) ?? null, true)) stroke.down(tap)
    }
    if (!notePointer.up(at)) stroke.up(at)
  }

  const openMenu = (event: MouseEvent, items: readonly MenuItem[]) =>
    setMenu({ x: event.clientX, y: event.clientY, items, from: surface })

  const onContextMenu = (event: MouseEvent<HTMLDivElement>) => {
    event.preventDefault()
    if (!interactive) return
    fingerTap.current = null
    const { clientX, clientY } = event
    const pointerType = pressTypeOf(event)
    const longPress = pointerType !== 'mouse'
    const busy = longPress && stroke.hasLeftAnchor()
    const mark = (event.target as Element).closest<HTMLElement>('[data-note], [data-marker]')
    const note = notes.find((other) => other.id === (mark?.dataset.note ?? mark?.dataset.marker))
    if (note) {
      if (busy || (longPress && notePointer.dragging)) return
      cancelStroke()
      const marker = markerKindOfNote(note)
      if (marker !== null) return openMenu(event, markerMenu(planner, day, note.id, marker))
      if (longPress) notePointer.longPress(note.id)
      return openMenu(event, timetableNoteMenu(planner, day, note.id))
    }
    const slot = strokeDraft()?.press.day === day && longPress ? strokeDraft()!.stroke.anchor : slotAt(event)
    const offer = () =>
      offerPasteMenu(planner, { page, day, at: slot }, longPress, (items) => {
        const press = strokeDraft()?.press
        underMenu.current = press ? { ...press, clientX: press.x, clientY: press.y } : null
        cancelStroke()
        openMenu(event, items)
      })
    if (!longPress) return void offer()
    if (busy || notePointer.pressing) return
    const request = { source: page, day, slot: look.clock.storedSlot(slot), clientX, clientY, pointerType }
    if (isTaken(slotMenuEvents, request)) cancelStroke()
    // A pen rests before it paints, and is only asked while there is something to lay down.
    else if (pointerType !== 'pen' || hasCutNotes()) offer()
  }

  return (
    <>
      <div
        ref={setSurface}
        data-timetable={day}
        style={{
          position: 'relative',
          width,
          height: 24 * rowH,
          touchAction: 'none',
          userSelect: 'none',
          pointerEvents: interactive ? undefined : 'none',
        }}
        onPointerDownCapture={onPressWhereWritten}
        onMouseDownCapture={keepField}
        onPointerDown={onPointerDown}
        onPointerMove={onPointerMove}
        onPointerUp={onPointerUp}
        // Not `onClick`: React would make the element one that can be pressed, and the browser gives such a one the touches that come down
        // beside it. A swipe from the edge of the page would begin on the timetable and turn nothing.
        onClickCapture={onClick}
        onPointerCancel={(event) => {
          const at = pointOf(event)
          if (!notePointer.cancel(at)) stroke.cancel(at)
        }}
        onPointerLeave={() => forgetPointedSlot(page, day)}
        onContextMenu={onContextMenu}
      >
        {interactive && <ToolCursor />}
        <svg width={width} height={24 * rowH} style={{ ...drawingStyle, mixBlendMode: 'multiply' }}>
          <PaintedCells day={day} look={look} />
        </svg>
        <svg width={width} height={24 * rowH} style={drawingStyle}>
          <Markers {...{ day, notes, look, words }} />
          <PendingSpan day={day} look={look} />
        </svg>
        {interactive && <MarkerTargets notes={notes} look={look} />}
        <Notes {...{ day, notes, look, interactive, noteSize, wrapNotes, drag }} />
        {interactive && isTouchForm() && <SpokenDay day={day} look={look} />}
      </div>
      {/* Beside the timetable: what is pressed in a menu must not paint. */}
      {menu && <PopupMenu {...menu} echoFrom={menu.from} onClose={() => setMenu(null)} />}
    </>
  )
}

const drawingStyle = { position: 'absolute', left: 0, top: 0, overflow: 'visible', pointerEvents: 'none' } as const

function pointOf({ pointerId, pointerType, clientX, clientY }: PointerEvent): Pointed {
  return { pointerId, pointerType, clientX, clientY }
}

/** A context menu tells which pointer asked for it, or the gesture that took a long press for it does. */
function pressTypeOf({ nativeEvent }: MouseEvent): string {
  const event = nativeEvent as unknown as Record<string, unknown>
  return String(event[LONG_PRESS_FLAG] || event.pointerType || 'mouse')
}

/** Under everything else, so that marks and notes keep cursors of their own. */
function ToolCursor() {
  const writes = useToolWord() === 'note'
  const cursor = writes ? 'text' : 'crosshair'
  return <div {...(writes && BEGINS_WRITING)} style={{ position: 'absolute', inset: 0, cursor }} />
}

/** Round targets over the badges, which remove their marker by a menu. */
const MarkerTargets = memo(function MarkerTargets({ notes, look }: { notes: readonly DayNote[]; look: CellLook }) {
  const catalog = useMarkerCatalog()
  const size = look.style.icon
  return notes.map((note) => {
    const marker = markerKindOfNote(note)
    if (marker === null) return null
    const [x, y] = markerCenter(note, look)
    return (
      <div
        key={note.id}
        data-marker={note.id}
        title={markerRemoveHint(catalog, marker, isTouchForm())}
        style={{
          position: 'absolute',
          left: x - size / 2,
          top: y - size / 2,
          width: size,
          height: size,
          borderRadius: '50%',
        }}
      />
    )
  })
})

interface NotesProps extends Pick<TimetableProps, 'day' | 'look' | 'interactive' | 'noteSize'> {
  readonly notes: readonly DayNote[]
  readonly wrapNotes: boolean
  readonly drag: NoteDrag | null
}

function Notes({ day, notes, look, interactive, noteSize, wrapNotes, drag }: NotesProps) {
  const editKey = useEditKey()
  const picked = useSelectedNoteId(day)
  const shownHint = useNoteHint()
  // Tab leads through them in this order.
  const texts = notes
    .filter((note) => note.kind === 'text')
    .toSorted((a, b) => look.clock.displaySlot(noteSpan(a)[0]) - look.clock.displaySlot(noteSpan(b)[0]))
  const hinted = texts.find((note) => note.id === shownHint?.id)
  const touch = isTouchForm()
  const measure = lettersMeasure({ look, size: noteSize }, useHand())
  return (
    <>
      {texts.map((note) => {
        const common = { note, notes, look, size: noteSize }
        const key = noteEditKey(day, note.id)
        if (interactive && editKey === key)
          return <TimetableNoteText key={note.id} {...common} day={day} wrap={wrapNotes} />
        if (interactive && picked === note.id) {
          const own = drag?.note === note.id && drag.stepped ? drag.plan : null
          return (
            <PickedTimetableNote
              key={note.id}
              {...common}
              day={day}
              box={own ? displayBox(look.clock, own.span) : coveredCells(note, notes, look.clock, measure)}
              blocked={own?.blocked ?? false}
              dragged={own !== null}
              hint={pickedNoteHint(touch)}
            />
          )
        }
        const own = interactive ? { hint: noteHint(touch), editKey: key } : {}
        return <TimetableNote key={note.id} {...common} wrap={wrapNotes} {...own} />
      })}
      {drag?.hint ? (
        <TimetableNoteHint text={drag.hint} slot={drag.plan.span[0]} look={look} />
      ) : (
        hinted && shownHint && <TimetableNoteHint text={shownHint.text} slot={noteSpan(hinted)[0]} look={look} />
      )}
    </>
  )
}

/** The painted day for a screen reader. */
function SpokenDay({ day, look }: { day: DayKey; look: CellLook }) {
  const slots = usePlannerStore((planner) => planner.day(day).slots)
  const pens = usePlannerStore((planner) => effectivePens(planner.data))
  return <div role="img" aria-label={timetableSummaryText(slots, pens, look.clock)} style={{ position: 'absolute' }} />
}
