// The pane about where the planners lie, about taking one out as a file and in again, and about the automatic backups.
import { useEffect, useState } from 'react'
import { getBridge } from '../../../../bridge/current.ts'
import type { BookFileInfo } from '../../../../bridge/records.ts'
import { useWrittenDayCount } from '../../../../ui/state/written-days.ts'
import { splitMinutes } from '../../../../core/base/text.ts'
import type { BookEntry } from '../../../../core/records/types.ts'
import { savedFileText } from '../../../../core/settings/file-texts.ts'
import { translate, translateInContext } from '../../../../core/texts/translate.ts'
import { useMirror } from '../../../../store/shared/mirror.ts'
import { KitFooter } from '../../../../ui/adaptive.tsx'
import { KitButton } from '../../../../ui/controls/buttons.tsx'
import { ActionRow } from '../../../../ui/lists/grouped.tsx'
import { SettingsRowLine, SettingsSection, ValueRow } from '../../../../ui/lists/setting-rows.tsx'
import { isTouchForm } from '../../../../ui/state/device.ts'
import type { SettingsPaneProps } from '../../registry.ts'
import { AutomaticBackups } from './automatic-backups.tsx'
import { DataResultLine } from './result-line.tsx'
import { type DataWork, useDataWork } from './work.ts'
import './data.css'

/**
 * Gathers the values for both forms of the file section once, so that the desk and touch layouts
 * follow the same rules on what may be done.
 */
export function DataPane({ go }: SettingsPaneProps) {
  // Files and backups share this one object. Its busy flag therefore blocks the buttons of both
  // while either works, and its single last result shows up beside the part that asked for it.
  const work = useDataWork()
  // Undefined while no listed planner is the active one. The name then falls back to a general
  // word and exporting is disabled, but importing stays possible.
  const open = useMirror(({ books, activeId }) => books.find(({ id }) => id === activeId))
  const blocked = useMirror((mirror) => mirror.blocked)
  // Two hooks are called inside this literal, useMirror for the count and useFileInfo for the
  // file. Neither may be moved behind a condition.
  const files: FilesProps = {
    work,
    bookName: open?.name ?? translate('펼친 플래너'),
    count: useMirror((mirror) => mirror.books.length),
    saved: savedFileText(useFileInfo(open?.id)),
    mayImport: !work.busy && !blocked,
    mayExport: !work.busy && !blocked && open !== undefined,
  }
  return (
    <>
      {isTouchForm() ? <TouchFiles {...files} /> : <DeskFiles {...files} />}
      <Records book={open} bookName={files.bookName} />
      <AutomaticBackups work={work} mayImport={files.mayImport} onReport={() => go('about')} />
    </>
  )
}

interface FilesProps {
  readonly work: DataWork
  readonly bookName: string
  readonly count: number
  /** When the open planner was last written. */
  readonly saved: string
  /**
   * False while work is running or the mirror is blocked; mayExport needs an open planner as well.
   */
  readonly mayImport: boolean
  readonly mayExport: boolean
}

/**
 * Used wherever the form is not a touch one, which includes a browser window. The folder button is
 * therefore disabled unless the bridge is the desktop one, and an unknown folder shows a dash.
 */
function DeskFiles({ work, bookName, count, saved, mayImport, mayExport }: FilesProps) {
  const folder = useMirror((mirror) => mirror.dataDir)
  const { kind, storage } = getBridge()
  return (
    <div>
      <SettingsSection title={translate('데이터 폴더')}>
        <ValueRow title={translate('저장 폴더')}>{folder ? <code className="da-path">{folder}</code> : '—'}</ValueRow>
        <ValueRow title={translate('플래너 파일')}>
          {translate('books 폴더에 한 권당 하나씩 · {n}권', { n: count })}
        </ValueRow>
        <ValueRow title={translate('마지막 저장')}>{saved}</ValueRow>
        <SettingsRowLine wrap>
          <KitButton
            small
            icon="folder"
            title={translate('플래너 파일이 든 폴더를 탐색기에서 열어요')}
            disabled={kind !== 'desktop'}
            onClick={() => void storage.revealDataDir()}
          >
            {translate('탐색기에서 보기')}
          </KitButton>
          <KitButton
            small
            icon="upload"
            title={translate('지금 펼친 ‘{bookName}’ 플래너를 파일 하나로 저장해요', { bookName })}
            disabled={!mayExport}
            onClick={work.exportPlanner}
          >
            {translate('백업 내보내기…')}
          </KitButton>
          <KitButton
            small
            icon="download"
            title={translate('백업 파일을 새 플래너 한 권으로 되살려요')}
            disabled={!mayImport}
            onClick={work.importFile}
          >
            {translate('백업 가져오기…')}
          </KitButton>
        </SettingsRowLine>
      </SettingsSection>
      <DataResultLine result={work.resultAt('files')} />
      <KitFooter>
        {translate(
          '백업 내보내기는 지금 펼친 ‘{bookName}’ 한 권을 파일 하나로 저장해요. Mac 의 Quillmoor 에서도 그대로 가져올 수 있어요. 백업 가져오기는 그 파일(Mac 에서 내보낸 백업도)을 새 플래너로 되살리고, 지금 있는 플래너는 그대로 둬요.',
          { bookName },
        )}
      </KitFooter>
    </div>
  )
}

/**
 * Here the result line stands inside the section, under the two actions, whereas the desk layout
 * puts it below the section.
 */
const TouchFiles = ({ work, bookName, count, saved, mayImport, mayExport }: FilesProps) => (
  <>
    <SettingsSection title={translateInContext('storage', '저장')}>
      <ValueRow title={translate('저장 위치')}>{translate('이 기기 · Quillmoor 앱 공간')}</ValueRow>
      <ValueRow title={translate('플래너 파일')}>{translate('{n}권 · 한 권당 파일 하나', { n: count })}</ValueRow>
      <ValueRow title={translate('마지막 저장')}>{saved}</ValueRow>
    </SettingsSection>
    <SettingsSection
      title={translate('백업')}
      footer={translate(
        '백업 내보내기는 지금 펼친 ‘{bookName}’ 한 권을 파일 하나로 공유해요 (Drive · 파일 앱에 저장 · 다른 기기로 보내기). 백업 가져오기는 그 파일을 새 플래너로 되살리고, 지금 있는 플래너는 그대로 둬요. Mac · Windows · iPhone 의 Quillmoor 백업 파일도 그대로 읽어요. 기기의 Google 백업이 켜져 있으면 플래너도 함께 백업돼요.',
        { bookName },
      )}
    >
      <ActionRow
        icon="shareTray"
        label={translate('백업 내보내기…')}
        spoken={translate('백업 내보내기 — 지금 펼친 ‘{bookName}’ 플래너를 파일 하나로 내보내요 (공유 창)', {
          bookName,
        })}
        disabled={!mayExport}
        busy={work.busy}
        onClick={work.exportPlanner}
      />
      <ActionRow
        icon="download"
        label={translate('백업 가져오기…')}
        spoken={translate('백업 가져오기 — 백업 파일을 새 플래너 한 권으로 되살려요')}
        disabled={!mayImport}
        onClick={work.importFile}
      />
      <DataResultLine result={work.resultAt('files')} />
    </SettingsSection>
  </>
)

/**
 * The tasks and minutes come from the mirror's stats, while the days are counted from the planner
 * entry passed in.
 */
function Records({ book, bookName }: { book: BookEntry | undefined; bookName: string }) {
  // Null is no count and shows a dash, unlike 0, which is shown as a number of days.
  const recordedDays = useWrittenDayCount(book)
  const tasks = useMirror(({ stats }) => stats.tasks)
  // The total is kept in minutes and split for display, so 150 reads as 2 hours and 30 minutes.
  const [h, m] = splitMinutes(useMirror(({ stats }) => stats.paintedMinutes))
  return (
    <SettingsSection title={translate('‘{bookName}’에 담긴 기록', { bookName })}>
      <ValueRow title={translate('기록한 날')}>
        {recordedDays === null ? '—' : translate('{recordedDays}일', { recordedDays })}
      </ValueRow>
      <ValueRow title={translate('적은 할 일')}>{translate('{tasks}개', { tasks })}</ValueRow>
      <ValueRow title={translate('칠한 시간')}>{translate('{h}시간 {m}분', { h, m })}</ValueRow>
    </SettingsSection>
  )
}

/**
 * Milliseconds between two looks at the file, so the time of the last save shown can lag by about
 * 5 seconds.
 */
const LOOK_EVERY_MS = 5000

/**
 * Asks for the file's details at once and then at every interval, as nothing here reports a save.
 * Gives null without a planner, before the first answer and after a failed request.
 */
function useFileInfo(id: string | undefined): BookFileInfo | null {
  // The answer is kept together with the id it was asked for, so that it can be checked against
  // the planner open now.
  const [known, setKnown] = useState<{ readonly id: string; readonly file: BookFileInfo | null } | null>(null)
  useEffect(() => {
    if (id === undefined) return
    const look = async () => {
      // A failure becomes null and replaces the earlier answer; the timer keeps running, so the
      // next look can bring the details back.
      const file = await getBridge()
        .shell.bookFileInfo(id)
        .catch(() => null)
      setKnown({ id, file })
    }
    void look()
    const timer = setInterval(() => void look(), LOOK_EVERY_MS)
    // Stops the timer when the planner changes or the pane closes. A request already sent still
    // answers, which is why the id is compared below.
    return () => clearInterval(timer)
  }, [id])
  // After a change from planner a to b, `known` still holds a's file until b's answer comes. The
  // comparison gives null for that time instead of the wrong planner's save time.
  return known && known.id === id ? known.file : null
}
