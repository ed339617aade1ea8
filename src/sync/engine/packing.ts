// Packs by the browser's own means, for the workers. The library takes new memory for each record, and in a worker that has just begun
// this takes longer than the packing itself.
import { bytesOf } from './sealing.ts'

export async function packBeside(text: string): Promise<Uint8Array> {
  const { readable, writable } = new CompressionStream('gzip')
  const writer = writable.getWriter()
  // What fails there fails the reader too.
  writer.write(bytesOf(text) as Uint8Array<ArrayBuffer>).catch(() => {})
  writer.close().catch(() => {})
  const reader = readable.getReader()
  const parts: Uint8Array[] = []
  for (;;) {
    const { done, value } = await reader.read()
    if (done) return parts.length === 1 ? parts[0]! : joined(parts)
    parts.push(value)
  }
}

function joined(parts: readonly Uint8Array[]): Uint8Array {
  const bytes = new Uint8Array(parts.reduce((length, part) => length + part.length, 0))
  let at = 0
  for (const part of parts) {
    bytes.set(part, at)
    at += part.length
  }
  return bytes
}
