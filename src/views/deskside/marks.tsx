// What the column draws besides its pads: the guide, what is carried, the tab and short notes.
import { useState } from 'react'
import { padLookSwatches } from '../../core/art/look-facts.ts'
import type { Rect } from '../../core/base/rect.ts'
import type { DrawnCarry, DrawnPad, GuideModel, SideTab } from '../../core/pads/desk/records.ts'
import { STICKER_SIDE } from '../../core/pads/geometry.ts'
import { smoothLean } from '../../core/pads/motion.ts'
import { sideText } from '../../core/pads/side-texts.ts'
import { StickerArt } from '../../paper/pads/art/sticker-art.tsx'
import { LandingOutline } from '../../paper/pads/motion/marks.tsx'
import { KitIcon } from '../../ui/icons/icon.tsx'
import { seenOfWindow } from '../../ui/overlays/note.ts'
import type { SideController } from './controller.ts'
import { DeskPadCard } from './pad-card.tsx'

/**
 * Draws what the column shows besides its resting pads, at the places the host's models give.
 * Apart from the lean of a carried pad, nothing here keeps state, and the tab passes its presses
 * on to the controller. Pieces marked `data-cut` are collected by `windowOutline` in outline.ts
 * when the window is cut to its drawing, so a new piece without that mark adds nothing to the cut.
 */
const boxOf = ({ x, y, width, height }: Rect) => ({ left: x, top: y, width, height })

export function Guide({ guide }: { readonly guide: GuideModel }) {
  const { top, bottom, labels, emphasis, shadow } = guide
  if (top.width < 1) return null
  const zone = (name: 'top' | 'bottom') =>
    guide[name].height > 0 && (
      <div
        className={`ds-zone ${name}`}
        data-aimed={emphasis === name ? '' : undefined}
        style={{ height: guide[name].height }}
      >
        <span>
          {name === 'top' && <KitIcon name="pinFill" size={13} />}
          {labels[name]}
        </span>
      </div>
    )
  // One box spans both zones, with the corner and width of the top one and both heights added: 120
  // and 80 give 200. This holds as long as the bottom zone follows directly below.
  return (
    <>
      <div className="ds-guide" data-cut="" aria-hidden style={boxOf({ ...top, height: top.height + bottom.height })}>
        {zone('top')}
        {zone('bottom')}
      </div>
      {shadow && (
        <div className="ds-landing">
          <LandingOutline box={shadow} />
        </div>
      )}
    </>
  )
}

const IN_HAND = 9000
/** The host sends a place for each move of the pointer. */
const STEP_MS = 16

interface CarriedProps {
  readonly carry: DrawnCarry
  /** From the paper's left edge. */
  readonly across: number
  readonly side: SideController
  readonly reduced: boolean
}

export function Carried({ carry: { pad, deco, refusal }, across, side, reduced }: CarriedProps) {
  const [last, setLast] = useState({ across, lean: 0 })
  // Setting state while rendering makes React render again at once, and the comparison ends that,
  // since `last.across` then matches. A step from 100 to 108 in 16 ms is passed on as a speed of
  // 500 per second.
  if (across !== last.across)
    setLast({ across, lean: smoothLean(last.lean, ((across - last.across) * 1000) / STEP_MS, STEP_MS, reduced) })
  // The refusal is also the note's key, so a different text mounts a new note instead of changing
  // the one on show.
  return (
    <>
      {deco ? (
        <div
          className="ds-sticker"
          data-cut=""
          style={{ left: pad.x, top: pad.y, width: pad.s, height: pad.s, zIndex: IN_HAND }}
        >
          <StickerArt k={deco.k} r={deco.r} scale={pad.s / STICKER_SIDE} accent={deco.accent} />
        </div>
      ) : (
        <DeskPadCard {...{ pad, side, reduced }} z={IN_HAND} lifted lean={last.lean} refused={refusal !== null} />
      )}
      {refusal && <Note key={refusal} pad={pad} text={refusal} refusal />}
    </>
  )
}

const NOTE = { leastWidth: 200, room: 56, gap: 10 }

/** Below its pad, or above where the window or the screen ends there. */
export function Note({ pad, text, refusal }: { pad: DrawnPad; text: string; refusal?: boolean }) {
  // A note wider than its pad keeps the pad's right edge: a pad at 300 with side 120 gives width
  // 200 and left 220. At 20 that would be -60, so it starts at 0.
  const width = Math.max(pad.s, NOTE.leastWidth)
  // With the visible part ending at 800, no note starts below 744, which leaves it 56 of room. A
  // pad reaching down to 820 would put it at 830, so it moves up to 744.
  const lowest = seenOfWindow().bottom - NOTE.room
  const place = { left: Math.max(0, pad.x + pad.s - width), top: Math.min(pad.y + pad.h + NOTE.gap, lowest), width }
  return (
    <div className="ds-note-place" style={place}>
      <div className={refusal ? 'ds-note refusal' : 'ds-note'} role="status" data-cut="">
        {text}
      </div>
    </div>
  )
}

const MOST_BANDS = 4

export function Tab({ tab, side }: { readonly tab: SideTab; readonly side: SideController }) {
  // The full count goes into the label and the number shown, while the bands stop at four: two
  // pads give two bands, nine give four.
  const count = sideText('tab.count', { n: tab.count })
  return (
    <button
      type="button"
      className="ds-tab"
      data-cut=""
      data-why={tab.why}
      aria-label={`${count} · ${sideText(tab.why === 'collapsed' ? 'menu.expand' : 'tab.noRoom')}`}
      style={boxOf(tab)}
      onClick={side.pressTab}
      onContextMenu={(event) => side.askMenu(event, null)}
    >
      <span className="ds-bands">
        {padLookSwatches()
          .slice(0, Math.min(tab.count, MOST_BANDS))
          .map(({ look, paper }) => (
            <i key={look} style={{ background: paper }} />
          ))}
      </span>
      <span className="ds-count">{tab.count}</span>
    </button>
  )
}
