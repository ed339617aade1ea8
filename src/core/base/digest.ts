// SHA-1 and SHA-256, computed at once and the same in the host and in every view.

/** Half characters become U+FFFD, as every encoder writes them. */
export function utf8Bytes(text: string): Uint8Array {
  // Three bytes for each code unit is the upper bound: a lone unit takes at most three, and a pair
  // takes four of the six set aside for it.
  const bytes = new Uint8Array(text.length * 3)
  let length = 0
  for (let i = 0; i < text.length; i++) {
    let code = text.charCodeAt(i)
    if (code >= 0xd800 && code < 0xe000) {
      // Past the end `charCodeAt` gives NaN, which fails both comparisons, so a high half at the
      // very end becomes U+FFFD too.
      const next = text.charCodeAt(i + 1)
      if (code < 0xdc00 && next >= 0xdc00 && next < 0xe000) {
        // The halves D83D and DE00 give 0x10000 + 0xF400 + 0x200 = 0x1F600. The second half is
        // then skipped, or it would be written again as U+FFFD.
        code = 0x10000 + ((code - 0xd800) << 10) + (next - 0xdc00)
        i++
      } else code = 0xfffd
    }
    if (code < 0x80) bytes[length++] = code
    else {
      // Only the lead byte differs by length; the branches share the trailing bytes below. U+00E9
      // becomes C3 here and A9 at the end.
      if (code < 0x800) bytes[length++] = 0xc0 | (code >> 6)
      else {
        if (code < 0x10000) bytes[length++] = 0xe0 | (code >> 12)
        else {
          bytes[length++] = 0xf0 | (code >> 18)
          bytes[length++] = 0x80 | ((code >> 12) & 63)
        }
        bytes[length++] = 0x80 | ((code >> 6) & 63)
      }
      bytes[length++] = 0x80 | (code & 63)
    }
  }
  return bytes.subarray(0, length)
}

/**
 * Computed once, when the module loads. That works above the definition because function
 * declarations are hoisted.
 */
const SHA256_ROUNDS = cubeRootFractions(64)

export function sha256(bytes: Uint8Array): Uint8Array {
  const state = new Int32Array([
    0x6a09e667, 0xbb67ae85, 0x3c6ef372, 0xa54ff53a, 0x510e527f, 0x9b05688c, 0x1f83d9ab, 0x5be0cd19,
  ])
  const words = new Int32Array(64)
  // `eachBlock` refills the first 16 words before every call; the others are derived from them
  // here and hold the previous block's values until then.
  eachBlock(bytes, words, () => {
    for (let i = 16; i < 64; i++) {
      const a = words[i - 15]!
      const b = words[i - 2]!
      const s0 = turnRight(a, 7) ^ turnRight(a, 18) ^ (a >>> 3)
      const s1 = turnRight(b, 17) ^ turnRight(b, 19) ^ (b >>> 10)
      words[i] = (words[i - 16]! + s0 + words[i - 7]! + s1) | 0
    }
    // The rounds work on copies, because the state from before the block has to be added to their
    // outcome.
    let [a, b, c, d, e, f, g, h] = state as unknown as [number, number, number, number, number, number, number, number]
    for (let i = 0; i < 64; i++) {
      const s1 = turnRight(e, 6) ^ turnRight(e, 11) ^ turnRight(e, 25)
      const t1 = (h + s1 + ((e & f) ^ (~e & g)) + SHA256_ROUNDS[i]! + words[i]!) | 0
      const s0 = turnRight(a, 2) ^ turnRight(a, 13) ^ turnRight(a, 22)
      const t2 = (s0 + ((a & b) ^ (a & c) ^ (b & c))) | 0
      // The shift starts at the oldest value; in the other order each would be overwritten before
      // it was handed on.
      h = g
      g = f
      f = e
      e = (d + t1) | 0
      d = c
      c = b
      b = a
      a = (t1 + t2) | 0
    }
    addTo(state, [a, b, c, d, e, f, g, h])
  })
  return bigEndian(state)
}

/** The lower-case hexadecimal digest of the text's UTF-8 bytes. */
export function sha256Hex(text: string): string {
  return hex(sha256(utf8Bytes(text)))
}

export function sha1(bytes: Uint8Array): Uint8Array {
  const state = new Int32Array([0x67452301, 0xefcdab89, 0x98badcfe, 0x10325476, 0xc3d2e1f0])
  const words = new Int32Array(80)
  eachBlock(bytes, words, () => {
    // `turnRight` by 31 is a turn to the left by 1. In the rounds below, 27 stands for 5 to the
    // left and 2 for 30.
    for (let i = 16; i < 80; i++)
      words[i] = turnRight(words[i - 3]! ^ words[i - 8]! ^ words[i - 14]! ^ words[i - 16]!, 31)
    let [a, b, c, d, e] = state as unknown as [number, number, number, number, number]
    for (let i = 0; i < 80; i++) {
      const [mix, add] =
        i < 20
          ? [(b & c) | (~b & d), 0x5a827999]
          : i < 40
            ? [b ^ c ^ d, 0x6ed9eba1]
            : i < 60
              ? [(b & c) | (b & d) | (c & d), 0x8f1bbcdc]
              : [b ^ c ^ d, 0xca62c1d6]
      const next = (turnRight(a, 27) + mix + e + add + words[i]!) | 0
      e = d
      d = c
      c = turnRight(b, 2)
      b = a
      a = next
    }
    addTo(state, [a, b, c, d, e])
  })
  return bigEndian(state)
}

/**
 * Padding keeps two digits for each byte: 10 gives "0a", so the text is always twice as long as
 * the bytes.
 */
export function hex(bytes: Uint8Array): string {
  let text = ''
  for (const byte of bytes) text += byte.toString(16).padStart(2, '0')
  return text
}

/** Both digests read blocks of 64 bytes; the last ones carry an end mark and the length in bits. */
function eachBlock(bytes: Uint8Array, words: Int32Array, work: () => void): void {
  const whole = bytes.length - (bytes.length % 64)
  // The end mark takes one byte and the length eight, so up to 55 left-over bytes fit into one
  // block and 56 need a second. Empty input still gives one block.
  const tail = new Uint8Array(bytes.length % 64 < 56 ? 64 : 128)
  tail.set(bytes.subarray(whole))
  tail[bytes.length - whole] = 0x80
  const bits = new DataView(tail.buffer)
  // The length in bits is a 64-bit number in two halves. Dividing the bytes by 2^29 gives the
  // upper one; the shift by 3 below drops what overflows from the lower.
  bits.setUint32(tail.length - 8, Math.floor(bytes.length / 0x20000000))
  bits.setUint32(tail.length - 4, (bytes.length << 3) >>> 0)
  const read = (source: Uint8Array, from: number) => {
    for (let i = 0; i < 16; i++, from += 4)
      words[i] = (source[from]! << 24) | (source[from + 1]! << 16) | (source[from + 2]! << 8) | source[from + 3]!
    work()
  }
  for (let at = 0; at < whole; at += 64) read(bytes, at)
  for (let at = 0; at < tail.length; at += 64) read(tail, at)
}

/**
 * Storing into an Int32Array wraps each sum to 32 bits, as both digests require.
 */
function addTo(state: Int32Array, values: number[]): void {
  for (let i = 0; i < values.length; i++) state[i] = state[i]! + values[i]!
}

function bigEndian(state: Int32Array): Uint8Array {
  const bytes = new Uint8Array(state.length * 4)
  // DataView writes the high byte first unless told otherwise, whatever the byte order of the
  // machine.
  const view = new DataView(bytes.buffer)
  for (let i = 0; i < state.length; i++) view.setInt32(i * 4, state[i]!)
  return bytes
}

function turnRight(word: number, bits: number): number {
  return (word >>> bits) | (word << (32 - bits))
}

/** The first 32 bits of the fractions of the cube roots of the first primes. */
function cubeRootFractions(count: number): Int32Array {
  const result = new Int32Array(count)
  for (let found = 0, candidate = 2; found < count; candidate++) {
    let prime = true
    for (let divisor = 2; divisor * divisor <= candidate; divisor++) if (candidate % divisor === 0) prime = false
    // For 2 the cube root is 1.2599…, and its fraction times 2^32 gives 0x428a2f98. The `| 0` only
    // turns large values into signed ones with the same bits.
    if (prime) result[found++] = Math.floor((Math.cbrt(candidate) % 1) * 0x100000000) | 0
  }
  return result
}
