// The mail in which a person reports a fault. The program only prepares it; the person's mail program sends it.
import { addresses } from '../program/addresses.ts'
import { textTable } from '../texts/text-table.ts'
import { translate } from '../texts/translate.ts'

/** What the mail tells of the program and the device. */
export interface MailFacts {
  /** As Node names it, or "browser". */
  readonly platform: string
  readonly version?: string
  readonly build?: string
  readonly osRelease?: string
  /** The shorter side of the screen in pixels; given in the touch forms only. */
  readonly touchScreen?: number
}

const bodyText = textTable({
  ask: [
    '어떤 일이 있었나요? (화면을 찍어 붙여 주시면 빨리 찾을 수 있어요)',
    'What happened? (A screenshot helps us find it faster)',
  ],
  here: ['(여기에 적어 주세요)', '(Please write here)'],
  language: ['한국어', 'English'],
})

const systemNames: Readonly<Record<string, string>> = { win32: 'Windows', darwin: 'macOS', browser: 'Browser' }

export const systemName = (platform: string): string => systemNames[platform] ?? 'Linux'

export function bugReportMailUrl(facts: MailFacts): string {
  const touch = facts.touchScreen !== undefined
  const subject = translate('[Quillmoor {system}] 버그 신고 · 기능 제안', {
    system: touch ? 'Android' : systemName(facts.platform),
  })
  const lines = [bodyText('ask'), '', bodyText('here'), '', '────', informationLine(facts)]
  const body = lines.join(touch ? '\n' : '\r\n')
  return `mailto:${addresses.contact}?subject=${mailtoEncode(subject)}&body=${mailtoEncode(body)}`
}

function informationLine(facts: MailFacts): string {
  const version = clipInfo(facts.version) || '?'
  const build = clipInfo(facts.build)
  const program = build && build !== version ? `Quillmoor ${version} (${build})` : `Quillmoor ${version}`
  return [program, ...deviceAndSystem(facts).map(clipInfo), bodyText('language')].filter(Boolean).join(' · ')
}

function deviceAndSystem({ platform, osRelease = '', touchScreen }: MailFacts): string[] {
  if (touchScreen !== undefined)
    return [touchScreen >= 600 ? 'Android tablet' : 'Android phone', `Android ${osRelease}`]
  const name = systemName(platform)
  if (platform === 'win32') return [name, windowsName(osRelease)]
  return [osRelease ? `${name} (${osRelease})` : name]
}

/** Windows 11 still calls itself 10.0; only the build number tells them apart. */
function windowsName(release: string): string {
  const build = /^10\.0\.(\d+)/.exec(release)?.[1]
  const name = build === undefined ? 'Windows' : Number(build) >= 22_000 ? 'Windows 11' : 'Windows 10'
  return release ? `${name} (${release})` : name
}

const INFO_LENGTH = 40

const clipInfo = (text = ''): string =>
  Array.from(text.replace(/[\r\n\t]+/g, ' ').trim())
    .slice(0, INFO_LENGTH)
    .join('')

/** Some mail programs end the address at a bracket or a quote that is left as it is. */
const mailtoEncode = (text: string): string =>
  encodeURIComponent(text).replace(/[!'()*]/g, (sign) => `%${sign.charCodeAt(0).toString(16).toUpperCase()}`)
