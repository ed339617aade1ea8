// What stands at the end of a row of the settings: how it is set now.
import { deskThemeName } from '../../../core/desk/theme-texts.ts'
import { paletteColourName } from '../../../core/page/colours.ts'
import { deviceWording } from '../../../core/sync/pane/device-wording.ts'
import { translate } from '../../../core/texts/translate.ts'
import { useToolBarPlace } from '../../../devices/touch/bar-place.ts'
import { useHandFontId } from '../../../paper/text/use-hand-font.ts'
import { useDeskTheme } from '../../../store/device/desk.ts'
import { useLockState } from '../../../store/shared/lock.ts'
import { useMirror } from '../../../store/shared/mirror.ts'
import { useSyncView } from '../../../store/shared/sync-view.ts'
import { useSyncStatus } from '../../../ui/state/sync-status.ts'
import { handFontTitles } from '../../settings/panes/handwriting/titles.ts'
import { barPlaceTexts } from './bar-place-pane.tsx'

/**
 * An empty list gives an empty text, so its row shows no value. Planners and pens do not pass
 * through here and show their number even at 0.
 */
const counted = ({ length }: readonly unknown[]) => (length > 0 ? String(length) : '')

/**
 * The keys are the ids of the rows. The hooks stand within the object itself, so all entries are
 * worked out at every drawing and none may be put behind a condition.
 */
export function useRowSummaries(): Readonly<Partial<Record<string, string>>> {
  const mirror = useMirror((whole) => whole)
  // For `carry`, both switches on give '△ · ×', one alone gives just its sign, and none gives the
  // empty text.
  return {
    books: String(mirror.books.length),
    pens: String(mirror.categories.length),
    concept: paletteColourName(mirror.defaultTheme),
    desk: deskThemeName(useDeskTheme((desk) => desk.theme)),
    bars: barPlaceTexts[useToolBarPlace()].title(),
    handwriting: handFontTitles[useHandFontId()](),
    dday: counted(mirror.ddayLibrary),
    repeat: counted(mirror.repeatRules),
    carry: [mirror.carryPartial && '△', mirror.carryMissed && '×'].filter(Boolean).join(' · '),
    lock: useLockState(({ enabled }) => enabled) ? translate('켬') : translate('끔'),
    sync: useSyncSummary(),
  }
}

function useSyncSummary(): string {
  const { ready, inGroup, state } = useSyncView((view) => view)
  // Read ahead of the returns below, since a hook may not be skipped.
  const line = useSyncStatus()?.line ?? ''
  // Comes first so that nothing is said about the group before the view is known. The row stays
  // without a value until then.
  if (!ready || state === 'loading') return ''
  if (!inGroup) return translate('꺼짐')
  // A running sync reads the same as a resting one. Only the remaining states show the wording
  // made from the status line.
  return state === 'idle' || state === 'syncing' ? translate('켬') : deviceWording(line)
}
