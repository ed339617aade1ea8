// One request to the open web. The name is looked up here, so that it cannot lead into this computer's own network.
import type { LookupAddress } from 'node:dns'
import { lookup } from 'node:dns/promises'
import * as http from 'node:http'
import * as https from 'node:https'
import { isIP } from 'node:net'
import type { Readable, Transform } from 'node:stream'
import { createBrotliDecompress, createGunzip, createInflate } from 'node:zlib'
import { isPublicAddress } from '../../services/links/public-address.ts'
import type { RequestFunction, WebRequest } from '../../bridge/web/request.ts'

/**
 * Both halves can be swapped by the caller of publicRequests. The resolver has to give the full
 * list of a name's addresses, because connect judges each of them before it uses the first.
 */
export interface Network {
  resolve(host: string): Promise<readonly LookupAddress[]>
  isPublic(address: string): boolean
}
const openWeb: Network = { resolve: (host) => lookup(host, { all: true }), isPublic: isPublicAddress }

export function publicRequests(network: Network = openWeb): RequestFunction {
  return async (request) => {
    const response = await connect(request, network)
    // The body is unpacked only when body() is called, so a caller can look at status and headers
    // and then close. Node keeps header names in lower case, so header() finds a name only when it
    // is given that way.
    return {
      status: response.statusCode ?? 0,
      header: (name) => response.headers[name]?.toString(),
      body: () => unpacked(response),
      close: () => void response.destroy(),
    }
  }
}

/** Connects to the very address that was checked: asked again, the name could lead elsewhere. */
async function connect(
  { address, headers, signal }: WebRequest,
  { resolve, isPublic }: Network,
): Promise<http.IncomingMessage> {
  const { protocol, hostname } = new URL(address)
  // URL keeps the brackets round an IPv6 host: '[::1]' becomes '::1' here, which isIP recognises,
  // so it is checked as an address instead of being looked up as a name.
  const host = hostname.replace(/^\[|\]$/g, '')
  const found = isIP(host) ? [{ address: host, family: isIP(host) }] : await resolve(host)
  const [target] = found
  // One address that is not public refuses the whole name, even when the first one is fine. An
  // empty list leaves no target and is refused too.
  if (!target || !found.every((each) => isPublic(each.address))) throw new Error('not a public address')
  // The lookup does not take the signal, so a timeout during it shows only here, before a
  // connection is opened.
  signal.throwIfAborted()
  return new Promise((answer, fail) => {
    const { get } = protocol === 'https:' ? https : http
    get(
      address,
      {
        agent: false,
        signal,
        headers: { ...headers, 'Accept-Encoding': 'gzip, deflate, br' },
        // The URL keeps its name for the Host header and the certificate, while the socket gets
        // the checked target. Node asks for either a list or a single address with its family, so
        // both forms are answered.
        lookup: (_name, { all }, done) => (all ? done(null, [target]) : done(null, target.address, target.family)),
      },
      answer,
    ).on('error', fail)
  })
}

const unpackers: Readonly<Record<string, () => Transform>> = {
  gzip: createGunzip,
  deflate: createInflate,
  br: createBrotliDecompress,
}

function unpacked(response: http.IncomingMessage): Readable {
  const unpack = unpackers[response.headers['content-encoding'] ?? '']?.()
  if (!unpack) return response
  // pipe() passes no errors on. Without this, a connection that breaks midway would leave the
  // reader of the unpacked stream waiting for an end.
  response.on('error', (error) => unpack.destroy(error))
  return response.pipe(unpack)
}
