// The rail's tools: the day's colour, the highlighters, what else writes on the timetable, and undo.
import { type CSSProperties, useRef } from 'react'
import { memoText } from '../../../core/pads/desk/memo-texts.ts'
import { padText } from '../../../core/pads/texts.ts'
import { hexAlpha, paletteColourName } from '../../../core/page/colours.ts'
import type { Category } from '../../../core/records/types.ts'
import { translate } from '../../../core/texts/translate.ts'
import { markerLabel, markerName } from '../../../core/timetable/marker-texts.ts'
import { markerPickHint, markerToolHint } from '../../../core/timetable/marker-tool-texts.ts'
import { railSizes } from '../../../core/touch/rail-layout.ts'
import { useLongPress } from '../../../paper/gestures/long-press.ts'
import { togglePadDrawer, usePadDrawerTab } from '../../../paper/pads/drawer/drawer-store.ts'
import { ddayPasteEntry, openDDayPaste } from '../../../paper/tools/bar-entries.ts'
import { useDayColor } from '../../../paper/tools/day-colour.ts'
import { useMarkerCatalog } from '../../../store/shared/markers.ts'
import { useShared } from '../../../store/shared/view-state.ts'
import { onFirstNeed } from '../../../ui/first-need.tsx'
import { useLedgerToolsMirror } from '../../../ui/state/ledger-tools.ts'
import { useTimetableMarker } from '../../../ui/state/tool.ts'
import { useScrollEdges } from '../../../ui/lists/scroll-edges.ts'
import { ConceptDot, ERASER_BLUE, EraserArt, HighlighterArt, MarkerIcon } from '../../touch/tool-art.tsx'
import { usePlannerCategories, useToolInHand } from '../../touch/tool-look.ts'
import { offerMarkers, pickTool, takeLongPress } from '../../touch/toolbar-actions.ts'
import { Separator, ToolButton, UndoButtons } from '../tool-button.tsx'
import { useRail } from './context.ts'

/**
 * The import sits inside the function, so loading the rail does not load the ledger's tools with
 * it.
 */
const LedgerToolGroup = onFirstNeed(
  async () => (await import('../../../paper/ledger/tools/tool-group.tsx')).LedgerToolGroup,
)

/**
 * The kind of page decides what is offered. A monthly page leaves just undo and redo, a weekly one
 * adds the D-day button, and on a daily one the ledger's tools may take the place of the pens.
 */
export function RailTools() {
  const { anchorAt } = useRail()
  const kind = useShared((shared) => shared.kind)
  // Comparing with true also covers a missing mirror. The kind is checked as well, so a mirror
  // that still says shown does not bring the ledger's tools to a weekly page.
  const ledger = useLedgerToolsMirror()?.shown === true && kind === 'daily'
  const dday = ddayPasteEntry()
  return (
    <div className="tb-section" role="group" aria-label={translate('도구')} data-tour="tools.case">
      {kind !== 'monthly' && (
        <>
          <DayColourButton />
          {kind === 'weekly' && (
            <ToolButton
              label={dday.label}
              title={`${dday.label} — ${dday.hint}`}
              aria-description={dday.hint}
              aria-haspopup="dialog"
              glyph="flagFill"
              caption={dday.title}
              onClick={(event) => openDDayPaste(anchorAt(event.currentTarget))}
            />
          )}
          <Separator />
          {ledger ? <LedgerTools /> : <PenStack />}
          <Separator />
          <DecorateButton />
        </>
      )}
      <UndoButtons redo />
    </div>
  )
}

/**
 * The drawer counts as open whichever tab it shows; null means that it is closed.
 */
function DecorateButton() {
  const open = usePadDrawerTab() !== null
  return (
    <ToolButton
      label={padText('touch.decorate')}
      caption={padText('touch.decorate')}
      glyph="noteText"
      aria-description={memoText('menu.hintPad')}
      aria-haspopup="dialog"
      aria-expanded={open}
      data-tour="tools.decorate"
      on={open}
      onClick={togglePadDrawer}
    />
  )
}

/**
 * Opens the 'concept' popover beside the rail; the dot and the label show the current colour even
 * while the button is disabled.
 */
function DayColourButton() {
  const { open } = useRail()
  const { title, current, disabled } = useDayColor()
  const name = paletteColourName(current)
  return (
    <ToolButton
      label={`${title}: ${name}`}
      title={`${title} — ${name}`}
      aria-haspopup="dialog"
      disabled={disabled}
      onClick={(event) => open('concept', event.currentTarget)}
    >
      <ConceptDot concept={current} size={22} />
    </ToolButton>
  )
}

/** As high as the pens whose place they take: the rail keeps its size. */
function LedgerTools() {
  const { compact, pensViewport } = useRail().rail
  const { pen, gap, item } = railSizes(compact)
  const pens = usePlannerCategories().length
  // Adds up what PenStack takes: the pens, one gap for the separator, and three items for eraser,
  // writing and marker. Five pens of 30 with a gap of 8 and items of 40 make 150 + 8 + 120 = 278.
  // Where the pens scroll, their viewport counts instead of their full height. A button added to
  // PenStack has to be added here too.
  return (
    <div className="tb-ledger" style={{ height: (pensViewport ?? pens * pen) + gap + 3 * item }}>
      <LedgerToolGroup variant="rail" axis="v" />
    </div>
  )
}

/**
 * The cast is needed because CSSProperties does not know custom properties.
 */
const glowOf = (colour: string) => ({ '--tool-glow': hexAlpha(colour, 0.9) }) as CSSProperties

/**
 * Pens, eraser, writing and marker form one radio group, although they are lit in two ways: a pen
 * by its id, the other three by the word of the tool in hand.
 */
function PenStack() {
  const { rail, side } = useRail()
  const { word: tool, pen: inHand } = useToolInHand()
  const edges = useScrollEdges('y')
  // What eraser and writing have in common. The marker button does without it, because its second
  // press does something else.
  const picks = (word: 'eraser' | 'note') => ({
    role: 'radio',
    on: tool === word,
    onClick: () => pickTool(word),
  })
  // When the pens have a viewport height, the list gets the scroll ref, a class and a fixed
  // height. That spread replaces className rather than adding to it, which is why tb-pens is
  // repeated there. With null the list is as high as its pens.
  return (
    <div className="tb-section" role="radiogroup" aria-label={translate('형광펜 · 지우개 · 글씨 · 밥')}>
      <div
        className="tb-pens"
        data-tour="tools.pens"
        {...(rail.pensViewport !== null && {
          ref: edges,
          className: 'tb-pens qm-scroll-y',
          style: { height: rail.pensViewport },
        })}
      >
        {usePlannerCategories().map((pen) => (
          <RailPen key={pen.id} pen={pen} on={pen.id === inHand} />
        ))}
      </div>
      <Separator />
      <ToolButton
        className="tb-rb tb-pen tb-eraser"
        label={translate('지우개')}
        title={translate('지우개 (E) — 칠한 칸 · 글씨 · 밥시간을 지워요')}
        caption={translate('지우개')}
        style={glowOf(ERASER_BLUE)}
        {...picks('eraser')}
      >
        <EraserArt mirrored={side === 'left'} />
      </ToolButton>
      <ToolButton
        label={translate('글씨')}
        title={translate('글씨 — 타임테이블 칸을 누르거나 끌어서 글씨를 써요')}
        glyph="pencilLine"
        caption={translate('글씨')}
        {...picks('note')}
      />
      <MarkerButton on={tool === 'meal'} />
    </div>
  )
}

/**
 * A click takes up the pen, and a long press or right click opens the pen popover for changing
 * names and colours.
 */
function RailPen({ pen: { id, name, hex }, on }: { pen: Category; on: boolean }) {
  const { rail, side, open } = useRail()
  const button = useRef<HTMLButtonElement>(null)
  const longPress = useLongPress(
    ({ pointerType }) => {
      // As with the planner button, the mouse is left out of this step.
      if (pointerType !== 'mouse') takeLongPress()
      open('pen', button.current!)
    },
    { rightClick: true },
  )
  // A compact rail shows no caption, but the name stays in label and title. Clicking the pen
  // already in hand does nothing, so it is neither picked again nor put down.
  return (
    <ToolButton
      ref={button}
      role="radio"
      className="tb-rb tb-pen"
      label={translate('{name} 형광펜', { name })}
      title={translate('{name} 형광펜 — 타임테이블을 칠해요 · 길게 누르기: 형광펜 이름 · 색 바꾸기', { name })}
      caption={rail.compact ? undefined : name}
      data-pen-id={id}
      data-tour-pen
      on={on}
      style={glowOf(hex)}
      onClick={() => on || pickTool({ pen: id })}
      {...longPress}
    >
      <HighlighterArt color={hex} mirrored={side === 'left'} />
    </ToolButton>
  )
}

/** Pressed once more it offers all markers. */
function MarkerButton({ on }: { on: boolean }) {
  const { side } = useRail()
  const marker = useTimetableMarker()
  const catalog = useMarkerCatalog()
  // Places the offer 4 px from the button, towards the paper: on a left rail with the button's
  // right edge at 60, x is 64; on a right rail with its left edge at 1000, x is 996. Unlike
  // anchorAt, this measures from the button and not from the rail.
  const offer = (button: Element) => {
    const { left, right, top } = button.getBoundingClientRect()
    void offerMarkers({ x: side === 'left' ? right + 4 : left - 4, y: top })
  }
  // Label, caption and icon show the chosen marker even while another tool is in hand. The tool's
  // word is 'meal' whichever marker is chosen, so the first click picks that word and only a click
  // on the lit button offers the markers.
  return (
    <ToolButton
      role="radio"
      label={markerLabel(catalog, marker)}
      title={`${markerToolHint(catalog, marker)} · ${markerPickHint()}`}
      caption={markerName(catalog, marker)}
      data-marker-tool={marker}
      on={on}
      onClick={(event) => (on ? offer(event.currentTarget) : pickTool('meal'))}
    >
      <MarkerIcon marker={marker} font={15} />
    </ToolButton>
  )
}
