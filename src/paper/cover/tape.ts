// The torn ends of a strip of tape.

/** Cuts the left and right ends of a strip in a zigzag. */
export function tornEdgeClip(width: number, height: number): string {
  const depth = Math.min(14, 0.02 * width)
  const steps = Array.from({ length: 10 }, (_, step) => [step % 2 ? depth : 0, (height * step) / 9] as const)
  const left = steps.map(([x, y]) => `${x}px ${y}px`)
  const right = steps.toReversed().map(([x, y]) => `${width - x}px ${y}px`)
  return `polygon(${[...left, ...right].join(', ')})`
}
