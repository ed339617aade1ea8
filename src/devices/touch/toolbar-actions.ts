// What the buttons of the touch forms do. They go the same ways as those of the desktop's palette.
import { enterDeskSoon } from '../../book/desk/enter-soon.ts'
import { getBridge } from '../../bridge/current.ts'
import type { Point } from '../../core/base/rect.ts'
import { toolText } from '../../core/monthly/texts.ts'
import type { PageKind } from '../../core/records/types.ts'
import { translate } from '../../core/texts/translate.ts'
import { visibleMarkers } from '../../core/timetable/marker-catalog.ts'
import { markerName } from '../../core/timetable/marker-texts.ts'
import type { TimetableToolWord } from '../../core/timetable/strokes.ts'
import { swallowNextClick } from '../../paper/gestures/held-drag.ts'
import { useDeskSpreadView } from '../../paper/pads/desk/spread-state.ts'
import { finishWriting } from '../../paper/tools/open-date-menu.ts'
import { plannerStore, usePlannerStore } from '../../store/planner-store.ts'
import { currentMarkerCatalog } from '../../store/shared/markers.ts'
import { useMirror } from '../../store/shared/mirror.ts'
import { setSharedStore, sharedStore, useShared } from '../../store/shared/view-state.ts'
import { sendCommand } from '../../ui/commands.ts'
import type { IconName } from '../../ui/icons/icon.tsx'
import { hapticFeedback } from '../../ui/input/haptics.ts'
import { openWindowMenu } from '../../ui/overlays/window-menu.ts'
import { editStore, writing } from '../../ui/state/editing.ts'
import { chooseTool, pickTimetableMarker, takePen, timetableMarker } from '../../ui/state/tool.ts'

export interface KindChoice {
  readonly kind: PageKind
  readonly name: () => string
  readonly glyph: IconName
  readonly key: string
}

export const KIND_CHOICES: Readonly<Record<PageKind, KindChoice>> = {
  monthly: { kind: 'monthly', name: () => toolText('nav.monthly'), glyph: 'calendar', key: 'M' },
  weekly: { kind: 'weekly', name: () => translate('주간'), glyph: 'weekly', key: 'W' },
  daily: { kind: 'daily', name: () => translate('일간'), glyph: 'daily', key: 'D' },
}

export function useKindChoices(): readonly KindChoice[] {
  const weeks = useMirror((mirror) => mirror.weeklyShown)
  return Object.values(KIND_CHOICES).filter(({ kind }) => weeks || kind !== 'weekly')
}

export const toolbarActions = {
  kind(kind: PageKind): void {
    if (kind !== sharedStore.getState().kind) hapticFeedback.tick()
    sendCommand('nav.kind', { kind })
  },
  flip: (delta: 1 | -1): void => sendCommand('nav.flip', { delta }),
  today: (): void => sendCommand('nav.today'),
  gallery: (): void => sendCommand('ui.gallery'),
  /** False where the paper cannot tilt just now. */
  shelf: (): boolean => enterDeskSoon() !== 'no',
  undo: () => takeStep('undo'),
  redo: () => takeStep('redo'),
  settings: (pane?: string): void => getBridge().shell.openSettings(pane),
  fold(on: boolean): void {
    hapticFeedback.tap()
    setSharedStore({ paletteCollapsed: on })
  },
  activate(id: string): void {
    if (id === plannerStore.getState().library.activeID) return
    hapticFeedback.tap()
    sendCommand('book.activate', { id })
  },
}

/** As the keys do it: whoever writes goes on where the step was begun. False where nothing is left to take. */
function takeStep(way: 'undo' | 'redo'): boolean {
  const { data } = plannerStore.getState()
  const inputType = way === 'undo' ? 'historyUndo' : 'historyRedo'
  const asked = new InputEvent('beforeinput', { inputType, bubbles: true, cancelable: true })
  if (editStore.getState().key !== null && writing.field?.dispatchEvent(asked) === false)
    return plannerStore.getState().data !== data
  // A field that stayed open would write its words over what the step brought back.
  finishWriting()
  return plannerStore[way]()
}

export function pickTool(choice: { readonly pen: number } | Exclude<TimetableToolWord, 'pen'>): void {
  hapticFeedback.tap()
  if (typeof choice === 'string') chooseTool(choice)
  else takePen(choice.pen)
}

/** Offers all markers; answers whether one was chosen. */
export function offerMarkers(at: Point): Promise<boolean> {
  const catalog = currentMarkerCatalog()
  const rows = visibleMarkers(catalog).map(({ key }) => ({
    label: markerName(catalog, key),
    checked: key === timetableMarker(),
    run: () => pickTimetableMarker(key),
  }))
  return openWindowMenu(rows, at)
}

export const PEN_SETTINGS_ENTRY = { label: () => translate('형광펜 이름 · 색 바꾸기…'), glyph: 'palette' } as const
export const openPenSettings = (): void => toolbarActions.settings('pens')

/** Long enough to see the choice before its panel closes. */
export const CHOICE_SEEN_MS = 120

/** For a long press that opens something: the finger's release must not press what then lies under it. */
export function takeLongPress(): void {
  hapticFeedback.strong()
  swallowNextClick(800)
}

export const highlighterPickHold = (id: number, done: () => void) => ({
  pick(): void {
    pickTool({ pen: id })
    setTimeout(done, CHOICE_SEEN_MS)
  },
  hold(): void {
    takeLongPress()
    done()
    openPenSettings()
  },
})

export function useUndoTitles() {
  const undoLabel = usePlannerStore((planner) => planner.undoLabel)
  const redoLabel = usePlannerStore((planner) => planner.redoLabel)
  return {
    canUndo: usePlannerStore((planner) => planner.canUndo),
    canRedo: usePlannerStore((planner) => planner.canRedo),
    undoTitle: undoLabel ? translate('되돌리기 — {undoLabel}', { undoLabel }) : translate('되돌리기'),
    redoTitle: redoLabel ? translate('다시 하기 — {redoLabel}', { redoLabel }) : translate('다시 하기'),
  }
}

/** While the planners load, both ways count as open. An open book turns by its own leaves. */
export function useTurnAvailability() {
  const ready = useMirror((mirror) => mirror.ready)
  const kind = useShared((shared) => shared.kind)
  const book = useDeskSpreadView(({ view }) => (view?.kind === kind ? view : null))
  const canPrev = useMirror(({ nav }) => nav.canPrev)
  const canNext = useMirror(({ nav }) => nav.canNext)
  return {
    ready,
    canPrev: !ready || (book ? book.spread > 0 : canPrev),
    canNext: !ready || (book ? book.last === null || book.spread < book.last : canNext),
  }
}

export const useActivePlanner = () => useMirror(({ books, activeId }) => books.find(({ id }) => id === activeId))
