// Gives the document the chosen appearance, and keeps a host's bars and text size in step with it.
import type { SystemAppearance, SystemService } from '../../bridge/members/device.ts'
import { appearanceStore, barStyleFor, hostAppearanceOf, resolveAppearance } from '../../ui/look/appearance.ts'

/** Answers the function that stops it. */
export function applyAppearance(system?: SystemService): () => void {
  const root = document.documentElement
  const engine = matchMedia('(prefers-color-scheme: dark)')
  // Null until the host has spoken. A reported false still counts, because ?? passes over null
  // alone: a host that says light wins over an engine that prefers dark.
  let hostDark: boolean | null = null
  let barStyle: string | null = null
  let stopped = false

  const show = () => {
    root.dataset.theme = resolveAppearance(appearanceStore.get(), hostDark ?? engine.matches)!
  }
  const tellBars = () => {
    const { deskIcons, theme } = root.dataset
    const style = deskIcons === 'light' || deskIcons === 'dark' ? deskIcons : barStyleFor(theme === 'dark')
    if (style !== barStyle) system?.setBarStyle(style)
    barStyle = style
  }
  const hear = (reported: SystemAppearance) => {
    // The answer to appearance() cannot be called back, so it may arrive after the stop and must
    // then change nothing.
    if (stopped) return
    hostDark = reported.dark
    root.style.setProperty('--qm-font-scale', hostAppearanceOf(reported).fontScale)
    show()
  }
  const choose = () => {
    system?.setAppearance(appearanceStore.get())
    show()
  }

  // The theme has to be on the root before tellBars reads it. The observer starts later and misses
  // this first write, so the bars are told by hand once; after that each theme that show() writes
  // reaches them through the observer.
  choose()
  tellBars()
  // Without an answer the engine's own word holds.
  system?.appearance().then(hear, () => {})
  const marks = new MutationObserver(tellBars)
  marks.observe(root, { attributeFilter: ['data-theme', 'data-desk-icons'] })
  engine.addEventListener('change', show)
  const stops = [appearanceStore.follow(choose), system?.onAppearanceChange(hear)]
  return () => {
    stopped = true
    marks.disconnect()
    engine.removeEventListener('change', show)
    for (const stop of stops) stop?.()
  }
}
