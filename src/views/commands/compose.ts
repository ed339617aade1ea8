// Runs the commands of the planner wizard. What they need of it is loaded with the first of them.
import { closePicker } from '../../book/shelf/planner-picker.ts'
import type { Handlers } from '../../bridge/commands/command.ts'
import type { composeCommands } from '../../bridge/commands/compose.ts'
import { getBridge } from '../../bridge/current.ts'
import { composeEntryText } from '../../core/page-plan/entry-texts.ts'
import { bookToText } from '../../core/records/planner.ts'
import { isEditable } from '../../store/kernel.ts'
import { openInsert } from '../../store/nav/open.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { checkCaughtUp } from '../../store/shared/catch-up-gate.ts'
import { sharedStore } from '../../store/shared/view-state.ts'
import { blurTextField } from '../../ui/input/focus.ts'
import { openComposerSheet } from '../../ui/state/composer.ts'
import { isTouchForm } from '../../ui/state/device.ts'
import { closeGalleryList } from '../../ui/state/gallery.ts'
import { overlayStore } from '../../ui/state/overlay-requests.ts'

/**
 * The module that saves is imported by the first command that calls this, and later calls get the
 * same loaded module.
 */
const saver = () => import('../../store/composition/save.ts')
/**
 * A function and not a constant, so the message is put together at the moment of each refusal.
 */
const notOpen = () => ({ ok: false, code: 'notOpen', message: composeEntryText('notOpen') })

/**
 * Waits for the service to load, then hands the planner over without waiting for what the queue
 * does with it.
 */
async function turnCalendarOn(bookId: string): Promise<void> {
  const { queueCalendarTurnOn } = await import('../../paper/calendar-link/service.ts')
  queueCalendarTurnOn(bookId)
}

export const composeHandlers: Handlers<typeof composeCommands> = {
  'ui.compose': ({ mode, step }) => {
    const state = plannerStore.getState()
    if (mode === 'edit' && !isEditable(state)) return notOpen()
    // An absent `step` is left out instead of passed as undefined, so creating without a step asks
    // for just { mode: 'create' }. An edit also carries the id of the planner that `isEditable`
    // has just let through.
    const request = { mode, ...(step !== undefined && { step }), ...(mode === 'edit' && { bookId: state.dataOf! }) }
    // The wizard is to see what is still being written.
    blurTextField()
    // Comes after the blur, so that text which a field gives up on losing the focus can still be
    // among the drafts.
    plannerStore.writeDrafts()
    const { compose, shell, snap, window } = getBridge()
    // The bridge opens the wizard only if it has `compose`, `snap.active` is false and this is no
    // touch form. In the other cases it becomes a sheet of this window, and the steps below make
    // room for it.
    if (compose && !snap.active && !isTouchForm()) return compose.open(request)
    // The settings and the gallery would cover the wizard, and a folded planner has no room for it.
    shell.closeSettings?.()
    overlayStore.getState().closeSettings()
    closeGalleryList()
    if (sharedStore.getState().folded) window.toggleFold?.()
    shell.focusMain()
    return openComposerSheet(request)
  },
  'compose.seed': async ({ mode, bookId }) => {
    // The state is read after this wait, as it may change until the store has settled.
    await plannerStore.settled()
    const state = plannerStore.getState()
    const seed = { library: state.library, caughtUp: checkCaughtUp() }
    if (mode === 'create') return { ok: true, data: seed }
    // Another planner may have been opened since the wizard was asked for, and its data must not
    // be answered under this id.
    if (!isEditable(state) || state.dataOf !== bookId) return notOpen()
    return { ok: true, data: { ...seed, data: bookToText(state.data) } }
  },
  'compose.create': async ({ calendarOn, ...order }) => {
    const made = await (await saver()).createComposed(order)
    // Without a value there is no id to go on with: the picker stays open and the calendar is left
    // alone.
    if (made.value === undefined) return made
    closePicker()
    if (calendarOn) await turnCalendarOn(made.value)
    return made
  },
  'compose.save': async ({ calendarOn, ...change }) => {
    const saved = await (await saver()).saveComposition(plannerStore, change)
    // The change names its own planner, so the calendar is turned on for that one, whichever is
    // open by now.
    if (saved.ok && calendarOn) await turnCalendarOn(change.bookId)
    return saved
  },
  'composition.apply': async ({ ops, bookId }) => {
    // What comes back from the edits goes to the caller as data, and a falsy result becomes a
    // refusal without a message.
    const inverse = (await saver()).applyCompositionEdits(plannerStore, ops, bookId)
    return inverse ? { ok: true, data: inverse } : { ok: false }
  },
  'composition.open': ({ id }) => ({ ok: openInsert(id) }),
}
