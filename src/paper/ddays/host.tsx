// Shows the D-day sheet that was asked for: at the box that was pressed, beside the palette, or as the sheet of a touch form.
import { useEffect, useState } from 'react'
import { bookHasDay } from '../../core/calendar/period.ts'
import { ddayText } from '../../core/ddays/texts.ts'
import type { DayKey } from '../../core/records/types.ts'
import { todayKey } from '../../store/nav/moves.ts'
import { navStore } from '../../store/nav/nav-store.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { sharedStore } from '../../store/shared/view-state.ts'
import { LAYERS } from '../../ui/look/layers.ts'
import { placeBesidePalette } from '../../ui/overlays/beside-palette.ts'
import {
  Catcher,
  keepTabInside,
  useClosedWithPage,
  useEscape,
  useFocusReturn,
  usePlacement,
} from '../../ui/overlays/floating.tsx'
import { AnchoredPopover } from '../../ui/overlays/popovers.tsx'
import { showInfo } from '../../ui/overlays/toast.ts'
import { firstField, Sheet, useSheetContext } from '../../ui/overlays/sheet.tsx'
import { formFactor, isTouchForm } from '../../ui/state/device.ts'
import { type Anchor, type OverlayRequests, overlayStore, useOverlay } from '../../ui/state/overlay-requests.ts'
import { closeDDaySheet, discardDDayDraft, leaveDDaySheet } from './draft.ts'
import { DDaySheet } from './sheet.tsx'

const WIDTH = 340
const TOUCH_WIDTH = 400
const USUAL_HEIGHT = 560

/** Every request is a sheet of its own. */
let requests = 0
overlayStore.subscribe((now, before) => void (requests += Number(now.dday !== before.dday)))

export function DDayOverlayHost() {
  const request = useOverlay((overlays) => overlays.dday)
  return request && <RequestedDay key={requests} {...request} />
}

type Request = NonNullable<OverlayRequests['dday']>

/** A planner that has ended, or not begun, has no page for today's D-days. */
function RequestedDay(request: Request) {
  const [day] = useState(
    () => request.day ?? (sharedStore.getState().kind === 'daily' ? navStore.getState().day : todayKey()),
  )
  const [hasPage] = useState(() => bookHasDay(plannerStore.getState().activeBook(), day))
  useEffect(() => {
    if (hasPage) return
    closeDDaySheet()
    showInfo(ddayText('noPageToday'))
  }, [hasPage])
  return hasPage && <RequestedSheet {...request} day={day} />
}

function RequestedSheet({ day, anchorY, anchor: given }: Request & { readonly day: DayKey }) {
  const [anchor] = useState(() => anchorOf(day, given))
  useClosedWithPage(leaveDDaySheet)

  const touch = isTouchForm()
  if (anchor)
    return (
      <AnchoredPopover
        anchor={anchor.rect}
        placement={anchor.placement ?? 'below'}
        width={touch ? TOUCH_WIDTH : WIDTH}
        label={ddayText('title')}
        onClose={closeDDaySheet}
        onEscape={discardDDayDraft}
        onAway={leaveDDaySheet}
      >
        <DDaySheet day={day} onClose={closeDDaySheet} />
      </AnchoredPopover>
    )
  if (!touch) return <DDayDialog day={day} anchorY={anchorY} />
  const dropDraft = () => {
    discardDDayDraft()
    return false
  }
  return (
    <Sheet label={ddayText('title')} sheetHeight="medium" tone="paper" onClose={closeDDaySheet} backStep={dropDraft}>
      <DDayPanel day={day} />
    </Sheet>
  )
}

const DDayPanel = ({ day }: { day: DayKey }) => <DDaySheet day={day} onClose={useSheetContext().close} />

/** A phone has no room for a popover; a tablet looks for the day's box by itself. */
function anchorOf(day: DayKey, given: Anchor | undefined): Anchor | null {
  if (!isTouchForm()) return given ?? null
  if (formFactor() !== 'tablet') return null
  const rect = document.querySelector(`[data-daily-day="${day}"] .daily-dday`)?.getBoundingClientRect()
  return given ?? (rect?.width && rect.bottom > 0 && rect.top < innerHeight ? { rect, placement: 'left' } : null)
}

/** The palette may be a window of its own, so this one outlasts the loss of the focus. */
function DDayDialog({ day, anchorY }: { day: DayKey; anchorY: number | null }) {
  const { ref, style } = usePlacement((size) => placeBesidePalette(anchorY, size, USUAL_HEIGHT))
  useFocusReturn(ref, () => firstField(ref.current))
  useEscape(() => {
    discardDDayDraft()
    closeDDaySheet()
  })
  return (
    <Catcher onAway={closeDDaySheet} onLock={leaveDDaySheet} layer={LAYERS.modal}>
      <div
        ref={ref}
        className="qm-float qm-popover"
        role="dialog"
        aria-label={ddayText('title')}
        data-keep-focus=""
        style={{ ...style, width: WIDTH, zIndex: LAYERS.modal }}
        onKeyDown={keepTabInside}
      >
        <DDaySheet day={day} onClose={closeDDaySheet} />
      </div>
    </Catcher>
  )
}
