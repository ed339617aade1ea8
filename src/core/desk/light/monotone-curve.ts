/** A smooth curve from (0, 0) through the points that never falls, and stays level after the last. Without one, the identity. */
export function monotoneCurve(points: readonly (readonly [x: number, y: number])[]): (x: number) => number {
  const [xs, ys] = [[0], [0]]
  for (const [x, y] of points.toSorted((a, b) => a[0] - b[0])) {
    if (x <= xs.at(-1)! + 1e-5) continue
    xs.push(x)
    ys.push(Math.max(y, ys.at(-1)!))
  }
  if (xs.length < 2) return (x) => x
  const slopes = xs.slice(1).map((x, k) => (ys[k + 1]! - ys[k]!) / (x - xs[k]!))
  // A harmonic mean is at most twice the smaller slope, so no stretch can overshoot.
  const tangents = xs.map((_, k) => {
    const [before, after] = [slopes[k - 1] ?? slopes[k]!, slopes[k] ?? slopes[k - 1]!]
    return before * after <= 0 ? 0 : (2 * before * after) / (before + after)
  })
  const last = xs.length - 1
  return (x) => {
    if (x <= 0) return 0
    if (x >= xs[last]!) return ys[last]!
    let k = 0
    while (x > xs[k + 1]!) k++
    const span = xs[k + 1]! - xs[k]!
    const t = (x - xs[k]!) / span
    const rest = 1 - t
    return (
      ys[k]! +
      (ys[k + 1]! - ys[k]!) * t * t * (3 - 2 * t) +
      span * t * rest * (tangents[k]! * rest - tangents[k + 1]! * t)
    )
  }
}
