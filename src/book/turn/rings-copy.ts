// The rings beside a page, found and copied so that a turning sheet can carry them.

/** The rings that belong to a page layer stand beside it. */
export function ringsElementOf(layer: Element | null): HTMLElement | null {
  const found = layer?.parentElement?.querySelector(':scope > [data-qm-rings]')
  return found instanceof HTMLElement ? found : null
}

/** A copy without the mark of the rings, with ids of its own, placed where the original stands. */
export function cloneRingsForSheet(rings: Element, suffix = 'sheet'): HTMLElement {
  const copy = rings.cloneNode(true) as HTMLElement
  copy.removeAttribute('data-qm-rings')
  const parts = [copy, ...copy.querySelectorAll<HTMLElement>('*')]
  const originals = [rings, ...rings.querySelectorAll('*')]
  const ids = new Set(parts.map(({ id }) => id).filter(Boolean))
  const renamed = (text: string) =>
    text
      .replace(/url\((["']?)#([^)"']+)\1\)/g, (whole, quote: string, id: string) =>
        ids.has(id) ? `url(${quote}#${id}-${suffix}${quote})` : whole,
      )
      .replace(/^#(.+)$/, (whole, id: string) => (ids.has(id) ? `#${id}-${suffix}` : whole))
  for (const [index, part] of parts.entries()) {
    for (const { name, value } of part.attributes) {
      const next = name === 'id' ? `${value}-${suffix}` : renamed(value)
      if (next !== value) part.setAttribute(name, next)
    }
    if (part.style.position === 'fixed') part.style.position = 'absolute'
    copyPixels(originals[index]!, part)
  }
  return copy
}

/** A copied canvas is empty. */
function copyPixels(from: Element, to: Element): void {
  if (from instanceof HTMLCanvasElement && to instanceof HTMLCanvasElement && from.width > 0 && from.height > 0)
    to.getContext('2d')?.drawImage(from, 0, 0)
}
