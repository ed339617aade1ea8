// The flat paper while the 3D book stands in for it: its rings and shadows fade, and only the live pages stay.
import { type Rect, rectBottom, rectCentre, rectRight } from '../../core/base/rect.ts'
import type { TouchForm } from '../desk/tilt-ui.ts'

/** What the tilt transforms. */
export const TILT_ROOTS = { phone: '.ph-tilt', tablet: '.tb-zoom' } as const satisfies Record<TouchForm, string>
export const HIDE_WITH_3D = {
  phone: '.ph-stage > :not(.tp-layer)',
  tablet: '.tb-slot',
} as const satisfies Record<TouchForm, string>
export const FADE_WITH_3D =
  '.ph-paper-shadow, .qm-paper-shadow, .qm-depth, .tb-coil, .tb-stack, .tb-cast, [data-qm-rings]'

const PAGE = '[data-page-kind]'
const LIVE_PIECES = `${PAGE}, [data-memo-page], [data-now-line]`
/** Pages that are only there to be pictured or to be ready. */
const BACKSTAGE = '[inert], [data-curl-mounts], [data-raster-key], .tb-page.warm, [style*="visibility: hidden"]'

/** They lie under the page. Hidden, their pictures for the next turn would come out blank. */
const BEING_PICTURED = '.bk-capture, [data-curl-mounts]'

/** As rules and not on each element: another planner's pages may be mounted while the book rests on the desk. */
export const FLAT_PAPER_CSS = `
[data-fw3d] :is(${Object.values(HIDE_WITH_3D).join(', ')}) { visibility: hidden }
[data-fw3d] :is(${LIVE_PIECES}):not(${BACKSTAGE}, [data-fw3d] :is(${BACKSTAGE}) *) { visibility: visible }
[data-fw3d] :is(${BEING_PICTURED}) { visibility: visible }
[data-fw3d] :is(${FADE_WITH_3D}) { opacity: 0 !important }`

export const tiltRoot = (form: TouchForm | null): HTMLElement | null =>
  form && document.querySelector<HTMLElement>(TILT_ROOTS[form])

/** Only to be asked while the paper lies flat. */
export function visiblePageElements(root: HTMLElement, paper: Rect): HTMLElement[] {
  return [...root.querySelectorAll<HTMLElement>(PAGE)].filter((page) => {
    if (page.closest(BACKSTAGE) || !(page.offsetWidth > 0)) return false
    if (!page.checkVisibility({ opacityProperty: true, visibilityProperty: true })) return false
    const box = page.getBoundingClientRect()
    const across = Math.min(box.right, rectRight(paper)) - Math.max(box.x, paper.x)
    const down = Math.min(box.bottom, rectBottom(paper)) - Math.max(box.y, paper.y)
    if (across <= 0 || down <= 0 || across * down < (box.width * box.height) / 2) return false
    const { x, y } = rectCentre(box)
    const topmost = document.elementsFromPoint(x, y).find((hit) => hit.closest(PAGE))
    // Zoomed in, a page's middle may lie outside the window, where nothing is hit.
    return !topmost || topmost.closest(PAGE) === page
  })
}

export class FlatPaper {
  private root: HTMLElement | null = null
  /** With the opacity that each had of its own. */
  private extras = new Map<HTMLElement, string>()

  /** `morph` runs from the flat paper (0) to the whole book (1). */
  giveWay(root: HTMLElement, morph: number): void {
    if (root !== this.root || [...this.extras.keys()].some((extra) => !extra.isConnected)) {
      this.restore()
      this.root = root
      const found = [...root.querySelectorAll<HTMLElement>(FADE_WITH_3D)]
      this.extras = new Map(found.map((extra) => [extra, extra.style.opacity]))
    }
    for (const [{ style }, own] of this.extras) {
      style.opacity = morph > 0 ? (Number(own || 1) * (1 - morph)).toFixed(3) : own
      style.willChange = 'opacity'
    }
    root.toggleAttribute('data-fw3d', morph >= 1)
  }

  restore(): void {
    for (const [{ style }, opacity] of this.extras) Object.assign(style, { opacity, willChange: '' })
    this.extras.clear()
    this.root?.removeAttribute('data-fw3d')
    this.root = null
  }
}
