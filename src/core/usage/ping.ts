// The daily ping: all that it says of an install.
import { canonicalJson } from '../base/json.ts'
import { isUuid } from '../base/ids.ts'

export interface PingFacts {
  readonly version: string
  readonly build: string
  readonly platform: string
  readonly osRelease: string
  readonly arch: 'arm64' | 'x86_64'
  readonly lang: string
}

/** Every desktop counts as one platform. */
export const reportedPlatform = (platform: string) => (platform === 'android' ? 'android' : 'win')

/** Exactly what is sent; null when one of the facts has no form that the receiver takes. */
export function pingText(id: string, { version, build, platform, osRelease, arch, lang }: PingFacts): string | null {
  const b = /^\d+$/.test(build) ? Number(build) : 1
  const os = osRelease.trim()
  if (!isUuid(id) || id !== id.toLowerCase() || !/^\d+\.\d+\.\d+$/.test(version)) return null
  if (b < 1 || b > 100_000 || !/^\d[\w.-]{0,31}$/.test(os)) return null
  return canonicalJson({ arch, b, id, lang, os, p: reportedPlatform(platform), v: version })
}
