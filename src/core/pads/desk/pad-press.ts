// What a finger on a pad means: writing, its menu, carrying it, or nothing but the page's business.
import { MEMO_TIMING, PAD_PRESS } from '../spacing.ts'

/** A touch so many milliseconds after the pencil is the hand that holds it. */
export const PAD_PRESS_RULES = { ios: PAD_PRESS.ios, android: PAD_PRESS.android, palmAfterPencil: 300 } as const

type Platform = 'ios' | 'android'

export interface PressFacts {
  readonly platform: Platform
  /** "paper", "pad", "deskPad", or what else lies under the press. */
  readonly target: string
  readonly fingers?: number
  readonly pencil?: boolean
  readonly sincePencilMs?: number
  /** The pressed pad is being written on. */
  readonly writing?: boolean
  readonly otherWriting?: boolean
  readonly selected?: boolean
  /** Pixels. */
  readonly moved: number
  readonly heldMs: number
}

export type TapResult = 'write' | 'select' | 'caret' | 'endOnly'
export type PressResult = TapResult | 'pass' | 'ignored' | 'scribble' | 'move' | 'lift' | 'menu'

export function classifyPadPress(facts: PressFacts): { result: PressResult; why?: 'twoFingers' | 'palm' } {
  const { platform, target, fingers = 1, pencil, sincePencilMs = Infinity, writing, otherWriting, selected } = facts
  const moved = facts.moved > PAD_PRESS_RULES[platform].slop
  const held = facts.heldMs >= PAD_PRESS_RULES[platform].hold
  const onPad = target === 'pad' || target === 'deskPad'
  if (fingers > 1) return { result: 'pass', why: 'twoFingers' }
  if (!pencil && sincePencilMs < PAD_PRESS_RULES.palmAfterPencil) return { result: 'ignored', why: 'palm' }
  if (target === 'paper') return { result: otherWriting ? 'endOnly' : 'pass' }
  if (writing) return { result: moved ? 'pass' : 'caret' }
  if (otherWriting && !moved && !held) return { result: 'endOnly' }
  if (pencil && platform === 'ios' && onPad && !selected && moved) return { result: 'scribble' }
  if (held) return { result: moved ? 'lift' : 'menu' }
  if (moved) return { result: selected ? 'move' : 'pass' }
  return { result: onPad ? 'write' : 'select' }
}

export interface PressPoint {
  readonly x: number
  readonly y: number
  /** The event's time in milliseconds. */
  readonly t: number
}

export interface PressHandlers {
  readonly target: string
  selected(): boolean
  writing(): boolean
  otherWriting(): boolean
  /** Answers false to refuse. */
  peel?(): boolean | void
  pass(): void
  menu(point: PressPoint): void
  lift(): void
  carry(dx: number, dy: number, point: PressPoint): void
  drop(dx: number, dy: number, point: PressPoint): void
  tap(result: TapResult, point: PressPoint): void
  /** A pad that was peeled and not carried goes down again. */
  settle?(): void
  cancel(): void
}

/** Answers the function that calls the run off. */
export type Later = (run: () => void, delayMs: number) => () => void

/** One press, from the finger's landing to its lifting. */
export class PadPointerMachine {
  #phase: 'down' | 'menu' | 'carry' | 'done' = 'down'
  #peeled = false
  readonly #timers: (() => void)[] = []
  readonly #owner: PressHandlers
  readonly #start: PressPoint
  /** As they were at the landing: the press itself selects, and ends other writing. */
  readonly #facts: Omit<PressFacts, 'moved' | 'heldMs'>

  constructor(owner: PressHandlers, start: PressPoint, later: Later, platform: Platform = 'android') {
    this.#owner = owner
    this.#start = start
    this.#facts = {
      platform,
      target: owner.target,
      selected: owner.selected(),
      writing: owner.writing(),
      otherWriting: owner.otherWriting(),
    }
    if (this.#facts.writing) return
    this.#timers.push(later(() => this.#held(), PAD_PRESS_RULES[platform].hold))
    if (owner.peel) this.#timers.push(later(() => this.#peel(), MEMO_TIMING.holdPeel))
  }

  get isPeeled(): boolean {
    return this.#peeled
  }

  get live(): boolean {
    return this.#phase !== 'done'
  }

  get carrying(): boolean {
    return this.#phase === 'carry'
  }

  get menuOpen(): boolean {
    return this.#phase === 'menu'
  }

  move(point: PressPoint): void {
    if (!this.live) return
    const [dx, dy] = this.#offset(point)
    if (!this.carrying) {
      const pulledOff = this.#peeled && Math.hypot(dx, dy) > PAD_PRESS_RULES[this.#facts.platform].slop
      const result = pulledOff ? 'lift' : this.#result(point, this.menuOpen)
      if (result === 'pass' && !this.menuOpen) return this.#giveUp()
      if (result !== 'lift' && result !== 'move') return
      this.#enter('carry')
      if (result === 'lift') this.#owner.lift()
    }
    this.#owner.carry(dx, dy, point)
  }

  up(point: PressPoint): void {
    const phase = this.#enter('done')
    if (phase === 'done') return
    if (phase === 'carry') return this.#owner.drop(...this.#offset(point), point)
    const result = phase === 'down' ? this.#result(point, false) : null
    if (result === 'menu') this.#owner.menu(this.#start)
    else if (result === 'pass') this.#owner.pass()
    else if (result === 'write' || result === 'select' || result === 'caret' || result === 'endOnly')
      this.#owner.tap(result, point)
    if (this.#peeled) this.#owner.settle?.()
  }

  cancel(): void {
    const phase = this.#enter('done')
    if (phase === 'done') return
    if (phase === 'carry') return this.#owner.cancel()
    if (this.#peeled) this.#owner.settle?.()
    if (phase === 'down') this.#owner.pass()
  }

  #held(): void {
    if (this.#result(this.#start, true) !== 'menu') return
    this.#enter('menu')
    this.#owner.menu(this.#start)
  }

  #peel(): void {
    this.#peeled = this.#owner.peel?.() !== false
    if (!this.#peeled && !this.#facts.selected) this.#giveUp()
  }

  #giveUp(): void {
    this.#enter('done')
    this.#owner.pass()
  }

  /** The timers belong to the first phase alone. Answers the phase that ends. */
  #enter(phase: 'menu' | 'carry' | 'done') {
    for (const stop of this.#timers.splice(0)) stop()
    const ended = this.#phase
    this.#phase = phase
    return ended
  }

  #offset({ x, y }: PressPoint): [number, number] {
    return [x - this.#start.x, y - this.#start.y]
  }

  #result(point: PressPoint, held: boolean): PressResult {
    const heldMs = held ? Infinity : point.t - this.#start.t
    return classifyPadPress({ ...this.#facts, moved: Math.hypot(...this.#offset(point)), heldMs }).result
  }
}
