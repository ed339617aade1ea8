// Hello's answers, played by objects that are laid out in memory as the system's are.
import koffi from 'koffi'
import { afterEach, expect, test, vi } from 'vitest'
import { createHandClock } from '../../../services/clock.ts'
import { createHello, type HelloCalls, helloIds } from './hello.ts'
import { guid } from './library.ts'
import { createObjects, SystemRefusal } from './objects.ts'

interface Play {
  /** What the operation ends with. */
  result?: number
  /** 0 runs for ever, 3 is an error. */
  status?: number
  remote?: boolean
  refusal?: number
  withoutInterop?: boolean
}

/**
 * Koffi keeps a registered callback until it is unregistered, so each one is noted here and taken
 * back after its test.
 */
const methods: bigint[] = []
afterEach(() => {
  for (const method of methods.splice(0)) koffi.unregister(method)
  vi.restoreAllMocks()
})

function playHello({ result = 0, status = 1, remote = false, refusal, withoutInterop }: Play) {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const did: string[] = []
  // References handed out and not yet released: handing out an object or a verifier adds one, and
  // slot 2 of a played object takes one away.
  let held = 0
  let looks = 0
  const give = (out: bigint, object: bigint) => {
    held++
    koffi.encode(out, 'void *', object)
  }
  function build(slots: Record<number, (...args: bigint[]) => void>): bigint {
    const [table, object] = [koffi.alloc('void *', 11), koffi.alloc('void *', 1)]
    for (const [slot, work] of Object.entries<(...args: bigint[]) => void>({ ...slots, 2: () => void held-- })) {
      // The number of parameters that a handler declares decides its native form, with one more
      // for the object itself. A handler therefore names even arguments that it ignores, as
      // `_text` does: without it, `out` would receive the text instead.
      const form = koffi.pointer(koffi.proto('int32_t', Array<string>(work.length + 1).fill('void *')))
      methods.push(koffi.register((_: bigint, ...args: bigint[]) => (work(...args), 0), form))
      koffi.encode(table, 8 * Number(slot), 'void *', methods.at(-1))
    }
    koffi.encode(object, 'void *', table)
    return object
  }
  const isId = (pointer: bigint, id: string) => guid(id).equals(koffi.decode(pointer, 'uint8_t', 16))
  const info = build({
    // The first two looks find it running and the third finds `status`, so the polling loop has to
    // wait twice. With `status` 0 it runs on until it is given up.
    7: (out) => koffi.encode(out, 'int32_t', looks++ < 2 ? 0 : status),
    9: () => void did.push('cancelled'),
    10: () => {},
  })
  const operation = build({
    0: (id, out) => void (isId(id, helloIds.info) && give(out, info)),
    // Reads 0 until the end has been seen, and also after an error. Since 0 stands for 'verified',
    // code that fetched the result without minding the status would fail the rows with status 3.
    8: (out) => koffi.encode(out, 'int32_t', looks > 2 && status === 1 ? result : 0),
  })
  const verifiers: Record<string, bigint> = {
    [helloIds.statics]: build({
      6: (out) => give(out, operation),
      7: (_text, out) => (did.push('asked'), give(out, operation)),
    }),
    [helloIds.interop]: build({
      6: (window, _text, id, out) => (
        did.push(`asked over ${window}`),
        void (isId(id, helloIds.operation) && give(out, operation))
      ),
    }),
  }
  const calls: HelloCalls = {
    objects: createObjects(koffi),
    isRemote: () => remote,
    verifier(id) {
      // Thrown before the count goes up, as a refused request leaves nothing to release.
      if (refusal) throw new SystemRefusal(refusal)
      if (withoutInterop && id === helloIds.interop) throw new SystemRefusal(0x80004002)
      held++
      return verifiers[id]!
    },
    withText: (_, work) => work(1n),
  }
  const clock = createHandClock(0)
  /** Lets time pass until there is an answer, and sees that every object was given back. */
  async function answerOf<T>(asked: Promise<T>): Promise<T> {
    // A real timer moves the hand clock a second per tick, so that the 40 ms polls and the ten
    // seconds of silence come due quickly.
    const ticking = setInterval(() => clock.pass(1000))
    const answer = await asked.finally(() => clearInterval(ticking))
    expect(held).toBe(0)
    return answer
  }
  return { hello: createHello(() => calls, clock), answerOf, did }
}

test.each<[Play, string]>([
  [{ result: 0 }, 'available'],
  [{ result: 1 }, 'notSetUp'],
  [{ result: 2 }, 'notSetUp'],
  [{ result: 3 }, 'unavailableNow'],
  [{ result: 4 }, 'available'],
  [{ result: 5 }, 'moduleBroken'],
  [{ result: 1, remote: true }, 'unavailableNow'],
  [{ refusal: 0x80040154 }, 'unsupported'],
  [{ refusal: 0x80070005 }, 'moduleBroken'],
  [{ status: 3 }, 'moduleBroken'],
  [{ status: 0 }, 'moduleBroken'],
])('with %j Hello is %s', async (play, state) => {
  const { hello, answerOf } = playHello(play)
  expect(await answerOf(hello.state())).toBe(state)
})

test.each<[Play, string, string[]]>([
  [{ result: 0 }, 'verified', ['asked over 77']],
  [{ result: 0, withoutInterop: true }, 'verified', ['asked']],
  [{ result: 4 }, 'busy', ['asked over 77']],
  [{ result: 5 }, 'failed', ['asked over 77']],
  [{ result: 6 }, 'cancelled', ['asked over 77']],
  [{ status: 3 }, 'failed', ['asked over 77']],
  [{ refusal: 0x80040154 }, 'failed', []],
  [{ remote: true }, 'unavailableNow', []],
])('with %j a sign-in ends as %s', async (play, answer, asked) => {
  const { hello, answerOf, did } = playHello(play)
  expect([await answerOf(hello.ask(77n, 'why')), did]).toEqual([answer, asked])
})

test('a prompt that is withdrawn lets nobody in', async () => {
  const { hello, answerOf, did } = playHello({ status: 0 })
  // `ask` runs without a break up to its first wait, so the prompt is already open when `close` is
  // called on the next line.
  const asked = hello.ask(null, 'why')
  hello.close()
  expect([await answerOf(asked), did]).toEqual(['cancelled', ['asked', 'cancelled']])
})
