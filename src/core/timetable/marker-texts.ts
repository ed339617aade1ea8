// What the program says about timetable markers. Those of the program have wordings of their own, as long as a person has not named
// them anew.

import { textTable } from '../texts/text-table.ts'
import { currentLanguage, translate } from '../texts/translate.ts'
import { markerNameOf, type MarkerCatalog } from './marker-catalog.ts'
import { type BuiltInMarker, isBuiltInMarker } from './markers.ts'

const markerText = textTable({
  remove: ['{name} 지우기', 'Delete {name}'],
  stickerHintMouse: ['{name} — 오른쪽 클릭으로 지우기', '{name} — right-click to delete'],
  stickerHintTouch: ['{name} — 길게 누르면 지우기', '{name} — press and hold to delete'],
  toast: ['{name} {time}', '{name} {time}'],
})

/** A marker of the program that still has its own wording; null for one that goes by its name. */
export function markerKind(catalog: MarkerCatalog, key: string): BuiltInMarker | null {
  const entry = catalog.find((other) => other.key === key)
  const kind = entry && isBuiltInMarker(key) ? key : entry ? null : 'meal'
  return kind && catalog.find((other) => other.key === kind)?.name ? null : kind
}

export const markerName = (catalog: MarkerCatalog, key: string): string => markerNameOf(catalog, key, currentLanguage())

/** The undo label of placing it. */
export function markerLabel(catalog: MarkerCatalog, key: string): string {
  return markerKind(catalog, key) === 'meal' ? translate('밥시간') : markerName(catalog, key)
}

const removeLabels: Readonly<Record<BuiltInMarker, () => string>> = {
  meal: () => translate('밥시간 지우기'),
  exercise: () => translate('운동 지우기'),
  sleep: () => translate('잠 지우기'),
  move: () => translate('이동 지우기'),
}

export function markerRemoveLabel(catalog: MarkerCatalog, key: string): string {
  const kind = markerKind(catalog, key)
  return kind ? removeLabels[kind]() : markerText('remove', { name: markerName(catalog, key) })
}

export function markerToast(catalog: MarkerCatalog, key: string, time: string): string {
  return markerText('toast', { name: markerLabel(catalog, key), time })
}

const removeHints: Readonly<Record<BuiltInMarker, (touch: boolean) => string>> = {
  meal: (touch) => (touch ? translate('밥시간 — 길게 누르면 지우기') : translate('밥시간 — 오른쪽 클릭으로 지우기')),
  exercise: (touch) => (touch ? translate('운동 — 길게 누르면 지우기') : translate('운동 — 오른쪽 클릭으로 지우기')),
  sleep: (touch) => (touch ? translate('잠 — 길게 누르면 지우기') : translate('잠 — 오른쪽 클릭으로 지우기')),
  move: (touch) => (touch ? translate('이동 — 길게 누르면 지우기') : translate('이동 — 오른쪽 클릭으로 지우기')),
}

/** The tooltip of a placed marker. */
export function markerRemoveHint(catalog: MarkerCatalog, key: string, touch: boolean): string {
  const kind = markerKind(catalog, key)
  if (kind) return removeHints[kind](touch)
  return markerText(touch ? 'stickerHintTouch' : 'stickerHintMouse', { name: markerName(catalog, key) })
}
