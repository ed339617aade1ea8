// Answers what the print form asks about the open planner.
import type { Handlers } from '../../bridge/commands/command.ts'
import type { printCommands } from '../../bridge/commands/print.ts'
import { plannerStore } from '../../store/planner-store.ts'

export const printHandlers: Handlers<typeof printCommands> = {
  'composition.pdfCount': async ({ from, to, weekStart, inserts }) => {
    // Both modules load side by side, and only when a count is asked for.
    const [{ countInsertPages }, { furtherSheetCounts }] = await Promise.all([
      import('../../core/print/plan.ts'),
      import('../../print/further-counts.ts'),
    ])
    const { data, blocked, activeBook } = plannerStore.getState()
    // While the store is blocked, no planner is taken. The form then gets a count of 0 and not an
    // error.
    const book = blocked === null ? activeBook() : undefined
    if (!book) return { ok: true, data: 0 }
    // A weekStart of 7 means Sunday; other values are taken as Monday.
    const range = { layout: 'dailyA4', from, to, weekStart: weekStart === 7 ? 'sunday' : 'monday' } as const
    const sheets = await furtherSheetCounts(data, book, range)
    // A page without an entry in the counts adds 0.
    const further = (page: string) => sheets[page] ?? 0
    return { ok: true, data: countInsertPages(data, book, from, to, weekStart, further, inserts) }
  },
}
