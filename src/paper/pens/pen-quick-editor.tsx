// Name, colour and counting of one pen, beside the palette that asked for it.

import {
  type KeyboardEvent,
  type MouseEvent,
  type Ref,
  useEffect,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
  useState,
} from 'react'
import { createPortal } from 'react-dom'
import { getBridge } from '../../bridge/current.ts'
import { MAX_PEN_NAME, mergePendingPenChange, PEN_SWATCHES, type PenPendingChange } from '../../core/pens/new-pen.ts'
import { isPenUsed } from '../../core/pens/pen-sets.ts'
import type { Category } from '../../core/records/types.ts'
import { translate } from '../../core/texts/translate.ts'
import { plannerStore, usePlannerStore } from '../../store/planner-store.ts'
import { sharedStore } from '../../store/shared/view-state.ts'
import { KitButton } from '../../ui/controls/buttons.tsx'
import { FlatCheck } from '../../ui/controls/switches.tsx'
import { isComposing } from '../../ui/input/composition.ts'
import { takePress } from '../../ui/input/gate.ts'
import { isWritten } from '../../ui/input/press.ts'
import { LAYERS } from '../../ui/look/layers.ts'
import { placeBesidePalette } from '../../ui/overlays/beside-palette.ts'
import { overlayPlace, useEscape, useLatest } from '../../ui/overlays/floating.tsx'
import { isTouchForm } from '../../ui/state/device.ts'
import { overlayStore, useOverlay } from '../../ui/state/overlay-requests.ts'
import { choosePen } from '../../ui/state/tool.ts'
import { isOnPage } from '../gestures/long-press.ts'
import { ColourField } from './pen-art.tsx'
import { PenChangeChoice } from './pen-change-choice.tsx'
import '../../ui/controls/fields.css'
import './pens.css'

const WIDTH = 240
const HEIGHT = 250
/** With the question about the past. */
const MOST_HEIGHT = 420

/** Otherwise the name would leave its field, and be asked about, by the same press that closes the editor. */
const keepFocus = (event: MouseEvent) => event.preventDefault()

/** Shows the editor when a pen asks for it. The touch forms open the settings instead. */
export function PenPopoverHost() {
  const asked = useOverlay((overlays) => overlays.pen)
  const [request, setRequest] = useState(asked)
  const editor = useRef<PenEditor>(null)
  useLayoutEffect(() => {
    // A new name is answered for before another pen takes the editor.
    if (request && asked && asked.id !== request.id && editor.current?.asksFirst())
      overlayStore.getState().openPen(request.id, request.anchorY)
    else setRequest(asked)
  }, [asked, request])
  const pen = usePlannerStore((planner) => planner.data.prefs.categories.find((other) => other.id === request?.id))
  const book = usePlannerStore((planner) => planner.dataOf)
  const touch = isTouchForm()
  useEffect(() => {
    if (!request || !touch) return
    overlayStore.getState().close()
    getBridge().shell.openSettings('pens')
  }, [request, touch])
  return request && pen && !touch ? (
    <PenQuickEditor ref={editor} key={`${book} ${pen.id}`} pen={pen} anchorY={request.anchorY} />
  ) : null
}

interface PenEditor {
  /** Whether the question about the past stands open; a new name brings it. */
  asksFirst(): boolean
}

interface PenQuickEditorProps {
  readonly ref?: Ref<PenEditor>
  readonly pen: Category
  readonly anchorY: number | null
}

export function PenQuickEditor({ ref, pen, anchorY }: PenQuickEditorProps) {
  const { id, name, hex, counts } = pen
  const [typed, setTyped] = useState(name)
  const [pending, setPending] = useState<PenPendingChange | null>(null)
  const [place] = useState(() => placeBesidePalette(anchorY, { width: WIDTH, height: MOST_HEIGHT }, HEIGHT))
  const panel = useRef<HTMLDivElement>(null)
  const close = () => overlayStore.getState().close()
  const isUsed = () => isPenUsed(plannerStore.getState().data, id)

  const change = (patch: PenPendingChange): PenPendingChange | null => {
    if (!isUsed()) {
      plannerStore.updateCategory(id, patch)
      return null
    }
    const next = mergePendingPenChange(pen, pending, patch)
    setPending(next)
    return next
  }
  const fillBlankName = () => {
    if (typed.trim()) return false
    const place = plannerStore.getState().data.prefs.categories.findIndex((other) => other.id === id) + 1
    const blank = translate('형광펜 {0}', { 0: place })
    setTyped(blank)
    plannerStore.updateCategory(id, { name: blank })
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
    if (waits) decide('forward', waits)
    else close()
  }
  const onEnter = (event: KeyboardEvent) => {
    if (event.key !== 'Enter' || isComposing(event)) return
    event.preventDefault()
    const waits = !fillBlankName() && typed !== name && isUsed() ? change({ name: typed }) : pending
    if (!waits) close()
  }
  const decide = (scope: 'forward' | 'all', patch = pending) => {
    const { category, tool } = sharedStore.getState()
    const next = plannerStore.editPen(id, patch ?? {}, scope)
    if (next !== id && category === id && tool === 'pen') choosePen(next)
    close()
  }

  useImperativeHandle(ref, () => ({
    asksFirst: () =>
      pending !== null || (typed.trim() !== '' && typed !== name && isUsed() && change({ name: typed }) !== null),
  }))
  /** As the window closes nobody answers any more. */
  const away = useLatest(() => {
    const isNew = typed.trim() !== '' && typed !== (pending?.name ?? name) && isUsed()
    const waits = isNew ? mergePendingPenChange(pen, pending, { name: typed }) : pending
    if (waits) decide('forward', waits)
  })
  useEffect(() => plannerStore.beforeLeaving(() => away.current()), [away])
  useEscape(giveUp)
  const latest = useLatest(leave)
  useEffect(() => {
    const onPress = (event: PointerEvent) => {
      if (panel.current?.contains(event.target as Node)) return
      latest.current()
      // On the page it also begins a line, but neither paints nor ticks.
      if (isOnPage(event.target) && !isWritten(event.target)) takePress(event)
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
      <input
        autoFocus
        className="qm-ui kit-field"
        value={typed}
        data-limit={MAX_PEN_NAME}
        placeholder={translate('이름')}
        aria-label={translate('형광펜 이름')}
        onChange={(event) => {
          setTyped(event.target.value)
          if (event.target.value.trim() && !isUsed()) plannerStore.updateCategory(id, { name: event.target.value })
        }}
        onKeyDown={onEnter}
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
        onChange={(on) => plannerStore.updateCategory(id, { counts: on })}
      />
      {pending && (
        <PenChangeChoice
          onForward={() => decide('forward')}
          onAll={() => decide('all')}
          onCancel={() => {
            setPending(null)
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
