// What a PDF and its file are called.
import { cutToBytes, safeFileName, safeFileStem } from '../base/file-name.ts'
import type { DayKey } from '../records/types.ts'
import type { PrintLayout } from './layouts.ts'
import { inOrder } from './plan.ts'
import { printText } from './texts.ts'

const MOST_LETTERS = 150
/** Leaves a long name room for the period behind it. */
const MOST_PLANNER_BYTES = 165

/** A name that can be saved, of whatever a window asks for. */
export function userPdfFileName(wanted: string): string {
  const last = wanted.split(/[/\\]/).at(-1)!
  const stem = Array.from(safeFileStem(last.replace(/\.pdf$/i, '')))
  return safeFileName(stem.slice(0, MOST_LETTERS).join(''), '.pdf')
}

export function pdfFileName(layout: PrintLayout, plannerName: string, from: DayKey, to: DayKey): string {
  const period = inOrder(from, to).map((day) => day.replaceAll('-', '').slice(0, layout === 'monthly' ? 6 : 8))
  return `${cutToBytes(safeFileStem(plannerName), MOST_PLANNER_BYTES)} ${printText(`file.${layout}`)} ${period.join('-')}.pdf`
}

export const pdfDocumentTitle = (layout: PrintLayout, plannerName: string): string =>
  `${plannerName || 'Quillmoor'} — ${printText(`label.${layout}`)}`
