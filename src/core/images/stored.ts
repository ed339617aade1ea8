// A picture as a planner keeps it.

export interface StoredImage {
  readonly mime: string
  /** Pixels. */
  readonly w: number
  readonly h: number
  readonly b64: string
}

/** Both texts come from a file: the address is good for the source of an image, and for nothing else. */
export const imageDataUrl = ({ mime, b64 }: Pick<StoredImage, 'mime' | 'b64'>): string => `data:${mime};base64,${b64}`

export function base64Bytes(b64: string): number {
  return Math.max(0, Math.floor((b64.length * 3) / 4) - (b64.endsWith('==') ? 2 : b64.endsWith('=') ? 1 : 0))
}
