// Listens to React, so it must come before the test file that loads it.
import { unmountShownRoots } from './drawn-components.ts'
import { afterEach, beforeEach } from 'vitest'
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
