// Overlays that are mounted once in the planner window. Each shows itself when its own store asks for it.
import type { ComponentType } from 'react'
import { getBridge } from '../../bridge/current.ts'
import { useNewsCardState } from '../../online/news/turns.ts'
import { useFlowState } from '../../online/partner/flow-store.ts'
import { shouldPromptUsage, useUsageConsent } from '../../online/usage/consent.ts'
import { closeBookmarkUi, useBookmarkUi } from '../../paper/bookmarks/state.ts'
import { RemoteTypingHint } from '../../paper/fields/remote-hint.tsx'
import { closeLedgerDialog, useLedgerDialogAsked } from '../../paper/ledger/dialog-store.ts'
import { setMonthEventDraft, useMonthEventDraft } from '../../paper/monthly/events/draft.ts'
import { usePaperCarry } from '../../paper/pads/carry/session.ts'
import { closeAllPadsSheet, useAllPadsOpen } from '../../paper/pads/desk/all-pads-store.ts'
import { closePadDrawer, usePadDrawerTab } from '../../paper/pads/drawer/drawer-store.ts'
import { closeToTasksQuestion, useToTasksQuestion } from '../../paper/pads/to-tasks.ts'
import { PenPopoverHost } from '../../paper/pens/pen-quick-editor.tsx'
import { cancelPhotoJob, usePhotoJob } from '../../paper/photos/job.ts'
import { closeReminderPicker, useReminders } from '../../paper/reminders/state.ts'
import { useDeviceCalendar } from '../../paper/calendar-link/state.ts'
import { closeRepeatFlow, useRepeatFlow } from '../../paper/repeats/flow.ts'
import { TaskDetailLayer } from '../../paper/tasks/detail-sheet.tsx'
import { closeMoveDialog, useMoveDialog } from '../../paper/tasks/move/requests.ts'
import { MultiSelectBar } from '../../paper/tasks/select/bar.tsx'
import { closeShareRequests, useShareRequests } from '../../paper/tasks/sharing/requests.ts'
import { useCoverEditor } from '../../store/cover-editor/state.ts'
import { closeSkipAsk, useSkipAsk } from '../../paper/tools/skip-request.ts'
import { parsePadEditKey } from '../../store/edit-keys.ts'
import { useTourPresence } from '../../store/tours/presence.ts'
import { beforeFirstNeed } from '../../ui/after-start.ts'
import { onFirstNeed } from '../../ui/first-need.tsx'
import { QuestionDialogHost } from '../../ui/overlays/question.tsx'
import { untilEscape } from '../../ui/overlays/until-escape.ts'
import { useEditKey } from '../../ui/state/editing.ts'
import { useGalleryOpen } from '../../ui/state/gallery.ts'
import { overlayStore, useOverlay } from '../../ui/state/overlay-requests.ts'
import { PlannerWizardPortal } from '../compose/portal.tsx'
import { FirstRunGate } from '../first-run/first-run-gate.tsx'
import { HostQuestions } from './host-questions.tsx'
import { Notices } from './notices.tsx'
import { UpdateReadyToast } from './update-toast.tsx'

/**
 * A hook that tells whether one of the page tools is asked for, either through the page request of
 * the overlay store or through the question about skipping. Both hooks are called inside the array
 * before some() looks at the answers. Joined with || the second would not run while the first says
 * yes, and React needs the same hooks in the same order at every render. It serves as the request
 * of PageToolHosts below, so the code of those tools is fetched when either store asks for the
 * first time.
 */
export const usePageToolsAsked = untilEscape(
  () => {
    // Two stores can keep the tools asked for, and this does not look which of them does. Both are
    // closed, since the hook goes on answering yes while one request is left. A further source
    // that is added to the array below needs its own close here, or Escape would leave that one
    // standing.
    overlayStore.getState().closePage()
    closeSkipAsk()
  },
  () => [useOverlay(({ page }) => page), useSkipAsk(({ ask }) => ask)].some(Boolean),
)

/**
 * By the name that the log gives one that fails. With `onFirstNeed(load, useAsked)` the code comes with the first request, and
 * with `beforeFirstNeed` before it, for a form into which people type at once: until its field is there no syllable is composed.
 */
export const overlays: Readonly<Record<string, ComponentType>> = {
  FirstRunGate,
  PlannerWizardPortal,
  PlannerTourOverlay: onFirstNeed(
    async () => (await import('../tours/desktop/overlay.tsx')).PlannerTourOverlay,
    () => useTourPresence(({ plannerTour }) => plannerTour),
  ),
  Notices,
  UpdateReadyToast,
  HostQuestions,
  QuestionDialogHost,
  PageToolHosts: onFirstNeed(
    async () => (await import('../../paper/tools/hosts.tsx')).PageToolHosts,
    usePageToolsAsked,
  ),
  BookmarkOverlay: beforeFirstNeed(
    async () => (await import('../../paper/bookmarks/overlay.tsx')).BookmarkOverlay,
    untilEscape(closeBookmarkUi, () => useBookmarkUi(({ list, menu, rename }) => (list ?? menu ?? rename) !== null)),
  ),
  PageGalleryHost: onFirstNeed(
    async () => (await import('../../book/gallery/gallery.tsx')).PageGalleryHost,
    useGalleryOpen,
  ),
  NewsCardView: onFirstNeed(
    async () => (await import('../../online/news/card.tsx')).NewsCardView,
    () => useNewsCardState(({ card }) => card !== null),
  ),
  PartnerFlowHost: onFirstNeed(
    async () => (await import('../../online/partner/flow-card.tsx')).PartnerFlowHost,
    () => useFlowState(({ flow }) => flow !== null),
  ),
  UsageOptInPrompt: onFirstNeed(
    async () => (await import('../../online/usage/prompt.tsx')).UsageOptInPrompt,
    () => useUsageConsent(shouldPromptUsage),
  ),
  MultiSelectBar,
  MoveTaskHost: onFirstNeed(
    async () => (await import('../../paper/tasks/move/dialog.tsx')).MoveTaskHost,
    untilEscape(closeMoveDialog, () => useMoveDialog(({ ask }) => ask !== null)),
  ),
  RemoteTypingHint,
  CoverEditorHost: onFirstNeed(
    async () => (await import('./cover-editor.tsx')).WindowCoverEditor,
    () => useCoverEditor(({ open }) => open !== null),
  ),
  MonthEventEditorLayer: beforeFirstNeed(
    async () => (await import('../../paper/monthly/events/editor.tsx')).MonthEventEditorLayer,
    untilEscape(
      () => setMonthEventDraft(null),
      () => useMonthEventDraft() !== null,
    ),
  ),
  LedgerDialogHost: beforeFirstNeed(
    async () => (await import('../../paper/ledger/dialogs/host.tsx')).LedgerDialogHost,
    untilEscape(closeLedgerDialog, useLedgerDialogAsked),
  ),
  TaskDetailLayer,
  ReminderPickerLayer: beforeFirstNeed(
    async () => (await import('../../paper/reminders/picker.tsx')).ReminderPickerLayer,
    untilEscape(closeReminderPicker, () => useReminders(({ ask }) => ask !== null)),
  ),
  PenPopoverHost,
  PhotoJobLayer: onFirstNeed(
    async () => (await import('../../paper/photos/editor/editor.tsx')).PhotoJobLayer,
    untilEscape(cancelPhotoJob, () => usePhotoJob(({ job }) => job !== null)),
  ),
  DrawerHost: onFirstNeed(
    async () => (await import('../../paper/pads/drawer/drawer.tsx')).DrawerHost,
    untilEscape(closePadDrawer, () => usePadDrawerTab() !== null),
  ),
  CarryOverlayHost: onFirstNeed(
    async () => (await import('../../paper/pads/carry/carry-ghost.tsx')).CarryOverlayHost,
    () => usePaperCarry() !== null,
  ),
  DeskPadWriting: onFirstNeed(
    async () => (await import('../../paper/pads/desktop/written-here.tsx')).DeskPadWriting,
    () => parsePadEditKey(useEditKey()) !== null && getBridge().deskpads !== undefined,
  ),
  AllPadsHost: onFirstNeed(
    async () => (await import('../pads/all-pads-sheet.tsx')).AllPadsHost,
    untilEscape(closeAllPadsSheet, useAllPadsOpen),
  ),
  ToTasksQuestionHost: onFirstNeed(
    async () => (await import('../../paper/pads/to-tasks-question.tsx')).ToTasksQuestionHost,
    untilEscape(closeToTasksQuestion, () => useToTasksQuestion() !== null),
  ),
  RepeatFlowHost: onFirstNeed(
    async () => (await import('../../paper/repeats/flow-host.tsx')).RepeatFlowHost,
    untilEscape(closeRepeatFlow, () => useRepeatFlow(({ open }) => open !== null)),
  ),
  CalendarAskHost: onFirstNeed(
    async () => (await import('../../paper/calendar-link/asks.tsx')).CalendarAskHost,
    () => useDeviceCalendar(({ askDelete, askSend }) => askDelete.length > 0 || askSend !== null),
  ),
  DDayOverlayHost: beforeFirstNeed(
    async () => (await import('../../paper/ddays/host.tsx')).DDayOverlayHost,
    untilEscape(
      () => overlayStore.getState().close(),
      () => useOverlay(({ dday }) => dday !== null),
    ),
  ),
  ShareTaskHost: onFirstNeed(
    async () => (await import('../../paper/tasks/sharing/share-list.tsx')).ShareTaskHost,
    untilEscape(closeShareRequests, () => useShareRequests(({ share, ask }) => share !== null || ask !== null)),
  ),
}
