// The memo page: a blank sheet that faces a day and holds its pads. Those are drawn by whoever lets them be moved; the sheet
// shows them itself only as a picture.

import type { ReactNode } from 'react'
import { padTextArea } from '../../core/art/pad-art.ts'
import type { Rect } from '../../core/base/rect.ts'
import { FONT_STACKS } from '../../core/lettering/fonts.ts'
import { layoutMemoFrame, MEMO_FRAME, memoFrame, memoLabel } from '../../core/pads/desk/memo-page.ts'
import { memoText } from '../../core/pads/desk/memo-texts.ts'
import { DESK_PAD_SIDE, PAD_SIDE, type PadSize } from '../../core/pads/geometry.ts'
import type { PageView } from '../../core/pads/on-page.ts'
import { normalizePad } from '../../core/pads/records.ts'
import { PAPER_INK } from '../../core/page/colours.ts'
import { PAGE_DESIGN_SIZE } from '../../core/page/sizes.ts'
import { rectStyle } from '../../paper/frame/page-drawing.tsx'
import { PageFrame } from '../../paper/frame/page-frame.tsx'
import { PadMarkerInk, PadPenInk } from '../../paper/ink/pad-ink.tsx'
import { PadItem } from '../../paper/pads/desk/pad-item.tsx'
import { usePlannerStore } from '../../store/planner-store.ts'
import { useToday } from '../../ui/state/today.ts'
import { SheetPlace } from './book-page.tsx'
import type { BookBinding } from './book-stage.ts'
import { deskPadsOn } from './memo-layouts.ts'

/**
 * The memo page has the size of a daily page, and all its layout is done in these units. What is
 * measured in window pixels has to be divided by the scale first.
 */
const sheet = { x: 0, y: 0, ...PAGE_DESIGN_SIZE.daily }
/**
 * The figures of MEMO_FRAME are thousandths of the sheet's height.
 */
const [BAND, MARGIN] = [(MEMO_FRAME.band * sheet.height) / 1000, (MEMO_FRAME.margin * sheet.height) / 1000]
/**
 * With a line height of 1.25 the label's line takes 0.425 of the band. Centred and moved down by
 * 0.08, its top comes to 0.3675 of the band.
 */
const LABEL = 0.34 * BAND

interface MemoSheetProps {
  readonly page: PageView
  readonly rect: Rect
  readonly binding?: BookBinding | null
}

interface MemoPageProps extends MemoSheetProps {
  /** Its day, as it is said. */
  readonly spoken: string
  readonly fadeIn?: boolean
  /** A pad is held over it. */
  readonly target?: boolean
  readonly shadow?: boolean
  readonly hidden?: boolean
}

/**
 * Draws the sheet but none of its pads. The empty box laid over it at the same rect marks the
 * place for a held pad and speaks for the page, with the day and the number of pads, since the
 * printed texts below are hidden from screen readers.
 */
export function MemoPage({ page, rect, binding = null, spoken, fadeIn, target, shadow, hidden }: MemoPageProps) {
  // Selects the number and not the list: deskPadsOn builds a new array on each call, which would
  // look like a change after any update of the store.
  const count = usePlannerStore(({ data }) => deskPadsOn(data, page).length)
  // A hidden page keeps its elements and their boxes, so it can come back without being built
  // again.
  return (
    <div className={`tb-memo${fadeIn ? ' fade-in' : ''}`} style={{ visibility: hidden ? 'hidden' : undefined }}>
      {shadow && <div className="qm-paper-shadow tb-memo-shadow" style={rectStyle(rect)} />}
      <SheetPlace side="verso" rect={rect} binding={binding}>
        <MemoPageFace page={page} u={rect.width / sheet.width} hint={count === 0} />
      </SheetPlace>
      <div
        className={`tb-memo-page${target ? ' target' : ''}`}
        data-memo-page=""
        role="img"
        aria-label={memoText('memo.a11y', { d: spoken, n: count })}
        style={rectStyle(rect)}
      />
    </div>
  )
}

interface MemoPictureProps extends MemoSheetProps {
  /**
   * Set as an attribute that is there or missing, for styles to select on; the picture is built
   * either way.
   */
  readonly shown: boolean
  /**
   * Leaves out the pads and also the hint, as an empty picture here does not mean an empty page.
   */
  readonly plain: boolean
  /** The pads are as large as in the window that draws them otherwise. */
  readonly deskSized: boolean
}

/**
 * Lays the pads out in units of the sheet and draws them with their ink as a still image. It is
 * inert, so it takes neither clicks nor focus.
 */
export function MemoPicture({ page, rect, binding = null, shown, plain, deskSized }: MemoPictureProps) {
  const today = useToday()
  // Takes ext alone, which is all that deskPadsOn needs, so that edits elsewhere in the planner
  // don't draw the pads again.
  const ext = usePlannerStore(({ data }) => data.ext)
  const pads = plain ? [] : deskPadsOn({ ext }, page)
  // The frame is that of a whole book in sheet units: the memo page at 0 and the day's page
  // directly to its right.
  const frame = memoFrame({
    layout: 'book',
    axis: 'h',
    kind: 'daily',
    verso: sheet,
    recto: { ...sheet, x: sheet.width },
    memo: true,
  })
  // Turns a desk side in pixels into sheet units by dividing by the scale. On a sheet drawn at
  // half size, a side of 100 pixels becomes 200 units and is seen as 100 again.
  const sideOf = deskSized ? (sz: PadSize) => (DESK_PAD_SIDE[sz] * sheet.width) / rect.width : undefined
  // Without a layout no pads are drawn, though the hint still goes by the pads that exist.
  const placed = layoutMemoFrame(pads, page, today, frame, sideOf)?.pads ?? []
  return (
    <div className="tb-memo-pic" data-memo-picture={JSON.stringify(page)} data-shown={shown ? '' : undefined} inert>
      <SheetPlace side="verso" rect={rect} binding={binding}>
        <MemoPageFace page={page} u={rect.width / sheet.width} hint={!plain && pads.length === 0}>
          {placed.map(({ id, x, y, s, tag }) => {
            // The layout returns places and tags but not what is on a pad, so that is looked up by
            // id. This relies on the layout naming no id that is missing from pads.
            const { sz, look, text, fold, al, tsz } = normalizePad(pads.find((pad) => pad.id === id)!.item)
            const pad = { id, sz, look, text, fold, al, tsz, tag }
            // The ink of an open pad has the full square. A folded one leaves the height given by
            // padTextArea, at the ratio of the laid out side to the pad's own.
            const room = { padId: id, w: s, h: fold ? padTextArea(look, sz, s / PAD_SIDE[sz]).folded : s }
            const ink = (
              <>
                <PadMarkerInk {...room} />
                <PadPenInk {...room} live={false} />
              </>
            )
            return <PadItem key={id} {...pad} side={s} extra={ink} style={{ position: 'absolute', left: x, top: y }} />
          })}
        </MemoPageFace>
      </SheetPlace>
    </div>
  )
}

/** Styles stand on the elements: a picture of the page takes no others along. */
function MemoPageFace({ page, u, hint, children }: { page: PageView; u: number; hint: boolean; children?: ReactNode }) {
  // Shared by the label and the hint. The label's left edge also yields to the window's buttons,
  // whose room is in window pixels and is therefore divided by u.
  const print = { position: 'absolute', right: MARGIN, fontFamily: FONT_STACKS.ui, lineHeight: 1.25 } as const
  return (
    <PageFrame kind="daily">
      <div
        data-memo-label=""
        aria-hidden
        style={{
          ...print,
          // The buttons of the window may stand in that corner.
          left: `max(${MARGIN}px, var(--qm-memo-label-room, 0px) / ${u})`,
          top: (BAND - 1.25 * LABEL) / 2 + 0.08 * BAND,
          fontSize: LABEL,
          fontWeight: 600,
          letterSpacing: 0.02 * LABEL,
          color: PAPER_INK.print,
          opacity: 0.45,
          whiteSpace: 'nowrap',
        }}
      >
        {memoLabel(page, useToday())}
      </div>
      {hint && (
        <div
          className="tb-memo-empty"
          aria-hidden
          style={{
            ...print,
            left: MARGIN,
            top: 0.47 * sheet.height,
            fontSize: 1.05 * LABEL,
            color: PAPER_INK.soft,
            opacity: 0.7,
            textAlign: 'center',
          }}
        >
          {memoText('memo.empty')}
        </div>
      )}
      {children}
    </PageFrame>
  )
}
