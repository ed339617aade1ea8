// Commands about the planners on the shelf and the look of the open one.
import { translate } from '../../core/texts/translate.ts'
import { canDeletePlanner, createPlanner, updatePlanner } from '../../store/planner-requests.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { type Command, command, day, free, nullOr, number, optional, text } from './command.ts'

const store = () => plannerStore.getState()

const wish = { name: text, start: text, end: optional(nullOr(text)), cover: number } as const
const refused = () => ({ ok: false, message: translate('이름과 시작일을 확인해 주세요.') })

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
      const id = await createPlanner(planner)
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
  'theme.default': command({ id: number }, ({ id }) => plannerStore.setDefaultTheme(id)),
  'theme.day': command({ day, theme: nullOr(number) }, ({ day: key, theme }) => plannerStore.setTheme(key, theme)),
}
