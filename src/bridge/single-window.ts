// Whether one window hosts everything: the phone and tablet app, and a browser in single-window mode. It is settled
// when the bridge of the window is chosen, before anything is drawn.

let single = false

export const isSingleWindow = () => single

export function setSingleWindow(on: boolean): void {
  single = on
}

/** A finger is the main pointer, or the address asks for it. */
export const wantsSingleWindow = (): boolean =>
  new URLSearchParams(location.search).get('single') === '1' || matchMedia('(pointer: coarse)').matches

/** A single window shows its settings in a sheet. */
interface SettingsSheet {
  openSettings(pane?: string): void
  closeSettings(): void
}

let sheet: SettingsSheet | null = null

export const settingsSheet = () => sheet

export function setSettingsSheet(offered: SettingsSheet): () => void {
  sheet = offered
  return () => void (sheet = null)
}
