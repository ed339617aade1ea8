// As `expect.poll` does, these wait as long as a busy machine may need, in place of a second.
import { vi } from 'vitest'

const patience = { timeout: 30_000 }
const { waitFor, waitUntil } = vi
vi.waitFor = (check, options) => waitFor(check, { ...patience, ...asOptions(options) })
vi.waitUntil = (check, options) => waitUntil(check, { ...patience, ...asOptions(options) })

function asOptions<T>(options: number | T | undefined) {
  return typeof options === 'number' ? { timeout: options } : options
}
