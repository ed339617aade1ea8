// Shows the editor or the question about a repeating task that is open, and carries out the answer.
import { useEffect } from 'react'
import { addDaysToKey } from '../../core/calendar/day-key.ts'
import { becomesOrdinary, hasPageForRepeats, isOccurrenceGone, occurrencesBefore } from '../../core/edits/repeats.ts'
import { paletteColour } from '../../core/page/colours.ts'
import type { RepeatRule } from '../../core/records/types.ts'
import { followsRule, repeatingTaskById } from '../../core/repeats/repeating-tasks.ts'
import { repeatDayLabel, repeatReachesBack, repeatText } from '../../core/repeats/texts.ts'
import { dayLabel } from '../../core/texts/dates.ts'
import { repeatFillDays } from '../../store/actions/repeat-writer.ts'
import { todayKey } from '../../store/nav/moves.ts'
import { plannerStore, usePlannerStore } from '../../store/planner-store.ts'
import { LAYERS } from '../../ui/look/layers.ts'
import { useClosedWithPage } from '../../ui/overlays/floating.tsx'
import { AnchoredPopover } from '../../ui/overlays/popovers.tsx'
import { deleteWithUndo } from '../../ui/overlays/toast.ts'
import { isTouchForm } from '../../ui/state/device.ts'
import { RepeatAsk, type RepeatQuestion } from './ask.tsx'
import { RepeatEditorBody, type RepeatEditorProps, RepeatEditorSheet } from './editor.tsx'
import { closeRepeatFlow, type RepeatRequest, useRepeatFlow } from './flow.ts'
import { answerRetyping, leaveRepeatFlow } from './retyping.ts'

/**
 * Shows what the open request of the flow store asks for: the editor for making or changing a
 * repeat, otherwise a question with its answers. Task and rule are looked up in the planner, not
 * carried in the request, so the flow is left once one of them is missing. Submitting and the
 * answers that write into the planner close the flow first; those about a retyped text go to
 * `answerRetyping`. The key holds kind, day and task, so a request that differs in one of them
 * starts with fresh editor state.
 */
export function RepeatFlowHost() {
  const open = useRepeatFlow((flow) => flow.open)
  return open && <OpenRequest key={`${open.kind} ${open.day} ${open.taskId}`} request={open} />
}

function OpenRequest({ request }: { request: RepeatRequest }) {
  const { day, taskId, anchor } = request
  const task = usePlannerStore((planner) => planner.day(day).tasks.find(({ id }) => id === taskId))
  // Null for a task that is only about to repeat, which is no reason to leave; for the other kinds
  // a missing rule is.
  const rule = usePlannerStore(({ data }) =>
    request.kind === 'create' ? null : repeatingTaskById(data, request.ruleId),
  )
  const { accent } = usePlannerStore(({ data }) => paletteColour(data.prefs.defaultTheme))
  const gone = !task || (request.kind !== 'create' && !rule)
  // Leaving changes stores, which must not happen during a render, so it waits for the effect.
  // `void` keeps the effect from returning something that React would take for a cleanup.
  useEffect(() => void (gone && leaveRepeatFlow()), [gone])
  useClosedWithPage(leaveRepeatFlow)
  // Stands after the hooks, which have to run in the same number on every render.
  if (gone) return null

  if (request.kind !== 'create' && request.kind !== 'edit')
    return <RepeatAsk {...questionOf(request, task.text)} anchor={anchor} accent={accent} onAway={leaveRepeatFlow} />

  // The functions in it read the store when they are called. They thus judge by the present data,
  // even if the planner changed after this render.
  const editor: RepeatEditorProps = {
    day,
    accent,
    title: task.text || (rule?.text ?? ''),
    stored: rule,
    becomesOrdinary: (next) => becomesOrdinary(plannerStore.getState().data, day, task, next, todayKey()),
    hasPage(on) {
      const { data, activeBook } = plannerStore.getState()
      return hasPageForRepeats(data, activeBook() ?? null, on)
    },
    isGone: (on) => rule !== null && isOccurrenceGone(plannerStore.getState().data, rule, on),
    onCancel: closeRepeatFlow,
    onSubmit(next: RepeatRule) {
      closeRepeatFlow()
      // With a rule, only its `rule` field is replaced under the same id; without one, the task of
      // this day becomes the origin of a new repeat.
      if (rule) plannerStore.updateRepeat(rule.id, { rule: next }, todayKey(), repeatFillDays())
      else plannerStore.createRepeat(day, taskId, next, repeatFillDays(), todayKey())
    },
  }
  if (isTouchForm()) return <RepeatEditorSheet {...editor} zIndex={LAYERS.question} />
  return (
    <AnchoredPopover anchor={anchor} width={320} label={repeatText('editorTitle')} onClose={closeRepeatFlow}>
      <RepeatEditorBody {...editor} />
    </AnchoredPopover>
  )
}

function questionOf(request: Exclude<RepeatRequest, { kind: 'create' }>, text: string): RepeatQuestion {
  const { kind, day, taskId, ruleId } = request
  // Makes a handler and runs nothing yet. It closes before it acts, so the flow is already empty
  // when the planner changes.
  const answer = (act: () => unknown) => () => {
    closeRepeatFlow()
    act()
  }
  const own = kind === 'askDelete' ? request.remove : undefined
  // `own` is the removal that the request brought along, if there is one. Both ways run inside
  // `deleteWithUndo`, and `all` tells whether more than this day is meant.
  const remove = (all: boolean) =>
    answer(() => deleteWithUndo(() => (own ? own(all) : plannerStore.deleteOccurrence(day, taskId, all, todayKey()))))
  const strike = (mode: 'day' | 'all') => answer(() => plannerStore.strikeOccurrence(day, taskId, mode, todayKey()))
  const cancel = { label: repeatText('cancel'), kind: 'cancel', onClick: closeRepeatFlow } as const
  const today = todayKey()
  const { data, activeBook } = plannerStore.getState()
  // Stopping takes effect tomorrow, as `stop` below shows, so today still belongs to the days
  // before it. The other answers count from today.
  const from = kind === 'askStop' ? addDaysToKey(today, 1) : today
  // Only a changed text narrows the count, by `followsRule`; for the other questions no such
  // filter is passed.
  const reaches = kind === 'askEdit' ? followsRule : undefined
  const before = occurrencesBefore(data, activeBook() ?? null, ruleId, from, day, reaches)

  if (kind === 'askEdit') {
    // An Enter changes no other day for somebody who sees nothing of the task.
    const [ofDay, ofAll] = request.isInSight ? (['tinted', 'primary'] as const) : (['primary', 'tinted'] as const)
    return {
      note: repeatReachesBack('alsoChanges', 'allUpcoming', before),
      title: repeatText('askEdit'),
      detail: `${repeatDayLabel(day, today)} · ${text}`,
      quotes: true,
      // Dismissing is an answer here as well: the text has already been changed on this day, so it
      // counts as the choice for this day only.
      onDismiss: () => answerRetyping('day'),
      answers: [
        { label: repeatText('thisDayOnly'), kind: ofDay, onClick: () => answerRetyping('day') },
        { label: repeatText('allUpcoming'), kind: ofAll, onClick: () => answerRetyping('all') },
      ],
    }
  }
  if (kind === 'askDelete') {
    // Listed from the smaller to the larger deletion; touch forms reverse them after the cancel
    // answer.
    const answers = [
      { label: repeatText('deleteThisDay'), kind: 'danger', onClick: remove(false) },
      { label: repeatText('deleteAll'), kind: 'danger', onClick: remove(true) },
    ] as const
    return {
      title: repeatText('deleteTitle'),
      detail: repeatText('deleteDetail'),
      note: repeatReachesBack('alsoRemoves', 'deleteAll', before),
      onDismiss: closeRepeatFlow,
      // A finger finds the smaller answer at the end of its list.
      answers: [cancel, ...(isTouchForm() ? answers.toReversed() : answers)],
    }
  }
  if (kind === 'askStrike')
    return {
      title: repeatText('askStrike'),
      detail: day === today ? repeatText('strikeDetail') : repeatText('strikeDetailFrom', { date: dayLabel(today) }),
      note: repeatReachesBack('alsoRemoves', 'strikeAll', before),
      onDismiss: closeRepeatFlow,
      answers: [
        { ...cancel, label: repeatText('close') },
        { label: repeatText('strikeAll'), kind: 'danger', onClick: strike('all') },
        { label: repeatText('strikeThisDay'), kind: 'primary', onClick: strike('day') },
      ],
    }
  // The day is worked out when the button is pressed, not when the question appears, so a question
  // left open past midnight stops from the day after the new today.
  const stop = answer(() => plannerStore.stopRepeat(ruleId, addDaysToKey(todayKey(), 1), taskId))
  return {
    title: repeatText('stopTitle'),
    detail: repeatText('stopDetail'),
    note: repeatReachesBack('alsoRemoves', 'stop', before),
    onDismiss: closeRepeatFlow,
    answers: [cancel, { label: repeatText('stop'), kind: 'danger', onClick: stop }],
  }
}
