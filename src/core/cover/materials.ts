// The papers that a cover can be made of, and the frames of its photos.

type Span = readonly [least: number, most: number]

export type MarkGroup =
  | {
      readonly type: 'weave'
      readonly spacing: number
      readonly color: string
      readonly alpha: number
      readonly w: number
    }
  | {
      readonly type: 'fibre'
      readonly count: number
      readonly color: string
      readonly alpha: Span
      readonly len: Span
      readonly w: Span
    }
  | {
      readonly type: 'fleck'
      readonly count: number
      readonly color: string
      readonly alpha: Span
      readonly r: Span
    }

export interface CoverTexture {
  readonly base: string
  /** The opacity of the paper's grain. */
  readonly grain: number
  readonly seed: number
  /** The side of the square that is repeated over the cover; 512 without it. The more single marks are seen, the larger it must be. */
  readonly tile?: number
  /** Only where the user may choose a colour: the one that is taken until then. */
  readonly def?: string
  readonly marks: readonly MarkGroup[]
}

const weave = (spacing: number, color: string, alpha: number, w: number): MarkGroup => ({
  type: 'weave',
  spacing,
  color,
  alpha,
  w,
})
const fibre = (count: number, color: string, alpha: Span, len: Span, w: Span): MarkGroup => ({
  type: 'fibre',
  count,
  color,
  alpha,
  len,
  w,
})
const fleck = (count: number, color: string, alpha: Span, r: Span): MarkGroup => ({
  type: 'fleck',
  count,
  color,
  alpha,
  r,
})

const textures = {
  kraft: {
    base: 'C9A77C',
    grain: 0.6,
    seed: 11,
    tile: 1024,
    marks: [
      fibre(700, '7E5F3B', [0.08, 0.28], [4, 20], [0.6, 1.3]),
      fibre(600, 'F3DDB8', [0.1, 0.3], [4, 20], [0.6, 1.4]),
      fleck(105, '6A4A2A', [0.12, 0.34], [0.7, 1.7]),
    ],
  },
  linen: { base: 'EEE7D9', grain: 0.35, seed: 12, marks: [weave(9, 'B8AE9A', 0.12, 1.2)] },
  cotton: { base: 'F6F2EA', grain: 0.5, seed: 13, marks: [fleck(140, 'D8D0C2', [0.2, 0.45], [1, 3.2])] },
  recycled: {
    base: 'E8E3D6',
    grain: 0.55,
    seed: 14,
    tile: 1024,
    marks: [fleck(480, '8F8676', [0.18, 0.4], [0.8, 2.6]), fibre(240, 'A39A88', [0.1, 0.22], [8, 26], [0.6, 1.4])],
  },
  /** Its marks are those of a wash. */
  watercolor: { base: 'FCFBF7', grain: 0.3, seed: 15, def: 'C6DCF5', marks: [] },
  felt: {
    base: 'D7CCE6',
    grain: 0.7,
    seed: 16,
    def: 'D7CCE6',
    marks: [fibre(900, 'FFFFFF', [0.04, 0.1], [4, 12], [0.6, 1.2])],
  },
  cork: {
    base: 'C59A6B',
    grain: 0.5,
    seed: 17,
    tile: 1024,
    marks: [fleck(1680, '7A5634', [0.25, 0.55], [1.2, 4.5]), fleck(720, 'E8C9A0', [0.2, 0.45], [1, 3])],
  },
  canvas: { base: 'F1ECE2', grain: 0.45, seed: 18, marks: [weave(14, 'C9C0AE', 0.14, 2)] },
}

export type CoverTextureId = keyof typeof textures

/** In the order in which they are offered. */
export const coverTextures: Readonly<Record<CoverTextureId, CoverTexture>> = textures

export const isCoverTexture = (id: unknown): id is CoverTextureId =>
  typeof id === 'string' && Object.hasOwn(textures, id)

export const photoFrames = ['none', 'border', 'instant', 'round', 'circle', 'stamp', 'tape'] as const
export type CoverFrame = (typeof photoFrames)[number]
