// The earlier versions of one day or one week, and going back to one of them.
import { useEffect, useState } from 'react'
import { formatDayKey, parseDayKey } from '../../../core/calendar/local-dates.ts'
import { startOfWeek, weekKeyOf } from '../../../core/calendar/weeks.ts'
import { type VersionRow, versionRows, versionTimeText } from '../../../core/sync/pane/versions.ts'
import type { HistoryPage } from '../../../core/sync/view.ts'
import { useWeekStart } from '../../../store/device/week-start.ts'
import { mirrorStore, useMirror } from '../../../store/shared/mirror.ts'
import { ConfirmDialog, KitRow, KitRowText } from '../../../ui/adaptive.tsx'
import { requestCommand } from '../../../ui/commands.ts'
import { SmallButton } from '../../../ui/controls/small-button.tsx'
import { useNow } from '../../../ui/state/now.ts'
import { failureText, useOneAtATime } from './asking.ts'
import { Badge, BusyLine, SyncToneLine } from './blocks.tsx'
import { useSyncLook } from './surroundings.ts'

export interface HistoryProps {
  readonly initial?: HistoryPage | undefined
  readonly onClose: () => void
}

export function useHistoryChoice(initial: HistoryPage | undefined) {
  const { text, touch } = useSyncLook()
  const weekStart = useWeekStart()
  const [choice, setChoice] = useState(() => initial ?? shownPage(touch))
  const { bookId, kind, date } = choice
  const day = parseDayKey(date)
  const firstDay = day ? formatDayKey(startOfWeek(day, weekStart)) : date
  return {
    ...choice,
    planners: useMirror((mirror) => mirror.books).filter(({ isSample }) => !isSample),
    choose: (change: Partial<HistoryPage>) => setChoice({ ...choice, ...change }),
    page: { bookId, kind, date: kind === 'week' ? weekKeyOf(date, weekStart) : date },
    label: kind === 'week' ? text('history.weekOf', { dayKey: firstDay }) : date,
  }
}

/** The touch forms have no right click, so there it opens on the very page that is shown. */
function shownPage(followsPage: boolean): HistoryPage {
  const { books, activeId, nav } = mirrorStore.getState()
  const planners = books.filter(({ isSample }) => !isSample)
  const isOpen = planners.some(({ id }) => id === activeId)
  const bookId = (isOpen ? activeId : planners[0]?.id) ?? ''
  if (followsPage && isOpen && nav.kind === 'weekly') return { bookId, kind: 'week', date: nav.week || nav.day }
  const showsDay = !followsPage || (isOpen && nav.kind === 'daily')
  return { bookId, kind: 'day', date: (showsDay && nav.day) || formatDayKey(new Date()) }
}

interface VersionsProps {
  readonly page: HistoryPage
  readonly label: string
}

/** Each page has a list of its own: a late answer or a line about another day has nowhere to land. */
export const Versions = (props: VersionsProps) => <VersionsOfPage key={Object.values(props.page).join()} {...props} />

function VersionsOfPage({ page: given, label }: VersionsProps) {
  const { text, said, touch } = useSyncLook()
  const [page] = useState(given)
  const [versions, setVersions] = useState<readonly VersionRow[] | null>(null)
  const [loads, setLoads] = useState(0)
  const [error, setError] = useState('')
  const [done, setDone] = useState('')
  const [expanded, setExpanded] = useState<VersionRow | null>(null)
  const [restoring, setRestoring] = useState<VersionRow | null>(null)
  const [busy, run] = useOneAtATime()
  const now = useNow(60_000).getTime()

  useEffect(() => {
    void requestCommand('sync.history', page).then((answer) => {
      if (answer.data) setVersions(versionRows(page.kind, answer.data))
      setError(said(failureText(answer, text('history.failed'))))
    })
    // oxlint-disable-next-line react/exhaustive-effect-dependencies
  }, [page, loads, said, text])

  function reload(): void {
    setVersions(null)
    setError('')
    setLoads((count) => count + 1)
  }

  function restore({ seq, at }: VersionRow): void {
    setRestoring(null)
    run(async () => {
      setDone('')
      const answer = await requestCommand('sync.history.restore', { ...page, seq })
      if (!answer.ok) return setError(said(failureText(answer, text('history.notRestored'))))
      setDone(text('history.restored', { versionTime: versionTimeText(at, now) }))
      reload()
    })
  }

  return (
    <>
      <div className={`sy-versions ${touch ? 'qm-group' : 'kit-card'}`}>
        {!versions && (
          <KitRow>
            {error ? (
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
        {versions?.map((version, at) => (
          <KitRow key={at} style={{ flexWrap: 'wrap', rowGap: 6 }}>
            <button
              type="button"
              className="qm-ui sy-version"
              aria-expanded={version === expanded}
              disabled={version.preview.length === 0}
              onClick={() => setExpanded(version === expanded ? null : version)}
            >
              <KitRowText
                title={
                  <span className="sy-titled">
                    <span>{versionTimeText(version.at, now)}</span>
                    {version.current && <Badge>{text('history.current')}</Badge>}
                  </span>
                }
                detail={version.summary}
              />
            </button>
            {!version.current && (
              <SmallButton title={text('history.restoreHelp')} disabled={busy} onClick={() => setRestoring(version)}>
                {text('history.restore')}
              </SmallButton>
            )}
            {version === expanded && (
              <ul className="sy-preview">
                {version.preview.map((line, index) => (
                  <li key={index}>{line}</li>
                ))}
              </ul>
            )}
          </KitRow>
        ))}
      </div>
      <SyncToneLine tone="error">{error}</SyncToneLine>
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
