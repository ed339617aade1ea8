// What the browser has kept in its profile and a planner's window must not begin with, and what it begins with.
import { readFile, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { isRecord } from '../../../core/base/json.ts'
import { errorCode } from '../../../services/data/failures.ts'
import { isViewUrl, urlOfView } from '../../bridge/address.ts'
import { atomicWriteNow } from '../../data/write.ts'
import type { ViewAddress } from '../contract.ts'

const unwanted = [
  ['partition', 'per_host_zoom_levels'],
  ['partition', 'default_zoom_level'],
  // With it every word on the paper has a caret, and the arrow keys move that.
  ['settings', 'a11y', 'caretbrowsing'],
]

/** While the browser does not run: it reads the file once and writes it whole. */
export async function clearStoredZoom(profile: string): Promise<void> {
  const path = join(profile, 'Default', 'Preferences')
  try {
    const preferences: unknown = JSON.parse(await readFile(path, 'utf8'))
    if (unwanted.filter((keys) => remove(preferences, keys)).length > 0)
      await atomicWriteNow(path, JSON.stringify(preferences), { secret: true })
  } catch (error) {
    if (errorCode(error) !== 'ENOENT') console.warn(`[window] a stored zoom was not cleared: ${String(error)}`)
  }
}

const firstAddressFile = (profile: string) => join(profile, 'first-address')

/** What the last start opened first: most likely this one will too, and the browser can begin with it. */
export async function firstAddressIn(profile: string): Promise<string | null> {
  const known = await readFile(firstAddressFile(profile), 'utf8').catch(() => '')
  return isViewUrl(known) ? known : null
}

/** Not kept, it costs the next start a moment. */
export async function noteFirstAddress(profile: string, view: ViewAddress, known: string | null): Promise<void> {
  const address = urlOfView(view)
  if (address !== known) await writeFile(firstAddressFile(profile), address).catch(() => {})
}

/** Whether there was something to remove. */
function remove(from: unknown, [key, ...rest]: readonly string[]): boolean {
  if (!isRecord(from) || key === undefined || !(key in from)) return false
  return rest.length > 0 ? remove(from[key], rest) : Reflect.deleteProperty(from, key)
}
