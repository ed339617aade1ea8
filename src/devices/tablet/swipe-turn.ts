// One swipe as the turn of a page: by the open book, by the curl, or flat. A swipe that none of them takes turns when it lifts.
import { attachedCurl } from '../../book/turn/attached-curl.ts'
import { flatFingerTurn, turnCommits, turnProgress } from '../../book/turn/finger-turn.ts'
import type { Rect } from '../../core/base/rect.ts'
import {
  type BindingAxis,
  edgeRefuses,
  type SwipeRelease,
  type SwipeTrack,
  type TouchRegion,
  turnOf,
} from '../../core/touch/arbiter.ts'
import { bindingAxis, pageRectOfSlot } from '../../core/touch/tablet-layout.ts'
import { curlSwipeGain, fingerTurnSpan, type TouchedPaper, trackOffset } from '../../core/touch/tablet-zones.ts'
import { deskSpreadHost } from '../../paper/pads/desk/spread-state.ts'
import { canFlip } from '../../store/nav/flip.ts'
import { isTurning } from '../../store/nav/nav-store.ts'
import { hapticFeedback } from '../../ui/input/haptics.ts'
import { penModeStore } from '../../ui/input/pen-mode.ts'
import { endEdit } from '../../ui/state/editing.ts'

/** Tracks and releases are in pixels of the layout. */
export interface HeldTurn {
  move(track: SwipeTrack): void
  /** Null calls it off. */
  end(release: SwipeRelease | null): void
}

/** `later`: the next move may ask again. */
export function beginSwipeTurn(
  paper: TouchedPaper,
  region: TouchRegion,
  track: SwipeTrack,
): HeldTurn | 'later' | 'never' {
  // An open book comes first and decides alone: if it is there, neither the curl nor the flat turn
  // is tried.
  const book = deskSpreadHost()
  if (book) {
    // The first track is already the book's first drag. If the book does not take it, the swipe
    // stays undecided and a later track may still succeed.
    if (!book.drag(track)) return 'later'
    return {
      move: book.drag,
      // A release of null is passed on as null, so calling off reaches the book as such and not as
      // a release with no distance.
      end: (release) => book.release(release && { axis: release.axis, distance: release.d, v: release.v }),
    }
  }
  const page = pageRectOfSlot(paper, 'main')
  const step = turnOf(trackOffset(track))
  if (!page || isTurning() || edgeRefuses(region, step, penModeStore.getState().penActive)) return 'never'
  // There is no page in that direction. The answer is 'never' and not 'later', so that the bump is
  // not repeated with every further move of the same swipe.
  if (!canFlip(step)) {
    hapticFeedback.bump()
    return 'never'
  }
  hapticFeedback.prepare()
  // Any edit is closed before a turn begins, so the page does not start moving with a field still
  // open on it.
  endEdit()
  const binding = bindingAxis(paper.kind)
  // The order is a preference: the curl first, the flat turn if the curl gives null, and 'never'
  // if both do.
  return curlTurn(page, binding, track) ?? flatTurn(fingerTurnSpan(page, binding, track), track) ?? 'never'
}

function curlTurn(page: Rect, binding: BindingAxis, first: SwipeTrack): HeldTurn | null {
  const curl = attachedCurl()
  // The gain is taken from the first track and holds for the whole swipe, so the curl does not
  // change its pace under the finger.
  const gain = curlSwipeGain(page, binding, first)
  let last = trackOffset(first)
  // 'began' carries the whole offset so far, and each 'changed' only what was added since. With a
  // gain of 2 and offsets of 12, 20 and 17 the curl is told 24, then 16, then -6. That is why
  // `last` must be updated after every move.
  if (!curl?.touchSwipe('began', last * gain)) return null
  return {
    move(track) {
      curl.touchSwipe('changed', (trackOffset(track) - last) * gain)
      last = trackOffset(track)
    },
    // The end adds no distance, as the moves have reported it all. Only the speed is passed, and
    // it is 0 when the swipe is called off.
    end: (release) => void curl.touchSwipe(release ? 'ended' : 'cancelled', 0, (release?.v ?? 0) * gain),
  }
}

function flatTurn(span: number, first: SwipeTrack): HeldTurn | null {
  const sheet = flatFingerTurn()
  // The direction is fixed by the first track. Pulling back past the start is measured against
  // this same step and does not begin a turn the other way.
  const step = turnOf(trackOffset(first))
  if (sheet?.begin(step) !== 'ok') return null
  const move = (track: SwipeTrack) => sheet.move(turnProgress(trackOffset(track), step, span))
  // The sheet catches up with the distance the finger had covered before the turn was taken.
  move(first)
  return {
    move,
    // A swipe that is called off never commits; the null test comes first, so the release is read
    // only if there is one.
    end: (release) => sheet.end(release !== null && turnCommits(turnProgress(release.d, step, span), release.v, step)),
  }
}
