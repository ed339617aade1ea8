// Runs in each page before its own scripts: a key that was let go and pressed again is no repeat.

/**
 * Stands on its own, without imports: its source is part of the script that runs before the page. With an input method on Linux the browser
 * calls each press a repeat that comes within two seconds of the one before, and a quick key is heard to lift before it is heard pressed. So
 * the times of both tell whether it was let go in between.
 */
export function tellPressesFromRepeats(): void {
  const keys = new Map<string, { pressed: number; repeats: boolean; lifts: readonly number[] }>()
  const keyOf = (code: string) => keys.get(code) ?? { pressed: -1, repeats: true, lifts: [] }
  const onKey = (event: KeyboardEvent) => {
    const { type, code, timeStamp: now, isTrusted } = event
    if (!isTrusted) return
    const { pressed, repeats, lifts } = keyOf(code)
    if (type === 'keyup') return void keys.set(code, { pressed, repeats, lifts: [...lifts, now] })
    // While a syllable is composed, one press is told twice.
    const isHeld = now === pressed ? repeats : !lifts.some((at) => at < now)
    keys.set(code, { pressed: now, repeats: isHeld, lifts: lifts.filter((at) => at >= now) })
    if (event.repeat && !isHeld) Object.defineProperty(event, 'repeat', { value: false })
  }
  for (const type of ['keydown', 'keyup'] as const) addEventListener(type, onKey, true)
}
