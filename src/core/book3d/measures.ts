// Every number of the 3D book. Lengths are centimetres, angles degrees, colours sRGB without "#". In the desk's frame x
// runs to the right, y away from the viewer and z up, from the desk below the middle of the top page.
// After a change of `BOOK3D_SPEC` run `node scripts/make-book-models.mjs` and commit `assets/book3d`.
import { DESK_VIEW } from '../desk/desk-view.ts'
import { PAPER_INK } from '../page/colours.ts'
import { RING_HOLES } from '../page/rings.ts'
import { PAGE_DESIGN_SIZE } from '../page/sizes.ts'
import { SPREAD_GUTTER } from '../page/spread.ts'

/**
 * One unit of the page design in centimetres: 100 units are 1.05 cm. Page sizes, holes and the
 * gutter follow a change of this scale, while the ring sizes and reference points further down are
 * written straight in centimetres and have to be changed by hand with it.
 */
const CM_PER_UNIT = 0.0105
/**
 * Rounds to a millionth of a centimetre, so that floating-point noise does not reach the record.
 * `toFixed` gives text, and `Number` turns it back and drops trailing zeros: 100 units become
 * "1.050000", then 1.05.
 */
const cm = (units: number) => Number((units * CM_PER_UNIT).toFixed(6))

/** The sides of a board are this much of its colour. */
export const COVER_EDGE_FACTOR = 0.78

/**
 * Turns the design size and ring holes of one paper into centimetres. Both papers come out in the
 * same terms, distance along the binding and distance from it, so a reader of `holes` need not ask
 * which edge is bound.
 */
function pageLayout(kind: 'daily' | 'weekly') {
  const { width, height } = PAGE_DESIGN_SIZE[kind]
  const holes = RING_HOLES.holes(kind)
  // Only the first two holes are used: the first gives the start and the inset, the step to the
  // second gives the pitch. That holds while the holes are listed in order, evenly spaced and in
  // one straight line. With fewer than two, reading `second!.along` throws as soon as this module
  // loads.
  const [first, second] = holes.map((hole) => {
    // The middle of the hole, from its corner and half its size: x 10 and width 6 give 13.
    const [x, y] = [hole.x + hole.width / 2, hole.y + hole.height / 2]
    // A daily page is bound on the left, so its holes run down y; a weekly page is bound at the
    // top, so they run along x. Daily holes with middles at y 20 and 50 give `firstCm` 0.21 and
    // `pitchCm` 0.315.
    return kind === 'daily' ? { along: y, inset: x } : { along: x, inset: y }
  })
  // The pitch is subtracted in design units and rounded once, which keeps the error small when it
  // is multiplied along a row of holes. `aspect` also uses the unrounded units. `sizeCm` stays
  // width by height for both papers and is not swapped like `along` and `inset`.
  return {
    design: [width, height],
    pageCm: [cm(width), cm(height)],
    aspect: width / height,
    bindingEdge: kind === 'daily' ? 'left' : 'top',
    holes: {
      count: holes.length,
      firstCm: cm(first!.along),
      pitchCm: cm(second!.along - first!.along),
      insetCm: cm(first!.inset),
      sizeCm: [cm(holes[0]!.width), cm(holes[0]!.height)],
    },
  } as const
}

/**
 * Shared by both spreads, with the same width in units and in centimetres from one source. The
 * spread's ring path takes half of `gutterCm` plus the daily hole inset as half its own width, so
 * a wider gutter also widens the rings.
 */
const gutter = { pages: 2, gutterUnits: SPREAD_GUTTER, gutterCm: cm(SPREAD_GUTTER) } as const
/**
 * Defaults for `goldenViews`. Each view spreads this first and then writes its own fields, so the
 * order matters: "ring-corner" replaces the distance 62 with 16 but keeps `fovY` 30. There is no
 * default elevation, so a new view must give one.
 */
const golden = { layout: 'daily', azimuth: 0, distanceCm: 62, fovY: 30, size: [1200, 1600] } as const

/** The model files are made from this record too: a change of the book raises `version`. */
export const BOOK3D_SPEC = {
  version: 6,
  cmPerUnit: CM_PER_UNIT,
  pageCm: DESK_VIEW.pageCm,
  paper: {
    color: PAPER_INK.paper.slice(1),
    backColor: PAPER_INK.paperBack.slice(1),
    rule: PAPER_INK.rule.slice(1),
    roughness: 0.85,
    metalness: 0,
    sheen: 0.15,
    sheetCm: 0.01,
  },
  layouts: {
    daily: pageLayout('daily'),
    weekly: pageLayout('weekly'),
    dailySpread: { page: 'daily', axis: 'x', ...gutter },
    weeklySpread: { page: 'weekly', axis: 'y', ...gutter },
  },
  book: {
    coverBoardCm: 0.25,
    coverOverhangCm: 0.3,
    coverOverhangBindingCm: 0,
    coverCornerRadiusCm: 0.3,
    coverEdgeBevelCm: 0.04,
    pageBlockCm: 1.2,
    pageCornerRadiusCm: 0,
    pageEdgeLines: 120,
    pageEdgeUnevenCm: 0.03,
    pageEdgeShade: { top: 1, edge: 0.82, lineDark: 0.9 },
    stackCm: 1.7,
    spread: { leftShareDefault: 0.5, minSideCm: 0.15 },
    variants: { pageBlockCm: [0.8, 1.2, 1.8], coverOverhangCm: [0.3, 0.5] },
  },
  rings: {
    style: 'round',
    perHole: 2,
    pairOffsetCm: 0.0504,
    wireRadiusCm: 0.035,
    ringRadiusCm: 0.95,
    lower: { gapCm: 0.12, endExtendRad: 0.12 },
    notch: { alongCm: 0.188, acrossCm: 0.22 },
    holeMarks: { color: '2E2F33' },
    spread: { wireRadiusCm: 0.015225, radialSegments: 8, cornerCm: 0.12, obliqueK: 0.24 },
    mesh: {
      radialSegments: 10,
      arcSegments: { daily: 22, weekly: 12 },
      fullLoopSegments: { daily: 40, weekly: 24 },
      instanced: true,
      smoothNormals: true,
    },
    styles: { round: { wireRadiusCm: 0.035 }, flat: { wireRadiusCm: 0.022, reachCm: 0.3, topClearanceCm: 0.05 } },
    materials: {
      silver: { color: 'C8CACE', metalness: 1, roughness: 0.32 },
      gold: { color: 'D9B46A', metalness: 1, roughness: 0.3 },
      roseGold: { color: 'D8A08C', metalness: 1, roughness: 0.3 },
      black: { color: '2B2C30', metalness: 0.6, roughness: 0.45 },
    },
    default: 'silver',
    /** Points that a model's rings must pass: [u, z] for the first wire of a day, [u, z, d] for a spread. */
    reference: {
      daily: {
        y: 9.1896,
        R: 0.95,
        squash: 0.731579,
        start: [-6.54675, 1.7],
        outermost: [-7.921014, 0.85],
        lowest: [-6.971014, 0.155],
        holeEnd: [-6.54675, 0.228158],
        end: [-6.448046, 0.269786],
      },
      spread: { apex: [0, 1.1545, 0.07308], holeTop: [0.3045, 0.85, 0], bottomMiddle: [0, 0.135225, -0.07308] },
    },
  },
  cover: {
    default: { material: 'linen', color: '8FA39A' },
    materials: {
      linen: { roughness: 0.9, metalness: 0, normalScale: 0.35, texture: 'linen', tileCm: 4 },
      leather: { roughness: 0.55, metalness: 0, normalScale: 0.5, texture: 'leather', tileCm: 6, clearcoat: 0.15 },
      paperBoard: { roughness: 0.95, metalness: 0, normalScale: 0.1, texture: 'paper', tileCm: 8 },
    },
    boardCoreColor: '9A948A',
  },
  light: {
    key: {
      az: 315,
      el: 40,
      dirToLightSceneLight: [-0.541675220419702, -0.5416752204197017, 0.6427876096865393],
      dirToLightDesk: [-0.541675220419702, 0.5416752204197017, 0.6427876096865393],
      intensity: 0.55,
      kelvin: 6000,
      softAngle: 20,
    },
    wbK: 5600,
    ambient: { intensity: 0.45, kelvin: 6800 },
    bounce: { color: 'E7E3DB', k: 0.12 },
    evening: {
      pos: [94, 20, 56],
      aim: [10, 8, 0],
      cone: 70,
      kelvin: 2900,
      E: 0.5,
      radius: 6,
      wbK: 4200,
      ambient: { kelvin: 9000, E: 0.1 },
      deskColor: '1C1B1F',
    },
  },
  shadow: {
    contact: { radiusCm: 0.35, opacity: 0.55, color: '1E1814' },
    soft: { radiusCm: 2.2, opacity: 0.28, offsetAlongLightCm: 0.9 },
  },
  camera: { forward: DESK_VIEW.camera },
  goldenViews: [
    { ...golden, id: 'front-0', elevation: 90 },
    { ...golden, id: 'tilt-35', elevation: 55 },
    { ...golden, id: 'tilt-55', elevation: 35 },
    { ...golden, id: 'ring-corner', elevation: 40, azimuth: -35, distanceCm: 16, target: [-5.5, 8, 1.7] },
    { ...golden, id: 'spread', layout: 'dailySpread', elevation: 50, distanceCm: 70, size: [1600, 1200] },
  ],
  liveTexture: { maxLongEdgePx: 2048, mipmaps: true },
  textures: {
    bakedPx: {
      coverAO: 1024,
      pageEdge: [256, 512],
      ringAO: 512,
      deskShadow: 512,
      coverMaterial: 512,
      topLight: 1024,
      edgeBaked: [1024, 1024],
    },
    gpuBudgetMB: 60,
  },
  perf: { drawCallsMax: 50, trisMax: 100_000, bookTris: [12_000, 48_000], frameMs: 8 },
} as const

/** Scales light so that a face looking straight up gets exactly 1. */
export function lightNormaliser(): number {
  // Only the two intensities and the key's direction count here; light colours and the bounce are
  // left out. With the present values the sum is 0.45 + 0.55 × 0.643 = 0.804, and the factor about
  // 1.2445. A face turned straight at the key therefore comes out above 1, at about 1.2445.
  const { ambient, key } = BOOK3D_SPEC.light
  // For a normal of (0, 0, 1) the cosine to the light is just the z of the unit direction.
  // `Math.max` keeps a key from below the desk from taking light away; the ambient part alone
  // would then set the scale.
  return 1 / (ambient.intensity + key.intensity * Math.max(0, key.dirToLightDesk[2]))
}

/**
 * Takes colours with or without "#" and packs them with red in the highest byte: "8FA39A" becomes
 * 0x8FA39A. Short forms are not expanded, so "FFF" is 4095, and text that does not begin with a
 * hex digit gives NaN.
 */
export const parseHex = (text: string): number => Number.parseInt(text.replace(/^#/, ''), 16)
