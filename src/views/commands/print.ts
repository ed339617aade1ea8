// Answers what the print form asks about the open planner.
import type { Handlers } from '../../bridge/commands/command.ts'
import type { printCommands } from '../../bridge/commands/print.ts'
import { plannerStore } from '../../store/planner-store.ts'

export const printHandlers: Handlers<typeof printCommands> = {
  'composition.pdfCount': async ({ from, to, weekStart }) => {
    const { countInsertPages } = await import('../../core/print/plan.ts')
    const { data, blocked, activeBook } = plannerStore.getState()
    const book = blocked === null ? activeBook() : undefined
    return { ok: true, data: book ? countInsertPages(data, book, from, to, weekStart) : 0 }
  },
}
