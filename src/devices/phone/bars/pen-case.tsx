// The phone's tools for the timetable: highlighters and the eraser stand in their case, beside the text tool and the markers.
import { type CSSProperties, type MouseEvent, type ReactNode, useEffect, useRef, useState } from 'react'
import { createPortal } from 'react-dom'
import type { Rect } from '../../../core/base/rect.ts'
import { padText } from '../../../core/pads/texts.ts'
import { hexWithAlpha } from '../../../core/page/colours.ts'
import { PAGE_DESIGN_SIZE } from '../../../core/page/sizes.ts'
import type { Category } from '../../../core/records/types.ts'
import { translate, translateInContext } from '../../../core/texts/translate.ts'
import { visibleMarkers } from '../../../core/timetable/marker-catalog.ts'
import { markerLabel, markerName } from '../../../core/timetable/marker-texts.ts'
import { penCaseSlotLayout } from '../../../core/touch/phone-bars.ts'
import { rectStyle } from '../../../paper/frame/page-drawing.tsx'
import { useLongPress } from '../../../paper/gestures/long-press.ts'
import { PEN_ART } from '../../../paper/pens/tool-art.tsx'
import { rectOf } from '../../../paper/tools/open-date-menu.ts'
import { useMarkerCatalog } from '../../../store/shared/markers.ts'
import { onFirstNeed } from '../../../ui/first-need.tsx'
import { Icon } from '../../../ui/icons/icon.tsx'
import { hapticFeedback } from '../../../ui/input/haptics.ts'
import { prefersReducedMotion } from '../../../ui/input/motion.ts'
import { LAYERS } from '../../../ui/look/layers.ts'
import { overlayPlace } from '../../../ui/overlays/floating.tsx'
import { TouchMenu, type TouchMenuRow } from '../../../ui/overlays/touch-menu.tsx'
import { useLedgerToolsMirror } from '../../../ui/state/ledger-tools.ts'
import { pickTimetableMarker, useTimetableMarker } from '../../../ui/state/tool.ts'
import { decorateEntry } from '../../touch/decorate/opening.ts'
import { useScrollEdges } from '../../../ui/lists/scroll-edges.ts'
import { ERASER_BLUE, EraserArt, HighlighterArt, MarkerIcon } from '../../touch/tool-art.tsx'
import { usePlannerCategories, useToolInHand } from '../../touch/tool-look.ts'
import { openPenSettings, PEN_SETTINGS_ENTRY, pickTool, takeLongPress } from '../../touch/toolbar-actions.ts'
import { activePaperCamera } from '../camera/paper-camera.ts'
import { PenTag, toolHint } from './pen-tag.tsx'
import { openSheet } from '../../../ui/state/phone-ui.ts'
import './pen-case.css'

/**
 * The ledger's tools are imported when first needed, so a phone that stays with the timetable does
 * not load them with the pen case.
 */
const LedgerToolGroup = onFirstNeed(
  async () => (await import('../../../paper/ledger/tools/tool-group.tsx')).LedgerToolGroup,
)

interface PhonePensProps {
  /**
   * Where the case stands, used as a fixed position on the screen. Its width also decides how the
   * tools are laid out.
   */
  readonly at: Rect
  /** It stands at the side of a lying phone. */
  readonly side: boolean
  /** It is above the page. */
  readonly up: boolean
  /** The page has no timetable at all. The cover takes pads and stickers all the same. */
  readonly off: boolean
  /**
   * While this is set the whole case is inert: it can still be seen, but takes no press and no
   * focus.
   */
  readonly leaving: boolean
}

/**
 * Shows one of two sets in the same case: the ledger's tools while their mirror says they are
 * shown, else highlighters, eraser, text and marker. The timetable's tools all go through `pick`,
 * which keeps the tag and the camera in step with them.
 */
export function PhonePens({ at, side, up, off, leaving }: PhonePensProps) {
  const pens = usePlannerCategories()
  const ledgerTools = useLedgerToolsMirror()
  const ledger = ledgerTools?.shown === true
  // True while the ledger's tool in hand is a category. The effect below hangs on this flag alone,
  // so changing from one category to another does not move the camera again.
  const takesCategory = ledger && ledgerTools.tool?.kind === 'cat'
  useEffect(() => {
    const camera = activePaperCamera()
    // In the other views the camera stays where it is.
    if (!takesCategory || camera?.view !== 'write') return
    // It is filed in a column that may lie beyond the side of the screen.
    const focus = { ...camera.aims.centreFocus(camera.stage.pose), designX: PAGE_DESIGN_SIZE.daily.width }
    // The focus keeps the present centre except for its x, which is set to the full width of the
    // daily page, so the view moves towards the right edge.
    camera.go('write', { focus, haptic: false })
  }, [takesCategory])
  // The slot's width is handed to the styles as `--slot`. `separate` says whether text and marker
  // get a chip each or must share one.
  const { slot, separate } = penCaseSlotLayout(at.width, pens.length)
  // Counts picks instead of keeping the tool, so that picking the same tool twice still changes
  // the number and brings the tag's hint back.
  const [picks, countPick] = useState(0)
  // The tool is taken first, then the camera goes to the hours if it is not there yet, since these
  // tools work on the timetable. Without an active camera the tool is taken all the same.
  const pick = (choice: Parameters<typeof pickTool>[0]) => {
    pickTool(choice)
    countPick(picks + 1)
    const camera = activePaperCamera()
    if (camera && camera.view !== 'time') camera.go('time', { haptic: false })
  }
  // Turns the flags that are set into class names. `up` is dropped at the side: with side, up and
  // off all true the result is "side off".
  const looks = Object.entries({ side, up: up && !side, off, leaving }).flatMap(([name, on]) => (on ? [name] : []))
  // The tag speaks of the timetable's tools, so it is left out with the ledger's. It is made once
  // and placed outside the case when upright, inside it at the side.
  const tag = !ledger && <PenTag picks={picks} />
  return (
    <div
      className={`ph-case-wrap ${looks.join(' ')}`}
      inert={leaving}
      style={{ ...rectStyle(at), position: 'fixed', '--slot': `${slot}px` } as CSSProperties}
    >
      {!side && tag}
      <div
        className="ph-case touch-glass"
        role="toolbar"
        aria-label={translate('필통')}
        aria-orientation={side ? 'vertical' : 'horizontal'}
        data-tour="tools.case"
      >
        {side && tag}
        {ledger ? (
          <>
            <LedgerToolGroup variant="tray" axis={side ? 'v' : 'h'} />
            <i className="ph-case-div" />
            <DecorateChip />
          </>
        ) : (
          <>
            <fieldset className="ph-case-pens-group" role="presentation" disabled={off}>
              <Highlighters pens={pens} side={side} pick={pick} />
            </fieldset>
            <i className="ph-case-div" />
            <OtherTools side={side} separate={separate || side} off={off} pick={pick} />
          </>
        )}
      </div>
    </div>
  )
}

interface ToolsProps {
  readonly side: boolean
  readonly pick: typeof pickTool
}

/**
 * The row of pens scrolls along the case, and the pen in hand is brought into view whenever it
 * changes, the case turns, or the number of pens changes.
 */
function Highlighters({ pens, side, pick }: ToolsProps & { pens: readonly Category[] }) {
  const { pen: inHand } = useToolInHand()
  const markEdges = useScrollEdges(side ? 'y' : 'x')
  // False until the effect has run once, so the first scroll jumps into place. Later ones glide,
  // unless reduced motion is preferred.
  const shownBefore = useRef(false)
  useEffect(() => {
    const behavior = shownBefore.current && !prefersReducedMotion() ? 'smooth' : 'instant'
    // With the eraser or another tool in hand no pen is pressed, so nothing is found and the row
    // stays as it is.
    document
      .querySelector('.ph-pen.hl[aria-pressed="true"]')
      ?.scrollIntoView({ block: 'nearest', inline: 'nearest', behavior })
    shownBefore.current = true
  }, [inHand, side, pens.length])
  return (
    <div ref={markEdges} className={`ph-case-pens qm-scroll-${side ? 'y' : 'x'}`} data-tour="tools.pens">
      {pens.map((pen) => (
        <Highlighter key={pen.id} pen={pen} side={side} inHand={pen.id === inHand} pick={pick} />
      ))}
    </div>
  )
}

/** Where a held pen hangs while its menu is open: out of the case, but in its row at the side. */
function liftedPen({ x, y, width, height }: Rect, side: boolean): Rect {
  // The art's measures are those of a lying pen, so an upright one swaps them.
  const size = side ? PEN_ART : { width: PEN_ART.height, height: PEN_ART.width }
  const rise = side ? 0 : 30
  // Centres the art on the button and then lifts it. A button at x 100, 44 wide, with art 20 wide
  // gives x 112; its y is the centred one less 30, or unchanged at the side.
  return { x: x + (width - size.width) / 2, y: y + (height - size.height) / 2 - rise, ...size }
}

/**
 * A press takes the pen; a long press or a right click opens its menu. While that is open, a copy
 * of the pen is drawn over everything by a portal, since the scrolling row would cut off one
 * lifted out of it.
 */
function Highlighter({ pen, side, inHand, pick }: ToolsProps & { pen: Category; inHand: boolean }) {
  const button = useRef<HTMLButtonElement>(null)
  // Both the place of the lifted pen and the sign that its menu is open; null closes both at once.
  const [held, setHeld] = useState<Rect | null>(null)
  const hold = useLongPress(
    () => {
      takeLongPress()
      // Measured at the moment of the hold, as the row may have scrolled since it was drawn.
      setHeld(liftedPen(rectOf(button.current!), side))
    },
    { rightClick: true },
  )
  // A pen that does not count gets a further remark in its spoken label, because its colour alone
  // does not tell that.
  const name = translate('{name} 형광펜', { name: pen.name })
  return (
    <>
      <button
        ref={button}
        type="button"
        className={`qm-ui ph-pen hl ${held ? 'held' : ''}`}
        aria-label={pen.counts ? name : `${name}, ${translate('TOTAL TIME 에 넣지 않음')}`}
        aria-pressed={inHand}
        data-tour-pen
        style={{ '--shine': hexWithAlpha(pen.hex, 0.9) } as CSSProperties}
        {...hold}
        onClick={() => pick({ pen: pen.id })}
      >
        <HighlighterArt color={pen.hex} upright={!side} />
      </button>
      {held && (
        <>
          {createPortal(
            <div className="ph-pen-held" style={{ ...rectStyle(held), position: 'fixed', zIndex: LAYERS.modal + 1 }}>
              <HighlighterArt color={pen.hex} upright={!side} />
            </div>,
            overlayPlace(),
          )}
          <TouchMenu
            anchor={{ ...held, above: true }}
            label={translate('형광펜')}
            dim
            rows={[{ kind: 'item', id: 'edit', label: PEN_SETTINGS_ENTRY.label(), icon: PEN_SETTINGS_ENTRY.glyph }]}
            onPick={openPenSettings}
            onClose={() => setHeld(null)}
          />
        </>
      )}
    </>
  )
}

/** No marker has a blank in its key. */
const DECORATE_ROW = 'decorate row'

/**
 * Never shown as on, since it opens a sheet and leaves the tool in hand as it was. It stands
 * beside the ledger's tools, beside separate chips, and in place of the shared chip on a page
 * without a timetable.
 */
const DecorateChip = () => (
  <Chip
    label={padText('touch.decorate')}
    on={false}
    caption={translateInContext('chip', '꾸미기')}
    onClick={() => openSheet('decorate')}
  >
    <Icon name="noteText" font={14} />
  </Chip>
)

/** What a screen reader adds to the one button of text and marker. */
const chosenWords: Partial<Record<string, () => string>> = {
  // The keys matter as much as the words: the shared chip lights up when the tool's word is one of
  // them. A further key here would light it for that tool too.
  note: () => translate(', 글씨 고름'),
  meal: () => translate(', 밥시간 고름'),
}

/**
 * The eraser, then text and marker in one of three forms: a chip each if there is room, only the
 * decorate chip if the page has no timetable, or one shared chip whose menu holds both tools and
 * decorating.
 */
function OtherTools({ side, separate, off, pick }: ToolsProps & { separate: boolean; off: boolean }) {
  // Without a word the empty string matches no tool below, so no button is shown as pressed.
  const tool = useToolInHand().word ?? ''
  const marker = useTimetableMarker()
  const catalog = useMarkerCatalog()
  // The rectangle the menu hangs from; null means that it is closed.
  const [anchor, setAnchor] = useState<Rect | null>(null)
  // Uses the button that carries the handler, not the icon or caption that was actually pressed,
  // so the menu is anchored to the whole chip.
  const openMenu = ({ currentTarget }: MouseEvent) => setAnchor(rectOf(currentTarget))
  const [note, both] = [translate('글씨'), translate('글씨 · 밥시간')]
  // Two icons share one chip when the tools are not separate, so they are drawn smaller.
  const font = separate ? 14 : 12
  const noteIcon = <Icon name="pencilLine" font={font} />
  const markerIcon = <MarkerIcon marker={marker} font={font} />

  // A marker is ticked only while the marker tool is in hand; otherwise the one kept for the next
  // use is not shown as chosen. Separate chips use the marker's name, the joined menu its label.
  const rows = visibleMarkers(catalog).map(({ key }): TouchMenuRow<string> => ({
    kind: 'item',
    id: key,
    label: (separate ? markerName : markerLabel)(catalog, key),
    art: <MarkerIcon marker={key} />,
    checked: tool === 'meal' && key === marker,
  }))
  // No marker has an empty key.
  if (!separate) rows.unshift({ kind: 'item', id: '', label: note, icon: 'pencilLine', checked: tool === 'note' })
  const { label, glyph } = decorateEntry()
  // Separate chips have a decorate chip beside them, so only the joined menu needs this row.
  if (!separate) rows.push({ kind: 'band' }, { kind: 'item', id: DECORATE_ROW, label, icon: glyph })
  const choose = (key: string) => {
    // Tested before anything else, or this row would be taken for a marker's key.
    if (key === DECORATE_ROW) return openSheet('decorate')
    // The marker is set before the tool is taken. The text row has an empty key, so it skips this
    // step and picks the note tool below.
    if (key) pickTimetableMarker(key)
    pick(key ? 'meal' : 'note')
  }
  return (
    <div className="ph-case-tools">
      <button
        type="button"
        className="qm-ui ph-pen eraser"
        aria-label={translate('지우개')}
        aria-pressed={tool === 'eraser'}
        disabled={off}
        style={{ '--shine': ERASER_BLUE } as CSSProperties}
        onClick={() => pick('eraser')}
      >
        <EraserArt upright={!side} />
      </button>
      {separate ? (
        <>
          <Chip
            label={`${note} — ${toolHint('note')}`}
            on={tool === 'note'}
            caption={note}
            disabled={off}
            onClick={() => pick('note')}
          >
            {noteIcon}
          </Chip>
          <Chip
            label={`${markerLabel(catalog, marker)} — ${toolHint('meal')}`}
            on={tool === 'meal'}
            caption={markerName(catalog, marker)}
            disabled={off}
            onClick={(event) => {
              // The first press takes the marker tool with the marker last chosen. Only a press
              // while it is already in hand opens the menu to change the marker.
              if (tool !== 'meal') return pick('meal')
              hapticFeedback.tap()
              openMenu(event)
            }}
          >
            {markerIcon}
          </Chip>
          <DecorateChip />
        </>
      ) : off ? (
        <DecorateChip />
      ) : (
        <Chip
          label={both + (chosenWords[tool]?.() ?? '')}
          on={tool in chosenWords}
          caption={translate('더 보기')}
          onClick={openMenu}
        >
          <i style={{ opacity: tool === 'meal' ? 0.45 : 1 }}>{noteIcon}</i>
          <i style={{ opacity: tool === 'note' ? 0.45 : 1 }}>{markerIcon}</i>
        </Chip>
      )}
      {anchor && (
        <TouchMenu
          anchor={{ ...anchor, above: true }}
          label={separate ? translate('타임테이블 표시') : both}
          width={separate ? 170 : 200}
          rows={rows}
          onPick={choose}
          onClose={() => setAnchor(null)}
        />
      )}
    </div>
  )
}

interface ChipProps {
  /**
   * Read out instead of the chip's contents, so it can say more than the short caption that is
   * seen.
   */
  readonly label: string
  readonly on: boolean
  readonly caption: string
  readonly disabled?: boolean
  /**
   * Hands on the event, from which a menu takes the chip's place on the screen.
   */
  readonly onClick: (event: MouseEvent) => void
  readonly children: ReactNode
}

/**
 * The icon and caption stacked in one toggle button. `on` sets both the look and the pressed state
 * that is read out, so the two cannot differ.
 */
const Chip = ({ label, on, caption, disabled, onClick, children }: ChipProps) => (
  <button
    type="button"
    className={`qm-ui touch-button ph-tool-chip ${on ? 'on' : ''}`}
    aria-label={label}
    aria-pressed={on}
    disabled={disabled}
    onClick={onClick}
  >
    <span>{children}</span>
    <span className="touch-caption">{caption}</span>
  </button>
)
