// The planners that a task can be written into as well.
import { useCallback, useEffect, useId, useRef, useState } from 'react'
import { paletteColour } from '../../../core/page/colours.ts'
import type { DayKey } from '../../../core/records/types.ts'
import { sharedTaskText } from '../../../core/tasks/shared-texts.ts'
import { plannerLabel } from '../../../core/tasks/shared.ts'
import { taskDayLabel } from '../../../core/texts/dates.ts'
import { plannerPeriodLabel } from '../../../core/texts/planner-period.ts'
import { usePlannerStore } from '../../../store/planner-store.ts'
import { CutWords } from '../../../ui/controls/cut-words.tsx'
import { KitButton } from '../../../ui/controls/buttons.tsx'
import { Switch } from '../../../ui/controls/switches.tsx'
import { isEnterKey } from '../../../ui/input/composition.ts'
import { PopoverOrSheet } from '../../../ui/overlays/popovers.tsx'
import { isTouchForm } from '../../../ui/state/device.ts'
import { BookMiniature } from '../../cover/book-miniature.tsx'
import { SharedTaskAsk } from './delete-ask.tsx'
import { sharedTasks, type ShareTarget } from './running.ts'
import { closeShareRequests, useShareRequests } from './requests.ts'
import './share-list.css'

/**
 * Puts a task into the person's other planners or takes it out of them. What is asked for comes
 * from the shared requests, and a share request goes before a delete question. The list asks the
 * running engine which planners there are, keeps the person's checks apart from what is stored,
 * and hands over just the difference when Done or Enter is pressed; until then no planner is
 * written. The keys hold day and id, so a request for another task mounts a fresh list with none
 * of the earlier checks.
 */
export function ShareTaskHost() {
  const { share, ask } = useShareRequests((requests) => requests)
  if (share) return <ShareTaskList key={`${share.day} ${share.id}`} {...share} onClose={closeShareRequests} />
  return ask && <SharedTaskAsk key={`${ask.day} ${ask.id}`} {...ask} onClose={closeShareRequests} />
}

/**
 * Holds the choice while the list is open. Both lists of ids are worked out in each render from
 * membership and checks: with members A and B, and B and C checked, C is added and A removed.
 */
function useShareTaskChoice(day: DayKey, id: string, close: () => void) {
  const [targets, setTargets] = useState<readonly ShareTarget[] | null>(null)
  const [checked, setChecked] = useState<ReadonlySet<string>>(new Set())
  const [busy, setBusy] = useState(false)
  // Answers of the engine may come after the list has gone; those are dropped by this flag.
  const shown = useRef(true)
  // Without an engine the targets stay null, so no rows appear and nothing can be finished. A
  // later read puts the checks back to what the planners hold.
  const read = useCallback(async () => {
    const known = await sharedTasks()?.targets(day, id)
    if (!known || !shown.current) return
    setTargets(known)
    setChecked(new Set(known.filter(({ member }) => member).map(({ book }) => book.id)))
  }, [day, id])
  // The flag is set again at each run, since the cleanup of an earlier run has switched it off and
  // the read would drop its answer.
  useEffect(() => {
    shown.current = true
    void read()
    return () => void (shown.current = false)
  }, [read])

  const idsOf = (test: (target: ShareTarget) => boolean) => (targets ?? []).filter(test).map(({ book }) => book.id)
  // A blocked planner is left out here even if its id were checked.
  const add = idsOf(({ book, member, blocked }) => !member && !blocked && checked.has(book.id))
  const remove = idsOf(({ book, member }) => member && !checked.has(book.id))
  // Checking a planner and unchecking it again leaves both lists empty, so Done is disabled once
  // more.
  const changed = add.length + remove.length > 0
  return {
    targets,
    checked,
    busy,
    changed,
    // Works on a copy, because React skips a state that is the same object. The delete answers
    // false for an id that was not in the set, which is then added.
    toggle(book: string) {
      const next = new Set(checked)
      if (!next.delete(book)) next.add(book)
      setChecked(next)
    },
    // Enter comes here too, past the disabled button, so the conditions are tested again. An
    // engine that throws counts as one that could not do everything.
    async finish() {
      const engine = sharedTasks()
      if (!engine || busy || !changed) return
      setBusy(true)
      const done = await engine.applyShare(day, id, add, remove).catch(() => false)
      // Closing the list does not stop the engine; just the work on the list's own state ends
      // here.
      if (!shown.current) return
      setBusy(false)
      // After a failure the checks show what holds now.
      if (done) close()
      else await read()
    },
  }
}

interface ShareTaskListProps {
  readonly day: DayKey
  readonly id: string
  /**
   * The point the popover is anchored to, as a rectangle without size.
   */
  readonly x: number
  readonly y: number
  readonly onClose: () => void
}

function ShareTaskList({ day, id, x, y, onClose }: ShareTaskListProps) {
  const choice = useShareTaskChoice(day, id, onClose)
  // Undefined means the task has left the day; an empty text is still a task.
  const text = usePlannerStore((state) => state.day(day).tasks.find((task) => task.id === id)?.text)
  const accent = usePlannerStore((state) => paletteColour(state.day(day).theme ?? state.data.prefs.defaultTheme).accent)
  const list = useRef<HTMLDivElement>(null)
  const loaded = choice.targets !== null
  const gone = text === undefined
  // Closing changes the state of the host, so it waits for an effect; until then the render gives
  // null.
  useEffect(() => {
    if (gone) onClose()
  }, [gone, onClose])
  // Runs when the targets first arrive. A second read after a failure leaves it true, so the focus
  // stays where it is.
  useEffect(() => {
    if (loaded)
      list.current?.querySelector<HTMLElement>('input:enabled, [role="switch"]')?.focus({ preventScroll: true })
  }, [loaded])
  if (gone) return null
  return (
    <PopoverOrSheet
      anchor={{ x, y, width: 0, height: 0 }}
      width={isTouchForm() ? 360 : 320}
      label={sharedTaskText('title')}
      onClose={onClose}
    >
      <div
        ref={list}
        className={`sl-list ${isTouchForm() ? 'touch' : ''}`}
        style={{ accentColor: accent }}
        onKeyDown={(event) => {
          // On a button Enter keeps its own meaning, or Cancel would apply the choice.
          if (isEnterKey(event) && !(event.target instanceof HTMLButtonElement)) {
            event.preventDefault()
            void choice.finish()
          }
          // Typing in the list does not reach key handlers further up; Tab and Escape still do.
          if (event.key !== 'Tab' && event.key !== 'Escape') event.stopPropagation()
        }}
      >
        <h2>{sharedTaskText('title')}</h2>
        <p className="sl-task" style={{ color: accent }}>
          <CutWords text={`${taskDayLabel(day)} · ${text}`} />
        </p>
        {choice.targets?.length === 0 && <p className="sl-note">{sharedTaskText('none')}</p>}
        <div className="sl-rows">
          {choice.targets?.map((target) => (
            <PlannerRow
              key={target.book.id}
              target={target}
              checked={choice.checked.has(target.book.id)}
              onToggle={() => choice.toggle(target.book.id)}
            />
          ))}
        </div>
        <p className="sl-note">{sharedTaskText('note')}</p>
        <footer>
          <KitButton onClick={onClose}>{sharedTaskText('cancel')}</KitButton>
          <KitButton kind="primary" disabled={choice.busy || !choice.changed} onClick={() => void choice.finish()}>
            {sharedTaskText('done')}
          </KitButton>
        </footer>
      </div>
    </PopoverOrSheet>
  )
}

interface PlannerRowProps {
  readonly target: ShareTarget
  readonly checked: boolean
  readonly onToggle: () => void
}

/**
 * The caption joins membership with the period, or with the reason for a block in its place. A
 * member that is unchecked reads as leaving, while a planner newly checked shows its period alone.
 * The caption describes the check box, and on touch it is part of the switch's label.
 */
function PlannerRow({ target: { book, member, blocked }, checked, onToggle }: PlannerRowProps) {
  const caption = useId()
  const touch = isTouchForm()
  const leaving = member && !checked
  const name = plannerLabel(book.name)
  const words = [
    member && sharedTaskText(checked ? 'sharing' : 'leaving'),
    blocked ? sharedTaskText(blocked) : plannerPeriodLabel(book),
  ]
    .filter(Boolean)
    .join(' · ')
  return (
    <label className={blocked ? 'blocked' : ''}>
      {!touch && (
        <input type="checkbox" checked={checked} disabled={!!blocked} aria-describedby={caption} onChange={onToggle} />
      )}
      <BookMiniature cover={book.cover} width={touch ? 20 : 15} muted={!!blocked} />
      <span className="sl-name">
        {name}
        <small id={caption} className={leaving ? 'leaving' : ''}>
          {words}
        </small>
      </span>
      {touch && !blocked && <Switch on={checked} label={`${name}, ${words}`} onChange={onToggle} />}
    </label>
  )
}
