// The pane about the planners on the shelf: opening, editing, deleting and adding them.
import { useEffect, useState } from 'react'
import { useWrittenDayCount } from '../../../../ui/state/written-days.ts'
import { getBridge } from '../../../../bridge/current.ts'
import type { BookEntry } from '../../../../core/records/types.ts'
import {
  booksPaneNote,
  deleteAskText,
  deleteAskTitle,
  deleteBlockedHelp,
  deleteDamagedText,
} from '../../../../core/settings/planner-list.ts'
import { partnerLinkText } from '../../../../core/settings/partner-texts.ts'
import { isDamagedIn, mayDelete } from '../../../../core/shelf/may-delete.ts'
import { isSyncing } from '../../../../core/sync/view.ts'
import { translate } from '../../../../core/texts/translate.ts'
import { BookMiniature } from '../../../../paper/cover/book-miniature.tsx'
import { askedDeletion } from '../../../../store/device/asked-deletion.ts'
import { useMirror } from '../../../../store/shared/mirror.ts'
import { useSyncView } from '../../../../store/shared/sync-view.ts'
import { ConfirmDialog, KitRow, KitRowText } from '../../../../ui/adaptive.tsx'
import { type CommandResult, requestCommand } from '../../../../ui/commands.ts'
import { GlassButton } from '../../../../ui/controls/buttons.tsx'
import { SmallButton } from '../../../../ui/controls/small-button.tsx'
import { onFirstNeed } from '../../../../ui/first-need.tsx'
import { Icon, type IconName, KitIcon } from '../../../../ui/icons/icon.tsx'
import { ActionRow } from '../../../../ui/lists/grouped.tsx'
import { ErrorLine, SettingsSection } from '../../../../ui/lists/setting-rows.tsx'
import { kitColors } from '../../../../ui/look/colours.ts'
import { openComposerCreate } from '../../../../ui/state/composer.ts'
import { isTouchForm } from '../../../../ui/state/device.ts'
import { useSettingsAction } from '../../action-slot.ts'
import { BookRow } from './book-rows.tsx'
import { AskBeforeSection, BridgeHolidaysSection, WeekStartSection } from './device-options.tsx'
import { PartnerLinkRows, plannerOfLink } from './partner-link.tsx'
import { AddSamplesRow, SamplePlanners } from './built-in-planners.tsx'
import './books.css'

/** It brings the planner's store along, which no other pane needs. */
const PlannerEditor = onFirstNeed(
  async () => (await import('../../../../book/shelf/editor/planner-editor.tsx')).PlannerEditor,
)

export function BooksPane() {
  // The touch forms have the options of the device on the first page of their settings.
  const desk = !isTouchForm()
  return (
    <>
      {desk && <WeekStartSection />}
      {desk && <BridgeHolidaysSection />}
      <Shelf />
      <PartnerLinkRows />
      <LikeABook />
      {desk && <AskBeforeSection />}
    </>
  )
}

/**
 * Defined at module level, so the component handed to useSettingsAction is the same one on every
 * render of the shelf.
 */
const AddPlannerAction = () => (
  <GlassButton strong label={translate('새 플래너 만들기')} onClick={openComposerCreate}>
    <Icon name="plus" weight="semibold" />
  </GlassButton>
)

/** The list may be longer than the window. */
const reveal = (line: HTMLElement | null) => void line?.scrollIntoView({ block: 'nearest' })

/**
 * One value for all three dialogs, so two can never be open at once. The optional never lets the
 * code read dialog?.id without first asking for the kind; for the samples it is undefined and
 * matches no planner.
 */
type Dialog =
  | { readonly kind: 'edit' | 'delete'; readonly id: string }
  | { readonly kind: 'samples'; readonly id?: never }

/**
 * Only reads the request and leaves it in place, because it also serves as the initial state, and
 * that must have no side effects. The effect in Shelf does the clearing.
 */
function askedDialog(): Dialog | null {
  const id = askedDeletion.get()
  return id === null ? null : { kind: 'delete', id }
}

function Shelf() {
  const books = useMirror((mirror) => mirror.books)
  const damaged = useMirror((mirror) => mirror.unreadableBooks)
  const activeId = useMirror((mirror) => mirror.activeId)
  // Passing the function makes React call it on the first render only. A deletion asked for before
  // this pane was mounted thus opens its question straight away.
  const [dialog, setDialog] = useState(askedDialog)
  const close = () => setDialog(null)
  const [error, setError] = useState('')
  // A planner that goes meanwhile takes its dialog with it.
  const meant = books.find(({ id }) => id === dialog?.id)
  const touch = isTouchForm()
  useSettingsAction(AddPlannerAction)
  useEffect(() => {
    // The request that was waiting has already become the initial state; if it stayed, the next
    // mount would ask again. It is cleared before following starts, so this does not reach the
    // listener below.
    askedDeletion.set(null)
    return askedDeletion.follow(() => {
      const asked = askedDialog()
      // Clearing the request two lines down is a change too; should the listener hear of it, it
      // finds null here and stops.
      if (!asked) return
      askedDeletion.set(null)
      setDialog(asked)
    })
  }, [])

  // The command is already running when its promise arrives here. The old error goes first, so a
  // second try does not stand beside the complaint about the first; a refusal then shows its own
  // message, or the given text when it has none.
  async function tellRefusal(asked: Promise<CommandResult>, otherwise: string) {
    setError('')
    const { ok, message } = await asked
    if (!ok) setError(message ?? otherwise)
  }
  const open = (id: string) =>
    tellRefusal(requestCommand('book.activate', { id }), translate('플래너를 펼치지 못했어요.'))
  // Called only once DeleteQuestion is confirmed. The dialog is closed by then, so a refusal shows
  // in the error line under the list.
  const remove = (id: string) =>
    tellRefusal(requestCommand('book.delete', { id }), translate('플래너를 지우지 못했어요.'))

  const newTitle = translate('새 플래너 만들기')
  const newHint = translate('시작일을 정해 새 플래너를 만들고 바로 펼쳐요')
  // The touch head carries the count inside its title, so three planners read "책장 · 3권". The
  // desktop head has it beside the title, leaves it out for an empty shelf, and adds the button
  // that the touch forms have as the last rows of the list.
  const head = touch
    ? { title: translate('책장 · {n}권', { n: books.length }) }
    : {
        title: translate('책장'),
        trailing: books.length > 0 ? translate('{n}권', { n: books.length }) : null,
        action: (
          <SmallButton icon="plus" title={newHint} onClick={openComposerCreate}>
            {newTitle}
          </SmallButton>
        ),
      }
  return (
    <>
      <SettingsSection {...head} footer={booksPaneNote(books, activeId)}>
        {books.every((book) => book.isSample) && <NoPlannerRow />}
        {books.map((book) => (
          <BookRow
            key={book.id}
            book={book}
            open={book.id === activeId}
            deleteRefusal={mayDelete(books, book.id, damaged) ? null : deleteBlockedHelp(books)}
            onOpen={() => void open(book.id)}
            onEdit={() => setDialog({ kind: 'edit', id: book.id })}
            onDelete={() => setDialog({ kind: 'delete', id: book.id })}
          />
        ))}
        {touch && (
          <ActionRow
            icon="plusCircleFill"
            label={newTitle}
            spoken={`${newTitle} — ${newHint}`}
            onClick={openComposerCreate}
          />
        )}
        <AddSamplesRow books={books} onClick={() => setDialog({ kind: 'samples' })} />
      </SettingsSection>
      <ErrorLine ref={reveal}>{error}</ErrorLine>
      {dialog?.kind === 'samples' && <SamplePlanners books={books} onClose={close} />}
      {dialog?.kind === 'delete' && meant && (
        <DeleteQuestion books={books} book={meant} onDelete={() => void remove(meant.id)} onClose={close} />
      )}
      {dialog?.kind === 'edit' && meant && (
        <PlannerEditor
          book={meant}
          onClose={close}
          onSave={(changed) => {
            // Only the old error of the list is cleared here. The result goes back to the editor,
            // which stays open over the list, instead of through tellRefusal.
            setError('')
            return requestCommand('book.update', { id: meant.id, ...changed })
          }}
        />
      )}
    </>
  )
}

/**
 * Shown while every planner is a sample. That test is also true of an empty list, so a bare shelf
 * gets the row as well. The touch forms have no button here, since the list below already ends
 * with a row for a new planner.
 */
const NoPlannerRow = () => (
  <KitRow>
    <BookMiniature cover={0} muted />
    <KitRowText
      title={translate('아직 플래너가 없어요')}
      detail={translate('시작일을 정해 첫 플래너를 만들어 보세요.')}
    />
    {!isTouchForm() && (
      <SmallButton tone="primary" onClick={openComposerCreate}>
        {translate('새 플래너 만들기')}
      </SmallButton>
    )}
  </KitRow>
)

/**
 * Asks before a planner is deleted and says what would be lost. The text depends on whether the
 * planner is open, damaged, synced or linked with a partner, and each of these is read live, so
 * the question changes if they do while it is open.
 */
function DeleteQuestion({
  books,
  book,
  onDelete,
  onClose,
}: {
  books: readonly BookEntry[]
  book: BookEntry
  onDelete: () => void
  onClose: () => void
}) {
  const isOpen = useMirror(({ activeId }) => activeId === book.id)
  // The hook must run on every render, so a closed planner is passed as undefined instead of
  // skipping the call.
  const written = useWrittenDayCount(isOpen ? book : undefined)
  // Null says that the days of a planner that is not open are unknown. For the open one a count
  // that is still null becomes 0: open with 12 written days gives 12, open without a count gives
  // 0, closed gives null.
  const recordedDays = isOpen ? (written ?? 0) : null
  const isSynced = useSyncView(isSyncing)
  const isDamaged = useMirror((mirror) => isDamagedIn(mirror.unreadableBooks, book.id))
  // False only in the browser, where the confirm button of an undamaged planner of one's own says
  // that it is deleted for good.
  const isKept = getBridge().kind !== 'browser'
  // The list of just this planner makes plannerOfLink answer whether the link belongs to it.
  const link = useMirror(({ partnerLinks }) => partnerLinks.find((each) => plannerOfLink([book], each)))
  // An ended or unheard link adds nothing to the question, and neither does a planner without a
  // link.
  const linked = link?.state === 'live' || link?.state === 'unsure'
  // For a damaged planner this text replaces the usual one, so the count of days, syncing and
  // keeping play no part.
  const lost = isDamaged
    ? deleteDamagedText()
    : deleteAskText(books, book, { recordedDays, isSyncing: isSynced, isKept })
  return (
    <ConfirmDialog
      danger
      cancelIsDefault={!book.isSample}
      title={deleteAskTitle(book)}
      message={linked ? `${lost}\n\n${partnerLinkText('withPlanner', { partner: link.n })}` : lost}
      confirmLabel={book.isSample || isDamaged || isKept ? translate('지우기') : translate('영구히 지우기')}
      onCancel={onClose}
      onConfirm={() => {
        // Starts the deletion and closes at once without waiting for the answer; Shelf outlives
        // the dialog and reports a refusal.
        onDelete()
        onClose()
      }}
    />
  )
}

function LikeABook() {
  // Built inside the component so that the texts are translated when drawn. The icons double as
  // keys, so each may appear only once.
  const rows: readonly (readonly [IconName, title: string, detail: string])[] = [
    [
      'arrowLeftToLine',
      translate('시작일이 첫 장이에요'),
      translate('시작일보다 앞으로는 일간도 주간도 넘어가지 않아요. 시작일은 꼭 정해야 해요.'),
    ],
    [
      'arrowRightToLine',
      translate('종료일을 정하면 그날에서 멈춰요'),
      translate('종료일이 마지막 장이 돼요. 나중에 편집에서 늘리거나 없앨 수 있어요.'),
    ],
    [
      'infinity',
      translate('종료일이 없으면 계속 넘어가요'),
      translate('끝을 정하지 않은 플래너는 오늘 이후로도 끝없이 이어져요.'),
    ],
  ]
  return (
    <SettingsSection title={translate('책처럼 넘겨요')}>
      {rows.map(([icon, title, detail]) => (
        <KitRow key={icon}>
          <KitIcon name={icon} size={18} style={{ margin: '0 4px', color: kitColors.accent }} />
          <KitRowText title={title} detail={detail} />
        </KitRow>
      ))}
    </SettingsSection>
  )
}
