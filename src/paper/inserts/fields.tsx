// The fields that every kind of inserted page is written in. Each follows only its own text.

import { type ClipboardEvent, useEffect, useLayoutEffect, useReducer, useRef } from 'react'
import { flushSync } from 'react-dom'
import { cutCharacters, linesOf } from '../../core/base/text.ts'
import { alignFieldKey, INSERT_LIMITS, insertFieldLimit } from '../../core/inserts/kinds.ts'
import { insertText } from '../../core/inserts/texts.ts'
import { INSERT_TITLE_REGION } from '../../core/page/regions.ts'
import { pressKey, typeWords } from '../../ui/input/keyboard.ts'
import { SPILL } from '../../ui/input/limits.ts'
import { isTouchForm } from '../../ui/state/device.ts'
import { beginEdit, goOnWith, useIsEditing, writing } from '../../ui/state/editing.ts'
import { RuledTextField } from '../fields/ruled-field.tsx'
import type { RuledSlots, RuledTextFieldProps } from '../fields/ruled-slots.ts'
import { usePaperView } from '../frame/page-context.ts'
import { useMakingWay } from './make-way.ts'
import type { InsertProps, ShownInsert } from './shown-insert.ts'
import { insertFieldPlace, saveInsertField, useInsertText } from './writing.ts'
import { insertEditKey } from '../../store/edit-keys.ts'

type Passed =
  | 'placeholder'
  | 'isValue'
  | 'oneLine'
  | 'fitOneLine'
  | 'title'
  | 'faint'
  | 'label'
  | 'ink'
  | 'keyboard'
  | 'onContextMenu'
  | 'freeAbove'
  | 'beside'
  | 'newLine'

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
  /** Hears each text before that. */
  readonly onTyped?: (typed: string) => void
  /** Of a field that shares its line with others: its name, what stands in all of them, and the same field of the next free line. */
  readonly line?: { readonly name: string; readonly text: string; readonly nextFree: () => string | null }
  /** Where Enter goes on writing, from a written line or a new one; null below the last line. */
  readonly nextField?: (written: boolean) => string | null
  /** The same for the "next" key of a soft keyboard. */
  readonly nextByThumb?: (written: boolean) => string | null
}

export function InsertTextField(props: InsertTextFieldProps) {
  const { storedOf, onTyped, ...rest } = props
  const { page, field, region, align, noAlign, hitRows, shown, line, nextField, nextByThumb, ...passed } = rest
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
      // Below a title stands a text that may have words already.
      beginEdit(nextKey, 'other', line ? undefined : 'below')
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
        onTyped?.(text)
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

/**
 * Whoever has begun a second line with Enter means the text below the title, once there is more of it than a title takes: unless that line is
 * not `isNew`, it goes along.
 */
function goBelowTitle(page: ShownInsert, words: string, isNew: boolean): void {
  const title = writing.field as HTMLTextAreaElement
  const [first = '', second = ''] = title.value.split('\n')
  if (!title.value.includes('\n')) {
    title.setSelectionRange(first.length, first.length)
    flushSync(() => document.execCommand('insertText', false, '\n'))
  }
  // From the second line Enter leads on.
  pressKey(title)
  if (isNew) saveInsertField(page, 'title', first, { typing: false })
  const below = writing.field as HTMLTextAreaElement
  const written = below.value.trimEnd()
  if (written) {
    if (below.enterKeyHint !== 'enter') goOnWith(null)
    below.setSelectionRange(written.length, below.value.length)
    typeWords('\n')
  }
  // One letter more than any text takes: it is told that the rest finds no room.
  typeWords(cutCharacters(isNew ? second + words : words, INSERT_LIMITS.text + 1))
}

interface InsertTitleFieldProps extends InsertProps {
  readonly placeholder?: string
  /** The text that Enter leads to, where that is not what comes next on the page. */
  readonly below?: string
}

export function InsertTitleField({ page, placeholder, below }: InsertTitleFieldProps) {
  const label = insertText('title')
  const frame = useRef<HTMLDivElement>(null)
  const { planner } = page
  const editing = useIsEditing(insertEditKey(page.pageId, 'title'))
  /** Some of the second line is there since before the writing began. */
  const hasOldLine = useRef(false)
  useLayoutEffect(() => {
    if (!editing) return
    hasOldLine.current = writing.start?.includes('\n') ?? false
    const onBeforeInput = ({ target }: Event) => {
      const { value, selectionStart, selectionEnd } = target as HTMLTextAreaElement
      hasOldLine.current &&= /\n./.test(value.slice(0, selectionStart) + value.slice(selectionEnd))
    }
    const place = frame.current!
    place.addEventListener('beforeinput', onBeforeInput)
    return () => place.removeEventListener('beforeinput', onBeforeInput)
  }, [editing])
  useEffect(() => {
    const onSpill = (event: Event) => {
      const { value, selectionEnd } = event.target as HTMLTextAreaElement
      const isAtEnd = selectionEnd === value.length
      if (!isAtEnd || !value.includes('\n') || hasOldLine.current) return
      event.preventDefault()
      queueMicrotask(() =>
        planner.inHistoryGroup(null, () => goBelowTitle(page, (event as CustomEvent<string>).detail, true)),
      )
    }
    const place = frame.current!
    place.addEventListener(SPILL, onSpill)
    return () => place.removeEventListener(SPILL, onSpill)
  }, [planner, page])
  const paste = (event: ClipboardEvent) => {
    const text = event.clipboardData.getData('text/plain').replace(/^\s+/, '')
    const [first, ...rest] = linesOf(text)
    const area = event.target as HTMLTextAreaElement
    const isFree = area.selectionEnd - area.selectionStart === area.value.length
    if (linesOf((isFree ? '' : area.value) + text.trimEnd()).length <= INSERT_TITLE_REGION.maxLines) return
    event.preventDefault()
    event.stopPropagation()
    planner.inHistoryGroup(null, () => {
      if (isFree) document.execCommand('insertText', false, first)
      goBelowTitle(page, isFree ? rest.join('\n') : text, !hasOldLine.current)
    })
  }
  return (
    <div ref={frame} onPasteCapture={paste}>
      <InsertTextField
        page={page}
        field="title"
        region={titleRegion}
        title
        {...(below && { nextField: () => below })}
        label={label}
        placeholder={placeholder ?? label}
      />
    </div>
  )
}
