// A photo in the hand, by pointer or by keys. It stays a draft that the words flow round, and is written once, when it is let go.
import type { PointerEvent as ReactPointerEvent } from 'react'
import type { Point } from '../../core/base/rect.ts'
import { sameJson } from '../../core/base/same.ts'
import {
  boxOf,
  clampPhotoToZone,
  type Corner,
  distance,
  pinched,
  resizedByCorner,
  resizePhotoKeepAspect,
  turnedTowards,
} from '../../core/photos/placing.ts'
import type { PhotoBox } from '../../core/photos/record.ts'
import { MEMO_TIMING, PAD_PRESS } from '../../core/pads/spacing.ts'
import type { PhotoLabel } from '../../store/actions/diary.ts'
import { isTaken, peelEvents } from '../../ui/input/events.ts'
import { hapticFeedback } from '../../ui/input/haptics.ts'
import { nowMs } from '../../ui/input/motion.ts'
import { isTouchForm } from '../../ui/state/device.ts'
import { diaryEditStore } from '../diary/edit-store.ts'
import { DRAG_SLOP, NUDGE_STEP, nudgeOf } from '../gestures/picked.ts'
import { movePhoto, type PhotoOnPage, roomOf } from './changes.ts'
import { photoSelectStore, selectPhoto } from './selection.ts'

export type PhotoGrip = 'body' | 'turn' | Corner

export interface HoldView {
  readonly on: PhotoOnPage
  /** Null when it lies where it is stored. */
  show(box: PhotoBox | null): void
  shake(): void
  menuAt(point: Point | null): void
}

interface Finger {
  /** In pixels of the window. */
  readonly pressed: Point
  /** In units of the page. */
  from: Point
  at: Point
}

/** As pads and stickers are held. */
const HOLD = { ...PAD_PRESS.android, pickMs: MEMO_TIMING.holdPeel }
const REFLOW_MS = 60
const KEY_RESIZE: Readonly<Record<string, number>> = { ']': 1.1, '[': 1 / 1.1 }

export class PhotoHold {
  #view!: HoldView
  readonly #fingers = new Map<number, Finger>()
  /** Null while a finger on a photo that is not picked may still mean the page. */
  #grip: PhotoGrip | 'pinch' | 'keys' | null = null
  #start: PhotoBox | null = null
  #draft: { readonly box: PhotoBox; readonly label: PhotoLabel } | null = null
  #listening: AbortController | null = null
  #timers: ReturnType<typeof setTimeout>[] = []
  /** How far a press goes before it drags. A finger never rests quite still while it waits for the menu. */
  #slop = DRAG_SLOP
  #reflow: ReturnType<typeof setTimeout> | undefined
  #reflowedAt = -Infinity
  /** Presses of the same keys, one after the other, are one step. */
  #run: string | null = null

  /** With every drawing of the photo, and so before anything can take hold of it. */
  shownIn(view: HoldView): void {
    this.#view = view
  }

  get held(): boolean {
    return this.#grip !== null
  }

  press(event: ReactPointerEvent, grip: PhotoGrip): void {
    const touch = isTouchForm() && event.pointerType !== 'mouse'
    if (event.button !== 0 || this.#fingers.size >= (touch ? 2 : 1)) return
    if (this.#grip === 'keys') this.letGo(true)
    this.#run = null
    const { page, photo } = this.#view.on
    const [pressed, at] = [{ x: event.clientX, y: event.clientY }, page.pointOf(event)]
    this.#fingers.set(event.pointerId, { pressed, from: at, at })
    this.#listen()
    this.#forgetTimers()
    this.#slop = touch && grip === 'body' ? HOLD.slop : DRAG_SLOP
    const picked = photoSelectStore.getState().id === photo.id
    if (touch && !picked && this.#fingers.size > 1) return this.letGo(false)
    if (touch && grip === 'body' && this.#fingers.size === 1) this.#awaitMenu(pressed)
    if (touch && !picked) return this.#awaitPick(event.nativeEvent)
    event.stopPropagation()
    this.#take(this.#fingers.size === 2 ? 'pinch' : grip)
  }

  /** True for the keys that move or size it. However long they are held, that is one step. */
  key(event: KeyboardEvent): boolean {
    const [nudge, factor] = [nudgeOf(event), KEY_RESIZE[event.key]]
    if (!nudge && !factor) return false
    if (this.#fingers.size) return true
    const { page, photo } = this.#view.on
    const box = this.#draft?.box ?? boxOf(photo.read)
    const [across, down] = (nudge ?? [0, 0]).map((steps) => Math.round(steps * NUDGE_STEP))
    const next = factor ? resizePhotoKeepAspect(box, box.w * factor) : { ...box, x: box.x + across!, y: box.y + down! }
    const label = factor ? 'photoSize' : 'photoMove'
    this.#grip = 'keys'
    const keys = factor ? event.key : 'arrows'
    if (!this.#run?.startsWith(keys)) this.#run = `${keys}|${photo.id}|${nowMs()}`
    this.#listen()
    this.#hold(clampPhotoToZone(next, roomOf(page).zone), label)
    return true
  }

  letGo(keep = this.#grip === 'keys'): void {
    const draft = this.#draft
    const run = this.#grip === 'keys' ? this.#run : null
    this.#listening?.abort()
    this.#forgetTimers()
    clearTimeout(this.#reflow)
    this.#fingers.clear()
    this.#grip = this.#start = this.#draft = this.#listening = null
    this.#reflow = undefined
    if (!draft) return
    this.#view.show(null)
    diaryEditStore.setState({ moving: null })
    if (keep && !movePhoto(this.#view.on, draft.box, draft.label, run)) this.#view.shake()
  }

  #take(grip: PhotoGrip | 'pinch'): void {
    const { photo } = this.#view.on
    selectPhoto(photo.id)
    this.#grip = grip
    this.#start = this.#draft?.box ?? boxOf(photo.read)
    for (const finger of this.#fingers.values()) finger.from = finger.at
  }

  /** Until then the finger may as well scroll or turn the page. */
  #awaitPick({ clientX, clientY, pointerType, pointerId, target }: PointerEvent): void {
    const pick = () => {
      if (isTaken(peelEvents, { clientX, clientY, pointerType, pointerId, target })) return this.letGo(false)
      this.#take('body')
      hapticFeedback.tap()
    }
    this.#timers.push(setTimeout(pick, HOLD.pickMs))
  }

  /** For a photo that is held and goes nowhere. */
  #awaitMenu(at: Point): void {
    this.#timers.push(setTimeout(() => this.#view.menuAt(at), HOLD.hold))
  }

  #forgetTimers(): void {
    for (const timer of this.#timers.splice(0)) clearTimeout(timer)
  }

  #lift(pointerId: number): void {
    if (!this.#fingers.delete(pointerId) || this.#fingers.size) return
    if (!this.#grip) selectPhoto(this.#view.on.photo.id)
    this.letGo(true)
  }

  #listen(): void {
    if (this.#listening) return
    this.#listening = new AbortController()
    const options = { capture: true, signal: this.#listening.signal }
    addEventListener('pointermove', (event) => this.#move(event), options)
    addEventListener('pointerup', ({ pointerId }) => this.#lift(pointerId), options)
    // Else the browser scrolls with a photo that was only picked by this press.
    const keepFromBrowser = (touch: TouchEvent) => this.#grip && touch.cancelable && touch.preventDefault()
    addEventListener('touchmove', keepFromBrowser, { ...options, passive: false })
    // The page takes a finger away that means something else. Whatever else ends it leaves the photo where it was seen.
    const onCancel = ({ pointerId, isTrusted }: PointerEvent) => this.#fingers.has(pointerId) && this.letGo(isTrusted)
    addEventListener('pointercancel', onCancel, options)
    addEventListener('keyup', () => this.#grip === 'keys' && this.letGo(), options)
    addEventListener('blur', ({ target }) => target === window && this.letGo(), options)
  }

  #move(event: PointerEvent): void {
    const finger = this.#fingers.get(event.pointerId)
    if (!finger) return
    const [grip, start] = [this.#grip, this.#start]
    const travel = distance(finger.pressed, { x: event.clientX, y: event.clientY })
    finger.at = this.#view.on.page.pointOf(event)
    if (!start || !grip || grip === 'keys') return void (travel > HOLD.slop && this.letGo(false))
    if (!this.#draft && travel < this.#slop) return
    if (!this.#draft) {
      this.#forgetTimers()
      this.#view.menuAt(null)
    }
    const { from, at } = finger
    if (grip === 'body') this.#hold({ ...start, x: start.x + at.x - from.x, y: start.y + at.y - from.y }, 'photoMove')
    else if (grip === 'turn') this.#hold(event.shiftKey ? { ...start, r: 0 } : turnedTowards(start, at), 'photoTurn')
    else if (grip !== 'pinch') this.#hold(resizedByCorner(start, grip, from, at), 'photoSize')
    else {
      const [one, other] = this.#fingers.values()
      if (one && other) this.#hold(pinched(start, [one.from, other.from], [one.at, other.at]), 'photoSize')
    }
  }

  #hold(box: PhotoBox, label: PhotoLabel): void {
    this.#draft = { box, label }
    this.#view.show(box)
    this.#reflow ??= setTimeout(() => this.#flowWords(), this.#reflowedAt + REFLOW_MS - nowMs())
  }

  #flowWords(): void {
    const { page, photo } = this.#view.on
    const moving = { id: photo.id, rect: clampPhotoToZone(this.#draft!.box, roomOf(page).zone) }
    this.#reflow = undefined
    this.#reflowedAt = nowMs()
    if (!sameJson(moving, diaryEditStore.getState().moving)) diaryEditStore.setState({ moving })
  }
}
