// Typed events: who listens hears what happens from then on.
import type { Events } from './contract.ts'

export interface Emitter<Kinds extends object> extends Events<Kinds> {
  emit<Name extends keyof Kinds>(name: Name, event: Kinds[Name]): void
}

export function createEmitter<Kinds extends object>(): Emitter<Kinds> {
  const listeners = new Map<keyof Kinds, Set<(event: never) => void>>()
  return {
    on(name, listener) {
      const all = listeners.get(name) ?? new Set()
      listeners.set(name, all.add(listener))
      return () => void all.delete(listener)
    },
    emit(name, event) {
      // One listener that fails must not keep the event from the others.
      for (const listener of Array.from(listeners.get(name) ?? []))
        try {
          listener(event as never)
        } catch (error) {
          console.error(`[window] a listener of "${String(name)}" failed:`, error)
        }
    },
  }
}
