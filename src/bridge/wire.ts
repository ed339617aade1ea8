// How messages travel between a page and the host: one line of JSON, and the longest text behind it as it is. A planner
// of many years is one long text; wrapped into JSON it would take more than twice the time.

export interface Message {
  readonly way: 'call' | 'send' | 'listen' | 'answer' | 'failure' | 'push'
  /** Ties an answer to its call. */
  readonly id?: number
  readonly name?: string
  readonly value?: unknown
}

export interface Wire {
  encode(message: Message): string
  /** The frame of a call with a file among its arguments; the host hears it as a text. */
  encodeFile(message: Message & { readonly value: readonly unknown[] }): Blob
  decode(frame: string): Message
}

/** Stands on its own, without imports: its source also becomes part of the script that runs before a page. */
export function createWire(): Wire {
  const longText = 4096
  const toBase64 = (bytes: Uint8Array) => {
    let text = ''
    for (let at = 0; at < bytes.length; at += 0x8000) text += String.fromCharCode(...bytes.subarray(at, at + 0x8000))
    return btoa(text)
  }
  const fromBase64 = (text: string) => Uint8Array.from(atob(text), (letter) => letter.charCodeAt(0))
  const pack = (_: string, value: unknown) => (value instanceof Uint8Array ? { $bytes: toBase64(value) } : value)
  const unpack = (_: string, value: { $bytes?: unknown } | null) =>
    typeof value?.$bytes === 'string' ? fromBase64(value.$bytes) : value

  return {
    encode(message) {
      const { value } = message
      if (typeof value === 'string' && value.length > longText)
        return `${JSON.stringify({ ...message, value: '', at: '' })}\n${value}`
      if (typeof value !== 'object' || value === null || value instanceof Uint8Array)
        return JSON.stringify(message, pack)
      const fields = value as Record<string, unknown>
      let at: string | null = null
      let length = longText
      for (const [key, field] of Object.entries(fields))
        if (typeof field === 'string' && field.length > length) {
          at = key
          length = field.length
        }
      if (at === null) return JSON.stringify(message, pack)
      const rest = Array.isArray(value) ? Object.assign([], value, { [at]: '' }) : { ...fields, [at]: '' }
      return `${JSON.stringify({ ...message, value: rest, at }, pack)}\n${fields[at] as string}`
    },
    encodeFile(message) {
      const at = message.value.findIndex((argument) => argument instanceof Blob)
      const value = message.value.with(at, '')
      return new Blob([`${JSON.stringify({ ...message, value, at: String(at) }, pack)}\n`, message.value[at] as Blob])
    },
    decode(frame) {
      const end = frame.indexOf('\n')
      const line = end < 0 ? frame : frame.slice(0, end)
      const { at, ...message } = JSON.parse(line, line.includes('"$bytes"') ? unpack : undefined)
      if (end < 0) return message
      const text = frame.slice(end + 1)
      if (at === '') message.value = text
      else message.value[at] = text
      return message
    },
  }
}
