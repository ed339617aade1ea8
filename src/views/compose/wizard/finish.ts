// The wizard's last press: making the planner, or saving what was changed in it.
import { isDayKey } from '../../../core/calendar/day-key.ts'
import { coverExtChanges, coverExtOf } from '../../../core/cover/cover-ext.ts'
import { type BookFields, tidyBookFields } from '../../../core/page-plan/draft.ts'
import { PLANNER_TEMPLATES } from '../../../core/page-plan/templates.ts'
import { wizardText } from '../../../core/page-plan/wizard-texts.ts'
import { usageCount, usageStage } from '../../../core/usage/usage.ts'
import { type CommandResult, requestCommand } from '../../../ui/commands.ts'
import type { PlannerOrder } from '../../../ui/state/composer.ts'
import type { WizardSession } from './session.ts'

/**
 * A name of spaces alone fails. The end is not looked at here.
 */
export const fieldsValid = ({ name, start }: BookFields): boolean => name.trim() !== '' && isDayKey(start)

/** True when it is done; otherwise the wizard has said why not, and keeps every choice. */
export async function finishWizard(session: WizardSession): Promise<boolean> {
  const { busy, fields, template, plan } = session.now
  if (busy) return false
  if (!fieldsValid(fields)) {
    // Name and start are set on the cover step, so the wizard goes there instead of showing a
    // toast.
    session.set({ step: 'cover' })
    return false
  }
  // Set before the first await, so a second press in the meantime returns at the check above. Only
  // a failure clears it again; after success it stays set.
  session.set({ busy: true })
  // No template and the blank one both count as 'custom'.
  const usageSet = template && template !== 'blank' ? PLANNER_TEMPLATES[template].usageSet : 'custom'
  const { ok, message } = await (session.isEditing ? save(session) : create(session, usageSet))
  if (!ok) {
    session.set({ busy: false })
    session.say(message ?? wizardText(session.isEditing ? 'notSaved' : 'notMade'))
    return false
  }
  usageStage('compose', 'done')
  usageCount(`compose.set/${usageSet}`)
  for (const { card } of plan.inserts) usageCount(`compose.kind/${card}`)
  return true
}

/**
 * Sends differences, not the whole planner: the plan with the one it began from, the book's fields
 * only if they changed, and the changes of the cover. calendarOn is true only if it was off at
 * first and is on now. base is set whenever a planner is being edited.
 */
function save({ now, first, book, today, fieldsChanged }: WizardSession): Promise<CommandResult> {
  return requestCommand('compose.save', {
    bookId: book.id,
    from: now.base!.from,
    plan: now.plan,
    today,
    ...(fieldsChanged && { book: tidyBookFields(now.fields) }),
    coverDiff: coverExtChanges(first.coverExt, now.coverExt),
    calendarOn: now.calendarOn && !first.calendarOn,
  })
}

/**
 * Without request.make the order goes out as a command. With it, the caller makes the planner, and
 * both a null id and an exception become a plain failure, so finishWizard can free the buttons.
 */
async function create({ now, request }: WizardSession, usageSet: string): Promise<CommandResult> {
  const { fields, plan, penSet, coverExt, calendarOn } = now
  const order: PlannerOrder = {
    ...tidyBookFields(fields),
    plan,
    penSet: penSet ?? undefined,
    coverExt: coverExtOf(coverExt),
    usageSet,
  }
  if (!request.make) return requestCommand('compose.create', { ...order, calendarOn })
  try {
    const id = await request.make(order)
    // Needs the new planner's id, so it comes after making. The service is loaded only when the
    // calendar was chosen.
    if (id !== null && calendarOn) (await import('../../../paper/calendar-link/service.ts')).queueCalendarTurnOn(id)
    return { ok: id !== null }
  } catch (error) {
    console.error('[compose] the planner was not made', error)
    return { ok: false }
  }
}
