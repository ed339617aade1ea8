// How the gallery comes and goes: the open page flies into its cell, and the chosen one back.

import { currentPos, isMorphing, isTurning } from '../../store/nav/nav-store.ts'
import { positionKey } from '../../store/nav/position.ts'
import { arePartsLoading } from '../../ui/first-need.tsx'
import { nowMs, prefersReducedMotion } from '../../ui/input/motion.ts'
import { nextFrame } from '../../ui/state/waiting.ts'

const flight = { duration: 300, easing: 'cubic-bezier(0.2, 0.9, 0.25, 1)', fill: 'both' } as const
/** A window that never takes its new shape must not keep the gallery. */
const PATIENCE_MS = 3000

/** An animation that is cancelled has ended too. */
const ended = (animation: Animation) => animation.finished.catch(() => {})
const fade = (element: Element, from: number, to: number, duration: number) =>
  ended(element.animate({ opacity: [from, to] }, { duration, easing: 'ease-out', fill: to ? 'backwards' : 'forwards' }))

/** Small pages, flying copies and pages that only wait for a turn are inert. */
function openPage(): HTMLElement | null {
  const page = document.querySelector<HTMLElement>(`[data-page-pos="${positionKey(currentPos())}"]:not([inert] *)`)
  return page?.getBoundingClientRect().width ? page : null
}

/** Another kind of page first changes the shape of the window. */
export async function pageIsThere(): Promise<void> {
  const start = nowMs()
  const isThere = () => !isMorphing() && !isTurning() && !arePartsLoading() && openPage()
  do await nextFrame()
  while (!isThere() && nowMs() - start < PATIENCE_MS)
  await nextFrame()
}

/** The answer ends the flight at once. */
export function flyIn(gallery: HTMLElement, paper: HTMLElement | null): () => void {
  const page = openPage()
  if (prefersReducedMotion() || !page || !paper) {
    void fade(gallery, 0, 1, prefersReducedMotion() ? 120 : 220)
    return () => {}
  }
  const { copy, onPage, inCell } = flyingCopy(gallery, page, paper)
  void fade(gallery.querySelector('.pg-backdrop')!, 0, 1, 70)
  void fade(gallery.querySelector('.pg-face')!, 0, 1, 220)
  paper.style.visibility = 'hidden'
  const land = () => {
    paper.style.visibility = ''
    copy.remove()
  }
  void ended(copy.animate({ transform: [onPage, inCell] }, flight)).then(land)
  return land
}

export async function flyOut(gallery: HTMLElement, paper: HTMLElement | null): Promise<void> {
  const page = openPage()
  if (prefersReducedMotion() || !page || !paper) return fadeOut(gallery)
  const { copy, onPage, inCell } = flyingCopy(gallery, page, paper)
  paper.style.visibility = 'hidden'
  void fade(gallery.querySelector('.pg-face')!, 1, 0, 240)
  await ended(copy.animate({ transform: [inCell, onPage] }, flight))
  await fade(gallery, 1, 0, 140)
}

export async function fadeOut(gallery: HTMLElement): Promise<void> {
  if (!prefersReducedMotion()) await fade(gallery, 1, 0, 180)
}

/** A copy of the real page, so that it is sharp at full size and lies exactly on it. */
function flyingCopy(gallery: HTMLElement, page: HTMLElement, paper: HTMLElement) {
  const sheet = page.cloneNode(true) as HTMLElement
  sheet.removeAttribute('data-page-pos')
  Object.assign(sheet.style, { left: '0', top: '0', transform: 'none' })
  const canvases = sheet.querySelectorAll('canvas')
  page.querySelectorAll('canvas').forEach((canvas, at) => {
    if (canvas.width && canvas.height) canvases[at]!.getContext('2d')?.drawImage(canvas, 0, 0)
  })
  const copy = document.createElement('div')
  copy.className = 'pg-flying'
  copy.inert = true
  Object.assign(copy.style, { width: sheet.style.width, height: sheet.style.height })
  copy.append(sheet)
  gallery.append(copy)

  const over = (element: Element) => {
    const { x, y, width, height } = element.getBoundingClientRect()
    return `translate(${x}px, ${y}px) scale(${width / page.offsetWidth}, ${height / page.offsetHeight})`
  }
  return { copy, onPage: over(page), inCell: over(paper) }
}
