// Name, colour and counting of one pen, beside the palette that asked for it.

import { type KeyboardEvent, type MouseEvent, useEffect, useId, useRef, useState } from 'react'
import { createPortal } from 'react-dom'
import { getBridge } from '../../bridge/current.ts'
import type { PenChange } from '../../core/edits/pens.ts'
import { MAX_PEN_NAME, mergePendingPenChange, PEN_SWATCHES, type PenPendingChange } from '../../core/pens/new-pen.ts'
import { isPenUsed } from '../../core/pens/pen-sets.ts'
import type { Category } from '../../core/records/types.ts'
import { translate } from '../../core/texts/translate.ts'
import { plannerStore, usePlannerStore } from '../../store/planner-store.ts'
import { KitButton } from '../../ui/controls/buttons.tsx'
import { FormField } from '../../ui/controls/fields.tsx'
import { FlatCheck } from '../../ui/controls/switches.tsx'
import { isEnterKey } from '../../ui/input/composition.ts'
import { takePress } from '../../ui/input/gate.ts'
import { isWritten, opensPanel } from '../../ui/input/press.ts'
import { LAYERS } from '../../ui/look/layers.ts'
import { placeBesidePalette } from '../../ui/overlays/beside-palette.ts'
import {
  overlayPlace,
  useClosedWithPage,
  useEscape,
  useLatest,
  useLeftForTool,
  usePlacement,
} from '../../ui/overlays/floating.tsx'
import { isTouchForm } from '../../ui/state/device.ts'
import { HOLD_MS } from '../../ui/state/form.ts'
import { overlayStore, useOverlay } from '../../ui/state/overlay-requests.ts'
import { isOnPage } from '../gestures/long-press.ts'
import { ColourField } from './pen-art.tsx'
import { PenChangeAlert, PenChangeChoice } from './pen-change-choice.tsx'
import {
  answer,
  answerAll,
  ask,
  changeAndAsk,
  changeOf,
  holdQuestions,
  leaveUnanswered,
  nextQuestion,
  type PenQuestion,
  usePenQuestions,
} from './pen-question.ts'
import './pens.css'

const WIDTH = 240
const HEIGHT = 250
/** With the question about the past. */
const MOST_HEIGHT = 445

/** Otherwise the name would leave its field, and be asked about, by the same press that closes the editor or answers. */
const keepFocus = (event: MouseEvent) => event.preventDefault()

/**
 * A change of colour alone carries no name, so the one in the planner is used, or an empty one if
 * the pen is gone.
 */
const changedName = ({ pen, change }: PenQuestion): string =>
  change.name ?? plannerStore.getState().data.prefs.categories.find(({ id }) => id === pen)?.name ?? ''

/** Shows the editor when a pen asks for it. The touch forms open the settings instead, and only ask what those were left without. */
export function PenPopoverHost() {
  const request = useOverlay((overlays) => overlays.pen)
  const pen = usePlannerStore((planner) => planner.data.prefs.categories.find((other) => other.id === request?.id))
  const book = usePlannerStore((planner) => planner.dataOf)
  // A late request was made for a waiting question and not by a press, so even a touch form shows
  // the question for it instead of the settings.
  const opensSettings = isTouchForm() && !request?.isLate
  // The settings may delete the pen. Its editor would come back with it as that is taken back.
  const isGone = pen === undefined
  // Closing changes a store and therefore waits for an effect. The request has to go in both
  // cases, or it would stay open without anything to show.
  useEffect(() => {
    if (!request || !(opensSettings || isGone)) return
    overlayStore.getState().close()
    if (opensSettings) getBridge().shell.openSettings('pens')
  }, [request, opensSettings, isGone])
  if (!request || !pen || opensSettings) return null
  // Another pen or another planner mounts a new editor, so half-typed text never passes from one
  // pen to the next.
  if (!isTouchForm()) return <PenQuickEditor key={`${book} ${pen.id}`} pen={pen} {...request} />
  return (
    <PenChangeAlert
      key={pen.id}
      title={changeOf(pen.id)?.name ?? pen.name}
      onAway={() => leaveUnanswered(pen.id)}
      onForward={() => answer(pen.id)}
      onAll={() => answer(pen.id, 'all')}
      onCancel={() => ask(pen.id, null)}
    />
  )
}

/**
 * With isLate the editor has come by itself and leaves the focus where it is.
 */
interface PenQuickEditorProps {
  readonly pen: Category
  readonly anchorY: number | null
  readonly isLate?: true
}

/**
 * The name lives in the field until it is handed over, by Enter, blur or leaving. From there a pen
 * with a past goes through a question and a pen without one is written directly. Handlers read the
 * question afresh with changeOf, since the one from the last render may be outdated within the
 * same event.
 */
export function PenQuickEditor({ pen, anchorY, isLate }: PenQuickEditorProps) {
  const { id, name, hex, counts } = pen
  const { waiting } = usePenQuestions()
  const own = waiting.find((asked) => asked.pen === id)
  // Its own question comes first. Otherwise the oldest one of another pen is shown, so that a pen
  // passed over can still be answered from here.
  const question = own ?? nextQuestion()
  const pending = own?.change
  /** Null for what has been handed over: the settings may change it, too. */
  const [typed, setTyped] = useState<string | null>(null)
  // Only null falls through, so an emptied field stays empty while somebody types instead of
  // jumping back to the old name.
  const written = typed ?? pending?.name ?? name
  // An unanswered question stays as a page of another size comes, and the palette is elsewhere then.
  const { ref: panel, style } = usePlacement(() =>
    placeBesidePalette(anchorY, { width: WIDTH, height: MOST_HEIGHT }, HEIGHT),
  )
  const field = useRef<HTMLElement>(null)
  const close = () => overlayStore.getState().close()
  // A pen with a waiting question counts as used, so that a further change joins that question and
  // is not written past it.
  const isUsed = () => changeOf(id) !== null || isPenUsed(plannerStore.getState().data, id)
  const run = useId()
  const update = (patch: PenChange) => plannerStore.inRun(run, () => plannerStore.updateCategory(id, patch))

  const change = (patch: PenPendingChange) => (isUsed() ? changeAndAsk(id, patch) : update(patch))
  /** Whether a new name brings the question now. */
  const askAboutName = () => {
    // Only the next render sees the null; the lines below still work with the text as typed.
    setTyped(null)
    if (!typed?.trim() || typed === (changeOf(id)?.name ?? name) || !isUsed()) return false
    change({ name: typed })
    // Asked again because the change may have cancelled itself out: a name typed back to what it
    // was leaves no question.
    return changeOf(id) !== null
  }
  const fillBlankName = () => {
    if (written.trim()) return
    // Counted from one: a third pen left blank is named with the number 3. This is written without
    // a question.
    const place = plannerStore.getState().data.prefs.categories.findIndex((other) => other.id === id) + 1
    setTyped(null)
    update({ name: translate('형광펜 {0}', { 0: place }) })
  }
  /** A name that is being typed is given up. One that is asked about was written, and stays. */
  const onEscape = () => {
    if (!pending) fillBlankName()
    setTyped(null)
    // Closing also applies a pending change from now on, through the subscription below.
    close()
  }
  const leave = () => {
    fillBlankName()
    // A new name keeps the editor open for its question. Leaving once more finds nothing typed and
    // closes.
    if (!askAboutName()) close()
  }
  const onEnter = () => {
    fillBlankName()
    askAboutName()
    // What is typed on is no part of the name.
    if (changeOf(id)) panel.current?.focus()
    else close()
  }
  /** The next one answers nothing, since it may be one too many, but leads to the answers. */
  const onPanelKey = (event: KeyboardEvent) => {
    // Enter on a button inside bubbles up to here as well and must keep its own effect. Repeats
    // are ignored, so a key held down since the field does not run on to the answers.
    if (event.target !== panel.current || !isEnterKey(event) || event.repeat) return
    // Without this the same press could activate the button that is focused next.
    event.preventDefault()
    panel.current.querySelector<HTMLElement>('.pn-choice button')?.focus()
  }
  const decide = (asked: PenQuestion, scope: 'forward' | 'all') => {
    // Text still in the field joins its own question first, so that one answer covers both, such
    // as a new colour and a name typed after it. For another pen the text stays in the field and
    // typing goes on.
    if (pending) askAboutName()
    answer(asked.pen, scope)
    if (pending) close()
    else field.current?.focus()
  }

  const hold = useLatest(() => {
    // Merged with what already waits, so that a pending colour is kept beside the typed name.
    // Nothing is asked yet; this is only laid on the disk.
    const change = typed?.trim() && isUsed() ? mergePendingPenChange(pen, changeOf(id), { name: typed }) : null
    holdQuestions(...(change ? [{ pen: id, change }] : []))
  })
  useEffect(() => {
    const timer = setInterval(() => hold.current(), HOLD_MS)
    return () => {
      clearInterval(timer)
      // Without the typed name: what was given up must not be asked about at the next start.
      holdQuestions()
    }
  }, [hold])
  const newName = useLatest(askAboutName)
  useEffect(
    () =>
      overlayStore.subscribe(({ pen: next }, before) => {
        // The store also changes for other panels. Closing answers this pen from now on, while a
        // change to another pen only turns the typed name into a question that goes on waiting.
        if (next === before.pen) return
        if (!next) leaveUnanswered(id)
        else if (next.id !== id) newName.current()
      }),
    [id, newName],
  )
  // The order matters: the typed name becomes a question, closing answers it with a notice, and
  // then the questions of all other pens are answered.
  const away = useLatest(() => {
    askAboutName()
    if (changeOf(id)) close()
    answerAll()
  })
  useEffect(() => plannerStore.beforeLeaving(() => away.current()), [away])
  useEscape(onEscape)
  // Nobody has answered yet.
  useClosedWithPage(() => changeOf(id) || leave())
  useLeftForTool(leave)
  const latest = useLatest(leave)
  useEffect(() => {
    // Heard in the capture phase, before the pressed element gets the event, so the name is handed
    // over first and the press can still be taken from the page.
    const onPress = (event: PointerEvent) => {
      if (panel.current?.contains(event.target as Node)) return
      latest.current()
      // On the page it also begins a line or opens a menu, but neither paints nor ticks.
      if (isOnPage(event.target) && !isWritten(event.target) && !opensPanel(event.target)) takePress(event)
    }
    addEventListener('pointerdown', onPress, true)
    return () => removeEventListener('pointerdown', onPress, true)
  }, [latest, panel])

  // The pen in the planner keeps its old colour until the question is answered.
  const shown = pending?.hex ?? hex
  return createPortal(
    <div
      ref={panel}
      className="qm-float pn-editor"
      role="dialog"
      aria-label={translate('형광펜')}
      data-keep-focus=""
      tabIndex={-1}
      onKeyDown={onPanelKey}
      style={{ ...style, width: WIDTH, zIndex: LAYERS.modal }}
    >
      <header onMouseDown={keepFocus}>
        <i style={{ background: `#${shown}` }} />
        <strong>{translate('형광펜')}</strong>
        <KitButton small kind="icon" icon="close" title={translate('닫기')} onClick={leave} />
      </header>
      <FormField
        autoFocus={!isLate}
        selects
        field={field}
        value={written}
        maxLength={MAX_PEN_NAME}
        placeholder={translate('이름')}
        label={translate('형광펜 이름')}
        onChange={(text) => {
          setTyped(text)
          // Blank text is not written, so a pen without a past keeps its last name until the field
          // is left.
          if (text.trim() && !isUsed()) update({ name: text })
        }}
        onEnter={onEnter}
        onBlur={() => {
          // Blank text has to be dealt with first, since the next step clears what was typed and
          // asks nothing about a blank.
          fillBlankName()
          askAboutName()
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
      {question && (
        <div onMouseDown={keepFocus}>
          <PenChangeChoice
            {...(!pending && { title: changedName(question) })}
            onForward={() => decide(question, 'forward')}
            onAll={() => decide(question, 'all')}
            onCancel={() => {
              ask(question.pen, null)
              // The field goes back to the name in the planner. Text typed beside the question of
              // another pen stays.
              if (pending) setTyped(null)
            }}
          />
        </div>
      )}
      <button
        type="button"
        className="qm-ui pn-link"
        onMouseDown={keepFocus}
        onClick={() => {
          // Hands the typed name over before the settings open, where the pen may be changed as
          // well.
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
