// The text boxes of one part of an inserted page.
import { type CSSProperties, memo, type MouseEvent, useEffect } from 'react'
import { useShallow } from 'zustand/react/shallow'
import { sameItems } from '../../core/base/lists.ts'
import type { Rect } from '../../core/base/rect.ts'
import { sameJson } from '../../core/base/same.ts'
import { textBoxRuling } from '../../core/boxes/placing.ts'
import { hasRoomFor, layFreeTexts, widthBeside, wordsNear } from '../../core/boxes/room.ts'
import { photoKeepOut } from '../../core/diary/rows.ts'
import { inkText } from '../../core/ink/texts.ts'
import type { TextBoxPlace } from '../../core/inserts/attachments.ts'
import { photosOnInsertPage, type PlacedPhoto } from '../../core/inserts/photos.ts'
import { TEXT_BOX_LIMITS, type TextBoxEntry, textBoxesOn } from '../../core/inserts/text-boxes.ts'
import { type LineAlign, padTextLineCount } from '../../core/lettering/ruled-text.ts'
import { pressedRooms, type Words } from '../../core/lettering/words-on-rows.ts'
import { INK_SELECT_COLOUR } from '../../core/page/colours.ts'
import type { SquaredGrid } from '../../core/page/regions.ts'
import { usePlannerStore } from '../../store/planner-store.ts'
import { keepFocusPress } from '../../ui/input/press.ts'
import { showInfo } from '../../ui/overlays/toast.ts'
import { isTouchForm } from '../../ui/state/device.ts'
import { endEdit, useEditKey, writing as written } from '../../ui/state/editing.ts'
import { RuledTextField } from '../fields/ruled-field.tsx'
import { usePageScale } from '../frame/page-context.ts'
import { rectStyle } from '../frame/page-drawing.tsx'
import { usePicked } from '../gestures/picked.ts'
import type { InsertProps } from '../inserts/shown-insert.ts'
import { useHandFontId } from '../text/use-hand-font.ts'
import { handleBoxKey, targetOn, textBoxMenu } from './changes.ts'
import { type BoxDragMode, useBoxDrag } from './drag.ts'
import { pickTextBox, startTextBoxDraft, textBoxUiStore, useTextBoxUi, wboxKey } from './state.ts'
import './boxes.css'

/**
 * Joins the stored boxes with the draft, lays all of them out together, since each one's width
 * depends on its neighbours, and hands every box its share. Drafts and picks count only on a live
 * page whose key they carry.
 */
export function InsertTextBoxes({ page }: InsertProps) {
  const { pageId, pageKey, part, days, live } = page
  // The shallow comparison spares a redraw when the planner changes but the entries of this list
  // do not.
  const boxes = usePlannerStore(useShallow(({ data }) => textBoxesOn(data, pageId, part, days)))
  const draft = useTextBoxUi((state) => (live && state.draft?.at === pageKey ? state.draft : null))
  const pickedId = useTextBoxUi(({ picked }) => (live && picked?.at === pageKey ? picked.id : null))
  const editKey = useEditKey()
  const picked = boxes.find(({ id }) => id === pickedId)
  useEffect(
    () => () => {
      // Runs when the page goes away or stops being live. It asks the store and not the drawn
      // state, so a pick made on another page in the meantime is left alone.
      if (live && textBoxUiStore.getState().picked?.at === pageKey) pickTextBox(pageKey, null)
    },
    [live, pageKey],
  )

  // One list for both: a box keeps its editor, and the syllable in it, when its first letter makes it a record.
  const shown: Pick<TextBoxProps, 'id' | 'box' | 'place'>[] = boxes
    .filter(({ id, read }) => read.drawn || editKey === wboxKey(id))
    .map((box) => ({ id: box.id, box, place: box.read }))
  // The draft stays set after its first letter while the record already exists. Without this check
  // the same id would stand in the list twice.
  if (draft && !shown.some(({ id }) => id === draft.id)) shown.push({ id: draft.id, box: null, place: draft.make })
  const font = useHandFontId()
  const photos = usePlannerStore(({ data }) => photosOnInsertPage(data, pageId, part))
  // Photos are kept clear of as well. The result is keyed by id, which is why a draft has to be in
  // `shown` before this line.
  const laid = layFreeTexts(page.form, shown.map(freeText), font, keepOuts(photos))
  return (
    <>
      {/* Off the squares the page's own text would take a press beside a free one, and begin at the left. */}
      {live &&
        shown.map(({ id, place }) => {
          // The strip is as wide as the region from the box to its end, and as high as its rows of
          // words: three rows at a pitch of 40 make 120.
          const { ruling, region } = textBoxRuling(page.form, place)
          const { left: x, top: y, width, pitch } = region
          const area = { x, y, width, height: laid.get(id)!.words.length * pitch }
          return ruling === 'grid' ? null : <BoxMaker key={id} page={page} on="beside" area={area} />
        })}
      {shown.map(({ id, ...item }) => (
        <TextBoxItem
          key={id}
          id={id}
          {...item}
          page={page}
          width={laid.get(id)!.width}
          reach={widthBeside(page.form, laid, id, item.place)}
          beside={wordsNear(laid, id, textBoxRuling(page.form, item.place).region.pitch)}
          picked={id === pickedId}
          writing={live && editKey === wboxKey(id)}
        />
      ))}
      {picked && <PickedBoxKeys page={page} box={picked} />}
    </>
  )
}

/**
 * Draws nothing. As a component of its own it can be mounted only while a box is picked, and the
 * key handling goes with it.
 */
function PickedBoxKeys({ page, box }: InsertProps & { readonly box: TextBoxEntry }) {
  usePicked({
    own: '[data-text-box]',
    onKey: (event) => handleBoxKey(page, box, event),
    letGo: () => pickTextBox(page.pageKey, null),
    // The text of the picked box, as it is stored.
    words: () => box.read.text,
  })
  return null
}

interface TextBoxProps extends InsertProps {
  readonly id: string
  /** Null before its first letter. */
  readonly box: TextBoxEntry | null
  /**
   * The stored place, or that of the draft as long as there is no record.
   */
  readonly place: TextBoxPlace
  /** What its neighbours leave it. */
  readonly width: number
  /** As wide as it is framed while it is picked: up to its neighbour. */
  readonly reach: number
  /** The words of others around it. */
  readonly beside: readonly Words[]
  readonly picked: boolean
  /**
   * May hold together with `picked`: a box that is dragged while it is written in is both.
   */
  readonly writing: boolean
}

const keepOuts = (photos: readonly PlacedPhoto[]) => photos.map(({ read }) => photoKeepOut(read))

/**
 * A draft takes part in the layout as an empty text aligned to the left.
 */
const freeText = ({ id, box, place }: Pick<TextBoxProps, 'id' | 'box' | 'place'>) => ({
  id,
  place,
  text: box?.read.text ?? '',
  al: box?.read.al ?? 'l',
})

/**
 * One box with its frame, its field and its handles. The frame and the handles follow the preview
 * during a drag, while the record stays as it is until the pointer is let go.
 */
const TextBoxItem = memo(function TextBoxItem(props: TextBoxProps) {
  const { page, id, box, place, width, reach, beside, picked, writing } = props
  const { planner, bookId, pageId, pageKey, part, live } = page
  const { preview, handlers } = useBoxDrag(page, box, reach)
  const font = useHandFontId()
  // One pixel of the screen in page units: 2 at a scale of 0.5. The lower bound keeps it at 20 or
  // less when the scale is close to 0.
  const pixel = 1 / Math.max(0.05, usePageScale())
  const { text, al } = freeText(props)
  const { region } = textBoxRuling(page.form, preview ?? place)
  // Near the foot of the page the rows that are left count, elsewhere the limit for a box.
  const count = Math.min(region.count, TEXT_BOX_LIMITS.maxLines)
  // During a drag the text wraps at the full width of the place where it would land; at rest it
  // has what the neighbours leave it.
  const slots = { ...region, count, width: preview ? region.width : width }
  const rows = Math.min(count, padTextLineCount(text, slots.fs, slots.width, font))
  const label = text ? inkText('a11y.box', { text: text.replaceAll('\n', ' ') }) : inkText('a11y.boxEmpty')

  // The first letter and every later change come through here. `make` goes along each time,
  // because the first write has no record to take a place from.
  const write = (words: string, al?: LineAlign) => {
    const options = { id: pageId, make: place, ...(al && { al }) }
    const target = targetOn(page)
    // A stored box is written back to the page that its record names, which need not be the one it
    // is shown on.
    const to = box ? { ...target, page: { ...target.page, page: box.read.page } } : target
    const result = planner.boxesAndInk.writeBox(bookId, to, id, words, options)
    // Only an outright refusal is told. Every reason other than a full page is told as a full
    // month.
    if (result?.ok === false) showInfo(inkText(result.refused === 'boxFull' ? 'boxFull' : 'boxMonthFull'))
  }
  const openMenu = (event: MouseEvent) => {
    // The pick comes first, so the menu opens over the box that its entries act on. A draft has no
    // entries of its own to add.
    if (box) pickTextBox(pageKey, id)
    page.openMenu(event, box ? textBoxMenu(page, box) : [])
  }
  // Asked while typing, whether these words may stand. It reads the planner afresh, since the
  // boxes and photos may have changed since this was drawn.
  const fits = (words: string) => {
    const others = textBoxesOn(planner.getState().data, pageId, part, page.days).filter(({ read }) => read.drawn)
    const texts = others.map((other) => freeText({ id: other.id, box: other, place: other.read }))
    // A syllable stands there before it is judged: what it has run into was free.
    const own = { ...freeText(props), text: written.start ?? text }
    const photos = photosOnInsertPage(planner.getState().data, pageId, part)
    return hasRoomFor(page.form, texts, own, words, font, keepOuts(photos))
  }
  // Its whole width shows while it is picked, to be changed, else only what a press means.
  const rooms = picked ? [] : pressedRooms(text, al, slots, beside, font)
  // The right edge of the frame: up to the neighbour while picked, the whole region during a drag.
  const end = region.left + (picked && !preview ? reach : region.width)
  // Picked at 200 with a reach of 300, the frame runs from 190 to 510, a margin of 10 on both
  // sides. Unpicked it shrinks to the rooms that a press would count for, and then ends at the
  // furthest `x1` if that comes first.
  const left = Math.min(picked ? region.left : end, ...rooms.map(({ x0 }) => x0)) - 10
  const right = Math.min(end + 10, picked ? Infinity : Math.max(...rooms.map(({ x1 }) => x1)))
  // Two rows at a pitch of 40 give a height of 90, 5 above and 5 below the text.
  const frame = { x: left, y: slots.top - 5, width: right - left, height: rows * slots.pitch + 10 }
  const look = { '--pixel': `${pixel}px`, '--select': INK_SELECT_COLOUR } as CSSProperties
  // `across` and `down` are shares of the frame, so 1 and 0.5 put a handle at the middle of the
  // right side. Each mode brings its own set of drag handlers.
  const handle = (mode: BoxDragMode, name: string, across: number, down: number, title = name) => (
    <div
      role="button"
      aria-label={name}
      title={title}
      data-text-box-handle={mode}
      style={{ left: frame.x + across * frame.width, top: frame.y + down * frame.height }}
      {...handlers(mode)}
    >
      <svg viewBox="-8 -8 16 16" aria-hidden>
        <path d={GLYPHS[mode]} />
      </svg>
    </div>
  )
  const sizing = `${inkText('bigger')} · ${inkText('smaller')}`
  return (
    <div
      role="group"
      aria-label={label}
      data-text-box={id}
      className={[isTouchForm() && 'touch', (picked || writing) && 'framed', picked && 'picked', preview && 'dragged']
        .filter(Boolean)
        .join(' ')}
      style={look}
    >
      {live && (
        <div
          data-text-box-frame=""
          style={{ ...rectStyle(frame), ...(!preview && { clipPath: edgeOf(frame, pixel) }) }}
          onContextMenu={openMenu}
          {...handlers('move')}
        />
      )}
      <RuledTextField
        value={text}
        onChange={write}
        fieldKey={wboxKey(id)}
        slots={slots}
        max={TEXT_BOX_LIMITS.maxChars}
        interactive={live && (writing || !preview)}
        al={box?.read.al ?? 'l'}
        onAlign={(align) => planner.boxesAndInk.alignBox(bookId, box?.read.page ?? pageId, id, align)}
        fits={fits}
        hitRows={rows}
        beside={beside}
        ellipsis
        label={label}
        onEscape={() => {
          // Editing ends before the pick is set, so the keys then go to the box and no longer to
          // its text. A draft that got no letter has nothing to pick.
          endEdit()
          if (box) pickTextBox(pageKey, id)
        }}
        onContextMenu={openMenu}
      />
      {live && box && handle('move', inkText('boxMove'), 0, 0)}
      {picked && handle('width', inkText('boxSize'), 1, 0.5)}
      {picked && handle('size', sizing, 1, 1, `${sizing} ([ ])`)}
    </div>
  )
}, sameProps)

/**
 * `beside` is worked out anew at each drawing, so it is compared by content. The rest is compared
 * item by item, which relies on both sets of props being written in the same order.
 */
function sameProps({ beside, ...props }: TextBoxProps, { beside: now, ...next }: TextBoxProps): boolean {
  return sameJson(beside, now) && sameItems(Object.values(props), Object.values(next))
}

/** A frame is taken by its edge: the paper inside may be free, or hold the words of others. */
function edgeOf({ width, height }: Rect, pixel: number): string {
  const [out, side, end] = [2 * pixel, 10, 5]
  // For a frame of 200 by 60 and a pixel of 1 the outer path runs from -2, -2 to 202, 62 and the
  // inner one from 10, 5 to 190, 55. By the even-odd rule the inside is a hole, and a clipped part
  // takes no presses.
  const outer = `M${-out} ${-out}H${width + out}V${height + out}H${-out}Z`
  return `path(evenodd, '${outer}M${side} ${end}H${width - side}V${height - end}H${side}Z')`
}

/**
 * Paths around the middle of a box from -8 to 8. The `h0` strokes have no length, so they show as
 * dots only with round or square line ends.
 */
const GLYPHS: Record<BoxDragMode, string> = {
  move: 'M-1.6-3h0M1.6-3h0M-1.6 0h0M1.6 0h0M-1.6 3h0M1.6 3h0',
  width: 'M-4 0H4M-2.2-2L-4.2 0l2 2M2.2-2l2 2l-2 2',
  size: 'M-2.8-2.8L2.8 2.8M-3 0v-3h3M3 0v3H0',
}

/** A press there begins a text of its own. */
function BoxMaker({ page, area, on }: InsertProps & { readonly area: Rect; readonly on: 'squares' | 'beside' }) {
  // `area` only says where a press counts. The text begins at the pressed point, which the draft
  // snaps to the paper.
  return (
    <div
      aria-hidden
      data-box-maker={on}
      style={{ ...rectStyle(area), cursor: 'text' }}
      onMouseDown={(event) => keepFocusPress(event, () => startTextBoxDraft(page, page.pointOf(event)))}
    />
  )
}

/** Lies under the page's own text: any free square is pressed to write there. */
export const GridBoxMaker = ({
  page,
  grid: { x0, y0, cell, cols, rows },
}: InsertProps & { readonly grid: SquaredGrid }) => (
  <BoxMaker page={page} on="squares" area={{ x: x0, y: y0, width: cols * cell, height: rows * cell }} />
)
