// A publisher of stickers on this machine, with a key of its own. It notes what it is asked, and misbehaves on request.
import { createHash, generateKeyPairSync, sign } from 'node:crypto'
import { createServer, type IncomingHttpHeaders, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { onTestFinished } from 'vitest'

/**
 * Serves a signed sticker catalog and its SVG pictures over HTTP on the loopback address until the
 * running test ends. `item` draws its pictures and registers them under their hashes, `envelope`
 * signs items into a catalog text, and `publish` makes that text the answer to requests that name
 * no picture. Requests other than preflights are noted in `asked`, and a handler put into `odd`
 * takes the place of the honest answer.
 */
const digest = (text: string) => createHash('sha256').update(text).digest('hex')

export type Answer = (response: ServerResponse) => void

/**
 * Each 64 KiB write is started by the callback of the one before, so the body grows no faster than
 * it is flushed, and it stops once the response is destroyed.
 */
export const endless: Answer = (response) => {
  const more = () => void (response.destroyed || response.write(Buffer.alloc(65_536, ' '), more))
  more()
}

export async function startStickerServer() {
  const { publicKey, privateKey } = generateKeyPairSync('ed25519')
  const pictures = new Map<string, string>()
  const asked: { path: string; headers: IncomingHttpHeaders }[] = []
  /** In place of the honest answers. */
  const odd: { catalog?: Answer; picture?: Answer } = {}
  let published = ''

  const server = createServer(({ url = '', method, headers }, response) => {
    response.setHeader('Access-Control-Allow-Origin', '*')
    response.setHeader('Access-Control-Allow-Headers', 'If-None-Match')
    response.setHeader('Access-Control-Expose-Headers', 'ETag')
    // Preflights are answered before the note is taken, so a test can count `asked` without them.
    if (method === 'OPTIONS') return void response.end()
    asked.push({ path: url, headers })
    // A catalog path keeps its leading slash and so matches no key, since the keys are bare names
    // such as `<hash>.svg`.
    const picture = pictures.get(url.replace('/stickers/a/', ''))
    if (picture) return odd.picture ? odd.picture(response) : void response.end(picture)
    if (odd.catalog) return odd.catalog(response)
    // The tag follows the text alone: publishing the same text again still gives 304, and another
    // text gives 200.
    const tag = `"${digest(published)}"`
    response
      .writeHead(headers['if-none-match'] === tag ? 304 : 200, { ETag: tag, 'Set-Cookie': 'seen=1' })
      .end(published)
  })
  await new Promise<void>((done) => server.listen(0, '127.0.0.1', done))
  const address = `http://127.0.0.1:${(server.address() as AddressInfo).port}`
  // `closeAllConnections` also ends an answer that never finishes by itself. A test may stop the
  // server early, because a second `close` without a callback does not throw.
  const stop = () => void server.close().closeAllConnections()
  onTestFinished(stop)

  function art(name: string) {
    const disc = `<circle cx="50" cy="50" r="45" fill="#${digest(name).slice(0, 6)}"/>`
    // If the script ever ran, its fetch of `/ran` would show up in `asked` as one request too
    // many.
    const svg = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 100 100">${disc}<script>fetch('${address}/ran')</script></svg>`
    pictures.set(`${digest(svg)}.svg`, svg)
    // The text is pure ASCII, so its length in characters is also its length in bytes.
    return { sha256: digest(svg), path: `${digest(svg)}.svg`, bytes: svg.length, w: 100, h: 100 }
  }

  function envelope(
    seq: number,
    items: readonly object[],
    { label = 'quillmoor-sticker-catalog/v1\n', outer = {}, inner = {} } = {},
  ) {
    // `inner` goes in before signing, so wrong contents still carry a fitting signature; `outer`
    // is laid over the finished envelope and leaves the signature as it was.
    const body = JSON.stringify({
      format: 'quillmoor-sticker-catalog',
      v: 1,
      seq,
      assetBase: `${address}/stickers/a/`,
      items,
      ...inner,
    })
    // Ed25519 takes no separate digest, hence the null. The label is signed but not sent, so
    // another label yields a signature that does not fit the body.
    const sig = sign(null, Buffer.from(label + body), privateKey).toString('base64')
    const head = { format: 'quillmoor-sticker-catalog-signed', v: 1, alg: 'Ed25519', keyId: 'test-1' }
    return JSON.stringify({ ...head, sig, body, sha256: digest(body), seq, ...outer })
  }

  return {
    env: {
      QUILLMOOR_STICKER_URL: address,
      QUILLMOOR_STICKER_KEY: `test-1:${publicKey.export({ type: 'spki', format: 'der' }).subarray(-32).toString('base64')}`,
    },
    asked,
    odd,
    stop,
    envelope,
    publish: (text: string) => void (published = text),
    /** A sheet with the one sticker "moon", or with `kind` a pad. */
    item(id: string, { pack = id, sticker = 'moon', ...more }: Record<string, string> = {}) {
      const name = { ko: `<b>${id}</b>`, en: id }
      // The same id draws the same bytes and lands on the same keys, so building an item again
      // adds no pictures. Each id accounts for two: its cover and its sticker.
      const stickers = [{ id: sticker, ref: `${pack}/${sticker}`, x: 300, y: 400, s: 1.8, art: art(`${id} sticker`) }]
      return {
        id,
        kind: 'sheet',
        v: 1,
        status: 'published',
        pack,
        name,
        tags: ['밤하늘'],
        art: art(id),
        stickers,
        ...more,
      }
    },
  }
}
