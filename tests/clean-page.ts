// Listens to React, so it must come before the test file that loads it.
import { unmountShownRoots } from './drawn-components.ts'
import { afterEach, beforeEach, vi } from 'vitest'
import { loadBrowserBridge } from '../src/bridge/current.ts'
import { fetchLateParts } from '../src/ui/after-start.ts'

await loadBrowserBridge()

// A test acts in a window whose start is over.
beforeEach(async () => void (await fetchLateParts()))

// The tests of a file share one page: what one leaves behind must not reach the next.
afterEach(() => {
  unmountShownRoots()
  document.body.replaceChildren()
  localStorage.clear()
})

// As `expect.poll` does, these wait as long as a busy machine may need.
const patience = { timeout: 30_000 }
const { waitFor, waitUntil } = vi
vi.waitFor = (check, options) => waitFor(check, { ...patience, ...asOptions(options) })
vi.waitUntil = (check, options) => waitUntil(check, { ...patience, ...asOptions(options) })

function asOptions<T>(options: number | T | undefined) {
  return typeof options === 'number' ? { timeout: options } : options
}
