// Numbers as few bytes, and bytes as text. Five bytes hold more than 32 bits, so nothing here shifts a whole number.

/** Seven bits to a byte, the lowest first. */
export function pushVarint(bytes: number[], value: number): void {
  if (!Number.isInteger(value) || value < 0) throw new Error(`varint ${value}`)
  let rest = value
  for (; rest >= 128; rest = Math.floor(rest / 128)) bytes.push((rest % 128) + 128)
  bytes.push(rest)
}

export const zigzagEncode = (value: number): number => (value >= 0 ? 2 * value : -2 * value - 1)
export const zigzagDecode = (value: number): number => (value % 2 === 0 ? value / 2 : -(value + 1) / 2)

const LONGEST_VARINT = 5

/** What cannot be read is NaN, which fails every test of a range. */
export class ByteReader {
  private readonly bytes: Uint8Array
  private at = 0

  constructor(bytes: Uint8Array) {
    this.bytes = bytes
  }

  get done(): boolean {
    return this.at >= this.bytes.length
  }

  byte(): number {
    return this.bytes[this.at++] ?? NaN
  }

  varint(): number {
    let value = 0
    for (let place = 0; place < LONGEST_VARINT; place++) {
      const byte = this.byte()
      value += (byte % 128) * 128 ** place
      if (!(byte >= 128)) return value
    }
    return NaN
  }
}

const ALPHABET = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-_'
const SIXES = new Map(Array.from(ALPHABET, (letter, six) => [letter.charCodeAt(0), six]))

export const base64UrlLength = (byteCount: number): number => Math.ceil((byteCount * 4) / 3)

/** Without padding. */
export function base64UrlEncode(bytes: ArrayLike<number>): string {
  const letters: string[] = []
  for (let at = 0; at < bytes.length; at += 3) {
    const three = (bytes[at]! << 16) | ((bytes[at + 1] ?? 0) << 8) | (bytes[at + 2] ?? 0)
    for (const shift of [18, 12, 6, 0]) letters.push(ALPHABET[(three >> shift) & 63]!)
  }
  return letters.slice(0, base64UrlLength(bytes.length)).join('')
}

export function base64UrlDecode(text: string): Uint8Array | null {
  if (text.length % 4 === 1) return null
  const bytes = new Uint8Array(Math.floor((text.length * 3) / 4))
  let [held, bits, count] = [0, 0, 0]
  for (let at = 0; at < text.length; at++) {
    const six = SIXES.get(text.charCodeAt(at))
    if (six === undefined) return null
    held = ((held << 6) | six) & 0xffff
    bits += 6
    if (bits >= 8) bytes[count++] = held >> (bits -= 8)
  }
  return bytes
}
