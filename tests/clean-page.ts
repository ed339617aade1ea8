// Listens to React, so it must come before the first test file that loads it.
import './drawn-components.ts'
import { afterEach } from 'vitest'

// View tests share one page: what one leaves behind must not reach the next.
afterEach(() => {
  document.body.replaceChildren()
  localStorage.clear()
})
