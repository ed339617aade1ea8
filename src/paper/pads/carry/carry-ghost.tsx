// A pad or sticker in the hand: drawn over everything in the window, with the place where it would land.
import { type CSSProperties, useLayoutEffect, useRef } from 'react'
import { createPortal } from 'react-dom'
import { PAD_SIDE, type PadSize, STICKER_SIDE } from '../../../core/pads/geometry.ts'
import { isMemoBox, MEMOBOX, memoBoxArt } from '../../../core/pads/memo-box.ts'
import { decoFxFrame, liftedStyle, padFxFrame } from '../../../core/pads/motion-style.ts'
import { type FxMove, liftedPose } from '../../../core/pads/motion.ts'
import type { Point } from '../../../core/base/rect.ts'
import { MEMO_TIMING } from '../../../core/pads/spacing.ts'
import type { TextSize } from '../../../core/pads/text-region.ts'
import { prefersReducedMotion } from '../../../ui/input/motion.ts'
import { overlayPlace, useLatest } from '../../../ui/overlays/floating.tsx'
import { PadArt } from '../art/pad-art.tsx'
import { StickerArt } from '../art/sticker-art.tsx'
import { type Landing, padLanding } from '../hit-test.ts'
import { MemoBoxArt } from '../layer/memo-box-art.tsx'
import { LandingOutline, PeelCorner, REFUSAL_RED } from '../motion/marks.tsx'
import { playPadFx } from '../motion/play.ts'
import { RestingWords } from '../resting-words.tsx'
import { usePaperCarry } from './session.ts'
import './carry.css'
import { useHand } from '../../text/use-hand-font.ts'

export type StickerFinish = 'matte' | 'glossy' | 'holo'

/**
 * `kind` decides more than the face: it also sets whether the ghost's position is a corner or a
 * centre, which frame its movements get and how round its outlines are.
 */
export type GhostArt =
  | {
      readonly kind: 'pad'
      readonly sz: PadSize
      readonly look: string | null
      readonly text?: string
      readonly fold?: boolean
      readonly al?: string
      readonly tsz?: TextSize
    }
  | {
      readonly kind: 'deco'
      readonly k: string | null
      readonly accent: string
      readonly r?: number
      readonly finish?: StickerFinish | undefined
    }

export interface CarryGhostProps {
  readonly art: GhostArt
  /** A pad's corner or a sticker's centre, and the side, in pixels of the window. */
  readonly x: number
  readonly y: number
  /**
   * Changing it while the ghost is shown plays a short growing or shrinking, unless reduced motion
   * is preferred.
   */
  readonly s: number
  readonly lean?: number
  /** The pointer, from the centre. */
  readonly grab?: Point
  /** Played when it appears. */
  readonly peel?: FxMove | undefined
  /**
   * Turning it on plays `drawerBack` in place of `peel` and takes away the landing outline, its
   * label and the spoken message.
   */
  readonly leaving?: boolean
  /**
   * Called when the leaving movement is done, but not if the ghost was unmounted or `leaving`
   * changed before that.
   */
  readonly onGone?: () => void
  readonly refuse?: boolean
  readonly say?: string | undefined
  readonly landing?: Landing | null
  /**
   * Written to the holder's data attribute, which stays empty for a ghost without an id.
   */
  readonly carryId?: string
  readonly z?: number
}

export function CarryGhost(props: CarryGhostProps) {
  const {
    art,
    x,
    y,
    s,
    lean = 0,
    grab = { x: 0, y: 0 },
    leaving = false,
    refuse,
    say,
    landing,
    carryId,
    z = 90,
  } = props
  const isPad = art.kind === 'pad'
  // From here on both kinds are placed by their top left corner. A sticker centred on x = 300 with
  // a side of 80 starts at 260.
  const [left, top] = isPad ? [x, y] : [x - s / 2, y - s / 2]
  const reduced = prefersReducedMotion()
  const frame = isPad ? padFxFrame({ s, h: s, tilt: 0, shaped: true, lean }) : decoFxFrame({ side: s, lean, grab })
  const holder = useRef<HTMLDivElement>(null)
  const body = useRef<HTMLDivElement>(null)
  // The effect below reads props and frame through this, so a new position on every pointer move
  // does not start its movement again.
  const latest = useLatest({ ...props, frame })

  // A layout effect runs before the browser paints, so the ghost is not first seen without its
  // movement.
  useLayoutEffect(() => {
    const { peel, frame: now, onGone } = latest.current
    const move = leaving ? 'drawerBack' : peel
    if (!move) return
    const playing = playPadFx(body.current!, move, now)
    // Cancelling may also settle `done`, and a late answer must not report a ghost as gone after
    // this effect was cleaned up.
    let wanted = true
    if (leaving) void playing.done.then(() => wanted && onGone?.())
    return () => {
      wanted = false
      playing.cancel()
    }
  }, [leaving, latest])

  // The side at the last commit. On the first one it equals `s`, so appearing does not count as a
  // change of size.
  const side = useRef(s)
  useLayoutEffect(() => {
    // The new size is already laid out, so the scale starts at the old one: from 100 to 150 pixels
    // it runs from 0.67 to 1. It plays on the holder, while the lifting and leaving movements play
    // on the body inside, so neither disturbs the other.
    if (side.current > 0 && side.current !== s && !prefersReducedMotion())
      holder.current?.animate({ scale: [side.current / s, 1] }, { duration: MEMO_TIMING.sizeSwap, easing: 'ease-out' })
    // Noted also when nothing was played, or the next change would be measured from an outdated
    // side.
    side.current = s
  }, [s])

  // While leaving, the body's own style is invisible, so it does not rest in view until its owner
  // removes it.
  const pose: CSSProperties = { ...liftedStyle(frame, reduced, lean), ...(leaving && { opacity: 0 }) }
  return createPortal(
    <div
      className="pd-carry"
      aria-hidden
      data-paper-carry={carryId ?? ''}
      data-carry-ghost={art.kind}
      style={{ zIndex: z }}
    >
      {landing && !leaving && (
        <LandingOutline
          box={{ x: landing.x, y: landing.y, width: landing.s, height: landing.h ?? landing.s }}
          round={!isPad}
        />
      )}
      <div
        ref={holder}
        className="pd-carry-holder"
        style={{
          translate: `${left}px ${top}px`,
          width: s,
          height: s,
          transformOrigin: `${s / 2 + grab.x}px ${s / 2 + grab.y}px`,
        }}
      >
        <div ref={body} className="pd-carry-body" style={{ ...pose, transformOrigin: isPad ? '50% 0' : '50% 50%' }}>
          {art.kind === 'pad' ? (
            <CarriedPadFace art={art} s={s} curl={liftedPose('pad', reduced).curl} />
          ) : (
            <StickerArt
              k={art.k}
              r={art.r ?? 0}
              scale={s / STICKER_SIDE}
              accent={art.accent}
              style={{ flex: 'none', transition: 'filter 90ms linear', filter: stickerFinishFx(art.finish, x, y) }}
            />
          )}
          {refuse && (
            <div className="pd-carry-refuse" style={{ borderColor: REFUSAL_RED, borderRadius: isPad ? 2 : 8 }} />
          )}
        </div>
      </div>
      {landing?.label && !leaving && (
        <div
          className="pd-carry-label"
          data-paper-landing-label=""
          style={{ left: landing.x + landing.s / 2, top: landing.y + (landing.h ?? landing.s) + 8 }}
        >
          {landing.label}
        </div>
      )}
      {say && !leaving && (
        <div
          className="pd-carry-say"
          role="status"
          style={{ '--x': `${left + 8}px`, '--y': `${top + s + 12}px` } as CSSProperties}
        >
          {say}
        </div>
      )}
    </div>,
    overlayPlace(),
  )
}

function CarriedPadFace({ art, s, curl }: { art: GhostArt & { kind: 'pad' }; s: number; curl: number }) {
  const { look, sz, text, fold = false } = art
  // `k` is 1 when the pad is carried at its side in page units, and art and words share it so that
  // they stay in register.
  const k = s / PAD_SIDE[sz]
  // Called before the early return below, because React needs the same hooks in the same order on
  // every render.
  const hand = useHand()
  if (isMemoBox(look)) return <CarriedMemoBox s={s} />
  return (
    <>
      <PadArt look={look} sz={sz} k={k} fold={fold} />
      {text && <RestingWords pad={{ ...art, text }} k={k} fold={fold} hand={hand} />}
      {!fold && <PeelCorner side={s} curl={curl} look={look} />}
    </>
  )
}

/** As wide as on the page, and held by its middle. */
function CarriedMemoBox({ s }: { s: number }) {
  // The side carried is that of the box's pad size, but its art has a width of its own. If that
  // comes to 150 pixels for a side of 100, `left` is -25 and both ends stand out equally.
  const scale = s / PAD_SIDE[MEMOBOX.sz]
  return (
    <div
      style={{ position: 'absolute', left: (s - memoBoxArt('daily').width * scale) / 2, scale, transformOrigin: '0 0' }}
    >
      <MemoBoxArt face="daily" />
    </div>
  )
}

/** A shiny sticker catches the light differently as it moves across the window. */
export function stickerFinishFx(finish: StickerFinish | undefined, x: number, y: number): string | undefined {
  // The place in the window as a share from 0 to 1, also for points outside it. A length of 0 is
  // replaced by 1 to avoid dividing by zero.
  const share = (at: number, length: number) => Math.min(Math.max(at / (length || 1), 0), 1)
  const [across, down] = [share(x, innerWidth), share(y, innerHeight)]
  // The hue does not turn in the middle of the window. In the bottom right corner it turns by 35 +
  // 15 = 50 degrees, in the top left by -50.
  if (finish === 'holo')
    return `hue-rotate(${Math.round((across - 0.5) * 70 + (down - 0.5) * 30)}deg) saturate(1.35) brightness(1.06)`
  if (finish !== 'glossy') return undefined
  // The gleam shifts against the sticker's place: 1.5px to the right at the left edge, none in the
  // middle, -1.5px at the right edge.
  const gleam = [across, down].map((part) => `${((0.5 - part) * 3).toFixed(1)}px`).join(' ')
  // Brightness goes from 1.04 at either side to 1.16 in the middle.
  const brightness = (1.04 + 0.12 * Math.sin(across * Math.PI)).toFixed(3)
  return `brightness(${brightness}) contrast(1.04) drop-shadow(${gleam} 0 rgba(255, 255, 255, 0.6))`
}

/** Shows a pad from beside the planner while it is carried over the paper. */
export function CarryOverlayHost() {
  const carry = usePaperCarry()
  if (!carry) return null
  const { id, x, y, s, sz, look, text, fold } = carry
  // The landing is looked up by the pad's centre, though the carry holds its corner: x = 100 with
  // a side of 80 asks at 140.
  const landing = padLanding(x + s / 2, y + s / 2, carry)
  return <CarryGhost art={{ kind: 'pad', sz, look, text, fold }} x={x} y={y} s={s} landing={landing} carryId={id} />
}
