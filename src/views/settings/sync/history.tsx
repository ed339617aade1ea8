// The earlier versions of one day or one week, and going back to one of them.
import { useEffect, useState } from 'react'
import { formatDayKey, parseDayKey } from '../../../core/calendar/local-dates.ts'
import { startOfWeek, weekKeyOf } from '../../../core/calendar/weeks.ts'
import { type VersionRow, versionRows, versionTimeText } from '../../../core/sync/pane/versions.ts'
import type { HistoryPage } from '../../../core/sync/view.ts'
import { useWeekStart } from '../../../store/device/week-start.ts'
import { mirrorStore, useMirror } from '../../../store/shared/mirror.ts'
import { useSyncView } from '../../../store/shared/sync-view.ts'
import { ConfirmDialog, KitRow, KitRowText } from '../../../ui/adaptive.tsx'
import { requestCommand } from '../../../ui/commands.ts'
import { SmallButton } from '../../../ui/controls/small-button.tsx'
import { KitIcon } from '../../../ui/icons/icon.tsx'
import { useNow } from '../../../ui/state/now.ts'
import { failureText, useOneAtATime } from './asking.ts'
import { Badge, BusyLine, SyncToneLine } from './blocks.tsx'
import { useSyncLook } from './surroundings.ts'

/**
 * Without an initial page the choice starts from what the planner window shows.
 */
export interface HistoryProps {
  readonly initial?: HistoryPage | undefined
  readonly onClose: () => void
}

/**
 * The choice always keeps the date it was given, and the key of the week is derived from it for
 * the request. Switching from day to week and back therefore returns to the same day. With weeks
 * that begin on Monday, a chosen Wednesday gives a label with the Monday two days before.
 */
export function useHistoryChoice(initial: HistoryPage | undefined) {
  const { text, touch } = useSyncLook()
  const weekStart = useWeekStart()
  // Worked out once at mount; turning a page in the planner later does not move the choice.
  const [choice, setChoice] = useState(() => initial ?? shownPage(touch))
  const { bookId, kind, date } = choice
  const day = parseDayKey(date)
  // A date that cannot be parsed is used as it stands for the label.
  const firstDay = day ? formatDayKey(startOfWeek(day, weekStart)) : date
  return {
    ...choice,
    planners: useMirror((mirror) => mirror.books).filter(({ isSample }) => !isSample),
    // Takes just the fields that change: a new kind leaves the planner and the date alone.
    choose: (change: Partial<HistoryPage>) => setChoice({ ...choice, ...change }),
    page: { bookId, kind, date: kind === 'week' ? weekKeyOf(date, weekStart) : date },
    label: kind === 'week' ? text('history.weekOf', { dayKey: firstDay }) : date,
  }
}

/** The touch forms have no right click, so there it opens on the very page that is shown. */
function shownPage(followsPage: boolean): HistoryPage {
  // Reads the store once without subscribing, as this only supplies a starting value.
  const { books, activeId, nav } = mirrorStore.getState()
  const planners = books.filter(({ isSample }) => !isSample)
  const isOpen = planners.some(({ id }) => id === activeId)
  // An open sample or an unknown id falls back to the first real planner, and without any planner
  // the id is empty.
  const bookId = (isOpen ? activeId : planners[0]?.id) ?? ''
  if (followsPage && isOpen && nav.kind === 'weekly') return { bookId, kind: 'week', date: nav.week || nav.day }
  // Off touch the day of the planner is taken whatever kind of page is open. On touch it counts
  // only if a real planner is open on a daily page. In the other cases, or with an empty day, it
  // becomes today.
  const showsDay = !followsPage || (isOpen && nav.kind === 'daily')
  return { bookId, kind: 'day', date: (showsDay && nav.day) || formatDayKey(new Date()) }
}

interface VersionsProps {
  readonly page: HistoryPage
  readonly label: string
}

/** Each page has a list of its own: a late answer or a line about another day has nowhere to land. */
export const Versions = (props: VersionsProps) => <VersionsOfPage key={Object.values(props.page).join()} {...props} />

/**
 * Keeps the list, its messages and the restore for a single page. Because Versions keys it by the
 * values of the page, another page gets a fresh component and none of this state has to be reset
 * by hand.
 */
function VersionsOfPage({ page: given, label }: VersionsProps) {
  const { text, said, touch } = useSyncLook()
  // Callers may build a new page object on each render. Holding on to the first one keeps the
  // effect below from asking again each time, and nothing is lost, as other values mean another
  // key.
  const [page] = useState(given)
  // Null stands for a list that is not there yet, an empty array for a page without versions; the
  // two are drawn differently.
  const [versions, setVersions] = useState<readonly VersionRow[] | null>(null)
  // A counter whose value means nothing: raising it makes the effect below run again.
  const [loads, setLoads] = useState(0)
  const [loadError, setLoadError] = useState('')
  const [restoreError, setRestoreError] = useState('')
  const [done, setDone] = useState('')
  // The seq of the one version that is unfolded; opening another folds it up.
  const [expanded, setExpanded] = useState<number | null>(null)
  const [restoring, setRestoring] = useState<VersionRow | null>(null)
  const [busy, run] = useOneAtATime()
  // One tick a minute is enough to keep the texts for the times of the versions current.
  const now = useNow(60_000).getTime()

  // An edit reaches the server seconds after it was made, and so does a restore: until then the list calls an older version current.
  const lastSyncAt = useSyncView((view) => view.lastSyncAt)
  useEffect(() => {
    // Each run of the effect has its own flag. When a sync or a reload starts the next run, the
    // cleanup lowers the old flag, so a slow earlier answer cannot overwrite a later one.
    let newest = true
    void requestCommand('sync.history', page).then((answer) => {
      if (!newest) return
      // An answer without data leaves the list as it is, so a failed refresh after a sync shows
      // its error under the versions already loaded.
      if (answer.data) setVersions(versionRows(page.kind, answer.data))
      setLoadError(said(failureText(answer, text('history.failed'))))
    })
    return () => void (newest = false)
    // oxlint-disable-next-line react/exhaustive-effect-dependencies
  }, [page, loads, lastSyncAt, said, text])

  // Empties the list first, so the loading row comes back. A refresh caused by a sync does not
  // pass here and leaves the old rows standing until the answer comes.
  function reload(): void {
    setVersions(null)
    setLoadError('')
    setLoads((count) => count + 1)
  }

  // The dialog closes before the work begins, and the messages of an earlier restore are cleared.
  // After a failure the list is left alone and only the error is shown.
  function restore({ seq, at }: VersionRow): void {
    setRestoring(null)
    run(async () => {
      setDone('')
      setRestoreError('')
      // What is replaced stays as a version only if the server has had it.
      await requestCommand('sync.now')
      // The page names the planner and the day or week, and seq picks the version within it.
      const answer = await requestCommand('sync.history.restore', { ...page, seq })
      if (!answer.ok) return setRestoreError(said(failureText(answer, text('history.notRestored'))))
      // Reload does not touch this message, so it stays to be read while the list loads again.
      setDone(text('history.restored', { versionTime: versionTimeText(at, now) }))
      reload()
    })
  }

  // The first row turns from the loading line into a retry button once loading has failed with no
  // list there. A version without a preview cannot be unfolded, and the current one has no restore
  // button. Of the two errors, the one from a restore is shown first.
  return (
    <>
      <div className={`sy-versions ${touch ? 'qm-group' : 'kit-card'}`}>
        {!versions && (
          <KitRow>
            {loadError ? (
              <SmallButton icon="refresh" onClick={reload}>
                {text('again')}
              </SmallButton>
            ) : (
              <BusyLine>{text('history.loading', { label })}</BusyLine>
            )}
          </KitRow>
        )}
        {versions?.length === 0 && (
          <KitRow>
            <KitRowText title={text('history.none')} detail={text('history.noneWhy', { label })} />
          </KitRow>
        )}
        {versions?.map((version) => (
          <KitRow key={version.seq} style={{ flexWrap: 'wrap', rowGap: 6 }}>
            <button
              type="button"
              className="qm-ui sy-version"
              aria-expanded={version.seq === expanded}
              disabled={version.preview.length === 0}
              onClick={() => setExpanded(version.seq === expanded ? null : version.seq)}
            >
              <KitIcon name="chevronRight" size={12} />
              <KitRowText
                title={
                  <span className="sy-titled">
                    <span>{versionTimeText(version.at, now)}</span>
                    {version.current && <Badge>{text('history.current')}</Badge>}
                  </span>
                }
                detail={
                  <>
                    {version.change && <span className="sy-change">{version.change}</span>}
                    {version.summary}
                  </>
                }
              />
            </button>
            {!version.current && (
              <SmallButton title={text('history.restoreHelp')} disabled={busy} onClick={() => setRestoring(version)}>
                {text('history.restore')}
              </SmallButton>
            )}
            {version.seq === expanded && (
              <ul className="sy-preview">
                {version.preview.map((line, index) => (
                  <li key={index}>{line}</li>
                ))}
              </ul>
            )}
          </KitRow>
        ))}
      </div>
      <SyncToneLine tone="error">{restoreError || loadError}</SyncToneLine>
      <SyncToneLine tone="ok">{done}</SyncToneLine>
      {restoring && (
        <ConfirmDialog
          title={text('history.ask', { versionTime: versionTimeText(restoring.at, now) })}
          message={text('history.askWhy', { label, summary: restoring.summary })}
          confirmLabel={text('history.restore')}
          onCancel={() => setRestoring(null)}
          onConfirm={() => restore(restoring)}
        />
      )}
    </>
  )
}
