// What the list of planners allows and says.
import { formatYmd } from '../calendar/date-texts.ts'
import { civilOfKey } from '../calendar/day-key.ts'
import { dayOfStamp } from '../calendar/local-dates.ts'
import type { BookEntry } from '../records/types.ts'
import { josa } from '../texts/josa.ts'
import { translate } from '../texts/translate.ts'

/**
 * The order counts: the first planner that is not a sample is the one named in the notes below.
 */
type Shelf = readonly BookEntry[]

/**
 * `isSample` may be left out, and such a planner counts as one's own. The filter keeps the order
 * of the shelf.
 */
const ownOf = (books: Shelf) => books.filter((book) => !book.isSample)
const hasSample = (books: Shelf) => books.some((book) => book.isSample)
/**
 * The Korean object particle depends on how the name ends, so it is worked out here and handed
 * over beside the name: ‘일정’ takes 을.
 */
const asObject = ({ name }: Pick<BookEntry, 'name'>) => ({ name, josa: josa(name, '을', '를') })

/** The sample planner is the built-in one without a kind. */
export const hasSampleOrDemo = (books: Shelf, kind: string): boolean =>
  books.some((book) => book.isSample && (book.sampleKind ?? 'sample') === kind)

export function deleteBlockedHelp(books: Shelf): string {
  return hasSample(books)
    ? translate(
        '내 플래너는 적어도 한 권은 있어야 해요 (예시 플래너는 세지 않아요). 새 플래너를 만든 뒤에 지울 수 있어요.',
      )
    : translate('플래너는 적어도 한 권은 있어야 해요. 새 플래너를 만든 뒤에 지울 수 있어요.')
}

export function booksPaneNote(books: Shelf, activeId: string | null): string {
  const own = ownOf(books)
  const open = books.find((book) => book.id === activeId)
  const sentences = [translate('플래너마다 기록, 형광펜, 기본 컬러, D-day 가 따로 있어요.')]
  // Three cases in order of preference: an open planner of one's own passes on its colours,
  // otherwise the first own one does and is named, and without any the defaults apply.
  if (open && !open.isSample)
    sentences.push(translate('새 플래너는 지금 펼친 플래너의 형광펜과 기본 컬러를 이어받아요.'))
  else if (own[0])
    sentences.push(
      translate('새 플래너는 예시 플래너 대신 내 첫 플래너 ‘{name}’의 형광펜과 기본 컬러를 이어받아요.', {
        name: own[0].name,
      }),
    )
  else sentences.push(translate('새 플래너는 기본 형광펜과 기본 컬러로 시작해요.'))
  // With no planner of one's own the sentence is left out, as it speaks of the single one that has
  // to stay.
  if (own.length === 1)
    sentences.push(
      hasSample(books)
        ? translate(
            '내 플래너가 한 권뿐일 때는 지울 수 없어요 (예시 플래너는 세지 않아요). 새 플래너를 만든 뒤에 지울 수 있어요.',
          )
        : translate('플래너가 한 권뿐일 때는 지울 수 없어요. 새 플래너를 만든 뒤에 지울 수 있어요.'),
    )
  return sentences.join(' ')
}

export const sampleAddedText = (name: string): string => translate('{name}{josa} 책장에 넣었어요.', asObject({ name }))

export const deleteAskTitle = (book: BookEntry): string => translate('‘{name}’{josa} 지울까요?', asObject(book))

export const deleteDamagedText = (): string => translate('책장에서만 빠져요. 읽지 못한 파일은 지우지 않고 그대로 둬요.')

/**
 * `recordedDays` does two jobs in `deleteAskText`: it is the number shown, and null also means
 * that no other planner will be opened after the deletion.
 */
export interface DeletionFacts {
  /** Known of the open planner only, and null for every other. */
  readonly recordedDays: number | null
  /** Other devices have the planner too, and lose it with this one. */
  readonly isSyncing: boolean
  /** Its file goes among the backups, from where it can be brought back. */
  readonly isKept: boolean
}

/**
 * Both null and 0 take the wording without a number, so "0 days" is never shown.
 */
const lostText = (n: number | null): string =>
  n
    ? translate('이 플래너의 기록(기록한 날 {n}일)과 형광펜·D-day 설정이 모두 지워져요.', { n })
    : translate('이 플래너의 기록과 형광펜·D-day 설정이 모두 지워져요.')

const lostForeverText = (n: number | null): string =>
  n
    ? translate('이 플래너의 기록(기록한 날 {n}일)과 형광펜·D-day 설정이 모두 영구히 지워져요. 되돌릴 수 없어요.', {
        n,
      })
    : translate('이 플래너의 기록과 형광펜·D-day 설정이 모두 영구히 지워져요. 되돌릴 수 없어요.')

/**
 * Builds the question as paragraphs with a blank line between them: what is lost, the effect on
 * other devices, which planner opens next, and how to get it back or keep a copy. A sample gets
 * the first and third at most.
 */
export function deleteAskText(
  books: Shelf,
  book: BookEntry,
  { recordedDays, isSyncing, isKept }: DeletionFacts,
): string {
  const others = books.filter(({ id }) => id !== book.id)
  // Compared with null and not by truth, because an open planner with 0 written days still needs a
  // successor. One's own come before samples, and if no other planner is left this is undefined
  // and the paragraph drops out.
  const next = recordedDays === null ? undefined : (ownOf(others)[0] ?? others[0])
  const lost = book.isSample
    ? translate(
        '앱이 꽂아 둔 예시 플래너예요. 지워도 내 플래너와 기록에는 아무 영향이 없어요. 여기에 직접 적어 본 것은 함께 지워져요.',
      )
    : (isKept ? lostText : lostForeverText)(recordedDays)
  // Paragraphs that do not apply are false or undefined here, and the filter removes them before
  // joining, so no empty gaps appear.
  return [
    lost,
    !book.isSample && isSyncing && translate('동기화하는 다른 기기에서도 모두 지워져요.'),
    next && translate('지우고 나면 ‘{name}’{josa} 펼쳐요.', asObject(next)),
    !book.isSample &&
      (isKept
        ? translate(
            '마음이 바뀌면 ‘데이터 → 자동 백업 → 지운 플래너’에서 되살릴 수 있어요. 최근에 지운 50권을 남겨 둬요.',
          )
        : translate('남겨 두고 싶다면 먼저 펼친 뒤 ‘데이터 → 백업 내보내기’로 보관하세요.')),
  ]
    .filter(Boolean)
    .join('\n\n')
}

/** A planner's period in the short form of the touch forms. What is no date is shown as it is. */
export function bookDateText(start: string, end: string | undefined): string {
  const words = (stamp: string) => {
    const day = civilOfKey(dayOfStamp(stamp))
    return day ? formatYmd(...day) : stamp
  }
  return end === undefined ? translate('{f}부터', { f: words(start) }) : `${words(start)} – ${words(end)}`
}
