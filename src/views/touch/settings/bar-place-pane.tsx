// Where the phone's bars stand, as four small phones to choose from.
import { translate } from '../../../core/texts/translate.ts'
import {
  barAtBottom,
  barAtTop,
  PHONE_BAR_PLACEMENTS,
  type PhoneBarPlacement,
} from '../../../core/touch/bar-placement.ts'
import { setToolBarPlace, useToolBarPlace } from '../../../devices/touch/bar-place.ts'
import { hapticFeedback } from '../../../ui/input/haptics.ts'
import { Group } from '../../../ui/lists/grouped.tsx'

/**
 * Offers the bar placements as a radio group and draws each as a tiny phone computed from the same
 * two questions, `barAtBottom` and `barAtTop`. A tap goes through `choose` to the stored place,
 * and the hook that reads it marks the new choice. The texts are functions, so they are translated
 * when drawn, and `satisfies` makes a placement without texts a type error.
 */
export const barPlaceTexts = {
  default: { title: () => translate('지금처럼'), detail: () => translate('머리 막대 위 · 필통 아래') },
  bottom: { title: () => translate('모두 아래'), detail: () => translate('한 손으로 쓰기 좋아요') },
  top: { title: () => translate('모두 위'), detail: () => translate('머리 막대 · 필통 모두 위') },
  swap: { title: () => translate('바꿈'), detail: () => translate('필통 위 · 머리 막대 아래') },
} satisfies Record<PhoneBarPlacement, unknown>

export function ToolBarPlacePane() {
  const chosen = useToolBarPlace()
  const choose = (place: PhoneBarPlacement) => {
    // Tapping the chosen place again neither ticks nor saves.
    if (place === chosen) return
    hapticFeedback.tick()
    setToolBarPlace(place)
  }
  return (
    <Group>
      <div className="ts-places" role="radiogroup" aria-label={translate('도구 막대 자리')} data-pane="bars">
        {PHONE_BAR_PLACEMENTS.map((place) => {
          const [title, detail] = [barPlaceTexts[place].title(), barPlaceTexts[place].detail()]
          return (
            <button
              key={place}
              type="button"
              role="radio"
              className="qm-ui"
              data-place={place}
              aria-checked={place === chosen}
              aria-label={`${title}, ${detail}`}
              onClick={() => choose(place)}
            >
              <ToolBarPlaceDiagram place={place} />
              <strong>{title}</strong>
              <small>{detail}</small>
            </button>
          )
        })}
      </div>
    </Group>
  )
}

/**
 * In units of the drawing, which is 110 high: the bars stay between 8 and 102, the head bar is 7
 * high, the case 9, and 3 lie between neighbours.
 */
const [TOP, BOTTOM, HEAD, CASE, GAP] = [8, 102, 7, 9, 3]

function ToolBarPlaceDiagram({ place }: { place: PhoneBarPlacement }) {
  // The two flags are about different bars: the first says that the head bar is low, the second
  // that the case is high.
  const [headLow, caseHigh] = [barAtBottom(place), barAtTop(place)]
  const [headRoom, caseRoom] = [HEAD + GAP, CASE + GAP]
  // When both bars are low, the head bar stands above the case: 102 - 7 - 12 = 83, so it ends at
  // 90, and the case starts at 93.
  const headY = headLow ? BOTTOM - HEAD - (caseHigh ? 0 : caseRoom) : TOP
  // When both are high, the case goes below the head bar: 8 + 10 = 18.
  const caseY = caseHigh ? TOP + (headLow ? 0 : headRoom) : BOTTOM - CASE
  // The paper gives way to whichever bars share its edge, plus 1. With the head bar high and the
  // case low it runs from 19 to 89. Each bar takes its room from exactly one end, so the height is
  // 70 in all four combinations.
  const top = TOP + (headLow ? 0 : headRoom) + (caseHigh ? caseRoom : 0) + 1
  const bottom = BOTTOM - (headLow ? headRoom : 0) - (caseHigh ? 0 : caseRoom) - 1
  return (
    <svg width={60} height={110} aria-hidden>
      <rect x={1} y={1} width={58} height={108} rx={10} fill="var(--qm-cell)" stroke="var(--qm-switch-off)" />
      <rect x={8} y={headY} width={44} height={HEAD} rx={3.5} fill="currentColor" />
      <rect x={8} y={caseY} width={44} height={CASE} rx={3.5} fill="none" stroke="currentColor" strokeWidth={1.4} />
      <rect
        x={14}
        y={top}
        width={32}
        height={bottom - top}
        rx={2}
        fill="var(--qm-grouped-bg)"
        stroke="var(--qm-label-3)"
        strokeWidth={0.6}
      />
    </svg>
  )
}
