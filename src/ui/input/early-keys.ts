// The key buffer of the start: keys that are pressed while the planner shows but does not listen yet.
import { type FirstKey, type FirstKeys, firstKeysName, keepFirstKeys } from '../../bridge/first-input.ts'
import { isTouchForm } from '../state/device.ts'
import { keyCodeOf } from './key-code.ts'
import { HAS_WORDS, readyField } from './type-ahead.ts'

let first: FirstKeys | null = null
let ready: ReturnType<typeof readyField> | null = null

/** The host has begun with it before. */
export function keepEarlyKeys(): void {
  first = (globalThis as { [firstKeysName]?: FirstKeys })[firstKeysName] ?? keepFirstKeys(!isTouchForm(), keyCodeOf)
  ready = first.field && readyField(first.field, HAS_WORDS)
}

interface EarlyKeys {
  readonly keys: readonly FirstKey[]
  /** It may stay for a while. */
  readonly ready: ReturnType<typeof readyField> | null
}

/** For whoever listens from now on. */
export function takeEarlyKeys(): EarlyKeys {
  const early = { keys: first?.take() ?? [], ready }
  first = null
  ready = null
  return early
}
