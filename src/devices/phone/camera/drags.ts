// What one finger does to the phone's paper once its way is known: it pans, swipes a week, or turns the page.
import { fingerTurn, turnCommits, turnProgress } from '../../../book/turn/finger-turn.ts'
import { mobileCurlSession } from '../../../book/turn/raster-curl.ts'
import { clamp } from '../../../core/base/numbers.ts'
import type { Point } from '../../../core/base/rect.ts'
import { PAGE_DESIGN_SIZE } from '../../../core/page/sizes.ts'
import { type DragMode, panned, panRest, swipeStep, turnGain } from '../../../core/touch/camera-drag.ts'
import { canFlip, flip } from '../../../store/nav/flip.ts'
import { hapticFeedback } from '../../../ui/input/haptics.ts'
import { endEdit } from '../../../ui/state/editing.ts'
import type { PaperCamera } from './paper-camera.ts'
import { isWritingBeside } from './shown-paper.ts'

/** Ways count from the press; speeds are in pixels for each millisecond. */
export interface FingerDrag {
  move(way: Point): void
  end(way: Point, speed: Point, cancelled: boolean): void
}

/** Null when the finger has nothing to move. */
export function beginDrag(camera: PaperCamera, mode: DragMode, way: Point): FingerDrag | null {
  // Null can also come from `turn`, when the page cannot follow the finger or has already been
  // turned without it.
  if (mode === 'none') return null
  return mode === 'pan' ? pan(camera) : mode === 'swipe' ? swipe(camera) : turn(camera, way)
}

function pan(camera: PaperCamera): FingerDrag {
  const { aims, view, stage } = camera
  // Both are read before the camera is taken over: `start` is what the stage shows now, perhaps in
  // mid-movement, and `rested` is the pose it has set.
  const [start, rested] = [stage.current(), stage.pose]
  camera.drive(start)
  return {
    // Reckoned from the start each time, as `way` is the whole way from the press; adding it to
    // the last pose would count it twice.
    move: (way) => stage.set(panned(aims, view, start, way, 40)),
    end(_way, speed) {
      const { pose, col, ms } = panRest(aims, view, { start, rested, pose: stage.pose, speed, col: camera.col })
      // The column is set before the glide begins, so the camera already stands for the day it is
      // heading to.
      camera.col = col
      stage.apply(pose, 'glide', ms)
      // More words would go to the day that was left.
      if (aims.isWeek && (view === 'write' || view === 'time') && isWritingBeside(col)) endEdit()
    },
  }
}

/** The page gives a little and springs back. */
function pull(camera: PaperCamera, give: (way: Point) => Point, after?: FingerDrag['end']): FingerDrag {
  const start = camera.stage.current()
  camera.drive(start)
  return {
    move(way) {
      const { x, y } = give(way)
      // The scale stays as it was; only the position gives way.
      camera.stage.set({ u: start.u, x: start.x + x, y: start.y + y })
    },
    end(...ending) {
      // Springs to the view's own target, cancelled or not, and only then lets `after` act.
      camera.stage.apply(camera.aims.targetFor(camera.view, start, camera.col), 'spring')
      after?.(...ending)
    },
  }
}

/**
 * The page follows at three tenths of the finger: 100 pixels move it 30. A cancelled swipe springs
 * back without changing the week.
 */
const swipe = (camera: PaperCamera) =>
  pull(
    camera,
    ({ x }) => ({ x: 0.3 * x, y: 0 }),
    (way, speed, cancelled) => {
      const step = cancelled ? 0 : swipeStep(way, speed.x)
      if (step) flip(step)
    },
  )

/**
 * Tries three ways in order: a small pull if there is no page to turn to, then the curl, then the
 * flat turn. The direction is fixed by the first way and stays so for the whole drag.
 */
function turn(camera: PaperCamera, first: Point): FingerDrag | null {
  const { aims, stage } = camera
  const axis = aims.kind === 'weekly' ? 'y' : 'x'
  // A finger moving up or to the left leads forward.
  const step = first[axis] < 0 ? 1 : -1
  if (!canFlip(step)) {
    hapticFeedback.bump()
    // Only the weekly page gives: 60 pixels move it 21, and from about 69 on it stops at 24.
    return axis === 'y' ? pull(camera, ({ y }) => ({ x: 0, y: clamp(0.35 * y, -24, 24) })) : null
  }

  const curl = mobileCurlSession()
  if (curl?.takesTurns()) {
    // The curl is still busy with another turn, so this one is made at once and the finger has
    // nothing to hold.
    if (!curl.isIdle) {
      flip(step)
      return null
    }
    hapticFeedback.prepare()
    const gain = turnGain(aims, stage.pose.u)
    // The curl is told differences, not the whole way. After a first way of -12, a move to -20
    // sends -8, times the gain.
    let sent = first[axis]
    if (curl.touchSwipe('began', sent * gain))
      return {
        move(way) {
          curl.touchSwipe('changed', (way[axis] - sent) * gain)
          sent = way[axis]
        },
        end: (_way, speed, cancelled) =>
          void curl.touchSwipe(cancelled ? 'cancelled' : 'ended', 0, cancelled ? 0 : speed[axis] * gain),
      }
  }

  // Covers both a missing flat turn and one that refuses to begin.
  const flat = fingerTurn()
  if (flat?.begin(step) !== 'ok') return null
  const side = axis === 'y' ? 'height' : 'width'
  // The way that makes a full turn: the page's side at its present scale, but no more than the
  // visible area, so a zoomed page can still be turned within the screen.
  const span = Math.min(PAGE_DESIGN_SIZE[aims.kind][side] * stage.pose.u, aims.pageArea[side])
  const progress = (way: Point) => turnProgress(way[axis], step, span)
  return {
    move: (way) => flat.move(progress(way)),
    end: (way, speed, cancelled) => flat.end(!cancelled && turnCommits(progress(way), speed[axis], step)),
  }
}
