// The words on a plan's day: its tasks with their pens, and its memo pad.
import { taskLineOf } from '../edits/tasks.ts'
import type { DayKey } from '../records/types.ts'
import type { PartnerPlanDay, PartnerPlanItem } from './plan.ts'
import { ADVICE, MINUTES, PARTNER_STUDY_ROWS, PEN, SAYS, signOfKind } from './study-words.ts'

/**
 * titleKeysOfTask cuts the sign off again up to the first space, so the sign itself must not
 * contain one.
 */
export const signedTitle = (kind: string, title: string): string => taskLineOf(`${signOfKind(kind)} ${title}`)

export function itemTaskText({ type, title, minutes }: PartnerPlanItem): string {
  // Minutes that already end the title are not added again. The digit check keeps a title ending
  // in 25 minutes from passing for one of 5.
  const said = !minutes || new RegExp(String.raw`(?<!\d)${minutes}\s*${MINUTES}\s*$`).test(title)
  return signedTitle(type, title) + (said ? '' : ` · ${minutes}${MINUTES}`)
}

/**
 * Composing comes first, so that letters typed as separate parts equal the ready-made ones.
 * Spaces, punctuation and symbols do not count.
 */
export const normaliseTitle = (text: string) =>
  text
    .normalize('NFC')
    .toLowerCase()
    .replace(/[\s\p{P}\p{S}]/gu, '')

/** The titles that a task may have been made of: with the minutes at its end, and without. */
export function titleKeysOfTask(text: string): Set<string> {
  const title = text.replace(/^\S+\s/, '')
  return new Set([title, title.replace(new RegExp(String.raw` · \d+${MINUTES}$`), '')].map(normaliseTitle))
}

/**
 * The first rule that fits wins: a lecture whose title speaks of mistakes gets the review pen, and
 * on the exam's day everything gets the exam pen.
 */
export function categoryOfItem({ type, title }: PartnerPlanItem, onExamDay: boolean): number | null {
  if (onExamDay) return PEN.exam
  if (type === 'review' || SAYS.mistakes.test(title)) return PEN.review
  return type === 'lecture' || type === 'quiz' ? PEN[type] : null
}

const joined = (text: string) => text.replace(/\s/g, '')

function summaryOf(theme: string): string | undefined {
  return PARTNER_STUDY_ROWS.find(([name]) => joined(name) === joined(theme))
    ?.slice(1)
    .join('\n')
}

export function dayPadText({ date, items, theme = '', memo }: PartnerPlanDay, exam: DayKey): string | null {
  if (memo) return memo
  if (date === exam || !items.length) return null
  const advice = (['mockExam', 'wrapUp', 'review'] as const).find((kind) => SAYS[kind].test(theme))
  // What follows the first separator of the first lecture: "A · B · C" gives "B · C".
  const subject =
    items
      .find(({ type }) => type === 'lecture')
      ?.title.split(' · ')
      .slice(1)
      .join(' · ') ?? ''
  const half = ['②', '①'].find((mark) => theme.includes(mark)) ?? ''
  // From the most fitting to the most general: the theme's own rows, advice, the subject with its
  // half, the subject alone. Null means no pad.
  return summaryOf(theme) ?? (advice && ADVICE[advice]) ?? summaryOf(subject + half) ?? summaryOf(subject) ?? null
}
