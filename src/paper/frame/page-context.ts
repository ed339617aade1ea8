// What everything drawn on a page knows about the place it is drawn in. Which planner a page shows comes from the planner
// store's own context; this is about how it is shown.

import { createContext, useContext } from 'react'
import type { Rect } from '../../core/base/rect.ts'
import { PAPER_INK } from '../../core/page/colours.ts'
import type { PageSide } from '../../core/page/rings.ts'

export interface PaperView {
  /**
   * Live paper can be written on, and looks the same on a sheet that turns and takes no input; still paper is a picture of
   * it without what invites to write; printed paper is plain white.
   */
  readonly mode: 'live' | 'still' | 'print'
  /** The front or the back of a leaf. */
  readonly side: PageSide
  /** Screen pixels for each unit of the page. */
  readonly scale: number
  /**
   * The part of the rings that lies over the paper: absent, together with the window of the rings (in a picture without
   * fading), or always.
   */
  readonly strands: 'off' | 'live' | 'still' | 'always'
  /** Whether today's timetable shows the time. */
  readonly nowLine: boolean
  /** The book that the sheet is bound into punches its holes. */
  readonly unpunched?: boolean
}

export const plainPaper: PaperView = { mode: 'live', side: 'recto', scale: 1, strands: 'off', nowLine: false }

export const PaperViewContext = createContext(plainPaper)

/** Room for a page, in screen pixels. */
export interface PageRoom extends Rect {
  /** A fixed scale in place of the largest that fits. */
  readonly u?: number
  /** The scale seen on screen, where a view enlarges its pages once more. */
  readonly screenU?: number
  /** The page fills it to the pixel, although its shape may be off by one. */
  readonly exact?: boolean
}

/** The rectangle that a view gives to its pages, in screen pixels; null for the whole window. */
export const PageFrameContext = createContext<PageRoom | null>(null)

export function usePaperView(): PaperView {
  return useContext(PaperViewContext)
}

/** Whether the page shows which day is today. Paper is looked at on other days. */
export const useMarksToday = (): boolean => usePaperView().mode !== 'print'

/** For what fades a part of the page, or lies on it like a piece of its paper. */
export const usePaperColour = (): string => (usePaperView().mode === 'print' ? '#FFFFFF' : PAPER_INK.paper)

export function usePageScale(): number {
  return useContext(PaperViewContext).scale
}
