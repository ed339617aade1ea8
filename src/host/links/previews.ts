// Link previews on the desktop: their pictures lie as JPEG files with what belongs to this computer only.
import { existsSync } from 'node:fs'
import { mkdir, readFile } from 'node:fs/promises'
import { dirname } from 'node:path'
import { LinkPreviewService, type PictureCache } from '../../services/links/previews.ts'
import { ownFolder } from '../data/disk-files.ts'
import { atomicWriteNow } from '../data/write.ts'
import type { Host } from '../services/host.ts'
import { publicRequests } from './request.ts'

export function servePreviews(host: Host): void {
  const service = new LinkPreviewService({ request: publicRequests(), clock: host.clock }, diskPictureCache(host))
  host.bridge.serve({
    'links.preview': (_, address) => (host.snapshots ? null : service.preview(address)),
    'links.image': (_, id) => service.image(id),
  })
}

export function diskPictureCache({ desktop, folder }: Host): PictureCache {
  return {
    has: async (id) => existsSync(folder.cachedPicture(id)),
    async read(id) {
      const bytes = await readFile(folder.cachedPicture(id)).catch(() => null)
      return bytes && `data:image/jpeg;base64,${bytes.toString('base64')}`
    },
    async keep(id, { bytes }, width) {
      // A stranger's picture is decoded away from the host, and only what comes back is kept.
      const small = await desktop.shrinkPicture(bytes, width)
      if (!small) return false
      const path = folder.cachedPicture(id)
      await mkdir(dirname(path), ownFolder)
      await atomicWriteNow(path, small)
      return true
    },
  }
}
