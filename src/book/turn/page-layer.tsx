// The open page of the planner window and its turns. A change of page that the curl has not shown is shown flat.

import { type ReactNode, useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import { usePagePlace, useWindowRoom } from '../../paper/frame/page-frame.tsx'
import { commitTurn, onBump } from '../../store/nav/flip.ts'
import { movePosition } from '../../store/nav/moves.ts'
import { activePlanner, currentPos } from '../../store/nav/nav-store.ts'
import { comparePositions, positionKey, withSlot, type PagePosition } from '../../store/nav/position.ts'
import { usePlannerStore } from '../../store/planner-store.ts'
import { hapticFeedback } from '../../ui/input/haptics.ts'
import { bringPages } from '../../ui/input/gate.ts'
import { prefersReducedMotion } from '../../ui/input/motion.ts'
import { codeLoaded, isCodeLoading } from '../../ui/first-need.tsx'
import { turnSound } from '../../ui/sound/player.ts'
import { isTouchForm, useDeviceKind } from '../../ui/state/device.ts'
import { attachedCurl } from './attached-curl.ts'
import { clamp01 } from '../../core/base/numbers.ts'
import { setFingerTurn, turnAngle, type FingerTurn } from './finger-turn.ts'
import { playFlip, TOUCH_SHADE, turnOrigin, turnTransform, type SheetHold, type TurnStep } from './flat-flip.ts'
import { PageShade, PageSheet } from './sheet.tsx'

/** A flat turn that runs by itself, or one in the hand of a finger. */
interface FlatTurn {
  readonly by: 'itself' | 'finger'
  readonly step: TurnStep
  /** The page beside the live one: where the turn comes from, or where the finger leads. */
  readonly other: PagePosition
}

/** The live page is the new one in a turn that runs by itself, and the old one under a finger. */
const liveSheetTurns = ({ by, step }: FlatTurn) => (by === 'itself') === step < 0

const RESTING = 1
/** Above the rings of the page, which lie over it at rest; on a touch form they lie over the curl too. */
const turningLevel = () => (isTouchForm() ? 7 : 3)

/** `children` lie on the live page. */
export function PageLayer({ children, ...position }: PagePosition & { readonly children?: ReactNode }) {
  const { kind, day, week, front, slot = 0 } = position
  const now = useMemo(() => withSlot({ kind, day, week, front }, slot), [kind, day, week, front, slot])
  const planner = usePlannerStore((state) => state.library.activeID)
  const page = usePagePlace(kind)
  const [turn, setTurn] = useState<FlatTurn | null>(null)
  // Without a turn the page is the same in any window: one that glides to another shape would have it drawn anew at each step.
  const window = useWindowRoom(turn !== null)
  const device = useDeviceKind()
  const hold = useMemo<SheetHold>(
    () => ({ kind, page, window, phone: device === 'phone', touch: device !== 'desktop' }),
    [kind, page, window, device],
  )

  const live = useRef<HTMLDivElement>(null)
  const other = useRef<HTMLDivElement>(null)
  const shade = useRef<HTMLDivElement>(null)
  const finger = useFingerTurn(turn, setTurn)

  const shown = useRef({ now, planner })
  useLayoutEffect(() => {
    const before = shown.current
    shown.current = { now, planner }
    if (before.planner === planner && positionKey(before.now) === positionKey(now)) return
    const curl = attachedCurl()
    curl?.pageShown()
    const landed = finger.landedOn(now)
    const jumps = before.planner !== planner || before.now.kind !== kind
    const curled = curl?.showedTurn()
    if (landed || jumps || curled) setTurn(null)
    else setTurn({ by: 'itself', step: comparePositions(now, before.now) >= 0 ? 1 : -1, other: before.now })
  }, [now, planner, kind, finger])

  useLayoutEffect(() => {
    if (!turn) return
    const sheet = liveSheetTurns(turn) ? live.current : other.current
    if (!sheet) return
    const veil = sheet.querySelector<HTMLElement>(':scope > [data-turn-veil]')
    sheet.style.transformOrigin = turnOrigin(hold)
    if (turn.by === 'finger') {
      const paint = (progress: number) => {
        const angle = turnAngle(progress, turn.step)
        sheet.style.transform = turnTransform(hold, angle)
        sheet.style.opacity = String(clamp01((90 - angle) / 14))
        if (veil) veil.style.opacity = String(hold.touch ? TOUCH_SHADE : (angle / 90) * 0.14)
        if (shade.current) shade.current.style.opacity = String(turn.step > 0 ? 1 - progress : progress)
      }
      finger.follow(paint)
      return () => rest(sheet)
    }
    const animations = playFlip({ sheet, veil, shade: shade.current }, hold, turn.step)
    animations[0]!.onfinish = () => setTurn((running) => (running === turn ? null : running))
    // The first page of its kind would be blank until its code has come: the one before it lies there as long.
    if (isCodeLoading()) {
      for (const animation of animations) animation.pause()
      void codeLoaded().then(() => animations.forEach((each) => each.playState === 'paused' && each.play()))
    }
    return () => {
      for (const animation of animations) animation.cancel()
      rest(sheet)
    }
  }, [turn, hold, finger])

  const running = useRef(turn)
  useLayoutEffect(() => void (running.current = turn), [turn])
  useEffect(
    () =>
      bringPages({
        isComing: () => running.current?.by === 'itself' || finger.settles,
        land: () => (finger.settles ? finger.settleNow() : setTurn(null)),
      }),
    [finger],
  )

  useEffect(() => onBump((step) => (isTouchForm() ? hapticFeedback.bump() : shake(live.current, step))), [])

  const liveTurns = turn !== null && liveSheetTurns(turn)
  return (
    <>
      <PageSheet
        key="live"
        ref={live}
        position={now}
        page={page}
        live
        turns={liveTurns}
        zIndex={liveTurns ? turningLevel() : RESTING}
      >
        {children}
      </PageSheet>
      {turn && <PageShade key="shade" ref={shade} kind={kind} page={page} />}
      {turn && (
        <PageSheet
          key={`other ${positionKey(turn.other)}`}
          ref={other}
          position={turn.other}
          page={page}
          live={false}
          turns={!liveTurns}
          zIndex={liveTurns ? RESTING : turningLevel()}
        />
      )}
    </>
  )
}

function rest({ style }: HTMLElement): void {
  style.transform = style.transformOrigin = style.opacity = ''
}

/** There is no further page that way. */
function shake(page: HTMLElement | null, step: number): void {
  if (prefersReducedMotion()) return
  const far = step > 0 ? -10 : 10
  const frames = [0, far, -0.4 * far, 0].map((x) => ({ transform: `translateX(${x}px)` }))
  page?.animate(frames, { duration: 260, easing: 'ease-out' })
}

const SETTLE_MS = 360
const SHORTEST_SETTLE_MS = 120

interface FingerHold extends FingerTurn {
  /** The finger has lifted, and the sheet goes on by itself. */
  readonly settles: boolean
  settleNow(): void
  /** Whether the turn has just brought the window to this page. */
  landedOn(position: PagePosition): boolean
  /** Paints every step of the turn that has begun. */
  follow(paint: (progress: number) => void): void
}

/** Turns the page by a finger. One turn at a time; it ends when anything else moves the window to another page. */
function useFingerTurn(turn: FlatTurn | null, setTurn: (turn: FlatTurn | null) => void): FingerHold {
  const [hold] = useState(() => createFingerHold(setTurn))
  useLayoutEffect(() => hold.setBusy(turn !== null), [hold, turn])
  useEffect(() => {
    const remove = setFingerTurn(hold)
    return () => {
      remove()
      hold.stop()
    }
  }, [hold])
  return hold
}

function createFingerHold(setTurn: (turn: FlatTurn | null) => void) {
  let held: (FlatTurn & { progress: number; settle: (() => void) | null; landed: boolean }) | null = null
  let frame = 0
  let busy = false
  const unpainted = () => {}
  let paint: (progress: number) => void = unpainted

  const stop = () => {
    cancelAnimationFrame(frame)
    held = null
    // The next turn moves another sheet.
    paint = unpainted
  }
  const show = (progress: number) => {
    held!.progress = progress
    paint(progress)
  }
  const finish = (landed: boolean) => {
    const { step, other } = held!
    held!.landed = landed
    if (landed) commitTurn(step)
    // Arriving on the page has ended the turn already.
    if (!landed || positionKey(currentPos()) !== positionKey(other)) {
      stop()
      setTurn(null)
    }
  }

  return {
    get active() {
      return held !== null
    },
    get settles() {
      return held !== null && held.settle !== null && !held.landed
    },
    settleNow: () => held?.settle?.(),
    begin(step: TurnStep) {
      // Whoever swipes on does not wait for the last leaf.
      if (held?.settle && !held.landed) flushSync(held.settle)
      const from = currentPos()
      if (held || busy || from.kind === 'monthly') return 'busy' as const
      const to = movePosition(from, step, activePlanner())
      if (to === from) return 'end' as const
      held = { by: 'finger', step, other: to, progress: 0, settle: null, landed: false }
      setTurn({ by: 'finger', step, other: to })
      return 'ok' as const
    },
    move(progress: number) {
      if (held && !held.settle) show(clamp01(progress))
    },
    end(commit: boolean) {
      if (!held || held.settle) return
      const from = held.progress
      const to = commit ? 1 : 0
      const duration = Math.round(Math.max(SHORTEST_SETTLE_MS, Math.abs(to - from) * SETTLE_MS))
      const start = performance.now()
      const settle = () => {
        cancelAnimationFrame(frame)
        if (commit || from > 0.05) turnSound({ cancel: !commit })
        finish(commit)
      }
      held.settle = settle
      const advance = () => {
        const time = clamp01((performance.now() - start) / duration)
        show(from + (to - from) * (1 - (1 - time) ** 3))
        if (time < 1) frame = requestAnimationFrame(advance)
        else settle()
      }
      frame = requestAnimationFrame(advance)
    },
    landedOn(position: PagePosition) {
      const landed = held?.landed === true && positionKey(held.other) === positionKey(position)
      stop()
      return landed
    },
    follow(next: (progress: number) => void) {
      paint = next
      if (held) paint(held.progress)
    },
    setBusy(on: boolean) {
      busy = on
    },
    stop,
  }
}
