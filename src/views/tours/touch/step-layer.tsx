// One step of the touch tour: the spotlight that follows the page, what lets fingers through to it, and the finger that shows how.
import { type CSSProperties, useCallback, useEffect, useState } from 'react'
import { type Point, type Rect, rectCentre, rectContains } from '../../../core/base/rect.ts'
import { grownRect } from '../../../core/tours/shapes.ts'
import { mergeHoles } from '../../../core/tours/touch/place.ts'
import { type GuideTourStep, stepHasPractice } from '../../../core/tours/touch/steps.ts'
import { rectStyle } from '../../../paper/frame/page-drawing.tsx'
import { useLongPress } from '../../../paper/gestures/long-press.ts'
import { tourQaParams } from '../../../store/tours/qa.ts'
import { Icon } from '../../../ui/icons/icon.tsx'
import { prefersReducedMotion } from '../../../ui/input/motion.ts'
import { swallowNextClick } from '../../../paper/gestures/held-drag.ts'
import { anyDialogOpen } from '../../../ui/state/dialog-open.ts'
import { markedRect, useMeasured, windowRect } from '../anchors.ts'
import { TourBlocker, TourCurtain } from '../stage-parts.tsx'
import { GuideBubble } from './bubble.tsx'
import { ghostPathFor, guideHoles } from './holes.ts'
import { openStepPane } from './run.ts'
import { useGuideTour } from './state.ts'

export function GuideStepLayer({ step }: { step: GuideTourStep }) {
  const { settling, done, paintRow } = useGuideTour((tour) => tour)
  // Made anew only when the step, settling or the painted row changes. While settling there are no
  // holes, so nothing is lit or let through, and the ghost gets no hole to start from.
  const measure = useCallback(() => {
    const holes = settling ? [] : guideHoles(step)
    // While writing is practised the bar above the keyboard has to stay within reach, so it is
    // opened along with the holes.
    const keyboardBar = step.tries === 'write' ? markedRect('keyboard.bar') : null
    return {
      screen: windowRect(),
      holes,
      keyboardBar,
      ghost: ghostPathFor(step, holes[0], paintRow),
      blocked: anyDialogOpen(),
    }
  }, [step, settling, paintRow])
  const measured = useMeasured(measure)
  // After a practice the spotlight stays put while the page turns.
  const [held, hold] = useState<readonly Rect[] | null>(null)
  // Set while rendering, so the holes are caught in the same pass in which the practice is done.
  // The next pass finds both sides equal and stops; an empty list counts as held too, being not
  // null.
  if (done !== (held !== null)) hold(done ? measured.holes : null)
  const { screen, keyboardBar, ghost, blocked } = measured
  const holes = held ?? measured.holes
  const visible = !settling && !blocked
  // Touches get through only while a practice is still to be done. For other steps the spotlight
  // shows but nothing under it can be touched.
  const open = stepHasPractice(step) && !done ? mergeHoles(keyboardBar ? [...holes, keyboardBar] : holes) : []
  const still = tourQaParams().still || prefersReducedMotion()
  // Holds the first hole itself, not just true, so the marks below can be placed by it; without a
  // hole there are none.
  const invites = visible && !done && step.tries !== undefined && holes[0]
  // While settling the blocker stays, with no opening, and the rest is inert. With a dialog open
  // the blocker goes, as it would keep touches from the dialog.
  return (
    <>
      {!blocked && <TourBlocker size={screen} open={open} />}
      <div className="tour-shown" inert={!visible}>
        <TourCurtain holes={mergeHoles(holes)} />
        {invites && !still && <i className="mt-breathe" style={rectStyle(grownRect(invites, 4))} />}
        {invites && step.tries === 'holdPen' && <HoldSpot hole={invites} />}
        {invites &&
          ghost &&
          (still ? (
            <StillArrow path={ghost} hole={invites} />
          ) : (
            <GhostFinger key={step.id} path={ghost} holes={holes} />
          ))}
        {visible && <GuideBubble step={step} holes={holes} screen={screen} />}
      </div>
    </>
  )
}

function HoldSpot({ hole }: { hole: Rect }) {
  const press = useLongPress(
    () => {
      // The finger is lifted over the pane that has opened.
      swallowNextClick(800)
      openStepPane()
    },
    { mouse: true },
  )
  // Holding a finger or pressing the right button would otherwise bring up the browser's own menu
  // over the spot.
  return (
    <div className="mt-hold" style={rectStyle(hole)} {...press} onContextMenu={(event) => event.preventDefault()} />
  )
}

type Path = readonly [Point, Point]

const GHOST_RETURNS_MS = 4000

/** It keeps out of the way of a real finger. */
function GhostFinger({ path: [from, to], holes }: { path: Path; holes: readonly Rect[] }) {
  const [away, setAway] = useState(false)
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout> | undefined
    const listening = new AbortController()
    // Capturing on the window hears the finger before the page's own handlers, which might stop
    // the event. The one signal removes all three listeners together.
    const early = { capture: true, signal: listening.signal }
    const comeBack = () => {
      clearTimeout(timer)
      // Counted from the latest release, since each one clears the timer before. The last argument
      // is handed to setAway, so the ghost returns after 4 seconds.
      timer = setTimeout(setAway, GHOST_RETURNS_MS, false)
    }
    // Only a finger set down inside a hole sends the ghost away; touches elsewhere leave it be.
    addEventListener('pointerdown', (event) => holes.some((hole) => rectContains(hole, event)) && setAway(true), early)
    addEventListener('pointerup', comeBack, early)
    addEventListener('pointercancel', comeBack, early)
    // New holes run the cleanup, which clears a pending return. Without this call a ghost that was
    // away would stay so until the next release.
    comeBack()
    return () => {
      listening.abort()
      clearTimeout(timer)
    }
  }, [holes])
  const ends = { '--from': `${from.x}px ${from.y}px`, '--to': `${to.x}px ${to.y}px` } as CSSProperties
  return !away && <i className="mt-ghost" style={ends} />
}

function StillArrow({ path: [from, to], hole }: { path: Path; hole: Rect }) {
  const [dx, dy] = [to.x - from.x, to.y - from.y]
  // The longer side of the path decides: dx -80 and dy 10 give arrowLeft. Equal sides count as
  // vertical, and a path of no length points down.
  const name = Math.abs(dx) > Math.abs(dy) ? (dx < 0 ? 'arrowLeft' : 'arrowRight') : dy < 0 ? 'arrowUp' : 'arrowDown'
  // The path gives only the direction; the arrow itself stands in the middle of the hole.
  const { x, y } = rectCentre(hole)
  return (
    <i className="mt-still" style={{ left: x, top: y }}>
      <Icon name={name} font={16} weight="bold" />
    </i>
  )
}
