// The one text field that takes what is typed into a diary. It lies outside of the sheets and is never seen: the parts draw its text,
// and it keeps the keys and a half-made syllable while the page turns under it. As on all paper it comes from the line that was written
// before, and goes on to the next.
import { sameJson } from '../../core/base/same.ts'
import { besideOthers, charCount, selectedBesideOthers } from '../../core/base/text.ts'
import { type Caret, caretPosition, lineOfCaret, linesInSight } from '../../core/diary/caret.ts'
import {
  blankRowsTo,
  type DiaryLayout,
  type DiaryLine,
  type DiaryMeasure,
  layoutAround,
  layoutDiaryText,
} from '../../core/diary/flow.ts'
import { rowsAroundPhotos, storedDiary } from '../../core/diary/stored.ts'
import { diaryText } from '../../core/diary/texts.ts'
import { INSERT_LIMITS } from '../../core/inserts/kinds.ts'
import { photosOnInsertPage } from '../../core/inserts/photos.ts'
import { alignOf, type LineAlign } from '../../core/lettering/ruled-text.ts'
import { insertEditKey } from '../../store/edit-keys.ts'
import { markInSight } from '../../ui/input/mark-all.ts'
import { leaveTypedAhead, takeWrittenField } from '../../ui/input/type-ahead.ts'
import { showInfo } from '../../ui/overlays/toast.ts'
import {
  beginEdit,
  editStore,
  endEditIf,
  isLineEnded,
  onEditKeyChange,
  writeIn,
  writing,
} from '../../ui/state/editing.ts'
import { onPaperToolsClose } from '../../ui/state/paper-tools.ts'
import { setAlignTarget } from '../fields/align-target.ts'
import { focusField } from '../fields/field-focus.ts'
import type { ShownInsert } from '../inserts/shown-insert.ts'
import { insertFieldPlace } from '../inserts/writing.ts'
import { closeDiaryAsk, editUnderDiaryAsk, offerToShrink, raiseDiaryAsk } from './asking.ts'
import { CaretFollower } from './caret-follower.ts'
import { diaryEditStore } from './edit-store.ts'
import { diaryKeys } from './keys.ts'
import { shownDiaryPart, shownPartEvents } from './shown-parts.ts'

let open: DiaryEditor | null = null
let toldTwoPagesAtMost = false

export const diaryEditorOf = (pageId: string): DiaryEditor | null => (open?.page.pageId === pageId ? open : null)

/** Begins to write unless that goes on already; null when writing is refused just now. */
export function openDiaryEditor(page: ShownInsert, measure: DiaryMeasure): DiaryEditor | null {
  const key = insertEditKey(page.pageId, 'text')
  beginEdit(key, 'press')
  if (editStore.getState().key !== key) return null
  if (!open) {
    // What was typed ahead is typed again once the caret is there.
    leaveTypedAhead()
    open = new DiaryEditor(page, key, measure)
    open.placeCaret(writing.caret)
  }
  return open
}

export class DiaryEditor {
  readonly page: ShownInsert
  readonly measure: DiaryMeasure
  readonly field = takeWrittenField()
  readonly follower: CaretFollower
  private readonly key: string
  private readonly stops: (() => void)[]
  /** The stored text when it was last looked at; another one has come from outside. */
  private known: string
  /** How long the text was before the last key, or before the syllable that is being composed. */
  private lengthBefore = 0
  /** The length of that syllable. */
  private composed = 0
  /** The caret is there since it was put at the end of a line. The field cannot tell it from the start of the next one. */
  private staysAt: number | null = null
  private heldAlign: LineAlign | null = null
  /** The text with the free row below it, where words of their own began. */
  private begunBehind: string | null = null
  /** The place around which the rows stay while the mouse is down: they would run away under it. */
  private heldPlace: number | null = null
  private marked: { readonly start: number; readonly end: number; readonly place: number } | null = null
  private aligning: { readonly align: LineAlign; readonly stop: () => void } | null = null

  constructor(page: ShownInsert, key: string, measure: DiaryMeasure) {
    const { field } = this
    this.page = page
    this.key = key
    this.measure = measure
    this.known = this.stored().text
    this.follower = new CaretFollower(field, page.pageId, () => endEditIf(key))
    Object.assign(field, {
      className: 'diary-field',
      wrap: 'off',
      spellcheck: false,
      enterKeyHint: 'enter',
      tabIndex: -1,
    })
    field.dataset.insertField = key
    field.dataset.limit = `${INSERT_LIMITS.text}`
    field.ariaLabel = diaryText('diary.body')
    field.value = this.known
    writeIn(field, this.known)
    this.stops = [
      this.listen(),
      onEditKeyChange((previous) => previous === key && this.close()),
      onPaperToolsClose(() => endEditIf(key)),
      shownPartEvents.on(() => this.followCaret(false)),
      page.planner.subscribe((now, before) => now.data !== before.data && this.plannerChanged()),
    ]
    focusField(field)
  }

  /** As it shows around a place, by default that of the caret. */
  layoutOf(place = this.place): DiaryLayout {
    return layoutAround(place, this.field.value, this.rows(), this.measure, this.heldAlign ?? this.stored().align)
  }

  /** Keeps the rows where they show; at the start of an edit that is their beginning. */
  holdRows(begins: boolean): void {
    this.heldPlace = begins ? 0 : this.place
  }

  releaseRows(): void {
    this.heldPlace = null
    this.followCaret()
  }

  /** The end of the selection that moves, and the one that stays. */
  get selection(): { readonly caret: number; readonly anchor: number } {
    const { selectionStart: start, selectionEnd: end, selectionDirection } = this.field
    return selectionDirection === 'backward' ? { caret: start, anchor: end } : { caret: end, anchor: start }
  }

  get caret(): Caret {
    const { caret: offset } = this.selection
    return { offset, stays: offset === this.staysAt }
  }

  select(anchor: number, { offset, stays }: Caret = { offset: anchor }): void {
    this.staysAt = stays ? offset : null
    this.field.setSelectionRange(
      Math.min(anchor, offset),
      Math.max(anchor, offset),
      offset < anchor ? 'backward' : 'forward',
    )
    this.followCaret()
  }

  /** Rows below the text that a press asks for. They are written with the first letter. */
  addBlankRows(count: number): void {
    const { field } = this
    if (count && charCount(field.value) + count < INSERT_LIMITS.text) field.value += '\n'.repeat(count)
    this.select(field.value.length)
  }

  /** Whether the caret stands on the last line, and one more is free below: 1 or 0. */
  rowsBelow(): number {
    const layout = this.layoutOf()
    const row = lineOfCaret(layout, this.caret)?.ri
    return row === layout.lines.at(-1)?.ri ? blankRowsTo(layout, (row ?? 0) + 1) : 0
  }

  /** Empty lines went off the end when the writing was interrupted there. */
  placeCaret(caret: typeof writing.caret): void {
    const { length } = this.field.value
    // Words of their own begin below those that are written.
    if (length && caret === 'next') this.field.value += '\n'.repeat(this.rowsBelow())
    this.begunBehind = caret === 'next' && length < this.field.value.length ? this.field.value : null
    if (typeof caret !== 'number') this.followCaret(false)
    else if (caret > length) this.addBlankRows(caret - length)
    else this.select(caret)
  }

  chooseAlign(align: LineAlign): void {
    const { text } = this.stored()
    this.heldAlign = text ? null : align
    if (text) insertFieldPlace(this.page).align('text', align)
    this.followCaret(false)
  }

  /** Shows the state of the field; `mayTurn` lets the page follow the caret. */
  followCaret(mayTurn = true): void {
    if (open !== this) return
    this.publish()
    const align = this.heldAlign ?? alignOf(this.stored().align)
    if (align !== this.aligning?.align)
      this.aligning = { align, stop: setAlignTarget({ key: this.key, align, set: (next) => this.chooseAlign(next) }) }
    const { caret, anchor } = this.selection
    // A selection may run over both parts without turning the page.
    this.follower.follow(caretPosition(this.layoutOf(), this.caret, this.measure, align), mayTurn && caret === anchor)
  }

  /** For whoever comes back to the end, which may lie out of sight. */
  selectEnd(): void {
    const { text } = this.stored()
    // Nothing was written in the rows that a press or Down has added.
    if (this.field.value.replace(/\n+$/, '') === text) this.field.value = text
    this.addBlankRows(isLineEnded(this.field.value) ? 1 : 0)
  }

  /** All that stands on the open parts. Its rows stay for as long as it is marked. */
  markAll(): void {
    const { place } = this
    const layout = this.layoutOf()
    const isOpen = ({ part }: DiaryLine) => shownDiaryPart(this.page.pageId, part) !== undefined
    const seen = linesInSight(layout, lineOfCaret(layout, this.caret), isOpen)
    if (!seen) return
    markInSight(this.field, seen, (start, end) => {
      this.marked = { start, end, place }
      this.select(start, { offset: end })
    })
  }

  private get place(): number {
    const { marked, field } = this
    const isMarked = marked?.start === field.selectionStart && marked.end === field.selectionEnd
    return this.heldPlace ?? (isMarked ? marked.place : this.selection.caret)
  }

  private rows() {
    const photos = photosOnInsertPage(this.page.planner.getState().data, this.page.pageId, 'all')
    return rowsAroundPhotos(this.stored().twoPages, photos)
  }

  private stored() {
    return storedDiary(this.page.planner.getState().data, this.page.pageId)
  }

  private asked() {
    const { ask } = diaryEditStore.getState()
    return ask?.kind === 'text' && ask.pageId === this.page.pageId ? ask : null
  }

  private listen(): () => void {
    const { field } = this
    const listeners = new AbortController()
    const on = <Type extends keyof HTMLElementEventMap>(
      type: Type,
      listener: (event: HTMLElementEventMap[Type]) => unknown,
    ) => field.addEventListener(type, listener, { signal: listeners.signal })
    const note = () => void (this.lengthBefore = field.value.length)
    on('beforeinput', () => writing.composing || note())
    on('input', () => this.change())
    on('compositionstart', note)
    on('compositionupdate', ({ data }) => (this.composed = data.length))
    on('compositionend', () => {
      this.composed = 0
      this.change()
    })
    on('keydown', diaryKeys(this))
    on('selectionchange', () => this.publish() && this.followCaret())
    on('focus', () => this.publish())
    // Its caret is drawn here, and shows who has the keyboard.
    for (const type of ['focus', 'blur']) addEventListener(type, () => this.publish(), { signal: listeners.signal })
    on('contextmenu', () => {
      const { selection, caret } = this
      setTimeout(() => this.select(selection.anchor, caret))
    })
    on('blur', () =>
      setTimeout(() => (open === this && document.activeElement !== field ? endEditIf(this.key) : this.publish())),
    )
    // The paper has made way for a soft keyboard.
    addEventListener('transitionend', ({ propertyName }) => propertyName === 'translate' && this.followCaret(false), {
      signal: listeners.signal,
    })
    return () => listeners.abort()
  }

  private change(): void {
    const { field } = this
    this.heldPlace = this.marked = null
    const { value } = field
    const { align, twoPages } = this.stored()
    const fits = layoutDiaryText(value, this.rows(), this.measure, this.heldAlign ?? align).overflow === null
    const ask = this.asked()
    if (ask && !fits) editUnderDiaryAsk(this.page.planner, ask, () => this.write(value))
    else this.write(value)
    if (ask && fits) closeDiaryAsk()
    // Whoever shortens a text that is too long already is told nothing.
    if (!ask && !fits && !writing.composing && value.length > this.lengthBefore) this.tellRunningOver(twoPages)
    this.followCaret()
  }

  /** The words are kept behind "…" whatever is answered, and go on there. */
  private tellRunningOver(twoPages: boolean): void {
    const { planner, pageId } = this.page
    if (twoPages && !toldTwoPagesAtMost) showInfo(diaryText('diary.twoMax'))
    toldTwoPagesAtMost ||= twoPages
    if (!twoPages && diaryEditStore.getState().keptOne !== pageId)
      raiseDiaryAsk(planner, { kind: 'text', pageId, part: 1 })
  }

  /** What the planner refuses stays in the field. */
  private write(value: string): void {
    if (value === this.known) return
    this.known = value
    const written = insertFieldPlace(this.page).write('text', value, (value && this.heldAlign) || undefined)
    if (written?.ok && value) this.heldAlign = null
    this.known = this.stored().text
  }

  private plannerChanged(): void {
    const { dataOf, isRestored } = this.page.planner.getState()
    if (dataOf !== this.page.bookId) return endEditIf(this.key)
    const { text } = this.stored()
    if (text !== this.known) {
      this.known = text
      const { value, selectionStart: start, selectionEnd: end } = this.field
      const beside = besideOthers(value, end, text)
      // What is taken back goes with its line, but for the row to which the writing was led. What is done again comes with it.
      if (isRestored && this.begunBehind?.trimEnd() === text) this.show(this.begunBehind, this.begunBehind.length)
      else if (!isRestored && start < end) this.show(text, ...selectedBesideOthers(value, start, end, text))
      else this.show(isRestored ? text : beside.text, beside.caret)
    }
    queueMicrotask(() => this.followCaret(false))
  }

  private show(text: string, from = this.field.selectionEnd, to = from): void {
    if (text === this.field.value) return
    this.composed = 0
    this.field.value = text
    this.field.setSelectionRange(from, to)
    this.followCaret(false)
  }

  /** False when nothing has changed. */
  private publish(): boolean {
    const { field, composed, heldAlign } = this
    const { value, selectionStart: start, selectionEnd: end } = field
    const { caret } = this
    if (!caret.stays) this.staysAt = null
    const focused = document.activeElement === field && document.hasFocus()
    const compose = composed ? ([Math.max(0, end - composed), end] as const) : null
    const shown = {
      pageId: this.page.pageId,
      value,
      start,
      end,
      caret,
      compose,
      focused,
      align: heldAlign,
      place: this.place,
    }
    if (open !== this || sameJson(shown, diaryEditStore.getState().shown)) return false
    diaryEditStore.setState({ shown })
    return true
  }

  private close(): void {
    const { field, page, measure } = this
    // Lets the input method finish its syllable, which is written like any other.
    if (writing.composing) field.blur()
    open = null
    for (const stop of this.stops) stop()
    this.aligning?.stop()
    this.follower.stop()
    diaryEditStore.setState({ shown: null, keptOne: null })
    insertFieldPlace(page).trim('text')
    setTimeout(() => {
      // The next line has taken it by now, perhaps one of another diary.
      if (open?.field !== field && field.matches('.diary-field')) field.remove()
      const first = shownDiaryPart(page.pageId, 1)
      if (first && !diaryEditorOf(page.pageId)) offerToShrink(first.page, measure)
    })
  }
}
