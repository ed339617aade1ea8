// The bridge of this window: the desktop host's or the phone app's where there is one, else the browser's own.
import { createDesktopBridge, hostPort } from './client.ts'
import type { Bridge } from './contract.ts'
import { setSingleWindow, wantsSingleWindow } from './single-window.ts'

let current: Bridge | null = null

/** Comes as a script of its own, for which the windows of a host have no use. */
let browser: typeof import('./browser.ts') | undefined

/** A page without a host calls this before anything asks for its bridge. */
export async function loadBrowserBridge(): Promise<void> {
  browser = await import('./browser.ts')
}

/** Chooses the bridge at the start of the view. The phone's takes the place of one that was asked for before. */
export async function loadBridge(createPhoneBridge: () => Promise<Bridge>): Promise<Bridge> {
  if (hostPort()) return getBridge()
  await loadBrowserBridge()
  if (isPhoneApp()) {
    setSingleWindow(true)
    return (current = await createPhoneBridge())
  }
  setSingleWindow(wantsSingleWindow())
  await browser!.claimPlanner()
  return getBridge()
}

export function getBridge(): Bridge {
  const port = current ? null : hostPort()
  current ??= port ? createDesktopBridge(port) : browser!.createBrowserBridge()
  return current
}

export const bridgeKind = (): Bridge['kind'] => getBridge().kind

/** In the phone app's own web view, where the native platform answers for itself. */
export function isPhoneApp(): boolean {
  return !hostPort() && 'androidBridge' in globalThis
}

/** For tests and single pages: uses this bridge from now on; null chooses anew. */
export function useBridge(bridge: Bridge | null): void {
  current = bridge
}
