// The client of the sync server: one method for each of its endpoints, and the group's socket.
import { isRecord, type PlainRecord } from '../../core/base/json.ts'
import { isText } from '../../core/records/reading.ts'
import { exchangeBeside } from './beside.ts'
import type { PairingMode } from './code-keys.ts'
import { isRefusal, NetworkError, SyncHttpError, TOO_LONG } from './errors.ts'
import { exchange, type Fetch } from './exchange.ts'
import { answers, type Auth, isSeq, type RecordWrite, type WriteResult } from './protocol.ts'
import { type GroupSocket, type MakeSocket, openGroupSocket, type SocketHandlers } from './group-socket.ts'

export interface TransportOptions {
  readonly baseUrl: string
  /**
   * With a fetch given, long calls use it too and stay in this thread, since #call turns to
   * exchangeBeside only without one.
   */
  readonly fetch?: Fetch
  readonly makeSocket?: MakeSocket
  readonly timeoutMs?: number
}

/** What is longer is handed to the browser beside the window, which would stand still for it. */
const LONG_CHARACTERS = 2 ** 14

/**
 * Counts ct alone, summed over the batch: two writes of 8,192 characters reach the limit of 16,384
 * together, though neither does alone.
 */
const areLong = (writes: readonly RecordWrite[]): boolean =>
  writes.reduce((sum, { ct }) => sum + ct.length, 0) >= LONG_CHARACTERS

interface Call {
  readonly body?: unknown
  readonly token?: string
  /** Its body is, or its answer may be. */
  readonly isLong?: boolean
  /** A 409 is an answer here, not a refusal. */
  readonly mayConflict?: true
}

/**
 * Most methods name an endpoint and the guard its answer must pass, then go through #inGroup or
 * straight to #ask, and both end in #call. A caller meets two kinds of error: NetworkError when no
 * usable answer came, SyncHttpError when the server refused or the answer was too long.
 */
export class HttpTransport {
  /**
   * Everything but fetch has a value after the constructor. fetch stays optional because its
   * absence decides how #call sends.
   */
  readonly #options: TransportOptions & Required<Omit<TransportOptions, 'fetch'>>

  constructor({ baseUrl, ...options }: TransportOptions) {
    // The order matters: given options replace the defaults, and the base address comes last
    // without its trailing slashes, since "/v1" is appended to it.
    this.#options = {
      makeSocket: (url, protocols) => new WebSocket(url, protocols),
      timeoutMs: 30_000,
      ...options,
      baseUrl: baseUrl.replace(/\/+$/, ''),
    }
  }

  /**
   * Sent without a token, as the device belongs to no group yet; the answer is its membership.
   */
  createGroup = (body: { deviceName: string }) => this.#ask('POST', path`/groups`, answers.membership, { body })
  groupInfo = (auth: Auth) => this.#inGroup(auth, 'GET', '', answers.record)
  deleteGroup = (auth: Auth) => this.#inGroup(auth, 'DELETE', '', answers.nothing)

  createPairing = (auth: Auth, body: { codeHash: string; wrappedKey: string; expiresIn: number; mode: PairingMode }) =>
    this.#inGroup(auth, 'POST', '/pairings', answers.pairing, body)
  pairingStatus = (auth: Auth, id: string) => this.#inGroup(auth, 'GET', path`/pairings/${id}`, answers.status)
  cancelPairing = (auth: Auth, id: string) => this.#inGroup(auth, 'DELETE', path`/pairings/${id}`, answers.nothing)
  approvePairing = (auth: Auth, id: string, body: { deviceId: string }) =>
    this.#inGroup(auth, 'POST', path`/pairings/${id}/approve`, answers.nothing, body)
  /**
   * Outside the group's path and without a token: the device knows only the code's hash until the
   * answer comes.
   */
  claimPairing = (body: { codeHash: string; deviceName: string; mode: PairingMode; nonce: string }) =>
    this.#ask('POST', '/pairings/claim', answers.claim, { body })
  pollJoin = (auth: Auth, id: string) => this.#inGroup(auth, 'POST', path`/pairings/${id}/join`, answers.status)
  withdrawJoin = (auth: Auth, id: string) => this.#inGroup(auth, 'DELETE', path`/pairings/${id}/join`, answers.nothing)

  /**
   * Both values are numbers and need no encoding. The size of the answer is unknown beforehand, so
   * the caller says whether to expect a long one.
   */
  changes = (auth: Auth, since: number, limit: number, { isLong = false } = {}) =>
    this.#inGroup(auth, 'GET', `/changes?since=${since}&limit=${limit}`, answers.changes, undefined, isLong)
  history = (auth: Auth, rid: string) =>
    this.#inGroup(auth, 'GET', path`/records/${rid}/history`, answers.history, undefined, true)

  /** The id "me" names the device that asks. */
  devices = (auth: Auth) => this.#inGroup(auth, 'GET', '/devices', answers.devices)
  renameDevice = (auth: Auth, id: string, name: string) =>
    this.#inGroup(auth, 'PATCH', path`/devices/${id}`, answers.nothing, { name })
  removeDevice = (auth: Auth, id: string) => this.#inGroup(auth, 'DELETE', path`/devices/${id}`, answers.nothing)

  /**
   * The place lies outside the group, so the token goes along by itself and the gid travels in the
   * body.
   */
  putRecovery = ({ token }: Auth, id: string, body: { gid: string; wrappedKey: string; authHash: string }) =>
    this.#ask('PUT', path`/recovery/${id}`, answers.nothing, { body, token })
  getRecovery = (id: string) => this.#ask('GET', path`/recovery/${id}`, answers.recovery)
  joinByRecovery = (id: string, body: { auth: string; deviceName: string }) =>
    this.#ask('POST', path`/recovery/${id}/join`, answers.membership, { body })

  /**
   * Calls #call directly, because #ask would drop the status that tells a conflict from a written
   * record.
   */
  async putRecord({ gid, token }: Auth, body: RecordWrite): Promise<WriteResult> {
    const call = { body, token, mayConflict: true, isLong: areLong([body]) } as const
    const { status, json } = await this.#call('POST', path`/groups/${gid}/records`, call)
    const answer = isRecord(json) ? json : {}
    if (status !== 409) return writtenOf(answer)
    // The conflict's fields may stand at the top or inside `error`. {"error":{"seq":7}} gives seq
    // 7; where both have a field, the top one wins.
    const conflict = conflictOf({ ...(isRecord(answer.error) && answer.error), ...answer })
    if (!conflict) throw new SyncHttpError(409, { code: 'conflict', message: 'a conflict without a sequence number' })
    return conflict
  }

  /** One result for each write; null when the server takes no batches. */
  async putRecords(auth: Auth, writes: readonly RecordWrite[]): Promise<WriteResult[] | null> {
    try {
      const isLong = areLong(writes)
      const { results } = await this.#inGroup(auth, 'POST', '/records/batch', answers.batch, { writes }, isLong)
      // Results are matched by position and confirmed by rid. A missing or misplaced one makes
      // only its own write refused, so no write is taken as stored on another's result.
      return writes.map(({ rid }, at) => {
        const result = results[at]
        if (result?.rid !== rid) return { kind: 'refused', detail: {} }
        if (result.error !== undefined) return { kind: 'refused', detail: { ...result, code: result.error } }
        return result.conflict ? (conflictOf(result) ?? { kind: 'refused', detail: {} }) : writtenOf(result)
      })
    } catch (error) {
      // Only these two mean that the endpoint does not exist. Any other error, such as a 404
      // because the group is gone, goes on to the caller.
      if (isRefusal(error, 405) || isRefusal(error, 404, 'not_found')) return null
      throw error
    }
  }

  openSocket({ gid, token }: Auth, handlers: SocketHandlers, options: { live: boolean; pings: boolean }): GroupSocket {
    const { baseUrl, makeSocket } = this.#options
    // Only the first four letters are replaced, so http becomes ws and https becomes wss.
    const url = `${baseUrl.replace(/^http/, 'ws')}/v1${path`/groups/${gid}/ws`}`
    return openGroupSocket(makeSocket, { url, token, ...options }, handlers)
  }

  /**
   * `rest` is appended as it stands, so callers must have encoded any id in it with `path`.
   */
  #inGroup<T>(
    { gid, token }: Auth,
    method: string,
    rest: string,
    fits: (json: unknown) => json is T,
    body?: unknown,
    isLong = false,
  ) {
    return this.#ask(method, path`/groups/${gid}` + rest, fits, { body, token, isLong })
  }

  async #ask<T>(method: string, where: string, fits: (json: unknown) => json is T, call: Call = {}): Promise<T> {
    const { json } = await this.#call(method, where, call)
    // A success status alone proves nothing: a hotel's login page also comes with 200. What does
    // not fit counts as a network failure, not as a refusal.
    if (!fits(json)) throw notTheServer()
    return json
  }

  async #call(method: string, where: string, { body, token, mayConflict, isLong }: Call) {
    const { baseUrl, fetch, timeoutMs } = this.#options
    const request = { url: `${baseUrl}/v1${where}`, method, token, body, timeoutMs, isLong: isLong === true }
    // The catch covers the exchange alone. The errors thrown further down keep their own type and
    // status.
    const answer = await (isLong && !fetch ? exchangeBeside(request) : exchange(request, fetch)).catch(
      (error: unknown) => {
        throw new NetworkError('the server was not reached', { cause: error })
      },
    )
    const { ok, status, json, retryAfter, isTooLong } = answer
    // Must come before the check of `ok`, since an answer that is too long may well have status
    // 200.
    if (isTooLong) throw new SyncHttpError(502, { code: TOO_LONG })
    if (ok || (mayConflict && status === 409)) return { status, json }
    const detail = isRecord(json) && isRecord(json.error) ? json.error : {}
    // Number(null) would be 0, a wait of no time. Undefined leaves room for the retryAfter in the
    // body.
    throw new SyncHttpError(status, detail, retryAfter === null ? undefined : Number(retryAfter))
  }
}

/** What is put into a path stays one segment of it. */
function path(fixed: TemplateStringsArray, ...segments: string[]): string {
  // Only the inserted values are encoded, not the fixed parts: the gid "a/b" gives /groups/a%2Fb.
  return String.raw(fixed, ...segments.map(encodeURIComponent))
}

const notTheServer = () => new NetworkError('the answer is not that of a sync server')

function writtenOf({ seq }: PlainRecord): WriteResult {
  // Zero passes isSeq but cannot be the number of a written record, so it confirms nothing. A
  // conflict may carry it.
  if (!isSeq(seq) || seq === 0) throw notTheServer()
  return { kind: 'written', seq }
}

function conflictOf({ seq, ct }: PlainRecord): WriteResult | null {
  // Without a valid seq there is no conflict to report, and each caller decides what null means. A
  // missing ct is allowed and stays undefined.
  return isSeq(seq) ? { kind: 'conflict', seq, ct: isText(ct) ? ct : undefined } : null
}
