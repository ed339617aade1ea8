// What the program tells of itself: its version, what it runs on, what it is made with, and where its makers are.
import { useEffect, useState } from 'react'
import { getBridge } from '../../../../bridge/current.ts'
import type { AppInfo } from '../../../../bridge/records.ts'
import { addresses } from '../../../../core/program/addresses.ts'
import { bugReportMailUrl, systemName } from '../../../../core/settings/bug-mail.ts'
import { translate } from '../../../../core/texts/translate.ts'
import type { IconName } from '../../../../ui/icons/icon.tsx'
import { isTouchForm } from '../../../../ui/state/device.ts'

/** Null until it has come, and when it does not. */
function useAnswer<Answer>(ask: () => Promise<Answer>): Answer | null {
  // A failed request leaves this as it was, so a caller cannot tell waiting from failure.
  const [answer, setAnswer] = useState<Answer | null>(null)
  // The function passed in must keep its identity between renders. One written inline would be new
  // each time, so every answer would cause a render that asks again.
  useEffect(() => void ask().then(setAnswer, () => {}), [ask])
  return answer
}

/**
 * Declared at module level to give the hook a stable function; the bug report asks through it too.
 */
const askAppInfo = () => getBridge().shell.appInfo()
export const useAppInfo = (): AppInfo | null => useAnswer(askAppInfo)

/**
 * The fetched list is only cast to this shape, not checked against it.
 */
export interface Library {
  readonly name: string
  readonly licence: string
}

/** The build writes this list beside the notices. */
const askLibraries = async () => (await (await fetch('/libraries.json')).json()) as readonly Library[]
export const useLibraries = (): readonly Library[] => useAnswer(askLibraries) ?? []

/**
 * A version that starts with 0 and two more numbers is called a beta: "0.9.2" is one, while
 * "1.0.0" and "10.2.1" give the bare system name.
 */
export function editionOf({ platform, version }: AppInfo): string {
  const system = platform === 'browser' ? translate('브라우저') : systemName(platform)
  return /^0\.\d+\.\d+/.test(version) ? translate('{system} 베타', { system }) : system
}

export function versionLine(info: AppInfo | null): string {
  if (!info) return '…'
  const { version, build } = info
  // The build is added only if it says something new: version "1.4.0" with build "87" gives "1.4.0
  // (87)", and a build that is missing or equal gives "1.4.0".
  return translate('버전 {version}', { version: build && build !== version ? `${version} (${build})` : version })
}

export function engineText({ runtime, engine, platform }: AppInfo): string {
  if (platform === 'browser') return translate('브라우저')
  // Only the major number at the end of the engine text is kept, so "Engine 126.0.61" becomes
  // "Engine 126". An empty runtime is dropped along with its dot.
  return [runtime, engine.replace(/(\d+)\.[\d.]+$/, '$1')].filter(Boolean).join(' · ')
}

function mailAddress(info: AppInfo | null): string {
  // The shorter side does not change when the device is turned: 412 by 915 gives 412 either way.
  const touch = isTouchForm() && { touchScreen: Math.min(screen.width, screen.height) }
  // The order matters: a platform in the info replaces the one from the bridge, which stands in
  // while the info is null.
  return bugReportMailUrl({ platform: getBridge().platform, ...info, ...touch })
}

export async function sendBugReport(): Promise<void> {
  // Asks afresh instead of relying on a mounted pane. If that fails, the mail still opens, just
  // without the app's details.
  getBridge().shell.openExternal(mailAddress(await askAppInfo().catch(() => null)))
}

export interface AboutLink {
  readonly icon: IconName
  readonly title: string
  readonly detail: string
  readonly address: string
}

/** What the publisher has not named is left out. */
export function aboutLinks(info: AppInfo | null): { product: AboutLink[]; maker: AboutLink[] } {
  const { sites, contact, privacyPage, maker } = addresses
  // Pages are kept without a scheme, so the same text can be shown as the detail and prefixed for
  // the address.
  const site = (icon: IconName, title: string, page: string) => ({
    icon,
    title,
    detail: page,
    address: `https://${page}`,
  })
  const mail: AboutLink = {
    icon: 'mail',
    title: translate('버그 신고 · 기능 제안'),
    detail: translate('{contact} 으로 메일을 보내요', { contact }),
    address: mailAddress(info),
  }
  // The first site belongs to the product and the second to the maker.
  return {
    product: [
      site('globe', translate('Quillmoor 웹사이트'), sites[0]),
      mail,
      ...(privacyPage ? [site('hand', translate('개인정보 처리방침'), privacyPage)] : []),
    ],
    maker: maker ? [site('building', maker, sites[1])] : [],
  }
}
