// Keeps the diary's unseen text field at the caret, where the input method opens its window, and turns the page when the caret runs
// onto the other part.
import type { CaretPosition } from '../../core/diary/caret.ts'
import { DIARY_METRICS as M, diaryPageLayout } from '../../core/diary/layout.ts'
import { flip } from '../../store/nav/flip.ts'
import { isTurning } from '../../store/nav/nav-store.ts'
import { letEditOutlastTurn } from '../../ui/state/editing.ts'
import { shownDiaryPart } from './shown-parts.ts'

/** A turn that has not brought the other part by then leads somewhere else. */
const CARRY_MS = 1200
const MENU_BOX = 40

export class CaretFollower {
  private readonly field: HTMLElement
  private readonly pageId: string
  private readonly onLost: () => void
  private carry: { readonly to: 1 | 2; timer: ReturnType<typeof setTimeout> } | null = null

  /** `onLost` is called when no part of the diary is open any more. */
  constructor(field: HTMLElement, pageId: string, onLost: () => void) {
    this.field = field
    this.pageId = pageId
    this.onLost = onLost
  }

  /** `mayTurn` only after the person moved the caret: nobody else's change turns their page. */
  follow(caret: CaretPosition | null, mayTurn: boolean): void {
    const arrived = this.carry !== null && shownDiaryPart(this.pageId, this.carry.to) !== undefined
    if (arrived) this.stop()
    if (this.carry) return
    if (!shownDiaryPart(this.pageId)) return this.onLost()
    if (!caret) return
    const shown = shownDiaryPart(this.pageId, caret.part)
    if (shown) this.moveTo(caret, shown.rows.getBoundingClientRect())
    else if (mayTurn || arrived) this.turnTo(caret.part)
  }

  /** So that the field's own menu, with cut, copy and paste, opens there. */
  lieUnder({ clientX, clientY }: { clientX: number; clientY: number }): void {
    this.lay(clientX - MENU_BOX / 2, clientY - MENU_BOX / 2, MENU_BOX, MENU_BOX)
    this.field.style.pointerEvents = 'auto'
  }

  stop(): void {
    clearTimeout(this.carry?.timer)
    this.carry = null
    letEditOutlastTurn(false)
  }

  private moveTo({ part, row, x }: CaretPosition, rows: DOMRect): void {
    const { left, width } = diaryPageLayout(part, true).body
    const scale = rows.width / width
    this.lay(rows.left + (x - left) * scale, rows.top + row * M.pitch * scale, 2, M.pitch * scale)
    Object.assign(this.field.style, { fontSize: `${M.fs * scale}px`, lineHeight: `${M.pitch * scale}px` })
  }

  private lay(left: number, top: number, width: number, height: number): void {
    Object.assign(this.field.style, {
      transform: `translate(${left}px, ${top}px)`,
      width: `${width}px`,
      height: `${height}px`,
      pointerEvents: 'none',
    })
  }

  private turnTo(to: 1 | 2): void {
    const giveUp = () => {
      if (isTurning()) return void (carry.timer = setTimeout(giveUp, CARRY_MS))
      this.stop()
      this.follow(null, false)
    }
    const carry = (this.carry = { to, timer: setTimeout(giveUp, CARRY_MS) })
    letEditOutlastTurn(true)
    flip(to === 2 ? 1 : -1)
  }
}
