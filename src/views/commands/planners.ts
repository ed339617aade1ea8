// Commands about the planners on the shelf and the look of the open one.
import { translate } from '../../core/texts/translate.ts'
import { normaliseDateStyle } from '../../core/calendar/date-texts.ts'
import { isPagePlan } from '../../core/page-plan/page-plan.ts'
import { isCompositionPreset } from '../../core/page-plan/presets.ts'
import { readSharedPenSet } from '../../core/pens/shared-pen-sets.ts'
import { isExtBag } from '../../core/records/ext-bag.ts'
import {
  canDeletePlanner,
  type Composition,
  createPlanner,
  resetDayThemes,
  setDateStyle,
  updatePlanner,
} from '../../store/library/planner-requests.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { type Command, command, day, flag, free, nullOr, number, optional, text } from './command.ts'

const store = () => plannerStore.getState()

const wish = { name: text, start: text, end: optional(nullOr(text)), cover: number } as const
const refused = () => ({ ok: false, message: translate('이름과 시작일을 확인해 주세요.') })

/** Members that do not fit are left out: the planner is then made in the plain way. */
function compositionOf(payload: Readonly<Record<string, unknown>>): Composition {
  const { plan, preset, weekendIncluded, coverExt, usageSet } = payload
  const penSet = readSharedPenSet(payload.penSet)
  return {
    ...(isPagePlan(plan) && { plan }),
    ...(isCompositionPreset(preset) && { preset }),
    ...(flag(weekendIncluded) && { weekendIncluded }),
    ...(penSet && { penSet }),
    ...(isExtBag(coverExt) && { coverExt }),
    ...(text(usageSet) && { usageSet }),
  }
}

export const plannerCommands: Record<string, Command> = {
  'book.activate': command(
    { id: text },
    async ({ id }) => {
      await plannerStore.activate(id)
      return { ok: store().library.activeID === id }
    },
    free,
  ),
  'book.create': command(
    wish,
    async (planner) => {
      const id = await createPlanner(planner, compositionOf(planner))
      return id === null ? refused() : { ok: true, value: id }
    },
    free,
  ),
  'book.update': command({ id: text, ...wish }, ({ id, ...planner }) =>
    updatePlanner(id, planner) ? { ok: true } : refused(),
  ),
  'book.delete': command({ id: text }, async ({ id }) => {
    if (canDeletePlanner(id)) await plannerStore.deleteBook(id)
    return { ok: !store().library.books.some((book) => book.id === id) }
  }),
  'book.addSample': command({}, async () => {
    const id = await plannerStore.addSampleBook()
    return id === null ? { ok: false, message: translate('예시 플래너를 넣지 못했어요.') } : { ok: true, value: id }
  }),
  'prefs.carry.set': command({ kind: text }, ({ kind, on }) => {
    if (kind !== 'partial' && kind !== 'missed') return { ok: false, message: translate('모르는 넘기기 설정이에요.') }
    return plannerStore.setCarry(kind, on === true)
  }),
  'prefs.dateStyle.set': command({}, ({ style }) => ({ ok: setDateStyle(normaliseDateStyle(style)) })),
  'theme.resetDays': command({}, () => ({ ok: resetDayThemes() })),
  'theme.default': command({ id: number }, ({ id }) => plannerStore.setDefaultTheme(id)),
  'theme.day': command({ day, theme: nullOr(number) }, ({ day: key, theme }) => plannerStore.setTheme(key, theme)),
}
