// The client against the test server over a real port, and against answers that no server should give.
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { gzipSync } from 'node:zlib'
import { expect, onTestFinished, test } from 'vitest'
import { WebSocket } from 'ws'
import { startSyncServer } from '../../../tests/sync-server/listen.ts'
import type { PlainRecord } from '../../core/base/json.ts'
import { until } from '../testing.ts'
import { NetworkError, TOO_LONG } from './errors.ts'
import type { Auth } from './protocol.ts'
import { HttpTransport } from './transport.ts'

/**
 * The slash in the group id would split a path in two. The client sends it as a%2Fb, one segment.
 */
const auth = { gid: 'a/b', token: 't' }
/**
 * Four characters of ct are far from long, so the timeout test below, which passes no fetch, still
 * goes through exchange and not exchangeBeside.
 */
const write = { rid: 'r'.repeat(43), baseSeq: 0, ct: 'AAAA' }
/**
 * No port is contacted. The fetch builds a new Response for each call, because the body of one can
 * be read only once.
 */
const answering = (status: number, body: string, headers = {}) =>
  new HttpTransport({ baseUrl: 'http://localhost/', fetch: async () => new Response(body, { status, headers }) })

// Two bodies are no complete JSON. The others parse but have the wrong shape: a fractional seq
// with results that are no list, and a change that has only its rid.
for (const body of [
  '<html>Welcome to our hotel</html>',
  '{"seq":1',
  '{"seq":1.5,"head":1,"results":{}}',
  '{"head":1,"changes":[{"rid":"r"}]}',
])
  test(`a 200 with ${body} confirms nothing`, async () => {
    const transport = answering(200, body)
    // putRecord reads its answer through writtenOf, the other three through a guard in #ask, so
    // both ways of checking meet each body.
    const calls = [
      transport.putRecord(auth, write),
      transport.putRecords(auth, [write]),
      transport.changes(auth, 0, 1),
      transport.createGroup({ deviceName: '' }),
    ]
    // A call that resolved would have a value and no reason, and so fail the match. allSettled
    // waits for all four even though the first one rejects.
    for (const outcome of await Promise.allSettled(calls))
      expect(outcome).toMatchObject({ reason: expect.any(NetworkError) })
  })

test('refusals carry their code and how long to wait', async () => {
  // Turns the rejection into a value, so that Promise.all can gather several refusals in the order
  // they were asked for.
  const refusal = (...answer: Parameters<typeof answering>) =>
    answering(...answer)
      .groupInfo(auth)
      .catch((error: unknown) => error)
  const busy = '{"error":{"code":"busy","retryAfter":5}}'
  // The header's 30 wins over the 5 in the body, which counts only without a header. A date in the
  // header gives null, not the body's 5. An empty body still yields a code, made from the status.
  expect(
    await Promise.all([
      refusal(429, busy, { 'Retry-After': '30' }),
      refusal(429, busy),
      refusal(429, busy, { 'Retry-After': 'Mon, 2 Mar 2026 09:00:00 GMT' }),
      refusal(503, ''),
    ]),
  ).toMatchObject([{ code: 'busy', retryAfter: 30 }, { retryAfter: 5 }, { retryAfter: null }, { code: 'http_503' }])
  await expect(answering(200, '<html>').deleteGroup(auth)).rejects.toThrow(NetworkError)
  // On a batch, not_found means that the server has no such endpoint, hence null. With
  // group_not_found the same status is a real refusal and must reach the caller.
  expect(await answering(404, '{"error":{"code":"not_found"}}').putRecords(auth, [write])).toBeNull()
  await expect(answering(404, '{"error":{"code":"group_not_found"}}').putRecords(auth, [write])).rejects.toMatchObject({
    status: 404,
  })
})

test('an answer whose body never ends runs out of time', async () => {
  // The headers and the start of a body arrive, then nothing more. A time limit that ended with
  // the headers would leave this call hanging.
  const server = createServer((_, response) => void response.writeHead(200).write('{"seq":'))
  await new Promise<void>((listening) => server.listen(0, '127.0.0.1', listening))
  // close() alone waits for open connections, and the one here never ends by itself.
  onTestFinished(() => void server.close().closeAllConnections())
  const baseUrl = `http://127.0.0.1:${(server.address() as AddressInfo).port}`
  await expect(new HttpTransport({ baseUrl, timeoutMs: 200 }).putRecord(auth, write)).rejects.toThrow(NetworkError)
})

test('an answer that unpacks to more than any group holds is given up early', async () => {
  // 32 MiB of "[]" pack into a tiny fraction of that, so the size as sent tells nothing about what
  // has to be held once unpacked.
  const packed = gzipSync(Buffer.alloc(2 ** 25, '[]'))
  const server = createServer((_, response) => response.writeHead(200, { 'Content-Encoding': 'gzip' }).end(packed))
  await new Promise<void>((listening) => server.listen(0, '127.0.0.1', listening))
  onTestFinished(() => void server.close().closeAllConnections())
  const transport = new HttpTransport({ baseUrl: `http://127.0.0.1:${(server.address() as AddressInfo).port}` })
  // Both answers below come with status 200. The 502 is the client's own, set in #call when the
  // exchange reports an answer as too long.
  const refused = { status: 502, code: TOO_LONG }
  await expect(transport.groupInfo(auth)).rejects.toMatchObject(refused)
  // Few bytes, and as many values as would hold the window up.
  const values = answering(200, `{"versions":[${'[],'.repeat(2 ** 18)}1]}`)
  await expect(values.history(auth, 'r')).rejects.toMatchObject(refused)
})

/**
 * Each test gets a server of its own, closed at its end, and a group whose only device is `first`.
 */
async function served() {
  const { url, service, close } = await startSyncServer()
  onTestFinished(close)
  const sockets: WebSocket[] = []
  const transport = new HttpTransport({
    baseUrl: url,
    // push returns the new length, so one less is the index of the socket just added. The list
    // lets a test look at the raw sockets.
    makeSocket: (address, protocols) => sockets[sockets.push(new WebSocket(address, protocols)) - 1]!,
  })
  const offer = (from: Auth, codeHash: string) =>
    transport.createPairing(from, { codeHash, wrappedKey: 'wrapped', expiresIn: 600, mode: 'code' })
  const claim = (codeHash: string) =>
    transport.claimPairing({ codeHash, deviceName: 'p.Web', mode: 'code', nonce: 'n' })
  // `heard` mixes two kinds in order of arrival: messages as records, and the code of a close as a
  // number.
  const listen = (as: Auth, live = true) => {
    const heard: (PlainRecord | number)[] = []
    const hear = (what: PlainRecord | number) => void heard.push(what)
    return {
      heard,
      socket: transport.openSocket(as, { onOpen() {}, onMessage: hear, onClose: hear }, { live, pings: false }),
    }
  }
  return {
    service,
    transport,
    sockets,
    offer,
    claim,
    listen,
    first: await transport.createGroup({ deviceName: 'p.Windows' }),
  }
}

test('the server gives a new device nothing until that very device is approved', async () => {
  const { service, transport, offer, claim, first } = await served()
  const { pairingId } = await offer(first, 'hash')
  const second = await claim('hash')
  const stranger = await transport.createGroup({ deviceName: 'p.Mac' })
  // Gives 200 for a call that resolves and the error's status for one that rejects, in the order
  // of the calls.
  const statuses = (...calls: Promise<unknown>[]) =>
    Promise.all(
      calls.map((call) =>
        call.then(
          () => 200,
          ({ status }: { status: number }) => status,
        ),
      ),
    )
  expect(await transport.pollJoin(second, pairingId)).not.toHaveProperty('wrappedKey')
  // In order: a code already claimed, a device not yet approved that reads, a stranger's token on
  // this group, a device that approves itself, and an approval naming a device that never claimed.
  expect(
    await statuses(
      claim('hash'),
      transport.changes(second, 0, 1),
      transport.changes({ ...stranger, gid: first.gid }, 0, 1),
      transport.approvePairing(second, pairingId, second),
      transport.approvePairing(first, pairingId, stranger),
    ),
  ).toEqual([404, 401, 401, 401, 404])
  // The refused approvals above did not use the pairing up: the right one still goes through and
  // releases the key.
  await transport.approvePairing(first, pairingId, second)
  expect(await transport.pollJoin(second, pairingId)).toEqual({ status: 'approved', wrappedKey: 'wrapped' })

  for (const hash of ['a', 'b', 'c']) await offer(first, hash)
  await expect(offer(first, 'd')).rejects.toMatchObject({ code: 'pairing_limit' })
  // The offers last 600 seconds, so 601 seconds later even the code 'a', which was offered, gives
  // 404. Five such failures in a row are answered, and the sixth is told to wait.
  service.aheadMs = 601_000
  for (let wrong = 0; wrong < 5; wrong++) expect(await statuses(claim('a'))).toEqual([404])
  await expect(claim('a')).rejects.toMatchObject({ status: 429, retryAfter: expect.any(Number) })
})

test('drafts go to the other live sockets under the true sender, and a socket ends with the reason', async () => {
  const { transport, sockets, offer, claim, listen, first } = await served()
  const { pairingId } = await offer(first, 'hash')
  const second = await claim('hash')
  await transport.approvePairing(first, pairingId, second)
  const [one, other] = [listen(first), listen(second)]
  // A draft sent before the other socket is live could be missed, so both must have their live
  // notice first. On a close code, which is a number, the property is just undefined.
  await until(() => [one, other].every(({ heard }) => heard.some((notice) => (notice as PlainRecord).live === 1)))
  expect(sockets.map(({ protocol }) => protocol)).toEqual(['quillmoor.v1', 'quillmoor.v1'])
  // The sender names itself 'somebody'. The other device must see the id of the device that really
  // sent it.
  one.socket.send(JSON.stringify({ draft: 'sealed', q: '1', from: 'somebody' }))
  await expect.poll(() => other.heard.at(-1)).toEqual({ draft: 'sealed', q: '1', from: first.deviceId })
  expect(one.heard.filter((notice) => (notice as PlainRecord).draft)).toEqual([])

  // A second socket of the same device ends its first with 4000. Later the removed device gets
  // 4401, and the socket still open when the group is deleted gets 4404.
  const again = listen(first)
  await until(() => one.heard.includes(4000))
  await transport.removeDevice(first, second.deviceId)
  await transport.deleteGroup(first)
  await until(() => other.heard.includes(4401) && again.heard.includes(4404))
})
