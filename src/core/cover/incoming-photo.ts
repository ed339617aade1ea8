// The photo of a standard cover as another window hands it in.
import { bytesOfBase64 } from '../base/base64.ts'
import { isRecord } from '../base/json.ts'
import { base64Bytes } from '../images/stored.ts'
import { wholeWithin } from './design.ts'
import { COVER_PHOTO_COMPRESSION, type CoverPhoto, photoIdOf } from './photo.ts'

const { mime, longSide, limitBytes } = COVER_PHOTO_COMPRESSION

/** Null for anything but a JPEG within the limits. Its length is checked before it is decoded. */
export function checkIncomingPhoto(photo: unknown): CoverPhoto | null {
  if (!isRecord(photo)) return null
  const { w, h, b64 } = photo
  if (photo.mime !== mime || !wholeWithin([1, longSide], w) || !wholeWithin([1, longSide], h)) return null
  if (typeof b64 !== 'string' || base64Bytes(b64) > limitBytes) return null
  const bytes = bytesOfBase64(b64)
  if (!bytes || bytes[0] !== 0xff || bytes[1] !== 0xd8) return null
  const id = photoIdOf(bytes)
  return (photo.id ?? id) === id ? { id, mime, w, h, b64 } : null
}
