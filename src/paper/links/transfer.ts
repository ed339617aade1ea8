// Links on their way in and out: dropped, pasted, copied, opened.

import { getBridge } from '../../bridge/current.ts'
import { normaliseDayLink } from '../../core/links/links.ts'

/** Opens an address in the system's browser; any other text does nothing. */
export function openDayLink(text: string): void {
  const address = normaliseDayLink(text)
  if (address === null) return
  const { links } = getBridge()
  if (links) links.open(address)
  else window.open(address, '_blank', 'noopener,noreferrer')
}

export async function readClipboardText(): Promise<string> {
  const clipboard = getBridge().clipboard ?? navigator.clipboard
  try {
    return (await clipboard.readText()) ?? ''
  } catch {
    return ''
  }
}

/** The first address of a dragged list, else the dragged text. */
export function droppedLink(data: Pick<DataTransfer, 'getData'>): string {
  const addresses = data.getData('text/uri-list').split(/\r?\n/)
  return (addresses.find((line) => line.trim() && !line.startsWith('#')) ?? data.getData('text/plain')).trim()
}
