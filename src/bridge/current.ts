// The bridge of this window: the desktop host's or the phone app's where there is one, else the browser's own.
import { claimPlanner, createBrowserBridge } from './browser.ts'
import { createDesktopBridge, hostPort } from './client.ts'
import type { Bridge } from './contract.ts'
import { setSingleWindow, wantsSingleWindow } from './single-window.ts'

let current: Bridge | null = null

/** Chooses the bridge at the start of the view. The phone's takes the place of one that was asked for before. */
export async function loadBridge(createPhoneBridge: () => Promise<Bridge>): Promise<Bridge> {
  if (isPhoneApp()) {
    setSingleWindow(true)
    return (current = await createPhoneBridge())
  }
  const bridge = getBridge()
  if (bridge.kind !== 'browser') return bridge
  setSingleWindow(wantsSingleWindow())
  await claimPlanner()
  return bridge
}

export function getBridge(): Bridge {
  const port = current ? null : hostPort()
  current ??= port ? createDesktopBridge(port) : createBrowserBridge()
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
