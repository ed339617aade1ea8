// Commands about the planners on the shelf and the look of the open one.
import { dayStartIso, parseDayKey } from '../../core/calendar/localdates.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { type Command, command, day, free, nullOr, number, optional, text } from './command.ts'

const store = () => plannerStore.getState()

/** The last planner that is no sample stays. */
function mayDelete(id: string): boolean {
  const own = store().userBooks()
  return own.length > (own.some((book) => book.id === id) ? 1 : 0)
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
  'book.update': command(
    { id: text, name: text, start: day, end: optional(nullOr(text)), cover: number },
    ({ id, name, start, end, cover }) => {
      const first = parseDayKey(start)
      if (!first || !name.trim()) return
      const last = parseDayKey(end)
      plannerStore.updateBook(id, (book) => {
        Object.assign(book, { name: name.trim(), start: dayStartIso(first), cover })
        if (last) book.end = dayStartIso(last < first ? first : last)
        else delete book.end
      })
    },
  ),
  'book.delete': command({ id: text }, async ({ id }) => {
    if (mayDelete(id)) await plannerStore.deleteBook(id)
    return { ok: !store().library.books.some((book) => book.id === id) }
  }),
  'theme.default': command({ id: number }, ({ id }) => plannerStore.setDefaultTheme(id)),
  'theme.day': command({ day, theme: nullOr(number) }, ({ day: key, theme }) => plannerStore.setTheme(key, theme)),
}
