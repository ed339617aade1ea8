// The printed paper of an inserted page: head, date, the lines of its kind and the wordmark.

import { memo } from 'react'
import { bookDateLang, dateStyleOf } from '../../core/calendar/date-style.ts'
import { pageLabel } from '../../core/inserts/page-label.ts'
import { INSERT_PAGE_METRICS as M } from '../../core/page/regions.ts'
import { currentLanguage } from '../../core/texts/translate.ts'
import { usePlannerStore } from '../../store/planner-store.ts'
import { PageDrawing } from '../frame/page-drawing.tsx'
import { useRulePixels } from '../ruling/rule-pixels.ts'
import { useFontsVersion } from '../text/canvas-measurers.ts'
import { AlignedSvgText } from '../text/paper-text.tsx'
import { type InsertLabelSpec, Ruler } from './ruler.ts'
import type { InsertPaper, InsertProps, ShownInsert } from './shown-insert.ts'
import { Dots } from '../ruling/dots.tsx'

/**
 * Spread into the date's label after its text and place, so this size and weight win over the
 * 19.35 and 500 that InsertLabel starts from.
 */
export const INSERT_DATE = { baseline: 81, size: 30, weight: 600 } as const

/**
 * The page object stays the same while its fields are written, so memo keeps the printed paper
 * from being drawn again at each letter.
 */
export const InsertRuling = memo(function InsertRuling({ page }: InsertProps) {
  return <RuledPaper {...page} rule={(ruler) => page.kind.lines?.(ruler, page)} />
})

interface RuledPaperProps extends Pick<ShownInsert, 'kind' | 'accent' | 'entry' | 'weekStart'> {
  readonly rule: (ruler: Ruler) => void
}

/**
 * The ruler is filled while rendering: the heading and `rule` must both have drawn before the JSX
 * below reads `paths()` and `labels`. So `rule` has to draw at once, and anything it added later
 * would not show.
 */
export function RuledPaper({ kind, accent, entry, weekStart, rule }: RuledPaperProps) {
  const date = useInsertDate({ entry, weekStart })
  // A new ruler for each render, because a Ruler only ever appends: one that was kept would hold
  // every line and label twice after the second render.
  const ruler = new Ruler(useRulePixels())
  // The result goes unused. A heading's rule starts where its measured word ends, so a change of
  // fonts calls for a new render that measures again.
  useFontsVersion()
  if (kind.head) ruler.heading(kind.head, M.headRuleY)
  rule(ruler)
  return (
    <PageDrawing>
      {ruler.paths().map(({ ink, d, fill, opacity }, index) => {
        const Path = ink === 'dots' ? Dots : 'path'
        return <Path key={index} data-rules={ink} d={d} fill={fill} opacity={opacity} />
      })}
      {ruler.labels.map((label, index) => (
        <InsertLabel key={index} {...label} />
      ))}
      {kind.head && <InsertLabel text={date} x={M.right} {...INSERT_DATE} fill={accent} align={1} />}
      <AlignedSvgText
        text="quillmoor"
        x={1227.2}
        baseline={1932.2}
        align={1}
        size={31.5}
        weight={800}
        tracking={0.43}
      />
    </PageDrawing>
  )
}

/** Goes into a `PageDrawing`. */
export const InsertLabel = (label: InsertLabelSpec) => <AlignedSvgText size={19.35} weight={500} {...label} />

export function useInsertDate({ entry, weekStart }: Pick<InsertPaper, 'entry' | 'weekStart'>): string {
  const style = usePlannerStore((planner) => dateStyleOf(planner.data))
  // The book's own date language goes first; the current language stands in when the book gives
  // none.
  const language = usePlannerStore((planner) => bookDateLang(planner.data)) ?? currentLanguage()
  return pageLabel(entry.at, weekStart, style, language)
}
