// The text of a diary on one of its parts, and the presses on it.
import { memo, type MouseEvent, useLayoutEffect, useMemo, useRef } from 'react'
import { caretOnRow, endOfLine } from '../../core/diary/caret.ts'
import {
  blankRowsTo,
  type DiaryLayout,
  type DiaryMeasure,
  diaryMeasure,
  layoutAround,
  usableRowFrom,
} from '../../core/diary/flow.ts'
import { DIARY_METRICS as M, diaryPageLayout, isTwoPageDiary } from '../../core/diary/layout.ts'
import { rowsAroundPhotos } from '../../core/diary/stored.ts'
import { diaryText } from '../../core/diary/texts.ts'
import { photosOnInsertPage } from '../../core/inserts/photos.ts'
import { handFontSize } from '../../core/lettering/current-font.ts'
import { endLine } from '../../core/lettering/cut.ts'
import { wordAround } from '../../core/lettering/caret.ts'
import { alignOf, rowAtY } from '../../core/lettering/ruled-text.ts'
import { PAPER_INK } from '../../core/page/colours.ts'
import type { WritingRegion } from '../../core/page/regions.ts'
import { insertEditKey } from '../../store/edit-keys.ts'
import { usePlannerStore } from '../../store/planner-store.ts'
import { keepFocusPress } from '../../ui/input/press.ts'
import { editStore, TAKES_WHOLE_SYLLABLES, useIsEditing } from '../../ui/state/editing.ts'
import { usePaperView } from '../frame/page-context.ts'
import { handStyleOf } from '../frame/page-drawing.tsx'
import { setPlace, writingPlace } from '../fields/reading-order.ts'
import type { InsertProps, PagePoint, ShownInsert } from '../inserts/shown-insert.ts'
import { useInsertText } from '../inserts/writing.ts'
import { useFontsVersion } from '../text/canvas-measurers.ts'
import { useHand, useHandFontId } from '../text/use-hand-font.ts'
import { raiseDiaryAsk } from './asking.ts'
import { DiaryCaret } from './caret.tsx'
import { useDiaryEdit } from './edit-store.ts'
import { type DiaryEditor, diaryEditorOf, openDiaryEditor } from './editor.ts'
import { showDiaryPart } from './shown-parts.ts'

/**
 * The result keeps its identity until the font changes. PressArea's memo and effects compare it,
 * so a new object at each render would run those effects each time.
 */
export function useDiaryMeasure(): DiaryMeasure {
  const font = useHandFontId()
  return useMemo(() => diaryMeasure(font), [font])
}

/**
 * Lays out the text of both parts and draws just the lines of its own, so that the two sheets
 * agree on where the first one ends. During an edit the value comes from the editor's field
 * through the shared store, otherwise from the planner.
 */
export function DiaryBody({ page }: InsertProps) {
  const { pageId, part, live } = page
  const twoPages = isTwoPageDiary(page.settings.pp)
  const { body } = diaryPageLayout(part, twoPages)
  const hand = useHand()
  const measure = useDiaryMeasure()
  const stored = useInsertText(page, 'text')
  const storedAlign = useInsertText(page, 'a-text')
  const shown = useDiaryEdit((state) => (live && state.shown?.pageId === pageId ? state.shown : null))
  const moving = useDiaryEdit((state) => (live ? state.moving : null))
  const photos = usePlannerStore(({ data }) => photosOnInsertPage(data, pageId, 'all'))
  const rows = rowsAroundPhotos(twoPages, photos, moving)
  // The edit state holds an alignment only until the first letter is stored with it. Null there
  // leaves the stored one in force.
  const align = shown?.align ?? storedAlign
  useFontsVersion()
  // On paper the text goes on on a further sheet.
  const printed = usePaperView().mode === 'print'
  // Without an edit the place is 0 and the rows begin at the top. During one they lie around the
  // caret, which keeps the end of a long text in sight.
  const layout = layoutAround(shown?.place ?? 0, shown?.value ?? stored, rows, measure, align)

  const lines = layout.lines.filter((line) => line.part === part)
  // Part 1 of two pages never counts as running over, since its text goes on overleaf.
  const runsOver = layout.overflow !== null && (part === 2 || !twoPages)
  const firstOfPart = layout.lines.indexOf(lines[0]!)
  // One character, such as a line break, may lie between neighbouring lines. After a line that
  // ends at 33, a first line from 34 follows on, but one from 60 has hidden rows above it. With no
  // line before, -1 + 1 gives 0, so a start above 0 counts as moved on.
  const movedOn = lines.length > 0 && lines[0]!.from > (layout.lines[firstOfPart - 1]?.to ?? -1) + 1
  const writing = { ...handStyleOf(hand, handFontSize(M.fs, hand), PAPER_INK.text), lineHeight: `${M.pitch}px` }
  return (
    <>
      {shown && <DiaryCaret {...{ shown, layout, part, body, measure }} align={alignOf(align)} />}
      <div data-diary-text="" className="diary-text" style={writing}>
        {lines.map(({ row, x, text }, index) => (
          <DiaryLine
            key={index}
            left={x}
            top={body.top + row * body.pitch}
            text={runsOver && !printed && index === lines.length - 1 ? endLine(text) : text}
            goesOn={movedOn && index === 0}
          />
        ))}
      </div>
      {live && <PressArea page={page} body={body} measure={measure} editing={shown !== null} />}
      {live && runsOver && !shown && (
        <button
          type="button"
          className="qm-ui diary-more"
          style={{
            left: body.left + body.width - 220,
            top: body.top + body.pitch * body.count + 4,
            color: page.accent,
          }}
          onClick={() => {
            openDiaryEditor(page, measure)?.selectEnd()
            if (!twoPages) raiseDiaryAsk(page.planner, { kind: 'text', pageId, part })
          }}
        >
          {diaryText('diary.more')} ›
        </button>
      )}
    </>
  )
}

interface LineProps {
  readonly text: string
  readonly left: number
  readonly top: number
  /** The text goes on above the first row that shows. */
  readonly goesOn: boolean
}

/**
 * Its props are plain strings, numbers and booleans, so the memo skips each line that a key press
 * left as it was. What remains in `place` is exactly the style: left and top.
 */
const DiaryLine = memo(function DiaryLine({ text, goesOn, ...place }: LineProps) {
  return (
    <div className={goesOn ? 'diary-goes-on' : undefined} style={place}>
      {text}
    </div>
  )
})

interface PressAreaProps extends InsertProps {
  readonly body: WritingRegion
  readonly measure: DiaryMeasure
  readonly editing: boolean
}

const PressArea = memo(function PressArea({ page, body, measure, editing }: PressAreaProps) {
  const area = useRef<HTMLDivElement>(null)
  // Must stand before the effect that opens the editor. Effects run in order, and an editor that
  // finds no shown part for its page ends the edit at once.
  useLayoutEffect(() => showDiaryPart({ page, rows: area.current! }), [page])
  useLayoutEffect(() => setPlace(area.current!, { open: () => openDiaryEditor(page, measure) }), [page, measure])
  const key = insertEditKey(page.pageId, 'text')
  const begins = useIsEditing(key) && !editing
  // Whoever goes on here after a panel has only the name of the field.
  useLayoutEffect(() => {
    // The key is read again because the edit may have moved on since the render, and opening here
    // would pull it back.
    if (begins && editStore.getState().key === key) openDiaryEditor(page, measure)
  }, [begins, key, page, measure])

  const press = (event: MouseEvent) => {
    if (event.button === 2 && editing) {
      event.preventDefault()
      // Puts the field, 40 pixels square, under the pointer: a press at 300, 200 lays it at 280,
      // 180. The browser's menu then opens on a real text field.
      return diaryEditorOf(page.pageId)?.follower.lieUnder(event)
    }
    keepFocusPress(event, () => {
      const editor = openDiaryEditor(page, measure)
      if (editor) placeCaret(editor, page, body, event, editing)
    })
  }
  return (
    <div
      ref={area}
      role="textbox"
      aria-multiline
      aria-label={diaryText('diary.body')}
      data-diary-body={page.part}
      {...{ [TAKES_WHOLE_SYLLABLES]: '' }}
      {...writingPlace(key)}
      data-being-written={editing ? '' : undefined}
      onMouseDown={press}
      style={{
        position: 'absolute',
        left: body.left,
        top: body.top,
        width: body.width,
        height: body.count * body.pitch,
        cursor: 'text',
      }}
    />
  )
})

/** `editing` is whether the text was being written before this press. */
function placeCaret(
  editor: DiaryEditor,
  page: ShownInsert,
  body: WritingRegion,
  event: MouseEvent,
  editing: boolean,
): void {
  const { measure, field } = editor
  // Rows are counted through both parts. If part 1 has 19, the fourth row of part 2 is 19 + 3 =
  // 22.
  const rowOf = ({ rows }: DiaryLayout, { y }: PagePoint) =>
    usableRowFrom(rows, rows.findIndex(({ part }) => part === page.part) + rowAtY(body, y))
  const caretAt = (point: PagePoint) => {
    const layout = editor.layoutOf()
    return caretOnRow(layout, rowOf(layout, point), point.x, measure)
  }
  // Comes before any layout is asked for. Opening may have put the caret far down already, while
  // the press was aimed at rows drawn from the top. Each way out of this function has to release
  // the rows again.
  editor.holdRows(!editing)
  const point = page.pointOf(event)
  const caret = caretAt(point)
  const atEnd = () => ({ offset: field.value.length })
  const layout = editor.layoutOf()
  // Behind the "…" lies the end of the text.
  if (!editing && layout.overflow !== null && caret?.offset === endOfLine(layout, layout.lines.at(-1)!).offset) {
    editor.selectEnd()
    return editor.releaseRows()
  }
  // A double press picks a word only in a text that was being written already. It returns early,
  // so no drag starts from it.
  if (editing && event.detail >= 2 && caret) {
    const [start, end] = wordAround(field.value, caret.offset)
    editor.select(start, { offset: end })
    return editor.releaseRows()
  }
  // Shift keeps the old anchor. A press below the text finds no caret and adds line breaks down to
  // that row: three for row 3 under a single line.
  if (editing && event.shiftKey) editor.select(editor.selection.anchor, caret ?? atEnd())
  else if (caret) editor.select(caret.offset, caret)
  else editor.addBlankRows(blankRowsTo(editor.layoutOf(), rowOf(editor.layoutOf(), point)))

  // Read after the selection was set, so a drag starts from this press, or from the older anchor
  // with Shift.
  const { anchor } = editor.selection
  // One abort takes off both listeners and releases the rows, however the drag ends.
  const listeners = new AbortController()
  const options = { capture: true, signal: listeners.signal }
  listeners.signal.addEventListener('abort', () => editor.releaseRows())
  // React clears currentTarget once the handler is done, and the drag needs the element later.
  const sheet = event.currentTarget
  const drag = (move: globalThis.MouseEvent) => {
    // No button is down when the mouse was let go outside the window, where no mouseup arrived.
    // The sheet may also have left the document meanwhile.
    if (!move.buttons || !sheet.isConnected) return listeners.abort()
    editor.select(anchor, caretAt(page.pointOf(move)) ?? atEnd())
  }
  addEventListener('mousemove', drag, options)
  addEventListener('mouseup', () => listeners.abort(), options)
}
