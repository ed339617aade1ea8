// The keys while the desktop's card of news is open. It takes them all, so that none of them turns a page beneath.

export type FocusPlace = 'body' | 'button' | 'outside'
export type CardKeyAction = 'close' | 'next' | 'prev' | 'native' | 'scroll' | 'rest'

type Key = Pick<KeyboardEvent, 'key' | 'shiftKey' | 'ctrlKey' | 'metaKey' | 'altKey'>

const LINE_PX = 40
const page = (body: HTMLElement) => Math.max(LINE_PX, body.clientHeight * 0.9)

/** How far each key scrolls. */
const SCROLLS = new Map<string, (body: HTMLElement) => number>([
  ['ArrowUp', () => -LINE_PX],
  ['ArrowDown', () => LINE_PX],
  ['PageUp', (body) => -page(body)],
  ['PageDown', page],
  ['Home', (body) => -body.scrollHeight],
  ['End', (body) => body.scrollHeight],
])

export function newsCardKeys({ key, shiftKey, ctrlKey, metaKey, altKey }: Key, place: FocusPlace): CardKeyAction {
  if (key === 'Escape') return 'close'
  if (key === 'Tab') return shiftKey ? 'prev' : 'next'
  if (key === 'Enter') return ({ button: 'native', body: 'rest', outside: 'close' } as const)[place]
  if (key === ' ') return place === 'outside' ? 'rest' : 'native'
  if (ctrlKey || metaKey) return !altKey && ['c', 'C', 'Insert'].includes(key) ? 'native' : 'rest'
  if (altKey || !SCROLLS.has(key)) return 'rest'
  return place === 'body' ? 'native' : 'scroll'
}

export function scrollNewsByKey(body: HTMLElement, key: string): void {
  body.scrollTop += SCROLLS.get(key)?.(body) ?? 0
}
