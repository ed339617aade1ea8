// Every turn of the open book goes through here: by the curl where that can be, else flat or as a fade, and never by both.

import { coilRingSpan } from '../../core/page/coil.ts'
import { turnDirectionOf, type TurnDirection } from '../../core/page/corners.ts'
import { type TurnPages, turnReveal } from '../../core/page-plan/book-layout.ts'
import {
  type BookLeafRef,
  canStepSpread,
  landingLeaf,
  leafIndexOf,
  pageAtLeaf,
  spreadForLeaf,
} from '../../core/page-plan/leaves.ts'
import type { BookDrag, BookFling } from '../../paper/pads/desk/spread-state.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { hapticFeedback } from '../../ui/input/haptics.ts'
import { turnSound } from '../../ui/sound/player.ts'
import { prefersReducedMotion } from '../../ui/input/motion.ts'
import { endEditForTurn } from '../../ui/state/editing.ts'
import type { SpreadLeaf } from '../curl/spread-leaf.ts'
import type { BookPlace, Landing, TurnPlan } from './book-place.ts'
import { type BookStage, clipCoil } from './book-stage.ts'
import { CurlDrag, dragGeometry, dragZone } from './curl-drag.ts'
import { paintFlatTurn, resetFlatTurn } from './flat-paint.ts'
import { FlatTurn } from './flat-turn.ts'
import { type LeafDirection, offsetClipPath, TURN_CHAIN_RATE } from './leaf-turn.ts'
import { memoTurnPages, nextMemoLeaf, type WrittenBook } from './memo-layouts.ts'
import type { SpreadCurl } from './spread-curl.ts'

type Jump = Required<Landing>

export class TurnDirector {
  readonly place: BookPlace
  stage: BookStage | null = null
  curl: SpreadCurl | null = null
  /** How many turns have begun. */
  started = 0
  /** Those of the latest turn that the curl has asked for. */
  curlPages: TurnPages | null = null
  private flat: FlatTurn | null = null
  /** A flat turn that is over. Its pages keep their last look until the book is drawn without them. */
  private ended: { readonly plan: TurnPlan; readonly next: LeafDirection | null; readonly speed: number } | null = null
  private queuedJump: Jump | null = null
  /** The jump that the curl runs, with the step that it was given for it. */
  private curlJump: (Jump & { readonly delta: number }) | null = null
  private curlDrag: CurlDrag | null = null
  /** The leaf in the air leaves a side empty, and has not landed yet. */
  private closing = false

  constructor(place: BookPlace) {
    this.place = place
  }

  get written(): WrittenBook {
    return { ...this.place.now, data: plannerStore.getState().data }
  }

  busy(): boolean {
    return this.flat !== null || this.curl?.controller.isIdle === false
  }

  turnsByItself(): boolean {
    return this.flat ? !this.flat.isHeld : (this.curl?.controller.turnsByItself ?? false)
  }

  /** Another turn waits behind the one that runs by itself. */
  get hasWaiting(): boolean {
    if (this.curl?.controller.hasWaiting) return true
    return this.turnsByItself() && (this.queuedJump !== null || this.flat?.pending != null)
  }

  dragging(): boolean {
    return this.flat?.isHeld === true || this.curlDrag?.ignored === false
  }

  canStep(dir: number): boolean {
    const { book, spread } = this.place.now
    if (!book) return false
    return this.stage?.memoSteps ? nextMemoLeaf(this.written, dir) !== null : canStepSpread(spread, dir, book)
  }

  turn(dir: LeafDirection): void {
    // Each press counts, however fast they come.
    if (this.hasWaiting) this.landNow()
    if (this.flat) this.flat.turn(dir)
    else if (!this.busy() && !this.canStep(dir)) hapticFeedback.bump()
    else if (this.usesCurl()) this.curl!.controller.flip(turnDirectionOf(dir))
    else this.turnPlainly(dir, {})
  }

  /** One turn, however far; only a closed book opens first. */
  go(focus: BookLeafRef, today: boolean): void {
    const { book, spread, focus: from } = this.place.now
    if (!book) return
    if (this.busy()) {
      this.queuedJump = { focus, today }
      if (this.flat) this.flat.pending = null
      this.flat?.hurry()
      return
    }
    const to = spreadForLeaf(focus, null, book)
    const leaf = leafIndexOf(focus, book)
    const delta = this.stage?.memoSteps ? this.memoStepsTo(leaf, leaf > from ? 1 : -1) : to - spread
    if (delta === 0) return this.place.moveTo(focus, { today })
    if (spread === 0 && to > 1) {
      this.queuedJump = { focus, today }
      this.turn(1)
    } else if (this.usesCurl()) {
      this.curlJump = { focus, today, delta }
      this.curl!.controller.flip(turnDirectionOf(delta), delta)
    } else this.turnPlainly(delta, { focus, today })
  }

  drag(drag: BookDrag): boolean {
    const { stage } = this
    if (!stage) return false
    const dir = dragZone(drag)
    if (this.flat) return this.flat.drag(dragGeometry(drag, stage.geo), dir)
    if (!this.curlDrag && !this.busy() && !this.canStep(dir)) return false
    if (this.curlDrag || this.usesCurl()) {
      this.curlDrag ??= new CurlDrag(this.curl!.controller, stage, drag)
      this.curlDrag.move(drag)
      return true
    }
    if (prefersReducedMotion()) return false
    if (!stage.host) return this.startFlat(dir, {})?.drag(dragGeometry(drag, stage.geo), dir, true) ?? false
    // A fade cannot follow the hand.
    if (drag.zone) this.turn(dir)
    return false
  }

  release(fling: BookFling | null): void {
    const { curlDrag } = this
    this.curlDrag = null
    curlDrag?.release(fling)
    this.flat?.release(fling)
  }

  /** Turns by that curl from now on; the one before gives its GPU back. */
  takeCurl(curl: SpreadCurl | null): void {
    this.curl?.dispose()
    this.curl = curl
  }

  /** The book has been drawn, with the pages of this plan. */
  rendered(stage: BookStage, plan: TurnPlan | null): void {
    const { ended } = this
    this.stage = stage
    if (ended && ended.plan !== plan) {
      this.ended = null
      resetFlatTurn(stage)
      if (!this.busy() && !this.queuedJump && ended.next && this.canStep(ended.next))
        this.startFlat(ended.next, {}, ended.speed)
      this.cameToRest()
    }
    if (plan && this.flat?.plan === plan) this.flat.drawn()
  }

  /** The book changes its size, or nobody sees it any more: what is decided happens at once, the rest is dropped. */
  settleNow(): void {
    const jump = this.queuedJump
    this.queuedJump = null
    this.curl?.controller.finishNow()
    if (this.flat) {
      this.flat.pending = null
      this.endFlat(this.flat.isDecided)
    }
    if (jump) this.place.moveTo(jump.focus, jump)
  }

  /** The same with the turn that waits behind it. */
  landNow(): void {
    this.curl?.controller.finishAll()
    const next = this.flat?.pending
    this.settleNow()
    if (next) this.land(next, {}, false)
  }

  dropWaiting(): void {
    this.curl?.controller.dropWaiting()
    if (this.flat) this.flat.pending = null
  }

  /** Drops whatever turns; the position stays. */
  stop(): void {
    this.queuedJump = this.curlJump = this.curlDrag = null
    this.curl?.controller.reset()
    if (!this.flat) return
    this.flat.pending = null
    this.endFlat(false)
  }

  // What the curl asks and tells

  /** The pages of a turn over so many spreads, or steps of the memo view; null where the book has none. */
  pagesOf(delta: number): TurnPages | null {
    const { book, spread } = this.place.now
    if (!book) return null
    if (!this.stage?.memoSteps)
      return canStepSpread(spread, delta, book) ? turnReveal(book, delta, { spread }, { spread: spread + delta }) : null
    const to = this.memoLeafOf(delta, this.jumpOf(delta))
    return to === null ? null : memoTurnPages(this.written, to)
  }

  willTurn(): void {
    plannerStore.writeDrafts()
    endEditForTurn()
    hapticFeedback.prepare()
  }

  curlTakes(delta: number): TurnPages | null {
    return (this.curlPages = this.pagesOf(delta))
  }

  curlLift(direction: TurnDirection | null): void {
    const pages = direction && this.curlPages
    this.place.set({ lifted: pages?.front ?? null })
    if (!pages) return
    const host = this.stage?.host
    if (this.closing) host?.settled()
    this.started++
    this.closing = !pages.revealed
    if (this.closing) host?.emptying(pages.front.side)
  }

  curlFrame(leaf: SpreadLeaf | null): void {
    if (!this.stage) return
    const { root, overlay, u, host } = this.stage
    const { origin } = overlay
    const [whole = [], pastRings = []] = leaf ? [0, coilRingSpan(u)].map((from) => leaf.lifted(from).outline) : []
    clipCoil(root, offsetClipPath(whole, origin), offsetClipPath(pastRings, origin))
    host?.leaf(leaf && whole.map(({ x, y }) => ({ x: x + origin.x, y: y + origin.y })))
  }

  /** A turn whose pictures came late was not shown, and is shown flat. */
  curlCommit(delta: number, shown: boolean): void {
    const landing = this.jumpOf(delta)
    this.curlJump = null
    if (this.flat) return this.flat.turn(delta > 0 ? 1 : -1)
    if (!shown) return this.turnPlainly(delta, landing)
    this.closing = false
    if (delta !== 0) turnSound({ fast: Math.abs(delta) > 1 })
    this.land(delta, landing, true)
  }

  curlIdle(): void {
    // The curl rests before it commits a late flip, and that has to come before whatever waits behind it.
    queueMicrotask(() => {
      if (this.curl?.controller.isIdle === false) return
      this.closing = false
      this.curlJump = null
      this.cameToRest()
    })
  }

  private usesCurl(): boolean {
    const { curl } = this
    return curl !== null && (!curl.controller.isIdle || (curl.takesTurns() && !prefersReducedMotion()))
  }

  private jumpOf(delta: number): Landing {
    return this.curlJump?.delta === delta ? this.curlJump : {}
  }

  private memoStepsTo(leaf: number, dir: LeafDirection): number {
    if (!memoTurnPages(this.written, leaf)) return 0
    return leaf === nextMemoLeaf(this.written, dir) ? dir : 2 * dir
  }

  private memoLeafOf(delta: number, { focus }: Landing): number | null {
    const { book } = this.place.now
    return focus && book ? leafIndexOf(focus, book) : nextMemoLeaf(this.written, Math.sign(delta))
  }

  private turnPlainly(delta: number, landing: Landing): void {
    if (!this.stage?.memoSteps) return void this.startFlat(delta, landing)
    // The layouts of the memo view are no leaves that could swing: the next one fades in.
    this.willTurn()
    hapticFeedback.tick()
    this.land(delta, landing, false)
    this.cameToRest()
  }

  private land(delta: number, landing: Landing, curled: boolean): void {
    const { book, spread } = this.place.now
    if (!book) return
    this.place.set({ curled })
    if (this.stage?.memoSteps) {
      const leaf = pageAtLeaf(this.memoLeafOf(delta, landing) ?? -1, book)
      if (leaf) return this.place.moveTo(leaf, landing)
    } else if (canStepSpread(spread, delta, book)) {
      const to = spread + delta
      return this.place.moveTo(landing.focus ?? landingLeaf(to, delta, book), { spread: to, today: landing.today })
    }
    hapticFeedback.bump()
  }

  private startFlat(delta: number, landing: Landing, speed = 1): FlatTurn | null {
    const pages = this.pagesOf(delta)
    if (!pages) return null
    const from = this.place.now.spread
    const fade = prefersReducedMotion() || Boolean(this.stage?.host)
    const plan: TurnPlan = { ...landing, dir: delta > 0 ? 1 : -1, from, to: from + delta, pages, fade }
    this.started++
    this.flat = new FlatTurn(plan, speed, {
      paint: (angle) => this.stage && paintFlatTurn(this.stage, plan, angle),
      ended: (landed) => {
        if (!fade) turnSound({ cancel: !landed, fast: landed && Boolean(this.flat?.pending) })
        this.endFlat(landed)
      },
    })
    this.willTurn()
    this.place.set({ turn: plan })
    return this.flat
  }

  private endFlat(landed: boolean): void {
    const flat = this.flat!
    const { plan, pending } = flat
    flat.stop()
    this.flat = null
    this.ended = { plan, next: pending, speed: landed ? TURN_CHAIN_RATE : 1 }
    if (landed) this.land(plan.to - plan.from, plan, false)
    this.place.set({ turn: null })
  }

  private cameToRest(): void {
    if (this.busy()) return
    const jump = this.queuedJump
    this.queuedJump = null
    if (jump) this.go(jump.focus, jump.today)
    if (!this.busy()) this.stage?.host?.settled()
  }
}
