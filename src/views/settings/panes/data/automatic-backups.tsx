// The backups that the program makes by itself, and bringing a planner out of one.
import { Fragment, useEffect, useRef, useState } from 'react'
import { getBridge } from '../../../../bridge/current.ts'
import type { BackupBook, BackupEntry } from '../../../../bridge/records.ts'
import { backupLabel, kilobytesText } from '../../../../core/settings/file-texts.ts'
import { translate } from '../../../../core/texts/translate.ts'
import { KitFooter, KitRow, KitRowText } from '../../../../ui/adaptive.tsx'
import { SmallButton } from '../../../../ui/controls/small-button.tsx'
import { KitIcon } from '../../../../ui/icons/icon.tsx'
import { SettingsSection } from '../../../../ui/lists/setting-rows.tsx'
import { kitColors } from '../../../../ui/look/colours.ts'
import { isTouchForm } from '../../../../ui/state/device.ts'
import { askedBackups } from '../../asked-backups.ts'
import { DataResultLine } from './result-line.tsx'
import type { DataWork } from './work.ts'

interface BackupsProps {
  readonly work: DataWork
  /**
   * Separate from `work`, since importing can also be ruled out while no work is running.
   */
  readonly mayImport: boolean
  /** Leads to where a fault is reported. */
  readonly onReport: () => void
}

/**
 * A failed request counts as an empty list. Without the catch the state would stay null and the
 * whole section would remain unseen.
 */
const listBackups = () =>
  getBridge()
    .shell.listBackups()
    .catch(() => [])

/**
 * Making a backup and importing from one both end in listAfter, which reads the list anew. The
 * work settles even when it failed, as its errors become a result, so the list is refreshed in
 * that case too.
 */
export function AutomaticBackups({ work, mayImport, onReport }: BackupsProps) {
  // Null means that the list has not arrived yet and nothing is drawn; an empty array means that
  // there are no backups, which is said in a row.
  const [backups, setBackups] = useState<readonly BackupEntry[] | null>(null)
  // Holds the `day` of the one unfolded backup, so opening another folds the first. Being a key
  // and not an index, it still fits after the list is read anew.
  const [unfolded, setUnfolded] = useState<string | null>(null)
  useEffect(() => void listBackups().then(setBackups), [])
  const place = useRef<HTMLDivElement>(null)
  const asked = askedBackups.use()
  // Something else in the settings can ask for this section to be scrolled into view. The request
  // may come before the list, when there is no element to scroll to yet, so the effect waits for
  // both.
  useEffect(() => {
    if (!asked || !backups) return
    place.current?.scrollIntoView({ block: 'start' })
    // Clearing the request makes it count once. Otherwise each new reading of the list would
    // scroll the pane back here.
    askedBackups.set(false)
  }, [asked, backups])
  if (!backups) return null
  // A folder may have come, or turned out to be gone.
  const listAfter = (done: Promise<void>) => void done.then(listBackups).then(setBackups)
  // The entry 'deleted' gathers removed planners and is no backup of a day. Two dated folders plus
  // that entry give 2.
  const made = backups.filter(({ day }) => day !== 'deleted').length
  // In a browser the button and the note are dropped, and the empty list has its own explanation.
  const makesBackups = getBridge().kind !== 'browser'
  const action = makesBackups && (
    <SmallButton
      icon="refresh"
      title={translate('지금까지 쓴 것을 모두 담아 백업을 하나 더 만들어요')}
      disabled={work.busy}
      onClick={() => listAfter(work.backupNow())}
    >
      {translate('지금 백업')}
    </SmallButton>
  )
  return (
    <div ref={place}>
      <SettingsSection
        title={translate('자동 백업')}
        trailing={made > 0 ? translate('{n}개', { n: made }) : null}
        action={action}
      >
        {backups.length === 0 && (
          <KitRow>
            <KitRowText
              title={translate('아직 자동 백업이 없어요')}
              detail={
                makesBackups
                  ? translate('앱을 켤 때마다 하루 한 번 저절로 만들어요.')
                  : translate('브라우저 버전에서는 자동 백업을 만들지 않아요.')
              }
            />
          </KitRow>
        )}
        {backups.map((backup) => {
          // The rows inside are keyed by planner id plus time of deletion, because one planner can
          // occur more than once among the deleted ones. That same time becomes part of the folder
          // asked for when such a planner is imported.
          const open = backup.day === unfolded
          return (
            <Fragment key={backup.day}>
              <BackupRow backup={backup} open={open} onToggle={() => setUnfolded(open ? null : backup.day)} />
              {(open ? backup.books : []).map((book) => (
                <KitRow key={book.id + (book.deleted ?? '')} style={{ paddingLeft: 36, background: kitColors.nested }}>
                  <KitRowText title={book.name} detail={bookDetail(book)} />
                  <SmallButton
                    title={
                      book.deleted
                        ? translate('지울 때의 내용을 플래너 한 권으로 되살려요')
                        : translate('이 날의 내용을 새 플래너 한 권으로 되살려요 (지금 플래너는 그대로)')
                    }
                    disabled={!mayImport}
                    onClick={() => listAfter(work.importBackup(backup.day, book))}
                  >
                    {translate('새 플래너로 가져오기')}
                  </SmallButton>
                </KitRow>
              ))}
            </Fragment>
          )
        })}
      </SettingsSection>
      <DataResultLine result={work.resultAt('backups')} />
      {makesBackups && <BackupsNote onReport={onReport} />}
    </div>
  )
}

/**
 * `deleted` is a stamp that backupLabel can read, and it is set just for planners from the deleted
 * ones; others show their size alone.
 */
const bookDetail = ({ size, deleted }: BackupBook): string =>
  deleted
    ? `${translate('{time}에 지움', { time: backupLabel(deleted) })} · ${kilobytesText(size)}`
    : kilobytesText(size)

/**
 * The kind of backup is read from `day`: 'deleted' gets a fixed title, and an underscore in it
 * marks a backup made by hand. Changing how the folders are named would change these labels.
 */
function BackupRow({
  backup: { day, path, books },
  open,
  onToggle,
}: {
  backup: BackupEntry
  open: boolean
  onToggle: () => void
}) {
  const count = translate('플래너 {n}권', { n: books.length })
  return (
    <KitRow>
      <button type="button" className="qm-ui da-backup" aria-expanded={open} onClick={onToggle}>
        <KitIcon name="chevronRight" size={12} />
        <KitRowText
          title={day === 'deleted' ? translate('지운 플래너') : backupLabel(day)}
          detail={day.includes('_') ? `${count} · ${translate('직접 만든 백업')}` : count}
        />
      </button>
      {!isTouchForm() && (
        <SmallButton
          icon="folder"
          title={translate('이 백업 폴더 열기')}
          onClick={() => getBridge().shell.revealPath(path)}
        >
          {translate('폴더')}
        </SmallButton>
      )}
    </KitRow>
  )
}

/** Where the link stands in its sentence. */
const LINK = '\ufffc'

/**
 * The link is a button inside a sentence whose word order depends on the language, so the place of
 * the link is left to the translation.
 */
function BackupsNote({ onReport }: { onReport: () => void }) {
  // The three sentences are joined and then cut at the mark that was filled in for {link}. This
  // needs exactly one mark in the text: without it the button would land at the end, and whatever
  // follows a second one would be lost.
  const [before, after] = [
    translate('앱을 켤 때 하루 한 번 모든 플래너를 통째로 복사해 두고, 최근 14일치만 남겨요.'),
    translate('직접 만든 백업은 최근 10개를 남겨요.'),
    translate(
      '잘못 지우거나 고쳤을 때 그날의 내용을 새 플래너로 가져와 확인할 수 있어요. 지원이 필요하면 {link}로 알려 주세요.',
      { link: LINK },
    ),
  ]
    .join(' ')
    .split(LINK)
  return (
    <KitFooter>
      {before}
      <button type="button" className="qm-ui da-link" onClick={onReport}>
        {translate('정보 → 버그 신고')}
      </button>
      {after}
    </KitFooter>
  )
}
