// What a key does while a tour runs on the desktop.

export interface TourKey {
  readonly key: string
  readonly ctrlKey: boolean
  readonly metaKey: boolean
  readonly altKey: boolean
  readonly repeat: boolean
  readonly composing: boolean
  /** A text field has the focus. */
  readonly typing: boolean
  /** The step lets the person write. */
  readonly interactive: boolean
}

export function tourKeyAction(press: TourKey): 'next' | 'back' | 'end' | 'pass' | 'blur' | 'swallow' {
  const { key, composing, typing, interactive, repeat } = press
  if (composing) return 'pass'
  if (typing) return interactive && key !== 'Escape' ? 'pass' : 'blur'
  if (press.altKey) return 'pass'
  if (press.ctrlKey || press.metaKey || repeat) return 'swallow'
  if (key === 'ArrowRight' || key === 'Enter') return 'next'
  return key === 'ArrowLeft' ? 'back' : key === 'Escape' ? 'end' : 'swallow'
}
