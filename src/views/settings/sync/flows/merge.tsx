// What joining and restoring share: the look at the merge before it begins, and the backup that is made for it.
import { useEffect, useState } from 'react'
import { getBridge } from '../../../../bridge/current.ts'
import { isRecord } from '../../../../core/base/json.ts'
import { backupFailureText, backupFailureTitle } from '../../../../core/sync/error-texts.ts'
import { namesWithoutDropped, plannerListText } from '../../../../core/sync/pane/lists.ts'
import { ConfirmDialog, KitCheck, KitRow, KitRowText } from '../../../../ui/adaptive.tsx'
import { requestCommand } from '../../../../ui/commands.ts'
import { SmallButton } from '../../../../ui/controls/small-button.tsx'
import { SettingsSection } from '../../../../ui/lists/setting-rows.tsx'
import { SyncNotice } from '../blocks.tsx'
import { useSyncLook } from '../surroundings.ts'

interface EmptyPlanner {
  readonly id: string
  readonly name: string
}

/** Without the list the merge may still begin. */
const LIST_WITHIN_MS = 10_000

/**
 * Command data arrives untyped, so each entry is checked before use. One without a string id and a
 * string name is filtered out, and the other entries still count.
 */
const isEmptyPlannerEntry = (entry: unknown): entry is EmptyPlanner =>
  isRecord(entry) && typeof entry.id === 'string' && typeof entry.name === 'string'

/** Planners without a word in them are left out, unless the person keeps them. */
export function useEmptyPlanners() {
  // Null means that no answer has come yet, which is what ready reports; an empty array means
  // there is nothing to offer.
  const [empty, setEmpty] = useState<readonly EmptyPlanner[] | null>(null)
  // Holds the exceptions, not the choice itself: a planner that nobody touched is dropped by
  // default.
  const [kept, setKept] = useState<readonly string[]>([])
  useEffect(() => {
    // Asked once per mount. An answer whose data is not an array becomes an empty list, so ready
    // still turns true and nothing is dropped.
    void requestCommand('sync.emptyBooks', {}, LIST_WITHIN_MS).then(({ data }) =>
      setEmpty(Array.isArray(data) ? data.filter(isEmptyPlannerEntry) : []),
    )
  }, [])
  // The ids to drop are worked out on each render and not stored. With a and b empty and b kept,
  // drop is [a]; toggling b takes it out of kept and gives [a, b].
  return {
    ready: empty !== null,
    empty: empty ?? [],
    drop: (empty ?? []).map(({ id }) => id).filter((id) => !kept.includes(id)),
    toggle: (id: string) => setKept(kept.includes(id) ? kept.filter((other) => other !== id) : [...kept, id]),
  }
}

/**
 * The hook's result is passed in and not made here, so that what the person ticks is the same drop
 * list that the caller sends with its command.
 */
interface MergePreviewProps {
  readonly localBooks: readonly string[]
  readonly merge: ReturnType<typeof useEmptyPlanners>
  readonly busy: boolean
}

export function MergePreview({ localBooks, merge: { empty, drop, toggle }, busy }: MergePreviewProps) {
  const { text } = useSyncLook()
  // The list of books holds names while the choice holds ids, so the dropped ids are turned into
  // names before they are taken out. An empty text afterwards selects the sentence for no books.
  const dropped = empty.filter(({ id }) => drop.includes(id)).map(({ name }) => name)
  const books = plannerListText(namesWithoutDropped(localBooks, dropped))
  return (
    <SettingsSection title={text('merge.title')} footer={text('merge.backup')}>
      {empty.map(({ id, name }) => (
        <KitRow key={id}>
          <KitCheck
            on={drop.includes(id)}
            disabled={busy}
            label={<KitRowText title={text('merge.drop', { name })} detail={text('merge.dropWhy')} />}
            onChange={() => toggle(id)}
          />
        </KitRow>
      ))}
      <KitRow>
        <ul className="sy-bullets">
          <li>{books ? text('merge.books', { books }) : text('merge.noBooks')}</li>
          <li>{text('merge.overlap')}</li>
          <li>{text('merge.sample')}</li>
        </ul>
      </KitRow>
    </SettingsSection>
  )
}

/**
 * Draws nothing for a null, undefined or empty folder, so callers can pass the field as it is.
 */
export function BackupNotice({ folder }: { readonly folder: string | null | undefined }) {
  const { text, touch } = useSyncLook()
  if (!folder) return null
  const reveal = (
    <SmallButton onClick={() => getBridge().shell.revealPath(folder)}>{text('merge.openBackup')}</SmallButton>
  )
  // The button that reveals the folder is left out on touch; the notice itself stays.
  return (
    <SyncNotice
      tone="info"
      icon={touch ? 'archiveFill' : 'folder'}
      title={text('merge.backedUp')}
      actions={!touch && reveal}
    >
      {text('merge.backedUpHow')}
    </SyncNotice>
  )
}

/**
 * An empty reason is allowed: the dialog then falls back to the general backup text.
 */
interface BackupFailedProps {
  readonly reason: string
  readonly confirmLabel: string
  readonly onCancel: () => void
  readonly onConfirm: () => void
}

/**
 * The label and both callbacks go through to the dialog unchanged by way of the rest spread. Going
 * on without a backup is marked as the dangerous answer, and cancel is the default one.
 */
export function BackupFailedConfirm({ reason, ...answers }: BackupFailedProps) {
  const { text, said } = useSyncLook()
  return (
    <ConfirmDialog
      title={backupFailureTitle()}
      message={`${said(reason || backupFailureText(null))} ${text('merge.noBackup')}`}
      cancelLabel={text('goBack')}
      danger
      cancelIsDefault
      {...answers}
    />
  )
}
