// What pointers do on the stage. While one moves, only the editor's view changes; letting go stores the result as one step.
import { createStore } from 'zustand/vanilla'
import type { Point } from '../../../../core/base/rect.ts'
import {
  angleFromPointer,
  boxHolds,
  type Corner,
  type Edge,
  handlePoint,
  snapBoxMove,
  snapLines,
  turnedBy,
} from '../../../../core/cover/boxes.ts'
import { coverFrameGeometry } from '../../../../core/cover/frames.ts'
import { layerImageOf } from '../../../../core/cover/images.ts'
import { COVER_FRAME, panCoverCrop, zoomCoverCrop } from '../../../../core/cover/layer-crop.ts'
import { backgroundImageOf, type CoverLayer } from '../../../../core/cover/model.ts'
import { coverText } from '../../../../core/cover/texts.ts'
import type { HandFontId } from '../../../../core/lettering/fonts.ts'
import { placeCoverLayer } from '../../../../store/cover-editor/items.ts'
import {
  chooseCoverItem,
  commitCoverWriting,
  endCoverEditing,
  showCrop,
  shownCrop,
} from '../../../../store/cover-editor/pending.ts'
import { coverEditor, openCoverContext, setCoverView } from '../../../../store/cover-editor/state.ts'
import { storedLayer, storedLayers } from '../../../../store/cover-editor/steps.ts'
import { activateLayer } from '../actions.ts'
import { itemBox, posed, resized, writtenBox } from './layer-boxes.ts'
import type { StageView } from './view.ts'

/** Pixels: around a layer, before a press becomes a drag, and around the photo that is being cropped. */
const REACH = { mouse: { hit: 3, slop: 4, crop: 6 }, touch: { hit: 14, slop: 10, crop: 30 } }
const LONG_PRESS_MS = 520
/**
 * Both limits are exclusive and must hold together: less than 380 ms and less than 24 pixels
 * apart, on the same layer.
 */
const DOUBLE_TAP = { ms: 380, px: 24 }
/**
 * Screen pixels; divided by the view's scale before use, so snapping feels equally strong at any
 * zoom.
 */
const SNAP_PX = 8

export type Handle = Corner | Edge | 'rotate'

/** Null is the bare cover. */
export type MenuAsk = (at: Point, layer: CoverLayer | null) => void

/**
 * What one press will do, decided when it goes down. A gesture with a step shows its result as the
 * view's layer, which up stores; one without a step, such as a pan or a crop, acts directly and
 * leaves nothing to store.
 */
interface Gesture {
  /** What a second finger would resize and turn. */
  readonly layer?: CoverLayer | null
  /** Nothing moves until the pointer has gone so far. */
  readonly slop?: number
  /** Of the step that letting go makes of the shown layer. */
  readonly step?: 'undo.move' | 'undo.resize' | 'undo.rotate'
  move(at: Point, keys: PointerEvent): void
  tap?(event: PointerEvent): void
}

interface Marks {
  readonly hover: string | null
  readonly gx: number | null
  readonly gy: number | null
  readonly turning: boolean
}

/**
 * Sets every field, because setState merges: leaving one out would let an old guide line or hover
 * stay.
 */
const NO_MARKS: Marks = { hover: null, gx: null, gy: null, turning: false }

export const pointOf = ({ clientX, clientY }: Pick<MouseEvent, 'clientX' | 'clientY'>): Point => ({
  x: clientX,
  y: clientY,
})
const minus = (a: Point, b: Point): Point => ({ x: a.x - b.x, y: a.y - b.y })
const distance = (a: Point, b: Point) => Math.hypot(a.x - b.x, a.y - b.y)
/**
 * A pen counts as touch. The result is one of the two REACH objects itself, which lets #begin
 * compare it by identity.
 */
const reachOf = ({ pointerType }: PointerEvent) => REACH[pointerType === 'mouse' ? 'mouse' : 'touch']

/**
 * Turns raw pointer events into gestures. down picks one, move drives it past its slop, and up
 * either taps or stores. Drag results live in the editor's view until up, so stop can drop them
 * without an undo step.
 */
export class StageGestures {
  readonly marks = createStore<Marks>(() => NO_MARKS)
  readonly #onMenu: MenuAsk
  readonly #view: StageView
  readonly #hand: HandFontId
  /**
   * Pointers that are pressed, by id, at their latest client position. A hovering mouse is not in
   * it.
   */
  readonly #pointers = new Map<number, Point>()
  /**
   * Null also while pointers are down, for instance after a long press opened the menu; up then
   * has nothing to do.
   */
  #running: { readonly gesture: Gesture; readonly from: Point; moved: boolean } | null = null
  #lastTap: { readonly id: string; readonly at: Point; readonly time: number } | null = null
  #longPress: ReturnType<typeof setTimeout> | undefined

  constructor(view: StageView, hand: HandFontId, onMenu: MenuAsk) {
    this.#onMenu = onMenu
    this.#view = view
    this.#hand = hand
  }

  layerAt(at: Point, within = REACH.mouse.hit): CoverLayer | null {
    // Keeps the stored order, in which later layers lie on top; that is why the searches below run
    // from the end.
    const held = storedLayers().filter((layer) => this.#holds(layer, at, within))
    // A text is as wide as its lines may get: beside its words, those of a text below it count.
    const texts = held.slice(held.findLastIndex(({ kind }) => kind !== 'text') + 1)
    const point = this.#view.toCover(at)
    // Among the texts above the topmost other layer, the uppermost whose written words are hit
    // wins. If none is, the topmost box counts after all, so a press beside the words still finds
    // a text.
    const written = texts.findLast(
      (layer) => layer.kind === 'text' && boxHolds(writtenBox(layer, this.#hand), point, within / this.#view.scale),
    )
    return written ?? held.at(-1) ?? null
  }

  down(event: PointerEvent, handle?: Handle): void {
    const at = pointOf(event)
    // The first finger of a new touch: those that were never seen to go up are gone.
    if (event.isPrimary) this.#pointers.clear()
    this.#pointers.set(event.pointerId, at)
    // Read before stop clears the running gesture. stop also throws away what the first finger had
    // moved, so a pinch starts from the layer as it was when that finger went down.
    const held = this.#running?.gesture.layer ?? null
    this.stop()
    // A pinch counts as moved from the start: it has no slop and cannot end as a tap. While a text
    // is being written, a lone press commits it and begins no gesture.
    if (this.#pointers.size > 1) this.#running = { gesture: this.#pinch(held), from: at, moved: true }
    else if (coverEditor().writing) commitCoverWriting()
    else this.#running = { gesture: this.#begin(event, handle), from: at, moved: false }
  }

  move(event: PointerEvent): void {
    const [at, running] = [pointOf(event), this.#running]
    if (this.#pointers.has(event.pointerId)) this.#pointers.set(event.pointerId, at)
    else if (!running && event.pointerType === 'mouse')
      return this.hover(coverEditor().mode === 'select' ? this.layerAt(at) : null)
    else return
    // Slop matters only until the first real move; after that the pointer may come back to its
    // start and still drag. With a mouse, 4 pixels do nothing and 5 begin the drag.
    if (!running || (!running.moved && distance(at, running.from) <= (running.gesture.slop ?? 0))) return
    // Trembling within the slop does not reach this line, so a finger held almost still can open
    // the menu.
    clearTimeout(this.#longPress)
    running.moved = true
    running.gesture.move(at, event)
  }

  up(event: PointerEvent): void {
    // Ignores pointers that never went down here and waits for the last finger, so a pinch is
    // stored once.
    if (!this.#pointers.delete(event.pointerId) || this.#pointers.size) return
    // The shown layer has to be read before stop, which empties the view.
    const [running, { layer }] = [this.#running, coverEditor().view]
    this.stop()
    // A cancelled pointer ends like stop: the view is already back and nothing is stored.
    if (!running || event.type === 'pointercancel') return
    const { gesture, moved } = running
    if (!moved) gesture.tap?.(event)
    else if (gesture.step && layer) placeCoverLayer(coverText(gesture.step), layer)
  }

  /** Ends the gesture without storing anything. A crop stays as it is shown. */
  stop(): void {
    clearTimeout(this.#longPress)
    // Only gestures with a step have put a layer in the view; clearing it for the others is not
    // needed.
    if (this.#running?.gesture.step) setCoverView({})
    this.#running = null
    this.marks.setState(NO_MARKS)
  }

  hover(layer: CoverLayer | null): void {
    const hover = layer?.id ?? null
    // Runs for each move of a free mouse, so the store is touched only when the layer under it
    // changes.
    if (hover !== this.marks.getState().hover) this.marks.setState({ hover })
  }

  /**
   * The default is used when no layer is passed; a null from the long press stays null and asks
   * for the bare cover's menu. Stopping first makes sure that lifting the finger afterwards
   * neither taps nor drags.
   */
  askMenu(at: Point, layer = this.layerAt(at)): void {
    this.stop()
    if (layer) chooseCoverItem(layer)
    else endCoverEditing()
    this.#onMenu(at, layer)
  }

  wheel({ deltaX, deltaY, ctrlKey, metaKey }: WheelEvent): void {
    // The exponent makes zooming reversible: a deltaY of -100 gives about 1.28 and +100 gives
    // about 0.78, whose product is 1. Ctrl or Cmd zooms the stage even during a crop.
    const [factor, crop] = [Math.exp(-deltaY / 400), shownCrop()]
    if (ctrlKey || metaKey) this.#view.zoomBy(factor)
    else if (crop) showCrop(zoomCoverCrop(crop, factor))
    else this.#view.panBy(-deltaX, -deltaY)
  }

  #holds(layer: CoverLayer, at: Point, within: number): boolean {
    return boxHolds(itemBox(layer, this.#hand), this.#view.toCover(at), within / this.#view.scale)
  }

  #begin(event: PointerEvent, handle: Handle | undefined): Gesture {
    const [at, reach] = [pointOf(event), reachOf(event)]
    const { mode, sel } = coverEditor()
    const selected = storedLayer(sel)
    // The order of these checks decides: panning wins over everything, then moving the picture,
    // then a handle. Only a press that is none of these ends the current editing and selects anew.
    if (event.button === 1 || this.#view.spaceHeld) return this.#pan(at)
    if (mode === 'bg' || (mode === 'crop' && selected && this.#holds(selected, at, reach.crop)))
      return this.#dragPicture(at, selected)
    if (handle && selected) return this.#dragHandle(selected, handle, at)
    endCoverEditing()
    const layer = this.layerAt(at, reach.hit)
    // The layer is fixed at the press, so the menu belongs to what lay under the finger then.
    if (reach === REACH.touch) this.#longPress = setTimeout(() => this.askMenu(at, layer), LONG_PRESS_MS)
    if (layer) {
      chooseCoverItem(layer)
      return { ...this.#dragLayer(layer, at), slop: reach.slop }
    }
    // At fit size a drag on the bare cover moves nothing, yet it still counts as moved and so does
    // not clear the selection as a tap would.
    const zoomed = this.#view.store.getState().zoom > 1.01
    return { slop: reach.slop, move: zoomed ? this.#pan(at).move : () => {}, tap: () => chooseCoverItem(null) }
  }

  #pan(from: Point): { move: (at: Point) => void } {
    const point = this.#view.toCover(from)
    return { move: (at) => this.#view.hold(point, at) }
  }

  #dragLayer(layer: CoverLayer, from: Point): Gesture {
    const box = itemBox(layer, this.#hand)
    // The offset between pointer and box position, kept through the drag so that the layer doesn't
    // jump. With the box at x 100 and a press at 130 the grip is 30, and a pointer at 180 puts the
    // box at 150.
    const grip = minus(this.#view.toCover(from), box)
    // Worked out once, since the other layers stay put during the drag. The layer's own box is
    // left out, or it would snap to where it started.
    const lines = snapLines(
      storedLayers().flatMap((other) => (other.id === layer.id ? [] : itemBox(other, this.#hand))),
    )
    return {
      layer,
      step: 'undo.move',
      move: (at, { ctrlKey, metaKey }) => {
        // A reach of -1 turns snapping off while Ctrl or Cmd is held, as no distance is that
        // small.
        const within = ctrlKey || metaKey ? -1 : SNAP_PX / this.#view.scale
        const { gx, gy, ...centre } = snapBoxMove({ ...box, ...minus(this.#view.toCover(at), grip) }, lines, within)
        this.marks.setState({ gx, gy })
        setCoverView({ layer: posed(layer, centre, box.r) })
      },
      // A mouse tells of its double-click by itself.
      tap: (event) => event.pointerType === 'mouse' || this.#countTap(layer, event),
    }
  }

  #countTap(layer: CoverLayer, event: PointerEvent): void {
    const [last, tap] = [this.#lastTap, { id: layer.id, at: pointOf(event), time: event.timeStamp }]
    const double =
      last?.id === tap.id && tap.time - last.time < DOUBLE_TAP.ms && distance(last.at, tap.at) < DOUBLE_TAP.px
    // Forgotten after a double tap, so a quick third tap starts a new count and does not activate
    // the layer again.
    this.#lastTap = double ? null : tap
    if (double) activateLayer(layer)
  }

  #dragHandle(layer: CoverLayer, handle: Handle, from: Point): Gesture {
    const box = itemBox(layer, this.#hand)
    if (handle === 'rotate')
      return {
        layer,
        step: 'undo.rotate',
        move: (at, { shiftKey }) => {
          this.marks.setState({ turning: true })
          setCoverView({ layer: posed(layer, box, angleFromPointer(box, this.#view.toCover(at), shiftKey)) })
        },
      }
    // The handle does not jump to the pointer.
    const grip = minus(this.#view.toCover(from), handlePoint(box, handle))
    return {
      layer,
      step: 'undo.resize',
      // Works from the layer and box as they were at the press, not from the last shown ones, so
      // rounding or limits don't add up over many moves.
      move: (at, { shiftKey }) =>
        setCoverView({ layer: resized(layer, box, handle, minus(this.#view.toCover(at), grip), shiftKey) }),
    }
  }

  /** Of a photo, or else of the background. */
  #dragPicture(from: Point, layer: CoverLayer | null): Gesture {
    // The crop is taken once and travel is the whole way since the press, so each move replaces
    // the one before it.
    const [book, start, crop] = [openCoverContext(), this.#view.toCover(from), shownCrop()]
    const photo = layer?.kind === 'photo' ? layer : null
    const image = book && (photo ? layerImageOf(book, photo.img) : backgroundImageOf(book))
    const frame = photo ? coverFrameGeometry(photo.fr, photo.box.w, photo.box.h).photo : COVER_FRAME
    return {
      move: (at) => {
        // Turns the travel back by the photo's own angle, because a crop shifts along the
        // picture's axes. On a photo turned by 90 degrees a sideways drag shifts the crop along
        // its height. The background has no angle and uses 0.
        const travel = turnedBy(minus(this.#view.toCover(at), start), -(photo?.box.r ?? 0))
        if (image && crop) showCrop(panCoverCrop(image, frame, crop, travel))
      },
    }
  }

  /** Two fingers zoom the crop that is being made, or change the layer that the first one held, or else zoom the stage. */
  #pinch(layer: CoverLayer | null): Gesture {
    // The two oldest pointers; updating a position does not change a Map's order, so the fingers
    // keep their roles and the angle doesn't flip.
    const ids = [...this.#pointers.keys()]
    const fingers = () => {
      const [a, b] = ids.map((id) => this.#pointers.get(id))
      if (!a || !b) return null
      const angle = (Math.atan2(b.y - a.y, b.x - a.x) * 180) / Math.PI
      // Fingers at the same point count as 1 apart, since the ratio divides by this.
      return { middle: { x: (a.x + b.x) / 2, y: (a.y + b.y) / 2 }, apart: distance(a, b) || 1, angle }
    }
    const [start, crop, { zoom }] = [fingers()!, shownCrop(), this.#view.store.getState()]
    const point = this.#view.toCover(start.middle)
    const box = layer && itemBox(layer, this.#hand)
    return {
      step: layer ? 'undo.resize' : undefined,
      move: () => {
        // Null once one finger is lifted: the other then moves nothing, and the last shape stays
        // until it goes up too.
        const now = fingers()
        if (!now) return
        const ratio = now.apart / start.apart
        if (crop) return showCrop(zoomCoverCrop(crop, ratio))
        if (layer && box) {
          // Keeps the spot between the fingers fixed on the layer as it moves. Fingers going from
          // 100 to 150 apart and from 10 to 25 degrees give a ratio of 1.5 and 15 degrees more.
          const centre = minus(this.#view.toCover(now.middle), minus(point, box))
          return setCoverView({ layer: posed(layer, centre, box.r + now.angle - start.angle, ratio) })
        }
        // zoomBy wants a factor on the present zoom, while ratio counts from the start. Begun at 1
        // and now at 1.2, a ratio of 1.5 needs 1.25. Zooming comes before hold, which places the
        // point for the new scale.
        this.#view.zoomBy((zoom * ratio) / this.#view.store.getState().zoom)
        this.#view.hold(point, now.middle)
      },
    }
  }
}
