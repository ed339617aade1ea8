// A window's request to one of the publisher's servers: no cookie, no redirect, no cache, and no answer without an end.

interface CappedRequest {
  readonly headers?: Readonly<Record<string, string>>
  /** Makes it a POST. */
  readonly body?: string
  /** Without it only the body of a 200 is read. */
  readonly readsBody?: (status: number) => boolean
  readonly mostBytes: number
  /** For the whole answer, its body too. */
  readonly patienceMs: number
}

interface CappedAnswer {
  readonly status: number
  readonly headers: Headers
  /** Empty when it was not read. */
  readonly body: Uint8Array<ArrayBuffer>
}

/** Rejects when the answer is late or too long. */
export async function requestCapped(
  address: string,
  { headers, body: sent, readsBody = (status) => status === 200, mostBytes, patienceMs }: CappedRequest,
): Promise<CappedAnswer> {
  const ending = new AbortController()
  const timer = setTimeout(() => ending.abort(), patienceMs)
  try {
    const plain = { credentials: 'omit', redirect: 'error', cache: 'no-store', referrerPolicy: 'no-referrer' } as const
    const posted = sent !== undefined && { method: 'POST', body: sent }
    const answer = await fetch(address, { ...plain, ...posted, ...(headers && { headers }), signal: ending.signal })
    const reader = readsBody(answer.status) ? answer.body?.getReader() : undefined
    const body = new Uint8Array(reader ? mostBytes : 0)
    let length = 0
    for (let piece = await reader?.read(); piece?.value; piece = await reader?.read()) {
      if (length + piece.value.length > mostBytes) throw new Error('The answer is too long.')
      body.set(piece.value, length)
      length += piece.value.length
    }
    return { status: answer.status, headers: answer.headers, body: body.subarray(0, length) }
  } finally {
    clearTimeout(timer)
    ending.abort()
  }
}
