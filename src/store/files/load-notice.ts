// What the person is told when files could not be opened. It seldom happens, so no start loads these words. Whoever reads them is
// frightened: they say what happened, that nothing is lost, and what to press. Paths and reasons are in the log.
import { josa } from '../../core/texts/josa.ts'
import { translate } from '../../core/texts/translate.ts'
import type { FailureRecord, Notice } from '../types.ts'
import { backupsNotice } from './backups-notice.ts'

type FileNotice = Omit<Notice, 'id'>

/** What came of loading in spite of the failures. */
export interface LoadOutcome {
  readonly bookCount: number
  /** The planner that was made because none could be read. */
  readonly fresh: string | null
  readonly opened: string | null
}

const object = (name: string) => josa(name, '을', '를')

export function loadNotice(failures: readonly FailureRecord[], outcome: LoadOutcome): FileNotice | null {
  const [first] = failures
  if (!first) return null
  const title =
    failures.length > 1 ? translate('플래너 파일 {n}개를 열지 못했어요', { n: failures.length }) : titleOf(first)
  return failures.every(({ what }) => what === 'library') && outcome.bookCount > 0
    ? listNotice(title)
    : backupsNotice(title, openedLine(outcome))
}

/** For a planner that turns out to be unreadable while another one is open. */
export function openNotice({ name }: FailureRecord): FileNotice {
  const title = name
    ? translate('‘{name}’{josa} 열 수 없어요', { name, josa: object(name) })
    : translate('플래너 파일을 열 수 없어요')
  return backupsNotice(title, translate('파일은 그대로 두었어요.'))
}

function titleOf({ what, name }: FailureRecord): string {
  if (what === 'library') return translate('플래너 목록 파일을 열지 못했어요')
  return name
    ? translate('‘{name}’{josa} 열지 못했어요', { name, josa: object(name) })
    : translate('플래너 파일을 열지 못했어요')
}

function openedLine({ fresh, opened }: LoadOutcome): string {
  if (fresh !== null)
    return translate('파일은 그대로 두고 새 플래너 ‘{fresh}’{josa} 만들어 펼쳤어요.', { fresh, josa: object(fresh) })
  if (opened !== null)
    return translate('파일은 그대로 두고 대신 ‘{opened}’{josa} 펼쳤어요.', { opened, josa: object(opened) })
  return translate('파일은 그대로 두었어요.')
}

const listNotice = (title: string): FileNotice => ({
  level: 'error',
  title,
  message: translate(
    '플래너에 쓴 것은 모두 그대로 있어요. 목록은 백업을 보고 다시 꾸몄고, 지금은 이름이나 표지를 바꿔도 저장되지 않아요.',
  ),
  inFolder: translate('폴더에서 library.json 을 다른 곳으로 옮기면 다음에 열 때부터 다시 저장돼요.'),
  action: 'revealData',
})

/** For the settings that all planners share. */
export const sharedNotice = (): FileNotice => ({
  level: 'error',
  title: translate('형광펜 세트와 타임테이블 표시를 읽지 못했어요'),
  message: translate('플래너에 쓴 것은 모두 그대로 있어요. 지금은 세트나 표시를 바꿔도 저장되지 않아요.'),
  inFolder: translate('폴더에서 shared-settings.json 을 다른 곳으로 옮기면 새로 시작할 수 있어요.'),
  action: 'revealData',
})
