// Shows the D-day sheet that was asked for: at the box that was pressed, beside the palette, or as the sheet of a touch form.
import { type ReactNode, useEffect, useState } from 'react'
import { bookHasDay } from '../../core/calendar/period.ts'
import { ddayText } from '../../core/ddays/texts.ts'
import type { DayKey } from '../../core/records/types.ts'
import { todayKey } from '../../store/nav/moves.ts'
import { navStore } from '../../store/nav/nav-store.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { sharedStore } from '../../store/shared/view-state.ts'
import { LAYERS } from '../../ui/look/layers.ts'
import { placeBesidePalette } from '../../ui/overlays/beside-palette.ts'
import { Catcher, keepKeysInside, useEscape, useFocusReturn, usePlacement } from '../../ui/overlays/floating.tsx'
import { AnchoredPopover } from '../../ui/overlays/popovers.tsx'
import { showInfo } from '../../ui/overlays/toast.ts'
import { firstField, Sheet, useSheetContext } from '../../ui/overlays/sheet.tsx'
import { formFactor, isTouchForm } from '../../ui/state/device.ts'
import { type Anchor, type OverlayRequests, overlayStore, useOverlay } from '../../ui/state/overlay-requests.ts'
import { closeDDaySheet, useDDayDraft } from './draft.ts'
import { DDaySheet } from './sheet.tsx'

/**
 * Holds for the dialog and for a popover on forms that aren't touch. A popover on a touch form is
 * wider.
 */
const WIDTH = 340
const TOUCH_WIDTH = 400
const USUAL_HEIGHT = 560

/** Every request is a sheet of its own. */
let requests = 0
// True counts as 1, so the number grows with each change of the request, closing included: opened
// 1, closed 2, opened again 3. Subscribing as the module loads puts this in place before the host
// is first mounted.
overlayStore.subscribe((now, before) => void (requests += Number(now.dday !== before.dday)))

/**
 * The number is the key, so a new request mounts a new sheet even where it replaces an open one
 * for the same day. The useState calls below read their values on mounting and rely on this.
 */
export function DDayOverlayHost() {
  const request = useOverlay((overlays) => overlays.dday)
  return request && <RequestedDay key={requests} {...request} />
}

type Request = NonNullable<OverlayRequests['dday']>

/** A planner that has ended, or not begun, has no page for today's D-days. */
function RequestedDay(request: Request) {
  // Settled once: a turned page or midnight must not move an open sheet, and the draft in it, to
  // another day. A request that names no day means the open page in the daily view and today in
  // the others.
  const [day] = useState(
    () => request.day ?? (sharedStore.getState().kind === 'daily' ? navStore.getState().day : todayKey()),
  )
  const [hasPage] = useState(() => bookHasDay(plannerStore.getState().activeBook(), day))
  // Closing changes the store that the host listens to, so it waits until after rendering. Until
  // then hasPage is false and no sheet is drawn.
  useEffect(() => {
    if (hasPage) return
    closeDDaySheet()
    showInfo(ddayText('noPageToday'))
  }, [hasPage])
  return hasPage && <RequestedSheet {...request} day={day} />
}

function RequestedSheet({ day, anchorY, anchor: given }: Request & { readonly day: DayKey }) {
  // Measured once on mounting, so the sheet doesn't change its kind or place while the page behind
  // it scrolls.
  const [anchor] = useState(() => anchorOf(day, given))
  const { draft, close, giveUp, leave, away } = useDDayDraft(day)
  const touch = isTouchForm()
  // Closes only if leave agrees. The popover and the dialog share this element; the sheet of a
  // touch form has to be closed through its own context and therefore uses DDayPanel.
  const sheet = <DDaySheet day={day} draft={draft} onClose={() => leave() && close()} />
  if (anchor)
    return (
      <AnchoredPopover
        anchor={anchor.rect}
        placement={anchor.placement ?? 'below'}
        width={touch ? TOUCH_WIDTH : WIDTH}
        label={ddayText('title')}
        onClose={giveUp}
        onLeave={leave}
        onAway={away}
      >
        {sheet}
      </AnchoredPopover>
    )
  if (!touch) return <DDayDialog {...{ anchorY, close, giveUp, leave, away }}>{sheet}</DDayDialog>
  return (
    <Sheet label={ddayText('title')} sheetHeight="medium" tone="paper" onClose={giveUp} onLeave={leave}>
      <DDayPanel day={day} draft={draft} leave={leave} />
    </Sheet>
  )
}

/**
 * All that the draft hook returns, not the form record of the same name in core.
 */
type DDayForm = ReturnType<typeof useDDayDraft>

/**
 * A component of its own because useSheetContext has to be called below the Sheet that provides
 * the context.
 */
function DDayPanel({ day, draft, leave }: { day: DayKey } & Pick<DDayForm, 'draft' | 'leave'>) {
  const { close } = useSheetContext()
  return <DDaySheet day={day} draft={draft} onClose={() => leave() && close()} />
}

/** A phone has no room for a popover; a tablet looks for the day's box by itself. */
function anchorOf(day: DayKey, given: Anchor | undefined): Anchor | null {
  // Null doesn't mean that nothing is shown: it leads to the dialog, or to the Sheet on a touch
  // form.
  if (!isTouchForm()) return given ?? null
  if (formFactor() !== 'tablet') return null
  const rect = document.querySelector(`[data-daily-day="${day}"] .daily-dday`)?.getBoundingClientRect()
  // An anchor that was given goes before the day's box. The box counts only if it has a width and
  // lies at least partly within the height of the window: at an innerHeight of 800, a top of 820
  // gives null, and so does a bottom of -5.
  return given ?? (rect?.width && rect.bottom > 0 && rect.top < innerHeight ? { rect, placement: 'left' } : null)
}

interface DDayDialogProps extends Pick<DDayForm, 'close' | 'giveUp' | 'leave' | 'away'> {
  readonly anchorY: number | null
  readonly children: ReactNode
}

/** Beside the palette that asked for it. */
function DDayDialog({ anchorY, close, giveUp, leave, away, children }: DDayDialogProps) {
  // Places itself from its measured size and the height of the palette's request, with the usual
  // height as a third measure.
  const { ref, style } = usePlacement((size) => placeBesidePalette(anchorY, size, USUAL_HEIGHT))
  useFocusReturn(ref, () => firstField(ref.current))
  // Escape gives up what was typed, while a press beside goes through leave, which may attach it.
  // The lock takes neither way and calls away.
  useEscape(giveUp)
  return (
    <Catcher onAway={() => leave() && close()} onLock={away} layer={LAYERS.modal}>
      <div
        ref={ref}
        className="qm-float qm-popover"
        role="dialog"
        aria-label={ddayText('title')}
        data-keep-focus=""
        style={{ ...style, width: WIDTH, zIndex: LAYERS.modal }}
        onKeyDown={keepKeysInside}
      >
        {children}
      </div>
    </Catcher>
  )
}
