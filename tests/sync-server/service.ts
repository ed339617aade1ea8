// A sync server for development and tests, in memory. It knows requests and connections but no network, and shares no code with the
// engine, so that a misunderstanding on one side shows.
import { createHash } from 'node:crypto'
import { type Connection, type Device, Group, type Json, MAX_DEVICES, Refusal, textIn } from './group.ts'
import {
  approveOffer,
  cancelOffer,
  claimOffer,
  createOffer,
  isOpen,
  offerStatus,
  pollJoin,
  withdrawJoin,
} from './offers.ts'
import { changes, history, putRecord, putRecords } from './records.ts'

/**
 * One count for the whole service, not one for each group or caller.
 */
const WRONG_CODES = { most: 5, forMs: 600_000 }

export interface Request {
  readonly method: string
  readonly url: string
  readonly authorization?: string | null
  readonly body?: string
}

export interface Answer {
  readonly status: number
  readonly headers: Record<string, string>
  readonly body: string
}

export interface Attached {
  receive(text: string): void
  closed(): void
}

/**
 * Holds all state in memory, and its public fields are the switches by which a test changes the
 * server's behaviour while it runs. Requests come in through `handle`, connections through
 * `attach`, and both find their device with `#member`.
 */
export class SyncService {
  readonly groups = new Map<string, Group>()
  quotaBytes = 50 * 1_048_576
  takesBatches = true
  /**
   * Moves the server's clock, so a test can let offers, old versions and wrong codes run out
   * without waiting.
   */
  aheadMs = 0
  /** So many of the next record writes are carried out without an answer. */
  answersToLose = 0
  /** Hears everything that the server is ever sent. */
  overhear: (text: string) => void = () => {}
  /**
   * Times of wrong codes, oldest first, because they are only ever appended and filtered.
   */
  #wrongCodes: number[] = []

  now(): number {
    return Date.now() + this.aheadMs
  }

  /** As after the loss of its disk; groups and devices stay. */
  forgetRecords(): void {
    for (const group of this.groups.values()) {
      group.records.clear()
      // Sequence numbers start again from 1, so a device may ask for changes since a number that
      // is higher than the head.
      group.head = group.usedBytes = 0
    }
  }

  /** Keeps a backup of its records. Answers what sets them back to it; groups and devices stay as they are. */
  backUpRecords(): () => void {
    // The list of records is copied but the arrays of versions are shared, which holds as long as
    // a write replaces the array and does not change it.
    const kept = [...this.groups.values()].map((group) => {
      const { records, head, usedBytes } = group
      return { group, records: [...records], head, usedBytes }
    })
    // Can be called more than once. A group made after the backup is not touched.
    return () => {
      for (const { group, records, ...counts } of kept) {
        group.records.clear()
        for (const [rid, versions] of records) group.records.set(rid, versions)
        // `counts` is what remains of the entry, head and usedBytes. Numbers given out after the
        // backup will be given out again for other writes.
        Object.assign(group, counts)
      }
    }
  }

  /** Null when the answer is lost. */
  handle(request: Request): Answer | null {
    // Before routing, so that refused requests are heard as well.
    this.overhear(`${request.url} ${request.body ?? ''}`)
    try {
      const body = this.#route(request)
      // Reached only when the write was not refused as a whole, so the records have changed
      // although the sender never learns it. A refusal thrown by the route gets its answer and
      // uses up none of the count. Batches count as one.
      if (request.method === 'POST' && request.url.includes('/records') && this.answersToLose > 0) {
        this.answersToLose--
        return null
      }
      // Routes that return nothing end as 204 without a body.
      return body ? answer(200, body) : { status: 204, headers: {}, body: '' }
    } catch (error) {
      // Anything else that is thrown, such as a URIError from a badly encoded path, becomes a
      // plain 400.
      const { status, body } = error instanceof Refusal ? error : new Refusal(400, 'bad_request')
      return answer(
        status,
        { error: body },
        typeof body.retryAfter === 'number' ? { 'retry-after': String(body.retryAfter) } : {},
      )
    }
  }

  /** A connection that may not be there is closed with the code that says why. */
  attach(url: string, protocols: readonly string[], connection: Omit<Connection, 'live'>): Attached | null {
    // The token travels in the name of a subprotocol, since a browser cannot put an authorization
    // header on a WebSocket.
    const token = protocols.find((name) => name.startsWith('quillmoor.auth.'))?.slice('quillmoor.auth.'.length)
    let group: Group, device: Device
    try {
      ;[group, device] = this.#member(/^\/v1\/groups\/([^/]+)\/ws$/.exec(url)?.[1] ?? '', token)
    } catch (error) {
      // A url of another form gives an empty group id and so ends as 4404. A token that is unknown
      // or still waiting falls to 1008.
      connection.close({ device_removed: 4401, group_not_found: 4404 }[(error as Refusal).message] ?? 1008)
      return null
    }
    // A fresh object for each connection, so that the comparisons with `own` below tell it from
    // one that came before or after it.
    const own: Connection = { ...connection, live: protocols.includes('quillmoor.live.1') }
    const replaced = device.connection
    // Set before the old connection is closed. If that closing leads to its `closed()`, the check
    // there no longer matches, and the new connection is not deleted.
    device.connection = own
    replaced?.close(4000)
    // Tells the device at once how far the records have come, so it need not wait for the next
    // write to see that it is behind.
    own.send(JSON.stringify({ head: group.head }))
    group.tellPresence()
    return {
      // What still arrives on a replaced connection is dropped.
      receive: (text) => device.connection === own && this.#relay(group, device, text),
      closed() {
        if (device.connection !== own) return
        delete device.connection
        group.tellPresence()
      },
    }
  }

  /**
   * Drafts are passed on and never stored: a member that is not connected, or did not offer the
   * live protocol, misses them.
   */
  #relay(group: Group, from: Device, text: string): void {
    this.overhear(text)
    if (text === 'ping') return from.connection?.send('pong')
    const { draft, q } = parsed(text) ?? {}
    // A message of the wrong form or length is dropped without an answer, and the connection stays
    // open.
    if (typeof draft !== 'string' || draft.length > 32_000 || typeof q !== 'string') return
    for (const { id, connection } of group.members)
      if (id !== from.id && connection?.live) connection.send(JSON.stringify({ draft, q, from: from.id }))
  }

  #route({ method, url, authorization, body: text }: Request): Json | void {
    // The base is there only because a bare path is not a URL. Host and port play no part in the
    // routing.
    const { pathname, searchParams } = new URL(url, 'http://localhost')
    // Split first and decoded after, so an encoded slash stays inside its segment.
    // '/v1/groups/g1/records/r1/history' gives area 'groups', id 'g1' and rest ['records', 'r1',
    // 'history'].
    const [version, area, id = '', ...rest] = pathname.slice(1).split('/').map(decodeURIComponent)
    const token = authorization?.replace(/^Bearer /, '')
    // Text that is no JSON counts as an empty body, so the routes below can read fields without a
    // check for null.
    const body = parsed(text ?? '{}') ?? {}
    if (version !== 'v1') throw new Refusal(404, 'not_found')
    if (area === 'groups' && id) return this.#inGroup(id, token, method, rest, body, searchParams)
    if (area === 'recovery') return this.#recovery(id, token, `${method} ${rest.join('/')}`, body)
    if (method === 'POST' && area === 'pairings' && id === 'claim') return this.#claim(body)
    if (method !== 'POST' || area !== 'groups') throw new Refusal(404, 'not_found')
    const group = new Group()
    // The first device of a group is a member at once, as there is nobody to approve it.
    const device = group.addDevice(textIn(body, 'deviceName'), 'member', this.now())
    this.groups.set(group.id, group)
    return { gid: group.id, deviceId: device.id, token: device.token }
  }

  /**
   * Throws rather than answering null, so the callers can rely on both. `mayWait` admits a device
   * that has claimed an offer but is not approved yet.
   */
  #member(gid: string, token: string | undefined, mayWait = false): [Group, Device] {
    const group = this.groups.get(gid)
    if (!group) throw new Refusal(404, 'group_not_found')
    const device = group.devices.find((known) => known.token === token)
    // Checked before the general refusal, so that a device can tell its own removal from a wrong
    // token.
    if (device?.standing === 'removed') throw new Refusal(401, 'device_removed')
    if (!device || (device.standing === 'waiting' && !mayWait)) throw new Refusal(401, 'unauthorized')
    // Recovery decides by this time which device has to give way in a full group.
    device.lastSeen = this.now()
    return [group, device]
  }

  #inGroup(
    gid: string,
    token: string | undefined,
    method: string,
    path: string[],
    body: Json,
    query: URLSearchParams,
  ): Json | void {
    const [area, id = '', verb] = path
    // Polling and withdrawing a join are the only requests open to a waiting device.
    const [group, device] = this.#member(gid, token, area === 'pairings' && verb === 'join')
    const now = this.now()
    // A function, because `id` names a device only in some routes. In others it is a record or a
    // pairing, and looking it up here would refuse them.
    const named = () => {
      const found = id === 'me' ? device : group.members.find((member) => member.id === id)
      if (!found) throw new Refusal(404, 'device_not_found')
      return found
    }
    // The others are told once for each request, however many writes it holds, and not at all when
    // none was accepted.
    const writing = (write: typeof putRecord) => {
      const { head } = group
      const result = write(group, body, now, this.quotaBytes)
      if (group.head !== head) group.tell({ head: group.head })
      return result
    }
    // Builds a key in which an id becomes '*' and empty parts vanish. ['records', 'r1', 'history']
    // with GET gives 'GET records * history', and the bare group gives 'GET'. 'batch' keeps its
    // name, which sets it apart from an id.
    switch ([method, area, id && (id === 'batch' ? id : '*'), verb].filter(Boolean).join(' ')) {
      case 'GET':
        return { gid, head: group.head, usage: { used: group.usedBytes, limit: this.quotaBytes } }
      case 'DELETE':
        // Told before the connections are closed, as afterwards there is no way left to reach the
        // members.
        group.tell({ deleted: true })
        this.groups.delete(gid)
        return group.members.forEach(({ connection }) => connection?.close(4404))
      case 'POST records':
        return writing(putRecord)
      case 'POST records batch':
        if (!this.takesBatches) throw new Refusal(405, 'method_not_allowed')
        return writing(putRecords)
      case 'GET records * history':
        return history(group, id, now)
      case 'GET changes':
        return changes(group, query)
      case 'GET devices': {
        const devices = group.members.map(({ id, name, platform, lastSeen, created }) => ({
          id,
          name,
          platform,
          lastSeen,
          created,
          current: id === device.id,
        }))
        return { maxDevices: MAX_DEVICES, devices }
      }
      case 'PATCH devices *':
        named().name = textIn(body, 'name')
        return group.tell({ devices: true })
      case 'DELETE devices *':
        return group.remove(named())
      case 'POST pairings':
        // A claim looks through all groups by the hash alone, so two open offers must not share
        // one.
        if (this.#openOffer(body.codeHash)) throw new Refusal(409, 'code_in_use')
        return createOffer(group, body, now)
      case 'GET pairings *':
        return offerStatus(group, id, now)
      case 'DELETE pairings *':
        return cancelOffer(group, id, now)
      case 'POST pairings * approve':
        return approveOffer(group, id, body, now)
      case 'POST pairings * join':
        return pollJoin(group, id, device, now)
      case 'DELETE pairings * join':
        return withdrawJoin(group, id, device)
      default:
        throw new Refusal(404, 'not_found')
    }
  }

  /**
   * Passes over offers that are expired, approved or denied, so their hash is free to be used
   * again.
   */
  #openOffer(codeHash: unknown) {
    for (const group of this.groups.values())
      for (const offer of group.offers.values())
        if (offer.codeHash === codeHash && isOpen(offer, this.now())) return { group, offer }
    return null
  }

  #claim(body: Json): Json {
    const now = this.now()
    // The window slides: each wrong code is forgotten ten minutes after it was tried.
    this.#wrongCodes = this.#wrongCodes.filter((at) => now - at < WRONG_CODES.forMs)
    // Stands before the search, so at the limit even the right code is refused. The wait runs
    // until the oldest try drops out: if that was 400,000 ms ago, retryAfter is 200 seconds.
    if (body.mode === 'code' && this.#wrongCodes.length >= WRONG_CODES.most)
      throw new Refusal(429, 'rate_limited', {
        retryAfter: Math.ceil((this.#wrongCodes[0]! + WRONG_CODES.forMs - now) / 1000),
      })
    const found = this.#openOffer(body.codeHash)
    // An offer by code is not found as a link, which would get round the limit.
    if (found?.offer.status === 'pending' && found.offer.mode === body.mode)
      return claimOffer(found.group, found.offer, body, now)
    // Only tries by code are counted, and a successful claim neither adds to them nor clears them.
    if (body.mode === 'code') this.#wrongCodes.push(now)
    throw new Refusal(404, 'pairing_not_found')
  }

  /**
   * `what` is the method and the rest of the path, so with no further path it ends in a space.
   * Only the PUT asks for a member's token; the others serve a device that has none and knows just
   * the recovery id.
   */
  #recovery(id: string, token: string | undefined, what: string, body: Json): Json | void {
    if (what === 'PUT ') {
      const [group] = this.#member(textIn(body, 'gid'), token)
      // Takes the place of an earlier recovery, whose id then finds nothing.
      group.recovery = { id, wrappedKey: textIn(body, 'wrappedKey'), authHash: textIn(body, 'authHash') }
      return
    }
    const group = [...this.groups.values()].find(({ recovery }) => recovery?.id === id)
    if (!group?.recovery) throw new Refusal(404, 'recovery_not_found')
    if (what === 'GET ') return { gid: group.id, wrappedKey: group.recovery.wrappedKey }
    if (what !== 'POST join') throw new Refusal(404, 'not_found')
    // The hash is taken over the decoded bytes, not over the text, and compared in base64url
    // without padding.
    const proof = createHash('sha256')
      .update(Buffer.from(textIn(body, 'auth'), 'base64url'))
      .digest('base64url')
    if (proof !== group.recovery.authHash) throw new Refusal(403, 'forbidden')
    const name = textIn(body, 'deviceName')
    const [evicted] =
      group.members.length < MAX_DEVICES ? [] : group.members.sort((one, other) => one.lastSeen - other.lastSeen)
    // When the group is full, the member not seen for the longest time goes. It must go before the
    // new device is added, and the answer names it.
    if (evicted) group.remove(evicted)
    const device = group.addDevice(name, 'member', this.now())
    group.tell({ devices: true })
    return { gid: group.id, deviceId: device.id, token: device.token, ...(evicted && { evicted: { id: evicted.id } }) }
  }
}

function answer(status: number, body: Json, headers: Record<string, string> = {}): Answer {
  return { status, headers: { 'content-type': 'application/json', ...headers }, body: JSON.stringify(body) }
}

/**
 * Answers null both for text that is no JSON and for the JSON value null, so callers need one
 * check only.
 */
function parsed(text: string): Json | null {
  try {
    return JSON.parse(text) as Json | null
  } catch {
    return null
  }
}
