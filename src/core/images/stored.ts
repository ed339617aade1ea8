// A picture as a planner keeps it.
import { bytesOfBase64 } from '../base/base64.ts'
import { mayBeDrawn } from './limits.ts'

export interface StoredImage {
  readonly mime: string
  /** Pixels. */
  readonly w: number
  readonly h: number
  readonly b64: string
}

/** It decodes to nothing: whoever draws it finds a picture that is missing. */
const NOTHING = 'data:,'
/** As base64; behind it lie the pixels, unless a camera has much to say. */
const HEAD_LENGTH = 4096
let leftOut = false

/** From now on no stored picture is drawn in this window: one may have crashed it. */
export const leaveOutPictures = (): void => void (leftOut = true)
export const picturesAreLeftOut = (): boolean => leftOut

/** Both texts come from a file: the address is good for the source of an image, and for nothing else. */
export function imageDataUrl({ mime, b64 }: Pick<StoredImage, 'mime' | 'b64'>): string {
  const isSound = (part: string) => mayBeDrawn(bytesOfBase64(part) ?? new Uint8Array())
  return !leftOut && (isSound(b64.slice(0, HEAD_LENGTH)) || isSound(b64)) ? `data:${mime};base64,${b64}` : NOTHING
}

export function base64Bytes(b64: string): number {
  return Math.max(0, Math.floor((b64.length * 3) / 4) - (b64.endsWith('==') ? 2 : b64.endsWith('=') ? 1 : 0))
}
