// Names that every file system takes.
const NAMELESS = 'Quillmoor'
/** File systems take 255; the ending and that of the temporary file need the rest. */
const MOST_BYTES = 220

// eslint-disable-next-line no-control-regex
export const withoutRefusedSigns = (text: string): string => text.replace(/[/\\:*?"<>|\u0000-\u001f]/g, '-')

export const safeFileStem = (text: string): string =>
  withoutRefusedSigns(text)
    .replace(/[. ]+$/, '')
    .trim() || NAMELESS

/** What somebody calls a file, as its name with this ending. It is one name, never a way to another folder. */
export function safeFileName(text: string, ending: string): string {
  const hasEnding = text.toLowerCase().endsWith(ending.toLowerCase())
  const end = hasEnding ? text.length - ending.length : text.length
  return safeFileStem(cutToBytes(safeFileStem(text.slice(0, end)))) + (text.slice(end) || ending)
}

export function cutToBytes(text: string, most = MOST_BYTES): string {
  let bytes = 0
  return Array.from(text)
    .filter((letter) => (bytes += bytesOf(letter.codePointAt(0)!)) <= most)
    .join('')
}

const bytesOf = (codePoint: number) => (codePoint < 0x80 ? 1 : codePoint < 0x800 ? 2 : codePoint < 0x10000 ? 3 : 4)
