// Calling the objects of the Windows Runtime: each begins with a pointer to the table of its methods.
import { codeText, guid, type Handle, type Koffi } from './library.ts'

/** A call that the system answered with an error. */
export class SystemRefusal extends Error {
  readonly code: number

  constructor(code: number) {
    super(`the system answered ${codeText(code)}`)
    this.code = code >>> 0
  }
}

/** For a call whose last argument is where it writes its result. */
export function resultOf(call: (out: Buffer) => number): bigint {
  const out = Buffer.alloc(8)
  const code = call(out)
  if (code < 0) throw new SystemRefusal(code)
  return out.readBigUInt64LE()
}

export interface Objects {
  /** Calls the method in that slot of the table, and gives what it writes. */
  ask(object: bigint, slot: number, ...args: (Handle | Buffer)[]): bigint
  /** For a method without arguments, whose failure leaves nothing to do. */
  tell(object: bigint, slot: number): void
  /** The object under another of its interfaces; it has to be released as well. */
  query(object: bigint, id: string): bigint
  release(object: bigint): void
}

export function createObjects(koffi: Koffi): Objects {
  const forms = new Map<string, ReturnType<Koffi['proto']>>()

  function call(object: bigint, slot: number, args: (Handle | Buffer)[]): number {
    const types = ['void *', ...args.map((arg) => (Buffer.isBuffer(arg) ? 'void *' : 'intptr_t'))]
    const form = forms.get(types.join()) ?? koffi.proto('int32_t', types)
    forms.set(types.join(), form)
    const method = koffi.decode(koffi.decode(object, 'void *'), slot * 8, 'void *')
    return koffi.call(method, form, object, ...args)
  }
  const ask: Objects['ask'] = (object, slot, ...args) => resultOf((out) => call(object, slot, [...args, out]))

  return {
    ask,
    tell: (object, slot) => void call(object, slot, []),
    query: (object, id) => ask(object, 0, guid(id)),
    release: (object) => void call(object, 2, []),
  }
}
