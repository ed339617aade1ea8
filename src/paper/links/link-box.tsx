// The links kept on a day, as cards below its tasks.

import { type CSSProperties, type DragEvent, memo, type MouseEvent, useEffect, useMemo, useRef, useState } from 'react'
import { type DayLink, dayLinks, LINK_LIMITS, storedDayLinks } from '../../core/links/day-links.ts'
import { hostOf, normaliseDayLink } from '../../core/links/links.ts'
import { linkText } from '../../core/links/texts.ts'
import { DailyPageGeometry as P } from '../../core/daily/layout.ts'
import { rectXYWH, type Rect } from '../../core/base/rect.ts'
import { extRecord } from '../../core/records/ext-bag.ts'
import type { DayKey } from '../../core/records/types.ts'
import type { TaskFace } from '../../core/tasks/rows.ts'
import { translate } from '../../core/texts/translate.ts'
import { usePlanner, usePlannerStore } from '../../store/planner-store.ts'
import { beforeFirstNeed } from '../../ui/after-start.ts'
import { copyText } from '../../ui/input/copying.ts'
import { isEditableTarget } from '../../ui/input/focus.ts'
import { BEGINS_WRITING } from '../../ui/input/press.ts'
import { PopupMenu } from '../../ui/overlays/late.ts'
import type { MenuItem } from '../../ui/overlays/menus.tsx'
import { linkEditKey } from '../../store/edit-keys.ts'
import { beginEdit, endEdit, endEditForForm, useEditKey } from '../../ui/state/editing.ts'
import { setPlace } from '../fields/reading-order.ts'
import { usePaperView } from '../frame/page-context.ts'
import { rectStyle } from '../frame/page-drawing.tsx'
import { caretUnderPress } from '../fields/caret-under-press.ts'
import { EmptyFace, LinkFace, NoteFace } from './link-card.tsx'
import { useLinkPreviews } from './link-previews.ts'
import { droppedLink, openDayLink, readClipboardText } from './transfer.ts'
import './links.css'

/**
 * Loaded by a dynamic import, so a press can come before the editor is there; `write` provides for
 * that.
 */
const LinkEditor = beforeFirstNeed(async () => (await import('./link-editor.tsx')).LinkEditor)

const gap = 18

/** The places of the cards, side by side. A day may hold more than its page takes, from two writers or another look of the page. */
export function linkSlotRects(face: TaskFace, links: readonly DayLink[]): readonly Rect[] {
  // Links beyond the limit make the cards narrower, so that none is left without a place. With
  // four cards, three gaps of 18 take 54 off the width before it is divided.
  const count = Math.max(LINK_LIMITS[face], links.length)
  const right = face === 'daily' ? P.leftEnd : P.timeRight
  const width = (right - P.left - gap * (count - 1)) / count
  const [top, bottom] = [P.memoTop + 18, P.gridBottom - 16]
  return Array.from({ length: count }, (_, slot) => rectXYWH(P.left + slot * (width + gap), top, width, bottom - top))
}

interface DayLinkBoxProps {
  readonly day: DayKey
  readonly face: TaskFace
  readonly interactive: boolean
}

/**
 * Which card is being written follows from the shared edit key, not from state of its own, so an
 * edit begun elsewhere for this day opens here too. Texts that are saved, added or cleared here go
 * through `save`; only `writeNext` has the planner store its drafts directly.
 */
export const DayLinkBox = memo(function DayLinkBox({ day, face, interactive }: DayLinkBoxProps) {
  const planner = usePlanner()
  const still = usePaperView().mode !== 'live'
  const live = interactive && !still
  // While this is null nothing is saved: both the effect below and `save` check it first.
  const book = usePlannerStore(({ dataOf }) => dataOf)
  const links = useDayLinks(day, face)
  useEffect(() => {
    // Runs on mount and again when the book, the day, the face or `live` changes, so the same day
    // can come by here repeatedly.
    if (live && book !== null) planner.takeMemosAsLinks(book, day, face)
  }, [planner, live, book, day, face])

  const box = useRef<HTMLDivElement>(null)
  const [hovered, setHovered] = useState<number | null>(null)
  // The slot written last, until the animation of its card has ended. Clearing a card does not set
  // it.
  const [fresh, setFresh] = useState<number | null>(null)
  // The slot is kept, not the link: the menu closes by itself once that slot holds nothing.
  const [menu, setMenu] = useState<{ x: number; y: number; slot: number } | null>(null)
  const editKey = useEditKey()
  // Null on a page that is not live, even if the edit key names this day, so a still copy of the
  // page does not open a second editor.
  const editing = live ? linkSlotOf(editKey, day) : null
  useLinkPreviews(day, links, live, editing)

  // Links fill the slots from the front without holes, so their count is the first free slot. Null
  // when the day is full or over its limit.
  const addSlot = links.length < LINK_LIMITS[face] ? links.length : null
  const save = (slot: number, text: string, was?: string) => {
    // An empty text still reaches the planner, which is how a card is cleared; it just does not
    // count as fresh.
    if (book !== null && planner.setDayLink(book, day, face, slot, text, was) && text.trim()) setFresh(slot)
  }
  const add = (text: string) => {
    if (text.trim() && addSlot !== null) save(addSlot, text)
  }
  const write = (slot: number, caret?: number) => {
    // Words that arrive through the callback are appended to what the slot held at the press:
    // "call " followed by "home" is saved as "call home".
    const before = links[slot]?.u ?? ''
    // Right after a start the editor is still on its way, and the next press may come first.
    endEditForForm((words) => save(slot, before + words))
    beginEdit(linkEditKey(day, slot), 'press', caret)
  }
  /** What is written in the card before it counts from now on. As long as that is empty, it is the next free one itself. */
  const writeNext = () => {
    // The drafts have to be stored before the count is taken, or the card in hand would be missing
    // from it. The count comes from the planner's state because `links` still belongs to the last
    // render.
    planner.writeDrafts()
    const next = storedDayLinks(planner.getState().data, day)?.length ?? 0
    // With slot 1 being written, a stored text makes the count 2 and slot 2 opens. If it was left
    // empty the count stays 1, which is the slot already open.
    if (next !== editing) write(next)
  }
  const press = (slot: number, caret?: number) => {
    const link = links[slot]
    // Empty places and notes open for writing. Text that can be read as an address is followed
    // instead, and is changed through the menu.
    if (!link || normaliseDayLink(link.u) === null) return write(slot, caret)
    endEdit()
    openDayLink(link.u)
  }
  // Without the null check a full box with no pointer over it would match, as `hovered` and
  // `addSlot` are then both null.
  usePasteUnderPointer(live && editing === null && hovered !== null && hovered === addSlot, box, add)

  /** From a card that holds something by now: whoever writes on and finds the next place empty goes on there. */
  const goTo = (slot: number) => {
    if (slot >= links.length && slot < LINK_LIMITS[face]) return beginEdit(linkEditKey(day, slot), 'key')
    // Waits a frame, since the card may still have to take the place of its editor before it can
    // be found. A step before the first card or past the last finds nothing, and the focus stays
    // where it is.
    requestAnimationFrame(() => box.current?.querySelector<HTMLElement>(`[data-link-card="${slot}"]`)?.focus())
  }

  return (
    <div ref={box} data-links={day} onPointerLeave={() => setHovered(null)}>
      {linkSlotRects(face, links).map((rect, slot) => {
        const link = links[slot]
        // Filled cards and the first free place take part. Empty places behind that one do not,
        // which keeps the links free of holes.
        const active = link !== undefined || slot === addSlot
        if (slot === editing && active)
          return (
            <div key={slot} style={rectStyle(rect)}>
              <LinkEditor
                key={`${book} ${day}`}
                editKey={linkEditKey(day, slot)}
                text={link?.u ?? ''}
                size={rect}
                isStored={(text) => links.some(({ u }) => u === text.trim())}
                onSave={(text, was) => save(slot, text, was)}
                onStep={(step) => goTo(slot + step)}
              />
            </div>
          )
        return (
          <Card
            key={slot}
            slot={slot}
            link={link}
            rect={rect}
            state={active ? (live ? 'live' : 'still') : editing === addSlot ? 'next' : 'resting'}
            inviting={active && !still}
            fresh={fresh === slot}
            hovered={hovered === slot}
            onHover={() => setHovered(slot)}
            onArrived={() => setFresh(null)}
            onPress={(caret) => (active ? press(slot, caret) : writeNext())}
            onReach={(isNew) => goTo(isNew && addSlot !== null ? addSlot : slot)}
            onClear={() => save(slot, '')}
            onText={(text) => (link ? save(slot, text) : active && add(text))}
            onMenu={({ clientX: x, clientY: y }) =>
              link ? setMenu({ x, y, slot }) : active ? write(slot) : writeNext()
            }
          />
        )
      })}
      {menu && links[menu.slot] && (
        <PopupMenu
          x={menu.x}
          y={menu.y}
          onClose={() => setMenu(null)}
          items={menuOf(links[menu.slot]!, {
            write: () => write(menu.slot),
            clear: () => save(menu.slot, ''),
          })}
        />
      )}
    </div>
  )
})

/** The same list as long as nothing of it was written. */
function useDayLinks(day: DayKey, face: TaskFace): readonly DayLink[] {
  const stored = usePlannerStore(({ data }) => extRecord(data, 'links', day))
  const memos = usePlannerStore((planner) => planner.day(day).memos)
  const memoTags = usePlannerStore((planner) => planner.day(day).memoTags)
  // Hands over a bag with this one day in it, so the result depends on nothing but the values
  // listed below. Other changes in the planner do not build a new list, which would draw the cards
  // again.
  return useMemo(
    () => dayLinks({ ext: stored ? { links: { [day]: stored } } : {} }, day, { memos, memoTags }, face),
    [stored, memos, memoTags, day, face],
  )
}

function linkSlotOf(key: string | null, day: DayKey): number | null {
  // Made without a slot, the key is the common start of this day's keys, and what follows it is
  // the slot number. Keys of other things lack that start and give null.
  const start = linkEditKey(day, '')
  return key?.startsWith(start) ? Number(key.slice(start.length)) : null
}

function menuOf({ u }: DayLink, actions: { write: () => void; clear: () => void }): MenuItem[] {
  // Null marks a note: it gets no entry for opening, and copying takes its text as written. For a
  // link the normalised address is copied, which may differ from what was typed.
  const address = normaliseDayLink(u)
  return [
    ...(address === null ? [] : [{ label: translate('열기'), onSelect: () => openDayLink(u) }]),
    { label: translate('고치기'), onSelect: actions.write },
    {
      label: address === null ? translate('복사') : linkText('copyLink'),
      onSelect: () => void copyText(address ?? u),
    },
    { kind: 'separator' },
    { label: translate('지우기'), danger: true, onSelect: actions.clear },
  ]
}

interface CardProps {
  readonly slot: number
  readonly link: DayLink | undefined
  readonly rect: Rect
  /** Places behind the next free one rest until it is filled. While that is being written, whoever presses them goes on there. */
  readonly state: 'live' | 'still' | 'next' | 'resting'
  /** An empty place says what belongs there. */
  readonly inviting: boolean
  readonly fresh: boolean
  readonly hovered: boolean
  readonly onHover: () => void
  readonly onArrived: () => void
  /** On which of its letters; undefined by key. */
  readonly onPress: (caret?: number) => void
  /** By Tab, after Enter in the card before it. Behind a press on the head of the links a new one is meant. */
  readonly onReach: (isNew?: boolean) => void
  readonly onClear: () => void
  readonly onText: (text: string) => void
  readonly onMenu: (event: MouseEvent) => void
}

/**
 * Chooses the face by content: empty, note or link. The callbacks are gathered in `on`, and
 * `state` decides whether they are attached at all.
 */
function Card({ slot, link, rect, state, inviting, fresh, hovered, ...on }: CardProps) {
  const address = link ? normaliseDayLink(link.u) : null
  const face = !link ? (
    <EmptyFace active={inviting} hovered={hovered} />
  ) : address === null ? (
    <NoteFace text={link.u} size={rect} />
  ) : (
    <LinkFace link={link} size={rect} />
  )
  const place: CSSProperties = {
    ...rectStyle(rect),
    ...((state === 'resting' || state === 'next') && { opacity: 0.55 }),
  }
  // These two get no role, tab stop or handlers, and presses pass through them. A place in state
  // `next` is just as pale but goes on to the part below, so it can be pressed.
  if (state === 'still' || state === 'resting') return <div style={{ ...place, pointerEvents: 'none' }}>{face}</div>
  return (
    <div
      className="ln-slot"
      data-fresh={fresh || undefined}
      style={place}
      onPointerEnter={on.onHover}
      onAnimationEnd={({ target, currentTarget }) => target === currentTarget && on.onArrived()}
    >
      <div
        ref={(card) => void (card && setPlace(card, { open: (_, isNew) => on.onReach(isNew) }))}
        role={address === null ? 'button' : 'link'}
        tabIndex={0}
        className="ln-card"
        data-link-card={slot}
        {...(address === null && BEGINS_WRITING)}
        aria-label={!link ? linkText('addLabel') : address === null ? link.u : cardLabel(link, address)}
        title={address ?? undefined}
        onClick={(event) =>
          on.onPress(link && event.detail > 0 ? caretUnderPress(event, event.currentTarget, link.u) : undefined)
        }
        onContextMenu={(event) => {
          // Keeps the browser's own menu from opening over the card's.
          event.preventDefault()
          event.stopPropagation()
          on.onMenu(event)
        }}
        onKeyDown={(event) => {
          // On an empty card Delete and Backspace have nothing to clear and are left to whoever
          // else listens.
          const clears = link && (event.key === 'Delete' || event.key === 'Backspace')
          if (!clears && event.key !== 'Enter' && event.key !== ' ') return
          // A div does not turn Enter or the space bar into a click, so both are handled here; the
          // space bar would otherwise scroll the page.
          event.preventDefault()
          event.stopPropagation()
          if (clears) on.onClear()
          else on.onPress()
        }}
        onPaste={(event) => {
          // A filled card ignores a paste, so its text is not replaced by accident. A drop does
          // replace it.
          if (link) return
          event.preventDefault()
          on.onText(event.clipboardData.getData('text/plain').trim())
        }}
        onDragOver={(event) => {
          // Without this the browser would not accept a drop here.
          event.preventDefault()
          event.dataTransfer.dropEffect = 'link'
        }}
        onDrop={(event: DragEvent) => {
          // The browser could otherwise leave the planner for the dropped address.
          event.preventDefault()
          event.stopPropagation()
          const text = droppedLink(event.dataTransfer)
          if (text) on.onText(text)
        }}
      >
        {face}
      </div>
      {link && (
        <button type="button" className="ln-clear" tabIndex={-1} aria-label={translate('지우기')} onClick={on.onClear}>
          ✕
        </button>
      )}
    </div>
  )
}

const cardLabel = (link: DayLink, address: string) => linkText('card', { title: link.t ?? hostOf(address) })

/** Ctrl+V over an empty card, without a press first. */
function usePasteUnderPointer(on: boolean, box: { current: HTMLElement | null }, add: (text: string) => void): void {
  // `add` is a new function on each render. Through the ref the listener can stay registered and
  // still reach the current one, also when the clipboard answers some renders later.
  const latest = useRef(add)
  useEffect(() => void (latest.current = add))
  useEffect(() => {
    if (!on) return
    const paste = (event: KeyboardEvent) => {
      // Shift is not ruled out, and the lower case lets "V" count as well.
      const asked = (event.ctrlKey || event.metaKey) && !event.altKey && event.key.toLowerCase() === 'v'
      // Text fields keep their own paste, and so does a focused card in this box, which would
      // otherwise receive the text twice.
      if (!asked || isEditableTarget(event.target) || box.current?.contains(document.activeElement)) return
      event.preventDefault()
      event.stopPropagation()
      void readClipboardText().then((text) => latest.current(text.trim()))
    }
    // Listens in the capture phase, ahead of handlers on the elements below. Removal has to name
    // the same phase, or the listener would stay.
    addEventListener('keydown', paste, true)
    return () => removeEventListener('keydown', paste, true)
  }, [on, box])
}
