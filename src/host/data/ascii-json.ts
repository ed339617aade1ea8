// Makes a file of records quicker for a page to read: it takes each letter beyond ASCII by itself, and keeps a text with a single one
// in twice the memory.

const [backslash, u] = [0x5c, 0x75]
const digits = new TextEncoder().encode('0123456789abcdef')

/** The same JSON, which must be valid UTF-8, with such letters written as "\u1234". */
export function asciiJson(json: Uint8Array): Uint8Array {
  // Letters of two bytes become six.
  const result = new Uint8Array(json.length * 3)
  let length = 0
  const write = (unit: number) => {
    result[length++] = backslash
    result[length++] = u
    for (let shift = 12; shift >= 0; shift -= 4) result[length++] = digits[(unit >> shift) & 15]!
  }
  let at = 0
  const rest = () => json[at++]! & 0x3f
  while (at < json.length) {
    const first = json[at++]!
    if (first < 0x80) {
      result[length++] = first
      // What follows belongs to it. No letter beyond ASCII may: escaped, it would turn a broken file into a whole one.
      if (first === backslash && at < json.length) {
        if (json[at]! >= 0x80) return json
        result[length++] = json[at++]!
      }
    } else if (first < 0xe0) write(((first & 0x1f) << 6) | rest())
    else if (first < 0xf0) write(((first & 0x0f) << 12) | (rest() << 6) | rest())
    else {
      const beyond = (((first & 0x07) << 18) | (rest() << 12) | (rest() << 6) | rest()) - 0x10000
      write(0xd800 | (beyond >> 10))
      write(0xdc00 | (beyond & 0x3ff))
    }
  }
  return result.subarray(0, length)
}
