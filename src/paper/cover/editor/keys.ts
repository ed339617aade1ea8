// The keys of the cover editor. None of them goes on to the planner behind it.
import { ANGLE_STEP } from '../../../core/cover/boxes.ts'
import {
  duplicateCoverItem,
  moveCoverItem,
  removeCoverItem,
  reorderCoverItem,
  resizeCoverItem,
  rotateCoverItem,
} from '../../../store/cover-editor/items.ts'
import { chooseCoverItem, commitCoverWriting, endCoverEditing } from '../../../store/cover-editor/pending.ts'
import { closeCoverEditor } from '../../../store/cover-editor/run.ts'
import { coverEditor } from '../../../store/cover-editor/state.ts'
import { storedLayer, storedLayers } from '../../../store/cover-editor/steps.ts'
import { isComposing } from '../../../ui/input/composition.ts'
import { focusables } from '../../../ui/input/focus.ts'
import { ARROW_DELTAS, keyCodeOf, zoomKeyStep } from '../../../ui/input/key-code.ts'
import { activateLayer, walkSteps } from './actions.ts'
import { type StageView, ZOOM_STEP } from './stage/view.ts'

/**
 * Turns key presses into selections, edits and zooming. `down` lets #take try a press, and the
 * browser's own reaction is stopped only if that returns true. Text fields come first, then
 * commands with Ctrl or Meta, then the keys that a focused control needs, and last the plain keys
 * for the selected layer. Selection and mode are read afresh from the store at each press, while
 * held arrows and the space bar are remembered until `up` or `forget` clears them.
 */
export const RESIZE_STEP = 1.1
/**
 * Distance of one arrow press, the wide one with Shift: a delta of 1 moves the layer by 2 or by
 * 20.
 */
export const NUDGE = { fine: 2, wide: 20 }

const CONTROLS = '.ce-head, .ce-tabs, .ce-panel, .ce-foot, .ce-bar, .ce-tools'
/**
 * Left to the browser while the focus is in one of the areas above, or Enter could not press a
 * button there and Tab would walk the layers. Keys that are not listed, such as Delete, still act
 * on the selected layer.
 */
const keysOfControls = ['Tab', 'Enter', ' ', 'Home', 'End', 'PageUp', 'PageDown', ...Object.keys(ARROW_DELTAS)]

/**
 * Sliders, checkboxes, radios and buttons are inputs without text, so shortcuts keep working while
 * one of them has the focus.
 */
export const isTypedInto = (target: EventTarget | null): boolean =>
  target instanceof Element &&
  target.matches('textarea, input:not([type=range], [type=checkbox], [type=radio], [type=button])')

export class EditorKeys {
  readonly #stage: StageView
  /** The arrow keys that are down. All that they move until the last is let go is one step. */
  #nudge: Set<string> | null = null

  constructor(stage: StageView) {
    this.#stage = stage
  }

  down(event: KeyboardEvent, root: HTMLElement): void {
    // The check for composing comes first: Enter or Escape may belong to an input method that is
    // still putting a character together.
    if (!isComposing(event) && this.#take(event, root)) event.preventDefault()
  }

  up({ key }: KeyboardEvent): void {
    // With two arrows down, letting go of one leaves the same set in use. Only the last one clears
    // it, and the next press then starts a new set and with it a new step. Keys that were never in
    // the set change nothing.
    if (this.#nudge?.delete(key) && !this.#nudge.size) this.#nudge = null
    if (key === ' ') this.#stage.spaceHeld = false
  }

  /** A key that goes up elsewhere is never heard of. */
  forget(): void {
    this.#nudge = null
    this.#stage.spaceHeld = false
  }

  #take(event: KeyboardEvent, root: HTMLElement): boolean {
    const { key, shiftKey } = event
    const target = event.target as HTMLElement
    const command = event.ctrlKey || event.metaKey
    if (isTypedInto(target)) {
      const inPlace = target.matches('.ce-writing')
      // A field keeps every key but Escape, even Ctrl+Z for its own undo. Writing on the cover
      // itself also ends with Ctrl+Enter, since plain Enter belongs to the text.
      if (key !== 'Escape' && !(inPlace && command && key === 'Enter')) return false
      if (inPlace) commitCoverWriting()
      else root.focus({ preventScroll: true })
      return true
    }
    // Has to come before the commands: AltGr reports Ctrl and Alt together on Windows, and
    // characters typed with it would otherwise count as shortcuts.
    if (event.altKey) return false
    if (command) return this.#takeCommand(event)
    const inControls = target.closest(CONTROLS) !== null
    if (inControls && keysOfControls.includes(key)) return false

    const { sel, mode, open } = coverEditor()
    const [layer, way, turn] = [
      storedLayer(sel),
      ARROW_DELTAS[key],
      { BracketLeft: -1, BracketRight: 1 }[keyCodeOf(event)],
    ]
    // Each Escape undoes one thing: first the special mode, then the focus in a control, then the
    // selection, and last the editor itself. A held key repeats, so closing asks for a fresh
    // press. Order matters further down too: Delete is tested before the mode and works in any of
    // them, while turning and moving need 'select'.
    if (mode !== 'select' && (key === 'Escape' || key === 'Enter')) endCoverEditing()
    else if (key === 'Escape') {
      if (inControls) root.focus({ preventScroll: true })
      else if (sel) chooseCoverItem(null)
      else if (!open?.embedded && !event.repeat) closeCoverEditor()
    } else if (key === 'Tab') walkLayers(shiftKey, root)
    else if (key === ' ') this.#stage.spaceHeld = true
    else if (!layer) return false
    else if (key === 'Enter') activateLayer(layer)
    else if (key === 'Delete' || key === 'Backspace') removeCoverItem(layer)
    else if (mode !== 'select') return false
    else if (turn) rotateCoverItem(layer, turn * (shiftKey ? ANGLE_STEP : 1))
    else if (way) {
      const step = shiftKey ? NUDGE.wide : NUDGE.fine
      // The set is made by the first arrow and handed over with each move, so that moves of one
      // hold can be told from those of the next.
      moveCoverItem(layer, way[0] * step, way[1] * step, (this.#nudge ??= new Set()).add(key))
    } else return false
    return true
  }

  #takeCommand(event: KeyboardEvent): boolean {
    const [code, larger] = [keyCodeOf(event), zoomKeyStep(event)]
    const { sel, mode } = coverEditor()
    // Outside 'select' the layer counts as absent, so the zoom keys then change the view and not
    // the size of the layer.
    const layer = mode === 'select' ? sel : null
    if (code === 'KeyZ' || code === 'KeyY') walkSteps(code === 'KeyY' || event.shiftKey ? 'redo' : 'undo')
    else if (code === 'Digit0' || code === 'Numpad0') this.#stage.fit()
    else if (larger && layer) resizeCoverItem(layer, RESIZE_STEP ** larger)
    else if (larger) this.#stage.zoomBy(ZOOM_STEP ** larger)
    else if (layer && code === 'KeyD') duplicateCoverItem(layer)
    else if (layer && code.startsWith('Bracket')) reorderCoverItem(layer, code === 'BracketRight')
    else return false
    return true
  }
}

/** From the top of the stack down, and at either end on to the controls. */
function walkLayers(backwards: boolean, root: HTMLElement): void {
  const layers = backwards ? storedLayers() : storedLayers().toReversed()
  // With nothing selected findIndex gives -1, so the walk starts at index 0. Of three layers a, b,
  // c, forwards runs c, b, a; after a the index is 3, nothing is found there, and the focus moves
  // on to the controls.
  const next = layers[layers.findIndex(({ id }) => id === coverEditor().sel?.id) + 1]
  if (next) return chooseCoverItem(next)
  // Forwards leads to the first control of the panel, or of the tabs if no panel is there.
  // Backwards leads to the last of the tabs.
  const controls = (backwards ? null : root.querySelector('.ce-panel-body')) ?? root.querySelector('.ce-tabs')!
  focusables(controls)
    .at(backwards ? -1 : 0)
    ?.focus()
}
