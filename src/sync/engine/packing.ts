// Packs and unpacks by the browser's own means, for the workers. The library takes new memory for each record, and in a worker that
// has just begun this takes longer than the packing itself.
import { declaredSize, unpack } from './records.ts'
import { bytesOf } from './sealing.ts'

export async function packBeside(text: string): Promise<Uint8Array> {
  return joined(await passThrough(bytesOf(text), new CompressionStream('gzip')))
}

/** As strict about the size as `unpack`, which takes what the browser refuses. */
export async function unpackBeside(packed: Uint8Array): Promise<Uint8Array> {
  const size = declaredSize(packed)
  try {
    const bytes = joined(await passThrough(packed, new DecompressionStream('gzip'), size))
    if (bytes.length === size) return bytes
  } catch {
    // Told below.
  }
  return unpack(packed)
}

async function passThrough(
  bytes: Uint8Array,
  { readable, writable }: CompressionStream | DecompressionStream,
  most = Infinity,
): Promise<Uint8Array[]> {
  const writer = writable.getWriter()
  // What fails there fails the reader too.
  writer.write(bytes as Uint8Array<ArrayBuffer>).catch(() => {})
  writer.close().catch(() => {})
  const reader = readable.getReader()
  const parts: Uint8Array[] = []
  for (let length = 0; length <= most;) {
    const { done, value } = await reader.read()
    if (done) return parts
    parts.push(value)
    length += value.length
  }
  await reader.cancel()
  return parts
}

function joined(parts: readonly Uint8Array[]): Uint8Array {
  if (parts.length === 1) return parts[0]!
  const bytes = new Uint8Array(parts.reduce((length, part) => length + part.length, 0))
  let at = 0
  for (const part of parts) {
    bytes.set(part, at)
    at += part.length
  }
  return bytes
}
