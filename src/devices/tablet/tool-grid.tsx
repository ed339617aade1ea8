// All tools and the day's colours in one panel, for a tablet too narrow for its rail.
import type { CSSProperties, ReactNode } from 'react'
import { CATEGORY_PALETTE, paletteColourName } from '../../core/page/colours.ts'
import type { Category } from '../../core/records/types.ts'
import { translate } from '../../core/texts/translate.ts'
import { markerLabel, markerName } from '../../core/timetable/marker-texts.ts'
import { useLongPress } from '../../paper/gestures/long-press.ts'
import { setDayColor, useDayColor } from '../../paper/tools/day-colour.ts'
import { useMarkerCatalog } from '../../store/shared/markers.ts'
import { Icon } from '../../ui/icons/icon.tsx'
import { hapticFeedback } from '../../ui/input/haptics.ts'
import { useTimetableMarker } from '../../ui/state/tool.ts'
import { EraserArt, HighlighterArt, MarkerIcon } from '../touch/tool-art.tsx'
import { usePlannerCategories, useToolInHand } from '../touch/tool-look.ts'
import { CHOICE_SEEN_MS, highlighterPickHold, offerMarkers, pickTool } from '../touch/toolbar-actions.ts'
import { type ButtonProps, ToolButton } from './tool-button.tsx'

/**
 * The squares form one radio group: a highlighter is on when its id equals the pen in hand, the
 * others when their word equals the tool. Picking a tool ends in `onDone`, after a delay; the
 * colours below it do not call it.
 */
export function ToolGrid({ onDone }: { onDone: () => void }) {
  const { word: tool, pen: inHand } = useToolInHand()
  const marker = useTimetableMarker()
  const catalog = useMarkerCatalog()
  // The wait lets the new choice be seen before `onDone` runs. Each tap starts a timer of its own,
  // so `onDone` must bear being called twice after two quick taps.
  const closeSoon = () => void setTimeout(onDone, CHOICE_SEEN_MS)
  // Makes the props that tie a square to one tool. They are spread into the square, so a later
  // spread can still replace `onClick`, as the marker square does.
  const picks = (word: 'eraser' | 'note' | 'meal') => ({
    on: tool === word,
    onClick() {
      pickTool(word)
      closeSoon()
    },
  })
  // Takes the place of the plain pick once `meal` is in hand: the first tap takes the tool, the
  // next one offers the markers at the button's top left corner. `onDone` follows only if the
  // offer resolves to something truthy; otherwise the panel stays as it is.
  const offer = async (button: Element) => {
    const { left, top } = button.getBoundingClientRect()
    if (await offerMarkers({ x: left, y: top })) closeSoon()
  }
  return (
    <div className="tb-toolgrid">
      <div className="tb-squares" role="radiogroup" aria-label={translate('도구')}>
        {usePlannerCategories().map((pen) => (
          <HighlighterButton key={pen.id} pen={pen} on={pen.id === inHand} onDone={onDone} />
        ))}
        <Square label={translate('지우개')} art={<EraserArt />} {...picks('eraser')} />
        <Square
          label={translate('글씨')}
          art={<Icon name="pencilLine" font={19} weight="semibold" />}
          {...picks('note')}
        />
        <Square
          label={markerLabel(catalog, marker)}
          caption={markerName(catalog, marker)}
          art={<MarkerIcon marker={marker} font={18} />}
          {...picks('meal')}
          {...(tool === 'meal' && { onClick: ({ currentTarget }) => void offer(currentTarget) })}
        />
      </div>
      <ColourRow />
    </div>
  )
}

/**
 * The caption is the label unless the caller gives one, because `button` is spread after it. The
 * role `radio` is what makes ToolButton turn `on` into `aria-checked`.
 */
const Square = ({ art, ...button }: ButtonProps & { art: ReactNode }) => (
  <ToolButton role="radio" className="tb-square" caption={button.label} {...button}>
    <span className="tb-square-art">{art}</span>
  </ToolButton>
)

function HighlighterButton({ pen: { id, name, hex }, on, onDone }: { pen: Category; on: boolean; onDone: () => void }) {
  // Gets the bare `onDone` instead of `closeSoon`, so when to call it is up to
  // `highlighterPickHold`. `pick` answers a click; `hold` answers a long press or a right click.
  const { pick, hold } = highlighterPickHold(id, onDone)
  return (
    <Square
      label={translate('{name} 형광펜', { name })}
      caption={name}
      aria-description={translate('길게 누르면 형광펜 설정')}
      data-pen-id={id}
      data-tour-pen
      art={<HighlighterArt color={hex} />}
      on={on}
      onClick={pick}
      {...useLongPress(hold, { rightClick: true })}
    />
  )
}

/**
 * The hook runs before the early return, as hooks must run in the same order at each render. A tap
 * sets the colour and leaves the panel open, so several can be tried in a row.
 */
function ColourRow() {
  const colour = useDayColor()
  if (colour.disabled) return null
  return (
    <div className="tb-colours" role="radiogroup" aria-label={colour.title}>
      <span aria-hidden>{colour.title}</span>
      {CATEGORY_PALETTE.map(({ id, accent }) => (
        <button
          key={id}
          type="button"
          role="radio"
          className="qm-ui"
          aria-label={paletteColourName(id)}
          aria-checked={id === colour.current}
          style={{ '--dot': accent } as CSSProperties}
          onClick={() => {
            // Felt at each tap, also on the colour that is already chosen.
            hapticFeedback.tick()
            setDayColor(colour, id)
          }}
        />
      ))}
    </div>
  )
}
