// How the network is reached. Each host, and a window, makes single requests in its own way; the rules about them are shared.

export interface WebRequest {
  readonly address: string
  readonly headers: Readonly<Record<string, string>>
  /** Makes it a POST. Only the requests to the publisher have one. */
  readonly body?: string
  /** No more of the body is read than this and one byte: for a host that can only fetch bodies whole. */
  readonly mostBytes: number
  /** Ends the request, also while its body is being read. */
  readonly signal: AbortSignal
}

export interface WebAnswer {
  readonly status: number
  /** By its name in lower case. */
  header(name: string): string | undefined
  /** Unpacked, piece by piece. */
  body(): AsyncIterable<Uint8Array>
  /** Lets go of the connection, read or not. */
  close(): void
}

/** Follows no redirect, sends no cookie and keeps none. Rejects when no answer comes. */
export type RequestFunction = (request: WebRequest) => Promise<WebAnswer>

/** What is not read of it is given up. */
export async function* piecesOf(body: ReadableStream<Uint8Array> | null): AsyncGenerator<Uint8Array> {
  const reader = body?.getReader()
  try {
    for (let piece = await reader?.read(); piece?.value; piece = await reader?.read()) yield piece.value
  } finally {
    reader?.cancel().catch(() => {})
  }
}

/** The start of a body, up to the limit. With `whole` a longer body is refused, with null, instead of cut off. */
export async function readCappedBody(
  answer: Pick<WebAnswer, 'body'>,
  mostBytes: number,
  whole = false,
): Promise<Uint8Array<ArrayBuffer> | null> {
  const pieces: Uint8Array[] = []
  let length = 0
  for await (const piece of answer.body()) {
    // A piece may end exactly on the limit: only the next one shows that the body is longer.
    if (whole && length + piece.length > mostBytes) return null
    pieces.push(piece.subarray(0, mostBytes - length))
    length += pieces.at(-1)!.length
    if (!whole && length === mostBytes) break
  }
  const bytes = new Uint8Array(length)
  let at = 0
  for (const piece of pieces) {
    bytes.set(piece, at)
    at += piece.length
  }
  return bytes
}
