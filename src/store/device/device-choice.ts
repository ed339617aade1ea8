// Choices that belong to the device and not to a planner. They lie in the local storage; all windows follow a change.
import { useStore } from 'zustand'
import { createStore } from 'zustand/vanilla'

export interface DeviceChoice<Value> {
  get(): Value
  set(value: Value): void
  /** For components. */
  use(): Value
  /** Answers the function that ends the subscription. */
  follow(listener: () => void): () => void
}

interface Form<Value> {
  /** The value of a stored text, which may be of any form; null when nothing is stored. */
  read(stored: string | null): Value
  /** Null for the value that needs no text. */
  write(value: Value): string | null
}

export function deviceChoice<Value>(key: string, { read, write }: Form<Value>): DeviceChoice<Value> {
  const store = createStore<{ readonly value: Value }>(() => ({ value: read(storedText(key)) }))
  const get = () => store.getState().value
  const show = (value: Value) => {
    if (write(value) !== write(get())) store.setState({ value })
  }
  // Chosen in another window.
  if (typeof addEventListener === 'function')
    addEventListener('storage', (event) => {
      if (event.key === key || event.key === null) show(read(storedText(key)))
    })
  return {
    get,
    set(value) {
      storeText(key, write(value))
      show(value)
    },
    use: () => useStore(store, (state) => state.value),
    follow: (listener) => store.subscribe(listener),
  }
}

export function storedText(key: string): string | null {
  try {
    return globalThis.localStorage?.getItem(key) ?? null
  } catch {
    return null
  }
}

export function storeText(key: string, text: string | null): void {
  try {
    if (text === null) localStorage.removeItem(key)
    else localStorage.setItem(key, text)
  } catch {
    // Without storage the choice lasts as long as the window.
  }
}
