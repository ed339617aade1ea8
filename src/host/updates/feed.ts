// What the publisher says of the newest version.
import { isRecord } from '../../core/base/json.ts'

export interface Release {
  readonly version: string
  /** The installer's name; it lies beside the feed. */
  readonly file: string
  readonly size: number
  /** In base64. */
  readonly sha512: string
}

export const mostFeedBytes = 64 * 1024

/**
 * Nine digits at most keep each part an exact number for isHigher.
 */
const versionForm = /^\d{1,9}\.\d{1,9}\.\d{1,9}$/
/**
 * Without a slash, and with no dot in front, the name stays beside the feed: "../new.exe" fails.
 */
const plainName = /^\w[\w.-]{0,127}$/
/**
 * The 64 bytes of a SHA-512 digest make 86 characters and two signs of padding.
 */
const digestForm = /^[A-Za-z0-9+/]{86}==$/

/** Throws when the text is no feed. */
export function parseFeed(text: string): Release {
  const feed: unknown = JSON.parse(text)
  const { version, file, size, sha512 } = isRecord(feed) ? feed : ({} as Record<string, unknown>)
  const fits = (value: unknown, form: RegExp): value is string => typeof value === 'string' && form.test(value)
  const isSize = typeof size === 'number' && Number.isSafeInteger(size) && size > 0
  if (!fits(version, versionForm) || !fits(file, plainName) || !isSize || !fits(sha512, digestForm))
    throw new Error('the update feed names no release')
  return { version, file, size, sha512 }
}

export function isHigher(version: string, than: string): boolean {
  const [own, other] = [version, than].map((each) => each.split('.').map((part) => Number.parseInt(part, 10)))
  // The first part that differs decides: 1.10.0 against 1.9.3 gives 0, 1, -3, so the 1 makes it
  // higher. Equal versions give 0 and are not higher.
  return (own!.map((part, index) => part - (other![index] ?? 0)).find((ahead) => ahead !== 0) ?? 0) > 0
}
