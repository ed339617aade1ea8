// Link previews on the phone. Their pictures lie in the app's folder as data addresses, since the shell's files are texts.
import type { LinksService } from '../../bridge/members/links.ts'
import { base64Of } from '../../core/base/base64.ts'
import { PIXEL_LIMITS } from '../../core/images/limits.ts'
import { LINK_PREVIEW_LIMITS, normaliseDayLink, previewSize } from '../../core/links/links.ts'
import { type FileApi, textOrNull } from '../../services/data/files.ts'
import { LinkPreviewService, type PictureCache } from '../../services/links/previews.ts'
import { ImageCodec } from '../../ui/images/codec.ts'
import { truePixels } from '../../ui/images/true-size.ts'
import { pageClock, send } from './calls.ts'
import { QuillmoorNative } from './plugins.ts'
import { cappedRequests } from './requests.ts'

const FOLDER = 'link-cache'

export function phoneLinks(files: FileApi): LinksService {
  const service = new LinkPreviewService({ request: cappedRequests, clock: pageClock }, pictureCache(files))
  return {
    preview: (address) => service.preview(address),
    image: (id) => service.image(id),
    open(address) {
      const url = normaliseDayLink(address)
      if (url !== null) send(QuillmoorNative.openExternal({ url }))
    },
  }
}

function pictureCache(files: FileApi): PictureCache {
  const pathOf = (id: string) => `${FOLDER}/${id}.txt`
  async function read(id: string): Promise<string | null> {
    const text = await textOrNull(files, pathOf(id))
    return text?.startsWith('data:image/') ? text : null
  }
  return {
    read,
    has: async (id) => (await read(id)) !== null,
    async keep(id, { bytes }, width) {
      const small = await shrunk(bytes, width).catch(() => null)
      if (!small) return false
      await files.mkdirs(FOLDER)
      await files.writeAtomic(pathOf(id), `data:image/jpeg;base64,${base64Of(small)}`)
      return true
    },
  }
}

async function shrunk(bytes: Uint8Array, width: number): Promise<Uint8Array | null> {
  // A stranger's picture is decoded in the page that holds the planner, and a small file can ask for all its memory.
  const file = new Blob([bytes.slice()])
  if (((await truePixels(file)) ?? Infinity) > PIXEL_LIMITS.retry) return null
  // A page with several links would decode all their pictures at once.
  return navigator.locks.request('a picture from outside', async () => {
    const picture = await ImageCodec.decode(file, null, null)
    try {
      const surface = ImageCodec.draw(picture, previewSize(picture, width), '#FFFFFF')
      return await surface.encode('image/jpeg', LINK_PREVIEW_LIMITS.jpegQuality)
    } finally {
      picture.close()
    }
  })
}
