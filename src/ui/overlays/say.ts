// What one sees at a glance, and whoever works without the screen only hears.
import { overlayPlace } from './floating.tsx'

/** Readers hear what changes in a place that they know already. Of several things at once only the last is said. */
const QUIET_MS = 150
let place: HTMLElement | undefined
let soon: ReturnType<typeof setTimeout> | undefined

export function say(text: string): void {
  if (!place?.isConnected) {
    place = document.createElement('div')
    place.className = 'qm-hidden-text'
    place.role = 'status'
    overlayPlace().append(place)
  }
  // Also what was said before is said again.
  place.textContent = ''
  clearTimeout(soon)
  soon = setTimeout(() => (place!.textContent = text), QUIET_MS)
}
