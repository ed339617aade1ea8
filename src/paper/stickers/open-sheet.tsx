// An open sheet, from which stickers are taken.
import type { ReactNode } from 'react'
import { padText } from '../../core/pads/texts.ts'
import { pickKoEn, sheetUse, stickerName } from '../../core/stickers/book.ts'
import { STICKER_SHEET_SIZE, STICKER_SIZES, type StickerSheet, type StickerSizeId } from '../../core/stickers/sheets.ts'
import { stickerText } from '../../core/stickers/texts.ts'
import { stickerSize } from '../../store/stickers/book.ts'
import { KitIcon } from '../../ui/icons/icon.tsx'
import { Radios } from '../../ui/controls/radios.tsx'
import { useStickerDrawing } from '../pads/art/kept-drawings.ts'
import { StickerArt } from '../pads/art/sticker-art.tsx'
import { useBookHost, useStickerCounts } from './host.ts'
import { sheetHeight, SheetShine, StickerBookSheet } from './sheet-art.tsx'

/**
 * `onClose` is the caller's, because the sheet does not know what holds it. `mouse` only selects
 * the wording of the hint, and `head` is put before the title.
 */
interface OpenSheetProps {
  readonly sheet: StickerSheet
  readonly width: number
  readonly onClose: () => void
  readonly mouse?: boolean
  /** With the choice of the size. */
  readonly foot?: boolean
  readonly head?: ReactNode
}

/**
 * The art is three layers in one box: the backing, the cells to take stickers from, and the shine
 * over both. The backing gets no accent here, so it shows the cuts and the cells draw the stickers
 * themselves. All three derive their scale from the same `width`; if one differed, stickers would
 * no longer lie in their cuts.
 */
export function OpenSheet({ sheet, width, onClose, mouse = false, foot = true, head }: OpenSheetProps) {
  // The counts come from the planner's data, so a badge follows what is in the planner, and goes
  // down again when a sticker is removed.
  const counts = useStickerCounts()
  const close = stickerText('close')
  return (
    <div className="sb-sheet" style={{ width }} data-sticker-sheet={sheet.id}>
      <header>
        {head}
        <strong>{pickKoEn(sheet.title)}</strong>
        <i className={`sb-finish ${sheet.finish}`}>{stickerText(`finish.${sheet.finish}`)}</i>
        <button type="button" className="qm-ui sb-close" aria-label={close} title={`${close} (Esc)`} onClick={onClose}>
          <KitIcon name="xmark" size={10} />
        </button>
        <span>{stickerText('sheet.used', sheetUse(sheet, counts))}</span>
      </header>
      <div className="sb-art" style={{ height: sheetHeight(width) }}>
        <StickerBookSheet sheet={sheet} width={width} />
        {sheet.stickers.map((place, index) => (
          <SheetCell
            key={index}
            place={place}
            finish={sheet.finish}
            unit={width / STICKER_SHEET_SIZE.width}
            used={counts.get(place.ref) ?? 0}
          />
        ))}
        <SheetShine sheet={sheet} width={width} />
      </div>
      {foot && <StickerSizeRadio />}
      <p className="sb-hint">{stickerText(mouse ? 'sheet.hint.mouse' : 'sheet.hint')}</p>
    </div>
  )
}

interface SheetCellProps {
  readonly place: StickerSheet['stickers'][number]
  readonly finish: StickerSheet['finish']
  /** Pixels for a unit of the sheet. */
  readonly unit: number
  /**
   * Zero for a sticker not in use, which then has neither the `used` class nor a badge.
   */
  readonly used: number
}

/**
 * A place gives the middle of a sticker in sheet units, whereas CSS wants the corner in pixels.
 * With a unit of 0.5, x at 200 and a drawing 180 wide at scale 1, the width is 90 and left is 100
 * - 45 = 55. Turning happens about the middle, so it does not shift the place. The badge is turned
 * back by the same angle and stays upright: 8 degrees and -8 cancel out.
 */
function SheetCell({ place: { ref, x, y, s, rot }, finish, unit, used }: SheetCellProps) {
  const { Cell, accent } = useBookHost()
  const drawing = useStickerDrawing(ref, accent)
  // Both the place's own scale and the pixel unit enter here, just as in the scale given to
  // `StickerArt`, so the pressable box matches the picture.
  const [width, height] = [drawing.w * s * unit, drawing.h * s * unit]
  return (
    <Cell
      k={ref}
      s={STICKER_SIZES[stickerSize.use()]}
      finish={finish}
      name={stickerName(ref)}
      className={used ? 'sb-cell used' : 'sb-cell'}
      style={{ left: x * unit - width / 2, top: y * unit - height / 2, width, height, rotate: `${rot}deg` }}
    >
      <StickerArt k={ref} scale={s * unit} accent={accent} />
      {used > 0 && (
        <b className="sb-badge" title={stickerText('sticker.used', { n: used })} style={{ rotate: `${-rot}deg` }}>
          {used}
        </b>
      )}
    </Cell>
  )
}

/**
 * The order of the keys in `STICKER_SIZES` is the order of the buttons.
 */
const SIZE_IDS = Object.keys(STICKER_SIZES) as StickerSizeId[]

/**
 * Writes to the shared setting, which the sheet cells and the loose stickers read as well, so a
 * new choice applies to whatever is taken next, and stickers already placed are not touched here.
 */
export const StickerSizeRadio = () => (
  <Radios
    className="sb-segments"
    label={padText('menu.size')}
    options={SIZE_IDS}
    value={stickerSize.use()}
    onPick={(id) => stickerSize.set(id)}
    draw={(id) => stickerText(`size.${id}`)}
  />
)
