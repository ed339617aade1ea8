// The key buffer of the start: keys that are pressed while the planner shows but does not listen yet. On a busy computer that may last a
// second or two.

let kept: KeyboardEvent[] = []

/** With Ctrl the browser has keys of its own for new windows, tabs and printing. */
const ofBrowser = /^(Digit.|Key[NPT])$/

function keep(event: KeyboardEvent): void {
  if (event.defaultPrevented) return
  kept.push(event)
  if (event.ctrlKey && ofBrowser.test(event.code)) event.preventDefault()
}

export const keepEarlyKeys = (): void => addEventListener('keydown', keep)

/** For whoever listens from now on. */
export function takeEarlyKeys(): readonly KeyboardEvent[] {
  removeEventListener('keydown', keep)
  const keys = kept
  kept = []
  return keys
}
