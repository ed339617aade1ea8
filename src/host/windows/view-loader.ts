import type { ViewName } from '../../bridge/contract.ts'
import { currentLanguage } from '../../core/texts/translate.ts'
import type { Clock } from '../../services/clock.ts'
import type { DesktopWindow, ViewAddress } from '../desktop/contract.ts'

/** The address of a view: the language of this run comes first, then the window's own values. */
export const viewAddress = (view: ViewName, query: Record<string, string> = {}): ViewAddress => ({
  view,
  query: { lang: currentLanguage(), ...query },
})

const againAfterMs = 250

/** A view that has crashed or did not load comes back a little later, unless its window has closed meanwhile. */
export function loadAgain(clock: Clock, window: DesktopWindow, view: ViewAddress): void {
  clock.after(againAfterMs, () => {
    if (!window.destroyed()) window.load(view).catch(() => {})
  })
}

/** What goes wrong in a page is said in the host's log, after the tag. */
export function logViewEvents(window: DesktopWindow, tag: string): void {
  window.on('gone', ({ reason }) => console.error(`[${tag}] renderer gone: ${reason}`))
  window.on('loadFailed', ({ reason }) => console.error(`[${tag}] load failed ${reason}`))
  window.on('pageMessage', ({ level, text }) => {
    if (level !== 'info') console.error(`[${tag}] ${text}`)
  })
}
