// A browser scrolls whatever it can to show a focused field. The paper of the touch forms moves only by its camera.

/** Undoes such scrolling of the document, and of the boxes within `paper` (a selector) that no finger could scroll back. */
export function installScrollGuard(paper: string): () => void {
  const undo = ({ target }: Event) => {
    if (target === document) return void ((scrollX || scrollY) && scrollTo(0, 0))
    if (!(target instanceof Element) || target.matches('textarea, input') || !target.closest(paper)) return
    const { overflowX, overflowY } = getComputedStyle(target)
    if (![overflowX, overflowY].some((overflow) => overflow === 'auto' || overflow === 'scroll')) target.scrollTo(0, 0)
  }
  document.addEventListener('scroll', undo, true)
  return () => document.removeEventListener('scroll', undo, true)
}
