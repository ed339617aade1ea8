// The keys of the planner window. Each press goes down the list of routes until one takes it.
import { getBridge } from '../../bridge/current.ts'
import { translate } from '../../core/texts/translate.ts'
import { wordBeginsOnDay } from '../../paper/tasks/row-editing.ts'
import { handleNoteKey, handleTimetableClipboardKeys, takePastedNote } from '../../paper/timetable/note-keys.ts'
import { cancelStroke, strokeDraft } from '../../paper/timetable/stroke-draft.ts'
import { currentPos } from '../../store/nav/nav-store.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { lockStateStore } from '../../store/shared/lock.ts'
import { sharedStore } from '../../store/shared/view-state.ts'
import { syncNowIfGrouped } from '../../sync/hooks.ts'
import { isComposing } from '../../ui/input/composition.ts'
import { awaitWindow } from '../../ui/input/coming-window.ts'
import { takeEarlyKeys } from '../../ui/input/early-keys.ts'
import { pasteEvents } from '../../ui/input/events.ts'
import { blurTextField, isEditableTarget, isOverlayOpen, TYPED_AHEAD } from '../../ui/input/focus.ts'
import { bringPages, isPageComing } from '../../ui/input/gate.ts'
import { isLetterKey } from '../../ui/input/key-code.ts'
import { pressTyped } from '../../ui/input/keyboard.ts'
import { beginWith, runUnlessWord, waitForWord } from '../../ui/input/still-writing.ts'
import { endTypedAhead, isNobodys, offerLetters, restAgain, typeAhead, typesAhead } from '../../ui/input/type-ahead.ts'
import { showInfo } from '../../ui/overlays/toast.ts'
import { editStore, endEdit } from '../../ui/state/editing.ts'
import { galleryListOpen, goBackFromGallery } from '../../ui/state/gallery.ts'
import { clearLedgerTool } from '../../ui/state/ledger-tools.ts'
import { overlayStore } from '../../ui/state/overlay-requests.ts'
import { paperInk, toggleInk } from '../../ui/state/paper-tools.ts'
import { paletteKeys } from '../palette/collapse.ts'
import { isPageAsked } from './asked-pages.ts'
import { bookmarkKeys } from './bookmarks.ts'
import { isResting, readyForStart, restKeys } from './resting-keys.ts'
import { combinationOf, focusCycleKey, isModalOpen, keyCodeOf, undoWayOf } from './key-rules.ts'
import { navigationKeys } from './navigation.ts'
import { followUndoInFields } from './undo-in-field.ts'

/** Takes the key and answers true, or leaves it to the next route. */
export type KeyRoute = (event: KeyboardEvent) => boolean

/** Also while writing and over a dialog: the card that makes the first planner is one. */
const settingsRoute: KeyRoute = (event) => {
  if (combinationOf(event) !== 'Ctrl+Comma') return false
  if (event.repeat) return true
  awaitWindow()
  getBridge().shell.openSettings()
  return true
}

/** Also while writing and over a dialog. A plain browser keeps its own key. */
const printRoute: KeyRoute = (event) => {
  const { print } = getBridge()
  if (combinationOf(event) !== 'Ctrl+KeyP' || !print) return false
  if (event.repeat) return true
  awaitWindow(() => print.openForm(false))
  print.openForm()
  return true
}

const isSyncNowKey = (event: KeyboardEvent): boolean => combinationOf(event) === 'Ctrl+Shift+KeyS'

/** Also while writing. Outside a group the key is left alone. */
const syncRoute: KeyRoute = (event) => isSyncNowKey(event) && syncNowIfGrouped()

/** The window has no text to mark but what is being written: the words of notices and questions would stay marked. */
const markAllRoute: KeyRoute = (event) => combinationOf(event) === 'Ctrl+KeyA' && !isEditableTarget(event.target)

/** Notes on timetables: the picked one, and the clipboard. */
const noteRoute: KeyRoute = (event) => {
  if (isEditableTarget(event.target) || isModalOpen()) return false
  const { ctrlKey, metaKey, altKey, shiftKey } = event
  if (altKey) return false
  if (!ctrlKey && !metaKey) return handleNoteKey(event.key)
  return !shiftKey && handleTimetableClipboardKeys(keyCodeOf(event))
}

/** Escape closes one thing at a time, from the newest to the oldest. */
const escapeRoute: KeyRoute = (event) => {
  if (event.key !== 'Escape' || isModalOpen()) return false
  const { dday, pen, close } = overlayStore.getState()
  if (strokeDraft()) cancelStroke()
  else if (dday || pen) close()
  else if (typesAhead()) {
    endTypedAhead()
    // The field that they were for may still be on its way.
    endEdit()
  } else if (editStore.getState().key !== null) endEdit()
  else if (blurTextField() || clearLedgerTool()) return true
  else if (paperInk.getState().on) toggleInk(false)
  else return false
  return true
}

const undoRoute: KeyRoute = (event) => {
  const way = undoWayOf(event)
  if (!way || isModalOpen()) return false
  if (plannerStore[way]()) return true
  // Nothing was done yet since the planner was opened.
  if (way === 'undo' && !plannerStore.getState().canRedo)
    void import('../../paper/tools/page-work.ts').then(({ tellOfRecentWork }) => tellOfRecentWork())
  return false
}

const isPadField = (target: EventTarget | null) =>
  target instanceof Element && target.closest(`[data-paper-pad-text], [${TYPED_AHEAD}]`) !== null

const newPadRoute: KeyRoute = (event) => {
  if (combinationOf(event) !== 'Ctrl+KeyN' || (isEditableTarget(event.target) && !isPadField(event.target)))
    return false
  if (isModalOpen() || sharedStore.getState().ext.deskHome === true) return false
  if (event.repeat) return true
  const ahead = typeAhead()
  endEdit()
  void import('../../paper/pads/sticking.ts').then(({ newPad }) => newPad(undefined, undefined, ahead))
  return true
}

const RESTING = /^Ctrl\+(?:Key[BN]|Alt\+(?:Digit|Numpad)[1-9])$/

/** A new pad and the bookmarks leave their keys to a field. Who goes on typing there would put the words of the pad behind its own. */
const restingRoute: KeyRoute = (event) => {
  const writes = isEditableTarget(event.target) && !isModalOpen()
  // With AltGr a digit may type a letter.
  if (writes && RESTING.test(combinationOf(event)) && !event.getModifierState('AltGraph'))
    showInfo(translate('이 단축키는 글을 쓰는 동안 쉬어요. 먼저 Esc 를 눌러 주세요.'))
  return false
}

const focusRoute: KeyRoute = (event) => {
  const [back, { deskpads }] = [focusCycleKey(event), getBridge()]
  if (back === null || !deskpads || isModalOpen()) return false
  if (event.repeat) return true
  awaitWindow()
  deskpads.focusCycle(back)
  return true
}

/** In this order. What is picked on the page (a note, a pad, a sticker) comes before the pages themselves. */
const routes: readonly KeyRoute[] = [
  settingsRoute,
  printRoute,
  syncRoute,
  noteRoute,
  markAllRoute,
  escapeRoute,
  undoRoute,
  newPadRoute,
  bookmarkKeys,
  restingRoute,
  focusRoute,
  paletteKeys,
  navigationKeys,
]

/** What was pressed before the planner listened. Whatever covers it by now was not meant. */
function answerEarlyKeys(answer: (event: KeyboardEvent) => void): void {
  const { keys, ready } = takeEarlyKeys()
  if (ready) void readyForStart(ready)
  const isCovered = () => lockStateStore.getState().locked || isModalOpen()
  // Whoever types while it still opens has a day to write on.
  if (keys.length > 0 && !isCovered()) wordBeginsOnDay(plannerStore, () => currentPos().day)
  for (const { event, words } of keys) {
    // No letter of a password goes on the page.
    if (isCovered()) return void (ready && restAgain(ready.field))
    const { key, ctrlKey, metaKey, altKey } = event
    const isCommand = ctrlKey || metaKey || altKey || key === 'Escape'
    if (isCommand) {
      // What was typed before is not for it.
      offerLetters()
      answer(event)
    }
    // Of several that were asked for, each gets its own. Those of the last are there, perhaps with a syllable that is being made.
    const field = document.activeElement as HTMLTextAreaElement
    if (words !== null && (typesAhead() || isResting(field)) && field.value !== words) field.value = words
    // The browser has pasted them there by itself.
    if (combinationOf(event) === 'Ctrl+KeyV' && !typesAhead() && isResting(field) && field.value) {
      const pasted = field.value
      restAgain(field)
      beginWith(pasted)
    }
    // What follows the key for a new pad is written on the pad already.
    if (isCommand || typesAhead() || key === ' ') continue
    if (!isLetterKey(event)) answer(event)
    else if (ready?.field.value) pressTyped(event)
  }
}

/** Returns a function that removes them. */
export function installShortcuts(): () => void {
  const answer = (event: KeyboardEvent) => {
    // The gallery takes all keys, also those that come while its code is still on its way.
    if (galleryListOpen()) return void (event.key === 'Escape' && goBackFromGallery())
    const isLetter = isLetterKey(event) && !isEditableTarget(event.target) && !isOverlayOpen()
    const isForPage = isLetter && isResting(event.target)
    if (isComposing(event) && !isForPage) {
      // An input method may not have heard yet that its field is gone.
      if (event.target === document.body && isLetterKey(event)) waitForWord(event)
      return
    }
    const run = () => routes.some((route) => route(event))
    if ((isForPage && !isNobodys()) || (isLetter && isPageComing())) {
      // Whoever types while a page still falls, or takes another shape, means to write on the next one.
      waitForWord(event, run)
    } else if (isForPage && isComposing(event)) {
      // What the input method makes of it comes only now, and would go into what the command opens.
      event.target!.addEventListener('input', () => isNobodys() && runUnlessWord(event, run), { once: true })
    } else if (isLetter) runUnlessWord(event, run)
    else if (!run()) return
    event.preventDefault()
  }
  const onKey = (event: KeyboardEvent) => event.defaultPrevented || answer(event)
  addEventListener('keydown', onKey)
  answerEarlyKeys(answer)
  const stops = [
    restKeys(),
    followUndoInFields(),
    bringPages({ isComing: isPageAsked }),
    pasteEvents.on((words) => !isModalOpen() && takePastedNote(words)),
  ]
  return () => {
    removeEventListener('keydown', onKey)
    for (const stop of stops) stop()
  }
}
