// Which key is meant, whatever keyboard it lies on.

export interface PressedKey {
  /** What it writes. An input method may hide it. */
  readonly key: string
  /** The name of its place. Remote desktops may leave it out. */
  readonly code: string
  /** 0 where nobody has asked the browser. */
  readonly keyCode: number
}

/**
 * The key that has this letter or sign on an English keyboard: Ctrl+Z is where Z is written. Only what writes none of them counts by its
 * place, such as a key of a Korean or Russian keyboard, and the row of digits, which some keyboards have above other signs. Stands on its
 * own, without imports: its source is part of scripts that run before the page.
 */
export function keyCodeOf({ key, code, keyCode }: PressedKey): string {
  if (/^[a-z]$/i.test(key)) return `Key${key.toUpperCase()}`
  // With Alt a key writes something else, and the browser knows its letter still.
  if (keyCode >= 65 && keyCode <= 90) return `Key${String.fromCharCode(keyCode)}`
  const signs: Readonly<Record<string, string>> = {
    '[': 'BracketLeft',
    '{': 'BracketLeft',
    ']': 'BracketRight',
    '}': 'BracketRight',
    '\\': 'Backslash',
    '|': 'Backslash',
    ',': 'Comma',
    '/': 'Slash',
    '=': 'Equal',
  }
  if (signs[key]) return signs[key]
  if (/^\d$/.test(key) && !code.startsWith('Numpad')) return `Digit${key}`
  // Any other sign is none of the letters that an English keyboard has there.
  return code.startsWith('Key') && /^[!-~]$/.test(key) ? key : code
}
