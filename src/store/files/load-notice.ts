// What the person is told when files could not be opened. It seldom happens, so no start loads these words.
import { translate } from '../../core/texts/translate.ts'
import { josa } from '../../core/texts/josa.ts'
import type { FailureRecord, Notice } from '../types.ts'

type FileNotice = Omit<Notice, 'id'>

/** What came of loading in spite of the failures. */
export interface LoadOutcome {
  readonly libraryUnreadable: boolean
  readonly bookCount: number
  /** The planner that was made because none could be read. */
  readonly fresh: string | null
  readonly opened: string | null
}

const object = (name: string) => josa(name, '을', '를')

export function loadNotice(failures: readonly FailureRecord[], outcome: LoadOutcome): FileNotice | null {
  const [first] = failures
  if (!first) return null
  return errorNotice(
    failures.length > 1 ? translate('플래너 파일 {n}개를 열지 못했어요', { n: failures.length }) : titleOf(first),
    [
      ...failures.map(failureBlock),
      untouched(),
      outcome.libraryUnreadable && shelfLine(outcome.bookCount),
      openedLine(failures, outcome),
      helpLine(),
    ],
  )
}

/** For a planner that turns out to be unreadable while another one is open. */
export function openNotice(failure: FailureRecord, openName: string | null): FileNotice {
  const { name } = failure
  return errorNotice(
    name
      ? translate('‘{name}’{josa} 열 수 없어요', { name, josa: object(name) })
      : translate('플래너 파일을 열 수 없어요'),
    [
      failureBlock(failure),
      untouched(),
      openName !== null && translate('지금 펼친 ‘{activeName}’ 그대로예요.', { activeName: openName }),
      helpLine(),
    ],
  )
}

function errorNotice(title: string, paragraphs: readonly (string | false | null)[]): FileNotice {
  return { level: 'error', title, message: paragraphs.filter(Boolean).join('\n\n'), action: 'revealData' }
}

function titleOf({ what, name }: FailureRecord): string {
  if (what === 'library') return translate('플래너 목록 파일을 열지 못했어요')
  return name
    ? translate('‘{name}’{josa} 열지 못했어요', { name, josa: object(name) })
    : translate('플래너 파일을 열지 못했어요')
}

function failureBlock({ what, bookId, name, error, quarantined }: FailureRecord): string {
  const isLibrary = what === 'library'
  const head = isLibrary
    ? translate('플래너 목록 (library.json)')
    : translate('‘{name}’ 파일', { name: name || translate('이름 없는 플래너') })
  const original = isLibrary ? 'library.json' : bookId && `books/${bookId.toUpperCase()}.json`
  const copy = quarantined
    ? translate('복사본: {relative}', { relative: insideDataFolder(quarantined) })
    : translate('복사본은 만들지 못했어요 (원본은 그대로 있어요).')
  return [`${head}: ${error}`, original && translate('원본: {original}', { original }), copy].filter(Boolean).join('\n')
}

function insideDataFolder(path: string): string {
  return /(?:books\/|library\.json).*$/.exec(path.replaceAll('\\', '/'))?.[0] ?? path
}

const untouched = () =>
  translate('원본 파일은 손대지 않았고, 아무것도 덮어쓰지 않았어요. 앱을 쓰는 동안 그 파일에는 저장하지 않아요.')

function shelfLine(n: number): string {
  if (!n)
    return translate(
      'books 폴더에서 읽을 수 있는 플래너를 찾지 못했어요. 새로 만드는 플래너는 books 폴더에 따로 저장돼요.',
    )
  return [
    translate('그래서 books 폴더의 플래너 파일 {n}개로 책장을 임시로 꾸몄어요 (이름은 ‘되찾은 플래너’).', { n }),
    translate('기록은 플래너마다 그대로 저장되지만, 이번에 플래너 이름 · 표지 · 기간을 바꾼 것은 저장되지 않아요.'),
  ].join(' ')
}

function openedLine(failures: readonly FailureRecord[], { fresh, opened }: LoadOutcome): string | null {
  if (fresh !== null)
    return translate(
      '읽을 수 있는 플래너가 없어서 새 플래너 ‘{freshBook}’{josa} 만들어 펼쳤어요. 여기에 쓰는 것은 새 파일에 저장돼요.',
      { freshBook: fresh, josa: object(fresh) },
    )
  if (opened === null || !failures.some((failure) => failure.what === 'book')) return null
  return translate('대신 ‘{opened}’{josa} 펼쳤어요.', { opened, josa: object(opened) })
}

const helpLine = () =>
  [
    translate('‘폴더 열기’로 파일이 있는 곳을 볼 수 있어요.'),
    translate('파일이 고쳐지면 다음에 열 때 그대로 열려요.'),
    translate('도움이 필요하면 설정 → 정보 → 버그 신고로 알려 주세요.'),
  ].join(' ')
