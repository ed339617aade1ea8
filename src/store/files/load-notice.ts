// What the person is told when files could not be opened. It seldom happens, so no start loads these words. Whoever reads them is
// frightened: they say what happened, that nothing is lost, and what to press. Paths and reasons are in the log.
import type { DamagedFile } from '../../bridge/members/storage.ts'
import { josa } from '../../core/texts/josa.ts'
import { translate } from '../../core/texts/translate.ts'
import type { FailureRecord, Notice } from '../types.ts'
import { backupsNotice } from './backups-notice.ts'

type FileNotice = Omit<Notice, 'id'>

/** What came of loading in spite of the failures. */
export interface LoadOutcome {
  /** The planner that was made because none could be read. */
  readonly fresh: string | null
  readonly opened: string | null
}

const object = (name: string) => josa(name, '을', '를')

export function loadNotices(failures: readonly FailureRecord[], outcome: LoadOutcome): FileNotice[] {
  const planners = failures.filter(({ what }) => what === 'book')
  const [first] = planners
  const title =
    planners.length > 1
      ? translate('플래너 파일 {n}개를 열지 못했어요', { n: planners.length })
      : first && titleOf(first)
  const names = planners.length > 1 ? translate('열지 못한 플래너: {names}.', { names: namesOf(planners) }) : ''
  return [
    ...(title ? [backupsNotice(title, `${names} ${openedLine(outcome)}`.trim())] : []),
    ...(planners.length < failures.length
      ? [goOnNotice('library', translate('플래너 목록 파일을 열지 못했어요'), planners.length === 0)]
      : []),
  ]
}

/** For a planner that turns out to be unreadable while another one is open. */
export function openNotice({ name }: FailureRecord): FileNotice {
  const title = name
    ? translate('‘{name}’{josa} 열 수 없어요', { name, josa: object(name) })
    : translate('플래너 파일을 열 수 없어요')
  return backupsNotice(title, translate('파일은 그대로 두었어요.'))
}

const namesOf = (planners: readonly FailureRecord[]) => planners.flatMap(({ name }) => name || []).join(', ')

function titleOf({ name }: FailureRecord): string {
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

function goOnNotice(goOnWithout: DamagedFile, title: string, isAllThere = true): FileNotice {
  const way = translate('‘{action}’를 누르면 상한 파일은 따로 두고, 지금 보이는 대로 다시 저장해요.', {
    action: translate('이대로 계속하기'),
  })
  const message = isAllThere ? `${translate('플래너에 쓴 것은 모두 그대로 있어요.')} ${way}` : way
  return { level: 'error', title, message, action: { goOnWithout } }
}

/** For the settings that all planners share. */
export const sharedNotice = (): FileNotice =>
  goOnNotice('shared', translate('형광펜 세트와 타임테이블 표시를 읽지 못했어요'))

export const settingsNotice = (): FileNotice => goOnNotice('settings', translate('이 기기의 설정을 읽지 못했어요'))
