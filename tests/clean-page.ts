import { afterEach } from 'vitest'

// View tests share one page: what one leaves behind must not reach the next.
afterEach(() => {
  document.body.replaceChildren()
  localStorage.clear()
})
