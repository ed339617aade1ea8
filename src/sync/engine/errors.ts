// What can go wrong in sync, and how the server's answers become failures that a person can be told of.
import { isRecord, type PlainRecord } from '../../core/base/json.ts'
import { type SyncErrorCode, syncErrorText } from '../../core/sync/error-texts.ts'
import { translate } from '../../core/texts/translate.ts'

/** The server refused a request. */
export class SyncHttpError extends Error {
  override readonly name = 'SyncHttpError'
  readonly status: number
  readonly code: string
  /** In seconds. */
  readonly retryAfter: number | null
  /** The "error" member of the answer. */
  readonly detail: PlainRecord

  constructor(status: number, detail: PlainRecord = {}, retryAfter: unknown = detail.retryAfter) {
    super(typeof detail.message === 'string' ? detail.message : `HTTP ${status}`)
    this.status = status
    this.code = typeof detail.code === 'string' ? detail.code : `http_${status}`
    this.retryAfter = typeof retryAfter === 'number' && Number.isFinite(retryAfter) ? retryAfter : null
    this.detail = detail
  }
}

/** No answer of the server came. The request may have reached it all the same. */
export class NetworkError extends Error {
  override readonly name = 'NetworkError'
}

/** Something sealed does not open, or holds what it should not. */
export class CryptoError extends Error {
  override readonly name = 'CryptoError'
}

/** A record was written by a later version of the program. */
export class RecordVersionError extends Error {
  override readonly name = 'RecordVersionError'
}

/** What the engine's callers get. */
export class SyncEngineError extends Error {
  override readonly name = 'SyncEngineError'
  readonly code: SyncErrorCode
  readonly retryAfter: number | null

  constructor(code: SyncErrorCode, cause?: unknown, message?: string) {
    const retryAfter = cause instanceof SyncHttpError ? cause.retryAfter : null
    super(message ?? syncErrorText(code, '', 'general', retryAfter), { cause })
    this.code = code
    this.retryAfter = retryAfter
  }
}

export function isRefusal(error: unknown, status: number, code?: string): error is SyncHttpError & { status: number } {
  return error instanceof SyncHttpError && error.status === status && (code === undefined || error.code === code)
}

export function isTransient(error: unknown): boolean {
  return (
    error instanceof NetworkError || (error instanceof SyncHttpError && (error.status === 429 || error.status >= 500))
  )
}

const codesOfRefusals = new Map<string, SyncErrorCode>([
  ['device_limit', 'device-limit'],
  ['pairing_limit', 'pairing-limit'],
  ['code_join_paused', 'code-join-paused'],
])

export function engineErrorOf(error: unknown): unknown {
  if (error instanceof NetworkError) return new SyncEngineError('offline', error)
  if (error instanceof CryptoError) return new SyncEngineError('wrong-key', error)
  if (!(error instanceof SyncHttpError)) return error
  return new SyncEngineError(
    codesOfRefusals.get(error.code) ?? (error.status === 429 ? 'rate-limited' : 'server'),
    error,
  )
}

/** A request made for the person. `meanings` says what a status stands for in this one. */
export async function serverCall<T>(
  request: Promise<T>,
  meanings: Readonly<Record<number, SyncErrorCode>> = {},
): Promise<T> {
  try {
    return await request
  } catch (error) {
    const code = error instanceof SyncHttpError ? meanings[error.status] : undefined
    throw code ? new SyncEngineError(code, error) : engineErrorOf(error)
  }
}

/** For a request to remove something: these statuses say that it is gone already. */
export async function unlessGone(request: Promise<unknown>, ...statuses: number[]): Promise<void> {
  try {
    await request
  } catch (error) {
    if (!statuses.some((status) => isRefusal(error, status))) throw engineErrorOf(error)
  }
}

export function quotaMessage({ detail: { usage, provisional } }: SyncHttpError): string {
  const n = isRecord(usage) && typeof usage.limit === 'number' ? Math.round(usage.limit / 2 ** 20) : 50
  return provisional === true
    ? translate('동기화 저장 공간({n}MB)이 가득 찼어요. 기기를 하나 더 연결하면 50MB 까지 쓸 수 있어요.', { n })
    : translate('동기화 저장 공간({n}MB)이 가득 찼어요.', { n })
}

/** The code of an answer that was not read to its end. */
export const TOO_LONG = 'answer_too_long'

export function serverErrorMessage({ status, code }: SyncHttpError): string {
  if (code === TOO_LONG) return translate('동기화 서버가 너무 큰 답을 보내서 받지 않았어요.')
  if (status >= 500) return translate('동기화 서버에 잠깐 문제가 있어요.')
  if (status === 404) return translate('동기화 서버에서 찾지 못한 것이 있어요.')
  if (status === 409) return translate('다른 기기와 부딪혀서 다음에 다시 보내요.')
  return translate('동기화 서버가 요청을 받지 않았어요 ({code}).', { code })
}
