// The memo board: the pinned pads, those of today, and a fresh sheet that becomes a pad with its first letter.
import { type KeyboardEvent as ReactKeyboardEvent, useEffect, useLayoutEffect, useRef, useState } from 'react'
import { useStore } from 'zustand'
import { getBridge } from '../../bridge/current.ts'
import type { DeskPadsService } from '../../bridge/members/deskpads.ts'
import type { BoardEntry } from '../../core/pads/desk/lists.ts'
import type { BoardPush } from '../../core/pads/desk/records.ts'
import { paperPadText } from '../../core/pads/paper-texts.ts'
import { quickMemoText } from '../../core/pads/shortcut/texts.ts'
import { sideText } from '../../core/pads/side-texts.ts'
import { padText } from '../../core/pads/texts.ts'
import { applyBookHandFont } from '../../paper/text/hand-font-loader.ts'
import { KitButton } from '../../ui/controls/buttons.tsx'
import { isComposing } from '../../ui/input/composition.ts'
import { useLatest } from '../../ui/overlays/floating.tsx'
import { writeIn, writing } from '../../ui/state/editing.ts'
import { pause, waitUntil } from '../../ui/state/waiting.ts'
import { combinationOf, undoWayOf } from '../keys/key-rules.ts'
import { HostQuestions, startHostDrawings } from '../shell/host-questions.tsx'
import { MemoBoardCard, PinButton, writeOn } from './board-card.tsx'
import { createBoardEdits } from './edits.ts'
import './board.css'

export type BoardHost = Pick<DeskPadsService, 'boardAct' | 'onBoard'>

/** The keys that close the board end a syllable by themselves. One that the page has ended first would be handed over a second time. */
const OWN_END_MS = 150
/** Closing waits so long for an input method to hand over its syllable. */
const MOST_MS = 500

export function MemoBoardView() {
  useEffect(() => {
    document.documentElement.style.background = 'transparent'
    return startHostDrawings()
  }, [])
  return (
    <>
      <MemoBoard host={getBridge().deskpads!} />
      <HostQuestions />
    </>
  )
}

export function MemoBoard({ host }: { readonly host: BoardHost }) {
  const [board] = useState(() => createBoardEdits((act) => host.boardAct(act)))
  const { edits, sheet } = useStore(board.store)
  // Empty until the first push, so model is undefined and nothing is drawn till then.
  const [{ model, opening }, setShown] = useState<Partial<BoardPush>>({})
  const sheetField = useRef<HTMLTextAreaElement>(null)
  // The pad of the field that had the focus last. Blur doesn't clear it, because a click on the
  // reveal button takes the focus before reveal reads it.
  const focused = useRef<string | null>(null)

  const close = useLatest(async () => {
    if (writing.composing) await pause(OWN_END_MS)
    // Leaving the field runs its onBlur, which finishes the pad. This has to come before
    // board.close().
    if (document.activeElement instanceof HTMLElement) document.activeElement.blur()
    await waitUntil(() => !writing.composing, MOST_MS)
    // The edits send through the same host, so they are closed before 'closed' goes out.
    board.close()
    host.boardAct({ t: 'closed' })
  })

  useEffect(() => {
    const stop = host.onBoard((push) => {
      // A push without content is the host's request to close.
      if (!push) return void close.current()
      if (push.opening) board.close(push.opening.pad)
      board.follow(push.model)
      void applyBookHandFont(push.hand)
      // Merged, so that a push without an opening keeps the former object and the effect that
      // focuses the sheet doesn't run again.
      setShown((before) => ({ ...before, ...push }))
    })
    const onKey = (event: KeyboardEvent) => {
      // Keys that a field has used, such as Ctrl+Enter or Tab, arrive here already prevented.
      // During a composition Escape belongs to the input method, and under a dialog or menu the
      // keys belong to that.
      if (event.defaultPrevented || isComposing(event) || document.querySelector('[aria-modal], [role="menu"]')) return
      const way = undoWayOf(event)
      if (way) host.boardAct({ t: 'undo', redo: way === 'redo' })
      else if (event.key === 'Escape') void close.current()
      else if (combinationOf(event) === 'Ctrl+KeyN') {
        board.freshSheet()
        sheetField.current?.focus()
      } else return
      event.preventDefault()
    }
    addEventListener('keydown', onKey)
    // Sent after subscribing, so that a push in answer to it finds its listener.
    host.boardAct({ t: 'ready' })
    return () => {
      stop()
      removeEventListener('keydown', onKey)
    }
  }, [host, board, close])
  useLayoutEffect(() => {
    if (!opening) return
    sheetField.current?.focus()
    host.boardAct({ t: 'opened' })
  }, [host, opening])
  // Nothing of the pad that it was is written there any more: undo takes back what became of that.
  useLayoutEffect(() => {
    const { current: field } = sheetField
    if (sheet === null && field && field === document.activeElement) writeIn(field, '')
  }, [sheet])
  // Stands below the hooks, since React needs the same hooks in each drawing.
  if (!model) return null

  // An edit wins over the host's model: with 'Milk' typed and 'Mil' in the last push, 'Milk'
  // stays. An emptied pad stays empty too, because ?? passes over null and undefined but not over
  // an empty text.
  const textOf = (id: string | null) =>
    edits[id ?? '']?.text ?? [...model.pinned, ...model.day].find((pad) => pad.id === id)?.text ?? ''
  // The id is null for a fresh sheet that isn't a pad yet. Then blur finishes nothing and
  // Ctrl+Enter is ignored.
  const fieldOf = (id: string | null) => ({
    value: textOf(id),
    onFocus: () => void (focused.current = id),
    onBlur: () => void (id !== null && board.finish(id)),
    onKeyDown(event: ReactKeyboardEvent) {
      if (event.key !== 'Enter' || !(event.ctrlKey || event.metaKey) || isComposing(event) || id === null) return
      event.preventDefault()
      // The edit is ended before 'toTasks' is sent for the same pad.
      if (id === sheet) board.freshSheet()
      else board.finish(id)
      host.boardAct({ t: 'toTasks', id })
    },
  })
  // The pad that the fresh sheet has become stays in the sheet's field, so it is left out here and
  // doesn't show twice.
  const cardsOf = (pads: readonly BoardEntry[]) =>
    pads
      .filter(({ id }) => id !== sheet)
      .map((pad) => (
        <MemoBoardCard
          key={pad.id}
          look={pad.look}
          aria-label={paperPadText('field')}
          onGlue={<PinButton pad={pad} onPress={() => host.boardAct({ t: 'pin', id: pad.id })} />}
          onChange={(event) => board.type(pad.id, event.target.value)}
          {...fieldOf(pad.id)}
        />
      ))
  // While the sheet has the focus, its present id counts and not the remembered one: after Ctrl+N
  // the field may keep its focus without a new onFocus, and focused would still name the earlier
  // pad.
  const reveal = () =>
    host.boardAct({
      t: 'reveal',
      id: document.activeElement === sheetField.current ? sheet : (focused.current ?? sheet),
    })

  return (
    <div className="db-board" role="dialog" aria-label={padText('board.title', { planner: model.planner })}>
      <header>
        <h1>
          {quickMemoText('board')}
          <small>{model.planner}</small>
        </h1>
        <KitButton kind="icon" icon="arrowUpRight" title={padText('board.inPlanner')} onClick={reveal} />
        <KitButton kind="icon" icon="xmark" title={padText('close')} onClick={() => void close.current()} />
      </header>
      <div className="db-list" onKeyDown={followTab}>
        {model.pinned.length > 0 && <h2>{sideText('list.top')}</h2>}
        {cardsOf(model.pinned)}
        <h2>{model.todayHead}</h2>
        <MemoBoardCard
          ref={sheetField}
          className="fresh"
          look={opening?.look ?? null}
          aria-label={quickMemoText('newPad')}
          placeholder={quickMemoText('newPad')}
          disabled={model.book !== 'ready'}
          onChange={(event) => board.typeOnSheet(event.target.value)}
          {...fieldOf(sheet)}
        />
        {cardsOf(model.day)}
      </div>
      <footer>
        <span>{padText('board.keys.win')}</span>
        <button type="button" onClick={() => host.boardAct({ t: 'allPads' })}>
          {padText('allPads')}
        </button>
      </footer>
    </div>
  )
}

/** Tab leads from pad to pad. The pins come before all of them. */
function followTab(event: ReactKeyboardEvent<HTMLElement>): void {
  const { key, shiftKey, target, currentTarget: list } = event
  if (key !== 'Tab') return
  // Buttons first, then the enabled fields. With two pins and three fields, the pins are 0 and 1
  // and the fields 2 to 4, so Tab from field 2 goes to 3 and passes over the pin between them.
  const places = ['button', 'textarea:enabled'].flatMap((kind) => [...list.querySelectorAll<HTMLElement>(kind)])
  const next = places[places.indexOf(target as HTMLElement) + (shiftKey ? -1 : 1)]
  // Past either end, as with Tab from 4 or Shift+Tab from 0, the browser moves the focus itself,
  // so the list doesn't hold it.
  if (!next) return
  event.preventDefault()
  if (next instanceof HTMLTextAreaElement) writeOn(next)
  else next.focus()
}
