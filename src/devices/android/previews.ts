// Link previews on the phone. Their pictures lie in the app's folder as data addresses, since the shell's files are texts.
import type { LinksService } from '../../bridge/members/links.ts'
import { base64Of } from '../../core/base/base64.ts'
import { sniffImageHeader } from '../../core/images/header.ts'
import { LINK_PREVIEW_LIMITS, normaliseDayLink } from '../../core/links/links.ts'
import { type FileApi, textOrNull } from '../../services/data/files.ts'
import { LinkPreviewService, type PictureCache } from '../../services/links/previews.ts'
import { ImageCodec } from '../../ui/images/codec.ts'
import { PIXEL_LIMITS } from '../../ui/images/limits.ts'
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
  const header = sniffImageHeader(bytes)
  if (header && header.width * header.height > PIXEL_LIMITS.retry) return null
  const picture = await ImageCodec.decode(new Blob([bytes.slice()]), null, header)
  try {
    const w = Math.min(width, picture.width)
    const h = Math.max(1, Math.round((picture.height * w) / picture.width))
    return await ImageCodec.draw(picture, { w, h }, '#FFFFFF').encode('image/jpeg', LINK_PREVIEW_LIMITS.jpegQuality)
  } finally {
    picture.close()
  }
}
