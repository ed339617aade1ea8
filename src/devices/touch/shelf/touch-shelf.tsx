// The shelf of phone and tablet: panes of glass over the desk, with the planners and the card of the picked one.
import { type CSSProperties, type ReactNode, useCallback, useEffect, useMemo, useState } from 'react'
import { deskTiltUi, useDeskTiltUi } from '../../../book/desk/tilt-ui.ts'
import { ShelfEditor } from '../../../book/shelf/editing.tsx'
import { pickerKey } from '../../../book/shelf/planner-picker.ts'
import type { Rect } from '../../../core/base/rect.ts'
import { shelfText } from '../../../core/shelf/texts.ts'
import { shelfLayoutTouch } from '../../../core/shelf/touch-layout.ts'
import { translate } from '../../../core/texts/translate.ts'
import { rectStyle } from '../../../paper/frame/page-drawing.tsx'
import { plannerStore, usePlannerStore } from '../../../store/planner-store.ts'
import { lockedNow } from '../../../store/shared/lock.ts'
import { Icon } from '../../../ui/icons/icon.tsx'
import { isComposing } from '../../../ui/input/composition.ts'
import { isOverlayOpen } from '../../../ui/input/focus.ts'
import { hapticFeedback } from '../../../ui/input/haptics.ts'
import { openComposerCreate } from '../../../ui/state/composer.ts'
import { openSettingsFor, useSyncStatus } from '../../../ui/state/sync-status.ts'
import { openShelfBookMenu, pickShelfBook, type ShelfTilt, type SolidShelf } from './actions.ts'
import { SyncDot, TouchBookCard } from './card.tsx'
import { TouchShelfRows } from './rows.tsx'
import '../look.css'
import './shelf.css'

export interface TouchShelfProps {
  readonly tilt: ShelfTilt
  readonly solid?: SolidShelf
}

/**
 * Renders nothing until the tilt is on and has a form, so `Glass`, its key listener and the id of
 * the edited planner last only as long as both hold.
 */
export function TouchShelf(props: TouchShelfProps) {
  return useDeskTiltUi(({ on, form }) => on && form !== null) && <Glass {...props} />
}

function Glass({ tilt, solid }: TouchShelfProps) {
  const { books, activeID } = usePlannerStore((planner) => planner.library)
  const selected = useDeskTiltUi((ui) => ui.selected)
  const cardOpen = useDeskTiltUi((ui) => ui.cardOpen)
  const dark = useDeskTiltUi((ui) => ui.dark)
  const view = useDeskTiltUi((ui) => ui.view)
  const insets = useDeskTiltUi((ui) => ui.insets)
  const paperTop = useDeskTiltUi((ui) => ui.paperTop)
  const count = books.length
  // Takes the number of planners, not the list, so renaming one does not work the layout out anew,
  // while adding or removing one does.
  const layout = useMemo(
    () => shelfLayoutTouch({ view, insets, books: count, cardOpen, paperTop }),
    [view, insets, count, cardOpen, paperTop],
  )
  // An id, not the planner itself: the editor gets the current record on each render, and goes
  // when that planner leaves the library.
  const [editedId, edit] = useState<string | null>(null)
  // React detaches and attaches a ref again whenever its function changes. An arrow made in each
  // render would rebind the glass each time.
  const bind = useCallback((element: HTMLElement | null) => tilt.bindGlass(element), [tilt])
  useEffect(() => watchShelfKeys(tilt), [tilt])

  // The picked planner, else the open one, else the first. If the picked 'c' is gone from the
  // library and 'a' is open, 'a' is shown. Only an empty library leaves this undefined, and then
  // there is no card.
  const shown = books.find(({ id }) => id === selected) ?? books.find(({ id }) => id === activeID) ?? books[0]
  const edited = books.find(({ id }) => id === editedId)
  const { panel, shelf, card, pad, header, radius, cardShown } = layout
  // With a panel, one pane holds both the rows and the card. Without one, the shelf is a pane of
  // its own and the card gets a second.
  const pane = panel ?? shelf
  // The layout measures from the glass, but what lies in a pane is placed from the pane's corner.
  // A card at x 320 in a pane at x 20 goes to x 300; its size stays.
  const within = (rect: Rect): Rect => ({ ...rect, x: rect.x - pane.x, y: rect.y - pane.y })
  // The room for the rows where there is no panel. A pane of 300 by 400 with pad 16 and header 40
  // leaves 268 by 328, starting at 16, 56.
  const inner = { x: pad, y: pad + header, width: pane.width - 2 * pad, height: pane.height - 2 * pad - header }

  function pick(id: string): void {
    hapticFeedback.tap()
    // Only a tap on the open planner, while it is the one shown and its card is in view, goes on
    // to `pickShelfBook`. With 'a' open, a tap on 'b' selects it, and so does a second tap, as 'b'
    // is still not the open one.
    if (id === shown?.id && id === activeID && cardShown) pickShelfBook(tilt, id)
    else tilt.select(id, true)
  }
  // The key gives each planner a fresh card, so nothing kept inside the card of one carries over
  // to the next.
  const bookCard = shown && (
    <TouchBookCard
      key={shown.id}
      entry={shown}
      books={books}
      open={shown.id === activeID}
      layout={layout}
      tilt={tilt}
      onEdit={() => edit(shown.id)}
    />
  )
  return (
    <>
      <div ref={bind} className="fw-glass" data-cls={layout.cls} data-dark={dark || undefined}>
        <ShelfPane rect={pane} radius={radius} label={shelfText('a11y.shelf', { n: count })}>
          <TouchShelfHead count={count} style={{ left: pad, right: pad, top: pad - 4, height: header }} />
          <TouchShelfRows
            rect={panel ? within(shelf) : inner}
            layout={layout}
            books={books}
            openId={activeID}
            pickedId={shown?.id}
            solid={solid}
            onPick={pick}
            onMenu={(id, at) => void openShelfBookMenu(tilt, id, at, () => edit(id))}
          />
          {panel && (
            <div className="fw-card-backing" style={rectStyle(within(card))}>
              {bookCard}
            </div>
          )}
        </ShelfPane>
        {!panel && (
          <ShelfPane rect={card} radius={radius} className="fw-card-pane" shown={cardShown}>
            {bookCard}
          </ShelfPane>
        )}
      </div>
      {edited && <ShelfEditor book={edited} hold={(ms) => tilt.holdNav(ms)} onClose={() => edit(null)} />}
    </>
  )
}

interface ShelfPaneProps {
  readonly rect: Rect
  readonly radius: number
  readonly className?: string
  /**
   * Left out, the pane stays in reach. Only an explicit false makes it `inert`, which keeps focus
   * and taps off a hidden card that is still mounted.
   */
  readonly shown?: boolean
  readonly label?: string
  readonly children: ReactNode
}

function ShelfPane({ rect, radius, className = '', shown, label, children }: ShelfPaneProps) {
  return (
    <section
      className={`fw-pane ${className}`}
      data-shown={shown}
      inert={shown === false}
      aria-label={label}
      style={{ ...rectStyle(rect), '--fw-r': `${radius}px` } as CSSProperties}
    >
      <PaneBlur pane={rect} />
      {children}
    </section>
  )
}

/** A picture that was blurred once: a live blur would be worked out anew in every frame of the tilt. */
function PaneBlur({ pane }: { pane: Rect }) {
  const url = useDeskTiltUi(({ blurUrl }) => blurUrl)
  const view = useDeskTiltUi((ui) => ui.view)
  // The picture has the size of the whole view and is shifted back by the pane's corner, so each
  // pane shows just the part that lies behind it: a pane at 24, 100 puts it at -24, -100. Until
  // there is a picture, the frost stays empty.
  return (
    <div className="fw-frost">
      {url && <img alt="" src={url} style={rectStyle({ ...view, x: -pane.x, y: -pane.y })} />}
    </div>
  )
}

function TouchShelfHead({ count, style }: { count: number; style: CSSProperties }) {
  const status = useSyncStatus()
  const fwText = shelfText('shelf.settings')
  // An `aria-label` replaces what a button contains, so the sync state that the dot shows by its
  // tone has to be said here.
  const settings = status?.line
    ? translate('{fwText}, 동기화: {statusShort}', { fwText, statusShort: status.line })
    : fwText
  const create = shelfText('shelf.new')
  return (
    <header className="fw-head" style={style}>
      <h1 aria-label={shelfText('a11y.shelf', { n: count })}>{shelfText('shelf.title', { n: count })}</h1>
      <button type="button" className="qm-ui fw-icon" aria-label={settings} onClick={() => openSettingsFor(status)}>
        <Icon name="gear" font={16} />
        {status && <SyncDot tone={status.tone} />}
      </button>
      <button
        type="button"
        className="qm-ui fw-icon"
        aria-label={create}
        title={create}
        onClick={() => openComposerCreate()}
      >
        <Icon name="plus" font={15} weight="semibold" />
      </button>
    </header>
  )
}

/**
 * Listens in the capture phase, ahead of handlers on the elements themselves, and returns the
 * function that stops it, which the effect in `Glass` uses as its cleanup.
 */
function watchShelfKeys(tilt: ShelfTilt): () => void {
  function onKey(event: KeyboardEvent): void {
    // Read at each key press: the listener is set once per tilt, and values caught then would go
    // stale.
    const { ahead, selected } = deskTiltUi.getState()
    if (!ahead || event.defaultPrevented || isComposing(event) || isOverlayOpen() || lockedNow()) return
    if (event.ctrlKey || event.metaKey || event.altKey) return
    const button = event.target instanceof HTMLButtonElement ? event.target : null
    // Enter on a button without a book id, such as the gear or the plus, is left to press that
    // button.
    if (event.key === 'Enter' && button && !button.dataset.bookId) return
    const meant = pickerKey(event.key, plannerStore.getState().library.books, { picked: selected, perRow: 1 })
    // Must come before `preventDefault`, so that keys without a meaning here, and those that mean
    // 'close', reach other listeners untouched.
    if (!meant || meant === 'close') return
    event.preventDefault()
    event.stopImmediatePropagation()
    if (meant !== 'open') tilt.select(meant.pick, true)
    else if (selected) pickShelfBook(tilt, selected)
  }
  addEventListener('keydown', onKey, true)
  // The capture flag has to match the one given on adding, or the listener would stay.
  return () => removeEventListener('keydown', onKey, true)
}
