// Small pictures of covers for windows that hold no planner. They are kept on the device, so that a second start paints none.
import { sha256Hex } from '../../../core/base/digest.ts'
import { canonicalJson, isRecord } from '../../../core/base/json.ts'
import { coverDecorations } from '../../../core/cover/design.ts'
import { backgroundImageOf, type CoverBook, readCoverModel } from '../../../core/cover/model.ts'
import { type CoverCrop, coverCropBox, type CoverPhoto } from '../../../core/cover/photo.ts'
import { COVER_SIZE } from '../../../core/cover/tables.ts'
import { imageDataUrl } from '../../../core/images/stored.ts'
import { extNamespace } from '../../../core/records/ext-bag.ts'
import { handOfPlanner } from '../../text/use-hand-font.ts'

/** Each is painted twice as wide. */
const COVER_FACE_WIDTHS = [120, 180, 240, 320, 480]
/** The face of a small book, at twice the size of the largest one. */
const THUMB = { width: 150, height: 244 }

export interface FacePicture {
  readonly key: string
  readonly url: string
}

const painter = () => import('../face/painter.ts')

export function coverFaceKey(book: CoverBook): string {
  const { photos, name, concept } = readCoverModel(book)
  const arrived = [backgroundImageOf(book) !== null, ...photos.map(({ missing }) => !missing)]
  const items = coverDecorations(book).map((item) => ({ ...item, text: '', ink: null }))
  const shown = [extNamespace(book, 'cover'), name, concept, arrived, items, handOfPlanner(book.ext)]
  return sha256Hex(canonicalJson(shown)).slice(0, 16)
}

/** Null for a standard cover, which a small book draws by itself. */
export async function coverFaceJpeg(id: string, book: CoverBook, width: number): Promise<FacePicture | null> {
  if (readCoverModel(book).mode !== 'free') return null
  const bucket = COVER_FACE_WIDTHS.find((most) => width <= most) ?? COVER_FACE_WIDTHS.at(-1)!
  const [slot, key] = [`qm.coverFace1.${id}.${bucket}`, coverFaceKey(book)]
  const known = keptFace(slot)
  if (known?.key === key) return known
  const scale = (2 * bucket) / COVER_SIZE.width
  const canvas = Object.assign(document.createElement('canvas'), {
    width: 2 * bucket,
    height: Math.round(COVER_SIZE.height * scale),
  })
  const complete = await (await painter()).paintCover(canvas.getContext('2d')!, book, scale)
  const face = { key, url: canvas.toDataURL('image/jpeg', 0.86) }
  if (complete) keep(slot, JSON.stringify(face))
  return face
}

export async function coverPhotoThumb(photo: CoverPhoto, crop: CoverCrop | null): Promise<string | null> {
  const ofPhoto = `qm.coverThumb2.${photo.id}.`
  const slot = ofPhoto + (crop ? [crop.x, crop.y, crop.s].join('.') : 'c')
  const known = kept(slot)
  if (isJpeg(known)) return known
  const picture = await (await painter()).decodedPicture(imageDataUrl(photo))
  if (!picture) return null
  const canvas = Object.assign(document.createElement('canvas'), THUMB)
  const { x, y, width, height } = coverCropBox(photo.w, photo.h, crop, THUMB.width / THUMB.height)
  canvas.getContext('2d')?.drawImage(picture, x, y, width, height, 0, 0, THUMB.width, THUMB.height)
  const url = canvas.toDataURL('image/jpeg', 0.85)
  keep(slot, url, ofPhoto)
  return url
}

const inMemory = new Map<string, string>()
const isJpeg = (url: unknown): url is string => typeof url === 'string' && url.startsWith('data:image/jpeg;')

function kept(slot: string): string | null {
  try {
    return inMemory.get(slot) ?? localStorage.getItem(slot)
  } catch {
    return null
  }
}

function keptFace(slot: string): FacePicture | null {
  try {
    const face: unknown = JSON.parse(kept(slot) ?? 'null')
    return isRecord(face) && typeof face.key === 'string' && isJpeg(face.url) ? { key: face.key, url: face.url } : null
  } catch {
    return null
  }
}

/** `replaces` begins the names of the pictures that this one makes useless. */
function keep(slot: string, text: string, replaces = slot): void {
  inMemory.set(slot, text)
  try {
    for (const name of Object.keys(localStorage)) if (name.startsWith(replaces)) localStorage.removeItem(name)
    localStorage.setItem(slot, text)
  } catch {
    // Without storage it is painted again at the next start.
  }
}
