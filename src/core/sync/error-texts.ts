// What a person reads when something that they asked of sync did not work.
import { isRecord } from '../base/json.ts'
import { translate } from '../texts/translate.ts'

/** "pair" is the device that lets another in, "join" the one that asks. */
export type SyncErrorContext = 'general' | 'pair' | 'join' | 'restore'

type Texts = { readonly general: string } & Partial<Record<SyncErrorContext, string>>

/**
 * With `satisfies` each entry must have a general text, while the keys stay literal for
 * `SyncErrorCode`. A type annotation of Record<string, Texts> would widen that union to any
 * string.
 */
const errorTexts = {
  'invalid-code': {
    general:
      '코드가 맞지 않거나 시간이 지났어요. 다른 기기에서 보이는 코드를 다시 확인해 주세요. 그 기기에 모르는 연결 요청이 와 있다면 [아니에요]를 눌러 주세요.',
    restore: '복구 코드가 맞지 않아요. 글자를 다시 확인해 주세요.',
  },
  'pairing-denied': {
    general: '다른 기기에서 연결을 거절했어요.',
    pair: '숫자가 여러 번 달라서 이 요청을 거절했어요. 새 기기에서 처음부터 다시 해 주세요.',
  },
  'pairing-expired': {
    general: '시간이 지났어요. 다른 기기에서 새 코드를 만들어 다시 해 주세요.',
    pair: '새 기기가 요청을 거뒀거나 시간이 지났어요. 다시 연결해 주세요.',
  },
  'digits-mismatch': { general: '새 기기 화면의 숫자와 달라요. 새 기기에 보이는 숫자 4자리를 다시 확인해 주세요.' },
  'rate-limited': {
    general: '요청이 너무 많아요. {waitText} 뒤에 다시 해 주세요.',
    join: '이 네트워크에서 코드를 여러 번 틀려서 {waitText} 동안 코드로 연결할 수 없어요. 원래 기기에서 ‘QR 코드’를 고르고 ‘연결 글 복사’로 이어 주세요.',
  },
  'code-join-paused': {
    general:
      '지금은 여러 곳에서 코드 연결이 몰려서 코드 연결을 막아 두었어요 ({waitText} 뒤에 풀려요). 원래 기기에서 ‘QR 코드’를 고르고 ‘연결 글 복사’로 이어 주세요.',
  },
  'device-limit': { general: '그룹에 기기가 10대 있어서 더 들일 수 없어요. 쓰지 않는 기기를 먼저 빼 주세요.' },
  'pairing-limit': { general: '연결을 기다리는 기기가 너무 많아요. 잠시 뒤 다시 해 주세요.' },
  'wrong-key': {
    general: '그룹 키를 풀지 못했어요. 새 코드로 다시 해 주세요.',
    restore: '복구 정보를 풀지 못했어요. 복구 코드를 다시 확인해 주세요.',
  },
  'recovery-not-found': {
    general: '이 복구 코드로 찾을 수 있는 그룹이 없어요. 가장 최근에 만든 복구 코드인지 확인해 주세요.',
  },
  'library-unavailable': {
    general: '책장 파일(library.json)을 읽지 못해서 동기화를 시작할 수 없어요. ‘데이터’에서 백업을 확인해 주세요.',
  },
  offline: { general: '인터넷에 연결되어 있지 않아요. 연결을 확인하고 다시 해 주세요.' },
  'already-in-group': { general: '이 컴퓨터는 이미 동기화 그룹에 들어 있어요.' },
  'not-in-group': { general: '동기화가 꺼져 있어요.' },
  server: { general: '동기화 서버에서 문제가 생겼어요. 잠시 뒤 다시 해 주세요.' },
  'save-failed': { general: '동기화한 기록을 이 컴퓨터에 저장하지 못했어요. 저장 공간을 확인해 주세요.' },
  'version-gone': { general: '그 버전이 없어요 (30일이 지났을 수 있어요)' },
} satisfies Record<string, Texts>

/**
 * "backup-failed" has no entry above, so `syncErrorText` shows the message that came with it, or
 * the common sentence when that is empty.
 */
export type SyncErrorCode = keyof typeof errorTexts | 'backup-failed'

/** A code with a text of its own never shows the message, which may be the server's. */
export function syncErrorText(
  code: string | undefined,
  message = '',
  context: SyncErrorContext = 'general',
  retryAfter?: number | null,
): string {
  // Only own keys count: a code such as "toString" would otherwise be found on the prototype and
  // taken for an entry.
  if (code !== undefined && Object.hasOwn(errorTexts, code)) {
    // Widened to `Texts`, so that a context can be looked up also in entries that do not have it.
    const texts: Texts = errorTexts[code as keyof typeof errorTexts]
    // A context without words of its own falls back to the general text. The wait is worked out
    // for every code, though only some texts have a place for it.
    return translate(texts[context] ?? texts.general, { waitText: waitDurationText(retryAfter) })
  }
  return message || translate(code === 'reconnected' ? '다시 연결됐어요.' : '잘 되지 않았어요. 잠시 뒤 다시 해 주세요.')
}

/**
 * Rounds up at each step, so that nobody is told to come back too early: 59 gives 59 seconds, 61
 * gives 2 minutes, 3599 gives 60 minutes and 3601 gives 2 hours.
 */
export function waitDurationText(seconds?: number | null): string {
  // Without a number a minute is assumed; zero and negative values become one second.
  const n = Math.max(1, Math.ceil(seconds ?? 60))
  if (n < 60) return translate('{n}초', { n })
  return n < 3600
    ? translate('{ceil}분', { ceil: Math.ceil(n / 60) })
    : translate('{ceil}시간', { ceil: Math.ceil(n / 3600) })
}

/**
 * Tells a full disk from any other failure by the words of the error, as the code and the message
 * may each be the one that says it. A missing code merely puts "undefined" into the searched text,
 * which matches nothing.
 */
export function backupFailureText(error: unknown): string {
  const said = isRecord(error) ? `${String(error.code)} ${String(error.message)}` : String(error)
  return /ENOSPC|EDQUOT|no space left|not enough space|quota|disk (is )?full/i.test(said)
    ? translate('이 컴퓨터의 저장 공간이 부족해서 합치기 전 백업을 만들지 못했어요.')
    : translate('합치기 전 백업 파일을 쓰지 못했어요.')
}

export const backupFailureTitle = (): string => translate('합치기 전 백업을 만들지 못했어요')

/** The person did not confirm who they are: a pane shows no error for that. */
export const isLockCanceled = (result: { ok: boolean; code?: string }): boolean =>
  !result.ok && result.code === 'lock-canceled'
