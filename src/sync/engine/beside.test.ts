// The system may refuse a worker, and end it whenever it likes. Sync then does the work itself.
import { afterAll, beforeAll, expect, onTestFinished, test, vi } from 'vitest'
import { startSyncServer } from '../../../tests/sync-server/listen.ts'
import type { Tasks } from './tasks.ts'

type Message = [name: keyof Tasks, ...given: never[]]

interface FakeWorker {
  onmessage: ((event: object) => void) | null
  onerror: ((event: object) => void) | null
}

/**
 * Oldest first and kept from case to case, so the last entry is the worker made most recently.
 */
const made: FakeWorker[] = []
/** Of what the workers were asked until now: they answer in turn. */
let answered: Promise<unknown> = Promise.resolve()
/**
 * Each case swaps these hooks. As they stand, a worker can be made but leaves every message
 * unanswered.
 */
const fate = { begin() {}, take(_worker: FakeWorker, _message: unknown) {} }
vi.stubGlobal(
  'Worker',
  class implements FakeWorker {
    onmessage: FakeWorker['onmessage'] = null
    onerror: FakeWorker['onerror'] = null
    constructor() {
      // This comes before the push, so a refused worker never gets into the list.
      fate.begin()
      made.push(this)
    }
    #hasEnded = false
    /**
     * Whether the worker has ended is looked up on delivery, not on posting: a message still under
     * way at terminate is dropped.
     */
    postMessage = (message: unknown) => void setImmediate(() => this.#hasEnded || fate.take(this, message))
    terminate = () => void (this.#hasEnded = true)
  },
)
const fail = (worker = made.at(-1)!) => worker.onerror!({ message: 'out of memory', preventDefault() {} })

// The engine looks for workers once, when it loads: other tests may have loaded it without them.
vi.resetModules()
/**
 * A static import would run before the stub above and find no Worker.
 */
const { pairingKeysOf } = await import('./code-keys.ts')
const { GroupKeys } = await import('./group-keys.ts')
const { cryptoReady } = await import('./sealing.ts')
const { workerTasks } = await import('./tasks.ts')
const { HttpTransport } = await import('./transport.ts')

beforeAll(cryptoReady)
// Read at each call, so it may be set after the import. Eight cores less two, capped at two, allow
// two workers for records.
vi.stubGlobal('navigator', { hardwareConcurrency: 8 })
afterAll(() => {
  vi.unstubAllGlobals()
  vi.resetModules()
})

test.each<[string, Partial<typeof fate>]>([
  ['cannot be made', { begin: () => expect.fail('refused') }],
  ['does not load', { take: fail }],
  [
    'ends while it rests',
    {
      take: (worker, message) => {
        const [name, ...given] = message as Message
        const answer: unknown = Reflect.apply(workerTasks[name], workerTasks, given)
        // WorkerBeside gives each answer to the oldest question, so one that is ready early waits
        // for those before it.
        answered = Promise.all([answer, answered]).then(([data]) => worker.onmessage!({ data }))
      },
    },
  ],
])('records, codes and long requests get through when the worker %s', async (_, given) => {
  // Without the empty begin, the refusal of the first case would last into the next ones.
  Object.assign(fate, { begin() {}, ...given })
  const keys = new GroupKeys(new Uint8Array(32))
  const STAMP = '1'.padStart(32, '0')
  // Twenty short records are over the limit of ten, so they go to a worker despite their few
  // characters.
  const bodies = Array.from({ length: 20 }, (_, at) => ({ v: 1, k: 'l', s: { c: {}, f: { name: [`${at}`, STAMP] } } }))
  const rid = keys.rid('l')
  const sealed = await keys.encryptRecords(bodies.map((body) => [rid, JSON.stringify(body)]))
  // The ended worker stays in the engine's list, so the next question to it is rejected and the
  // records are opened here.
  if (!('begin' in given)) fail()
  const opened = await keys.decryptRecords(sealed.map((text) => [rid, text]))
  expect(opened.map((open) => open().s.f)).toEqual(bodies.map(({ s }) => s.f))

  // So much that several workers share it, each of which may meet the same fate; what they answer stays in its order.
  const long = 'x'.repeat(2 ** 15)
  // Forty texts of 32,768 characters exceed 2 ** 20, so once one call has counted them the next
  // may use a second worker.
  const many = Array.from({ length: 40 }, (_, at) => ({
    v: 1,
    k: 'l',
    s: { c: {}, f: { name: [`${at} ${long}`, STAMP] } },
  }))
  for (let round = 0; round < 2; round++) {
    const texts = await keys.encryptRecords(many.map((body) => [rid, JSON.stringify(body)]))
    const read = await keys.decryptRecords(texts.map((text) => [rid, text]))
    // Parsing stops at the space, so only the leading number is compared.
    expect(read.map((open) => Number.parseInt(String(open().s.f.name![0])))).toEqual(many.map((_, at) => at))
  }

  const { codeHash } = await pairingKeysOf({ kind: 'code', code: 'ABCDEFGH' })
  // A fixed value shows that the worker and the window derive the same key.
  expect(codeHash).toBe('QiNtcFUXWdIDdVeqFJaPvh1LjckgoirWEKTPcroIyek')

  const { url, close } = await startSyncServer()
  onTestFinished(close)
  const transport = new HttpTransport({ baseUrl: url })
  const device = await transport.createGroup({ deviceName: 'p.Web' })
  const write = { rid: keys.rid('l'), baseSeq: 0, ct: 'A'.repeat(2 ** 17) }
  expect(await transport.putRecords(device, [write])).toEqual([{ kind: 'written', seq: 1 }])
  if (!('begin' in given)) fail()
  const { changes } = await transport.changes(device, 0, 10, { isLong: true })
  expect(changes).toMatchObject([{ ct: write.ct }])
})
