// Name, colour and counting of one pen, beside the palette that asked for it.

import {
  type MouseEvent,
  type Ref,
  useEffect,
  useId,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
  useState,
} from 'react'
import { createPortal } from 'react-dom'
import { getBridge } from '../../bridge/current.ts'
import type { PenChange } from '../../core/edits/pens.ts'
import { MAX_PEN_NAME, mergePendingPenChange, PEN_SWATCHES, type PenPendingChange } from '../../core/pens/new-pen.ts'
import { isPenUsed } from '../../core/pens/pen-sets.ts'
import type { Category } from '../../core/records/types.ts'
import { translate } from '../../core/texts/translate.ts'
import { plannerStore, usePlannerStore } from '../../store/planner-store.ts'
import { sharedStore } from '../../store/shared/view-state.ts'
import { KitButton } from '../../ui/controls/buttons.tsx'
import { FormField } from '../../ui/controls/fields.tsx'
import { FlatCheck } from '../../ui/controls/switches.tsx'
import { takePress } from '../../ui/input/gate.ts'
import { isWritten, opensPanel } from '../../ui/input/press.ts'
import { LAYERS } from '../../ui/look/layers.ts'
import { placeBesidePalette } from '../../ui/overlays/beside-palette.ts'
import { overlayPlace, useEscape, useLatest } from '../../ui/overlays/floating.tsx'
import { isTouchForm } from '../../ui/state/device.ts'
import { overlayStore, useOverlay } from '../../ui/state/overlay-requests.ts'
import { choosePen } from '../../ui/state/tool.ts'
import { isOnPage } from '../gestures/long-press.ts'
import { ColourField } from './pen-art.tsx'
import { PenChangeChoice } from './pen-change-choice.tsx'
import './pens.css'

const WIDTH = 240
const HEIGHT = 250
/** With the question about the past. */
const MOST_HEIGHT = 420
/** A question that came with the press on another pen has not been read yet. */
const READ_MS = 1000

/** Otherwise the name would leave its field, and be asked about, by the same press that closes the editor. */
const keepFocus = (event: MouseEvent) => event.preventDefault()

/** Shows the editor when a pen asks for it. The touch forms open the settings instead. */
export function PenPopoverHost() {
  const asked = useOverlay((overlays) => overlays.pen)
  const [request, setRequest] = useState(asked)
  const editor = useRef<PenEditor>(null)
  useLayoutEffect(() => {
    // Another pen waits until the question about a new name has been seen.
    if (!request || !asked || asked.id === request.id || editor.current?.givesWay()) setRequest(asked)
  }, [asked, request])
  const next = () => (asked && asked.id !== request?.id ? setRequest(asked) : overlayStore.getState().close())
  const pen = usePlannerStore((planner) => planner.data.prefs.categories.find((other) => other.id === request?.id))
  const book = usePlannerStore((planner) => planner.dataOf)
  const touch = isTouchForm()
  useEffect(() => {
    if (!request || !touch) return
    overlayStore.getState().close()
    getBridge().shell.openSettings('pens')
  }, [request, touch])
  return request && pen && !touch ? (
    <PenQuickEditor ref={editor} key={`${book} ${pen.id}`} pen={pen} anchorY={request.anchorY} onAnswer={next} />
  ) : null
}

interface PenEditor {
  /** For another pen. A new name asks about the past first, and puts that question before the person. */
  givesWay(): boolean
}

interface PenQuickEditorProps {
  readonly ref?: Ref<PenEditor>
  readonly pen: Category
  readonly anchorY: number | null
  readonly onAnswer?: () => void
}

export function PenQuickEditor({ ref, pen, anchorY, onAnswer = overlayStore.getState().close }: PenQuickEditorProps) {
  const { id, name, hex, counts } = pen
  const [typed, setTyped] = useState(name)
  const [pending, setPending] = useState<PenPendingChange | null>(null)
  const [place] = useState(() => placeBesidePalette(anchorY, { width: WIDTH, height: MOST_HEIGHT }, HEIGHT))
  const panel = useRef<HTMLDivElement>(null)
  const askedAt = useRef(0)
  const [isPut, setIsPut] = useState(false)
  const close = () => overlayStore.getState().close()
  const isUsed = () => isPenUsed(plannerStore.getState().data, id)
  const run = useId()
  const update = (patch: PenChange) => plannerStore.inRun(run, () => plannerStore.updateCategory(id, patch))

  const change = (patch: PenPendingChange): PenPendingChange | null => {
    if (!isUsed()) {
      update(patch)
      return null
    }
    const next = mergePendingPenChange(pen, pending, patch)
    if (next && !pending) askedAt.current = performance.now()
    setPending(next)
    return next
  }
  const fillBlankName = () => {
    if (typed.trim()) return false
    const place = plannerStore.getState().data.prefs.categories.findIndex((other) => other.id === id) + 1
    const blank = translate('형광펜 {0}', { 0: place })
    setTyped(blank)
    update({ name: blank })
    return true
  }
  const giveUp = () => {
    fillBlankName()
    close()
  }
  /**
   * A new name that the question about the past has not been asked for brings it first. Whoever leaves that without an answer has renamed
   * the pen all the same: the past stays as it is.
   */
  const leave = () => {
    const isNew = !fillBlankName() && typed !== (pending?.name ?? name) && isUsed()
    const waits = isNew ? change({ name: typed }) : pending
    if (isNew && waits?.name !== undefined) return
    if (waits) keep('forward', waits)
    close()
  }
  const onEnter = () => {
    const waits = !fillBlankName() && typed !== name && isUsed() ? change({ name: typed }) : pending
    if (!waits) close()
  }
  const keep = (scope: 'forward' | 'all', patch: PenPendingChange) => {
    const { category, tool } = sharedStore.getState()
    const next = plannerStore.editPen(id, patch, scope)
    if (next !== id && category === id && tool === 'pen') choosePen(next)
  }
  const decide = (scope: 'forward' | 'all') => {
    keep(scope, pending ?? {})
    onAnswer()
  }

  useImperativeHandle(ref, () => ({
    givesWay() {
      const isNew = typed.trim() !== '' && typed !== (pending?.name ?? name) && isUsed()
      const waits = isNew ? change({ name: typed }) : pending
      if (!waits) return true
      if (isNew || performance.now() - askedAt.current < READ_MS) {
        // What is typed now is meant for the other pen.
        setIsPut(true)
        return false
      }
      keep('forward', waits)
      return true
    },
  }))
  useEffect(() => {
    if (isPut) panel.current?.querySelector<HTMLElement>('.pn-choice button')?.focus()
  }, [isPut])
  /** As the window closes nobody answers any more. */
  const away = useLatest(() => {
    const isNew = typed.trim() !== '' && typed !== (pending?.name ?? name) && isUsed()
    const waits = isNew ? mergePendingPenChange(pen, pending, { name: typed }) : pending
    if (!waits) return
    keep('forward', waits)
    close()
  })
  useEffect(() => plannerStore.beforeLeaving(() => away.current()), [away])
  useEscape(giveUp)
  const latest = useLatest(leave)
  useEffect(() => {
    const onPress = (event: PointerEvent) => {
      if (panel.current?.contains(event.target as Node)) return
      latest.current()
      // On the page it also begins a line or opens a menu, but neither paints nor ticks.
      if (isOnPage(event.target) && !isWritten(event.target) && !opensPanel(event.target)) takePress(event)
    }
    addEventListener('pointerdown', onPress, true)
    return () => removeEventListener('pointerdown', onPress, true)
  }, [latest])

  const shown = pending?.hex ?? hex
  return createPortal(
    <div
      ref={panel}
      className="qm-float pn-editor"
      role="dialog"
      aria-label={translate('형광펜')}
      data-keep-focus=""
      style={{ left: place.x, top: place.y, width: WIDTH, zIndex: LAYERS.modal }}
    >
      <header onMouseDown={keepFocus}>
        <i style={{ background: `#${shown}` }} />
        <strong>{translate('형광펜')}</strong>
        <KitButton small kind="icon" icon="close" title={translate('닫기')} onClick={leave} />
      </header>
      <FormField
        autoFocus
        value={typed}
        maxLength={MAX_PEN_NAME}
        placeholder={translate('이름')}
        label={translate('형광펜 이름')}
        onChange={(text) => {
          setTyped(text)
          if (text.trim() && !isUsed()) update({ name: text })
        }}
        onEnter={onEnter}
        onBlur={() => {
          if (!fillBlankName() && isUsed()) change({ name: typed })
        }}
      />
      <div className="pn-line">
        <span>{translate('색')}</span>
        <ColourField
          hex={shown}
          label={translate('색')}
          title={translate('다른 색 고르기')}
          onChange={(colour) => change({ hex: colour })}
        />
      </div>
      <div className="pn-swatches">
        {PEN_SWATCHES.map((colour) => (
          <button
            key={colour}
            type="button"
            className="qm-ui"
            title={`#${colour}`}
            aria-label={translate('색 #{h}', { h: colour })}
            aria-pressed={colour === shown.toUpperCase()}
            style={{ background: `#${colour}` }}
            onClick={() => change({ hex: colour })}
          />
        ))}
      </div>
      <FlatCheck
        on={counts}
        label={translate('TOTAL TIME 에 포함')}
        title={translate('켜면 이 펜으로 칠한 시간이 하루 TOTAL TIME 에 더해져요')}
        onChange={(on) => update({ counts: on })}
      />
      {pending && (
        <PenChangeChoice
          onForward={() => decide('forward')}
          onAll={() => decide('all')}
          onCancel={() => {
            setPending(null)
            setIsPut(false)
            setTyped(name)
          }}
        />
      )}
      <button
        type="button"
        className="qm-ui pn-link"
        onMouseDown={keepFocus}
        onClick={() => {
          leave()
          getBridge().shell.openSettings('pens')
        }}
      >
        {translate('형광펜 전체 관리…')}
      </button>
    </div>,
    overlayPlace(),
  )
}
