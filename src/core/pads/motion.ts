// How pads and stickers move: peeled off, carried, pressed down. An effect is a table of tracks, one for each thing that changes.
import { roundHalfAway } from '../base/text.ts'
import { MEMO_TIMING as T } from './spacing.ts'

/**
 * Scales are factors of the item's own size; tilt, edge and lean are in degrees. The style code
 * reads this table too.
 */
export const PAD_MOTION = {
  pad: {
    lift: 1.05,
    press: 0.975,
    over: 1.006,
    tilt: 0.4,
    curl: { stuck: 0.14, drawer: 0.18, carried: 0.07 },
    glue: 0.08,
  },
  deco: { lift: 1.06, press: 0.97, over: 1.01, edge: 10, sheen: 0.08 },
  drawerFrom: 0.2,
  /** Degrees at most, reached at so many pixels a second. */
  lean: { max: 2.5, per: 800 },
  /** In screen pixels. */
  shadow: { mid: 0.35, lifted: { blur: 12, y: 6, a: 0.24 }, pressed: { blur: 1, y: 0.5, a: 0.2 } },
  fadeFrom: 0.35,
  perspective: 800,
  /** Shares of a settling time. */
  window: { press: 0.3, over: 0.6 },
} as const

const M = PAD_MOTION

export type FxKind = 'pad' | 'deco'
export type FxMove = 'peel' | 'peelDrawer' | 'stick' | 'appear' | 'back' | 'fly' | 'drawerBack'

/**
 * The neutral value of each channel. samplePose starts from a copy, so a track left out of an
 * effect means that its channel stays at rest.
 */
export const REST_POSE = {
  scale: 1,
  /** The shadow: 1 lifted, -1 pressed. */
  sh: 0,
  curl: 0,
  /** Shares of the drag's lean and of the tilt at the press. */
  lean: 0,
  tilt: 0,
  edge: 0,
  glue: 0,
  sheen: 0,
  op: 1,
  /** The share of the way back to where it came from. */
  move: 0,
}

export type Pose = typeof REST_POSE
type Easing = 'in' | 'out' | 'inOut'
/**
 * Times are in ms from the effect's start. A key has no start value: it goes on from where the one
 * before it ended.
 */
type Key = readonly [start: number, end: number, target: number, easing: Easing]
type Track = { readonly from: number; readonly keys: readonly Key[] }
type Tracks = Partial<Record<keyof Pose, Track>>

export interface Effect {
  readonly ms: number
  readonly tracks: Tracks
}

/**
 * Effects are built once for each kind, move and reduced flag and then shared, so callers must not
 * change what they get.
 */
const effects = new Map<string, Effect>()

export function PadFx(kind: FxKind, move: FxMove, reduced = false): Effect {
  if (!Object.hasOwn(moves, move)) throw new Error(`fx: unknown move ${move}`)
  const name = `${kind} ${move} ${reduced}`
  let effect = effects.get(name)
  if (!effect) {
    const tracks = reduced ? calmTracks(move) : moves[move](kind)
    // The latest end over all tracks counts, not that of the landing. A sticker's "back" lasts 442
    // ms against a pad's 402 because its gleam outlasts the settling.
    const ms = Math.max(...Object.values(tracks).flatMap(({ keys }) => keys.map(([, end]) => end)))
    effects.set(name, (effect = { ms, tracks }))
  }
  return effect
}

/**
 * Plays the keys of each track up to the given time; between keys and after the last one, the
 * value reached is held. Keys must be sorted by start and must not overlap, since the loop stops
 * at the first that has not begun.
 */
export function samplePose({ tracks }: Effect, time: number): Pose {
  const pose = { ...REST_POSE }
  for (const [channel, { from, keys }] of Object.entries(tracks)) {
    let value = from
    for (const [start, end, target, easing] of keys) {
      if (time <= start) break
      // Halfway through a press from 1.05 to 0.975 with "in", a pad is at 1.05 - 0.075 * 0.25 =
      // 1.03125. A key of no length never gets to the division, as a time past its start is also
      // past its end.
      value = time >= end ? target : value + (target - value) * easings[easing]((time - start) / (end - start))
    }
    pose[channel as keyof Pose] = value
  }
  return pose
}

/** How an item is held while it is carried. */
export function liftedPose(kind: FxKind, reduced: boolean): Pose {
  if (reduced) return { ...REST_POSE, sh: 1 }
  return { ...REST_POSE, scale: M[kind].lift, sh: 1, lean: 1, curl: kind === 'pad' ? M.pad.curl.carried : 0 }
}

/** The lean follows the pointer's speed across, in pixels a second. */
export function smoothLean(lean: number, speed: number, dtMs: number, reduced: boolean): number {
  if (reduced) return 0
  const { max, per } = M.lean
  // 400 pixels a second give 1.25 degrees; from 800 on it stays at 2.5, signed by direction.
  const target = Math.min(Math.max((max * speed) / per, -max), max)
  // The step is capped at the whole difference, so a long gap between calls cannot overshoot, and
  // a negative dtMs changes nothing.
  return lean + (target - lean) * Math.min(1, Math.max(0, dtMs) / T.carrySmooth)
}

const easings: Record<Easing, (f: number) => number> = {
  in: (f) => f * f,
  out: (f) => 1 - (1 - f) ** 2,
  inOut: (f) => (f < 0.5 ? 2 * f * f : 1 - 2 * (1 - f) ** 2),
}

const track = (from: number, ...keys: Key[]): Track => ({ from, keys })
/**
 * Must not exceed T.zoneMove, where the landing keys begin; between the two the item stays lifted.
 */
const FLY_LIFT_MS = 80

const moves: Record<FxMove, (kind: FxKind) => Tracks> = {
  peel: (kind) => peel(kind, false),
  peelDrawer: (kind) => peel(kind, true),
  // The way left to its place is covered during the press, so the item arrives just as it is fully
  // down.
  stick: (kind) => ({ ...landAtOnce(kind), ...straighten(kind, pressTime(kind), 'in') }),
  appear: (kind) => ({ ...landAtOnce(kind), op: track(0, [0, pressTime(kind) / 2, 1, 'out']) }),
  back: (kind) => ({
    ...landAfter(kind, T.snapBack, T.snapBackSettle, {
      scale: track(M[kind].lift, [0, T.snapBack, 1.02, 'inOut']),
      sh: track(1, [0, T.snapBack, M.shadow.mid, 'inOut']),
    }),
    ...straighten(kind, T.snapBack, 'inOut'),
  }),
  fly: (kind) => ({
    ...landAfter(kind, T.zoneMove, T.settle, {
      scale: track(1, [0, FLY_LIFT_MS, M[kind].lift, 'out']),
      sh: track(0, [0, FLY_LIFT_MS, 1, 'out']),
    }),
    move: track(1, [0, T.zoneMove, 0, 'inOut']),
  }),
  drawerBack: (kind) => ({
    scale: track(M[kind].lift, [0, T.drawerReturn, 0.9, 'in']),
    sh: track(1, [0, T.drawerReturn, 0, 'in']),
    op: track(1, [0, T.drawerReturn, 0, 'in']),
    ...(kind === 'pad' && { curl: track(M.pad.curl.carried, [0, T.drawerReturn, 0, 'in']) }),
  }),
}

/**
 * Both kinds end in the scale, shadow and curl of liftedPose, so the carried style can take over
 * without a jump.
 */
function peel(kind: FxKind, fromDrawer: boolean): Tracks {
  const padTimes = fromDrawer ? [T.peelLift, T.peelRelease] : [T.stuckLift, T.stuckRelease]
  const [lift, release] = (kind === 'pad' ? padTimes : [T.decoLift, T.decoRelease]) as [number, number]
  const end = lift + release
  const inTwoSteps = (from: number, first: number, second: number, easing: Easing = 'out') =>
    track(from, [0, lift, first, 'out'], [lift, end, second, easing])
  const sh = inTwoSteps(0, M.shadow.mid, 1)
  const start = fromDrawer ? M.drawerFrom : 1
  if (kind === 'deco')
    return {
      scale: inTwoSteps(start, fromDrawer ? 0.7 : 1.02, M.deco.lift),
      sh,
      edge: inTwoSteps(0, M.deco.edge, 0, 'inOut'),
    }
  const { curl } = M.pad
  return {
    scale: inTwoSteps(start, fromDrawer ? 0.6 : 1, M.pad.lift),
    sh,
    curl: inTwoSteps(0, fromDrawer ? curl.drawer : curl.stuck, curl.carried),
  }
}

const pressTime = (kind: FxKind): number => (kind === 'pad' ? T.pressDown : T.decoPress)

interface Approach {
  readonly scale: Track
  readonly sh: Track
}

const landAtOnce = (kind: FxKind): Tracks =>
  land(kind, 0, pressTime(kind), kind === 'pad' ? T.settle : T.decoSettle, { scale: track(M[kind].lift), sh: track(1) })

function landAfter(kind: FxKind, start: number, ms: number, approach: Approach): Tracks {
  const press = roundHalfAway(ms * M.window.press)
  // Settling takes what the rounding leaves, so the two parts add up to ms: 100 gives 30 and 70.
  return land(kind, start, press, ms - press, approach)
}

/** Pressed down, a little too far up again, and still; the glue darkens or the sticker gleams. */
function land(kind: FxKind, start: number, press: number, settle: number, { scale, sh }: Approach): Tracks {
  // For a sticker with start 0, press 30 and settle 70, the scale is 0.97 at 30 ms, 1.01 at 72 and
  // 1 at 100.
  const down = start + press
  const over = down + roundHalfAway(settle * M.window.over)
  const end = down + settle
  // Begins when the item is fully down and has a length of its own, so it may end after the scale
  // has settled.
  const flash = (ms: number, most: number) =>
    track(0, [down, down + ms / 2, most, 'out'], [down + ms / 2, down + ms, 0, 'in'])
  return {
    scale: track(
      scale.from,
      ...scale.keys,
      [start, down, M[kind].press, 'in'],
      [down, over, M[kind].over, 'out'],
      [over, end, 1, 'inOut'],
    ),
    sh: track(sh.from, ...sh.keys, [start, down, -1, 'in'], [down, end, 0, 'out']),
    ...(kind === 'pad'
      ? { tilt: track(0, [start, down, 1, 'in'], [down, end, 0, 'inOut']), glue: flash(T.glueFlash, M.pad.glue) }
      : { sheen: flash(T.sheen, M.deco.sheen) }),
  }
}

/** What carrying did to the item fades on the way to its place. */
function straighten(kind: FxKind, ms: number, easing: Easing): Tracks {
  const fade = (from: number) => track(from, [0, ms, 0, easing])
  return { lean: fade(1), move: fade(1), ...(kind === 'pad' && { curl: fade(M.pad.curl.carried) }) }
}

/** For those who asked for less motion: only shadow and opacity change. */
function calmTracks(move: FxMove): Tracks {
  const fade = (from: number, to: number) => track(from, [0, T.reduced, to, 'out'])
  if (move === 'peel' || move === 'peelDrawer') return { sh: fade(0, 1) }
  // Without a move track the item shows at its place at once, at 0.35 opacity, and grows solid; on
  // the way back to the drawer it fades out instead.
  return { sh: fade(1, 0), op: move === 'drawerBack' ? fade(1, 0) : fade(M.fadeFrom, 1) }
}
