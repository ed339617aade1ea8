// Fetches a page or picture of the open web, and nothing else: a link in a planner may have come from another device, and
// must not make this one look into its own network.
import type { LookupAddress } from 'node:dns'
import { lookup } from 'node:dns/promises'
import * as http from 'node:http'
import * as https from 'node:https'
import { BlockList, isIP } from 'node:net'
import type { Transform } from 'node:stream'
import { createBrotliDecompress, createGunzip, createInflate } from 'node:zlib'

const mostRedirects = 5
const userAgent =
  'Mozilla/5.0 (Windows NT 10.0; Win64; x64) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/130.0 Safari/537.36 Quillmoor'

const closed = new BlockList()
for (const range of [
  '0.0.0.0/8',
  '10.0.0.0/8',
  '100.64.0.0/10',
  '127.0.0.0/8',
  '169.254.0.0/16',
  '172.16.0.0/12',
  '192.0.0.0/24',
  '192.0.2.0/24',
  '192.88.99.0/24',
  '192.168.0.0/16',
  '198.18.0.0/15',
  '198.51.100.0/24',
  '203.0.113.0/24',
  '224.0.0.0/3',
])
  closed.addSubnet(range.split('/')[0]!, Number(range.split('/')[1]), 'ipv4')
// The last two wrap an IPv4 address, which may be any.
for (const range of ['2001:db8::/32', '2001::/32', '2002::/16'])
  closed.addSubnet(range.split('/')[0]!, Number(range.split('/')[1]), 'ipv6')
const openIpv6 = new BlockList()
openIpv6.addSubnet('2000::', 3, 'ipv6')

export function isPublicAddress(address: string): boolean {
  switch (isIP(address)) {
    case 4:
      return !closed.check(address, 'ipv4')
    case 6:
      return openIpv6.check(address, 'ipv6') && !closed.check(address, 'ipv6')
    default:
      return false
  }
}

export interface Network {
  resolve(host: string): Promise<readonly LookupAddress[]>
  isPublic(address: string): boolean
}
const openWeb: Network = { resolve: (host) => lookup(host, { all: true }), isPublic: isPublicAddress }

export interface FetchOptions {
  timeoutMs: number
  /** Reads no further than this. */
  mostBytes: number
  /** A longer answer is refused instead of cut off. */
  whole?: boolean
  accept: string
  network?: Network
}

export interface Fetched {
  /** Where the last redirect led. */
  address: string
  /** In lower case, with its parameters. */
  type: string
  bytes: Buffer
}

/** Null for whatever is no good answer. Sends no cookies and keeps none. */
export async function fetchPublic(address: string, options: FetchOptions): Promise<Fetched | null> {
  const signal = AbortSignal.timeout(options.timeoutMs)
  let next = address
  try {
    for (let redirects = 0; redirects <= mostRedirects; redirects++) {
      const response = await request(next, options, signal)
      const { statusCode = 0, headers } = response
      if (statusCode >= 300 && statusCode < 400 && headers.location) {
        response.destroy()
        next = new URL(headers.location, next).href
        continue
      }
      if (statusCode !== 200) {
        response.destroy()
        return null
      }
      const bytes = await readCappedBody(response, options)
      return bytes && { address: next, type: (headers['content-type'] ?? '').toLowerCase(), bytes }
    }
  } catch {
    // A page that cannot be reached has no preview.
  }
  return null
}

/** Connects to the very address that was checked: asked again, the name could lead elsewhere. */
async function request(address: string, options: FetchOptions, signal: AbortSignal): Promise<http.IncomingMessage> {
  const { protocol, hostname } = new URL(address)
  if (protocol !== 'https:' && protocol !== 'http:') throw new Error('not a web address')
  const { resolve, isPublic } = options.network ?? openWeb
  const host = hostname.replace(/^\[|\]$/g, '')
  const found = isIP(host) ? [{ address: host, family: isIP(host) }] : await resolve(host)
  const [target] = found
  if (!target || !found.every((each) => isPublic(each.address))) throw new Error('not a public address')
  signal.throwIfAborted()
  return new Promise((answer, fail) => {
    const { get } = protocol === 'https:' ? https : http
    get(
      address,
      {
        agent: false,
        signal,
        headers: { 'User-Agent': userAgent, Accept: options.accept, 'Accept-Encoding': 'gzip, deflate, br' },
        lookup: (_name, { all }, done) => (all ? done(null, [target]) : done(null, target.address, target.family)),
      },
      answer,
    ).on('error', fail)
  })
}

async function readCappedBody(
  response: http.IncomingMessage,
  { mostBytes, whole }: FetchOptions,
): Promise<Buffer | null> {
  const parts: Buffer[] = []
  let length = 0
  try {
    for await (const part of unpacked(response)) {
      parts.push(part as Buffer)
      length += (part as Buffer).length
      if (length > mostBytes && whole) return null
      if (length >= mostBytes) break
    }
  } finally {
    response.destroy()
  }
  return Buffer.concat(parts).subarray(0, mostBytes)
}

const unpackers: Readonly<Record<string, () => Transform>> = {
  gzip: createGunzip,
  deflate: createInflate,
  br: createBrotliDecompress,
}

function unpacked(response: http.IncomingMessage): NodeJS.ReadableStream {
  const unpack = unpackers[response.headers['content-encoding'] ?? '']?.()
  if (!unpack) return response
  response.on('error', (error) => unpack.destroy(error))
  return response.pipe(unpack)
}
