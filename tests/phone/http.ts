// The shell's HTTP client with the ways of the real one. It reaches this computer only.
import type { HttpOptions, HttpResponse } from '@capacitor/core'
import { jsonOrNull } from '../../src/core/base/json.ts'

/** By a name that looks public, the address of the server on this computer that answers for it. */
export type Hosts = Readonly<Record<string, string>>

export function fetchHere(hosts: Hosts, address: string, request: RequestInit): Promise<Response> {
  const { hostname, origin, pathname, search } = new URL(address)
  const server = hosts[hostname] ?? (['localhost', '127.0.0.1'].includes(hostname) ? origin : null)
  if (!server) throw new Error('Unable to resolve host')
  return fetch(`${new URL(server).origin}${pathname}${search}`, request)
}

export async function httpRequest(hosts: Hosts, options: HttpOptions): Promise<HttpResponse> {
  const { url, method, headers, data, disableRedirects, responseType } = options
  const redirect = disableRedirects ? 'manual' : 'follow'
  const response = await fetchHere(hosts, url, { method, headers, redirect, ...(data && { body: data }) })
  const bytes = Buffer.from(await response.arrayBuffer())
  const text = bytes.toString()
  const asBytes = response.status < 400 && (responseType === 'arraybuffer' || responseType === 'blob')
  const plain = asBytes ? bytes.toString('base64').replace(/.{1,76}/g, '$&\n') : text
  const capitals = (name: string) => name.replace(/\b\w/g, (letter) => letter.toUpperCase())
  return {
    url,
    status: response.status,
    headers: Object.fromEntries(Array.from(response.headers, ([name, value]) => [capitals(name), value])),
    data: response.headers.get('content-type')?.includes('application/json') ? (jsonOrNull(text) ?? text) : plain,
  }
}
