// How messages travel between a page and the host: one line of JSON, and the longest text behind it as it is. A planner
// of many years is one long text; wrapped into JSON it would take more than twice the time.
import type { TextInPieces } from './records.ts'

export interface Message {
  readonly way: 'call' | 'piece' | 'send' | 'listen' | 'answer' | 'failure' | 'push'
  /** Ties an answer to its call. */
  readonly id?: number
  readonly name?: string
  readonly value?: unknown
}

type Call = Message & { readonly value: readonly unknown[] }

export interface Wire {
  encode(message: Message): string
  /** The frames of a message to a page, whose long text comes in slices: as one frame it would hold the window up for a second. */
  encodeSliced(message: Message): string[]
  /** The frames of a call or a one-way message; the host hears an argument in pieces as one text, and each frame is made as it is taken. */
  encodeCall(message: Call): Iterable<string>
  /** Each end of a connection has a wire of its own, which knows the pieces that came before. */
  decode(frame: string): Message
}

/** Stands on its own, without imports: its source also becomes part of the script that runs before a page. */
export function createWire(): Wire {
  const longText = 4096
  // Thousands of texts of a few lines would add up to a long one that travels with every save.
  const longPiece = 200
  const sliceLength = 2 ** 15
  // Both ends keep the pieces of the last text and number them alike, so that only those that changed travel again.
  let sent = new Map<string, number>()
  let count = 0
  const received = new Map<number, string[]>()
  const toBase64 = (bytes: Uint8Array) => {
    let text = ''
    for (let at = 0; at < bytes.length; at += 0x8000) text += String.fromCharCode(...bytes.subarray(at, at + 0x8000))
    return btoa(text)
  }
  const fromBase64 = (text: string) => {
    const letters = atob(text)
    const bytes = new Uint8Array(letters.length)
    // A function called for each letter would hold the window up.
    for (let at = 0; at < bytes.length; at++) bytes[at] = letters.charCodeAt(at)
    return bytes
  }
  /** Larger messages would keep the page from everything else while they are sent. */
  function* slicesOf(text: string) {
    for (let at = 0; at < text.length;) {
      const end = at + sliceLength
      const isInsideLetter = text.charCodeAt(end - 1) >> 10 === 0b110110
      yield text.slice(at, (at = isInsideLetter ? end + 1 : end))
    }
  }
  const pieceFrame = (id: number, text: string) => `${JSON.stringify({ way: 'piece', id })}\n${text}`
  const pieceOf = (id: number) => {
    const piece = received.get(id)
    if (!piece) throw new Error('A piece of a text did not arrive.')
    return piece
  }
  const pack = (_: string, value: unknown) => (value instanceof Uint8Array ? { $bytes: toBase64(value) } : value)
  const hasBytes = (value: unknown): boolean =>
    typeof value === 'object' && value !== null && (value instanceof Uint8Array || Object.values(value).some(hasBytes))
  /** JSON that asks a function about each value takes several times as long, so only what holds bytes is written that way. */
  const toJson = (message: object) => JSON.stringify(message, hasBytes(message) ? pack : undefined)
  const unpack = (_: string, value: { $bytes?: unknown } | null) =>
    typeof value?.$bytes === 'string' ? fromBase64(value.$bytes) : value
  function* framesWithPieces(message: Call, at: number) {
    const before = sent
    sent = new Map()
    const parts: (string | number)[] = []
    for (const piece of (message.value[at] as TextInPieces).pieces) {
      if (piece.length < longPiece) {
        parts.push(piece)
        continue
      }
      let id = before.get(piece) ?? sent.get(piece)
      if (id === undefined) {
        id = ++count
        for (const text of slicesOf(piece)) yield pieceFrame(id, text)
      }
      sent.set(piece, id)
      parts.push(id)
    }
    const value = message.value.with(at, '')
    yield toJson({ ...message, value, at: String(at), parts })
  }

  const wire: Wire = {
    encode(message) {
      const { value } = message
      if (typeof value === 'string' && value.length > longText)
        return `${JSON.stringify({ ...message, value: '', at: '' })}\n${value}`
      if (typeof value !== 'object' || value === null || value instanceof Uint8Array) return toJson(message)
      const fields = value as Record<string, unknown>
      let at: string | null = null
      let length = longText
      for (const [key, field] of Object.entries(fields))
        if (typeof field === 'string' && field.length > length) {
          at = key
          length = field.length
        }
      if (at === null) return toJson(message)
      const rest = Array.isArray(value) ? Object.assign([], value, { [at]: '' }) : { ...fields, [at]: '' }
      return `${toJson({ ...message, value: rest, at })}\n${fields[at] as string}`
    },
    encodeSliced(message) {
      const frame = wire.encode(message)
      const end = frame.indexOf('\n')
      if (end < 0) return [frame]
      const id = ++count
      const slices = Array.from(slicesOf(frame.slice(end + 1)), (text) => pieceFrame(id, text))
      return [...slices, `{"parts":[${id}],${frame.slice(1, end)}`]
    },
    encodeCall(message) {
      const at = message.value.findIndex((argument) => Array.isArray((argument as TextInPieces | null)?.pieces))
      return at < 0 ? [wire.encode(message)] : framesWithPieces(message, at)
    },
    decode(frame) {
      const end = frame.indexOf('\n')
      const line = end < 0 ? frame : frame.slice(0, end)
      const { at, parts, ...message } = JSON.parse(line, line.includes('"$bytes"') ? unpack : undefined)
      if (parts) {
        const text = (parts as (string | number)[])
          .flatMap((part) => (typeof part === 'string' ? part : pieceOf(part)))
          .join('')
        if (at === '') message.value = text
        else message.value[at] = text
        const kept = new Set(parts)
        // Only texts of a page come again with the same pieces.
        for (const id of received.keys()) if (message.way === 'answer' || !kept.has(id)) received.delete(id)
      }
      if (end < 0) return message
      const text = frame.slice(end + 1)
      if (message.way === 'piece') received.set(message.id, [...(received.get(message.id) ?? []), text])
      else if (at === '') message.value = text
      else message.value[at] = text
      return message
    },
  }
  return wire
}
