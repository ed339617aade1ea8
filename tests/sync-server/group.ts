// What the server keeps of a group, and how it says no.
import { randomBytes } from 'node:crypto'

/**
 * Holds one sync group in memory: its devices, offers, record versions and counters, together with
 * the error that carries a refusal's status and JSON body. `members` is worked out from the
 * standing of each device, and `tell` and `tellPresence` send through it. A change of standing
 * therefore has to come before the notices about it.
 */
export type Json = Record<string, unknown>

export class Refusal extends Error {
  readonly status: number
  readonly body: Json

  constructor(status: number, code: string, more: Json = {}) {
    super(code)
    this.status = status
    // For `device_limit` the message reads "device limit". `more` is spread last, so it can add
    // fields or replace these two.
    this.body = { code, message: code.replaceAll('_', ' '), ...more }
  }
}

export const MAX_DEVICES = 10

/** 22 base64url characters. */
export const newId = (): string => randomBytes(16).toString('base64url')

export interface Connection {
  readonly live: boolean
  send(text: string): void
  close(code: number): void
}

export interface Device {
  readonly id: string
  readonly token: string
  readonly platform: string
  readonly created: number
  name: string
  lastSeen: number
  /** "waiting" has claimed an offer and is not approved. */
  standing: 'member' | 'waiting' | 'removed'
  connection?: Connection
}

export interface Offer {
  readonly id: string
  readonly codeHash: string
  readonly wrappedKey: string
  readonly mode: string
  expiresAt: number
  status: 'pending' | 'claimed' | 'approved' | 'denied'
  claim?: { readonly device: Device; readonly nonce: string }
}

export interface Version {
  readonly seq: number
  readonly at: number
  readonly ct: string
}

export class Group {
  readonly id = newId()
  readonly devices: Device[] = []
  readonly offers = new Map<string, Offer>()
  /** By record id, the newest last. */
  readonly records = new Map<string, Version[]>()
  head = 0
  usedBytes = 0
  recovery?: { readonly id: string; readonly wrappedKey: string; readonly authHash: string }

  /**
   * Filtered anew on each read, so a changed standing counts at once. Removed devices stay in
   * `devices`.
   */
  get members(): Device[] {
    return this.devices.filter(({ standing }) => standing === 'member')
  }

  /**
   * Does not check the limit itself; `needRoom` does that separately.
   */
  addDevice(name: string, standing: Device['standing'], now: number): Device {
    const token = randomBytes(32).toString('base64url')
    // The platform is taken from the first name, "p.linux" giving "linux", and does not follow
    // when the device is renamed.
    const device = {
      id: newId(),
      token,
      name,
      platform: name.replace(/^p\./, ''),
      created: now,
      lastSeen: now,
      standing,
    }
    this.devices.push(device)
    return device
  }

  /**
   * Waiting and removed devices take up no room. With nine members it passes, with ten it throws.
   */
  needRoom(): void {
    if (this.members.length >= MAX_DEVICES) throw new Refusal(409, 'device_limit')
  }

  /**
   * The standing changes and the connection is detached first, so the notices at the end reach the
   * remaining members only. The device itself hears of its removal before its line is closed.
   */
  remove(device: Device): void {
    const { connection } = device
    device.standing = 'removed'
    delete device.connection
    connection?.send('{"removed":true}')
    connection?.close(4401)
    this.tell({ devices: true })
    this.tellPresence()
  }

  tell(notice: Json): void {
    for (const { connection } of this.members) connection?.send(JSON.stringify(notice))
  }

  tellPresence(): void {
    const connections = this.members.flatMap(({ connection }) => connection ?? [])
    for (const connection of connections) {
      const others = connections.filter((other) => other !== connection)
      // Each receiver is left out of its own counts: with three connected and two of them live, a
      // live one is told 2 peers and 1 live, the third 2 and 2.
      connection.send(JSON.stringify({ peers: others.length, live: others.filter(({ live }) => live).length }))
    }
  }
}

/**
 * A missing value, another type and an empty text are all refused with 400.
 */
export function textIn(body: Json, name: string): string {
  const value = body[name]
  if (typeof value !== 'string' || !value) throw new Refusal(400, 'bad_request')
  return value
}
