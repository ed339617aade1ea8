// Results that are kept for as long as the records they were made from stay the same.

import { settled } from './produce.ts'

interface Kept<Result> {
  readonly inner: WeakMap<object, Kept<Result>>
  result?: { readonly value: Result }
}

/**
 * Like `remembered`, for a result that rests on a few parts of a larger record: an edit elsewhere keeps it, down to the
 * identity of the result.
 */
export function rememberedFor<Data extends object, Result>(
  parts: (data: Data) => readonly object[],
  compute: (data: Data) => Result,
): (data: Data) => Result {
  const root: Kept<Result> = { inner: new WeakMap() }
  return (data) => {
    const plain = settled(data)
    let kept = root
    for (const part of parts(plain)) {
      let next = kept.inner.get(part)
      if (!next) kept.inner.set(part, (next = { inner: new WeakMap() }))
      kept = next
    }
    return (kept.result ??= { value: compute(plain) }).value
  }
}
