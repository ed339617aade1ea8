// The caption under a shared page, and the name of its file.
import { bookmarkText } from '../bookmarks/texts.ts'
import { parseDayKey } from '../calendar/local-dates.ts'
import { weekDays, weekKeyOf, type WeekStart } from '../calendar/weeks.ts'
import type { DayKey, PageKey, PageKind } from '../records/types.ts'
import { currentLanguage } from '../texts/translate.ts'
import type { ShareRatio } from './layout.ts'

interface SharedPage {
  readonly kind: PageKind
  readonly day: DayKey
  /** The first day that the week shows. */
  readonly week: DayKey
  readonly front: 'cover' | 'motto' | null
}

/** `insertAt` is what an inserted page belongs to. */
export function shareCaptionWords(
  { kind, day, week, front }: SharedPage,
  insertAt: PageKey | null,
  weekStart: WeekStart,
): string {
  if (front && kind !== 'monthly') return bookmarkText(`name.${front}`)
  const key = { daily: insertAt ?? '', weekly: `w:${weekKeyOf(week, weekStart)}`, monthly: `m:${day.slice(0, 7)}` }[
    kind
  ]
  const [level, value = ''] = key.split(':')
  const words =
    (level === 'd' && dated(value, { dateStyle: 'full' })) ||
    (level === 'w' && weekWords(weekDays(value, weekStart))) ||
    (level === 'm' && dated(`${value}-01`, { year: 'numeric', month: 'long' })) ||
    (level === 'y' && dated(`${value}-01-01`, { year: 'numeric' }))
  return words || dated(day, { dateStyle: 'full' }) || day
}

export function sharePageName({ kind, day, week, front }: SharedPage, insertKind: string | null): string {
  if (kind === 'monthly') return `${day.slice(0, 7)}-month`
  if (kind === 'weekly') return `${week}-${front ?? 'week'}`
  // The kind of a page from a later version may be any text.
  return [day, front ?? insertKind?.replace(/\W/g, '')].filter(Boolean).join('-')
}

export const shareFileName = (pageName: string, ratio: ShareRatio): string =>
  `Quillmoor-${pageName}-${ratio.replace(':', 'x')}.png`

function weekWords(days: readonly DayKey[]): string {
  const [first, last] = [days[0], days[6]]
  if (!first || !last) return ''
  const [from, to] = [parseDayKey(first), parseDayKey(last)]
  if (currentLanguage() === 'en' && from && to)
    // Round its dash it has thin spaces, which the caption's font may lack.
    return new Intl.DateTimeFormat('en-US', { dateStyle: 'long' }).formatRange(from, to).replaceAll('\u2009', ' ')
  const oneMonth = first.slice(0, 7) === last.slice(0, 7)
  return `${dated(first, { dateStyle: 'long' })} – ${dated(last, { day: 'numeric', ...(!oneMonth && { month: 'long' }) })}`
}

const dated = (day: DayKey, form: Intl.DateTimeFormatOptions) =>
  parseDayKey(day)?.toLocaleDateString(currentLanguage() === 'en' ? 'en-US' : 'ko-KR', form) ?? ''
