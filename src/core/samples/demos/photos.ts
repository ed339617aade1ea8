// The photos that come with the program, in the form in which a planner stores them.
import { base64Of } from '../../base/base64.ts'
import { hex, sha256 } from '../../base/digest.ts'
import { sniffImageHeader } from '../../images/header.ts'
import type { StoredImage } from '../../images/stored.ts'

export const DEMO_PHOTO_NAMES = ['demo-sky', 'demo-sea', 'demo-cafe', 'demo-cake', 'demo-walk', 'demo-ticket'] as const
export type DemoPhotoName = (typeof DEMO_PHOTO_NAMES)[number]

export interface DemoPhoto extends StoredImage {
  /** The digest of its bytes, from which its ids are cut. */
  readonly hex: string
}

export type DemoPhotos = Readonly<Partial<Record<DemoPhotoName, DemoPhoto>>>

/** What is no JPEG is left out. */
export function demoPhotoRecords(files: Readonly<Partial<Record<DemoPhotoName, Uint8Array>>>): DemoPhotos {
  const photos: Partial<Record<DemoPhotoName, DemoPhoto>> = {}
  for (const name of DEMO_PHOTO_NAMES) {
    const bytes = files[name]
    const header = bytes && sniffImageHeader(bytes)
    if (!bytes || header?.type !== 'jpeg') continue
    photos[name] = {
      mime: 'image/jpeg',
      w: header.width,
      h: header.height,
      b64: base64Of(bytes),
      hex: hex(sha256(bytes)),
    }
  }
  return photos
}
