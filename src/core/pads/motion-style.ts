// A pose of a pad or sticker as a style, and an effect as key frames that the view plays without the program's help.
import { thousandths } from '../page/regions.ts'
import { type Effect, type FxKind, liftedPose, PAD_MOTION as M, type Pose, samplePose } from './motion.ts'
import type { Point } from '../base/rect.ts'

export interface ShadowLayer {
  readonly y: number
  readonly blur: number
  readonly a: number
}

export const PAD_REST_SHADOW: readonly ShadowLayer[] = [
  { y: 2, blur: 4, a: 0.12 },
  { y: 6, blur: 14, a: 0.08 },
]
export const STICKER_REST_SHADOW: readonly ShadowLayer[] = [{ y: 2, blur: 2, a: 0.18 }]

function layerText({ y, blur, a }: ShadowLayer): string {
  return `0 ${thousandths(y)}px ${thousandths(Math.max(0, blur))}px rgba(40, 36, 30, ${thousandths(Math.max(0, a))})`
}

const boxShadowOf = (layers: readonly ShadowLayer[]): string => layers.map(layerText).join(', ')
export const dropShadowOf = (layers: readonly ShadowLayer[]): string =>
  layers.map((layer) => `drop-shadow(${layerText(layer)})`).join(' ')

export const STICKER_REST_DROP_SHADOW = dropShadowOf(STICKER_REST_SHADOW)

/** What the way that an item was carried adds to its effect. */
export interface FxCarried {
  /** Screen pixels for a unit of the item. */
  readonly u?: number | undefined
  /** From the item's place back to where it came from. */
  readonly from?: Point | undefined
  readonly lean?: number | undefined
  /** Where it was taken, from its centre. */
  readonly grab?: Point | undefined
}

/** The item that an effect is played on. */
export interface FxFrame extends FxCarried {
  readonly kind: FxKind
  /** Degrees at rest. */
  readonly rest: number
  /** What it turns about, and what it grows from. */
  readonly origin: Point
  readonly mid: Point
  /** A box shadow is cheaper; what has an outline of its own needs the filter. */
  readonly shadow: { readonly rest: readonly ShadowLayer[]; readonly css: 'box' | 'drop' }
}

export interface PadFxShape extends FxCarried {
  readonly s: number
  readonly h: number
  readonly tilt: number
  readonly shaped: boolean
  readonly shadow?: readonly ShadowLayer[] | undefined
}

/** A pad hangs from its glue. */
export function padFxFrame({ s, h, tilt, shaped, shadow = PAD_REST_SHADOW, ...carried }: PadFxShape): FxFrame {
  const [origin, mid] = [
    { x: s / 2, y: 0 },
    { x: s / 2, y: h / 2 },
  ]
  return { kind: 'pad', rest: tilt, origin, mid, shadow: { rest: shadow, css: shaped ? 'drop' : 'box' }, ...carried }
}

export function decoFxFrame(shape: FxCarried & { side: number; shadow?: readonly ShadowLayer[] }): FxFrame {
  const { side, shadow = STICKER_REST_SHADOW, ...carried } = shape
  const mid = { x: side / 2, y: side / 2 }
  return { kind: 'deco', rest: 0, origin: mid, mid, shadow: { rest: shadow, css: 'drop' }, ...carried }
}

export interface PoseStyle {
  readonly transform: string
  readonly opacity: number
  readonly boxShadow?: string
  readonly filter: string
}

export function fxPoseStyle(pose: Pose, frame: FxFrame): PoseStyle {
  const u = frame.u && frame.u > 0 ? frame.u : 1
  const layers = shadowAt(pose.sh, frame.shadow.rest, u)
  const isBox = frame.shadow.css === 'box'
  const filters = [pose.sheen !== 0 && `brightness(${thousandths(1 + pose.sheen)})`, !isBox && dropShadowOf(layers)]
  return {
    transform: transformOf(pose, frame, u),
    opacity: thousandths(pose.op),
    ...(isBox && { boxShadow: boxShadowOf(layers) }),
    filter: filters.filter(Boolean).join(' ') || 'none',
  }
}

/** The still style of a carried item. */
export const liftedStyle = (frame: FxFrame, reduced: boolean, lean = 0): PoseStyle =>
  fxPoseStyle(liftedPose(frame.kind, reduced), { ...frame, lean })

const shift = (x: number, y: number) => `translate(${thousandths(x)}px, ${thousandths(y)}px)`

function transformOf(pose: Pose, { rest, origin, mid, from, lean = 0, grab }: FxFrame, u: number): string {
  const steps = from && pose.move !== 0 ? [shift(from.x * pose.move, from.y * pose.move)] : []
  steps.push(`rotate(${thousandths(rest + pose.lean * lean + (rest >= 0 ? 1 : -1) * pose.tilt * M.pad.tilt)}deg)`)
  const aboutMid: string[] = []
  if (pose.edge !== 0) {
    const length = grab ? Math.hypot(grab.x, grab.y) : 0
    const [x, y] = grab && length >= 0.001 ? [grab.x / length, grab.y / length] : [0, 1]
    aboutMid.push(
      `perspective(${thousandths(M.perspective / u)}px)`,
      `rotate3d(${thousandths(y)}, ${thousandths(-x)}, 0, ${thousandths(pose.edge)}deg)`,
    )
  }
  if (pose.scale !== 1) aboutMid.push(`scale(${thousandths(pose.scale)})`)
  const [dx, dy] = [mid.x - origin.x, mid.y - origin.y]
  const shifts = aboutMid.length > 0 && (dx !== 0 || dy !== 0)
  return [...steps, ...(shifts ? [shift(dx, dy), ...aboutMid, shift(-dx, -dy)] : aboutMid)].join(' ')
}

/** The lifted and the pressed shadow look the same at any scale of the page. */
function shadowAt(sh: number, [first = { y: 0, blur: 0, a: 0 }, ...others]: readonly ShadowLayer[], u: number) {
  const target = sh >= 0 ? M.shadow.lifted : M.shadow.pressed
  const share = Math.min(Math.abs(sh), 1)
  const mix = (from: number, to: number) => from + (to - from) * share
  return [
    { y: mix(first.y, target.y / u), blur: mix(first.blur, target.blur / u), a: mix(first.a, target.a) },
    ...others.map((layer) => ({ ...layer, a: layer.a * (1 - share) })),
  ]
}

export type FxKeyframe = Record<string, string | number> & { offset: number }

export const curlScale = (curl: number): string => `scale(${thousandths(curl / M.pad.curl.drawer)})`

/** Straight segments between samples: of the item, and of its corner and its glue strip where the effect moves them. */
export function fxKeyframes(effect: Effect, frame: FxFrame, stepMs = 16) {
  const { ms, tracks } = effect
  const times = new Set([0, ms, ...Object.values(tracks).flatMap(({ keys }) => keys.flatMap(([a, b]) => [a, b]))])
  for (let time = stepMs; time < ms; time += stepMs) times.add(Math.round(time))
  const poses = new Map(
    [...times].sort((a, b) => a - b).map((time) => [thousandths(time / Math.max(ms, 1)), samplePose(effect, time)]),
  )
  const framesOf = (style: (pose: Pose) => object) =>
    [...poses].map(([offset, pose]) => ({ ...style(pose), offset }) as FxKeyframe)
  const main = framesOf((pose) => fxPoseStyle(pose, frame))
  // What does not change is left to the item's own style.
  for (const [name, first] of Object.entries(main[0]!))
    if (main.every((keyframe) => keyframe[name] === first)) for (const keyframe of main) delete keyframe[name]
  return {
    main,
    curl: tracks.curl && framesOf(({ curl }) => ({ transform: curlScale(curl) })),
    glue: tracks.glue && framesOf(({ glue }) => ({ backgroundColor: `rgba(0, 0, 0, ${thousandths(glue)})` })),
  }
}
