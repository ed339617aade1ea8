// Photos of the right sizes with nothing in them, for tests.
import { DEMO_PHOTO_NAMES, demoPhotoRecords } from './photos.ts'

/** No more of a JPEG than tells its size. */
export function jpeg(width: number, height: number, last: number): Uint8Array {
  const size = [height >> 8, height & 255, width >> 8, width & 255]
  return Uint8Array.from([
    0xff,
    0xd8,
    0xff,
    0xc0,
    0,
    17,
    8,
    ...size,
    3,
    1,
    34,
    0,
    2,
    17,
    1,
    3,
    17,
    1,
    0xff,
    0xda,
    0,
    2,
    last,
  ])
}

export const photos = demoPhotoRecords(
  Object.fromEntries(
    DEMO_PHOTO_NAMES.map((name, index) => [
      name,
      /cafe|walk/.test(name) ? jpeg(810, 1080, index) : jpeg(1080, 810, index),
    ]),
  ),
)
