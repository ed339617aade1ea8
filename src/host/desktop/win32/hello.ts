// Windows Hello: whether it can be asked, and asking it.
import { messageOf } from '../../../core/base/errors.ts'
import type { Clock } from '../../../services/clock.ts'
import type { SignIn, SignInState } from '../contract.ts'
import { guid, type Handle, type Koffi } from './library.ts'
import { createObjects, type Objects, resultOf, SystemRefusal } from './objects.ts'

type Answer = Awaited<ReturnType<SignIn['ask']>>

export interface Hello {
  remote(): boolean
  state(): Promise<SignInState>
  /** The prompt stands over that window. */
  ask(window: Handle | null, reason: string): Promise<Answer>
  /** Withdraws the prompts that are open. */
  close(): void
}

/** What is asked of the system itself; all else goes through the objects that it gives. */
export interface HelloCalls {
  readonly objects: Objects
  isRemote(): boolean
  /** The verifier under one of its interfaces. */
  verifier(id: string): bigint
  /** The text lives for the time of the work. */
  withText<T>(text: string, work: (text: bigint) => T): T
}

export const helloIds = {
  statics: 'af4f3f91-564c-4ddc-b8b5-973447627c65',
  interop: '39e050c3-4e74-441a-8dc0-b81104df949c',
  operation: 'fd596ffd-2318-558f-9dbe-d21df43764a5',
  info: '00000036-0000-0000-c000-000000000046',
} as const
/**
 * Places in the method tables. Own methods of a Windows Runtime interface start at 6, after six
 * inherited ones, and the same number can recur because the methods belong to different
 * interfaces: `result` to the operation, `status`, `cancel` and `close` to its info.
 */
const slots = { availability: 6, ask: 7, askOverWindow: 6, result: 8, status: 7, cancel: 9, close: 10 } as const
const statuses = { running: 0n, done: 1n } as const

/** By the system's numbers. A reader that is busy is still there. */
const states: readonly SignInState[] = ['available', 'notSetUp', 'notSetUp', 'unavailableNow', 'available']
/**
 * A code without an entry, such as 5, becomes 'failed' in `ask`.
 */
const answers: Partial<Record<number, Answer>> = { 0: 'verified', 4: 'busy', 6: 'cancelled' }
const notRegistered = 0x80040154
const noSuchInterface = 0x80004002
const pollMs = 40
const silenceMs = 10_000

/** `calls` throws when the native module cannot be used. */
export function createHello(calls: () => HelloCalls, clock: Clock): Hello {
  const prompts = new Set<AbortController>()

  // The verifier is released whether or not the work throws. An operation that the work returns
  // has a reference of its own, which `outcome` gives back.
  function throughVerifier<T>(id: string, work: (verifier: bigint) => T): T {
    const verifier = calls().verifier(id)
    try {
      return work(verifier)
    } finally {
      calls().objects.release(verifier)
    }
  }

  /** Null when it was given up. */
  async function outcome(operation: bigint, givenUp: AbortSignal): Promise<number | null> {
    const { ask, tell, query, release } = calls().objects
    // Stays 0 when the query throws, and then the clean-up has only the operation to release.
    let info = 0n
    try {
      info = query(operation, helloIds.info)
      let status: bigint
      // An abort does not wake the wait; it is noticed at the next poll, up to 40 ms later.
      while ((status = ask(info, slots.status)) === statuses.running && !givenUp.aborted)
        await new Promise<void>((done) => clock.after(pollMs, done))
      // Comes before the look at the status: a prompt that was confirmed at the same moment as it
      // was withdrawn still counts as given up.
      if (givenUp.aborted) {
        tell(info, slots.cancel)
        return null
      }
      // The result of one that has not ended well would be 0, which means yes.
      if (status !== statuses.done) throw new Error(`it ended with status ${status}`)
      return Number(ask(operation, slots.result))
    } finally {
      if (info) {
        tell(info, slots.close)
        release(info)
      }
      release(operation)
    }
  }

  function prompt(window: Handle | null, text: bigint): bigint {
    const { ask } = calls().objects
    try {
      if (window)
        return throughVerifier(helloIds.interop, (verifier) =>
          ask(verifier, slots.askOverWindow, window, text, guid(helloIds.operation)),
        )
    } catch (error) {
      // An older Windows cannot put it over a window.
      if (!isRefusal(error, noSuchInterface)) throw error
    }
    return throughVerifier(helloIds.statics, (verifier) => ask(verifier, slots.ask, text))
  }

  return {
    remote() {
      try {
        return calls().isRemote()
      } catch {
        // `state` says what is wrong.
        return false
      }
    },
    async state() {
      const silence = new AbortController()
      const stop = clock.after(silenceMs, () => silence.abort())
      try {
        if (calls().isRemote()) return 'unavailableNow'
        const operation = throughVerifier(helloIds.statics, (verifier) =>
          calls().objects.ask(verifier, slots.availability),
        )
        // Results 0 to 4 pick from the list. Code 5 lies past its end, and silence gives null,
        // which turns into index -1; both find undefined and end as 'moduleBroken'.
        return states[(await outcome(operation, silence.signal)) ?? -1] ?? 'moduleBroken'
      } catch (error) {
        if (isRefusal(error, notRegistered)) return 'unsupported'
        console.error(`[lock] Windows Hello cannot be asked: ${messageOf(error)}`)
        return 'moduleBroken'
      } finally {
        stop()
      }
    },
    async ask(window, reason) {
      const open = new AbortController()
      prompts.add(open)
      try {
        if (calls().isRemote()) return 'unavailableNow'
        // The text lives only until `prompt` returns the operation. It is deleted before the
        // waiting starts, because the arguments are worked out before `outcome` runs.
        const result = await outcome(
          calls().withText(reason, (text) => prompt(window, text)),
          open.signal,
        )
        // Compared with null and not tested for truth, since 0 is the code for 'verified'.
        return result === null ? 'cancelled' : (answers[result] ?? 'failed')
      } catch (error) {
        console.error(`[lock] Windows Hello failed: ${messageOf(error)}`)
        return 'failed'
      } finally {
        prompts.delete(open)
      }
    },
    // Only marks them. Each `ask` sees the mark in its polling, cancels its operation, and takes
    // itself out of the set.
    close: () => prompts.forEach((open) => open.abort()),
  }
}

const isRefusal = (error: unknown, code: number) => error instanceof SystemRefusal && error.code === code

const remoteSession = 0x1000
const startedOtherwise = 0x80010106

export function bindHello(koffi: Koffi): HelloCalls {
  const runtime = koffi.load('combase.dll')
  const createText = runtime.func('int32_t __stdcall WindowsCreateString(str16, uint32_t, void *)')
  const deleteText = runtime.func('int32_t __stdcall WindowsDeleteString(intptr_t)')
  const factory = runtime.func('int32_t __stdcall RoGetActivationFactory(intptr_t, void *, void *)')
  const metric = koffi.load('user32.dll').func('int __stdcall GetSystemMetrics(int)')
  const started: number = runtime.func('int32_t __stdcall RoInitialize(int)')(0)
  // Failures come back as negative numbers, and `>>> 0` makes them comparable with the constant:
  // -2147417850 becomes 0x80010106. That one is let through, because the runtime is then already
  // started on this thread in another mode.
  if (started < 0 && started >>> 0 !== startedOtherwise) throw new SystemRefusal(started)

  const withText: HelloCalls['withText'] = (text, work) => {
    const made = resultOf((out) => createText(text, text.length, out))
    try {
      return work(made)
    } finally {
      deleteText(made)
    }
  }
  return {
    objects: createObjects(koffi),
    isRemote: () => metric(remoteSession) !== 0,
    // The name is deleted as soon as the factory has answered. A refusal leaves here as a
    // `SystemRefusal` with its code, by which `state` tells 'unsupported' and `prompt` finds that
    // the form over a window is lacking.
    verifier: (id) =>
      withText('Windows.Security.Credentials.UI.UserConsentVerifier', (name) =>
        resultOf((out) => factory(name, guid(id), out)),
      ),
    withText,
  }
}
