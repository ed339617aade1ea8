// The pad or sticker that was taken out of the drawer, while it hangs from the pointer.
import { useEffect } from 'react'
import { createPortal } from 'react-dom'
import { useStore } from 'zustand'
import { DESK_PAD_SIDE } from '../../../core/pads/geometry.ts'
import { isMemoBox } from '../../../core/pads/memo-box.ts'
import { PAPER_PERCENT } from '../../../core/pads/placing.ts'
import { padText } from '../../../core/pads/texts.ts'
import { overlayPlace } from '../../../ui/overlays/floating.tsx'
import { CarryGhost, type CarryGhostProps } from '../carry/carry-ghost.tsx'
import { coverPointAt } from '../cover/placing.ts'
import { padLanding, stickerLanding } from '../hit-test.ts'
import { useLastingRefusal } from '../motion/use-lasting.ts'
import { carriedStickerSide, memoBoxLanding, PAD_GRIP, padSideOnCover } from './item-specs.ts'
import { type Ghost, overPadBar, padCarrier, padCarryStore } from './press-machine.ts'

/**
 * A leaving ghost is still drawn, because `Carried` reports its end through `onGone`. The key `n`
 * mounts a new carry afresh, so nothing of the one before it stays behind.
 */
export function DrawerGhost() {
  const ghost = useStore(padCarryStore, (state) => state.ghost)
  return ghost && !ghost.outside && <Carried key={ghost.n} ghost={ghost} />
}

function Carried({ ghost }: { ghost: Ghost }) {
  const { n, lean, leaving, seen } = ghost
  // Runs after the first commit, so the first picture can still have its peel, which is passed
  // only while `seen` is not set.
  useEffect(() => padCarrier.seen(n), [n])
  const shown = placeOf(ghost)
  // Only the sticker branch of `placeOf` gives `refuse`, so a pad never says this sentence.
  const say = useLastingRefusal(shown.refuse ?? false) ? padText('stickerOnlyPaper') : undefined
  return (
    <>
      <CarryGhost
        {...shown}
        {...{ lean, leaving, say }}
        peel={seen ? undefined : 'peelDrawer'}
        onGone={() => padCarrier.gone(n)}
      />
      {!leaving &&
        createPortal(
          // Nothing under the carried item answers the pointer, and the cursor tells whether it may be let go.
          <div className="pad-bar-shield" style={{ cursor: shown.refuse ? 'not-allowed' : 'grabbing' }} />,
          overlayPlace(),
        )}
    </>
  )
}

/**
 * Works out from the pointer's place how big the carried thing is drawn, where its corner lies and
 * where it would land. The drawer comes first: over it there is neither a landing nor a cover,
 * even if paper lies beneath.
 */
function placeOf(ghost: Ghost): CarryGhostProps {
  const { art, x, y, leaving } = ghost
  const overBar = overPadBar(ghost)
  const overCover = !overBar && coverPointAt(x, y, art.kind) !== null
  if (art.kind === 'deco') {
    const landing = overBar ? null : stickerLanding(x, y, art.s)
    // Once the ghost is leaving it refuses nothing, so the way back shows no complaint.
    return { art, x, y, s: carriedStickerSide(art.s), landing, refuse: !leaving && !overBar && !overCover && !landing }
  }
  const landing = overBar
    ? null
    : isMemoBox(art.look)
      ? memoBoxLanding(ghost)
      : padLanding(x, y, { sz: art.sz, pr: PAPER_PERCENT })
  // A landing on paper gives its own size. The memo box's landing is not asked for one, so the box
  // keeps the cover's or the desk's size.
  const s = (isMemoBox(art.look) ? null : landing?.s) ?? (overCover ? padSideOnCover(art.sz) : DESK_PAD_SIDE[art.sz])
  const fy = landing || overCover ? 0.5 : PAD_GRIP.fy
  // `grab` is measured from the centre. With `s` 200 and `fy` 0.25 the top lies 50 above the
  // pointer and the centre 50 below it, so `grab.y` is -50.
  return { art, x: x - s / 2, y: y - fy * s, s, grab: { x: 0, y: (fy - 0.5) * s }, landing }
}
