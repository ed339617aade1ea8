// The windows that stand beside the planner's and move with it: its rings, its palette and the column of memo pads.
import { messageOf } from '../../core/base/errors.ts'
import type { Rect } from '../../core/base/rect.ts'
import { fitPage } from '../../core/page/sizes.ts'
import { glueMargins } from '../../core/window/companions.ts'
import { paperBox } from '../../core/window/page-frames.ts'
import { spreadHalfOf } from '../../core/window/spread-frames.ts'
import type { DesktopWindow } from '../desktop/contract.ts'
import type { Move } from './companion.ts'
import type { Glued } from './follow.ts'
import { createPalette, type PaletteWindow } from './palette.ts'
import type { Paper } from './paper.ts'
import { createRings, type RingsWindow } from './rings.ts'

/** Another window that keeps beside the page, such as the column of memo pads. */
export interface SideCompanion {
  /** Null while the planner is folded or minimised. */
  follow(page: Rect | null): void
  /** Its window, while it shows one. */
  window(): DesktopWindow | null
  /** What of it has to stay on the screen while it just goes along with a drag; null when it has to be laid out at each step. */
  room(): Rect | null
}

export interface Companions {
  readonly rings: RingsWindow
  readonly palette: PaletteWindow
  /** Ends once rings and palette have drawn themselves. */
  readonly drawn: Promise<unknown>
  /** Where they go with the planner's window at that frame. `live` while it moves: only their places change then. */
  movesFor(frame: Rect, live: boolean): Move[]
  /** All that are shown, as they lie. Null when one of them has to be placed anew at each step of a drag. */
  glued(): Glued[] | null
  setGalleryOpen(open: boolean): void
  attachSide(side: SideCompanion): void
  /** What the column has to keep clear of. */
  sideAttachments(): Rect[]
}

export function openCompanions(paper: Paper): Companions {
  const { window: planner } = paper
  let side: SideCompanion | null = null
  let galleryOpen = false
  /** On its way to the shape of another page the whole window is paper. */
  function pageRect(frame = paper.frame()): Rect {
    if (paper.morphing) return frame
    const box = paperBox(frame, paper.viewport)
    if (!paper.spread) return fitPage(paper.kind, box)
    return paper.solo ? spreadHalfOf(box, paper.solo) : box
  }
  // Windows open one after the other, and the palette takes longer to draw.
  const palette = createPalette(paper, pageRect)
  void palette.open()
  const rings = createRings(paper)

  function gluedSide(): Glued[] | null {
    const window = side?.window()
    if (!window) return []
    const room = side!.room()
    return room && [{ window, rect: window.bounds(), room, margin: glueMargins.column }]
  }

  function sideFollows(page: Rect | null): void {
    try {
      side?.follow(page)
    } catch (error) {
      console.warn(`[window] left space layout failed: ${messageOf(error)}`)
    }
  }

  return {
    rings,
    palette,
    drawn: Promise.all([rings.opened, palette.drawn]),
    movesFor(frame, live) {
      if (paper.fold || planner.state().minimized) {
        palette.hide()
        rings.hide()
        sideFollows(null)
        return []
      }
      const page = pageRect(frame)
      const moves = [...palette.moves(page), ...rings.moves(page, live)]
      sideFollows(page)
      return moves
    },
    glued() {
      const all = [rings.glued(), palette.glued(), gluedSide()]
      return all.includes(null) ? null : all.flatMap((each) => each ?? [])
    },
    setGalleryOpen(open) {
      if (galleryOpen === open) return
      galleryOpen = open
      rings.setCovered(open)
      palette.setGalleryOpen(open)
      paper.layout()
    },
    attachSide(next) {
      side = next
      paper.layout()
    },
    sideAttachments() {
      return [rings.room(), palette.room()].filter((rect) => rect !== null)
    },
  }
}
