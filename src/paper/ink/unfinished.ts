// Canvases of the live page that are still being painted in slices. A picture of the page can't wait for their turns.

export const unfinishedInk = new Set<{ finish(): void }>()

export function finishInkPainting(): void {
  for (const painter of unfinishedInk) painter.finish()
}
