// Shown while something is carried over the touch desk: the places that take it, and where it would land.
import { useStore } from 'zustand'
import { insetRect, type Rect, rectCentre, rectMidX } from '../../../core/base/rect.ts'
import { memoText } from '../../../core/pads/desk/memo-texts.ts'
import { sideDayLabel, type Zone, zoneOf } from '../../../core/pads/desk/side-column.ts'
import { dropGuide } from '../../../core/pads/desk/side-drop.ts'
import { monthDayWeekday } from '../../../core/pads/side-texts.ts'
import {
  memoDayOf,
  type PhoneDeskModel,
  type TabletDeskModel,
  type TouchDeskModel,
} from '../../../core/touch/pads/model.ts'
import { rectStyle } from '../../../paper/frame/page-drawing.tsx'
import { padLanding } from '../../../paper/pads/hit-test.ts'
import { deskCarryStore, onScreen } from './desk.ts'

/**
 * Draws an overlay from the one item carried in deskCarryStore, and nothing while that is null.
 * The drop judged there beforehand decides what is lit: a 'stick' drop gives the zone and a
 * landing outline, a 'paper' drop names the place under the item unless it comes from the menu,
 * and other drops leave the guides unlit. The model's device picks phone or tablet guides, which
 * are handed the zone and judge nothing themselves. Rects stay in the desk's coordinates; only
 * PaperTag converts to the screen's.
 */
export function DropGuides({ model }: { model: TouchDeskModel }) {
  const carried = useStore(deskCarryStore, (state) => state.carried)
  if (!carried) return null
  const { carry, drop } = carried
  const zone = drop.act === 'stick' ? zoneOf(drop.at) : null
  const target = zone ?? (drop.act === 'paper' ? 'paper' : 'none')
  return (
    <div className="tp-guides" data-drop-target={target} aria-hidden>
      {model.device === 'tablet' ? (
        <TabletGuides model={model} zone={zone} />
      ) : (
        <PhoneGuides model={model} zone={zone} carried={carry.rect} />
      )}
      {drop.act === 'stick' && <i className="tp-landing" style={rectStyle(drop.rect)} />}
      {drop.act === 'paper' && carry.from !== 'menu' && <PaperTag over={carry.rect} />}
    </div>
  )
}

const Guide = ({ rect, on, label, outside }: { rect: Rect; on: boolean; label: string | null; outside?: boolean }) => (
  <div className={`tp-guide ${on ? 'on' : ''} ${outside ? 'outside' : ''}`} style={rectStyle(rect)}>
    {label && <span>{label}</span>}
  </div>
)

function PhoneGuides({
  model: { side, inFront, today },
  zone,
  carried,
}: {
  model: PhoneDeskModel
  zone: Zone | null
  carried: Rect
}) {
  // With a column 90 wide, a carried rect of 100 gets no guides, while one of exactly 90 still
  // does.
  if (!side || side.geo.W < carried.width) return null
  const { top, bottom, labels } = dropGuide(
    side.geo,
    side.pads,
    carried,
    sideDayLabel(inFront, today),
    zone ?? 'none',
    null,
  )
  // The bottom guide depends on its label: where dropGuide gives none, only the top one is drawn.
  return (
    <>
      <Guide rect={insetRect(top, 0, 3, 2, 0)} on={zone === 'top'} label={labels.top} />
      {labels.bottom && <Guide rect={insetRect(bottom, 2, 3, 0, 0)} on={zone === 'bottom'} label={labels.bottom} />}
    </>
  )
}

function TabletGuides({ model, zone }: { model: TabletDeskModel; zone: Zone | null }) {
  const { M, X } = model.board.frame
  const day = memoDayOf(model)
  // The label stands astride the top line, and must stay on the screen.
  const above = Math.min(10, X.y - model.visible.y - 14)
  // Negative insets widen a rect. With X 20 below the top of the visible part, above is min(10, 6)
  // = 6 and 14 pixels stay free; at 10 below it is -4, and the outline starts inside X.
  return (
    <>
      {M && (
        <Guide
          rect={insetRect(M, 6, 6, 6, 6)}
          on={zone === 'bottom'}
          label={day && memoText('memo.guide', { d: monthDayWeekday(day) })}
        />
      )}
      <Guide rect={insetRect(X, -above, -10, -10, -10)} on={zone === 'top'} label={memoText('pin.guide')} outside />
    </>
  )
}

/** On a week it is not plain which day a pad will belong to. */
function PaperTag({ over }: { over: Rect }) {
  // padLanding looks things up by screen point, while the tag itself is placed in the desk's
  // coordinates, so only the centre is converted.
  const { x, y } = onScreen(rectCentre(over))
  const label = padLanding(x, y, { sz: 'xs' })?.label
  return (
    label && (
      <span className="tp-paper-tag" style={{ left: rectMidX(over), top: over.y - 30 }}>
        {label}
      </span>
    )
  )
}
