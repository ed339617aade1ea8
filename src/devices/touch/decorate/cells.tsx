// What the phone's panel and the tablet's menu are both made of: cells to peel from, and the thing that hangs from the finger.
import {
  type ComponentProps,
  createContext,
  type CSSProperties,
  type ReactNode,
  useContext,
  useEffect,
  useMemo,
  useSyncExternalStore,
} from 'react'
import { useStore } from 'zustand'
import { createStore } from 'zustand/vanilla'
import { CatalogStore } from '../../../core/art/catalog-store.ts'
import { padLookName } from '../../../core/art/look-facts.ts'
import { coverPhotoText } from '../../../core/cover/photo-texts.ts'
import { PAD_SIDE, PAD_SIZES, type PadSize } from '../../../core/pads/geometry.ts'
import { BASE_PAD_LOOKS } from '../../../core/pads/looks.ts'
import { MEMOBOX_TEXT } from '../../../core/pads/paper-texts.ts'
import { PAPER_PERCENT } from '../../../core/pads/placing.ts'
import { PAD_DEFAULTS } from '../../../core/pads/records.ts'
import { padText } from '../../../core/pads/texts.ts'
import { squareAround } from '../../../core/touch/pads/model.ts'
import { askCoverEditor } from '../../../paper/cover/open-editor.ts'
import { MEMO_BOX_SWATCH_STYLE, PadArt } from '../../../paper/pads/art/pad-art.tsx'
import { CarryGhost } from '../../../paper/pads/carry/carry-ghost.tsx'
import { coverFrontShown } from '../../../paper/pads/cover/placing.ts'
import { useDeskPadPrefs } from '../../../paper/pads/desk-prefs.ts'
import { stickerPlacement } from '../../../paper/pads/drawer/item-specs.ts'
import { padLanding, stickerLanding } from '../../../paper/pads/hit-test.ts'
import { stickerRefusedNotice } from '../../../paper/pads/notices.ts'
import { padPaperNow } from '../../../paper/pads/page-in-front.ts'
import { stickMemoBox } from '../../../paper/pads/sticking.ts'
import { useDayAccent } from '../../../paper/stickers/drawer-tab.tsx'
import { StickerBookContext, type StickerButtonProps, useBookHost } from '../../../paper/stickers/host.ts'
import { Segmented } from '../../../ui/controls/switches.tsx'
import { useScrollEdges } from '../../../ui/lists/scroll-edges.ts'
import { LAYERS } from '../../../ui/look/layers.ts'
import { showInfo } from '../../../ui/overlays/toast.ts'
import {
  type DecoThing,
  ghostStore,
  isPeeling,
  PAD_BELOW_FINGER,
  type PeelRules,
  pressAndPeel,
  showGhost,
  stopPeeling,
} from './peel.ts'
import './decorate.css'

/**
 * What a cell needs from the panel around it: what taps and drags do, whether it may be used now,
 * and how to get to the tab of pads.
 */
interface Peeling {
  readonly rules: PeelRules
  readonly disabled: boolean
  readonly showPads: () => void
}

/**
 * Empty outside of a PeelArea. The cells read it with an exclamation mark, so one that is rendered
 * elsewhere fails at once.
 */
const PeelContext = createContext<Peeling | null>(null)

/**
 * Sets up two contexts: one for the cells of this file, and one through which the shared sticker
 * book gets its buttons, so that stickers found there peel like the rest. The ghost is drawn here
 * too, once for the whole area.
 */
export function PeelArea({ children, ...peeling }: Peeling & { readonly children: ReactNode }) {
  const accent = useDayAccent()
  // Kept while the accent stays the same. A new object on each render would make every reader of
  // the sticker book's context render again.
  const host = useMemo(() => ({ accent, Cell: StickerButton, PadHit: PadLookButton }), [accent])
  useEffect(() => {
    // The first item is to be on the page in the very frame in which it is let go.
    void import('../../../paper/pads/layer/paper-items.tsx')
    // Else the sheet would be pulled down with the sticker, and the browser would take the next tap to end a fling.
    const keepFromSheet = (event: TouchEvent) => {
      // With nothing peeled the touch goes on untouched, so the lists in the panel still scroll.
      if (!isPeeling()) return
      event.stopPropagation()
      // Until a ghost hangs from the finger the browser keeps its own handling of the touch. A
      // move that belongs to a scroll already under way cannot be cancelled, hence the check.
      if (event.cancelable && ghostStore.getState().ghost) event.preventDefault()
    }
    // Browsers may take a touchmove listener on the window as passive, and preventDefault would
    // then do nothing; passive: false has to be said. Capture brings it ahead of the listeners
    // further down, which stopPropagation then keeps from hearing.
    addEventListener('touchmove', keepFromSheet, { capture: true, passive: false })
    return () => {
      // The listener is found again by its function and its capture flag, so both must match the
      // call above. A carry that is still going on ends with the area.
      removeEventListener('touchmove', keepFromSheet, true)
      stopPeeling()
    }
  }, [])
  return (
    <PeelContext value={peeling}>
      <StickerBookContext value={host}>{children}</StickerBookContext>
      <TouchDragGhost />
    </PeelContext>
  )
}

/**
 * A press starts a possible peel, and a plain click is the tap; both go to the same rules. The
 * rest of the props is spread last, so a caller that passes its own onClick or onPointerDown
 * replaces these. The class is taken out first and joined instead.
 */
function PeelCell({ thing, className, ...button }: ComponentProps<'button'> & { readonly thing: DecoThing }) {
  const { rules, disabled } = useContext(PeelContext)!
  return (
    <button
      type="button"
      className={`qm-ui ${className}`}
      data-once=""
      disabled={disabled}
      onPointerDown={({ nativeEvent }) => disabled || pressAndPeel(nativeEvent, thing, rules)}
      onContextMenu={(event) => event.preventDefault()}
      onClick={() => rules.tap(thing)}
      {...button}
    />
  )
}

function StickerButton({ k, s, finish, name, ...look }: StickerButtonProps) {
  const { accent } = useBookHost()
  const label = `${padText('sticker')}, ${name}`
  return <PeelCell thing={{ kind: 'deco', k, accent, s, finish }} aria-label={label} data-dec-sticker={k} {...look} />
}

/**
 * The pad is drawn as the small size and scaled to fit: if PAD_SIDE.s were 120, a side of 36 would
 * give k = 0.3.
 */
const LookArt = ({ look, side }: { look: string; side: number }) => (
  <span className="tp-look-art" style={{ width: side, height: side }}>
    <PadArt look={look} sz="s" k={side / PAD_SIDE.s} />
  </span>
)

/** A pad that the search has found leads to the tab that has it. */
function PadLookButton({ look, name }: { look: string; name: string }) {
  const { showPads } = useContext(PeelContext)!
  return (
    <span className="sb-loose">
      <button type="button" className="qm-ui tp-book-padhit" aria-label={name} data-dec-look={look} onClick={showPads}>
        <LookArt look={look} side={36} />
      </button>
      <em aria-hidden>{name}</em>
    </span>
  )
}

/**
 * The built-in looks come first, then those of the catalogue in its own order. The subscription
 * renders the list again when the catalogue changes. The array is new on each call, so it should
 * not serve as a dependency of an effect.
 */
export function usePadLooks(): readonly string[] {
  const listed = useSyncExternalStore(CatalogStore.subscribe, () => CatalogStore.getState().shelfPads)
  return [...BASE_PAD_LOOKS.map(({ id }) => id), ...listed]
}

interface PadLooksProps {
  readonly sz: PadSize
  /** Of a look's picture. */
  readonly side: number
  /** Absent where all lie below each other. */
  readonly row?: CSSProperties
}

/**
 * With a row the looks scroll sideways in the given grid, without one they follow the style sheet.
 * The checked look is the last one used, or the default before any was; a tap reaches it by way of
 * the rules and not by a change handler here.
 */
export function PadLooks({ sz, side, row }: PadLooksProps) {
  const current = useDeskPadPrefs(({ lastLook }) => lastLook ?? PAD_DEFAULTS.look)
  return (
    <div
      ref={useScrollEdges()}
      className={`tp-pad-looks ${row ? 'qm-scroll-x' : ''}`}
      role="radiogroup"
      aria-label={padText('menu.color')}
      style={row}
    >
      {usePadLooks().map((look) => (
        <PeelCell
          key={look}
          thing={{ kind: 'pad', look, sz }}
          role="radio"
          className="tp-look"
          aria-checked={look === current}
          data-dec-look={look}
        >
          <LookArt look={look} side={side} />
          <span>{padLookName(look)}</span>
        </PeelCell>
      ))}
    </div>
  )
}

/** Until one is chosen each form has a size of its own; the choice lasts as long as the window. */
const chosenSize = createStore<{ readonly sz: PadSize | null }>(() => ({ sz: null }))
/**
 * With 'm' as first the answer is 'm' until someone chooses; once 's' is chosen, each caller gets
 * 's', whatever its own first size is.
 */
export const usePadSize = (first: PadSize): PadSize => useStore(chosenSize, ({ sz }) => sz ?? first)

export const PadSizeChoice = ({ sz }: { sz: PadSize }) => (
  <Segmented
    label={padText('menu.size')}
    options={PAD_SIZES.map((size) => ({ id: size, title: padText(`size.${size}`) }))}
    value={sz}
    onChange={(size) => chosenSize.setState({ sz: size })}
  />
)

export function MemoBoxButton({ hint, disabled, onDone }: { hint?: boolean; disabled?: boolean; onDone: () => void }) {
  return (
    <button
      type="button"
      className="qm-ui tp-memobox"
      aria-label={`${MEMOBOX_TEXT('name')}, ${MEMOBOX_TEXT('hint')}`}
      title={MEMOBOX_TEXT('hint')}
      disabled={disabled}
      onClick={() => {
        // The panel is told to close first, and the page is looked up at the press, not at the
        // render, so a page turned in between is the one that counts. With no page to stick to, a
        // notice says so.
        onDone()
        const page = padPaperNow()
        if (page) stickMemoBox(page)
        else showInfo(MEMOBOX_TEXT('notHere'))
      }}
    >
      <i style={MEMO_BOX_SWATCH_STYLE} />
      <span>
        {MEMOBOX_TEXT('name')}
        {hint && <small> {MEMOBOX_TEXT('hint')}</small>}
      </span>
    </button>
  )
}

/** Leads elsewhere, once the panel is closed. */
export const LeadButton = ({ onDone, go, children }: { onDone: () => void; go: () => void; children: ReactNode }) => (
  <button
    type="button"
    className="qm-ui tp-lead"
    onClick={() => {
      onDone()
      go()
    }}
  >
    {children}
  </button>
)

export const CoverEditorLead = ({ onDone }: { onDone: () => void }) => (
  <LeadButton onDone={onDone} go={() => void askCoverEditor()}>
    {coverPhotoText('openEditor')} ›
  </LeadButton>
)

/**
 * A sticker needs a page or the front of the cover to land on. The same test comes before each
 * placement, so a tap with neither ends in a notice and sticks nothing.
 */
export function tapSticker({ k, accent, s, finish }: DecoThing & { kind: 'deco' }): void {
  if (padPaperNow() || coverFrontShown()) stickerPlacement(k, accent, s, finish).press()
  else stickerRefusedNotice()
}

/**
 * Draws whatever ghost the store holds. It subscribes on its own, so the moves of a finger render
 * this component and not the cells around it.
 */
function TouchDragGhost() {
  const ghost = useStore(ghostStore, (state) => state.ghost)
  if (!ghost) return null
  const { thing, centre, side, lean, verdict, leaving } = ghost
  const { x, y } = centre
  const isPad = thing.kind === 'pad'
  // Worked out afresh for each position of the ghost, from its centre and not from the finger. It
  // is shown further down only when the verdict is 'paper'; over the desk or a refused place there
  // is no landing mark.
  const landing = isPad ? padLanding(x, y, { sz: thing.sz, pr: PAPER_PERCENT }) : stickerLanding(x, y, thing.s)
  // A pad is handed on by the corner of the square around its centre, a sticker by the centre
  // itself. With a side of 80 and a centre at 200, 300, the pad goes in as 160, 260.
  const at = isPad ? squareAround(centre, side) : centre
  // The refusal mark goes away as soon as the ghost starts to leave. The ghost stays in the store
  // until onGone clears it, so that its leaving can be seen to the end.
  return (
    <CarryGhost
      art={thing}
      {...{ x: at.x, y: at.y, s: side, lean, leaving }}
      grab={{ x: 0, y: isPad ? -PAD_BELOW_FINGER * side : 0 }}
      landing={verdict === 'paper' ? landing : null}
      refuse={verdict === 'refused' && !leaving}
      peel="peelDrawer"
      z={LAYERS.question}
      onGone={() => showGhost(null)}
    />
  )
}
