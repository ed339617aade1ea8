// What the tool for timetable markers says of itself, in the palette and on the tablet's rail.
import { textTable } from '../texts/text-table.ts'
import { translate } from '../texts/translate.ts'
import type { MarkerCatalog } from './marker-catalog.ts'
import { markerKind, markerName } from './marker-texts.ts'
import type { BuiltInMarker } from './markers.ts'

/**
 * Used only for markers that go by a name of their own; the name is put in for {name}. Sleep has a
 * separate wording because it is drawn as a frame with a pillow and not as an arrow.
 */
const markerToolText = textTable({
  toolHint: [
    '{name} — 시작 칸부터 끝 칸까지 끌어요. 한 칸만 끌면 10분, 누르기만 하면 1시간',
    '{name} — drag from the first cell to the last. One cell is 10 minutes, a tap is an hour',
  ],
  toolHintSleep: [
    '{name} — 잔 칸을 끌어 덮어요. 칸을 감싸는 테두리와 가운데 베개로 남아요',
    '{name} — drag over the cells you slept. It stays as a frame with a pillow in the middle',
  ],
})

/**
 * Functions and not finished strings, so that translate runs when a hint is asked for and not once
 * when the module loads.
 */
const toolHints: Readonly<Record<BuiltInMarker, () => string>> = {
  meal: () => translate('밥 — 시작 칸부터 끝 칸까지 끌어요. 한 칸만 끌면 10분, 누르기만 하면 1시간'),
  exercise: () => translate('운동 — 시작 칸부터 끝 칸까지 끌어요. 한 칸만 끌면 10분, 누르기만 하면 1시간'),
  sleep: () => translate('잠 — 잔 칸을 끌어 덮어요. 칸을 감싸는 테두리와 가운데 베개로 남아요'),
  move: () => translate('이동 — 시작 칸부터 끝 칸까지 끌어요. 한 칸만 끌면 10분, 누르기만 하면 1시간'),
}

/** How the marker tool is used. */
export function markerToolHint(catalog: MarkerCatalog, key: string): string {
  // Null for a person's own marker and for a built-in one that was renamed. A key that the catalog
  // lacks counts as meal.
  const kind = markerKind(catalog, key)
  if (kind) return toolHints[kind]()
  // Looks at the key because kind is null by now: a sleep marker renamed 낮잠 must still be
  // explained as a frame.
  return markerToolText(key === 'sleep' ? 'toolHintSleep' : 'toolHint', { name: markerName(catalog, key) })
}

export const markerPickHint = () => translate('고른 채 한 번 더 누르면 밥 · 운동 · 잠 · 이동을 골라요')
