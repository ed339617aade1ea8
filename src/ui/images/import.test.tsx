/*
 * Feeds painted, hand-built and damaged files to the import and checks what comes back: a picture
 * with its size and colours, or a refusal with its reason. Small builders join JPEG segments and
 * PNG rows byte by byte, so that a file can claim a size its content does not have. Other tests
 * pass the import by and call the PNG stream decoder and the size plans directly. Canvas, workers
 * and decoders are the browser's own, so the tests must run in one.
 */
import { expect, test } from 'vitest'
import { base64Of } from '../../core/base/base64.ts'
import { chooseTry, coverImagePlan, formatBytes, photoEncodingPlan } from '../../core/images/plans.ts'
import { decodePngStream } from '../../core/images/png-stream.ts'
import { imageDataUrl, type StoredImage } from '../../core/images/stored.ts'
import { inflate } from './codec.ts'
import { decodeImageFile, importImage } from './import.ts'
import { bigEndian, builtPng, bytesOf, paintedFile, pngChunk, type PngRecipe } from './testing.ts'
import { truePixels } from './true-size.ts'

/**
 * Nothing of the budget is spent, so a refusal with this request comes from the file itself.
 */
const diary = { kind: 'diary', used: 0 } as const
/**
 * The length field counts its own two bytes but not the marker: 60,000 bytes of data are written
 * as 60,002. Two bytes hold at most 65,535, so longer filler needs several segments.
 */
const segment = (marker: number, data: Uint8Array) => bytesOf([0xff, marker], bigEndian(data.length + 2, 2), data)
/**
 * A JPEG must open with its two-byte start marker, so the segments go right behind it, ahead of
 * the file's own.
 */
const withSegments = (jpeg: Blob, ...segments: Uint8Array<ArrayBuffer>[]) =>
  new Blob([jpeg.slice(0, 2), ...segments, jpeg.slice(2)])

/**
 * Compares red with blue instead of testing exact values, which JPEG would shift a little.
 */
async function colourAt(image: StoredImage, across: number, down: number) {
  const context = new OffscreenCanvas(image.w, image.h).getContext('2d')!
  context.drawImage(await createImageBitmap(await (await fetch(imageDataUrl(image))).blob()), 0, 0)
  const [red, , blue] = context.getImageData(across * image.w, down * image.h, 1, 1).data
  return red! > blue! ? 'red' : 'blue'
}

// Held as 6 is a quarter turn, which swaps the sides: 6000 × 4500 stands as 4500 × 6000 and
// shrinks by 0.18 to 810 × 1080. Held as 3 is a half turn and keeps them. The small picture is
// turned but not enlarged.
test.each([
  [600, 450, 6, 450, 600],
  [6000, 4500, 6, 810, 1080],
  [6000, 4500, 3, 1080, 810],
])(
  'a camera’s %i × %i, held as %i, stands upright, and nothing of the camera’s notes is kept',
  async (width, height, held, w, h) => {
    // A big-endian Exif block with a single entry: tag 274 (written 1, 18), the orientation, as
    // one short number whose value is `held`.
    const turned = segment(
      0xe1,
      bytesOf('Exif\0\0MM\0*', bigEndian(8), [0, 1, 1, 18, 0, 3, 0, 0, 0, 1, 0, held, 0, 0, 0, 0, 0, 0]),
    )
    const file = withSegments(
      await paintedFile(width, height),
      turned,
      segment(0xe1, bytesOf('a second note: taken at home')),
    )
    const image = await importImage(file, diary)
    if (!image.ok) throw new Error(image.reason)
    expect(image).toMatchObject({ w, h, mime: 'image/jpeg', id: expect.stringMatching(/^[0-9a-f]{27}$/) })
    // One point lies right of the middle and above it, the other left and below, so the same pair
    // tells the halves apart whether the picture is split upright or across.
    expect([await colourAt(image, 0.9, 0.4), await colourAt(image, 0.1, 0.6)]).toEqual(['red', 'blue'])
    expect(atob(image.b64)).not.toMatch(/Exif|at home/)
  },
)

test('only a layer of the cover stays see-through; the one photo of a standard cover brings its colour', async () => {
  const file = await paintedFile(300, 200, 'image/png', true)
  expect(await importImage(file, { kind: 'layer', used: 0 })).toMatchObject({ mime: 'image/png', alpha: true })
  expect(await importImage(file, { kind: 'bg', used: 0 })).toMatchObject({ mime: 'image/jpeg', avg: [255, 128, 128] })
  // The budget is checked before the file is opened, so this refusal depends on `used` alone.
  expect(await importImage(file, { kind: 'bg', used: 1_440_001 })).toEqual({ ok: false, reason: 'budget' })
  expect(await decodeImageFile(await paintedFile(2400, 1200, 'image/webp'))).toMatchObject({
    photo: { w: 1200, h: 600 },
  })
})

/** A small JPEG that claims a size; `hidden` puts the claim behind the part of a file that is looked at first. */
async function lyingJpeg(side: number, hidden = false): Promise<Blob> {
  const bytes = new Uint8Array(await (await paintedFile(64, 64)).arrayBuffer())
  const frame = bytes.findIndex((byte, at) => byte === 0xff && bytes[at + 1] === 0xc0)
  // Behind the frame marker come two bytes of length and one of precision, then height and width,
  // two bytes each.
  bytes.set([...bigEndian(side, 2), ...bigEndian(side, 2)], frame + 5)
  return withSegments(
    new Blob([bytes]),
    ...Array.from({ length: hidden ? 5 : 0 }, () => segment(0xfe, new Uint8Array(60_000))),
  )
}

/**
 * Where the header cannot be read, and for each GIF, the true size decides. The GIF here claims 1
 * × 1, but its frame has sides of 32 + 78 × 256 = 20,000.
 */
const hostile: [name: string, reason: string, make: () => Blob | Promise<Blob>][] = [
  ['an empty file', 'format', () => new Blob([])],
  ['a text', 'format', () => new Blob(['not a picture at all, whatever its name'], { type: 'image/jpeg' })],
  [
    'a drawing',
    'format',
    () => new Blob(['<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9"/>'], { type: 'image/svg+xml' }),
  ],
  ['a file that is cut off', 'format', async () => (await paintedFile(300, 200, 'image/png')).slice(0, 40)],
  ['a JPEG of 900 million pixels', 'tooBig', () => lyingJpeg(30_000)],
  ['a JPEG that hides its size', 'tooBig', () => lyingJpeg(20_000, true)],
  ['a PNG of one endless row', 'tooBig', () => builtPng({ size: [400_000_000, 1], rows: [] })],
  ['a huge PNG that is interlaced', 'tooBig', () => builtPng({ size: [12_000, 9000], interlaced: true, rows: [] })],
  ['a huge PNG without rows', 'tooBig', () => builtPng({ size: [12_000, 9000], rows: [] })],
  [
    'a GIF with a frame larger than itself',
    'tooBig',
    () =>
      new Blob([
        bytesOf(
          'GIF89a',
          [1, 0, 1, 0, 128, 0, 0, 0, 0, 0, 9, 9, 9, 44, 0, 0, 0, 0, 32, 78, 32, 78, 0, 2, 2, 68, 1, 0, 59],
        ),
      ]),
  ],
]
test.each(hostile)('%s is refused as "%s"', async (_, reason, make) => {
  const file = await make()
  expect(await importImage(file, diary)).toEqual({ ok: false, reason })
  expect(await decodeImageFile(file)).toEqual({ ok: false, reason })
})

test('a stored picture that would take the memory of the window is drawn by nobody', async () => {
  const stored = async (file: Blob) => ({ mime: 'image/png', b64: base64Of(new Uint8Array(await file.arrayBuffer())) })
  // Null, for a picture that gets no size, counts as 0 here; 1600 × 1200 gives 1,920,000.
  const drawn = async (file: Blob) =>
    (await truePixels(await (await fetch(imageDataUrl(await stored(file)))).blob())) ?? 0
  const aboutTheCamera = Array.from({ length: 3 }, () => segment(0xfe, new Uint8Array(60_000)))
  expect([
    await drawn(await paintedFile(1600, 1200, 'image/png')),
    await drawn(withSegments(await paintedFile(1600, 1200), ...aboutTheCamera)),
    await drawn(await builtPng({ size: [5000, 5000], depth: 1, rows: [new Uint8Array(5000 * 626)] })),
    await drawn(await lyingJpeg(20_000)),
  ]).toEqual([1_920_000, 1_920_000, 0, 0])
})

test('a PNG too large to hold is shrunk row by row', async () => {
  // One filter byte and 12,000 / 8 = 1500 bytes of pixels. The first 750 are white and the rest
  // black, so the average is near 128; the precision of -1 allows a difference below 5.
  const row = new Uint8Array(1501).fill(255, 1, 751)
  const file = await builtPng({ size: [12_000, 9000], depth: 1, rows: Array.from({ length: 9000 }, () => row) })
  expect(await importImage(file, diary)).toMatchObject({ w: 1080, h: 810, avg: Array(3).fill(expect.closeTo(128, -1)) })
})

const rows = (...lists: number[][]) => lists.map((list) => bytesOf(list))
/**
 * The first number of a row is its filter. In the first recipe the rows unfilter to 10 20, 30 40,
 * 50 60 and 70 80, whose mean is 45. Where one of two pixels is see-through, alpha halves to 128
 * and the colour comes from the visible one alone. Two-bit grey 1 becomes 85, a third of 255.
 */
const streams: [name: string, recipe: PngRecipe, pixel: number[] | string][] = [
  ['every filter', { size: [2, 4], rows: rows([1, 10, 10], [2, 20, 20], [3, 35, 15], [4, 20, 10]) }, [45, 45, 45, 255]],
  [
    'deep colour, half hidden',
    { size: [2, 1], depth: 16, type: 6, rows: rows([0, 200, 9, 100, 9, 50, 9, 255, 255, 9, 9, 9, 9, 9, 9, 0, 0]) },
    [200, 100, 50, 128],
  ],
  [
    'a palette',
    {
      size: [2, 1],
      depth: 4,
      type: 3,
      chunks: [pngChunk('PLTE', [9, 9, 9, 1, 2, 3]), pngChunk('tRNS', [0])],
      rows: rows([0, 1]),
    },
    [1, 2, 3, 128],
  ],
  [
    'a hidden grey',
    { size: [2, 1], depth: 2, chunks: [pngChunk('tRNS', [0, 3])], rows: rows([0, 0b1101_0000]) },
    [85, 85, 85, 128],
  ],
  [
    'more rows than it has',
    { size: [1, 1], rows: [bytesOf([0, 7]), new Uint8Array(50_000_000).fill(9)] },
    [7, 7, 7, 255],
  ],
  ['too few rows', { size: [1, 2], rows: rows([0, 7]) }, 'PNG data ends early'],
  ['an unknown filter', { size: [1, 1], rows: rows([5, 7]) }, 'bad PNG filter'],
]
test.each(streams)('a PNG with %s becomes one pixel', async (_, recipe, pixel) => {
  const bytes = new Uint8Array(await (await builtPng(recipe)).arrayBuffer())
  const decoded = decodePngStream(async (from, to) => bytes.subarray(from, to), bytes.length, { w: 1, h: 1 }, inflate)
  // A failure is turned into its message, so one table can expect either a pixel or an error.
  expect(
    await decoded.then(
      ({ data }) => [...data],
      (error: Error) => error.message,
    ),
  ).toEqual(pixel)
})

test('what is left of a budget caps a picture; without a try at its target the largest that fits is taken', () => {
  expect(photoEncodingPlan({ used: 9_960_001 })).toEqual({ refused: 'budget', left: 39_999 })
  expect(photoEncodingPlan({ used: 9_900_000 })).toMatchObject({ target: 90_000, hard: 100_000 })
  const plan = coverImagePlan({ kind: 'bg', used: 0 })
  // Keys are the long side and the quality. 700,000 bytes do not fit, and of the two that do,
  // 590,000 wins over 450,000.
  const sizes = { '1600|0.5': 700_000, '1072|0.82': 450_000, '1328|0.5': 590_000 }
  expect([chooseTry(plan, sizes), chooseTry(plan, { '1600|0.5': 700_000 })]).toEqual([
    { long: 1328, q: 0.5, bytes: 590_000 },
    { refused: 'tooBig' },
  ])
  // 999,500 would round to 1000 KB, so it moves on to megabytes.
  expect([999_499, 999_500].map(formatBytes)).toEqual(['999 KB', '1.0 MB'])
})
