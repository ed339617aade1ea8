// Entries that the bars, rails and menus of the touch forms share.
import type { DayKey } from '../../core/records/types.ts'
import { translate } from '../../core/texts/translate.ts'
import { todayKey } from '../../store/nav/moves.ts'
import type { IconName } from '../../ui/icons/icon.tsx'
import { hapticFeedback } from '../../ui/input/haptics.ts'
import { type Anchor, overlayStore } from '../../ui/state/overlay-requests.ts'

export const ddayPasteEntry = () => ({
  title: 'D-day',
  label: translate('D-day — 오늘에 붙이기'),
  hint: translate('저장한 D-day 를 고르거나 새로 만들어 붙여요'),
})

export function openDDayPaste(anchor?: Anchor, day: DayKey = todayKey()): void {
  hapticFeedback.tap()
  overlayStore.getState().openDDay(day, null, anchor)
}

/** The button that folds the tools away, or keeps them open when they are folded. */
export function toolFoldLabel(edge: string, folded: boolean) {
  const side = edge === 'right' ? 'sidebarTrailing' : 'sidebarLeading'
  const glyph: IconName = folded ? `${side}Fill` : side
  const label = folded ? translate('도구 펼친 채로 두기') : translate('도구 접기')
  return { pins: folded, glyph, label, hint: `${label} (Ctrl+\\)` }
}
