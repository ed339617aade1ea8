// Commands about the planners on the shelf and the look of the open one.
import { isRecord } from '../../core/base/json.ts'
import { isPagePlan } from '../../core/page-plan/page-plan.ts'
import { isCompositionPreset } from '../../core/page-plan/presets.ts'
import { isExtBag } from '../../core/records/ext-bag.ts'
import type { WrittenPages } from '../../core/shelf/planner-form.ts'
import { type Check, day, finite, flag, maybe, nullOr, optional, text } from '../checks.ts'
import { answers, command, free, ifFits } from './command.ts'

/**
 * None of these is wrapped in `ifFits`, so they must fit for a planner to be made, unlike those in
 * `composition`. `start` and `end` are checked as `text`, not as `day`: a handler cannot count on
 * the form of a date.
 */
const wish = { name: text, start: text, end: maybe(text), cover: finite }

/** Where one of these does not fit, the planner is made in the plain way. */
const composition = {
  plan: ifFits(isPagePlan),
  preset: ifFits(isCompositionPreset),
  weekendIncluded: ifFits(flag),
  penSet: ifFits(isRecord as Check<object>),
  coverExt: ifFits(isExtBag),
  usageSet: ifFits(text),
}

/**
 * `book.create` spreads two objects into one payload, so their keys must stay distinct: a key in
 * both would keep only the check from `composition`. `book.update` lists the members of `wish` by
 * itself, as its checks are looser; a new member there does not reach it.
 */
export const plannerCommands = {
  'book.activate': command({ id: text }, free),
  'book.create': command({ ...wish, ...composition }, free),
  'book.update': command(
    { id: text, name: optional(text), start: optional(text), end: maybe(text), cover: optional(finite) },
    free,
  ),
  'book.delete': command({ id: text }, free),
  'book.writtenPages': command({ id: text }, { ...free, ...answers<WrittenPages>() }),
  'book.addSample': command({}, free),
  'book.addDemo': command({ kind: text }, free),
  'partner.unlink': command({ link: text }),
  'prefs.carry.set': command({ kind: text, on: ifFits(flag) }),
  'prefs.dateStyle.set': command({ style: ifFits(text) }),
  'theme.resetDays': command({}),
  'theme.default': command({ id: finite }),
  'theme.day': command({ day, theme: nullOr(finite) }),
}
