// A row of the head bar tries ever more compact layouts, before anything is painted, until one fits.
import { useLayoutEffect, useState, useSyncExternalStore } from 'react'
import { useFontsVersion } from '../../../paper/text/canvas-measurers.ts'
import { hostFontScale } from '../../../ui/look/fonts.ts'

/** Begins anew at `first` whenever `content` changes, or the letters do. */
export function useFitLevel(first: number, last: number, content: string, fits: (level: number) => boolean): number {
  const key = `${first} ${useFontsVersion()} ${useSyncExternalStore(watchRootStyle, hostFontScale)} ${content}`
  const [tried, setTried] = useState({ key, level: first })
  const level = tried.key === key ? tried.level : first
  // oxlint-disable-next-line exhaustive-deps, set-state-in-effect -- it measures what each drawing left.
  useLayoutEffect(() => void (level < last && !fits(level) && setTried({ key, level: level + 1 })))
  return level
}

export const overflows = (box: Element | null): boolean => box !== null && box.scrollWidth > box.clientWidth + 0.5

/** Whether the last child ends within the row's padding. */
export function holdsChildren(row: HTMLElement): boolean {
  const end = row.getBoundingClientRect().right - Number.parseFloat(getComputedStyle(row).paddingRight)
  return (row.lastElementChild?.getBoundingClientRect().right ?? 0) <= end + 0.5
}

function watchRootStyle(changed: () => void): () => void {
  const watcher = new MutationObserver(changed)
  watcher.observe(document.documentElement, { attributeFilter: ['style'] })
  return () => watcher.disconnect()
}
