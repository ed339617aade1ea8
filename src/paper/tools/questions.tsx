// The questions before a page is moved, skipped or changed. They follow the planner, which another device may change meanwhile.

import { type ReactNode, useId, useState } from 'react'
import { daySummary } from '../../core/edits/skip.ts'
import { redateText as text } from '../../core/page-work/redate-texts.ts'
import { daySummaryText, moveConfirmLines, swapQuestion } from '../../core/page-work/sentences.ts'
import { datePageText } from '../../core/page-work/texts.ts'
import type { DayKey } from '../../core/records/types.ts'
import { dayLabel } from '../../core/texts/dates.ts'
import { setAskBeforeRedate } from '../../store/device/options.ts'
import { activePlanner } from '../../store/nav/nav-store.ts'
import { usePlannerStore } from '../../store/planner-store.ts'
import { KitIcon } from '../../ui/icons/icon.tsx'
import { useEscape } from '../../ui/overlays/floating.tsx'
import { useSharedOthers } from '../tasks/sharing/running.ts'
import { redatePage, sayIfRefused, skipDayWithJournal, swapPageWithJournal } from './page-work.ts'
import { undoKeyText } from './tell-step.ts'
import type { SkipAsk } from './skip-request.ts'

/**
 * `about` decides which other fields exist, while `day` is in each variant and can be read before
 * the kinds are told apart. For a move, `day` is where the page is now and `to` where it goes.
 */
export type PageQuestion =
  | ({ readonly about: 'skip' } & SkipAsk)
  | { readonly about: 'move'; readonly day: DayKey; readonly to: DayKey; readonly follow: boolean }
  | { readonly about: 'swap'; readonly day: DayKey; readonly choice: string }

/**
 * Goes through the same journalled functions as work that needs no question. They answer false
 * when the step didn't happen, and that is turned into a notice, since the person has just said
 * yes and would otherwise see nothing.
 */
export function runAskedWork(question: PageQuestion): void {
  const { day } = question
  if (question.about === 'skip') sayIfRefused(skipDayWithJournal(day, question.follow))
  else if (question.about === 'move') sayIfRefused(redatePage(day, question.to, question.follow))
  else sayIfRefused(swapPageWithJournal(day, question.choice))
}

/** The first line is the matter itself, the others are notes on it. */
export function useQuestionTexts(question: PageQuestion): { title: string; lines: string[]; ok: string } {
  // Subscribed to and not read once, so the title and lines are worked out anew when the planner
  // changes under an open question. Both hooks stay above the branches, because React needs them
  // called in the same order on each render.
  const data = usePlannerStore((planner) => planner.data)
  const shared = useSharedOthers((others) => others)
  const [period, key, { day }] = [activePlanner() ?? null, undoKeyText(), question]
  if (question.about === 'swap') {
    const { title, body, ok } = swapQuestion(data, day, question.choice)
    return { title, lines: [body], ok }
  }
  if (question.about === 'move')
    return {
      title: text('confirmTitle', { from: dayLabel(day), to: dayLabel(question.to) }),
      lines: moveConfirmLines(data, period, day, question.to, key, shared),
      ok: text('confirmMove'),
    }
  // What is left is the skip. Its first line sums up what stands on the day, and the second names
  // the undo key, or uses the wording for touch when there is no key to name.
  return {
    title: text('lossTitle', { day: dayLabel(day) }),
    lines: [daySummaryText(daySummary(data, period, day)), key ? text('lossKeeps', { key }) : text('lossKeepsTouch')],
    ok: text('skipAnyway'),
  }
}

interface InlineQuestionProps {
  readonly question: PageQuestion
  readonly onCancel: () => void
  /** Closes the panel before the work is done. */
  readonly onClose: () => void
}

/**
 * The question inside the panel. Cancelling goes to `onCancel` and leaves the panel to its owner,
 * while confirming closes it first and then starts the work.
 */
export function InlineQuestion({ question, onCancel, onClose }: InlineQuestionProps) {
  const { title, lines, ok } = useQuestionTexts(question)
  const [dontAsk, setDontAsk] = useState(false)
  const heading = useId()
  // Sets the look as well as the focus. For a skip the focus starts on Cancel, so a quick Enter
  // leaves the day alone; for the other kinds it starts on the confirming button.
  const erases = question.about === 'skip'
  useEscape(onCancel)

  // The checkbox counts only here: ticked and then cancelled, it changes no setting. Once stored,
  // the setting lets the next move from the calendar run without a question.
  const confirm = () => {
    if (dontAsk) setAskBeforeRedate(false)
    onClose()
    runAskedWork(question)
  }
  return (
    <div className={erases ? 'pt-ask erases' : 'pt-ask'} role="alertdialog" aria-labelledby={heading}>
      <h3 id={heading}>
        {erases && <KitIcon name="warning" size={15} />}
        {title}
      </h3>
      {lines.map((line, at) => (
        <p key={at} className={at ? 'pt-note' : undefined}>
          {line}
        </p>
      ))}
      {question.about === 'move' && (
        <label>
          <input type="checkbox" checked={dontAsk} onChange={({ target }) => setDontAsk(target.checked)} />
          {text('dontAsk')}
        </label>
      )}
      <div className="pt-buttons end">
        <ToolButton autoFocus={erases} onPress={onCancel}>
          {datePageText('cancel')}
        </ToolButton>
        <ToolButton look={erases ? 'danger' : 'primary'} autoFocus={!erases} onPress={confirm}>
          {ok}
        </ToolButton>
      </div>
    </div>
  )
}

interface ToolButtonProps {
  readonly look?: 'plain' | 'primary' | 'danger'
  readonly autoFocus?: boolean
  readonly onPress: () => void
  readonly children: ReactNode
}

/**
 * `autoFocus` takes effect when the button is mounted, not when the prop changes later. Browsers
 * turn Enter on a button into a click from its keydown, so cancelling the repeated ones is enough
 * to stop a held key.
 */
export function ToolButton({ look = 'plain', autoFocus = false, onPress, children }: ToolButtonProps) {
  return (
    <button
      type="button"
      className={`qm-ui pt-button ${look}`}
      autoFocus={autoFocus}
      // The Enter that opened a question must not answer it too by being held.
      onKeyDown={(event) => event.repeat && event.key === 'Enter' && event.preventDefault()}
      onClick={onPress}
    >
      {children}
    </button>
  )
}
