// Links with which the system opens the app. The one that started it is told twice, as an event and as the launch address, and the
// second way again after every reload: here each comes once.
import { addresses } from '../../core/program/addresses.ts'
import { answerOf } from './calls.ts'
import { App } from './plugins.ts'

const LAUNCH_KEY = 'quillmoor:launchLinkTaken'

/** To be called once: an early event goes to the first listener only. */
export async function onAppUrlOpen(take: (link: string) => void): Promise<void> {
  const heard = new Set<string>()
  const isReload = sessionStorage.getItem(LAUNCH_KEY) !== null
  sessionStorage.setItem(LAUNCH_KEY, '')
  await App.addListener('appUrlOpen', (event) => {
    if (typeof event?.url !== 'string') return
    heard.add(event.url)
    take(event.url)
  }).catch(() => {})
  const { url } = await answerOf(App.getLaunchUrl().then((launch) => ({ url: launch?.url })))
  if (url && !isReload && !heard.has(url)) take(url)
}

export function isPlanLink(link: string): boolean {
  if (!URL.canParse(link)) return false
  const { protocol, host, pathname } = new URL(link)
  return protocol === 'https:' && host.replace(/^www\./, '') === addresses.sites[0] && /^\/(add|plan)\//i.test(pathname)
}
