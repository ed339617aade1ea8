// The tablet's rail: one or two columns of tools at the side of the desk, or a handle where it is folded away.
import { type CSSProperties, memo, useEffect, useLayoutEffect, useMemo, useState } from 'react'
import { translate } from '../../../core/texts/translate.ts'
import { railHitInset, type RailLayout, railPlace, railSizes } from '../../../core/touch/rail-layout.ts'
import { useDeskSpreadView } from '../../../paper/pads/desk/spread-state.ts'
import { DayColourPicker } from '../../../paper/tools/day-colour-picker.tsx'
import { createPeek, viewClock } from '../../../ui/input/peek.ts'
import { keyboardTopOf, useDevice } from '../../../ui/state/device.ts'
import { type Anchor, overlayStore, useOverlay } from '../../../ui/state/overlay-requests.ts'
import { useScrollEdges } from '../../../ui/lists/scroll-edges.ts'
import { ToolMenu } from '../../touch/tool-menu.tsx'
import { KindMenu, PenMenu, PlannerMenu } from '../menus.tsx'
import type { ShownPlan } from '../plan.ts'
import { RailContext, type RailHold, type RailPopover } from './context.ts'
import { RailHandle } from './handle.tsx'
import { RailNavigation, RailSystem } from './navigation.tsx'
import { RailTools } from './tools.tsx'
import './rail.css'

/**
 * One entry for each popover name, which satisfies checks while keeping the literal types that
 * ToolMenu is given. Bodies are components, not elements, so their hooks run only while the
 * popover is open.
 */
const popovers = {
  book: {
    // A function, so that the text is looked up when the popover renders and not once when the
    // module loads.
    label: () => translate('플래너'),
    look: { align: 'start', checks: true },
    Body: () => <PlannerMenu foldable />,
  },
  kind: { label: () => translate('쪽 바꾸기'), look: { align: 'start', checks: true }, Body: KindMenu },
  concept: { label: () => translate('컬러'), look: { kind: 'popover', width: 244, tail: true }, Body: ConceptPopover },
  pen: { label: () => translate('형광펜'), look: { dim: true }, Body: PenMenu },
} as const satisfies Record<RailPopover, unknown>

interface OpenPopover extends Required<Anchor> {
  readonly what: RailPopover
}

/** A press in a rail that only peeks keeps it out for this long. */
const PRESS_KEEPS_S = 2.4

/**
 * Draws the handle when the rail is folded and not peeking, and the full rail in all other cases.
 * The peek object gets told of hovers, presses and open popovers and answers through setPeeking.
 */
export const TabletRail = memo(function TabletRail({ plan }: { plan: ShownPlan }) {
  const { screen, rail, side, collapsed } = plan
  const { x, y, maxHeight, keyboard, handleAt } = railPlace(screen, rail, side, useDevice(keyboardTopOf))
  const [open, setOpen] = useState<OpenPopover | null>(null)
  const [peeking, setPeeking] = useState(false)
  // The initializer runs once for each mount, so the effects and handlers below all talk to the
  // same peek.
  const [peek] = useState(() => createPeek(viewClock, setPeeking))
  const editsDDay = useOverlay(({ dday }) => dday?.anchor !== undefined)
  useEffect(() => peek.setPinned(!collapsed), [peek, collapsed])
  // Popovers are rendered only next to the full rail, so a return to the handle would take them
  // away. An open one, or a D-day editor anchored to a button, is therefore reported as a hold.
  useEffect(() => peek.hold('popover', open !== null || editsDDay), [peek, open, editsDDay])
  useEffect(() => peek.stop, [peek])

  // What points at a button must not stay when the button has gone elsewhere.
  const form = [side, collapsed, rail.mode, rail.compact].join()
  // The effect itself does nothing; the work is in its cleanup, which runs when the form changes
  // and on unmount but not after the first render. The overlay store is read at that moment,
  // because a value from the render could be out of date.
  useLayoutEffect(
    () => () => {
      setOpen(null)
      if (overlayStore.getState().dday?.anchor) overlayStore.getState().close()
    },
    [form],
  )

  // The context value keeps its identity until rail, side or x changes, so opening a popover does
  // not make the rail's buttons render again through the context.
  const hold = useMemo((): RailHold => {
    const anchorAt = (button: Element): Required<Anchor> => {
      // Only top and height come from the button; left edge and width are those of the rail. A
      // button in the inner column thus opens its popover beside the whole rail and not over the
      // other column.
      const { top, height } = button.getBoundingClientRect()
      return { rect: { x, y: top, width: rail.width, height }, placement: side === 'left' ? 'right' : 'left' }
    }
    return { rail, side, anchorAt, open: (what, button) => setOpen({ what, ...anchorAt(button) }) }
  }, [rail, side, x])

  const edges = useScrollEdges('y')
  // This return has to stay below all hooks, since folding would otherwise change how many of them
  // run.
  if (collapsed && !peeking) return <RailHandle side={side} at={handleAt} onHover={peek.hoverHandle} />
  const clipped = maxHeight !== null
  return (
    <RailContext value={hold}>
      <div
        ref={edges}
        className={`tb-rail ${side} ${clipped ? 'clipped qm-scroll-y' : ''} ${peeking ? 'peek' : ''}`}
        role="toolbar"
        aria-label={translate('도구')}
        aria-orientation="vertical"
        style={{ left: x, top: y, width: rail.width, maxHeight: maxHeight ?? undefined, ...sizeVariables(rail) }}
        onPointerEnter={({ pointerType }) => peek.overCard(pointerType === 'mouse')}
        onPointerLeave={() => peek.overCard(false)}
        onPointerDown={() => peek.stay(PRESS_KEEPS_S)}
      >
        <RailPanel rail={rail} fills={!clipped && !keyboard} />
      </div>
      {open && <Popover {...open} onClose={() => setOpen(null)} />}
    </RailContext>
  )
})

/**
 * Turns the sizes into CSS variables, so that the stylesheet follows the same numbers as the
 * layout: an item of 40 becomes --rail-item: 40px.
 */
function sizeVariables({ compact }: RailLayout): CSSProperties {
  const sizes = railSizes(compact)
  const all = { ...sizes, 'item-out': railHitInset(sizes.item), 'pen-out': railHitInset(sizes.pen) }
  return Object.fromEntries(Object.entries(all).map(([name, px]) => [`--rail-${name}`, `${px}px`]))
}

/**
 * Single mode stacks everything in one column. Otherwise navigation and system share the first
 * column and the tools take the second, and the panel is stretched to rail.fill unless the rail is
 * clipped or the keyboard is up.
 */
function RailPanel({ rail, fills }: { rail: RailLayout; fills: boolean }) {
  if (rail.mode === 'single')
    return (
      <div className="touch-glass tb-panel">
        <RailNavigation />
        <span className="tb-divider" aria-hidden />
        <RailTools />
        <RailSystem />
      </div>
    )
  return (
    <div className="touch-glass tb-panel two" style={{ minHeight: fills ? (rail.fill ?? undefined) : undefined }}>
      <div className="tb-section">
        <RailNavigation />
        <RailSystem />
      </div>
      <span className="tb-rule" aria-hidden />
      <RailTools />
    </div>
  )
}

/**
 * The key mounts a new menu when one popover replaces another, so no state is carried over between
 * them.
 */
function Popover({ what, rect, placement, onClose }: OpenPopover & { onClose: () => void }) {
  const { label, look, Body } = popovers[what]
  return (
    <ToolMenu key={what} anchor={rect} placement={placement} label={label()} {...look} onClose={onClose}>
      <Body />
    </ToolMenu>
  )
}

function ConceptPopover() {
  // Only a daily view has dated pages to offer; other views, or none, give undefined.
  const dated = useDeskSpreadView(({ view }) => (view?.kind === 'daily' ? view.dated : undefined))
  // Drops pages without a day and names each day once: a, null, a, b becomes a, b. With undefined
  // the set is empty and so is the list.
  return <DayColourPicker root="tb-concepts" days={[...new Set(dated?.filter((day) => day !== null))]} />
}
