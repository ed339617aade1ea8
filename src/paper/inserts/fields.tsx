// The fields that every kind of inserted page is written in. Each follows only its own text.

import { type ClipboardEvent, useReducer } from 'react'
import { charCount, linesOf } from '../../core/base/text.ts'
import { alignFieldKey, insertFieldLimit } from '../../core/inserts/kinds.ts'
import { findInsertPage } from '../../core/inserts/pages.ts'
import { insertText } from '../../core/inserts/texts.ts'
import { INSERT_TITLE_REGION } from '../../core/page/regions.ts'
import { tellFull } from '../../ui/input/limits.ts'
import { isTouchForm } from '../../ui/state/device.ts'
import { beginEdit, useIsEditing, writing } from '../../ui/state/editing.ts'
import { RuledTextField } from '../fields/ruled-field.tsx'
import type { RuledSlots, RuledTextFieldProps } from '../fields/ruled-slots.ts'
import { usePaperView } from '../frame/page-context.ts'
import { useMakingWay } from './make-way.ts'
import type { InsertProps } from './shown-insert.ts'
import { insertFieldPlace, saveInsertField, useInsertText } from './writing.ts'
import { insertEditKey } from '../../store/edit-keys.ts'

type Passed =
  | 'placeholder'
  | 'oneLine'
  | 'fitOneLine'
  | 'title'
  | 'faint'
  | 'label'
  | 'ink'
  | 'keyboard'
  | 'onContextMenu'

export interface InsertTextFieldProps extends InsertProps, Pick<RuledTextFieldProps, Passed> {
  readonly field: string
  readonly region: RuledSlots
  /** In place of the stored alignment. */
  readonly align?: string
  readonly noAlign?: boolean
  /** How many rows of this text can be pressed; all without it. */
  readonly hitRows?: (stored: string) => number
  readonly shown?: (stored: string) => string
  /** What is stored of a text that is typed here, by default all of it. The field shows the rest as long as one writes in it. */
  readonly storedOf?: (typed: string) => string
  /** Of a field that shares its line with others: its name, what stands in all of them, and the same field of the next free line. */
  readonly line?: { readonly name: string; readonly text: string; readonly nextFree: () => string | null }
  /** Where Enter goes on writing, from a written line or a new one; null below the last line. */
  readonly nextField?: (written: boolean) => string | null
  /** The same for the "next" key of a soft keyboard. */
  readonly nextByThumb?: (written: boolean) => string | null
}

export function InsertTextField(props: InsertTextFieldProps) {
  const { page, field, region, align, noAlign, hitRows, shown, line, nextField, nextByThumb, storedOf, ...passed } =
    props
  const value = useInsertText(page, field)
  const storedAlign = useInsertText(page, alignFieldKey(field))
  const place = insertFieldPlace(page)
  const printed = usePaperView().mode === 'print'
  const fieldKey = insertEditKey(page.pageId, field)
  const { noteTyped } = useMakingWay({
    fieldKey,
    value,
    line,
    moveOn() {
      const next = line ? line.nextFree() : nextField?.(false)
      if (!next) return null
      const nextKey = insertEditKey(page.pageId, next)
      beginEdit(nextKey)
      return nextKey
    },
  })
  const editing = useIsEditing(fieldKey)
  const [, redraw] = useReducer((count: number) => count + 1, 0)
  const { typed } = writing
  const holdsMore = editing && storedOf && typed !== null && storedOf(typed) === value
  return (
    <RuledTextField
      {...passed}
      value={holdsMore ? typed : value}
      fieldKey={fieldKey}
      slots={region}
      max={insertFieldLimit(field, page.entry.kind)}
      interactive={page.live}
      al={align ?? storedAlign}
      // On paper the text goes on on a further sheet.
      ellipsis={!printed || region.count === 1}
      onChange={(text, chosen) => {
        const stored = storedOf?.(text) ?? text
        noteTyped(text)
        if (stored !== text) redraw()
        return place.write(field, stored, chosen)
      }}
      onTrim={() => place.trim(field)}
      {...(!noAlign && { onAlign: (chosen) => place.align(field, chosen) })}
      {...(hitRows && { hitRows: hitRows(value) })}
      {...(shown && { shown: shown(value) })}
      {...(nextField && {
        nextKey(written) {
          const next = ((isTouchForm() && nextByThumb) || nextField)(written)
          return next && insertEditKey(page.pageId, next)
        },
      })}
    />
  )
}

const { one, left, width } = INSERT_TITLE_REGION
const titleRegion: RuledSlots = { ...one, left, width }

interface InsertTitleFieldProps extends InsertProps {
  readonly placeholder?: string
  /** The text below it, which takes the lines of a list that is pasted here. */
  readonly below?: string
}

export function InsertTitleField({ page, placeholder, below }: InsertTitleFieldProps) {
  const label = insertText('title')
  const paste = (event: ClipboardEvent) => {
    const lines = linesOf(event.clipboardData.getData('text/plain').trim())
    if (!below || lines.length <= INSERT_TITLE_REGION.maxLines) return
    event.preventDefault()
    event.stopPropagation()
    const area = event.target as HTMLTextAreaElement
    const isFree = area.selectionEnd - area.selectionStart === area.value.length
    const there = findInsertPage(page.planner.getState().data, page.pageId)?.item[below]
    const text = [...(there ? [there] : []), ...lines.slice(isFree ? 1 : 0)].join('\n')
    if (charCount(text) > insertFieldLimit(below, page.entry.kind)) tellFull(area)
    page.planner.inHistoryGroup(null, () => {
      if (isFree) document.execCommand('insertText', false, lines[0])
      saveInsertField(page, below, text, { typing: false })
    })
  }
  return (
    <div onPasteCapture={paste}>
      <InsertTextField
        page={page}
        field="title"
        region={titleRegion}
        title
        label={label}
        placeholder={placeholder ?? label}
      />
    </div>
  )
}
