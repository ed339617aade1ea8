// New pads on the desktop.
import { getBridge } from '../../../bridge/current.ts'
import { randomUuid } from '../../../core/base/ids.ts'
import type { NewPadPlace } from '../../../core/pads/desk/records.ts'
import { seenDayOfView } from '../../../core/pads/on-page.ts'
import { PAD_DEFAULTS, padNamespaceAt, padNamespaceOf } from '../../../core/pads/records.ts'
import { sideText } from '../../../core/pads/side-texts.ts'
import { namespaceFits } from '../../../core/records/ext-bag.ts'
import type { NewPad } from '../../../store/actions/pads.ts'
import { todayKey } from '../../../store/nav/moves.ts'
import { plannerStore } from '../../../store/planner-store.ts'
import { closeFloating } from '../../../ui/overlays/floating.tsx'
import { showInfo } from '../../../ui/overlays/toast.ts'
import { deskSpreadShown, type NewDeskPad } from '../desk-link.ts'
import { deskPadPrefs } from '../desk-prefs.ts'
import { shownPageView } from '../desk/requests.ts'
import { deskSpreadMemoOpen } from '../desk/spread-state.ts'
import { showHiddenPads, warnOnce } from '../notices.ts'
import { readyBookId } from '../page-in-front.ts'
import { lastLook, newPadOnPaper } from '../sticking.ts'
import { beginNewPadWriting } from '../writing.ts'

/** Says so when the month is full. */
export function createDeskPad(bookId: string, pad: NewPad): boolean {
  const made = plannerStore.pads.create(bookId, pad)
  if (made.ok) showHiddenPads()
  else if (made.refused === 'monthFull') warnOnce('monthFullNew')
  return made.ok
}

/** For the day that is open, ready for writing. False when there is none. */
export async function newDeskPad(wanted: NewDeskPad = {}): Promise<boolean> {
  const {
    look = lastLook(),
    sz = deskPadPrefs.getState().lastSize ?? PAD_DEFAULTS.deskSize,
    shortcut,
    ahead,
    carried,
  } = wanted
  const [bookId, { deskpads }] = [readyBookId(), getBridge()]
  if (!bookId || !deskpads) return false
  if (!namespaceFits(plannerStore.getState().data, padNamespaceAt(new Date()))) {
    warnOnce('monthFullNew')
    return false
  }
  // Beside two pages the column has no place for the pads of a day.
  if (!carried && deskSpreadShown() && !deskSpreadMemoOpen()) {
    // It would lie under them.
    closeFloating('page')
    if (newPadOnPaper({ look, sz, ahead })) return true
  }
  const id = carried?.id ?? randomUuid()
  const at = `d:${seenDayOfView(shownPageView(), todayKey())}`
  const place: NewPadPlace | null = carried?.loc
    ? { loc: carried.loc }
    : await deskpads.placeNew({ id, sz, at, shortcut, edit: !ahead })
  if (!place) return false
  const { unseen } = place
  // The memo board shows the pads of today.
  const loc = unseen ? { ...place.loc, at: `d:${todayKey()}` as const } : place.loc
  if (!createDeskPad(bookId, { id, loc, sz, look })) return false
  const isWritten = ahead?.waits()
  const ns = padNamespaceOf(plannerStore.getState().data, id)
  if (ahead && ns !== null) beginNewPadWriting({ kind: 'pad', bookId, ns, id }, ahead)
  if (!unseen) return true
  showInfo(sideText(unseen === 'noDay' ? 'zone.noDay' : 'tab.noRoom'))
  // Whoever has gone on to something else is left alone.
  if (isWritten !== false) deskpads.openBoard(id, isWritten)
  return true
}
